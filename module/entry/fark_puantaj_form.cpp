/*
 * Shows and edits what employees are still owed for a past month. A typed month passes
 * Yil_ay_kontrol, is opened by OpenMonth from SICILAYEKR and is then held in month_, on which the
 * later queries rest. For the employee shown, ShowHeader loads his present wage and tax figures;
 * CalculateLine takes the raise from them and DegerLeri_Ata the tax totals. A settled month can
 * still be looked at but takes no input.
 */
#include "module/entry/fark_puantaj_form.h"

#include <QScopedValueRollback>

#include "framework/data/unsaved_input.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/sql_dialect.h"
#include "module/common/daily_hours.h"
#include "module/common/employments.h"
#include "module/common/payroll_numbers.h"
#include "module/engine/calculation/brut2net_loader.h"
#include "module/engine/lines/difference_payroll.h"
#include "module/engine/lines/line_amounts.h"
#include "module/engine/results/merged_difference.h"
#include "module/engine/results/month_results.h"
#include "module/shell/batch_window.h"
#include "module/shell/mir_gform_dm.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/table_editor_parts.h"
#include "platform/controls/field_note.h"

#include "module/entry/fark_puantaj_form.form.inc"

namespace {

const ProgramForm<TFarkPuantajForm> registration;
}  // namespace

// --- The month ---

void TFarkPuantajForm::FormCreate(TObject* Sender) {
    TPuantajPagesForm::FormCreate(Sender);
    month_ = CompanyMonth::Current(Sirket()).Shifted(-1);
    Ay->SetText(QString::number(month_.month));
    Yil->SetText(QString::number(month_.year));
    puantaj_sayfa->SetActivePage(yil_ay);
    // Called directly, so that the employee's header is hidden from the start, while the month
    // page is in front.
    puantaj_sayfaChange(Sender);
}

void TFarkPuantajForm::FormShow(TObject*) { Ay->SetFocus(); }

// The month is tested first, so the cursor goes there when both boxes are wrong. With SIMDIKIYIL
// at 2024, the years 1900 to 2024 pass.
YearMonth TFarkPuantajForm::Yil_ay_kontrol() const {
    const YearMonth month{Yil->AsInteger(), Ay->AsInteger()};
    if (month.month < 1 || month.month > 12) RefuseQuietly(*Ay, u"Ay 1 ile 12 arasında olmalı."_s);
    if (month.year < 1900 || month.year > Count(Sirket(), u"SIMDIKIYIL")) RefuseQuietly(*Yil, u"Yıl geçersiz."_s);
    return month;
}

// Runs when Tab leaves the year forwards. A click on another page's tab doesn't come here, so that page opens.
void TFarkPuantajForm::YilExit(TObject*) {
    Yil_ay_kontrol();
    puantaj_sayfa->SetActivePage(Kyk);
    SicNo->SetFocus();
}

void TFarkPuantajForm::puantaj_sayfaChanging(TObject*, bool& AllowChange) {
    // A refusal leaves this method before its last line, so the answer must be "no" beforehand;
    // otherwise the page would change despite a wrong month.
    AllowChange = false;
    Yil_ay_kontrol();
    AllowChange = true;
}

void TFarkPuantajForm::puantaj_sayfaChange(TObject*) {
    const bool showsEmployee = puantaj_sayfa->ActivePage() != yil_ay;
    Baslik->SetVisible(showsEmployee);
    Ozet->SetVisible(showsEmployee);
    if (!showsEmployee) return;
    const YearMonth typed = Yil_ay_kontrol();
    // Moving between pages with the same month keeps the query, and with it the current employee.
    // The company is cut off from month_ here because only year and month are typed.
    if (!Qu_SicilAy->Active() || typed != YearMonth(month_)) OpenMonth(typed);
}

