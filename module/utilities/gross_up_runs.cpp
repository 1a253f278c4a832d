/*
 * Calculates gross amounts from agreed nets and stores them, for payroll lines in PUANTAJ and for
 * the gross wage in SICILAY, and closes gaps between wage and earnings. The functions with a
 * CompanyRun go through its employees one by one. An employee who can't be handled is left out
 * with a message, so the others still get their amounts. The functions that return a bool look for
 * lines that call for a decision before such a run.
 */
#include "module/utilities/gross_up_runs.h"

#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "module/common/employee_locks.h"
#include "module/common/payroll_settings.h"
#include "module/engine/calculation/brut2net_loader.h"
#include "module/engine/gross_up/gross_up.h"
#include "module/engine/gross_up/net_to_gross.h"
#include "module/engine/lines/line_amounts.h"
#include "module/engine/lines/wage_rounding.h"
#include "module/engine/results/month_results.h"

namespace {

const QString NoGrossWageText = u"brüt ücreti hesaplanamadı, net ücretini 206 numaralı programda denetleyiniz."_s;

// With the parameter C_YEDEK1 the tax reduction for a disability belongs to the employee, so his gross wage is
// calculated as if he had no disability.
double CalculateGrossWage(const TDataSet& SicilAy, const TBordroGlobalQueries& queries) {
    const bool ignoresDisability = Text(queries.Glob(), u"C_YEDEK1").trimmed() == u"E";
    Brut2NetInputs inputs;
    // A gross of 0 stands for failure, which GrossUpWage reports to its caller.
    if (!LoadBrut2NetInputs(inputs, queries.xqPerGenel(), {.SicilNo = Text(SicilAy, u"SICILNO")})) return 0;
    if (ignoresDisability) inputs.mas.sakatlik_drc = 0;
    return CalculateNet2Brut(SicilAy, queries.Parameters(),
                             {.Net = Amount(SicilAy, u"NETI"),
                              .PerWageUnit = true,
                              .KeepPetition = ignoresDisability,
                              .Inputs = &inputs})
        .Brut;
}

// Recalculates the lines whose amount is a quantity times the wage. The new gross wage must
// already be stored, because the database function receives only keys and settings and has to find
// the wage itself.
void CalculateWageLines(const TDataSet& SicilAy, const TDataSet& Sirket) {
    const EmployeeMonth month = EmployeeMonth::OfRow(SicilAy);
    // The subquery refers to PUANTAJ by name, so this condition fits only statements on that
    // table.
    const Raw wageLines{
        Sql(u"%1 AND DEGER <> 0 AND EXISTS (SELECT D.TIP FROM HESAPDET D WHERE %2 AND D.HESAPKODU = %3 AND D.TIP = "
            "PUANTAJ.TIP AND D.SIRA_NO = PUANTAJ.SIRA_NO AND D.CARPAN IN (%4))",
            month.Condition(), month.CompanyMonth::Condition(u"D"), Text(SicilAy, u"HESAPKODU"),
            QuotedLettersSql(WageMultipliers))};
    ExecuteSql(
        Sql(u"UPDATE PUANTAJ SET TUTAR = %1TUTARHESAPLA(ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO, %2, %3, DEGER, "
            "'H', %4, 'H') WHERE %5",
            Raw(GetDboPrefix()), Count(Sirket, u"HESAPLANDI"), Count(Sirket, u"HESAPLANACAK"), AmountDecimals(),
            wageLines));
    // Rounding is settled once the amounts of all these lines are stored, and before the nets are
    // written.
    SettleWageRounding(month);
    // Deductions have a higher TIP and get no net.
    for (const TXQuery& line : Rows(Sql(u"SELECT TIP, SIRA_NO, DEGER FROM PUANTAJ WHERE %1 AND TIP <= 2", wageLines))) {
        const ItemKey item = ItemKey::OfRow(line);
        const double net = CalculateAmounts(SicilAy, *DefinitionOf(SicilAy, item), {.deger = Amount(line, u"DEGER")},
                                            Wage::Net, Sirket)
                               .tutar;
        ExecuteSql(LineUpdate(month, item, Sql(u"NETI = %1", net)));
    }
}

// HasFilledLines repeats this rule in SQL, so a change here has to be made there too.
bool IsNormalEarning(const TDataSet& definition) {
    return Count(definition, u"TIP") == Earning && Letter(definition, u"SSK_GUN") != 'H' && IsYes(definition, u"NAKDI");
}

// False when no gross wage gives the agreed net.
bool GrossUpWage(const TDataSet& SicilAy, const TBordroGlobalQueries& queries) {
    const double wage = CalculateGrossWage(SicilAy, queries);
    // Nothing has been written yet at this point, so the employee keeps his former gross wage and
    // lines.
    if (wage <= 0) return false;
    ExecuteSql(Sql(u"UPDATE SICILAY SET UCRETI = %1 WHERE %2", wage, EmployeeMonth::OfRow(SicilAy).Condition()));
    CalculateWageLines(SicilAy, queries.xqPerGenel());
    return true;
}

Raw AgreedNetCondition() { return {u"NETTENGIT = 'E' AND NETI <> 0"_s}; }

}  // namespace

