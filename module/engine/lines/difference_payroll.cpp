/*
 * Builds the lines in FPUANTAJ that pay employees what is still owed for a past month, and turns
 * net amounts among them into gross. RebuildDifferenceLines replaces the old lines with the keys
 * of the paid ones in PUANTAJ, then fills and corrects their amounts by SQL for all employees at
 * once. Brutlestir must run after it, because it takes the owed net from TUTAR and NETI: it first
 * scales the wage lines of employees with an agreed net wage, then grosses up single net items.
 * Both stages select lines with the same condition builders, based on the past month, the wage
 * codes and the multipliers.
 */
#include "module/engine/lines/difference_payroll.h"

#include "framework/data/sql.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/sql_dialect.h"
#include "module/engine/calculation/brut2net_loader.h"
#include "module/engine/lines/item_lines.h"
#include "module/engine/lines/line_amounts.h"
#include "module/engine/gross_up/net_to_gross.h"
#include "module/common/daily_hours.h"
#include "module/common/employments.h"
#include "module/common/months.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/common/unchanged_payroll.h"
#include "module/common/wage_conversion.h"
#include "module/engine/results/merged_difference.h"
#include "platform/runtime/rounding.h"

namespace {

constexpr int InsertingText = 1692;
constexpr int ValuesText = 1693;
constexpr int AmountsText = 1694;

// Names no table, so the same text serves statements on FPUANTAJ, PUANTAJ and SICILAY.
QString OfPastMonth(const DifferenceRun& run) {
    return CompanyMonth{{run.FarkYil, run.FarkAy}, CurrentCompany()}.Condition().text;
}

CompanyMonth CurrentMonth(const DifferenceRun& run) { return {{run.SimdikiYil, run.SimdikiAy}, CurrentCompany()}; }

// A blank bound leaves its side open, and two blank bounds give an empty text. Codes 100 and 200
// give two conditions, >= 100 and <= 200. The text starts with "and" and names sicilay, so it must
// follow another condition in a query that uses this table without an alias.
QString WageCodeRangeCondition(const DifferenceRun& run) {
    QString bounds;
    for (const auto& [sign, code] : {std::pair(u">="_s, run.BaslangicHesapKodu), {u"<="_s, run.BitisHesapKodu}})
        if (!code.trimmed().isEmpty()) bounds += Sql(u" and sicilay.hesapkodu %1 %2", Raw(sign), code.trimmed());
    return bounds;
}

// Ties a subquery on sicilay to the row of the outer table, so that each line is checked against
// the employee's own month.
QString SameEmployeeMonthCondition(const QString& table) {
    return Sql(
        u"sicilay.isyeri = %1.isyeri and sicilay.sicilno = %1.sicilno and sicilay.yil = %1.yil and sicilay.ay = %1.ay "
        "and sicilay.ayici = 0",
        Raw(table));
}

// Restricts lines to employees who worked in the past month and had one of the chosen wage codes.
QString OfEmployeesWhoWorked(const DifferenceRun& run, const QString& table) {
    const CompanyMonth past{{run.FarkYil, run.FarkAy}, CurrentCompany()};
    return Sql(u" and %1.sicilno in (select sicilay.sicilno from sicilay where %2%3 and %4)", Raw(table),
               past.Condition(u"sicilay"_s), Raw(WageCodeRangeCondition(run)), WorksIn(u"sicilay"_s, past));
}

// Restricts lines of FPUANTAJ to items that meet `condition` in the wage code that the employee had in that month.
QString OfItemsWhere(const QString& condition) {
    // `condition` must be empty or start with "and". An item is identified by TIP and SIRA_NO
    // together: SIRA_NO is matched by the IN, and TIP by the comparison with the outer line.
    return u" and sira_no in (select hesapdet.sira_no from hesapdet, sicilay where "_s +
           SameEmployeeMonthCondition(u"FPUANTAJ"_s) +
           u" and hesapdet.isyeri = sicilay.isyeri and hesapdet.hesapkodu = sicilay.hesapkodu and "
           "hesapdet.yil = sicilay.yil and hesapdet.ay = sicilay.ay and hesapdet.ayici = 0 and "
           "hesapdet.tip = fpuantaj.tip"_s +
           condition + u')';
}

QString OfMultipliers(QStringView kinds) { return Sql(u" and hesapdet.carpan in (%1)", QuotedLettersSql(kinds)); }

// Without TumKazancYardim, only items that pay the wage are calculated. With it, the other
// earnings and benefits that OwedForPastMonthCondition allows are calculated too.
QString DifferenceLineFilter(const DifferenceRun& run) {
    return u" WHERE "_s + OfPastMonth(run) + OfEmployeesWhoWorked(run, u"FPUANTAJ"_s) +
           OfItemsWhere(run.TumKazancYardim ? u" and "_s + OwedForPastMonthCondition()
                                            : OfMultipliers(WageMultipliers));
}

// Without bounds, this covers all lines of the past month. With a bound, a line counts only if its
// employee has a row in SICILAY for that month with a code in the range.
QString FromOldDifferenceLinesSql(const DifferenceRun& run) {
    const QString bounds = WageCodeRangeCondition(run);
    return u" from fpuantaj where "_s + OfPastMonth(run) +
           (bounds.isEmpty() ? QString()
                             : u" and sicilno in (select sicilay.sicilno from sicilay where "_s +
                                   SameEmployeeMonthCondition(u"fpuantaj"_s) + bounds + u')');
}

// Throws, because to go on would pay the employee nothing, or pay his net as if it were gross.
[[noreturn]] void RefuseWithoutTotals(const TDataSet& SicilAy) {
    throw EPayrollError(
        u"%1 sicil numaralı personelin ücret farkı hesaplanamadı: %2/%3 ayının bordro bilgileri eksik. "
        "Sistem yöneticinize başvurunuz."_s.arg(Text(SicilAy, u"SICILNO"), Text(SicilAy, u"AY"),
                                                Text(SicilAy, u"YIL")));
}

}  // namespace

