/*
 * Works out the state's support for the minimum wage: supported premium days times a daily amount,
 * but at most the employer's premium payable. SupportCalculator takes days and cap from the month
 * before the payroll month. It limits the days to those of a reference month, chosen by
 * SupportReferenceMonth, if that lies in an earlier year. On request it also adds up the premiums
 * of the payroll month itself, by calculating the open part anew and reading stored totals for the
 * closed ones. SupportedDaysOf gives days and premium base per employee for a month.
 */
#include "module/engine/incentives/minimum_wage_support.h"

#include <algorithm>
#include <cmath>

#include "framework/data/xquery.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/sql_text.h"
#include "module/common/company_parameters.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/engine/incentives/laws.h"
#include "module/common/months.h"
#include "module/common/payroll_settings.h"
#include "module/common/unchanged_payroll.h"
#include "module/common/payroll_numbers.h"

namespace {

// Kinds of premium document (SICILAY.SSKBELGE) as SQL lists and conditions.
constexpr char SupportedDocuments[] =
    "'01','04','05','06','13','14','20','24','28','29','30','31','32','33','34','35','36','37'";
// Lacks 04, 05, 35 and 36, which MinersCondition selects. In mining companies ReferenceDays adds
// up both groups, so with NoMinersCondition they must not overlap, or a miner would count twice.
constexpr char ReferenceDocuments[] = "'01','06','13','14','20','24','28','29','30','31','32','33','34','37'";
constexpr char MinersCondition[] =
    "(SICILAY.SSKBELGE IN ('04','05','35','36') OR (SICILAY.SSKBELGE = '01' AND SICIL.TAS_HESNO IN ('35','36')))";
// Leaves out the miners among employees with one of the ReferenceDocuments.
constexpr char NoMinersCondition[] =
    " AND (SICILAY.SSKBELGE <> '01' OR COALESCE(SICIL.TAS_HESNO,'-') NOT IN ('35','36'))";

// In SQL a null operand makes a whole sum null, so one empty column would lose the other amounts
// of its row.
QString OrZero(const QString& value) { return u"%1(%2,0)"_s.arg(GetIsNullFunc(), value); }

QString PremiumDocumentCondition(const char* kinds) {
    return Sql(u"SICILAY.SSKBELGE IN (%1)", Raw(QLatin1StringView(kinds)));
}

// Selects employees without any of the remissions that exclude the support. Other remissions can be combined with it.
QString NoRemissionCondition(bool withLatest) {
    // A null flag counts as 'H', no remission. The result starts with AND, so it must follow
    // another condition, and the query must include SICILAY.
    QStringList flags = {u"KHK687_SGK_TERKIN"_s, u"KHK687_GV_TERKIN"_s, u"KHK687_DV_TERKIN"_s,
                         u"K4447_GM19_TERKIN"_s, u"K7166_M8_TERKIN"_s,  u"K4447_GM26_TERKIN"_s};
    if (withLatest) flags << u"K7256_M28_TERKIN"_s << u"K4447_M30_TERKIN"_s;
    QString condition;
    for (const QString& flag : flags)
        condition += Sql(u" AND %1(SICILAY.%2,'H') = 'H'", Raw(GetIsNullFunc()), Raw(flag));
    return condition;
}

// Remissions under article 30 of law 4447. EmployerPremiumSql doesn't subtract them, but PremiumOfClosedParts does.
constexpr QStringView Article30Columns[] = {u"TK4447_M30_TERKIN_TUTAR", u"TK4447_M30_ISZTER_TUTAR"};

// The SQL expression for the employer's premium in a row of `table`, without unemployment premium and remissions.
QString EmployerPremiumSql(const QString& table) {
    // The loop reads the table in laws.h, so a premium remission added there is subtracted here
    // too, unless it is excluded like the workers' one, which doesn't lessen the employer's share.
    QString sum = OrZero(table + u".TSSK_ISVR"_s) + u" - "_s + OrZero(table + u".YEDEK13"_s);
    for (const Remission& remission : Remissions) {
        const bool isWorkers = remission.amount == &puantaj_record::K6322_TERKIN_ISCI_TUTAR;
        if (remission.debt == Debt::Premium && !isWorkers && std::ranges::count(Article30Columns, remission.total) == 0)
            sum += u" - "_s + OrZero(table + u'.' + remission.total.toString());
    }
    return sum;
}

// Joins the rows of two tables that belong to the same employee and the same part of a month.
QString SameMonthCondition(const QString& a, const QString& b) {
    return Sql(
        u"%1.ISYERI = %2.ISYERI AND %1.SICILNO = %2.SICILNO AND %1.YIL = %2.YIL AND %1.AY = %2.AY AND %1.AYICI = "
        "%2.AYICI",
        Raw(a), Raw(b));
}

double Read(const QString& sql) {
    TXQuery query(nullptr);
    query.SetLog(false);
    return query.RecSQL(TXQuery::SQLWithNoLock(sql)) ? query.Field(0)->AsFloat() : 0;
}

double PremiumDays(const CompanyMonth& month, const QString& condition) {
    return Read(Sql(u"SELECT SUM(%1 + %2) FROM PUAN, SICILAY WHERE %3 AND %4 AND %5%6",
                    Raw(OrZero(u"PUAN.TSSK_NORM_GUN"_s)), Raw(OrZero(u"PUAN.TSSK_IZIN_GUN"_s)),
                    Raw(SameMonthCondition(u"PUAN"_s, u"SICILAY"_s)), month.ConditionOfAllParts(u"PUAN"),
                    Raw(PremiumDocumentCondition(SupportedDocuments)), Raw(condition)));
}

class SupportCalculator {
public:
    SupportCalculator(const PayrollParameters& P, YearMonth month)
        : P(P), company_(Text(*P.Sirket, u"ISYERI")), month_(month), previous_(month.Shifted(-1)) {}

