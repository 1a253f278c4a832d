/*
 * Runs the modal dialog that edits one report template: description, group, rights, default flag
 * and menu entry. ShowRaporTaslakBilgiGirisi builds the form, ShowTemplate copies the template
 * into the controls, and the event handlers keep dependent controls in step. The template keeps
 * its values until KaydetClick passes its checks and copies the controls back; the dynamic dates
 * are the exception, since DinamikTarihClick edits them in the template directly. The entitled
 * users or groups have no control of their own and wait in entitled_, together with the type of
 * right they were chosen for.
 */
#include "framework/reports/templates/rapor_taslak_bilgi_girisi_form.h"

#include "framework/controls/control_text.h"
#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/forms/grid_box_params.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/catalogue.h"
#include "framework/foundation/lookups.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/users.h"
#include "framework/reports/templates/frm_zelvar_rapor_dinamik_tarih.h"
#include "framework/reports/templates/rapor_taslak_bilgi.h"
#include "platform/controls/standard.h"

#include "framework/reports/templates/rapor_taslak_bilgi_girisi_form.form.inc"

namespace {

enum Text {
    GroupCodeText = -244,
    UserNumberText = -531,
    ModuleText = -537,
    ModuleNumberText = -547,
    ModulesText = -553,
    UserNameText = -1318,
    GroupNameText = -1536,
    FullNameText = -1538,
    MailText = -1541,
    GroupText = -2723,
    EntitledText = -6346,
};

// Only templates of the programs for free reports can be added to a module's menu.
bool MayAppearInMenu(const TRaporTaslakBilgi& taslak) {
    // Pairs of module and program number. Both must match, so program 108 qualifies in module 14
    // but not in module 203.
    constexpr std::pair<int, int> programs[] = {{14, 108}, {14, 125}, {203, 13}};
    return std::ranges::count(programs, std::pair(taslak.ModulNo, taslak.ProgramNo)) > 0;
}

// Sets up the columns and rows for choosing groups or users. A row's values follow the order of
// the columns: three for groups, six for users.
void ListUsers(TZelGridBoxParams& box, bool groups) {
    const auto add = [&box](const char* field, int caption, int width, bool visible = true) {
        box.AddGridBoxColumn({.Caption = GetIdText(caption), .FieldName = field, .Width = width, .Visible = visible});
    };
    // The number stays a column for groups too, only hidden, because YetkiDuzenlemeClick gets the
    // selection back through KULNO.
    add("KULNO", UserNumberText, 120, !groups);
    if (groups) {
        add("GRUPKODU", GroupCodeText, 440);
        add("f5", GroupNameText, 440);
    } else {
        add("f2", UserNameText, 100);
        add("f3", FullNameText, 100);
        add("f4", GroupCodeText, 100);
        add("f5", GroupNameText, 100);
        add("f6", MailText, 100);
    }
    TKullanPEngine catalogue(true, false, false, true);
    catalogue.Switch(groups ? ktGroup : ktUser);
    // Starting with the session user's number leaves that number out of the list. The set also
    // reduces a number that the catalogue yields twice to one row.
    QSet<int> listed = {Session().Zelvar_User()};
    for (const auto& user : catalogue.List()) {
        if (listed.contains(user->KULLANICI_NO)) continue;
        listed += user->KULLANICI_NO;
        QStringList row = {QString::number(user->KULLANICI_NO), user->KULLANICI_ISIM, user->ISIM_SOYAD};
        if (!groups) row += {user->GRUPKODU, user->GRUP_ISIM, user->EMAIL};
        box.ListSource.push_back(row);
    }
}

}  // namespace

// The result is the caller's own pointer, so ownership doesn't move. After a cancel the object
// still exists; null only signals the cancel.
TRaporTaslakBilgi* ShowRaporTaslakBilgiGirisi(const TRaporTaslakBilgiGirisiParams& params) {
    const auto form = TRaporTaslakBilgiGirisiForm::CreateRaporTaslakBilgiGirisiForm(params);
    return form->ShowModal() == mrOk ? params.TaslakBilgi : nullptr;
}