bool HasAmountsWithoutNet(const SelectedEmployees& employees, const std::vector<ItemKey>& items) {
    return std::ranges::any_of(items, [&](const ItemKey& item) {
        // NULL needs its own test, since NETI = 0 isn't true for it in SQL.
        return employees.HasMatchingLine({Sql(u"%1 AND TUTAR <> 0 AND (NETI IS NULL OR NETI = 0)", item.Condition())});
    });
}

// Works in two passes for each employee. The first collects the agreed nets and sets later lines
// to 0, and the second calculates and stores the gross amounts in the order of the items. Because
// a result is stored before the next line is calculated, the next one builds on it.
void GrossUpItems(const CompanyRun& company, const std::vector<ItemKey>& items, bool treatsAmountsAsNets) {
    std::vector<ItemLines> lines;
    // The entries of lines and items share one index.
    for (const ItemKey& item : items) lines.emplace_back(company.month, item);
    company.ForEachEmployee([&](const TXQuery& SicilAy) {
        const EmployeeMonth month = EmployeeMonth::OfRow(SicilAy);
        std::vector<std::pair<ItemKey, LineAmounts>> agreed;
        bool hasWageDays = false;
        for (size_t i = 0; i < items.size(); ++i) {
            const LineAmounts* const line = lines[i].Of(month.employee);
            const auto definition = line ? DefinitionOf(SicilAy, items[i]) : nullptr;
            // A line with an amount of 500 and no net is skipped unless the clerk agreed to treat
            // amounts as nets. A line without both is skipped in either case.
            if (!definition || (line->neti == 0 && (line->tutar == 0 || !treatsAmountsAsNets))) continue;
            if (IsPartOfNetWage(SicilAy, *definition)) {
                hasWageDays = true;
                continue;
            }
            // The lines are grossed up one after the other. A later line must not count yet with the amount that an
            // earlier run gave it.
            if (!agreed.empty() && !FollowsFromWage(*definition))
                ExecuteSql(LineUpdate(month, items[i], u"TUTAR = 0"_s));
            // An agreed net has priority over the amount. With no net and an amount of 500, 500
            // becomes the net and the gross starts from 0.
            agreed.emplace_back(items[i], LineAmounts{line->deger, 0, line->neti != 0 ? line->neti : line->tutar});
        }
        // The message comes once for the employee, however many such lines he has, and his other
        // lines are still grossed up.
        if (hasWageDays) company.LeaveOut(month.employee, GrossUpNetWageAsWholeText);
        for (auto& [item, line] : agreed) {
            line.tutar = GrossOfLine(SicilAy, company.queries.Parameters(), item, line);
            ExecuteSql(LineUpdate(month, item, line));
        }
    });
}

void GrossUpAllLines(const CompanyRun& company) {
    const bool storesWages = GetSetting_TUMKYKBRUTUCRETGUNCELLE();
    company.ForEachEmployee([&](const TXQuery& SicilAy) {
        // The lock matters here only if the setting also lets the run store wages and the employee
        // has an agreed net wage. Otherwise his lines are grossed up even with a locked card.
        if (storesWages && HasNetWage(SicilAy) &&
            IsLeftOutAsLocked(company.run, company.month.company, Text(SicilAy, u"SICILNO")))
            return;
        GrossUpAllKYKLines(SicilAy, company.queries.Parameters(), {.WriteWageNets = true, .SpreadOverAllLines = true});
    });
}

void GrossUpWages(const CompanyRun& company) {
    const auto grossUp = [&](const TXQuery& SicilAy) {
        const EmployeeMonth month = EmployeeMonth::OfRow(SicilAy);
        if (IsLeftOutAsLocked(company.run, month.company, month.employee)) return;
        if (!GrossUpWage(SicilAy, company.queries)) company.LeaveOut(month.employee, NoGrossWageText);
    };
    // Selects the employees with an agreed net directly, so those with a gross wage don't appear
    // in the run and get no message.
    company.run.ForEachEmployee(
        Sql(u"SELECT * FROM SICILAYEKR WHERE %1 AND %2 ORDER BY SICILNO", company.Condition(), AgreedNetCondition()),
        grossUp, u"BRÜTLEŞTİRME ... "_s);
}

// Does for one employee what GrossUpWages does for a company. Without an agreed net it returns
// quietly, but a locked card or a failed calculation raises an error, as there is no run to report
// to.
void GrossUpWageOf(const EmployeeMonth& month) {
    TXQuery SicilAy(nullptr);
    if (!SicilAy.RecSQL(Sql(u"SELECT * FROM SICILAYEKR WHERE %1 AND %2", month.Condition(), AgreedNetCondition())))
        return;
    DemandUnlockedCard(month.company, month.employee);
    if (!GrossUpWage(SicilAy, TBordroGlobalQueries(month)))
        RaiseWarning(u"Personel %1: %2"_s.arg(month.employee, NoGrossWageText));
}

