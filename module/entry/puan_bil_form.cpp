#include "module/entry/puan_bil_form.h"

#include <QScopedValueRollback>

#include "framework/controls/db_number.h"
#include "framework/controls/key_edit.h"
#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_edit.h"
#include "framework/forms/nav_button.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_text.h"
#include "framework/grids/zelvar_grid.h"
#include "module/engine/incentives/k5510m80.h"
#include "module/common/months.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/shell/mir_gform_dm.h"
#include "platform/controls/standard.h"
#include "platform/data_controls/data_controls.h"
#include "module/shell/payroll_lookups.h"

#include "module/entry/puan_bil_form.form.inc"

namespace {

const ProgramForm<TPuanBilForm> registration;

constexpr int ProgramNumber = 24;

}  // namespace

TPuanBilForm::~TPuanBilForm() = default;

TMirGFormDM& TPuanBilForm::Module() const { return dynamic_cast<TMirGFormDM&>(*GetMainForm()); }
const TXQuery& TPuanBilForm::Sirket() const { return *Module().xqPerGenel; }

QString TPuanBilForm::OfMonth() const { return CompanyMonth::Current(Sirket()).Condition().text; }

QString TPuanBilForm::SicilNo() const { return Text(*Qu_SicilAy, u"SICILNO"); }
QString TPuanBilForm::OfEmployee() const { return Sql(u"%1 And SICILNO = %2", Raw(OfMonth()), SicilNo()); }

std::vector<Variant> TPuanBilForm::EmployeeKey() const {
    return {CurrentCompany(), Count(Sirket(), u"SIMDIKIYIL"), Count(Sirket(), u"SIMDIKIAY"), 0, SicilNo()};
}

TDateTime TPuanBilForm::FirstDay() const {
    return FirstDayOfMonth(Count(Sirket(), u"SIMDIKIYIL"), Count(Sirket(), u"SIMDIKIAY"));
}
TDateTime TPuanBilForm::LastDay() const {
    return LastDayOfMonth(Count(Sirket(), u"SIMDIKIYIL"), Count(Sirket(), u"SIMDIKIAY"));
}

// --- The form ---

void TPuanBilForm::FormCreate(TObject* Sender) {
    TPFormChild::FormCreate(Sender);
    item_ = std::make_unique<TXQuery>(nullptr);
    puantaj_sayfa->SetActivePage(Kyk);

    if (Session().Zelvar_Dil())
        for (int type = 1; type <= 4; ++type) TipGrid(type).StrColumns()->Item(1)->DataField = u"KYKM_ADI2"_s;

    PrepareView();
    ekislemPopup(ekislem);
    g_iade_L->SetCaption(GetIdText(IsYearAtLeast(Sirket(), 2008) ? 1797 : 559));
    MakeInsuranceTables();
    for (int type = 1; type <= 4; ++type)
        TipGrid(type).IsCurrentRow = std::bind_front(&TPuanBilForm::IsCurrentLine, this, type);
    const bool hasCarriedBases = TK5510M80::DoGetIsVersionOK();
    TSBilgi2Detayli->SetTabVisible(hasCarriedBases);
    TSBilgi2Genel->SetTabVisible(!hasCarriedBases);
    SicNo->QSuppState = u"WHERE SICILNO = '$VAL' AND "_s + OfMonth();

    Qu_SicilAy->OprTableName = u"SICILAY"_s;
    Qu_SicilAy->SQL()->SetText(EmployeeMonthsSelect());
    {
        const QScopedValueRollback waits(sicilayChanged_, false);
        Qu_SicilAy->Open();
    }
    sicil_kapat();  // until an employee is shown
}

// The first employee comes once the window is there: a month that cannot be calculated must not keep it from opening.
void TPuanBilForm::FormReady(TObject*) {
    if (Qu_SicilAy->RecordCount() > 0) Qu_SicilAy->First();
}

void TPuanBilForm::FormShow(TObject*) { SicNo->SetFocus(); }

void TPuanBilForm::FormActivate(TObject*) {
    Session().SetZelvar_Program(ProgramNumber);
    Module().SetDSNotInsert(SicilAy_ds);
    SetEnableDbNavigationMenu(true);
}

void TPuanBilForm::FormKeyDown(TObject* Sender, quint16& Key, TShiftState Shift) {
    TPFormChild::FormKeyDown(Sender, Key, Shift);
    const bool withCtrl = Shift.ctrl && !Shift.alt;
    if (withCtrl && Key == 'S') {
        Key = Key::None;
        return mn_SicilKisitClick(Sender);
    }
    const bool pages = Shift.NoKeys() && (Key == Key::PageUp || Key == Key::PageDown);
    if (pages && dynamic_cast<TZelvarGrid*>(ActiveControl())) return SaveChanges();  // it only scrolls
    if (pages || (withCtrl && (Key == Key::Home || Key == Key::End))) FinishEmployee();
}