// The parameters are copied, but TaslakBilgi remains a pointer, so the template must outlive the
// form. params_ has to be set before ShowTemplate, which reads it.
std::unique_ptr<TRaporTaslakBilgiGirisiForm> TRaporTaslakBilgiGirisiForm::CreateRaporTaslakBilgiGirisiForm(
    const TRaporTaslakBilgiGirisiParams& params) {
    std::unique_ptr<TRaporTaslakBilgiGirisiForm> form(
        CreateComponent<TRaporTaslakBilgiGirisiForm>(params.Owner, -1, -1));
    form->params_ = params;
    form->ShowTemplate();
    return form;
}

void TRaporTaslakBilgiGirisiForm::ShowTemplate() {
    const TRaporTaslakBilgi& taslak = *params_.TaslakBilgi;
    if (!params_.AdditionalFormCaption.isEmpty()) SetCaption(Caption() + u' ' + params_.AdditionalFormCaption);
    // The items are added in the order of the enum's values, so an item's index equals its value.
    // Both SetItemIndex below and the cast in KaydetClick depend on this.
    for (const auto type : {tytBanaOzel, tytTumKullanicilar, tytGrupBazinda, tytKullaniciBazinda})
        Yetkilendirme->Items()->Add(YetkilendirmeTipiToStr(type));
    Aciklama->SetText(taslak.RapForDataAciklama);
    Grup->SetText(taslak.GrupAciklama);
    Yetkilendirme->SetItemIndex(taslak.YetkilendirmeTipi);
    entitled_ = taslak.YetkiliKullanicilar;
    entitledKind_ = taslak.YetkilendirmeTipi;
    Varsayilan->SetChecked(taslak.VarsayilanTaslak);
    SubelerdeOrtak->SetChecked(taslak.SubelerOrtak);
    ModulRaporu->SetChecked(taslak.ModulRaporunaEkle);
    // The number is shown only with the flag on, which keeps the -1 of a template without a menu
    // entry out of the field.
    if (taslak.ModulRaporunaEkle) ModulNo->SetText(QString::number(taslak.ModulRaporunaEklenecekModulNo));

    SubelerdeOrtak->SetVisible(Session().ZelvarPrg() == npProf);
    Aciklama->SetEnabled(params_.AciklamaIsEnable);
    Yetkilendirme->SetEnabled(params_.YetkilendirmeIsEnable);
    Varsayilan->SetEnabled(params_.VarsaliyanTaslagimIsEnable);
    ModulRaporu->SetEnabled(params_.ModulInfoIsEnable && MayAppearInMenu(taslak));
    // These two handlers derive the state of the dependent controls from the values shown above,
    // so they have to run after them.
    YetkilendirmeChange(nullptr);
    ModulRaporuClick(nullptr);
}

void TRaporTaslakBilgiGirisiForm::GrupRehberClick(TObject*) {
    Grup->SetFocus();
    // The lookup leaves its choice in ThreadLastValue. Clearing it first prevents a value from an
    // earlier lookup being taken for this one.
    ThreadLastValue.clear();
    // The groups on offer are the texts already stored in S_YEDEK1, the column that the engine
    // reads into GrupAciklama. DISTINCT offers a text once, however many templates share it.
    ShowLookup({.table = u"RAPORTASLAK"_s,
                .columns = {{u"DISTINCT S_YEDEK1"_s, GetIdText(GroupText), ftString}},
                .title = GetIdText(GroupText),
                .restriction = u"S_YEDEK1 IS NOT NULL"_s});
    SetControlText(Grup, ThreadLastValue);
}

// --- Rights ---

void TRaporTaslakBilgiGirisiForm::YetkilendirmeChange(TObject*) {
    // Groups (2) and users (3) are the types with a list to edit, so the comparison relies on
    // their coming last in the enum.
    YetkiDuzenleme->SetEnabled(params_.YetkilendirmeIsEnable && Yetkilendirme->ItemIndex() >= tytGrupBazinda);
}

void TRaporTaslakBilgiGirisiForm::YetkiDuzenlemeClick(TObject*) {
    const int kind = Yetkilendirme->ItemIndex();
    TZelGridBoxParams box(this);
    box.Caption = GetIdText(EntitledText);
    box.Width = 800;
    box.Height = 400;
    box.SelectionField = true;
    box.ShowDefaultPopUp = false;
    box.ReturnField = u"KULNO"_s;
    ListUsers(box, kind == tytGrupBazinda);
    // An earlier choice is selected again only for the type it was made for. Otherwise user 7
    // would come up as group 7.
    if (kind == entitledKind_) box.PreSelectedList = entitled_;
    // Leaving here keeps the old list and its type, which must change together.
    if (!ShowGridBox(box) || box.ReturnValue != 1) return;
    entitled_ = box.ResultValues();
    entitledKind_ = kind;
}

