/*
 * Calculates the employee rows of the payroll register and adds them up into company totals. A
 * RegisterCompany is bound to one company and one period. Its ProcessEmployee first settles dates,
 * wage kind and daily hours, then has Calculate fetch the payroll results and SumDaysAndHours add
 * up the payroll lines, which depends on the wage kind and hours found before.
 * AccumulateCompanyTotals takes finished rows one at a time. For a difference payroll (Fark), the
 * wage becomes the raise since that month and the lines come from another table.
 */
#include "module/payslips/register_figures.h"

#include "framework/foundation/messages.h"
#include "framework/data/sql.h"
#include "framework/foundation/sql_dialect.h"
#include "module/common/daily_hours.h"
#include "module/common/employments.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/common/row_dates.h"
#include "module/common/wage_conversion.h"
#include "module/engine/calculation/puantaj_hesap.h"
#include "module/engine/days/line_days.h"
#include "module/engine/incentives/k5510m80.h"
#include "module/engine/lines/difference_payroll.h"
#include "module/engine/lines/line_amounts.h"

double GetEmployeeWage(const EmployeeMonth& then, YearMonth current, double dailyHours) {
    const auto ofMonth = [](const EmployeeMonth& month) {
        return RowsOf(month.employee,
                      Sql(u"SELECT UCRETI, UCRET_NEVI, KES_DEV_ISCI, NETTENGIT, NETI, DOVIZ_CINSI, DOVIZ_MAAS, "
                          "SICILNO FROM SICILAY WHERE %1",
                          month.Condition()));
    };
    // Without a wage row for the past month there is nothing to compare with, so the raise is 0.
    const RowsOf past = ofMonth(then);
    if (past.IsEmpty()) return 0;
    const double paid = past.Number();
    // A positive KES_DEV_ISCI takes precedence over the wage of the current month: with 1200 there
    // and 1000 paid, the raise is 200 and no other month is read.
    if (const double agreed = Amount(*past.begin(), u"KES_DEV_ISCI"); agreed > 0) return agreed - paid;
    // Returns from its first row, so the card below is consulted only if the current month has no
    // row. Unlike the card, this comparison may give a negative result.
    for (const TXQuery& now : ofMonth(then.Shifted(current.Number() - then.Number()))) {
        ConvertWageToPastTerms(*past.begin(), now, dailyHours);
        return Amount(now, u"UCRETI") - paid;
    }
    // The card of a former employee may have a later raise, but also his first wage or none. A lower wage is therefore
    // not counted as a pay cut.
    const RowsOf card(then.employee, Sql(u"SELECT SICUCRETI UCRETI, SICUCRET_NEVI UCRET_NEVI, 0 NETI, 0 DOVIZ_CINSI, 0 "
                                         u"DOVIZ_MAAS, SICILNO FROM SICIL WHERE %1",
                                         then.ConditionOfEmployee()));
    // The wage is read from the card after this loop, so the code relies on the conversion
    // changing the row in place.
    for (const TXQuery& now : card) ConvertWageToPastTerms(*past.begin(), now, dailyHours);
    return ZeroIfNegative(card.Number() - paid);
}

// Both amounts are rounded before the subtraction. With rounding to cents, 140.006 and 10.004 give
// 140.01 - 10.00 = 130.01, which adds up to 140.01 again; rounding the difference 130.002 would
// lose a cent.
double WorkersSgkPremium(const puantaj_record& pj) { return RoundAmount(pj.ssk_isci) - RoundAmount(pj.isz_isci); }
double EmployersSgkPremium(const puantaj_record& pj) { return RoundAmount(pj.ssk_isvr) - RoundAmount(pj.isz_isvr); }

double EmployerPremiumOnWorkersBase(const puantaj_record& pj, YearMonth month) {
    const double onLeave =
        TPuantajHesap::DoGetIsverenOranForIsverenIzinPrimi(pj, TK5510M80::DoGetIsVersionOK(month.year, month.month));
    // Charges the leave part of the worker's base at the leave rate and the rest at the normal
    // rate, both including the worker's share, which is then taken off. With a base of 1000, 200
    // of it leave, rates of 15 for the worker, 22.5 for the employer and 20 on leave, and 150 paid
    // by the worker: 70 + 300 - 150 = 220.
    return (onLeave + pj.ssk_isci_oran) * pj.ssk_isci_izin_hes / 100 +
           (pj.ssk_isci_mat_hes - pj.ssk_isci_izin_hes) * (pj.ssk_isci_oran + pj.ssk_isvr_oran) / 100 - pj.ssk_isci;
}