// What is not stored by now, the clerk has given up.
void TPuanBilForm::FormClose(TObject* Sender, TCloseAction& Action) {
    if (KisisellestirilmisGorunum->Checked()) GorunumSakla();
    try {
        if (Qu_SicilAy->FieldByName(u"GIRISTAR")->AsDateTime() <= LastDay()) FinishStoredMonth();
    } catch (const EAbort&) {
        Action = caNone;  // he enters the missing days first
        return;
    } catch (const Exception& error) {
        ShowMessageBox(error.Message(), InformationMessage);  // a faulty formula must not lock him in
    }
    TPFormChild::FormClose(Sender, Action);
}

// --- Employees ---

void TPuanBilForm::SicilAy_dsStateChange(TObject*) {
    if (Qu_SicilAy->State() == TDataSetState::Browse) ReloadGrids();
}

void TPuanBilForm::SicilAy_dsDataChange(TObject*, TField*) {
    if (Qu_SicilAy->State() != TDataSetState::Browse || !sicilayChanged_) return;
    const QScopedValueRollback opening(sicilayChanged_, false);
    OpenEmployeeMonth();
}

void TPuanBilForm::OpenEmployeeMonth() {
    ShowHeader();
    const TDateTime exit = Qu_SicilAy->FieldByName(u"CIKISTAR")->AsDateTime();
    exit > 0 && exit < FirstDay() ? sicil_kapat() : Sicil_ac();
    try {
        OpenLines();
    } catch (const Exception& error) {
        ShowMessageBox(error.Message(), InformationMessage);
    }
    ReloadGrids();
    GoToStartLine();
    BorcBilgileriGoster();
    Brut2Net_Cagirma();
}

void TPuanBilForm::ShowHeader() {
    const TDateTime exit = Qu_SicilAy->FieldByName(u"CIKISTAR")->AsDateTime();
    const bool hasLeft = exit > EncodeDate(1900, 1, 1) && exit != EncodeDate(2078, 12, 31);
    ad->SetText(Text(*Qu_SicilAy, u"ADI") + u' ' + Text(*Qu_SicilAy, u"SOYADI"));
    girtrh->SetText(Qu_SicilAy->FieldByName(u"GIRISTAR")->DisplayText());
    ciktrh->SetText(hasLeft ? DateToText(exit) : QString());
    ciktrh->SetVisible(hasLeft);
    ciktrh_L->SetVisible(hasLeft);
    // The net that was agreed, not the month's: who is paid gross has none.
    for (TControl* control : std::initializer_list<TControl*>{NETUCRET_L, NETUCRET})
        control->SetVisible(OfMonthRow(u"NETI") != 0);
}

void TPuanBilForm::OpenLines() {
    Puantaj_kyk->SQL()->SetText(u"Select * from PUANTAJ Where "_s + OfEmployee() + u" and tip < 4"_s);
    puantaj_m->SQL()->SetText(u"Select * from PUANTAJ Where "_s + OfEmployee() + u" and tip = 4"_s);
    Puantaj_kyk->Open();
    puantaj_m->Open();
    // Whoever has no lines has nothing to be changed here.
    if (Puantaj_kyk->State() == TDataSetState::Insert) sicil_kapat();
}

// The company chooses the line on which every employee begins; otherwise it is his first.
void TPuanBilForm::GoToStartLine() {
    const int type = Count(Sirket(), u"PUANBASKY");
    const int number = Count(Sirket(), u"PUANBASNO");
    if (type < 1 || type > 4 || number <= 0) return;
    TXQuery& lines = type == 4 ? *puantaj_m : *Puantaj_kyk;
    if (lines.State() == TDataSetState::Browse && !FindLine(lines, type, number)) lines.First();
}

void TPuanBilForm::Grid_query_ata(int Tip, TZelvarGrid& Grd) {
    Grd.SetActive(false);
    Grd.SQL()->SetText(
        Sql(u"SELECT PUANTAJ.SIRA_NO, DEGER, TUTAR, NETI, KYKM_ADI, KYKM_ADI2 FROM PUANTAJ INNER JOIN KYKM_AD ON "
            "(KYKM_AD.TIP = PUANTAJ.TIP AND KYKM_AD.SIRA_NO = PUANTAJ.SIRA_NO) Where %1 And PUANTAJ.TIP = %2 Order by "
            "PUANTAJ.SIRA_NO",
            Raw(OfEmployee()), Tip));
    Grd.SetActive(true);
    CalculateLater();
}

void TPuanBilForm::ReloadGrids() {
    for (int type = 1; type <= 4; ++type) Grid_query_ata(type, TipGrid(type));
}

