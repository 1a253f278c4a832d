/*
 * Builds the list of what the selected employees would be owed on one day. BuildReport opens the
 * selection, calculates each employee's pay with the rules of his company and joins the personal
 * values to those of the derived class. Totals are written at each change of company, unless the
 * companies are joined, and a grand total follows if the flags call for it. The selection must
 * deliver the employees of a company together, since a change is found only by comparing
 * neighbouring rows.
 */
#include "module/termination/liability_thread.h"

#include <map>

#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "module/common/employments.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/common/unchanged_payroll.h"
#include "module/payslips/list_reports.h"
#include "module/payslips/report_texts.h"
#include "module/selection/leavers.h"
#include "module/selection/zuvu_on_sorgu_form.h"

namespace {

enum { MaleText = 307, FemaleText = 308 };

Variant DateIn(const TDataSet& row, QStringView column) { return Variant::Date(row.FieldByName(column)->AsDateTime()); }

}  // namespace

TLiabilityThread::Values TLiabilityThread::ValuesOfPerson(const Liability& liability) {
    const TDataSet& employee = liability.employee;
    return {Text(employee, u"SICILNO"),
            Text(employee, u"TCKIMLIK"),
            NameOf(employee),
            PayrollText(Text(employee, u"CINSIYETI") == u"E" ? MaleText : FemaleText),
            DateIn(employee, u"DOGUMTARIHI"),
            liability.pay.Ucreti,
            DateIn(liability.Kidem, u"SIGORTA_ILK_GIR_TAR"),
            Variant::Date(liability.pay.GirisTar),
            Variant::Date(liability.exit),
            liability.pay.KCalg,
            liability.pay.KEsasGun};
}

void IncludeLeaversSince(TZuvuOnSorguForm& form, TDateTime date) {
    const YearMonth month = YearMonth::Of(date);
    // In the open month or later there is nothing to widen.
    if (month >= CompanyMonth::Current()) return;
    form.FarkYilAyKisitAyar(month.year, month.month);
    IncludeLeavers(form);
}

void TLiabilityThread::BuildReport() {
    const std::vector<ReportColumn> columns = Columns();
    // Employees who have already left in the open month are listed, too. An employee who enters on the report's date is
    // left out, because he is owed nothing yet.
    const TDateTime lastExit = std::min(options_.date, CompanyMonth::Current().FirstDay());
    // An employee who was transferred before the date is listed only with his new card. With DISTINCT, the database
    // reads the entries only once, and not again for each employee.
    TXQuery employees(nullptr);
    OpenSelected(employees,
                 Sql(u"SELECT * from sicilayotr Where %1 AND NOT EXISTS (SELECT N.GIRISTAR FROM (SELECT DISTINCT "
                     "ESKI_ISYERI, ESKI_SICILNO, GIRISTAR FROM TBLGIRCIK) N WHERE N.ESKI_ISYERI = sicilayotr.ISYERI "
                     "AND N.ESKI_SICILNO = sicilayotr.SICILNO AND N.GIRISTAR > sicilayotr.GIRISTARIHI AND N.GIRISTAR < "
                     "%2)",
                     WorksBetween(u"sicilayotr"_s, lastExit, options_.date - 1), SqlDate(options_.date)));
    const UnchangedPayroll unchanged(employees);
    WriteHeader(columns);

    std::map<QString, CompanySeverance> companies;
    std::vector<double> grandTotals(columns.size());
    QString company;
    bool hasBreak = false, hasEarlierRows = false, hasRows = false;
    ForEachRow(employees, [&] {
        const QString before = std::exchange(company, Text(employees, u"ISYERI"));
        // The first row has no predecessor and causes no break.
        if (company != before && !before.isEmpty() && !options_.joinsCompanies) {
            WriteTotals(totalLabel_);
            WriteHeader(columns);
            hasBreak = true;
            // Keeps whether there were rows before this break. If only the last company has rows,
            // this stays false and the grand total would merely repeat that company's total.
            hasEarlierRows = hasRows;
        }
        ShowStatus(WorkingOnText(Text(employees, u"SICILNO")));
        // The rules are created once per company. Later employees of the same company find them in
        // the map.
        CompanySeverance& rules = companies.try_emplace(company, company).first->second;
        const RowsOf found = KidemOf(employees);
        // This return leaves only the function for one row, so the list goes on with the next
        // employee. Kidem refers to a row of found, which therefore has to live as long.
        if (found.IsEmpty()) return;
        const TDataSet& Kidem = *found.begin();
        if (Letter(rules.KidemPar(), u"YEDEK1", 'B') == 'B' &&
            Kidem.FieldByName(u"BUNYE_GIRTAR")->AsDateTime() >= options_.date)
            return;

        // For a report of 30 June, an exit on 10 June stays, while one on 15 July or a missing one
        // becomes 30 June.
        const TDateTime exit = std::min(ExitDateOr(Kidem, options_.date), options_.date);
        const Liability liability{
            employees, Kidem, exit,
            rules.Of(Kidem, exit,
                     options_.usesStoredAmounts ? CompanySeverance::Stored : CompanySeverance::CalculatedAtExit)};
        Values values = ValuesOfPerson(liability);
        std::ranges::move(ValuesOfPay(liability), std::back_inserter(values));
        // Each value is rounded before it is added, so that the grand total agrees with the
        // rounded amounts of the rows. This has to happen before WriteRow takes the values away.
        for (size_t i = 0; i < columns.size(); ++i)
            if (columns[i].summed) grandTotals[i] += RoundAmount(values[i].ToDouble());
        WriteRow(std::move(values));
        hasRows = true;
    });
    WriteTotals(totalLabel_);

    if (!(repeatsTotal_ ? hasBreak : hasEarlierRows)) return;
    // Columns that are not summed stay empty, apart from the first, which carries the label.
    Values totals(columns.size());
    totals[0] = grandTotalLabel_;
    for (size_t i = 0; i < columns.size(); ++i)
        if (columns[i].summed) totals[i] = grandTotals[i];
    WriteSummary(totals);
}

void TLiabilityThread::FinishReport() {
    constexpr int namingColumns = 3;
    FinishWideList(*RapFrm, 1, namingColumns);
}