void TFarkPuantajForm::OpenMonth(YearMonth typed) {
    // When the record may not be left, the boxes return to the open month, so that they agree with
    // the data on the pages. This must come before month_ is overwritten.
    if (Qu_SicilAy->Active() && !MayLeaveRecord(*Qu_SicilAy)) {
        Ay->SetText(QString::number(month_.month));
        return Yil->SetText(QString::number(month_.year));
    }
    const CompanyMonth current = CompanyMonth::Current(Sirket());
    month_ = {typed, current.company};
    FarkAyi->SetText(month_.Caption() + (IsSettled(month_, current) ? u" (%1 döneminde birleştirildi)"_s.arg(
                                                                          MonthOfMerge(month_, current).Caption())
                                                                    : QString()));
    NameCarriedRows(u"Sarkan"_s);
    {
        // The flag is off only while the query is closed and reopened. The inner block ends the
        // rollback before the flag is switched on, so the move to the first employee already finds
        // it on.
        const QScopedValueRollback waits(sicilayChanged_, false);
        Qu_SicilAy->Close();
        Qu_SicilAy->SQL()->SetText(u"SELECT * FROM SICILAYEKR WHERE "_s + OfMonth());
        Qu_SicilAy->Open();
    }
    sicilayChanged_ = true;
    if (Qu_SicilAy->RecordCount() > 0)
        Qu_SicilAy->First();
    else
        ShowNoEmployee();
    // This is only a hint: the month stays open even if no difference has been calculated for it.
    if (!HasRow(u"SELECT SICILNO FROM FPUANTAJ WHERE "_s + OfMonth()))
        ShowStatus(*this,
                   u"%1 için fark hesabı yapılmamış. Önce 110 numaralı programda yapınız."_s.arg(month_.Caption()));
    SicNo->SetFocus();
}

// --- The employee ---

// Clears the pages, so that nothing stays of the month that was shown before.
void TFarkPuantajForm::ShowNoEmployee() {
    OpenEmployeeMonth();
    pj_ = {};
    DegerLeri_Ata();
}

// A settled month is closed even where the base form would accept input.
bool TFarkPuantajForm::IsClosedForInput() const {
    return TPuantajPagesForm::IsClosedForInput() || IsSettled(month_, CompanyMonth::Current(Sirket()));
}

void TFarkPuantajForm::SicNoExit(TObject*) {
    const QString number = SicNo->TypedKey();
    if (number == SicilNo()) return;
    // The number is checked before anything is saved or moved, so a mistyped one leaves the shown
    // employee and his unsaved changes alone.
    if (!HasRow(Sql(u"SELECT SICILNO FROM SICILAY WHERE %1", month_.Employee(number).Condition())))
        RefuseQuietly(*SicNo, u"%1 puantajında %2 sicil numaralı personel yok."_s.arg(month_.Caption(), number));
    SaveChanges();
    // The employee's number is the last part of the key; the parts before it are kept from the
    // present key.
    std::vector<Variant> key = EmployeeKey();
    key.back() = number;
    Qu_SicilAy->FindKey(key);
}

void TFarkPuantajForm::SicNo_RehClick(TObject*) {
    TLookup employed = EmployeeLookup();
    employed.columns.pop_back();  // without the exit date
    // With 1 March as the first day, someone who left on 15 March is still offered, but someone
    // who left on 28 February is not.
    employed.restriction += Sql(u" AND %1", HasNotLeftBefore(FirstDay()));
    PickInto(*SicNo, employed);
}