bool TPuanBilForm::IsCurrentLine(int Tip, int row) const {
    const TXQuery& line = Tip == 4 ? *puantaj_m : *Puantaj_kyk;
    return line.Active() && Count(line, u"TIP") == Tip &&
           Count(line, u"SIRA_NO") == TextToInt(TipGrid(Tip).Cells(1, row));
}

void TPuanBilForm::MarkCurrentLines() {
    for (int type = 1; type <= 4; ++type) TipGrid(type).MarkCurrentRow();
}

void TPuanBilForm::EnableEntry(bool enabled) {
    isClosed_ = !enabled;
    for (TControl* control : std::initializer_list<TControl*>{KYKM_tur, sira_no, sira_no_rehber, deger, tutar, Borctut,
                                                              BorcTak, borcFaiz, sira_no2, sira_no2_rehber, tutar2})
        control->SetEnabled(enabled);
}

void TPuanBilForm::SicNoChange(TObject*) { sicilayChanged_ = true; }

// Finds the employee whose number was typed. The one who is shown is read again when it was not changed.
void TPuanBilForm::SicNoExit(TObject*) {
    const QString number = SicNo->Typed();
    if (number.isEmpty()) return SicNo->SetFocus();
    if (number != SicilNo() && !SicilAyVarMi(number))
        RaiseWarning(u"Bu ayın puantajında %1 sicil numaralı personel yok."_s.arg(number));
    SaveChanges();
    const bool isAnother = number != SicilNo();
    if (isAnother) UyariEksikFazlaGun();
    std::vector<Variant> key = EmployeeKey();
    key.back() = number;
    Qu_SicilAy->FindKey(key);
    if (isAnother && KisisellestirilmisGorunum->Checked()) GorunumYukle();
    // While nobody was shown, only the edit behind the line's fields was open to Tab.
    if (ActiveControl() == golge_text && sira_no->CanFocus()) sira_no->SetFocus();
}

bool TPuanBilForm::SicilAyVarMi(const QString& number) const {
    const QString entered =
        MirvalenFlag("YENIPERSONELGETIRME") ? Sql(u" and (giristar <= %1)", SqlDate(LastDay())) : QString();
    TXQuery query(nullptr);
    return query.RecSQL(Sql(u"Select count(*) from SICILAY where SICILNO = (select SICILNO from SICIL where ISYERI = "
                            "%1 and SICILNO = %2%3 and ((CIKISTAR is null) or (CIKISTAR>=%4))) and %5",
                            CurrentCompany(), number, Raw(entered + SicKisitStr), SqlDate(FirstDay()), Raw(OfMonth()))) &&
           query.Field(0)->AsInteger() > 0;
}

void TPuanBilForm::SicNo_RehClick(TObject*) {
    TLookup employed = EmployeeLookup();
    employed.columns.pop_back();  // the day of leaving
    employed.restriction =
        Sql(u"(isyeri = %1) and (sicilno in (select sicilno from gircik where isyeri=%1 and "
            "((cikistar is null) or (cikistar >= %2)) and (giristar <= %3)))%4",
            CurrentCompany(), SqlDate(FirstDay()), SqlDate(LastDay()), Raw(SicKisitStr));
    PickInto(*SicNo, employed);
}

// --- Moving on ---

bool TPuanBilForm::HasChanges() {
    if (SicilNo().isEmpty()) return false;
    for (TXQuery* entered : {Qu_SicilAy, Puantaj_kyk, puantaj_m}) entered->UpdateRecord();
    return Qu_SicilAy->State() == TDataSetState::Edit && Qu_SicilAy->AnyFieldEdited();
}

void TPuanBilForm::SaveChanges() {
    if (!HasChanges()) return;
    const int type = Count(*Puantaj_kyk, u"TIP");
    const int number = Count(*Puantaj_kyk, u"SIRA_NO");
    Qu_SicilAy->Post();
    FindLine(*Puantaj_kyk, type, number);
}

// Behind the last field of a line.
void TPuanBilForm::golge_textEnter(TObject*) {
    if (isClosed_) return SicNo->SetFocus();
    HasChanges() ? Qu_SicilAy->Post() : Puantaj_kyk->Next();
    if (Puantaj_kyk->Eof()) {
        if (sira_no->CanFocus()) sira_no->SetFocus();  // where he goes on when he comes back from the missing days
        FinishEmployee();
        const QScopedValueRollback finished(isFinished_, true);
        TMirGFormDM& module = Module();
        if (!MirvalenFlag("PUANTAJDA_SONRAKI_SICILE_GECME")) module.NavButtonClick(module.GetButton(NavNext));
    }
    if (sira_no->CanFocus()) sira_no->SetFocus();
}

void TPuanBilForm::golge_text2Enter(TObject*) {
    SaveChanges();
    if (sira_no2->CanFocus()) sira_no2->SetFocus();
}

#include "moc_puan_bil_form.cpp"