    MinimumWageSupport Calculate(bool withPremium) {
        if (P.KodPrm->IsEmpty()) return {};
        const YearMonth base{Count(*P.KodPrm, u"ASGARIUCRETBAZYIL"), Count(*P.KodPrm, u"ASGARIUCRETBAZAY")};
        if (base.year <= 0 || base.month <= 0) return {};

        const YearMonth reference = SupportReferenceMonth({previous_, company_}, base);
        // Only a reference month of an earlier year limits the days: 310 current and 250 reference
        // days give 250. If SupportReferenceMonth finds no premium days in the year before, it
        // returns the current month, and all the current days count.
        const bool ofEarlierYear = reference.year < previous_.year;
        const double referenceDays = ofEarlierYear ? ReferenceDays(reference) : 0;
        const double currentDays = PremiumDays({previous_, company_}, NoRemissionCondition(false));
        if (referenceDays + currentDays <= 0) return {};

        MinimumWageSupport support;
        support.Gun = ofEarlierYear ? std::min(referenceDays, currentDays) : currentDays;
        // 250 days at 3.33 make 832.50, but with a payable premium of 700 the support is 700.
        support.Tutar = std::min(RoundAmount(support.Gun * DailyAmountOfSupport(*P.KodPrm)),
                                 RoundAmount(EmployerPremiumPayable({previous_, company_})));
        // PremiumOfCurrentPart calculates the payroll of every employee it selects, so the
        // premiums are worked out on request and only if there is support.
        if (withPremium && support.Tutar > 0) {
            support.KapananPrim = PremiumOfClosedParts();
            support.IsverenPrimi = PremiumOfCurrentPart() + support.KapananPrim;
        }
        return support;
    }

private:
    QString MonthCondition(const QString& table, YearMonth m) const {
        return CompanyMonth{m, company_}.ConditionOfAllParts(table).text;
    }

    // The insured days of employees whose daily premium base is within the limit. In mining companies the limit is
    // doubled for miners, and each of their mining days counts as one and a half.
    double ReferenceDays(YearMonth m) const {
        const double limit = DailyBaseLimitOfSupport(*P.KodPrm);
        const QString occupation = Text(*P.Sirket, u"SSK_MESLEK");
        const bool isMining = occupation == u"0520" || occupation == u"0510";
        double days = 0;
        VisitEmployees(
            m, PremiumDocumentCondition(ReferenceDocuments) + QLatin1StringView(isMining ? NoMinersCondition : ""),
            [&](double premiumDays, double, double dailyBase) {
                if (dailyBase <= limit) days += premiumDays;
            });
        if (!isMining) return days;

        double mining = 0;
        VisitEmployees(m, QLatin1StringView(MinersCondition),
                       [&](double premiumDays, double miningDays, double dailyBase) {
                           // At a limit of 100 a miner counts up to a daily base of 200. Of 30
                           // premium days with 21 in the mine, 21 go to `mining` and 9 to `days`.
                           if (dailyBase > 2 * limit) return;
                           mining += miningDays;
                           days += premiumDays - miningDays;
                       });
        // The half days are cut off after all miners are added up: two miners with 21 mining days
        // each give 42 + 21, where cutting off per miner would give 42 + 20.
        return days + mining + std::trunc(mining / 2);
    }

