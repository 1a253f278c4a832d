/*
 * Runs the window for hiring employees and editing their cards. MirSabitQ holds the card from
 * SICIL and sicil_aylik the employee's row for the company's current month, so both are considered
 * when input is stored or discarded. A number typed in sicil_no or a row chosen in the grid moves
 * MirSabitQ, after MayLeaveRecord has agreed where input could be lost. The change event of its
 * data source then refreshes the pages. While ShowEmployee fills the controls, isFilling_ keeps
 * MarkCardAsChanged from starting an edit.
 */
#include "module/records/mir_sabit_form.h"

#include <QScopedValueRollback>

#include "framework/controls/code_name.h"
#include "framework/controls/db_dist_combo.h"
#include "framework/controls/db_number.h"
#include "framework/controls/key_edit.h"
#include "framework/controls/rehber_btn.h"
#include "framework/controls/sicil_no_ad_soyad.h"
#include "framework/controls/zel_edit.h"
#include "framework/controls/zel_image.h"
#include "framework/data/unsaved_input.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/data/sql.h"
#include "framework/foundation/thread_session.h"
#include "framework/grids/zelvar_grid.h"
#include "module/common/company_parameters.h"
#include "module/common/months.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/records/personnel_files.h"
#include "module/shell/mir_gform_dm.h"
#include "platform/controls/field_note.h"
#include "platform/controls/standard.h"
#include "platform/data_controls/data_controls.h"
#include "platform/runtime/handles.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/premium_codes.h"

#include "module/records/mir_sabit_form.form.inc"

namespace {

const ProgramForm<TMirSabitForm> registration;

constexpr int ProgramNumber = 22;
constexpr int ControlRuleMessage = 1101;  // its WParam holds the rule

}  // namespace

// The cast to a reference throws std::bad_cast if the main form is of another type, so this window
// depends on TMirGFormDM as its main form.
TMirGFormDM& TMirSabitForm::Module() const { return dynamic_cast<TMirGFormDM&>(*GetMainForm()); }
TXQuery& TMirSabitForm::Sirket() const { return *Module().xqPerGenel; }
int TMirSabitForm::Yil() const { return Count(Sirket(), u"SIMDIKIYIL"); }
int TMirSabitForm::Ay() const { return Count(Sirket(), u"SIMDIKIAY"); }
TDateTime TMirSabitForm::FirstDay() const { return FirstDayOfMonth(Yil(), Ay()); }

QString TMirSabitForm::OfMonth() const { return CompanyMonth::Current(Sirket()).Condition().text; }

QString TMirSabitForm::SicilNo() const { return Text(*MirSabitQ, u"SICILNO").trimmed(); }
std::vector<Variant> TMirSabitForm::MonthKey() const { return {CurrentCompany(), Yil(), Ay(), 0, SicilNo()}; }
bool TMirSabitForm::IsHiring() const { return MirSabitQ->State() == TDataSetState::Insert; }

bool TMirSabitForm::HasLeftBefore() const {
    const TDateTime exit = MirSabitQ->FieldByName(u"CIKISTAR")->AsDateTime();
    // An exit within the current month doesn't count yet: in May, an exit on 30 April gives true
    // and one on 1 May gives false.
    return IsDateSet(exit) && exit < FirstDay();
}

// --- The form ---