// Uses the same clause as the delete in RebuildDifferenceLines, so it tells whether that delete
// would find lines.
bool HasDifferenceLines(const DifferenceRun& Run) {
    return TXQuery(nullptr).RecSQL(TXQuery::SQLWithNoLock(u"Select sicilno"_s + FromOldDifferenceLinesSql(Run)));
}

// Finds employees with difference lines for whom GrossUpDifferenceEmployee would find no wage:
// they have no row in the current month, and the wages on their card are all zero or null. The
// lines must exist already, since the search starts from them.
QStringList LeaversWithoutWage(const DifferenceRun& Run) {
    QStringList employees;
    for (const TXQuery& row :
         Rows(Sql(u"SELECT SICILNO FROM SICIL WHERE %1 AND COALESCE(SICUCRETI, 0) = 0 AND COALESCE(SICNETI, 0) = 0 AND "
                  "COALESCE(SICDOVIZ_MAAS, 0) = 0 AND SICILNO NOT IN (SELECT SICILNO FROM SICILAY WHERE %2) AND "
                  "SICILNO IN (SELECT SICILNO%3) ORDER BY "
                  "SICILNO",
                  Raw(BuildWorkplaceFilter()), CurrentMonth(Run).Condition(), Raw(FromOldDifferenceLinesSql(Run)))))
        employees.append(Text(row, u"SICILNO"));
    return employees;
}

// The newest month comes first in the order. Without any month, the result is an empty text.
QString LastWageKind(const QString& company, const QString& employee) {
    return ReadText(Sql(u"SELECT UCRET_NEVI FROM TBLSICILAY WHERE ISYERI = %1 AND SICILNO = %2 AND AYICI = 0 ORDER BY "
                        "YIL DESC, AY DESC",
                        company, employee))
        .value_or(QString());
}

// Items of type 3 count only if they pay the wage. The outer parentheses keep the OR together when
// callers join this to other conditions with "and".
QString OwedForPastMonthCondition() {
    return Sql(u"(HESAPDET.TIP <> 3 OR HESAPDET.CARPAN IN (%1))", QuotedLettersSql(WageMultipliers));
}

bool IsDifferenceMerged(const CompanyMonth& month) {
    return HasRow(Sql(u"SELECT FARKVERGI FROM FARKDEVIR WHERE %1 AND FARKVERGI = 1", month.ConditionOfAllParts()));
}

