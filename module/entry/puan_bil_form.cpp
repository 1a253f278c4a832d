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
#include "framework/data/sql.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/engine/days/leave_days.h"
#include "module/engine/lines/line_amounts.h"
#include "module/engine/lines/wage_rounding.h"
#include "module/common/employments.h"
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

}  // namespace

CompanyMonth TPuanBilForm::Month() const { return CompanyMonth::Current(Sirket()); }

// --- The form ---

void TPuanBilForm::FormCreate(TObject* Sender) {
    TPuantajPagesForm::FormCreate(Sender);
    puantaj_sayfa->SetActivePage(Kyk);
    PrepareView();
    ekislemPopup(ekislem);
    NameCarriedRows(u"Kalan"_s);
    SicNo->QSuppState = u"WHERE SICILNO = '$VAL' AND "_s + OfMonth();

    Puantaj_kyk->AfterPost = [this, own = Puantaj_kyk->AfterPost](TObject* Sender) {
        own(Sender);
        if (storesOtherDays_) SettleWageRounding(EmployeeMonth::OfRow(*Qu_SicilAy));
    };
    Qu_SicilAy->SQL()->SetText(EmployeeMonthsSql());
    {
        const QScopedValueRollback waits(sicilayChanged_, false);
        Qu_SicilAy->Open();
    }
    sicil_kapat();  // no input until an employee is shown
}

// Shows the first employee only when the window is open: a month that cannot be calculated must not prevent that.
void TPuanBilForm::FormReady(TObject*) {
    if (Qu_SicilAy->RecordCount() > 0) Qu_SicilAy->First();
}

void TPuanBilForm::FormShow(TObject*) { SicNo->SetFocus(); }

void TPuanBilForm::FormKeyDown(TObject* Sender, quint16& Key, TShiftState Shift) {
    TPFormChild::FormKeyDown(Sender, Key, Shift);
    const bool withCtrl = Shift.ctrl && !Shift.alt;
    if (withCtrl && Key == 'S') {
        Key = Key::None;
        return mn_SicilKisitClick(Sender);
    }
    const bool pages = Shift.HasNoModifiers() && (Key == Key::PageUp || Key == Key::PageDown);
    if (pages && dynamic_cast<TZelvarGrid*>(ActiveControl())) return SaveChanges();  // the key only scrolls the grid
    if (pages || (withCtrl && (Key == Key::Home || Key == Key::End))) FinishEmployee();
}

// Unsaved input has been dropped by now with the clerk's consent, so only the stored month is finished here.
void TPuanBilForm::FormClose(TObject* Sender, TCloseAction& Action) {
    if (KisisellestirilmisGorunum->Checked()) GorunumSakla();
    try {
        if (WorksIn(Month().Employee(SicilNo()))) CalculateDayItemsAndCheckDays();
    } catch (const EAbort&) {
        Action = caNone;  // the clerk enters the missing days first
        return;
    } catch (const Exception& error) {  // a faulty formula must not keep the window open
        ShowMessageBox(error.Message(), InformationMessage);
    }
    TPFormChild::FormClose(Sender, Action);
}

// --- Employees ---

// Shows the employee whose number was typed. When it is the same number, the shown employee is read again.
void TPuanBilForm::SicNoExit(TObject*) {
    const QString number = SicNo->TypedKey();
    if (number.isEmpty() || (number != SicilNo() && !SicilAyVarMi(number))) return SicNo->SetFocus();
    SaveChanges();
    const bool isAnother = number != SicilNo();
    if (isAnother) UyariEksikFazlaGun();
    std::vector<Variant> key = EmployeeKey();
    key.back() = number;
    Qu_SicilAy->FindKey(key);
    if (isAnother && KisisellestirilmisGorunum->Checked()) GorunumYukle();
    // Before an employee was shown, Tab could only reach the hidden edit behind the line's fields, so the focus goes
    // back to the line's number.
    if (ActiveControl() == golge_text && sira_no->CanFocus()) sira_no->SetFocus();
}