namespace {

// Like EmployerPremiumOnWorkersBase, but without the unemployment premium.
double SgkPremiumOnWorkersBase(const puantaj_record& pj, YearMonth month) {
    // Scales the unemployment premium to the worker's base; a zero employer's base would divide by
    // zero, so it counts as a share of 1. Bases of 800 and 1000 give 0.8, and premiums of 10 and
    // 20 then deduct (10 + 20) * 0.8 - 10 = 14.
    const double share = pj.ssk_isvr_mat_hes == 0 ? 1 : pj.ssk_isci_mat_hes / pj.ssk_isvr_mat_hes;
    return RoundAmount(EmployerPremiumOnWorkersBase(pj, month)) -
           RoundAmount((pj.isz_isci + pj.isz_isvr) * share - pj.isz_isci);
}

}  // namespace

// Returns a reference so that callers can add to the field directly. Letters other than N, T and G
// count as leave; from the query in SumDaysAndHours that is 'I'.
double& WorkTime::Of(char dayKind) {
    return dayKind == 'N' ? normal : dayKind == 'T' ? rest : dayKind == 'G' ? holiday : leave;
}

// Keeps a reference to the rules, so they must outlive this object. month_ has to stay declared
// before results_ and workingDays_, whose initializers use it. If no working days are recorded, 30
// are assumed.
RegisterCompany::RegisterCompany(const QString& company, const RegisterRules& rules)
    : rules_(rules),
      month_{rules.period, company},
      results_(month_, rules.Fark),
      workingDays_(ReadNumber(Sql(u"SELECT CALISMAGUNU FROM AYCALGUN WHERE %1", month_.ConditionOfAllParts()), 30)),
      lines_{rules.Fark ? u"FPuantaj"_s : u"Puantaj"_s} {
    // withAmounts_ stays empty without this rule, and IncludesEmployee then doesn't consult it.
    if (!rules.FFarkHesapBas) return;
    for (const TXQuery& row :
         Rows(Sql(u"Select sicilno from %1 Where %2 And (tip in (1,2,3,4)) Group by sicilno Having Sum(tutar)>0",
                  lines_, rules.Fark ? month_.Condition() : month_.ConditionOfAllParts())))
        withAmounts_.insert(Text(row, u"SICILNO"));
}

double RegisterCompany::PremiumCeiling() const { return Amount(results_.queries.Glob(), u"SSK_TAV"); }

bool RegisterCompany::IsInAnotherMonth() const {
    return !rules_.Fark && YearMonth(CompanyMonth::Current(Row())) != rules_.period;
}

bool RegisterCompany::IncludesEmployee(const QString& SicilNo) const {
    const EmployeeMonth month = month_.Employee(SicilNo);
    if (rules_.Fark && RowsOf(SicilNo, Sql(u"SELECT SICILNO FROM SICILAY WHERE %1", month.Condition())).IsEmpty())
        return false;
    if (!WorksIn(month)) return false;
    return !rules_.FFarkHesapBas || withAmounts_.contains(SicilNo);
}

// The result holds pointers to the given row and to this company's row, so use it while this
// object lives and before the data set moves on.
RegisterEmployee RegisterCompany::ProcessEmployee(const TDataSet& SicilAyOtr) {
    const InCompany inCompany(month_.company);
    const EmployeeMonth month = month_.Employee(Text(SicilAyOtr, u"SICILNO"));
    RegisterEmployee e{.row = &SicilAyOtr, .Sirket = &Row(), .Fark = rules_.Fark};
    e.number = rules_.showsSskNumber ? e.Text(u"SSKNO") : month.employee;
    e.name = NameOf(SicilAyOtr);
    e.taxNumber =
        RowsOf(month.employee, Sql(u"SELECT VERGINO, SICILNO FROM SICIL WHERE %1", month.ConditionOfEmployee())).Text();
    // The result is dereferenced directly, so the employee must have an employment that began by
    // the last day of the register's month.
    const Employment work = *Employments::Of(month).LatestBegunBy(month.LastDay());
    e.entry = DateText(work.entry);
    // Judged by the current month, not the register's, so a difference payroll also shows an exit
    // that came after its own month.
    e.exit = DateText(work.HasEndedBy(rules_.current.LastDay()) ? work.exit : 0);

    e.wageKind = Letter(SicilAyOtr, u"UCRETTURU", 0);
    QString wageCode = e.Text(u"HESAPKODU");
    // The daily hours must follow the wage code that applied in the month of the difference
    // payroll. The code from the selection remains if that month has no row.
    if (rules_.Fark)
        for (const TXQuery& row :
             RowsOf(month.employee, Sql(u"SELECT HESAPKODU, SICILNO FROM SICILAY WHERE %1", month.Condition())))
            wageCode = row.Field(0)->AsString();
    e.dailyHours = EmployeeDailyHours(wageCode);
    const double wage = Amount(SicilAyOtr, u"UCRETI");
    e.Ucreti = rules_.Fark ? GetEmployeeWage(month, rules_.current, e.dailyHours) : wage;
    e.dailyWage = ToDailyWage(e.Text(u"UCRETTURU"), e.Ucreti, e.dailyHours, workingDays_);
    // Tests the wage in the selection row, not Ucreti, which is merely the raise in a difference
    // payroll. A missing wage kind is treated as 'A'.
    e.isMinimumWageEarner = RoundAmount(ToMonthlyWage(e.wageKind ? e.wageKind : 'A', wage, e.dailyHours, 30)) <=
                            Amount(results_.queries.Glob(), u"ASG_UCRET");

    Calculate(e, month);
    SumDaysAndHours(e, month);
    return e;
}

