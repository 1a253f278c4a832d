// The employee-months of the new month: copied from the closed one or made from the card, then brought up to date.

#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "module/common/minimum_wage_exemption.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/engine/incentives/incentive_service_year.h"
#include "module/engine/lines/carried_columns.h"
#include "module/engine/lines/wage_scale.h"
#include "module/period/transfer_steps.h"

namespace {

using namespace CarriedColumns;

// Ages are compared in calendar months, and 72 itself still counts as pre-school. A child born on
// any day of March 2018 is pre-school in March 2024 (72) and no longer in April (73).
constexpr int PreSchoolMonths = 72;

// Lets several inserts follow one another: a row that was kept or made by an earlier step is
// neither replaced nor inserted twice. The enclosing query must have SICIL in its FROM clause.
Raw HasNoRowYet(const CompanyTransfer& t) {
    return {Sql(u"NOT EXISTS (SELECT N.AY FROM SICILAY N WHERE %1 AND N.SICILNO = SICIL.SICILNO)",
                t.opened.Condition(u"N"))};
}

// Callers put their own select list before this text. Their condition may use columns of both
// SICILAY and SICIL.
Raw FromClosedMonthSql(const CompanyTransfer& t, const QString& condition) {
    return {
        Sql(u"FROM SICILAY, SICIL WHERE %1 AND SICIL.ISYERI = SICILAY.ISYERI AND SICIL.SICILNO = SICILAY.SICILNO "
            "AND %2 AND %3",
            t.closed.Condition(u"SICILAY"), Raw(condition), HasNoRowYet(t))};
}

// The new row starts in part 0 even if the closed month was split. The remission exclusions and
// DOGRUDANGIDER start afresh instead of being copied, and an empty ISCI_MEMUR becomes 'I'. The
// column lists and the values must stay in the same order.
void CopyEmployeeMonths(const CompanyTransfer& t, const QString& condition) {
    t.Execute(
        Sql(u"INSERT INTO SICILAY (ISYERI, SICILNO, YIL, AY, AYICI, ISCI_MEMUR, DOGRUDANGIDER, %1, %2) SELECT "
            "SICILAY.ISYERI, SICILAY.SICILNO, %3, %4, 0, %5(SICILAY.ISCI_MEMUR, 'I'), 0, %6, %7 %8",
            Raw(RemissionExclusionColumns), Raw(CopiedColumns), t.opened.year, t.opened.month, Raw(GetIsNullFunc()),
            Raw(NotExcludedValues), Prefixed(u"SICILAY."_s, CopiedColumns), FromClosedMonthSql(t, condition)));
}

// True for employees who are still employed on the first day of the new month. An employee whose `date` lies in the new
// month, or later in its year, is a hire and is handled separately.
QString StaysCondition(const CompanyTransfer& t, const QString& date) {
    // With March 2024 as the new month, an entry on 10 March 2024 is left out, while 10 February
    // 2024 and 10 March 2023 stay. The test for NULL is needed because a comparison with NULL is
    // neither true nor false, and the employee would be dropped.
    return Sql(u"NOT %1 AND (%2 IS NULL OR NOT (%3 >= %4 AND %5 = %6))", t.LeftBy(t.closed.LastDay()), Raw(date),
               SqlMonthOf(date), t.opened.month, SqlYearOf(date), t.opened.year);
}

// Uses a statement for each employee, so that an error concerns one person. It is shown with his
// number, and the loop goes on with the next one.
void CopyOneByOne(const CompanyTransfer& t) {
    for (const TXQuery& row :
         Rows(Sql(u"SELECT SICILAY.SICILNO %1", FromClosedMonthSql(t, StaysCondition(t, u"SICIL.BUNYE_GIRTAR"_s))))) {
        const QString number = Text(row, u"SICILNO");
        try {
            CopyEmployeeMonths(t, Sql(u"SICILAY.SICILNO = %1", number));
        } catch (const Exception& error) {
            ShowMessageBox(u"İşyeri - sicil kayıt işleminde hata \r\n"_s + number + u"\r\n"_s + error.Message(),
                           InformationMessage);
        }
    }
}

// Works in two steps: rows that are already in the new month but have no wage are filled from the
// card, then hires without a row get one.
void AddHires(const CompanyTransfer& t) {
    // The card of an employee who re-enters may have no wage. He then keeps the values of his employee month, such as
    // being paid by the day or hour.
    QStringList wage;
    for (const QString& column : WageColumnsWithSic.split(u','))
        wage.append(
            Sql(u"%1 = COALESCE((SELECT SIC%1 FROM SICIL WHERE SICIL.ISYERI = TBLSICILAY.ISYERI AND SICIL.SICILNO = "
                "TBLSICILAY.SICILNO), %1)",
                Raw(column)));
    // A single amount in UCRETI, NETI or DOVIZ_MAAS is enough to leave the row alone, so a wage
    // that was entered in advance isn't overwritten.
    t.Execute(
        Sql(u"UPDATE TBLSICILAY SET %1 WHERE %2 AND UCRETI IS NULL AND NETI IS NULL AND DOVIZ_MAAS IS NULL AND "
            "SICILNO IN (SELECT SICILNO FROM SICIL WHERE SICIL.ISYERI = %3 AND %4)",
            Raw(wage.join(u", ")), t.opened.Condition(), t.opened.company, t.InNewMonth(u"GIRISTAR")));
    // There is no earlier month to copy from, so the wage code is the company's DEFHESAP and the
    // other values come from the card. Some card columns have the prefix SIC and others have the
    // same name as in SICILAY, hence the two lists.
    t.Execute(
        Sql(u"INSERT INTO SICILAY (ISYERI, SICILNO, YIL, AY, AYICI, HESAPKODU, TASGERI, ISCI_MEMUR, DOGRUDANGIDER, "
            "%1, %2, %3) SELECT SICIL.ISYERI, SICIL.SICILNO, %4, %5, 0, SIRKET.DEFHESAP, 'H', 'I', 0, %6, %7, %8 FROM "
            "SICIL, SIRKET WHERE SICIL.ISYERI = %9 AND SIRKET.ISYERI = SICIL.ISYERI AND %10 AND %11",
            Raw(RemissionExclusionColumns), Raw(HireColumnsWithSic), Raw(HireColumns), t.opened.year, t.opened.month,
            Raw(NotExcludedValues), Prefixed(u"SICIL.SIC"_s, HireColumnsWithSic), Prefixed(u"SICIL."_s, HireColumns),
            t.opened.company, t.InNewMonth(u"GIRISTAR"), HasNoRowYet(t)));
}

char ScaleOf(const CompanyTransfer& t) { return Letter(t.SrkPrm, u"UCRETSCALEKOD"); }
// Chooses the date from which years of service are counted. UpdateWageKindByScale uses TERFITARIH
// for 'G' and BUNYE_GIRTAR for other letters; RaiseByWageScale has its own choice of dates.
char ServiceKindOf(const CompanyTransfer& t) { return Letter(t.SrkPrm, u"HANGIYILSAY", 'G'); }

// Reads the scale of the new month, so UCRETSKALA must have been carried over before. Service is
// measured on the day after the month ends. An employee without a matching scale row keeps his
// UCRET_NEVI. The letter 'H' switches the scale off, here and in RaiseByWageScale.
void UpdateWageKindByScale(const CompanyTransfer& t) {
    if (ScaleOf(t) == 'H') return;
    t.Execute(Sql(
        u"UPDATE SICILAY SET UCRET_NEVI = %1((SELECT UCRETNEVI FROM SICIL, UCRETSKALA WHERE UCRETSKALA.ISYERI = "
        "SICIL.ISYERI AND SICIL.ISYERI = SICILAY.ISYERI AND SICIL.SICILNO = SICILAY.SICILNO%2 AND UCRETSKALA.YIL = "
        "SICILAY.YIL AND UCRETSKALA.AY = SICILAY.AY AND YILSAY = %3CALISMASURE(SICIL.ISYERI, SICIL.SICILNO, %4, %5)), "
        "UCRET_NEVI) WHERE %6 AND %3UCRETDEGISECEK((SELECT %7 FROM SICIL WHERE SICIL.ISYERI = SICILAY.ISYERI AND "
        "SICIL.SICILNO = SICILAY.SICILNO), %8) = 'E'",
        Raw(GetIsNullFunc()), OfScaleGroup(ScaleOf(t)), Raw(GetDboPrefix()), ServiceKindOf(t),
        SqlDate(t.opened.LastDay() + 1), t.opened.ConditionOfAllParts(u"SICILAY"),
        Raw(ServiceKindOf(t) == 'G' ? u"TERFITARIH"_s : u"BUNYE_GIRTAR"_s), SqlDate(t.opened.LastDay())));
}

// --- Children ---

Raw AgeInMonths(YearMonth month) { return {Sql(u"DATEDIFF(MONTH, DTAR, %1)", SqlDate(month.FirstDay()))}; }
// The birthday must lie after the end of the new month, so a child drops out in the month of the
// birthday. Someone born on 15 March 2006 is under 18 in February 2024 but not in March.
Raw YoungerThan(const CompanyTransfer& t, int years) {
    return {Sql(u"%1 > %2", SqlAddYears(u"DTAR"_s, years), SqlDate(t.opened.LastDay()))};
}
Raw MinorOrStudent(const CompanyTransfer& t) {
    return {Sql(u"(%1 OR (TAHSILI IN ('Y','S','U') AND %2))", YoungerThan(t, 18), YoungerThan(t, 25))};
}

// Updates the employees who have relatives that meet the condition. CSAY is the number of these relatives.
void UpdateByRelatives(const CompanyTransfer& t, const QString& values, const QString& relatives,
                       const QString& sums = {}) {
    // The inner join passes over employees without a matching relative; their counts aren't set to
    // 0. `sums` is put right after CSAY and must begin with a comma.
    t.Execute(
        Sql(u"UPDATE S SET %1 FROM TBLSICILAY S INNER JOIN (SELECT ISYERI, SICILNO, COUNT(*) CSAY%2 FROM ES_COCUK "
            "WHERE ISYERI = %3 AND %4 GROUP BY ISYERI, SICILNO) C ON C.ISYERI = S.ISYERI AND C.SICILNO = "
            "S.SICILNO WHERE %5",
            Raw(values), Raw(sums), t.opened.company, Raw(relatives), t.opened.ConditionOfAllParts(u"S")));
}

const QString ChildrenCondition = u"TUR BETWEEN 4 AND 13"_s;

// If the setting limits the number of children, pre-school children are counted first.
QString ChildCountAssignments(const char* setting, const QString& prefix) {
    // A setting that holds no number gives 0, which means no limit.
    const int limit = int(ParseInt(MirvalenText(setting).trimmed()).value_or(0));
    Raw young{u"OKULONCESICOCUKSAY"_s};
    Raw older{u"DIGERCOCUKSAY"_s};
    if (limit >= 1) {
        // With a limit of 2, one pre-school child and three older ones give 1 and 1; three
        // pre-school children and one older give 2 and 0.
        older = {Sql(u"(CASE WHEN %1 + %2 <= %3 THEN %2 WHEN %1 < %3 THEN %3 - %1 ELSE 0 END)", young, older, limit)};
        young = {Sql(u"(CASE WHEN %1 <= %2 THEN %1 ELSE %2 END)", young, limit)};
    }
    // Without a prefix, COCUK_ADEDI counts the relatives found, whatever their age and the limit.
    // With a prefix it is the sum of the two limited numbers.
    return Sql(u"%1OKUL_ONCESI_COCUK = %2, %1ILKOKUL_COCUK = %3, %1COCUK_ADEDI = %4", Raw(prefix), young, older,
               Raw(prefix.isEmpty() ? u"CSAY"_s : young.text + u" + "_s + older.text));
}

// Each setting both switches on the recount of its own group of columns and may hold the limit for
// it.
void RecountChildren(const CompanyTransfer& t) {
    QStringList values;
    for (const auto& [setting, prefix] : {std::pair{"COCUKSAYGUNCELLE", QString()},
                                          {"SGKMUAFCOCUKSAYGUNCELLE", u"SSK_"_s},
                                          {"GVMUAFCOCUKSAYGUNCELLE", u"GV_"_s}})
        if (MirvalenFlag(setting)) values.append(ChildCountAssignments(setting, prefix));
    // An UPDATE without assignments would be invalid SQL.
    if (values.isEmpty()) return;
    // The two sums can't overlap, since they split at PreSchoolMonths. Past that age a child
    // counts as a minor or student, or up to 20 with one of the other TAHSILI letters.
    UpdateByRelatives(t, values.join(u", "), ChildrenCondition,
                      Sql(u", SUM(CASE WHEN %1 <= %2 THEN 1 ELSE 0 END) OKULONCESICOCUKSAY, SUM(CASE WHEN %1 > %2 AND "
                          "(%3 OR (TAHSILI IN ('I','O','L') AND %4)) THEN 1 ELSE 0 END) DIGERCOCUKSAY",
                          AgeInMonths(t.opened), PreSchoolMonths, MinorOrStudent(t), YoungerThan(t, 20)));
}

}  // namespace