void TMirSabitForm::FormCreate(TObject* Sender) {
    TPFormChild::FormCreate(Sender);
    sayfalama->SetActivePage(MirSabit1TSheet);
    SetItems();
    FillAddressLists();
    SetRemissionCaptions();
    FReadOzlukId = HiresFromPersonnelFiles();
    pnlOzluk->SetVisible(FReadOzlukId);
    // The order assigns the headings: BASLIK1 to BASLIK4 go to the kuln labels and BASLIK5 to
    // BASLIK8 to the kula labels. An empty heading leaves the caption of the design.
    TLabel* const heads[] = {kuln1_l, kuln2_l, kuln3_l, kuln4_l, kula1_l, kula2_l, kula3_l, kula4_l};
    for (int i = 0; i < 8; ++i)
        if (const QString head = Text(Sirket(), u"BASLIK%1"_s.arg(i + 1)); !head.isEmpty()) heads[i]->SetCaption(head);
    NEGelirTerkin_L->SetCaption(GetIdText(RemitsTaxByLaw3218(Sirket()) ? 1814 : 1827));
    const bool hasProjects = Session().Proje_Uygulamasi() == u'E';
    for (TControl* control : std::initializer_list<TControl*>{Projekodu_L, Projekodu, ProjeReh})
        control->SetVisible(hasProjects);
    for (TControl* control : std::initializer_list<TControl*>{MESLEGI_L, MESLEGI, rehmeslegi, scrmeslegi_L, scrmeslegi})
        control->SetVisible(IsVersionAtLeast5012());
    // This must come after the SetVisible calls above, so that controls hidden because of the
    // settings or the database are remembered too.
    for (int i = 0; i < ComponentCount(); ++i)
        if (const auto* control = dynamic_cast<const TControl*>(Component(i)); control && !control->Visible())
            hiddenByDesign_.insert(control);
    MirSabitQ->SQL()->SetText(Sql(u"SELECT * FROM SICIL WHERE ISYERI = %1 order by sicilno", CurrentCompany()));
    sicil_aylik->SQL()->SetText(u"select * from sicilay where "_s + OfMonth());
    KeepPasswordSecret(*MirSabitQ);
    KeepPasswordSecret(*sicil_aylik);
    hesap->RecSQL(u"select * from hesap where "_s + OfMonth());
    sicil_aylik->Open();
    // Without ORDER BY the rows come in the order of their key, so the list can read them page by page.
    MirSabit_Grid->SQL()->SetText(Sql(u"SELECT * FROM SICIL WHERE ISYERI = %1", CurrentCompany()));
    MirSabit_Grid->OnBeforeShowRecord = {this, &TMirSabitForm::MirSabit_GridLeadsToRecord};
    MirSabitQ->Open();
}

void TMirSabitForm::SetItems() {
    const auto fill = [](TStrings& items, std::initializer_list<int> texts) {
        // A 0 stands for a blank entry, which keeps the later entries at their index; the list of
        // kangrubu starts with one.
        for (const int text : texts) items.Add(text == 0 ? QString() : GetIdText(text));
    };
    for (TZelComboBox* combo : {ssk_durum_cb__1, ssk_durum_cb__2}) fill(*combo->Items(), {395, 396, 397, 398});
    for (TCodeName* name : {SSKBelgeAdi__1, SSKBelgeAdi__2}) name->NameOf = PremiumDocumentKind;
    for (TCodeName* name : {sskkanunAdi__1, sskkanunAdi__2}) name->NameOf = PremiumLaw;
    for (TZelComboBox* combo : {Sakatlik__1, Sakatlik__2}) fill(*combo->Items(), {404, 405, 406, 407});
    fill(*tahsili_cb->Items(), {399, 400, 401, 402, 403, 1788, 1789, 1874});
    fill(*kangrubu->Items(), {0, 408, 409, 410, 411, 412, 413, 414, 415});
    fill(*cinsiyeti_rg->Items(), {307, 308});
    fill(*isci_memur->Items(), {1883, 1884});
    for (TDBRadioGroup* group : {medeni_hali_rg__1, medeni_hali_rg__2}) fill(*group->Items(), {312, 313, 314});
}

void TMirSabitForm::FillAddressLists() {
    // The three address tables are read on SQL Server only. On another database the whole address
    // group is hidden.
    if (!IsSqlServer()) return gbEvAdres->SetVisible(false);
    const auto fill = [](TZelComboBox& combo, const QString& table, const QString& name, const QString& value) {
        // Items and Values are parallel lists, so each entry must be added to both. Index 0 is a
        // blank text with the value 0, and the first row of the table gets index 1.
        combo.Items()->Add({});
        combo.Values()->Add(u"0"_s);
        TXQuery query(nullptr);
        // RecSQL tells whether there is a first row, so an empty table leaves just the blank
        // entry.
        for (bool more = query.RecSQL(u"select * from "_s + table); more; more = !query.Eof()) {
            combo.Items()->Add(Text(query, name));
            combo.Values()->Add(Text(query, value));
            query.Next();
        }
    };
    fill(*EVSEMT, u"semt"_s, u"semt_isim"_s, u"semtid"_s);
    fill(*EVIL, u"il"_s, u"il_isim"_s, u"il_kod"_s);
    fill(*EVILCE, u"ilce"_s, u"ilce_isim"_s, u"ilceid"_s);
}

