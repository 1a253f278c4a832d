/*
 * Lists the users of a TKullanPEngine in a grid with a tick column and returns those that are
 * ticked. The grid, the two menu commands and the result all work on the same TKullanP objects,
 * whose SECIM field is the tick. Where code changes SECIM, ApplyChanges() follows for the grid.
 */
#include "framework/messaging/lookup_user_ex.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/foundation/messages.h"
#include "framework/grids/zelvar_cx_grid.h"
#include "platform/controls/standard.h"

#include "framework/messaging/lookup_user_ex.form.inc"

TfrmLookupUserEx::TfrmLookupUserEx(bool useBranch)
    : TZelForm(Screen().ActiveForm()), fKullanpEngine(false, true, true, useBranch) {
    // The engine keeps owning the users; rows_ only points to them, so the pointers hold only as
    // long as the engine's list does.
    for (const auto& user : fKullanpEngine.List()) rows_.push_back(user.get());
}

std::optional<std::vector<TfrmLookupUserEx::User>> TfrmLookupUserEx::ShowLookupUserExt(const std::vector<int>& ticked,
                                                                                       bool useBranch) {
    const std::unique_ptr<TfrmLookupUserEx> form(CreateComponent<TfrmLookupUserEx>(useBranch));
    // Every user is set, also to false, so no tick from elsewhere survives. Numbers in `ticked`
    // that match no user are ignored.
    for (TKullanP* user : form->rows_) user->SECIM = std::ranges::count(ticked, user->SSOUSERID) > 0;
    form->grdUsers->ListView().ApplyChanges();
    // Cancelling differs from confirming with no ticks, which returns an empty vector.
    if (form->ShowModal() != mrOk) return std::nullopt;
    // The values are copied, because the users are gone once the form is destroyed at the end of
    // this method.
    std::vector<User> users;
    for (const TKullanP* user : form->rows_)
        if (user->SECIM) users.push_back({user->SSOUSERID, user->KULLANICI_ISIM, user->ISIM_SOYAD});
    return users;
}

void TfrmLookupUserEx::FormCreate(TObject*) {
    using enum TZelvarCxColumnOptions::TZelvar_GridColumType;
    TZelvarCxGrid& grid = *grdUsers;
    // Only the tick column can be edited.
    grid.AddColumn(GetIdText(-5589),
                   {.DataPropName = u"SECIM"_s, .GridColumnType = CtypeBoolean, .EnableEditing = true}, 64);
    grid.AddColumn(GetIdText(-531), {.DataPropName = u"SSOUSERID"_s, .GridColumnType = CtypeInt}, 105);
    grid.AddColumn(GetIdText(-580), {.DataPropName = u"KULLANICI_ISIM"_s, .GridColumnType = CtypeString}, 175);
    grid.AddColumn(GetIdText(-4850), {.DataPropName = u"ISIM_SOYAD"_s, .GridColumnType = CtypeString}, 245);
    grid.ListView().BindToList(rows_);
    grid.View()->SetColumnAutoWidth(true);
}

void TfrmLookupUserEx::mnSe1Click(TObject*) { TickAll(true); }
void TfrmLookupUserEx::mnKaldr1Click(TObject*) { TickAll(false); }

void TfrmLookupUserEx::TickAll(bool ticked) {
    fKullanpEngine.SelectAll(ticked);
    grdUsers->ListView().ApplyChanges();
}

#include "moc_lookup_user_ex.cpp"