bool HaveAmountsNotFromInsurance(const SelectedEmployees& employees, const InsuranceItems& items) {
    return employees.HasMatchingLine(
        {Sql(u"TIP = %1 AND SIRA_NO IN (%2, %3, %4, %5) AND TUTAR <> 0 AND (NETI IS NULL OR NETI = 0)", int(Allowance),
             items.exempt, items.taxed, items.gross, items.sgkLiable)});
}

void GrossUpInsurances(const CompanyRun& company, const InsuranceItems& items) {
    company.ForEachEmployee([&](const TXQuery& SicilAy) {
        const InsuranceGrossUp insurance(SicilAy, company.queries, items);
        for (const int number : {items.exempt, items.taxed, items.gross, items.sgkLiable}) {
            const ItemKey allowance{Allowance, number};
            // The number 0 means that this item isn't used. An item in use that the employee's
            // account code lacks stops his calculation, and this is reported only if he has
            // premiums.
            if (number == 0 || DefinitionOf(SicilAy, allowance)) continue;
            if (insurance.HasPremiums()) company.LeaveOut(Text(SicilAy, u"SICILNO"), NotInPayrollText(allowance));
            return;
        }
        // The calculation counts the amount in DOGRUDANGIDER as already exempted, so it is set to 0 first.
        const auto storeExempt = [&](double amount) {
            ExecuteSql(Sql(u"UPDATE SICILAY SET DOGRUDANGIDER = %1 WHERE %2", amount,
                           EmployeeMonth::OfRow(SicilAy).Condition()));
        };
        if (Amount(SicilAy, u"DOGRUDANGIDER") != 0) storeExempt(0);
        // A result of 0 needs no write, since the column was already set to 0 above.
        if (const double exempt = insurance.Run(false); exempt != 0) storeExempt(exempt);
    });
}

bool HasFilledLines(const SelectedEmployees& employees, ItemKey item) {
    // Normal earnings are left out because CloseWageGaps adds to them in any case. Other filled
    // lines need a decision first.
    return employees.HasMatchingLine(
        {Sql(u"%1 AND TUTAR <> 0 AND NOT (TIP = 1 AND SSK_GUN <> 'H' AND NAKDI = 'E')", item.Condition())});
}

// Writes the difference between the monthly wage and the normal earnings of the month into one
// item. The difference can be negative, and then it lowers the line.
void CloseWageGaps(const CompanyRun& company, const WageGap& gap) {
    constexpr int wholeMonth = 30;
    const ItemLines lines(company.month, gap.item);
    const MonthResults results(company.month);
    company.ForEachEmployee([&](const TXQuery& SicilAy) {
        const EmployeeMonth month = EmployeeMonth::OfRow(SicilAy);
        // A missing letter counts as A, a monthly wage.
        if (Letter(SicilAy, u"UCRET_NEVI", 'A') != 'A')
            return company.LeaveOut(month.employee, u"ücreti aylık değil, farkı kapatılmaz."_s);
        const puantaj_record Pj = results.Of(month.employee);
        // 20 normal days and 10 days of leave make a whole month, while 25 and 4 give 29 and are
        // skipped.
        if (gap.onlyWholeMonths && Pj.ssk_norm_gun + Pj.ssk_izin_gun < wholeMonth) return;
        const double missing = RoundAmount(Amount(SicilAy, u"UCRETI") - Pj.normal_kazanc);
        if (missing == 0) return;
        // The gross of an agreed net wage is calculated from the net, so the stored gross wage may be out of date.
        if (HasNetWage(SicilAy))
            return company.LeaveOut(month.employee, u"ücreti netten anlaşmalı, farkı kapatılmaz."_s);

        const LineAmounts* const line = lines.Of(month.employee);
        const auto definition = line ? DefinitionOf(SicilAy, gap.item) : nullptr;
        // This also covers a missing line, so the line can be used without a further test below.
        if (!definition) return company.LeaveOut(month.employee, NotInPayrollText(gap.item));
        if (line->tutar != 0 && !IsNormalEarning(*definition)) {
            // The line already holds exactly the gap, as after an earlier run. Adding it again
            // would double it.
            if (RoundAmount(line->tutar) == missing) return;
            if (!gap.addsToFilledLines)
                return company.LeaveOut(
                    month.employee,
                    u"bu ayın puantajında %1 için zaten başka bir tutar var. 24 numaralı programda kontrol ediniz."_s
                        .arg(ShortCaption(gap.item)));
        }
        // With a gap of 0.50, an empty line gets 0.50 and a line of 100 gets 100.50.
        ExecuteSql(LineUpdate(month, gap.item, Sql(u"TUTAR = %1", RoundAmount(line->tutar + missing))));
    });
}