double RegisterCompany::EmployeeDailyHours(const QString& wageCode) {
    // Inserts an entry at once and reports whether the code is new, so the database is asked once
    // per wage code. The company and month are fixed for this object, so entries don't become
    // stale.
    const auto [known, isNew] = dailyHours_.try_emplace(wageCode);
    if (isNew)
        known->second = GetDailyHours(
            ReadNumber(Sql(u"SELECT GUNLUK_SAAT FROM HESAP WHERE %1 AND HESAPKODU = %2", month_.Condition(), wageCode)),
            Amount(Row(), u"GUNLUK_SAAT"));
    return known->second;
}

void RegisterCompany::Calculate(RegisterEmployee& e, const EmployeeMonth& month) const {
    Brut2NetInputs inputs;
    e.pj = e.open = results_.OpenPart(month.employee, &inputs);
    e.Dev_IkiAyOnceden_Sarf = inputs.mas.DEV_IKIAYONCEDEN_SARF;
    e.Dev_BirAyOnceden_Sarf = inputs.mas.DEV_BIRAYONCEDEN_SARF;
    e.Dev_Sarkan = inputs.mas.DEV_K5510M80_SARKAN;
    // Starts from the closed parts and adds the open one, while e.open keeps the open part alone
    // for the cumulative figures below.
    if (rules_.Ayicitop) {
        e.pj = results_.ClosedParts(month.employee);
        AddInWholeCents(e.pj, e.open);
    }
    const TNormalPuantajHesap normal(rules_.current.year, rules_.current.month);
    const TFarkPuantajHesap difference(rules_.current.year, rules_.current.month);
    // The cast gives both branches the base type as an lvalue, so the reference binds to the
    // chosen calculator without copying it.
    const TPuantajHesap& calculator = rules_.Fark ? static_cast<const TPuantajHesap&>(difference) : normal;
    // If the results are merged, an empty record is passed, so that the open part adds nothing to
    // the cumulative figures.
    const puantaj_record added = results_.IsMerged() ? puantaj_record() : e.open;
    e.kum_gv_mat = calculator.KumuleGelirVergisiMatrahi(added, *e.row);
    e.kum_gvergi = calculator.KumuleGelirVergisi(added, *e.row);
    e.kum_AsgUcrGVMat = calculator.KumASGUCRGelirVergisiMatrahi(added, *e.row);
}