void TMirSabitForm::FormShow(TObject*) {
    // The change event is ignored until the window is showing, so the first employee is shown by
    // this call. The null field stands for a change of the whole row.
    MirSabit_DSDataChange(MirSabit_DS, nullptr);
    FocusNumber();
}

void TMirSabitForm::FormActivate(TObject*) {
    Session().SetZelvar_Program(ProgramNumber);
    Module().SetDS(MirSabit_DS);
}

// The value that was typed last may belong to the employee month only, which must get it before the card is stored or
// left.
void TMirSabitForm::FormKeyDown(TObject* Sender, quint16& Key, TShiftState Shift) {
    TPFormChild::FormKeyDown(Sender, Key, Shift);
    const bool storesOrMoves =
        Key == Key::F5 || Key == Key::PageUp || Key == Key::PageDown || Key == Key::Home || Key == Key::End;
    if (storesOrMoves && EditsEmployeeMonth()) sicil_aylik->UpdateRecord();
}

void TMirSabitForm::FormClose(TObject* Sender, TCloseAction& Action) { TPFormChild::FormClose(Sender, Action); }

// The month of an employee who has left is only shown, so it has no input.
bool TMirSabitForm::HasUnsavedInput() {
    // A new card without a number has nothing worth keeping, so it can be left without a question.
    if (IsHiring()) return !SicilNo().isEmpty();
    return (EditsEmployeeMonth() && ::HasUnsavedInput(*sicil_aylik)) || ::HasUnsavedInput(*MirSabitQ);
}

// The user is asked only if there is input to lose.
bool TMirSabitForm::MayLeaveRecord() { return !HasUnsavedInput() || ConfirmDiscardingInput(); }

// Starts editing the card when something that is stored with it has changed. For this its key is written back
// unchanged.
void TMirSabitForm::MarkCardAsChanged() {
    // A card in Edit or Insert state will be stored anyway, and without a number there is no card
    // to mark. While the controls are being filled, their changes don't come from the user.
    if (!isFilling_ && MirSabitQ->State() == TDataSetState::Browse && !SicilNo().isEmpty())
        MirSabitQ->FieldByName(u"ISYERI")->SetAsString(CurrentCompany());
}

void TMirSabitForm::FocusNumber() {
    // Where hiring starts from a personnel file, the file has to be chosen before the number, as
    // long as none has been copied.
    const bool needsFile = FReadOzlukId && IsHiring() && copiedFile_ == 0 && neOzlukId->CanFocus();
    if (needsFile) return neOzlukId->SetFocus();
    if (sicil_no->CanFocus()) sicil_no->SetFocus();
}

void TMirSabitForm::ShowFirstPage() { sayfalama->SetActivePage(MirSabit1TSheet); }

std::optional<PrintDesign> TMirSabitForm::BasimListesi() const {
    // Both texts go to arg in one call, so a percent sign within a value isn't taken for a
    // placeholder.
    const auto element = [](const QString& name, const QString& value) { return u"<%1>%2</%1>"_s.arg(name, value); };
    return PrintDesign{.kind = 1,
                       .key = element(u"NO"_s, SicilNo()) + element(u"YERKODU"_s, CurrentCompany().trimmed()) +
                              element(u"YIL"_s, QString::number(Yil())) + element(u"AY"_s, QString::number(Ay()))};
}

void TMirSabitForm::WndProc(TMessage& message) {
    TPFormChild::WndProc(message);
    if (message.Msg != ControlRuleMessage) return;
    // WParam carries a handle, not a pointer. A handle that leads to no rule is ignored.
    if (const auto* rule = ObjectOf<TZFDRule>(qint32(message.WParam))) AddControlRule(*rule);
}

// --- Showing an employee ---