// The first copy takes those who simply stay, and later steps add the rest. The exemption and the
// wage scale come last, because they work on rows that must exist by then.
void CreateEmployeeMonths(const CompanyTransfer& t) {
    if (MirvalenFlag("DURMAVEK"))
        CopyOneByOne(t);
    else if (t.girisCikisAyri)
        CopyEmployeeMonths(t, Sql(u"NOT %1 AND NOT %2", t.EntersInOrAfterNewMonth(), t.LeftBy(t.opened.LastDay())));
    else
        CopyEmployeeMonths(t, StaysCondition(t, u"SICIL.GIRISTAR"_s));
    // Picks up employees with a row in the closed month whom the first copy left out. With March
    // as the new month, someone leaving on 10 March comes in here. This must precede AddHires: a
    // row made from the card would keep the closed month's values from being copied.
    CopyEmployeeMonths(t,
                       Sql(u"(%1 OR SICIL.CIKISTAR >= %2)", t.EntersInOrAfterNewMonth(), SqlDate(t.opened.FirstDay())));
    if (t.girisCikisAyri) AddHires(t);
    ExemptMinimumWage(t.opened, t.opened.Condition());
    UpdateWageKindByScale(t);
}

void CocukSayilariniGuncelle(const CompanyTransfer& t) {
    // If the list has no such children for an employee, his count was entered by hand and stays.
    if (MirvalenFlag("AGICOCUKSAYISIGUNCELLE"))
        t.Execute(
            Sql(u"UPDATE TBLSICILAY SET B_YEDEK1 = (SELECT COUNT(*) %1 AND %2) WHERE %3 AND EXISTS (SELECT E.TUR %1)",
                Raw(u"FROM ES_COCUK E WHERE E.ISYERI = TBLSICILAY.ISYERI AND E.SICILNO = TBLSICILAY.SICILNO AND "
                    "E.TUR NOT IN (1,2,3) AND E.ASGDAHIL = 'E'"_s),
                MinorOrStudent(t), t.opened.Condition()));
    // The updates below use UPDATE with FROM and ISNULL, which are SQL Server's syntax.
    if (!IsSqlServer()) return;
    // Moves children who pass the pre-school age between the two months from one count to the
    // other. With counts of 2 and 1 and one such child, the result is 1 and 2. Both CASE
    // expressions see the old OKUL_ONCESI_COCUK, as SQL evaluates assignments on the row before
    // the change. If the stored count is smaller than CSAY, neither count changes.
    UpdateByRelatives(
        t,
        u"OKUL_ONCESI_COCUK = CASE WHEN ISNULL(OKUL_ONCESI_COCUK, 0) >= CSAY THEN OKUL_ONCESI_COCUK - CSAY ELSE "
        "OKUL_ONCESI_COCUK END, ILKOKUL_COCUK = CASE WHEN ISNULL(OKUL_ONCESI_COCUK, 0) >= CSAY THEN "
        "ISNULL(ILKOKUL_COCUK, 0) + CSAY ELSE ILKOKUL_COCUK END"_s,
        Sql(u"%1 AND %2 <= %4 AND %3 > %4 AND NOT %5", Raw(ChildrenCondition), AgeInMonths(t.closed),
            AgeInMonths(t.opened), PreSchoolMonths, IsAmong(u"SICILNO", t.kept.unchanged)));
    // Has to come last: its pre-school count already leaves these children out, and the step above
    // would subtract them a second time.
    RecountChildren(t);
}