// Clears the cumulative tax bases on the cards of employees who left before the current year,
// unless the bases were built up by difference payrolls of this year. If a card has 50,000 and the
// FPUAN rows since January add up to 50,000, it stays. If they add up to less, or there are none,
// it is cleared. The 0.005 absorbs rounding in the sum.
void BeginNewTaxYear(const CompanyMonth& current, const Raw& ofCards) {
    const QString stale =
        Sql(u"ISYERI = %1 AND %2 AND CIKISTAR > %3 AND CIKISTAR < %4 AND (SICGV_MAT <> 0 OR SICGV_KUM <> 0) AND NOT "
            "EXISTS (SELECT F.SICILNO FROM FPUAN F WHERE F.ISYERI = SICIL.ISYERI AND F.SICILNO = SICIL.SICILNO AND "
            "F.YEDEK16 >= %5 "
            "GROUP BY F.SICILNO HAVING SUM(F.TGV_MAT_HES) + 0.005 >= SICIL.SICGV_MAT)",
            current.company, ofCards, SqlDate(EncodeDate(1900, 1, 1)), SqlDate(EncodeDate(current.year, 1, 1)),
            YearMonth{current.year, 1}.Number());
    if (HasRow(u"SELECT SICILNO FROM SICIL WHERE "_s + stale))
        ExecuteSql(u"UPDATE SICIL SET SICGV_MAT = 0, SICGV_KUM = 0 WHERE "_s + stale);
}

void RebuildDifferenceLines(const DifferenceRun& Run, const std::function<void(int textNo)>& Progress) {
    const QString paidLines = OfPastMonth(Run) + OfEmployeesWhoWorked(Run, u"PUANTAJ"_s);
    if (const CompanyMonth month{{Run.FarkYil, Run.FarkAy}, CurrentCompany()}; IsSettled(month, CurrentMonth(Run))) {
        // Without any paid lines, as after a mistyped wage code, the settled lines stay where they are.
        if (!HasRow(u"SELECT SICILNO FROM PUANTAJ WHERE "_s + paidLines)) return;
        // Must come before the delete below, which makes no distinction between settled lines and
        // others.
        MoveSettledDifferenceAside(month);
    }
    const UnchangedPayroll unchanged;
    TXQuery query(nullptr);
    // Deletes more than the insert below restores: lines of employees who no longer count as
    // having worked in the past month disappear for good.
    query.Execute(u"Delete"_s + FromOldDifferenceLinesSql(Run));

    Progress(InsertingText);
    // Only the keys are copied. Lines that the filter below doesn't select get no amounts from the
    // updates that follow.
    query.Execute(
        u"INSERT INTO FPUANTAJ (ISYERI,SICILNO,YIL,AY,AYICI,TIP,SIRA_NO) "
        "SELECT ISYERI,SICILNO,YIL,AY,0,TIP,SIRA_NO FROM PUANTAJ WHERE "_s +
        paidLines);

    // Needs the lines just inserted, because they determine whose cards are checked.
    BeginNewTaxYear(CurrentMonth(Run),
                    {Sql(u"SICILNO IN (SELECT SICILNO FROM FPUANTAJ WHERE %1)", Raw(OfPastMonth(Run)))});

    const QString lines = DifferenceLineFilter(Run);
    Progress(ValuesText);
    // Puts the paid days or hours into DEGER for the moment, because TUTARHESAPLA in the next
    // update takes them from there.
    query.Execute(
        u"UPDATE FPUANTAJ SET DEGER=(SELECT SUM(P.DEGER) FROM PUANTAJ P WHERE P.ISYERI=FPUANTAJ.ISYERI AND "
        "P.SICILNO=FPUANTAJ.SICILNO AND P.YIL=FPUANTAJ.YIL AND P.AY=FPUANTAJ.AY AND P.TIP=FPUANTAJ.TIP AND "
        "P.SIRA_NO=FPUANTAJ.SIRA_NO)"_s +
        lines);
    Progress(AmountsText);
    query.Execute(
        Sql(u"UPDATE FPUANTAJ SET TUTAR=%1TUTARHESAPLA(ISYERI,SICILNO,YIL,AY,0,TIP,SIRA_NO,0,1,Deger,'E',%2,%3)%4",
            Raw(GetDboPrefix()), AmountDecimals(), Run.TumKazancYardim ? 'E' : 'H', Raw(lines)));
    // TUTARHESAPLA subtracts only what the month's own payroll has paid, so what settled difference payrolls have paid
    // is subtracted here.
    if (SettledDifferenceCount({{Run.FarkYil, Run.FarkAy}, CurrentCompany()}) > 0)
        query.Execute(Sql(u"UPDATE FPUANTAJ SET TUTAR = CASE WHEN TUTAR > %1 THEN ROUND(TUTAR - %1, %2) ELSE 0 END%3",
                          PaidBySettledDifferencesSql, AmountDecimals(), Raw(lines)));
    // An item that wasn't due in the past month isn't owed now either, such as union dues that weren't deducted, or
    // fares of an employee who earned nothing. Items that pay the wage are left out here, since their days or hours
    // decide.
    query.Execute(u"UPDATE FPUANTAJ SET TUTAR = 0"_s + lines +
                  OfItemsWhere(Sql(u" and hesapdet.carpan not in (%1)", QuotedLettersSql(TimeMultipliers))) +
                  u" AND TIP < 4 AND NOT EXISTS (SELECT P.TIP FROM PUANTAJ P WHERE P.ISYERI = FPUANTAJ.ISYERI AND "
                  "P.SICILNO = FPUANTAJ.SICILNO AND P.YIL = FPUANTAJ.YIL AND P.AY = FPUANTAJ.AY AND P.TUTAR <> 0 AND "
                  "(P.TIP = 1 AND FPUANTAJ.TIP < 3 OR P.TIP = FPUANTAJ.TIP AND P.SIRA_NO = FPUANTAJ.SIRA_NO))"_s);
    // Marks the items that were agreed as net: GrossUpNetItems later looks for NETI > 0. This must
    // follow the corrections of TUTAR above, or NETI would keep an amount that was since reduced
    // or set to zero.
    query.Execute(u"UPDATE FPUANTAJ SET NETI=TUTAR"_s + lines + u" AND FPUANTAJ.TIP<>4"_s +
                  OfItemsWhere(u" and "_s + IsNetWithoutFormulaCondition(u"hesapdet").text));
    // DEGER was only an input for TUTARHESAPLA, so it is cleared once the amounts are final.
    query.Execute(u"UPDATE FPUANTAJ SET DEGER=0"_s + lines);
}