// --- Adding the report to a module's menu ---

void TRaporTaslakBilgiGirisiForm::ModulRaporuClick(TObject*) {
    ModulNo->SetEnabled(ModulRaporu->Checked() && params_.ModulInfoIsEnable);
    // Reads the state that the line above has just set, so the order matters.
    ModulRehber->SetEnabled(ModulNo->Enabled());
}

// Clears on leaving the check box, not on the click, so a number survives if the box is turned off
// and on again before the focus moves.
void TRaporTaslakBilgiGirisiForm::ModulRaporuExit(TObject*) {
    if (!ModulRaporu->Checked()) ModulNo->Clear();
}

// Holds the focus while the module is unknown. An empty field passes, as KaydetClick deals with
// it, and so does a move to Iptal, since a wrong number would otherwise stop the user from
// cancelling.
void TRaporTaslakBilgiGirisiForm::ModulNoExit(TObject*) {
    if (ModulNo->Text().isEmpty() || Screen().ActiveControl() == Iptal) return;
    if (!TModulEngine().FindIt(ModulNo->Text().toInt())) ModulNo->SetFocus();
}

void TRaporTaslakBilgiGirisiForm::ModulRehberClick(TObject*) {
    ModulNo->SetFocus();
    ThreadLastValue.clear();
    ShowModulLookup({GetIdText(ModulesText), GetIdText(ModuleNumberText), GetIdText(ModuleText),
                     Session().ZelvarPrg() == npProf ? u" modul_no < 100 "_s : QString()});
    SetControlText(ModulNo, ThreadLastValue);
}

// --- Buttons ---

void TRaporTaslakBilgiGirisiForm::DinamikTarihClick(TObject*) {
    TRaporTaslakBilgi& taslak = *params_.TaslakBilgi;
    // The date form works on the template itself, so its list is copied first and put back unless
    // the user confirms.
    const auto before = taslak.DinamikTarih;
    if (TfrmZelvarRaporDinamikTarih::AlterCreate(taslak)->ShowModal() != mrOk) taslak.DinamikTarih = before;
}

void TRaporTaslakBilgiGirisiForm::KaydetClick(TObject*) {
    // Has no value if the text isn't a number. That blocks saving only while the menu box is
    // checked; otherwise -1 is stored below.
    const auto module = ParseInt(ModulNo->Text().trimmed());
    if (ModulRaporu->Checked() && !module) return ModulNo->SetFocus();
    // An empty description is refused only where the field is enabled, since the user couldn't
    // fill it in otherwise. The focus is set first because RaiseWarning doesn't return.
    if (Aciklama->Enabled() && Aciklama->Text().trimmed().isEmpty()) {
        Aciklama->SetFocus();
        RaiseWarning(u"Taslağın açıklamasını giriniz."_s);
    }
    // The checks are done before the first assignment, so a refused save leaves these values of
    // the template unchanged.
    TRaporTaslakBilgi& taslak = *params_.TaslakBilgi;
    taslak.RapForDataAciklama = Aciklama->Text().trimmed();
    taslak.GrupAciklama = Grup->Text().trimmed();
    taslak.YetkilendirmeTipi = TRaporTaslakYetkilendirmeTipi(Yetkilendirme->ItemIndex());
    // The list is kept only if it belongs to the type now selected. If the user switches from
    // users (3) to groups (2) without choosing groups, entitledKind_ is still 3 and an empty list
    // is stored, not user numbers posing as groups.
    taslak.YetkiliKullanicilar = taslak.YetkilendirmeTipi == entitledKind_ ? entitled_ : QStringList();
    taslak.VarsayilanTaslak = Varsayilan->Checked();
    taslak.SubelerOrtak = SubelerdeOrtak->Checked();
    taslak.ModulRaporunaEkle = ModulRaporu->Checked();
    taslak.ModulRaporunaEklenecekModulNo = int(module.value_or(-1));
    ModalResult = mrOk;
}

#include "moc_rapor_taslak_bilgi_girisi_form.cpp"
