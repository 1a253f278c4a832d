#include "module/engine/lines/difference_payroll.h"

#include "framework/data/sql.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/sql_dialect.h"
#include "module/engine/calculation/brut2net_loader.h"
#include "module/engine/lines/line_amounts.h"
#include "module/engine/gross_up/net_to_gross.h"
#include "module/common/employments.h"
#include "module/common/months.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/results/merged_difference.h"
#include "platform/runtime/rounding.h"

namespace {

constexpr int InsertingText = 1692;
constexpr int ValuesText = 1693;
constexpr int AmountsText = 1694;

QString OfMonth(const DifferenceRun& run) {
    return CompanyMonth{{run.FarkYil, run.FarkAy}, CurrentCompany()}.Condition().text;
}

CompanyMonth CurrentMonth(const DifferenceRun& run) { return {{run.SimdikiYil, run.SimdikiAy}, CurrentCompany()}; }

QString CodeBounds(const DifferenceRun& run) {
    QString bounds;
    for (const auto& [sign, code] : {std::pair(u">="_s, run.BaslangicHesapKodu), {u"<="_s, run.BitisHesapKodu}})
        if (!code.trimmed().isEmpty()) bounds += Sql(u" and sicilay.hesapkodu %1 %2", Raw(sign), code.trimmed());
    return bounds;
}

QString SameEmployeeMonth(const QString& table) {
    return Sql(
        u"sicilay.isyeri = %1.isyeri and sicilay.sicilno = %1.sicilno and sicilay.yil = %1.yil and sicilay.ay = %1.ay "
        "and sicilay.ayici = 0",
        Raw(table));
}

// Lines of employees of those codes who worked in the month.
QString OfEmployees(const DifferenceRun& run, const QString& table) {
    return Sql(u" and sicilno in (select sicilay.sicilno from sicilay where %1%2 and %3)",
               Raw(SameEmployeeMonth(table)), Raw(CodeBounds(run)), WorksIn(u"sicilay"_s, {run.FarkYil, run.FarkAy}));
}

// Lines whose items are in the employee's wage code of that month and meet the condition.
QString OfItems(const QString& condition) {
    return u" and sira_no in (select hesapdet.sira_no from hesapdet, sicilay where "_s +
           SameEmployeeMonth(u"FPUANTAJ"_s) +
           u" and hesapdet.isyeri = sicilay.isyeri and hesapdet.hesapkodu = sicilay.hesapkodu and "
           "hesapdet.yil = sicilay.yil and hesapdet.ay = sicilay.ay and hesapdet.ayici = 0 and "
           "hesapdet.tip = fpuantaj.tip"_s +
           condition + u')';
}

QString OfKinds(QStringView kinds) { return Sql(u" and hesapdet.carpan in (%1)", KindsSql(kinds)); }

QString DifferenceLineFilter(const DifferenceRun& run) {
    return u" WHERE "_s + OfMonth(run) + OfEmployees(run, u"FPUANTAJ"_s) +
           OfItems(run.TumKazancYardim ? u" and "_s + OwedBackInTime() : OfKinds(WageKinds));
}

QString OldLines(const DifferenceRun& run) {
    const QString bounds = CodeBounds(run);
    return u" from fpuantaj where "_s + OfMonth(run) +
           (bounds.isEmpty() ? QString()
                             : u" and sicilno in (select sicilay.sicilno from sicilay where "_s +
                                   SameEmployeeMonth(u"fpuantaj"_s) + bounds + u')');
}

// To go on would pay him nothing, or his net as gross.
[[noreturn]] void RefuseWithoutTotals(const TDataSet& SicilAy) {
    throw EPayrollError(
        u"%1 sicil numaralı personelin %2/%3 ayı bordrosu hesaplanamadı; net ücret farkı brüte çevrilemez."_s.arg(
            Text(SicilAy, u"SICILNO"), Text(SicilAy, u"AY"), Text(SicilAy, u"YIL")));
}

}  // namespace

bool HasDifferenceLines(const DifferenceRun& Run) {
    return TXQuery(nullptr).RecSQL(TXQuery::SQLWithNoLock(u"Select sicilno"_s + OldLines(Run)));
}