// Tries up to three sources: the employee's row in the current month, then his card, then, if he
// left before the current month, his latest employment. The first source ends the search when it
// has a row.
void TFarkPuantajForm::ReadCurrentWageAndTax() {
    const EmployeeMonth now = CompanyMonth::Current(Sirket()).Employee(SicilNo());
    // A select without a row leaves these members as they are, so the previous employee's figures
    // would remain without this.
    sicucreti = sicneti = sicgv_mat = sicgv_kum = 0;
    TXQuery row(nullptr);
    const auto read = [&](const QString& select) {
        if (!row.RecSQL(select)) return false;
        // The conversion works on the row itself and therefore precedes the reading. The first
        // four columns are read by position: each select must deliver gross wage, net wage, tax
        // base and tax in that order.
        ConvertWageToPastTerms(*Qu_SicilAy, row, GetDailyHours(*Qu_SicilAy, Sirket()));
        sicucreti = row.Field(0)->AsFloat();
        sicneti = row.Field(1)->AsFloat();
        sicgv_mat = row.Field(2)->AsFloat();
        sicgv_kum = row.Field(3)->AsFloat();
        return true;
    };
    if (read(Sql(u"SELECT UCRETI, NETI, GV_MAT, GV_KUM, UCRET_NEVI, NETTENGIT, DOVIZ_CINSI, DOVIZ_MAAS FROM SICILAY "
                 "WHERE %1",
                 now.Condition())))
        return;
    // Gives the card's columns the names used in the first select, with 0 for the currency, which
    // the card doesn't supply here.
    const Raw ofCard{u"SICUCRET_NEVI UCRET_NEVI, 0 DOVIZ_CINSI, 0 DOVIZ_MAAS"_s};
    // Comes before the card is read, so that the figures below are those it leaves behind. Without
    // the right to change the current month, the card is read as it stands.
    if (RunningProgramMay(ChangeKind::Change, now.year, now.month)) BeginNewTaxYear(now, now.ConditionOfEmployee());
    read(Sql(u"SELECT SICUCRETI UCRETI, SICNETI NETI, SICGV_MAT, SICGV_KUM, %1 FROM SICIL WHERE %2", ofCard,
             now.ConditionOfEmployee()));
    const TDateTime exit = Qu_SicilAy->FieldByName(u"CIKISTAR")->AsDateTime();
    // With June as the current month, an exit on 31 May goes on to the search below; an exit on 1
    // June, or none, keeps the card's figures.
    if (!IsDateSet(exit) || exit >= now.FirstDay()) return;

    // The employee may have moved to another company of the group, so his latest wage there counts, too.
    const auto amount = [](const QString& column) {
        return Raw(Sql(IsSqlServer() ? u"CAST(DBO.SIFRECOZ( %1 ) AS DECIMAL(28,8))" : u"TO_NUMBER(SIFRECOZ( %1 ))",
                       Raw(column)));
    };
    // The select below returns 0 for both, but it may find no row, and then the card's tax figures
    // would stay.
    sicgv_mat = sicgv_kum = 0;
    read(
        Sql(u"SELECT %1 UCRETI, %2 NETI, 0, 0, %6 FROM TBLSICIL S, TBLGIRCIK G WHERE G.SICILNO = %3 AND S.ISYERI = "
            u"G.ISYERI AND "
            "S.SICILNO = G.SICILNO AND (G.ISYERI = %4 OR S.MERNISNO = %5) ORDER BY G.GIRISTAR DESC",
            amount(u"S.SICUCRETI"_s), amount(u"S.SICNETI"_s), now.employee, now.company, Text(*Qu_SicilAy, u"MERNISNO"),
            ofCard));
    // Until a later raise is entered, the card holds the wage of the first day or none, so it must not lower the
    // month's wage.
    sicucreti = std::max(sicucreti, AmountOfMonth(u"UCRETI"));
    sicneti = std::max(sicneti, AmountOfMonth(u"NETI"));
}

// An amount in KES_DEV_ISCI takes precedence: 23000 against a wage of 20000 gives 3000, whatever
// the present wage is. Otherwise 'H' compares the gross wages, while 'E' does so only if the net
// wage has changed; a gross wage that rose from 20000 to 21000 with the same net gives 0. Other
// letters give 0 too.
double TFarkPuantajForm::WageDifference() const {
    const double then = AmountOfMonth(u"UCRETI");
    if (const double agreed = AmountOfMonth(u"KES_DEV_ISCI"); agreed > 0) return agreed - then;
    const char agreement = Letter(*Qu_SicilAy, u"NETTENGIT");
    return agreement == 'H' || (agreement == 'E' && AmountOfMonth(u"NETI") != sicneti) ? sicucreti - then : 0;
}

void TFarkPuantajForm::ShowHeader() {
    TPuantajPagesForm::ShowHeader();
    ReadCurrentWageAndTax();
    const MergedTax merged = MergedTaxOf(month_.Employee(SicilNo()), CompanyMonth::Current(Sirket()));
    // Differences merged already are taken out of the year's figures, because DegerLeri_Ata adds
    // this month's results on top. A base of 100000 with 12000 merged leaves 88000; a negative
    // rest counts as 0.
    sicgv_mat = ZeroIfNegative(sicgv_mat - merged.base);
    sicgv_kum = ZeroIfNegative(sicgv_kum - merged.tax);
    Puan->RecSQL(Sql(u"SELECT * FROM %1 WHERE %2", DeclaredTotalsSql(month_.Employee(SicilNo())), Raw(OfEmployee())));
    UcretFarki->SetText(TutarYaz(WageDifference()));
}