    // Calls `visit` once per employee, with the sums over the parts of the month. The difference
    // payrolls are summed in a subquery first, since joining their rows directly would repeat the
    // PUAN amounts.
    template <typename Visit>
    void VisitEmployees(YearMonth m, const QString& documents, Visit visit) const {
        TXQuery rows(nullptr);
        rows.SetLog(false);
        const QString sql =
            Sql(u"SELECT P.GUN, P.MADEN, P.MATRAH, F.MATRAH FARK FROM (SELECT PUAN.SICILNO NO, SUM(TSSK_NORM_GUN + "
                "TSSK_IZIN_GUN) GUN, SUM(TMADEN_GUN) MADEN, SUM(TSSK_ISVR_MAT_HES) MATRAH FROM PUAN, SICILAY, SICIL "
                "WHERE %1 AND %2 AND SICIL.ISYERI = SICILAY.ISYERI AND SICIL.SICILNO = SICILAY.SICILNO AND %3%4 GROUP "
                "BY PUAN.SICILNO) P LEFT JOIN (SELECT SICILNO NO, SUM(TSSK_ISVR_MAT_HES) MATRAH FROM FPUAN WHERE %5 "
                "GROUP BY SICILNO) F ON F.NO = P.NO",
                Raw(SameMonthCondition(u"PUAN"_s, u"SICILAY"_s)), Raw(MonthCondition(u"PUAN"_s, m)), Raw(documents),
                Raw(NoRemissionCondition(true)), Raw(MonthCondition(u"FPUAN"_s, m)));
        if (!rows.RecSQL(TXQuery::SQLWithNoLock(sql))) return;
        for (; !rows.Eof(); rows.Next()) {
            const double days = rows.Field(0)->AsFloat();
            const double base = rows.Field(2)->AsFloat() + rows.Field(3)->AsFloat();
            // The check also prevents a division by 0. Truncating matters at the limit: with two
            // decimals, 3,000.20 over 30 days is 100.00 and stays within a limit of 100, where
            // rounding would give 100.01.
            if (days != 0 && base != 0)
                visit(days, rows.Field(1)->AsFloat(), TruncateToDigits(AmountDecimals(), base / days));
        }
    }

    double PremiumOfCurrentPart() const {
        double sum = 0;
        TXQuery employees(nullptr);
        const QString months =
            Sql(u"SELECT SICILNO FROM SICILAY WHERE %1 AND AYICI = 0 AND %2", Raw(MonthCondition(u"SICILAY"_s, month_)),
                Raw(PremiumDocumentCondition(SupportedDocuments)));
        if (employees.RecSQL(TXQuery::SQLWithNoLock(months))) {
            const UnchangedPayroll unchanged(employees);
            for (; !employees.Eof(); employees.Next()) {
                puantaj_record Pj;
                CalculateBrut2Net(Pj, P,
                                  {.SicilNo = Text(employees, u"SICILNO"), .Yil = month_.year, .Ay = month_.month});
                sum += PremiumForSupport(Pj, Pj.ToplamSskTerkinTutari);
            }
        }
        return sum;
    }

    // The same sum as PremiumOfCurrentPart, from the stored totals of the month's closed parts.
    double PremiumOfClosedParts() const {
        QString ofPart = EmployerPremiumSql(u"PUAN"_s);
        for (const QStringView remission : Article30Columns)
            ofPart += u" - "_s + OrZero(u"PUAN."_s + remission.toString());
        // AYICI<>0 complements the AYICI = 0 of PremiumOfCurrentPart, so no part is counted in
        // both sums.
        return Read(Sql(u"SELECT SUM(%1) ISVERENPRIM FROM PUAN, SICILAY WHERE %2 AND %3 AND PUAN.AYICI<>0 AND %4",
                        Raw(ofPart), Raw(SameMonthCondition(u"PUAN"_s, u"SICILAY"_s)),
                        Raw(MonthCondition(u"PUAN"_s, month_)), Raw(PremiumDocumentCondition(SupportedDocuments))));
    }