QStringList LeaversWithoutWage(const DifferenceRun& Run) {
    QStringList employees;
    for (const TXQuery& row :
         Rows(Sql(u"SELECT SICILNO FROM SICIL WHERE %1 AND COALESCE(SICUCRETI, 0) = 0 AND COALESCE(SICNETI, 0) = 0 AND "
                  "SICILNO NOT IN (SELECT SICILNO FROM SICILAY WHERE %2) AND SICILNO IN (SELECT SICILNO%3) ORDER BY "
                  "SICILNO",
                  Raw(BuildWorkplaceFilter()), CurrentMonth(Run).Condition(), Raw(OldLines(Run)))))
        employees.append(Text(row, u"SICILNO"));
    return employees;
}

QString LastWageKind(const QString& company, const QString& employee) {
    return ReadText(Sql(u"SELECT UCRET_NEVI FROM TBLSICILAY WHERE ISYERI = %1 AND SICILNO = %2 AND AYICI = 0 ORDER BY "
                        "YIL DESC, AY DESC",
                        company, employee))
        .value_or(QString());
}

QString OwedBackInTime() { return Sql(u"(HESAPDET.TIP <> 3 OR HESAPDET.CARPAN IN (%1))", KindsSql(WageKinds)); }

bool IsDifferenceMerged(const CompanyMonth& month) {
    return HasRow(Sql(u"SELECT FARKVERGI FROM FARKDEVIR WHERE %1 AND FARKVERGI = 1", month.ConditionOfAllParts()));
}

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
    const QString paidLines = OfMonth(Run) + OfEmployees(Run, u"PUANTAJ"_s);
    if (const CompanyMonth month{{Run.FarkYil, Run.FarkAy}, CurrentCompany()}; IsSettled(month, CurrentMonth(Run))) {
        // A mistyped wage code has nothing to put in their place.
        if (!HasRow(u"SELECT SICILNO FROM PUANTAJ WHERE "_s + paidLines)) return;
        PutSettledAside(month);
    }
    const UnchangedPayroll unchanged;
    TXQuery query(nullptr);
    query.Execute(u"Delete"_s + OldLines(Run));

    Progress(InsertingText);
    query.Execute(
        u"INSERT INTO FPUANTAJ (ISYERI,SICILNO,YIL,AY,AYICI,TIP,SIRA_NO) "
        "SELECT ISYERI,SICILNO,YIL,AY,0,TIP,SIRA_NO FROM PUANTAJ WHERE "_s +
        paidLines);

    BeginNewTaxYear(CurrentMonth(Run), {Sql(u"SICILNO IN (SELECT SICILNO FROM FPUANTAJ WHERE %1)", Raw(OfMonth(Run)))});

    const QString lines = DifferenceLineFilter(Run);
    Progress(ValuesText);
    query.Execute(
        u"UPDATE FPUANTAJ SET DEGER=(SELECT SUM(P.DEGER) FROM PUANTAJ P WHERE P.ISYERI=FPUANTAJ.ISYERI AND "
        "P.SICILNO=FPUANTAJ.SICILNO AND P.YIL=FPUANTAJ.YIL AND P.AY=FPUANTAJ.AY AND P.TIP=FPUANTAJ.TIP AND "
        "P.SIRA_NO=FPUANTAJ.SIRA_NO)"_s +
        lines);
    Progress(AmountsText);
    query.Execute(
        Sql(u"UPDATE FPUANTAJ SET TUTAR=%1TUTARHESAPLA(ISYERI,SICILNO,YIL,AY,0,TIP,SIRA_NO,0,1,Deger,'E',%2,%3)%4",
            Raw(GetDboPrefix()), AmountDecimals(), Run.TumKazancYardim ? 'E' : 'H', Raw(lines)));
    // The function knows the month's own lines alone.
    if (SettledDifferences({{Run.FarkYil, Run.FarkAy}, CurrentCompany()}) > 0)
        query.Execute(Sql(u"UPDATE FPUANTAJ SET TUTAR = CASE WHEN TUTAR > %1 THEN ROUND(TUTAR - %1, %2) ELSE 0 END%3",
                          SettledOnLine, AmountDecimals(), Raw(lines)));
    // Nor what wasn't due in it: dues that weren't deducted, and the fares of who earned nothing. What the wage gives
    // for days or hours is due by them.
    query.Execute(u"UPDATE FPUANTAJ SET TUTAR = 0"_s + lines +
                  OfItems(u" and hesapdet.carpan not in ('U', 'A', 'G', 'S')"_s) +
                  u" AND TIP < 4 AND NOT EXISTS (SELECT P.TIP FROM PUANTAJ P WHERE P.ISYERI = FPUANTAJ.ISYERI AND "
                  "P.SICILNO = FPUANTAJ.SICILNO AND P.YIL = FPUANTAJ.YIL AND P.AY = FPUANTAJ.AY AND P.TUTAR <> 0 AND "
                  "(P.TIP = 1 AND FPUANTAJ.TIP < 3 OR P.TIP = FPUANTAJ.TIP AND P.SIRA_NO = FPUANTAJ.SIRA_NO))"_s);
    query.Execute(u"UPDATE FPUANTAJ SET NETI=TUTAR"_s + lines + u" AND FPUANTAJ.TIP<>4"_s +
                  OfItems(u" and hesapdet.iyedek2 = 1"_s + OfKinds(NetKinds)));
    query.Execute(u"UPDATE FPUANTAJ SET DEGER=0"_s + lines);
}