void RaiseByWageScale(const CompanyTransfer& t, const TDataSet& Sicilay) {
    const char kind = ServiceKindOf(t);
    if (ScaleOf(t) == 'H' || (kind != 'B' && kind != 'G' && kind != 'K')) return;
    const auto date = [&](QStringView column) { return Sicilay.FieldByName(column)->AsDateTime(); };
    const bool sincePromotion = kind == 'G' && IsDateSet(date(u"TERFITARIH"));
    // 'B' counts from BUNYE_GIRTAR, 'G' from the promotion if there is one, and the remaining
    // cases from GIRISTAR.
    const TDateTime start = date(kind == 'B' ? u"BUNYE_GIRTAR" : sincePromotion ? u"TERFITARIH" : u"GIRISTAR");
    const DateParts anniversary = DecodeDate(start);
    // A raise takes effect on the first day of a month. Someone who started on 1 March gets it
    // when March is opened; someone who started on 15 March gets it when April is opened and March
    // is closed.
    if (!IsDateSet(start) || anniversary.month != (anniversary.day == 1 ? t.opened : t.closed).month) return;

    const QString number = Text(Sicilay, u"SICILNO");
    const TUcret wage =
        GetWageScaleWage(t.closed.year, t.closed.month, t.closed.company, number, kind, ScaleOf(t), true);
    // Without a wage in the scale, the employee keeps his present one.
    if (wage.Ucreti <= 0) return;
    const bool isCurrency = wage.DovTipi != 0;
    // A wage in foreign currency goes to DOVIZ_MAAS, and NETI and UCRETI stay as they are.
    // Otherwise DOVIZ_MAAS becomes 0 and the amount goes to NETI or UCRETI, depending on the kind
    // of agreement.
    t.Execute(
        Sql(u"UPDATE SICILAY SET UCRET_NEVI = %1, DOVIZ_CINSI = %2, DOVIZ_MAAS = %3, NETTENGIT = %4%5 WHERE %6",
            wage.UcretNevi, wage.DovTipi, isCurrency ? wage.Ucreti : 0, wage.NetAnlas ? 'E' : 'H',
            Raw(isCurrency ? QString() : Sql(u", %1 = %2", Raw(wage.NetAnlas ? u"NETI"_s : u"UCRETI"_s), wage.Ucreti)),
            t.opened.Employee(number).Condition()));
}