bool TPuanBilForm::SicilAyVarMi(const QString& number) const {
    const QString entered =
        MirvalenFlag("YENIPERSONELGETIRME") ? Sql(u" and (giristar <= %1)", SqlDate(LastDay())) : QString();
    TXQuery query(nullptr);
    return query.RecSQL(Sql(u"Select count(*) from SICILAY where SICILNO = (select SICILNO from SICIL where ISYERI = "
                            "%1 and SICILNO = %2%3 and %4) and %5",
                            CurrentCompany(), number, Raw(entered + SicKisitStr), HasNotLeftBefore(FirstDay()),
                            Raw(OfMonth()))) &&
           query.Field(0)->AsInteger() > 0;
}

void TPuanBilForm::SicNo_RehClick(TObject*) {
    TLookup employed = EmployeeLookup();
    employed.columns.pop_back();  // without the exit date
    employed.restriction =
        Sql(u"(isyeri = %1) and (sicilno in (select sicilno from gircik where isyeri=%1 and "
            "%2 and (giristar <= %3)))%4",
            CurrentCompany(), HasNotLeftBefore(FirstDay()), SqlDate(LastDay()), Raw(SicKisitStr));
    PickInto(*SicNo, employed);
}

// --- Lines ---

bool TPuanBilForm::AllowsOnlyValueOrAmount() const { return MirvalenFlag("TUTARKAPATILSIN"); }

// Calculates by the wage that is stored now: another window or a colleague may have changed it since the employee was
// shown.
void TPuanBilForm::CalculateLine(const TDataSet& item) {
    TXQuery month(nullptr);
    const bool isStored =
        month.RecSQL(Sql(u"SELECT * FROM SICILAYEKR WHERE %1", Raw(EmployeeMonth::OfRow(*Qu_SicilAy).Condition())));
    const TXQuery& employee = isStored ? month : *Qu_SicilAy;
    CalculateLineAmount({*Puantaj_kyk, item, employee, employee, item, Sirket()}, Count(Sirket(), u"HESAPLANDI") != 0,
                        Count(Sirket(), u"HESAPLANACAK"));
}

void TPuanBilForm::CompleteMonthRow() {
    constexpr int didNotWork = 2;
    TField& sickLeave = *Qu_SicilAy->FieldByName(u"KONUT_AY_SAY");
    if (sickLeave.AsInteger() != didNotWork &&
        CountAutoSickLeaveDays(SicilNo(), Count(Sirket(), u"SIMDIKIAY"), Count(Sirket(), u"SIMDIKIYIL")) == didNotWork)
        sickLeave.SetAsInteger(didNotWork);
}

// Rounding is settled only when the line's days have changed: a typed amount stays, even if it misses the wage by a
// cent.
void TPuanBilForm::Puantaj_kykBeforePost(TObject* Sender) {
    TPuantajPagesForm::Puantaj_kykBeforePost(Sender);
    const ItemKey item = ItemKey::OfRow(*Puantaj_kyk);
    storesOtherDays_ = item.kind == Earning && ReadItem() && Letter(*item_, u"SSK_GUN") != 'H' &&
                       ReadLine(EmployeeMonth::OfRow(*Qu_SicilAy), item).deger != Amount(*Puantaj_kyk, u"DEGER");
}

void TPuanBilForm::Calculate(puantaj_record& pj) {
    CalismaGunuGoster();
    CalculateBrut2Net(pj, Module().GetGlobalQueries().Parameters(), {.SicilNo = SicilNo()});
}

// --- Going to the next line or employee ---

// The hidden edit behind a line's last field. Tab gets here when the line is complete.
void TPuanBilForm::golge_textEnter(TObject*) {
    if (isClosed_) return SicNo->SetFocus();
    HasChanges() ? Qu_SicilAy->Post() : Puantaj_kyk->Next();
    if (Puantaj_kyk->Eof()) {
        if (sira_no->CanFocus()) sira_no->SetFocus();  // where the clerk continues after entering missing days
        FinishEmployee();
        const QScopedValueRollback finished(isFinished_, true);
        TMirGFormDM& module = Module();
        if (!MirvalenFlag("PUANTAJDA_SONRAKI_SICILE_GECME")) module.NavButtonClick(module.GetButton(NavNext));
    }
    if (sira_no->CanFocus()) sira_no->SetFocus();
}

#include "moc_puan_bil_form.cpp"
