/*
 * Turns rows of UCRETSKALA into wages in SICILAY, by two routes. ApplyScaleCode takes one code in
 * one company and gives each range of service its step; ApplyScaleSteps takes a selection across
 * companies and matches years of service exactly. Both build one condition per step and pass it to
 * ApplyToEmployees, which sends each employee found to UpdateEmployeeMonthWage. That skips, notes
 * or writes the wage, and recalculates the payroll lines after writing.
 */
#include "module/entry/wage_scale_runs.h"

#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "module/common/employee_locks.h"
#include "module/common/payroll_settings.h"
#include "module/engine/gross_up/net_to_gross.h"
#include "module/engine/lines/changed_month.h"
#include "module/entry/employee_wage.h"

namespace {

// A row of the scale.
struct Step {
    explicit Step(const TDataSet& row)
        : code(Text(row, u"KOD")),
          years(Count(row, u"YILSAY")),
          wage(Amount(row, u"UCRET")),
          kind(Letter(row, u"UCRETNEVI", 'A')),
          agreement(Letter(row, u"NETANLASMA")),
          currency(Count(row, u"DOVIZTIPI")) {}

    bool IsInLira() const { return currency < 1; }
    bool IsNet() const { return agreement == 'E'; }
    // True only if kind, net agreement, currency and amount all agree with the step. For a step in
    // lira the currency wage must also be 0: an employee with UCRETI 20000 and DOVIZ_MAAS 500
    // doesn't count as paid by a step of 20000, because the currency wage still has to be cleared.
    bool IsPaidTo(const TDataSet& SicilAy) const {
        if (Letter(SicilAy, u"UCRET_NEVI", 'A') != kind) return false;
        if (Letter(SicilAy, u"NETTENGIT") != agreement) return false;
        if (!IsInLira()) return Count(SicilAy, u"DOVIZ_CINSI") == currency && Amount(SicilAy, u"DOVIZ_MAAS") == wage;
        return Amount(SicilAy, u"DOVIZ_MAAS") == 0 && Amount(SicilAy, IsNet() ? u"NETI" : u"UCRETI") == wage;
    }

