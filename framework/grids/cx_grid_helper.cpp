/*
 * Builds the default pop-up menu of a grid and stores, loads and deletes its layouts. The menu
 * items call the same services as the helper's methods, and the layout items get their storage
 * name from a function that the caller supplies. TCustomCxGridHelper holds just a reference to the
 * grid, so it can be created wherever it is needed, but the grid must outlive it and its copies.
 */
#include "framework/grids/cx_grid_helper.h"

#include "framework/foundation/basis_class.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/zel_profiler.h"
#include "framework/grids/grid_menu.h"
#include "framework/grids/grid_services.h"
#include "framework/grids/zelvar_cx_grid.h"
#include "platform/controls/form.h"

namespace {

// The items have no Tag, because their form would read it as the number of a text.
TMenuItem* MakeItem(TcxGrid& grid, const QString& name, const QString& caption) {
    // The grid owns the item, which lets GenerateGridPopup find it again by name with
    // FindComponent.
    auto* const item = new TMenuItem(&grid);
    item->SetName(name);
    item->SetCaption(caption);
    return item;
}

TMenuItem* MakeToggleItem(TcxGrid& grid, const QString& name, const QString& caption,
                          bool (TcxGridTableView::*isOn)() const, void (TcxGridTableView::*set)(bool)) {
    TcxGridTableView* const view = grid.View();
    TMenuItem* const item = MakeItem(grid, name, caption);
    item->SetChecked((view->*isOn)());
    // The check mark is read back from the view after the change instead of being flipped, so it
    // shows the state the view really took.
    item->OnClick = [=](TObject*) {
        (view->*set)(!(view->*isOn)());
        item->SetChecked((view->*isOn)());
    };
    return item;
}

std::vector<TMenuItem*> MakeItems(TcxGrid& grid, const GridPopup& popup) {
    TMenuItem* const send = MakeItem(grid, u"mnInternalGonderItem"_s, GridMenuText(-1466, {}));
    AddGridMenuItem(*send, {}, GridMenuText(-5420, u"Excel"_s), 0,
                    [&grid](TObject*) { TCustomCxGridHelper(grid).SendToExcel(); });
    std::vector<TMenuItem*> items{send,
                                  MakeToggleItem(grid, u"mnInternalSetGrouping"_s, GridMenuText(-5421, u"Gruplama"_s),
                                                 &TcxGridTableView::GroupByBox, &TcxGridTableView::SetGroupByBox)};
    if (popup.filterRow)
        items.push_back(MakeToggleItem(grid, u"mnAutoFilterRow"_s, GridMenuText(-7246, u"Filtre Satırı"_s),
                                       &TcxGridTableView::FilterRow, &TcxGridTableView::SetFilterRow));
    // The function is copied into the handlers and called at each click, so the layout goes to the
    // key valid at that moment, not to the one from when the menu was built. Without a function
    // there is no layout submenu.
    if (const auto key = popup.layoutKey) {
        TMenuItem* const layout = MakeItem(grid, u"mnInternalSetLayout"_s, GridMenuText(-5651, u"Görünüm Ayarları "_s));
        AddGridMenuItem(*layout, u"mnInternalSaveLayOut"_s, GridMenuText(-5652, u"Görünümü Sakla"_s), 0,
                        [&grid, key](TObject*) { SaveGridLayout(*grid.View(), key()); });
        AddGridMenuItem(*layout, u"mnInternaldeleteLayOut"_s, GridMenuText(-5653, u"Standart Görünüm"_s), 0,
                        [key](TObject*) { DeleteGridLayout(key()); });
        items.push_back(layout);
    }
    return items;
}

}  // namespace

void GenerateGridPopup(TcxGrid& grid, const GridPopup& popup) {
    // MakeItems creates this item whatever the options are, so its presence shows that the menu is
    // already built. A second call does nothing, even with other options.
    if (grid.FindComponent(u"mnInternalGonderItem")) return;
    if (!grid.PopupMenu()) grid.SetPopupMenu(new TPopupMenu(&grid));
    TPopupMenu& menu = *grid.PopupMenu();
    for (TMenuItem* const item : MakeItems(grid, popup)) {
        // Removed but not deleted, because its form still points at it.
        if (TMenuItem* const same = menu.Items()->Find(item->Caption()); same && !popup.keepsFormItems)
            menu.Items()->Remove(same);
        AppendToMenu(menu, item);
    }
}

QString GridLayoutKey(const TcxGrid& grid) {
    const TBasisClass* const session = ThreadSession;
    const TForm* const form = grid.ParentForm();
    // Missing parts keep their place in the key. Without form and session, a grid named Grid1 gets
    // "__Grid1__0_-1_-1". Stored layouts are found by this exact text, so a change to the order or
    // the substitutes cuts users off from them.
    return QStringList{form ? form->ClassName() : QString(),
                       session ? session->DataBaseName() : QString(),
                       grid.Name(),
                       session ? session->Zelvar_User_Name() : QString(),
                       QString::number(session ? session->ZelvarPrgId() : 0),
                       QString::number(session ? session->Zelvar_Modul() : -1),
                       QString::number(session ? session->Zelvar_Program() : -1)}
        .join(u'_');
}

// The prefix keeps these layouts apart from ones stored under the bare GridLayoutKey.
QString TCustomCxGridHelper::GetRegKey() const { return u"ZHELPER_"_s + GridLayoutKey(grid_); }

void TCustomCxGridHelper::GenerateDefaultPopup(bool keepsFormItems) const {
    const ProfiledSection section(u"TCustomCxGridHelper.GenerateDefaultPopup");
    GenerateGridPopup(grid_,
                      {.layoutKey = [helper = *this] { return helper.GetRegKey(); }, .keepsFormItems = keepsFormItems});
}

void TCustomCxGridHelper::SendToExcel() const {
    // The menu item comes through here as well, so both ways are subject to the same check.
    if (MaySendGridToExcel()) SendGridToExcel(*grid_.View());
}

void TCustomCxGridHelper::SaveLayoutGrid() const {
    const ProfiledSection section(u"TCustomCxGridHelper.SaveLayoutGrid");
    SaveGridLayout(*grid_.View(), GetRegKey());
}

void TCustomCxGridHelper::LoadLayoutGrid() const {
    const ProfiledSection section(u"TCustomCxGridHelper.LoadLayoutGrid");
    // A loaded layout may switch the filter row, so the state from before the call is put back.
    // When nothing was loaded the view is left alone.
    const bool hadFilterRow = grid_.View()->FilterRow();
    if (LoadGridLayout(*grid_.View(), GetRegKey())) grid_.View()->SetFilterRow(hadFilterRow);
}

void TCustomCxGridHelper::DeleteLayoutGrid() const {
    const ProfiledSection section(u"TCustomCxGridHelper.DeleteLayoutGrid");
    // Removes the stored layout only; this call does not touch the view on screen.
    DeleteGridLayout(GetRegKey());
}

TObject* TCustomCxGridHelper::GetItem(int Index) const {
    // A plain TcxGrid has no bound view, so it gives null just like a framework grid without a
    // binding.
    const auto* const grid = qobject_cast<TZelvarCxGrid*>(&grid_);
    return grid && grid->BoundView() ? grid->BoundView()->GetItem(Index) : nullptr;
}