double GrossOfDifference(const TDataSet& SicilAy, const PayrollParameters& P, double Net, bool OfOwedWage) {
    if (Net <= 0) return 0;
    const int year = Count(SicilAy, u"YIL");
    const int month = Count(SicilAy, u"AY");
    const Net2BrutResult gross = CalculateNet2Brut(
        SicilAy, P, {.Net = Net, .Fark = true, .FarkYil = year, .FarkAy = month, .OfOwedWage = OfOwedWage});
    if (gross.Calculations == 0) RefuseWithoutTotals(SicilAy);
    return gross.Brut;
}

// --- Nets ---

void FollowCurrency(const TDataSet& Then, const TDataSet& Now) {
    const int currency = Count(Then, u"DOVIZ_CINSI");
    if (currency <= 0 || Count(Now, u"DOVIZ_CINSI") != currency ||
        IsYes(Then, u"NETTENGIT") != IsYes(Now, u"NETTENGIT"))
        return;
    const double growth = Divide(Amount(Now, u"DOVIZ_MAAS"), Amount(Then, u"DOVIZ_MAAS"));
    if (growth <= 0) return;
    for (const QStringView wage : {u"UCRETI", u"NETI"}) Now.FieldByName(wage)->SetAsFloat(Amount(Then, wage) * growth);
}

bool HasNetDifference(const TDataSet& Then, const TDataSet& Now) {
    if (!IsYes(Then, u"NETTENGIT") || Amount(Then, u"NETI") <= 0) return false;
    return Amount(Now, u"NETI") > (IsYes(Now, u"NETTENGIT") ? 0 : Amount(Then, u"NETI"));
}

void TFarkBrutlestirme::Brutlestir() {
    const UnchangedPayroll unchanged;
    OpenParameterQueries();
    OpenEmployeeQuery();
    ForEachEmployee([this] { GrossUpDifferenceEmployee(); });
    GrossUpNetItems();
}

void TFarkBrutlestirme::ForEachEmployee(const std::function<void()>& grossUp) {
    const UnchangedPayroll unchanged(FXQSicilAy);  // but for lines, which each reads before his are written
    for (; !FXQSicilAy.Eof(); FXQSicilAy.Next()) grossUp();
}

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
    const QString currentYear = Sql(u"%1 AND YIL = %2", Raw(company), run_.SimdikiYil);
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
    FXQSicilAy.RecSQL(TXQuery::SQLWithNoLock(u"SELECT * FROM SICILAY WHERE "_s + OfMonth(run_) +
                                             u" AND NETTENGIT = 'E' AND NETI > 0"_s + CodeBounds(run_)));
}

QString TFarkBrutlestirme::OfEmployee() const {
    return Sql(u" WHERE SICILNO = %1 AND %2", Text(FXQSicilAy, u"SICILNO"), Raw(OfMonth(run_)));
}