    QString code;
    int years;
    double wage;
    char kind;
    char agreement;
    int currency;
};

// Converts the step's net wage by the step's wage kind, whatever kind the employee has had until now.
double GrossOfNet(const Step& step, TXQuery& SicilAy, const TBordroGlobalQueries& month) {
    SicilAy.FieldByName(u"UCRET_NEVI")->SetAsString(QString(QLatin1Char(step.kind)));
    SicilAy.FieldByName(u"NETTENGIT")->SetAsString(u"E"_s);
    return CalculateNet2Brut(SicilAy, month.Parameters(), {.Net = step.wage, .PerWageUnit = true}).Brut;
}

void UpdateEmployeeMonthWage(BatchRun& run, const Step& step, TXQuery& SicilAy, const TBordroGlobalQueries& month) {
    // Comes first so that an employee who already has this wage is neither reported as locked nor
    // recalculated.
    if (step.IsPaidTo(SicilAy)) return;
    const EmployeeMonth employee = EmployeeMonth::OfRow(SicilAy);
    if (IsLeftOutAsLocked(run, employee.company, employee.employee)) return;
    // Only a net step in lira needs a calculation. For a step in a foreign currency this holds the
    // currency amount, which serves just for the check below and is not written to UCRETI.
    const double gross = step.IsInLira() && step.IsNet() ? GrossOfNet(step, SicilAy, month) : step.wage;
    if (gross <= 0)
        return run.Note(
            u"%1 sicil numaralı personelin (işyeri %2) ücreti değiştirilmedi, çünkü brütü hesaplanamadı. Bu "
            "ayki puantajını ve skaladaki ücretini kontrol ediniz."_s.arg(employee.employee, employee.company));

    // A step in lira clears the employee's currency wage: otherwise that would be converted at the next exchange rates
    // and replace the step's wage.
    const QString amounts =
        step.IsInLira() ? Sql(u"UCRETI=%1, NETI=%2, DOVIZ_CINSI=0, DOVIZ_MAAS=0", gross, step.IsNet() ? step.wage : 0)
                        : Sql(u"DOVIZ_CINSI=%1, DOVIZ_MAAS=%2", step.currency, step.wage);
    // Created before the update and asked for the lines after it, so that it knows the month as it
    // was and calculates with the new wage.
    ChangedMonth changed(employee, month);
    ExecuteSql(Sql(u"Update Sicilay Set %1, NETTENGIT=%2, UCRET_NEVI=%3 Where %4", Raw(amounts), step.agreement,
                   step.kind, employee.Condition()));
    changed.UpdateLines();
}

// The code is stored on the employee's card in SICIL, not in the month's row, hence the subquery.
// It is limited to the company because the same SICILNO can occur in another one.
Raw HasCodeCondition(const CompanyMonth& month, const ScaleGrouping& grouping, const QString& code) {
    return {Sql(u"%1 AND SICILAY.SICILNO IN (SELECT SICILNO FROM SICIL WHERE ISYERI=%2 AND %3=%4)",
                month.Condition(u"SICILAY"), month.company, Raw(grouping.cardColumn), code)};
}

// SQL for an employee's years of service on the first day of the month.
Raw YearsOfServiceSql(const TDataSet& Sirket) {
    return {Sql(u"%1CALISMASURE(SICILAY.ISYERI,SICILAY.SICILNO,%2,%3)", Raw(GetDboPrefix()),
                Letter(Sirket, u"HANGIYILSAY", 'B'), SqlDate(CompanyMonth::Current(Sirket).FirstDay()))};
}

void ApplyToEmployees(BatchRun& run, const Step& step, const TBordroGlobalQueries& month, const QString& condition) {
    run.ForEachEmployee(
        EmployeeMonthWithDailyHoursSql({condition}),
        [&](TXQuery& SicilAy) { UpdateEmployeeMonthWage(run, step, SicilAy, month); }, u"Yansıtılıyor...Sicil No :"_s);
}

// The parentheses around the companies keep an OR inside that condition from escaping the other
// limits. Steps without a wage are excluded here, as ApplyScaleCode does in its loop. Limits of 2
// and 5 years add "and yilsay>=2 and yilsay<=5", so both ends are included.
Raw ConditionOf(const ScaleSelection& selection, YearMonth month) {
    QString condition = Sql(u"YIL=%1 AND AY=%2 and (%3) AND Ucret>0 and kod in(%4)", month.year, month.month,
                            selection.companies, selection.codesSql);
    if (!selection.firstCode.isEmpty()) condition += Sql(u" and kod>=%1", selection.firstCode);
    if (!selection.lastCode.isEmpty()) condition += Sql(u" and kod<=%1", selection.lastCode);
    if (selection.minYearsOfService) condition += Sql(u" and yilsay>=%1", *selection.minYearsOfService);
    if (selection.maxYearsOfService) condition += Sql(u" and yilsay<=%1", *selection.maxYearsOfService);
    return {condition};
}

// Why the company is skipped; empty when it isn't. Payroll lines are only calculated in a company's current month, so
// in another one they would not follow the new wage.
QString WhyLeftOut(const CompanyMonth& month) {
    TXQuery company(nullptr);
    if (!company.RecSQL(Sql(u"Select * from srkparam where isyeri=%1", month.company)))
        return u"%1 işyerinde hiçbir ücret değişmedi: özel parametreleri girilmemiş. Önce 13 numaralı programda "
               "giriniz."_s.arg(month.company);
    if (CompanyMonth::Current(company) != month)
        return u"%1 işyerinde ücretler değişmedi: açık ayı %2 değil. Skalayı o işyerinde yansıtınız."_s.arg(
            month.company, month.Caption());
    return {};
}

}  // namespace

std::optional<ScaleGrouping> ScaleGrouping::Of(char kind) {
    if (kind == 'G') return ScaleGrouping{u"PERGRUP"_s, u"GRUP"_s, u"GRUPKODU"_s};
    if (kind < '1' || kind > '5') return std::nullopt;
    // The digit becomes part of all three names: '3' gives PERKOD3, KOD3 and kod_3.
    const QLatin1Char number(kind);
    return ScaleGrouping{u"PERKOD"_s + number, u"KOD"_s + number, u"kod_"_s + number};
}