// A net of zero or less has a gross of zero and starts no search. If the search made no
// calculation at all, its zero isn't a result, so the method throws instead of returning it.
double GrossOfDifference(const TDataSet& SicilAy, const PayrollParameters& P, double Net, bool IsOwedWage) {
    if (Net <= 0) return 0;
    const int year = Count(SicilAy, u"YIL");
    const int month = Count(SicilAy, u"AY");
    const Net2BrutResult gross = CalculateNet2Brut(
        SicilAy, P, {.Net = Net, .Fark = true, .FarkYil = year, .FarkAy = month, .IsOwedWage = IsOwedWage});
    if (gross.Calculations == 0) RefuseWithoutTotals(SicilAy);
    return gross.Brut;
}

// --- Grossing up net wages and net items ---

void RaiseWageByCurrency(const TDataSet& PastRow, const TDataSet& CurrentRow) {
    // Replaces the current liras with the past liras times the growth of the currency wage, so a
    // change in the exchange rate alone makes no difference. From 1,000 to 1,100 the growth is
    // 1.1, and past liras of 30,000 become 33,000. Nothing is replaced if the currency differs or
    // if only one of the wages is agreed as net.
    const int currency = Count(PastRow, u"DOVIZ_CINSI");
    if (currency <= 0 || Count(CurrentRow, u"DOVIZ_CINSI") != currency ||
        IsYes(PastRow, u"NETTENGIT") != IsYes(CurrentRow, u"NETTENGIT"))
        return;
    const double growth = Divide(Amount(CurrentRow, u"DOVIZ_MAAS"), Amount(PastRow, u"DOVIZ_MAAS"));
    if (growth <= 0) return;
    for (const QStringView wage : {u"UCRETI", u"NETI"})
        CurrentRow.FieldByName(wage)->SetAsFloat(Amount(PastRow, wage) * growth);
}