void TMirSabitForm::MirSabit_DSStateChange(TObject*) {
    if (Showing()) Module().ZelButonSet();
}

void TMirSabitForm::MirSabit_DSDataChange(TObject*, TField* Field) {
    if (!Showing() || !MirSabitQ->Active()) return;
    ShowEmployeeOnPages();
    // A new entry date has effects of its own, so it is handled before the return for changes of a
    // single field.
    if (Field == MirSabitQ->FieldByName(u"GIRISTAR")) ApplyEntryDate();
    // A given field means that one value has changed. What follows concerns a change of the row or
    // its state.
    if (Field) return;
    giris_tar->SetEnabled(IsHiring());
    ShowPersonnelFile();
    // The month and the details are read for a stored card only, so that an event during input
    // doesn't replace what the user is entering.
    if (MirSabitQ->State() == TDataSetState::Browse) ShowEmployee();
    if (IsHiring()) return;
    ShowCodeNames();
    ShowPhoto();
}

void TMirSabitForm::ShowEmployeeOnPages() {
    for (TMirvalenSicilNoAdSoyad* strip : {NufSicilNo, Ek1SicilNo, Ek2SicilNo, TerSicilNo, MirSicilNo}) {
        strip->SetSicilNo(SicilNo());
        strip->SetAdSoyad(Text(*MirSabitQ, u"ADI"), Text(*MirSabitQ, u"SOYADI"));
    }
}

void TMirSabitForm::ShowEmployee() {
    // The flag gets its old value back even if reading fails; otherwise later changes by the user
    // would no longer mark the card.
    const QScopedValueRollback filling(isFilling_, true);
    ShowMonth();
    ReadLaw6322();
    RememberCodeAndEntry();
    NEEPosta->SetText(Text(*MirSabitQ, u"EMAIL"));
    NEKisiselEPosta->SetText(Text(*MirSabitQ, u"KISISELMAIL"));
    ReadDetails();
}

// Pictures are large, so they are read only when their page is shown.
void TMirSabitForm::ShowPhoto() {
    // The code joins company and number, so employee 25 of company 1 has the picture 1_25.
    if (!IsHiring() && sayfalama->ActivePage() == MirSabit2TSheet)
        NIPersonel->SetCode(CurrentCompany() + u'_' + SicilNo());
}

void TMirSabitForm::ShowCodeNames() {
    // An empty code gives a blank name without a query, and so does a code that isn't found, after
    // one.
    const auto nameOf = [](QStringView select, const QString& code) {
        return code.isEmpty() ? QString() : ReadText(Sql(select, code)).value_or(QString());
    };
    scrmeslegi->SetText(nameOf(u"select aciklama from meslek where kod = %1", Text(*MirSabitQ, u"MESLEGI")));
    // SENDIKA comes from the month's row, so for a stored card this has to run after ShowEmployee.
    SCR_SENDIKA->SetText(nameOf(u"select ADI from sendika where sendika_kod = %1", Text(*sicil_aylik, u"SENDIKA")));
}

// --- Going to an employee ---

void TMirSabitForm::sicil_noExit(TObject*) {
    const QString number = sicil_no->TypedKey();
    if (number.isEmpty()) {
        // The number may stay empty on the way to the list or to the personnel file, since an
        // employee can be chosen there instead.
        if (ActiveControl() == MirSabit_Grid || ActiveControl() == neOzlukId) return;
        FocusNumber();
        return ShowNoteAt(*sicil_no, u"Önce bir sicil numarası giriniz ya da listeden bir personel seçiniz."_s);
    }
    // Without a new number there is nowhere to go, so the user isn't asked about his input.
    if (number == SicilNo()) return;
    // A separate query looks for the number, so that the current card stays where it is until the
    // user has agreed to leave it.
    TXQuery known(nullptr);
    const bool exists =
        known.RecSQL(Sql(u"SELECT SICILNO FROM SICIL WHERE ISYERI = %1 AND SICILNO = %2", CurrentCompany(), number));
    // A new employee who is still being entered can get another free number without losing his input.
    const bool keepsEntries = IsHiring() && !exists;
    // If the user wants to keep his input, the focus returns to the number and the card doesn't
    // move.
    if (!keepsEntries && !MayLeaveRecord()) return FocusNumber();
    if (exists) {
        MirSabitQ->FindKey({CurrentCompany(), number});
        return;
    }
    // Set just while the new row and its number raise their events, and reset on every way out.
    const QScopedValueRollback fromNumber(keepsFocusAfterNumber_, true);
    // A card that is already being hired keeps its row and gets only the other number. A second
    // Insert would start an empty one.
    if (!IsHiring()) MirSabitQ->Insert();
    MirSabitQ->FieldByName(u"SICILNO")->SetAsString(number);
}