ScaleGrouping ScaleGrouping::OfCompany(const TDataSet& Sirket) {
    const std::optional<ScaleGrouping> grouping = Of(Letter(Sirket, u"UCRETSCALEKOD"));
    if (!grouping) RaiseWarning(u"Ücret skalası kodu seçilmemiş. Önce 13 numaralı programda seçiniz."_s);
    return *grouping;
}

// Goes from the highest step down, and each step is bounded above by the one before it. With steps
// at 0, 5 and 10 years, the conditions are >=10, then >=5 and <10, then >=0 and <5, so somebody
// with 7 years gets the step of 5 and no employee fits two different steps.
void ApplyScaleCode(BatchRun& run, const TBordroGlobalQueries& month, const QString& code) {
    const TXQuery& company = month.xqPerGenel();
    const CompanyMonth current = CompanyMonth::Current(company);
    const Raw hasCode = HasCodeCondition(current, ScaleGrouping::OfCompany(company), code);
    QString belowNextStep;
    for (const TXQuery& row : Rows(Sql(u"Select * from UCRETSKALA Where %1 And kod=%2 Order By Yilsay desc",
                                       current.ConditionOfAllParts(), code))) {
        const Step step(row);
        // A step without an amount would set the employees' wages to 0.
        if (step.wage > 0)
            ApplyToEmployees(
                run, step, month,
                Sql(u"%1 AND %2>=%3%4", hasCode, YearsOfServiceSql(company), step.years, Raw(belowNextStep)));
        // Set even when the step had no amount. If the step at 5 years is empty, somebody with 7
        // years keeps his present wage instead of falling back to the step at 0.
        belowNextStep = Sql(u" AND %1<%2", YearsOfServiceSql(company), step.years);
    }
}

QStringList ScaleCodes(const TDataSet& Sirket, const ScaleSelection& selection) {
    QStringList codes;
    for (const TXQuery& row : Rows(Sql(u"SELECT DISTINCT KOD FROM UCRETSKALA WHERE %1 ORDER BY KOD",
                                       ConditionOf(selection, CompanyMonth::Current(Sirket)))))
        codes.append(Text(row, u"KOD").trimmed());
    return codes;
}

// Unlike ApplyScaleCode, this matches years exactly: with steps at 5 and 10, somebody with 7 years
// gets nothing. The outer loop goes through the companies that have selected steps, and one that
// can't be processed is noted and passed over without stopping the rest.
void ApplyScaleSteps(BatchRun& run, const TDataSet& Sirket, const ScaleSelection& selection) {
    const ScaleGrouping grouping = ScaleGrouping::OfCompany(Sirket);
    const YearMonth current = CompanyMonth::Current(Sirket);
    const Raw selected = ConditionOf(selection, current);
    for (const TXQuery& listed :
         Rows(Sql(u"SELECT DISTINCT ISYERI FROM UCRETSKALA WHERE %1 Order by isyeri", selected))) {
        // Combines the month of `Sirket` with the company of the scale row; WhyLeftOut then checks
        // that this really is that company's current month.
        const CompanyMonth month{current, Text(listed, u"ISYERI")};
        if (const QString why = WhyLeftOut(month); !why.isEmpty()) {
            run.Note(why);
            continue;
        }
        // Lasts for one turn of the loop and is declared before the parameters, so it is in place
        // while they are created and is destroyed after them.
        const InCompany inCompany(month.company);
        const TBordroGlobalQueries parameters(month);
        for (const TXQuery& row : Rows(Sql(u"SELECT * FROM UCRETSKALA WHERE %1 AND ISYERI=%2 Order by kod,yilsay",
                                           selected, month.company))) {
            const Step step(row);
            // The grouping and the way of counting service come from `Sirket` for all companies;
            // only the month's condition and the parameters belong to the company in turn.
            ApplyToEmployees(run, step, parameters,
                             Sql(u"%1 AND %2=%3", HasCodeCondition(month, grouping, step.code),
                                 YearsOfServiceSql(Sirket), step.years));
            run.Show(u"Yansıtılıyor...Skala Kodu :"_s + step.code);
        }
    }
}