void ConvertWageToPastTerms(const TDataSet& PastRow, const TDataSet& CurrentRow, double DailyHours) {
    // A missing kind in the past month counts as 'A', and a missing current kind as the past one,
    // which leaves the two alike.
    const char past = Letter(PastRow, u"UCRET_NEVI", 'A'), current = Letter(CurrentRow, u"UCRET_NEVI", past);
    // The past month's kind chooses the target: 'G' daily, 'S' hourly, anything else monthly.
    // Months are taken as 30 days.
    const auto convert = past == 'G' ? WageToDaily : past == 'S' ? WageToHourly : WageToMonthly;
    for (const QStringView wage : {u"UCRETI", u"NETI", u"DOVIZ_MAAS"})
        CurrentRow.FieldByName(wage)->SetAsFloat(convert(current, Amount(CurrentRow, wage), 30, DailyHours));
    CurrentRow.FieldByName(u"UCRET_NEVI")->SetAsString(QString(QLatin1Char(past)));
    // Must come last, since the growth of DOVIZ_MAAS means something only when both amounts are
    // for the same unit of time.
    RaiseWageByCurrency(PastRow, CurrentRow);
}

bool HasNetDifference(const TDataSet& PastRow, const TDataSet& CurrentRow) {
    return HasNetWage(PastRow) && HasNetWage(CurrentRow);
}

// The parameter queries are opened first because both stages calculate with them. GrossUpNetItems
// loads other employees into FXQSicilAy, so it can start only when the first loop is finished.
void TFarkBrutlestirme::Brutlestir() {
    const UnchangedPayroll unchanged;
    OpenParameterQueries();
    OpenEmployeeQuery();
    ForEachEmployee([this] { GrossUpDifferenceEmployee(); });
    GrossUpNetItems();
}

// `grossUp` gets no argument: it reads the row at which FXQSicilAy stands, and must neither move
// nor reopen that query.
void TFarkBrutlestirme::ForEachEmployee(const std::function<void()>& grossUp) {
    const UnchangedPayroll unchanged(FXQSicilAy);  // lines change, but each employee's only after they were read
    for (; !FXQSicilAy.Eof(); FXQSicilAy.Next()) grossUp();
}

// Holds pointers to this object's queries, so it is useful only after OpenParameterQueries and
// while the object exists.
PayrollParameters TFarkBrutlestirme::Parameters() {
    return {.Sirket = &FXQSirket,
            .KodPrm = &FXQKodPrm,
            .Glob = &FXQGlob,
            .Gelir = &FXQGelir,
            .Ozgelir = &FXQOzGelir,
            .Vergiiade = &FXQVergiIade,
            .Ayortasi = &FXQAyOrtasi};
}

void TFarkBrutlestirme::OpenParameterQueries() {
    const QString company = u" WHERE "_s + BuildWorkplaceFilter();
    // The tax tables are those of the current year, unlike the settings of the company and
    // FXQGlob, which belong to the past month. The difference is taxed on top of the current
    // cumulative bases.
    const QString currentYear = Sql(u"%1 AND YIL = %2", Raw(company), run_.SimdikiYil);
    // If the past month has no settings of its own, the company's general ones are used.
    if (!FXQSirket.RecSQL(Sql(u"select * from TUMSIRKETAYOTR%1 AND SYIL=%2 AND SAY=%3 AND SAYICI=0", Raw(company),
                              run_.FarkYil, run_.FarkAy)))
        FXQSirket.RecSQL(u"select * from SIRKET"_s + company);
    FXQKodPrm.RecSQL(u"select * from KodPrm"_s + company);
    FXQGlob.RecSQL(Sql(u"Select * from glob%1 AND YIL = %2 AND AY = %3", Raw(company), run_.FarkYil, run_.FarkAy));
    FXQGelir.RecSQL(u"select * from gelir"_s + currentYear);
    FXQAyOrtasi.RecSQL(u"Select * from Ayortasi"_s + company);
    FXQOzGelir.RecSQL(u"Select * from Ozgelir"_s + currentYear);
    FXQVergiIade.RecSQL(u"Select * from VERGIIADE"_s + currentYear);
}

void TFarkBrutlestirme::OpenEmployeeQuery() {
    FXQSicilAy.RecSQL(TXQuery::SQLWithNoLock(u"SELECT * FROM SICILAY WHERE "_s + OfPastMonth(run_) +
                                             u" AND NETTENGIT = 'E' AND NETI > 0"_s + WageCodeRangeCondition(run_)));
}

// Starts with WHERE and depends on the current row of FXQSicilAy, so further conditions must be
// appended with "and".
QString TFarkBrutlestirme::OfEmployee() const {
    return Sql(u" WHERE SICILNO = %1 AND %2", Text(FXQSicilAy, u"SICILNO"), Raw(OfPastMonth(run_)));
}