// --- Lines ---

int TFarkPuantajForm::NoItemNumberText() const { return EmptyFieldText; }

// Calculates by the raise instead of the wage, in a copy of the employee-month that is never stored.
void TFarkPuantajForm::CalculateLine(const TDataSet& item) {
    TXQuery Fark_sicilay(nullptr);
    Fark_sicilay.RecSQL(u"SELECT * FROM SICILAY WHERE "_s + OfEmployee());
    // If the wage was 20000 and is 23000 now, the copy holds 3000, and the line is calculated on
    // that. Qu_SicilAy is passed along with the wage of the past month unchanged.
    Fark_sicilay.FieldByName(u"UCRETI")->SetAsFloat(sicucreti - Amount(Fark_sicilay, u"UCRETI"));
    Fark_sicilay.FieldByName(u"NETI")->SetAsFloat(sicneti - Amount(Fark_sicilay, u"NETI"));
    CalculateLineAmount({*Puantaj_kyk, item, *Qu_SicilAy, Fark_sicilay, item, Sirket()}, false, 1);
    // The note appears only if a quantity was entered for a time-based item and the missing raise
    // explains the zero; with a raise, the zero has another cause.
    if (Amount(*Puantaj_kyk, u"DEGER") != 0 && Amount(*Puantaj_kyk, u"TUTAR") == 0 && WageDifference() == 0 &&
        IsTimeMultiplier(Letter(item, u"CARPAN")))
        ShowNoteAt(*tutar,
                   u"Personelin ücret farkı olmadığı için program tutar hesaplamadı. Fark ödenecekse tutarı kendiniz "
                   "yazınız."_s);
}

void TFarkPuantajForm::CompleteMonthRow() { MarkLinesAsEntered(month_.Employee(SicilNo())); }

// Receiving the focus completes a line: pending changes are posted, or else the next line is
// reached, and the cursor returns to the item number for further typing. In a closed month it goes
// to the employee's number before anything is posted.
void TFarkPuantajForm::golge_textEnter(TObject*) {
    if (isClosed_) return SicNo->SetFocus();
    HasChanges() ? Qu_SicilAy->Post() : Puantaj_kyk->Next();
    if (sira_no->CanFocus()) sira_no->SetFocus();
}

// --- Results ---

void TFarkPuantajForm::Calculate(puantaj_record& pj) { pj = MonthResults(month_, true).OpenPartAsEntered(SicilNo()); }

// Until ShowHeader has opened the query there is no row to read, so the total is 0.
double TFarkPuantajForm::DeclaredTotal(QStringView total) const { return Puan->Active() ? Amount(*Puan, total) : 0; }

void TFarkPuantajForm::DegerLeri_Ata() {
    TPuantajPagesForm::DegerLeri_Ata();
    // Runs after the base, so these values replace what it wrote. With 88000 as the earlier tax
    // base and 5000 from this month, kum_gv_mat shows 93000.
    for (const auto& [edit, value] : {std::pair{dev_gv_mat, sicgv_mat},
                                      {kum_gv_mat, sicgv_mat + pj_.gv_mat_hes},
                                      {dev_gv_tutar, sicgv_kum},
                                      {kum_gv_tutar, sicgv_kum + pj_.gv_tut},
                                      {Kal_Gv, pj_.gv_tut - pj_.vi_mat}})
        edit->SetText(TutarYaz(value));
    for (TZelEdit* ofMonthlyPayroll : {NETopTerkin, SSKTerkin, UcretTerkin, olmali_kum_gv_tutar, fark_kum_gv_tutar,
                                       KumASGKumMat, NENetSarkanTutar, NEArge_DV_Terkin, NEDVMuaf})
        SetVisibleWithLabel(*ofMonthlyPayroll, false);
}

#include "moc_fark_puantaj_form.cpp"