void RegisterCompany::SumDaysAndHours(RegisterEmployee& e, const EmployeeMonth& month) const {
    // In this mode the difference lines still determine which lines count, but the values come
    // from the PUANTAJ lines with the same employee, type and sequence number.
    const bool asPaid = rules_.Fark && rules_.FGunNormBordrodan;
    QString select = Sql(
        u"Select %1.deger, ssk_gun, carpan, T.sicilno from %2 T, sicilay M, hesapdet%3 where %4 and M.isyeri = "
        u"T.isyeri and "
        "M.sicilno = T.sicilno and M.yil = T.yil and M.ay = T.ay and M.ayici = T.ayici and hesapdet.isyeri = "
        "T.isyeri and hesapdet.hesapkodu = M.hesapkodu and hesapdet.yil = T.yil and hesapdet.ay = T.ay and "
        "hesapdet.ayici = T.ayici and hesapdet.tip = T.tip and hesapdet.sira_no = T.sira_no and carpan in "
        "(%5) and (hesapdet.ssk_gun in ('N','I','T','G'))",
        Raw(asPaid ? u"PUANTAJ"_s : u"T"_s), lines_, Raw(asPaid ? u", PUANTAJ"_s : QString()),
        rules_.Ayicitop ? month.ConditionOfAllParts(u"T") : month.Condition(u"T"), QuotedLettersSql(TimeMultipliers));
    if (asPaid)
        select +=
            Sql(u" AND %1 AND PUANTAJ.SICILNO = T.SICILNO AND PUANTAJ.TIP = T.TIP AND PUANTAJ.SIRA_NO = T.SIRA_NO",
                month.ConditionOfAllParts(u"PUANTAJ"));

    const bool isHourly = e.wageKind == 'S';
    bool hasTurnedHours = false;
    for (const TXQuery& line : RowsOf(month.employee, select)) {
        double value = line.Field(0)->AsFloat();
        const char dayKind = Letter(line, u"SSK_GUN");
        const char unit = Letter(line, u"CARPAN");
        const bool isInHours = WageMultiplier(unit, e.wageKind) == 'S';
        e.hours.Of(dayKind) += isInHours ? value : value * e.dailyHours;
        // Hours become days if the rule asks for it, and regardless of the rule for employees who
        // aren't paid by the hour: 15 hours at 7.5 a day are 2 days. In the opposite case, an
        // hourly employee without the rule, 2 days become 15, so e.days then holds hours.
        if (isInHours && (rules_.saat2gun || !isHourly)) {
            // A zero needs no conversion, so it neither triggers the warning about missing daily
            // hours nor causes the rounding below.
            if (value == 0) continue;
            if (e.dailyHours == 0)
                RaiseWarning(
                    u"%1 %2: çalışma saatleri güne çevrilemedi, çünkü günlük çalışma saati girilmemiş. 1 "
                    "numaralı programda giriniz."_s.arg(month.employee, e.name));
            value /= e.dailyHours;
            hasTurnedHours = true;
        } else if (!rules_.saat2gun && unit == 'G' && isHourly) {
            value *= e.dailyHours;
        }
        e.days.Of(dayKind) += value;
    }
    // Values that were not converted from hours keep their fractions.
    if (!rules_.saat2gun && !hasTurnedHours) return;
    // A part of a day is paid as a whole normal day.
    double paid = e.days.normal + e.days.rest + e.days.holiday;
    // The total is taken before the parts are rounded, so fractions of rest days and holidays move
    // to the normal days: 20.4 + 4.3 + 1 = 25.7 becomes 26, with 4 rest days, 1 holiday and 21
    // normal days.
    RoundUpWhole(paid);
    RoundDownWhole(e.days.rest);
    RoundDownWhole(e.days.holiday);
    e.days.normal = paid - e.days.rest - e.days.holiday;
    if (rules_.saat2gun) RoundDownWhole(e.days.leave);
}

void RegisterSummary::AccumulateCompanyTotals(const RegisterEmployee& e, const RegisterRules& rules) {
    const puantaj_record& pj = e.pj;
    // The same rule selects the base in sskisvrm below, so that premium and base match.
    const double employer = rules.TabanHesapla ? SgkPremiumOnWorkersBase(pj, rules.period) : EmployersSgkPremium(pj);
    const double worker = WorkersSgkPremium(pj);
    sskisvr += employer;
    sskisci += worker;
    tasisvr += RoundAmount(pj.tas_isvr);
    topIsvrIssizlik += RoundAmount(pj.isz_isvr);
    topIsciIssizlik += RoundAmount(pj.isz_isci);
    sskisvrm += RoundAmount(rules.TabanHesapla ? pj.ssk_isci_mat_hes : pj.ssk_isvr_mat_hes);
    ++KisiSay;

    // Employees without gross pay are in KisiSay and the sums, but not in the head counts.
    if (pj.brut <= 0) return;
    const auto count = [&e](HeadCounts& heads) {
        ++(Letter(*e.row, u"CINSIYETI") == 'K' ? heads.women : heads.men);
        heads.disabled += Count(*e.row, u"SAKATLIKDERECE") > 0;
    };
    // An employee falls into exactly one of these two groups, and may in addition be counted in
    // the two groups below.
    count(e.isMinimumWageEarner ? minimumWage : otherWage);
    if (!pj.itibari && pj.maden_gun > 0) count(withoutTax);
    if (employer + worker == 0) count(withoutPremium);
}

double TopAgiRate(const TDataSet& Sirket) {
    const CompanyMonth month = CompanyMonth::Current(Sirket);
    // Oracle sorts nulls first in descending order, so NVL keeps an employee without a rate from
    // being taken as the highest; SQL Server already sorts nulls last here.
    const auto employee =
        ReadText(Sql(IsSqlServer() ? u"SELECT TOP 1 SICILNO FROM SICILAY WHERE %1 ORDER BY GECINDORAN DESC"
                                   : u"SELECT SICILNO FROM SICILAY WHERE %1 ORDER BY NVL(GECINDORAN,0) DESC",
                     month.ConditionOfAllParts()));
    return employee ? TNormalPuantajHesap(month.year, month.month).AsgariGecimIndirimOraniBul(*employee, Sirket) : 0;
}