// Uses the tax bracket that the employee has reached by now, because the inputs of a difference payroll have the
// cumulative bases of his current month.
void TFarkBrutlestirme::GrossUpDifferenceEmployee() {
    const TDataSet& then = FXQSicilAy;
    const EmployeeMonth today = CurrentMonth(run_).Employee(Text(then, u"SICILNO"));
    RowsOf wage(today.employee,
                Sql(u"SELECT UCRETI, UCRET_NEVI, NETTENGIT, NETI, DOVIZ_CINSI, DOVIZ_MAAS, SICILNO FROM SICILAY WHERE "
                    u"%1",
                    today.Condition()));
    // If the employee has left, his current wage is on his card. The card's amount in foreign currency may be older
    // than that of the past month, so it is used only if it is higher. Otherwise the amount in liras is used.
    const bool hasLeft = wage.IsEmpty();
    // The card's columns are renamed to those of SICILAY, so the code below needn't know where the
    // wage came from.
    if (hasLeft)
        wage = RowsOf(today.employee, Sql(u"SELECT SICUCRETI UCRETI, SICUCRET_NEVI UCRET_NEVI, SICNETTENGIT NETTENGIT, "
                                          u"SICNETI NETI, SICDOVIZ_CINSI DOVIZ_CINSI, "
                                          "SICDOVIZ_MAAS DOVIZ_MAAS, SICILNO FROM SICIL WHERE %1",
                                          today.ConditionOfEmployee()));
    if (wage.IsEmpty()) return;
    const TDataSet& now = *wage.begin();
    // Currency 0 makes RaiseWageByCurrency return early, which leaves the liras of the card in
    // place.
    if (hasLeft && Amount(now, u"DOVIZ_MAAS") <= Amount(then, u"DOVIZ_MAAS"))
        now.FieldByName(u"DOVIZ_CINSI")->SetAsInteger(0);
    const CompanyMonth month = CompanyMonth::OfRow(then);
    const QString codeHours =
        Sql(u"SELECT GUNLUK_SAAT FROM HESAP WHERE %1 AND HESAPKODU = %2", month.Condition(), Text(then, u"HESAPKODU"));
    ConvertWageToPastTerms(then, now,
                           GetDailyHours(UnchangedPayroll::Once(codeHours, [&] { return ReadNumber(codeHours); }),
                                         Amount(FXQSirket, u"GUNLUK_SAAT")));
    // If either wage isn't net, the lines already hold gross amounts and stay as they are.
    if (!HasNetDifference(then, now)) return;
    // The lines hold the net that is owed. Their sum is grossed up at once, since it may begin in one tax bracket and
    // end in another.
    const double owed =
        RoundAmount(RowsOf(today.employee, u"SELECT SUM(TUTAR), SICILNO FROM FPUANTAJ"_s + OfEmployee() +
                                               OfItemsWhere(OfMultipliers(WageMultipliers)) + u" GROUP BY SICILNO"_s)
                        .Number());
    // Without the check for zero, ScaleDifferenceLines would divide by zero.
    if (!IsZero(owed)) ScaleDifferenceLines(owed, GrossOfDifference(then, Parameters(), owed, true));
}

// Spreads the gross in proportion to the net. For lines of 600 and 400 with a gross of 1,400,
// TUTAR becomes 840 and 560. NETI receives the old TUTAR, because SQL evaluates both assignments
// with the values from before the update. Running this twice would gross up the gross.
void TFarkBrutlestirme::ScaleDifferenceLines(double net, double gross) const {
    ExecuteSql(
        Sql(u"UPDATE FPUANTAJ SET NETI = TUTAR, TUTAR = ROUND(TUTAR * %1 / %2, %3)", gross, net, AmountDecimals()) +
        OfEmployee() + OfItemsWhere(OfMultipliers(WageMultipliers)));
}