// The remission of law 5763, article 20, decreases with each year of service, and each step has its own law code.
QString K5763KanunNoGuncelle(const CompanyTransfer& t, const TDataSet& Sicilay, const puantaj_record& pj) {
    // The function only returns the statement, and running it is left to the caller. An empty text
    // means that there is nothing to change.
    if (!MirvalenFlag("K5763M20OTOKANUN") || !IsYes(Sicilay, u"K5763_M20_TERKIN")) return {};
    const QString number = Text(Sicilay, u"SICILNO");
    const TDateTime start =
        Sicilay.FieldByName(GetSetting_K5763M20GIRISTARKONTROL() ? u"GIRISTAR" : u"BUNYE_GIRTAR")->AsDateTime();
    double days = 0, before = 0, after = 0;
    const int year = GetIncentiveServiceYear(t.closed.company, number, days, start, before, after, pj.ssk_isvr_mat_hes,
                                             t.opened.year, t.opened.month);
    // Year 1 gives 14447, year 2 gives 84447 and year 5 gives 24447. Any number outside 1 to 5
    // falls outside the list and gives 00000.
    const QString code =
        QStringList{u"14447"_s, u"84447"_s, u"64447"_s, u"44447"_s, u"24447"_s}.value(year - 1, u"00000"_s);
    if (code == Text(Sicilay, u"SSKKANUN")) return {};
    return Sql(u"UPDATE SICILAY SET SSKKANUN = %1 WHERE %2", code, t.opened.Employee(number).Condition());
}