    const PayrollParameters& P;
    const QString company_;
    const YearMonth month_;
    const YearMonth previous_;
};

}  // namespace

MinimumWageSupport CalculateMinimumWageSupport(const PayrollParameters& P, int Yil, int Ay, bool WithPremium) {
    return SupportCalculator(P, {Yil, Ay}).Calculate(WithPremium);
}

bool IsSupportedDocument(const QString& kind) {
    // The quotes make `kind` match a whole entry; without them 1 would be found inside 01. An
    // empty kind isn't found.
    return QLatin1StringView(SupportedDocuments).contains(u'\'' + kind + u'\'');
}

YearMonth SupportReferenceMonth(const CompanyMonth& month, YearMonth base) {
    if (base.year == month.year) return month;
    // The search starts in the same month of last year, or in the base month if that is later in
    // last year, and runs to December. For March, a base in May of last year starts it at May, and
    // a base in a still earlier year at March. The first month with premium days wins.
    CompanyMonth m{{month.year - 1, month.month}, month.company};
    if (base.year == m.year) m.month = std::max(m.month, base.month);
    for (; m.month <= 12; ++m.month)
        if (PremiumDays(m, {}) > 0) return m;
    return month;
}

double EmployerPremiumPayable(const CompanyMonth& month) {
    // Some remissions also cover the workers' premiums, so they can exceed the employer's premium.
    const auto sumIn = [&](const QString& table) {
        return Read(Sql(u"SELECT SUM(%1) ISVERENPRIM FROM %2 WHERE %3", Raw(EmployerPremiumSql(table)), Raw(table),
                        month.ConditionOfAllParts(table)));
    };
    // Both tables are added before the floor of 0, so a difference payroll of -300 lowers a
    // premium of 1,000 to 700 instead of being cut to 0 by itself.
    return ZeroIfNegative(sumIn(u"PUAN"_s) + sumIn(u"FPUAN"_s));
}

std::map<QString, SupportedDays> SupportedDaysOf(const CompanyMonth& month) {
    TXQuery rows(nullptr);
    rows.SetLog(false);
    // The subquery gives the summed difference payrolls AYICI 0, so their base joins the PUAN row
    // with AYICI 0 and is counted once, however many parts the month has.
    rows.RecSQL(
        Sql(u"SELECT PUAN.SICILNO, SUM(%1 + %2) PEKGUN, SUM(CASE WHEN %3 THEN PUAN.TMADEN_GUN ELSE 0 END) MADENGUN, "
            "SUM(PUAN.TSSK_ISVR_MAT_HES + %4) MATRAH FROM PUAN INNER JOIN SICILAY ON %5 INNER JOIN SICIL ON "
            "SICIL.ISYERI = PUAN.ISYERI AND SICIL.SICILNO = PUAN.SICILNO LEFT JOIN (SELECT ISYERI, SICILNO, YIL, AY, 0 "
            "AYICI, SUM(TSSK_ISVR_MAT_HES) TSSK_ISVR_MAT_HES FROM FPUAN GROUP BY ISYERI, SICILNO, YIL, AY) FPUAN ON %6 "
            "WHERE %7 AND %8%9 GROUP BY PUAN.SICILNO",
            Raw(OrZero(u"PUAN.TSSK_NORM_GUN"_s)), Raw(OrZero(u"PUAN.TSSK_IZIN_GUN"_s)),
            Raw(QLatin1StringView(MinersCondition)), Raw(OrZero(u"FPUAN.TSSK_ISVR_MAT_HES"_s)),
            Raw(SameMonthCondition(u"PUAN"_s, u"SICILAY"_s)), Raw(SameMonthCondition(u"FPUAN"_s, u"PUAN"_s)),
            month.ConditionOfAllParts(u"PUAN"), Raw(PremiumDocumentCondition(SupportedDocuments)),
            Raw(NoRemissionCondition(true))));
    std::map<QString, SupportedDays> employees;
    for (; !rows.Eof(); rows.Next()) {
        const SupportedDays days{Amount(rows, u"PEKGUN"), Amount(rows, u"MADENGUN"), Amount(rows, u"MATRAH")};
        // Employees without days or without a base get no entry, so `all` is never 0 in the
        // result.
        if (days.all != 0 && days.base != 0) employees[Text(rows, u"SICILNO")] = days;
    }
    return employees;
}