void TMirSabitForm::Sicil_No_RehberBtnClick(TObject*) { PickInto(*sicil_no, EmployeeLookup()); }

// FormCreate attaches this to the grid's OnBeforeShowRecord, so that the list asks the same
// question as a typed number.
void TMirSabitForm::MirSabit_GridLeadsToRecord(bool& leads) { leads = MayLeaveRecord(); }

// The grid has already shown the employee when this event comes.
void TMirSabitForm::MirSabit_GridDblClick(TObject*) { FocusNumber(); }

// --- Moving between pages ---

void TMirSabitForm::sayfalamaChanging(TObject*, bool& AllowChange) {
    // The first page can't be left without a number, because the other pages show details of that
    // employee.
    AllowChange = sayfalama->ActivePage() != MirSabit1TSheet || !SicilNo().isEmpty();
}

void TMirSabitForm::sayfalamaChange(TObject*) {
    ShowPhoto();
    if (sayfalama->ActivePage() != MirSabit1TSheet) return;
    // Once a new employee has a number, his name comes next; otherwise the number gets the focus.
    if (IsHiring() && !SicilNo().isEmpty() && adi->CanFocus()) return adi->SetFocus();
    FocusNumber();
}

// After the last field of a page, goes on to the first field of the next page.
void TMirSabitForm::GolgeEnter(TObject*) {
    sayfalama->SelectNextPage(true);
    // Controls that contain others are passed over, so that the focus lands in a field and not on
    // a panel around it.
    for (TWinControl* control : sayfalama->ActivePage()->TabControls())
        if (control->IsTabStop() && !control->IsInvisibleTabStop() && control->ControlCount() == 0)
            return control->SetFocus();
}

// After the last field of the children's first or second page, goes on to the next of their three pages.
void TMirSabitForm::PC_CocukExit(TObject*) {
    // Golge3 has the focus when the user has gone past the last field. Leaving for another control
    // doesn't turn the page.
    if (ActiveControl() != Golge3) return;
    const bool first = PC_Cocuk->ActivePage() == TS_Cocuk;
    if (!first && PC_Cocuk->ActivePage() != TS_SSK) return;
    PC_Cocuk->SetActivePage(first ? TS_SSK : TS_GV);
    (first ? SSK_COCUK_ADEDI : GV_COCUK_ADEDI)->SetFocus();
}

void TMirSabitForm::golge_textEnter(TObject*) {
    // Entering this control stores the card. In Browse state there is nothing to post.
    if (MirSabitQ->State() != TDataSetState::Browse) MirSabitQ->Post();
}

void TMirSabitForm::UpdateActions() {
    // Both queries must be open, since the lines below read their fields.
    if (!MirSabitQ->Active() || !sicil_aylik->Active()) return;
    // The status comes from the month's row if isMonthly_ is set, otherwise from the card. The
    // blank default keeps a missing status from counting as 'E'.
    const bool isRetired = Letter(isMonthly_ ? *sicil_aylik : *MirSabitQ, u"SSK_DURUM", ' ') == 'E';
    emk_no->SetEnabled(isRetired);
    // Index 0 is the first entry of the group, text 312 from SetItems. With no choice the index
    // isn't 0, so both fields stay disabled.
    const bool isMarried = isMonthly_ && medeni_hali_rg__2->ItemIndex() == 0;
    ES_SSK->SetEnabled(isMarried);
    ES_GV->SetEnabled(isMarried);
    TS_SSK->SetEnabled(isMonthly_);
    TS_GV->SetEnabled(isMonthly_);
}

#include "moc_mir_sabit_form.cpp"