void TFarkBrutlestirme::GrossUpNetItems() {
    // An employee who has left has no current wage code, so the wage code of the past month is used.
    const auto codeIn = [](const CompanyMonth& month) {
        return Raw(Sql(u"(SELECT M.HESAPKODU FROM SICILAY M WHERE %1 AND M.SICILNO = FPUANTAJ.SICILNO)",
                       month.Condition(u"M")));
    };
    // An item must have one of the net multipliers in the past month's wage code, and IYEDEK2 = 1
    // in the current month's definition of the code. An item that is no longer marked there keeps
    // its amount as it is.
    const QString netLines =
        u" AND TIP <= 2 AND NETI > 0"_s + OfItemsWhere(OfMultipliers(NetMultipliers)) +
        Sql(u" AND EXISTS (SELECT D.TIP FROM HESAPDET D WHERE %1 AND D.HESAPKODU = COALESCE(%2, %3) AND D.TIP = "
            "FPUANTAJ.TIP AND D.SIRA_NO = FPUANTAJ.SIRA_NO AND D.IYEDEK2 = 1)",
            CurrentMonth(run_).Condition(u"D"), codeIn(CurrentMonth(run_)),
            codeIn({{run_.FarkYil, run_.FarkAy}, CurrentCompany()}));
    // Selects employees by the same `netLines` that later select their items, so each one found
    // has at least one item.
    FXQSicilAy.RecSQL(TXQuery::SQLWithNoLock(
        u"SELECT * FROM SICILAY WHERE "_s + OfPastMonth(run_) + WageCodeRangeCondition(run_) +
        u" AND SICILNO IN (SELECT SICILNO FROM FPUANTAJ WHERE "_s + OfPastMonth(run_) + netLines + u')'));
    ForEachEmployee([&] { GrossUpNetItemsOfEmployee(netLines); });
}

// Grosses up the employee's items one after the other, each with the premiums and taxes that it bears, and on top of
// the items before it.
void TFarkBrutlestirme::GrossUpNetItemsOfEmployee(const QString& netLines) {
    const PayrollParameters P = Parameters();
    const QString SicilNo = Text(FXQSicilAy, u"SICILNO");
    const int year = run_.FarkYil;
    const int month = run_.FarkAy;
    Brut2NetInputs inputs;
    // Loaded once for each employee. The calculations below share these inputs and change them
    // only in memory.
    if (!LoadBrut2NetInputs(inputs, FXQSirket, {.SicilNo = SicilNo, .Fark = true, .FarkYil = year, .FarkAy = month}))
        RefuseWithoutTotals(FXQSicilAy);

    const RowsOf items(SicilNo, u"SELECT TIP, SIRA_NO, NETI, SICILNO FROM FPUANTAJ"_s + OfEmployee() + netLines +
                                    u" ORDER BY TIP, SIRA_NO"_s);
    // Sets all net items to zero before the first search, because their amounts are still net and
    // would otherwise be counted as gross while another item is calculated.
    for (const TXQuery& row : items)
        for (Brut2NetTraR& line : inputs.lines)
            if (ItemKey{line.tip, line.sira_no} == ItemKey::OfRow(row)) line.tutar = 0;
    QStringList updates;
    for (const TXQuery& row : items) {
        const SearchedAmount item{.tip = Count(row, u"TIP"),
                                  .sira_no = Count(row, u"SIRA_NO"),
                                  .Fark = true,
                                  .FarkYil = year,
                                  .FarkAy = month};
        // The net agreed for a benefit in kind is its value after deductions, as for a payment in cash.
        for (Brut2NetTraR& line : inputs.lines)
            if (line.tip == item.tip && line.sira_no == item.sira_no) line.nakdi = true;
        puantaj_record without;
        // Calculates the pay without this item: earlier items count with their gross, while this
        // one and the later ones are still zero.
        CalculateBrut2Net(without, P,
                          {.SicilNo = SicilNo, .Fark = true, .FarkYil = year, .FarkAy = month, .Inputs = &inputs});
        const double net = Amount(row, u"NETI");
        Net2BrutRates rates;
        // Looks for the amount that raises istihkak by exactly the agreed net. If it is 20,000
        // without the item and the net is 500, the target is 20,500. The deductions that the item
        // causes are thereby covered by its own gross.
        const double gross =
            SearchLineAmountForNet(FXQSicilAy, P, inputs, item, net, without.istihkak + net, rates).amount;
        updates.append(Sql(u"UPDATE FPUANTAJ SET TUTAR = %1 %2 AND %3", gross, Raw(OfEmployee()),
                           ItemKey::OfRow(row).Condition()));
    }
    // The updates are written together after the last search, so an exception on the way leaves
    // all of this employee's items as they were.
    ExecuteSql(updates.join(u"; "));
}