// The tax bracket is the one that the employee has reached by now: the inputs of a difference carry the cumulative
// bases of his current month.
void TFarkBrutlestirme::GrossUpDifferenceEmployee() {
    const TDataSet& then = FXQSicilAy;
    const EmployeeMonth today = CurrentMonth(run_).Employee(Text(then, u"SICILNO"));
    RowsOf wage(today.employee,
                Sql(u"SELECT UCRETI, NETTENGIT, NETI, DOVIZ_CINSI, DOVIZ_MAAS, SICILNO FROM SICILAY WHERE %1",
                    today.Condition()));
    // Who has left since has his wage on his card.
    if (wage.IsEmpty())
        wage = RowsOf(today.employee,
                      Sql(u"SELECT SICNETTENGIT NETTENGIT, SICNETI NETI, 0 DOVIZ_CINSI, SICILNO FROM SICIL WHERE %1",
                          today.ConditionOfEmployee()));
    if (wage.IsEmpty()) return;
    const TDataSet& now = *wage.begin();
    FollowCurrency(then, now);
    if (!HasNetDifference(then, now)) return;
    // The lines hold what is owed as net. It is made gross as a whole: it may begin in one tax bracket and end in
    // another.
    const double owed =
        RoundAmount(RowsOf(today.employee, u"SELECT SUM(TUTAR), SICILNO FROM FPUANTAJ"_s + OfEmployee() +
                                               OfItems(OfKinds(WageKinds)) + u" GROUP BY SICILNO"_s)
                        .Number());
    if (!IsZero(owed)) ScaleDifferenceLines(owed, GrossOfDifference(then, Parameters(), owed, true));
}

void TFarkBrutlestirme::ScaleDifferenceLines(double net, double gross) const {
    ExecuteSql(
        Sql(u"UPDATE FPUANTAJ SET NETI = TUTAR, TUTAR = ROUND(TUTAR * %1 / %2, %3)", gross, net, AmountDecimals()) +
        OfEmployee() + OfItems(OfKinds(WageKinds)));
}

void TFarkBrutlestirme::GrossUpNetItems() {
    const QString netLines =
        u" AND TIP <= 2 AND NETI > 0"_s + OfItems(OfKinds(NetKinds)) +
        Sql(u" AND EXISTS (SELECT D.TIP FROM HESAPDET D, SICILAY M WHERE %1 AND M.SICILNO = FPUANTAJ.SICILNO AND %2 "
            u"AND "
            "D.HESAPKODU = M.HESAPKODU AND D.TIP = FPUANTAJ.TIP AND D.SIRA_NO = FPUANTAJ.SIRA_NO AND D.IYEDEK2 = 1)",
            CurrentMonth(run_).Condition(u"M"), CurrentMonth(run_).Condition(u"D"));
    FXQSicilAy.RecSQL(TXQuery::SQLWithNoLock(u"SELECT * FROM SICILAY WHERE "_s + OfMonth(run_) + CodeBounds(run_) +
                                             u" AND SICILNO IN (SELECT SICILNO FROM FPUANTAJ WHERE "_s + OfMonth(run_) +
                                             netLines + u')'));
    ForEachEmployee([&] { GrossUpNetItemsOf(netLines); });
}

// Each by its own liabilities, on top of those before it.
void TFarkBrutlestirme::GrossUpNetItemsOf(const QString& netLines) {
    const PayrollParameters P = Parameters();
    const QString SicilNo = Text(FXQSicilAy, u"SICILNO");
    const int year = run_.FarkYil;
    const int month = run_.FarkAy;
    Brut2NetInputs inputs;
    if (!LoadBrut2NetInputs(inputs, FXQSirket, {.SicilNo = SicilNo, .Fark = true, .FarkYil = year, .FarkAy = month}))
        RefuseWithoutTotals(FXQSicilAy);

    const RowsOf items(SicilNo, u"SELECT TIP, SIRA_NO, NETI, SICILNO FROM FPUANTAJ"_s + OfEmployee() + netLines +
                                    u" ORDER BY TIP, SIRA_NO"_s);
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
        // A benefit in kind is agreed by what it is worth after its deductions, as cash is.
        for (Brut2NetTraR& line : inputs.lines)
            if (line.tip == item.tip && line.sira_no == item.sira_no) line.nakdi = true;
        puantaj_record without;
        CalculateBrut2Net(without, P,
                          {.SicilNo = SicilNo, .Fark = true, .FarkYil = year, .FarkAy = month, .Inputs = &inputs});
        const double net = Amount(row, u"NETI");
        Net2BrutRates rates;
        const double gross =
            SearchLineAmountForNet(FXQSicilAy, P, inputs, item, net, without.istihkak + net, rates).amount;
        updates.append(Sql(u"UPDATE FPUANTAJ SET TUTAR = %1 %2 AND %3", gross, Raw(OfEmployee()),
                           ItemKey::OfRow(row).Condition()));
    }
    ExecuteSql(updates.join(u"; "));
}
