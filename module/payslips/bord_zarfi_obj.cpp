/*
 * Goes through the months and employees of a payslip run and passes finished payslips and group
 * summaries to the caller's handler. RunMonth keeps one PayslipFigures per company and at most one
 * open summary, which is passed on when the grouping values change or the rows end. A group is
 * recognised only by comparison with the previous payslip, so the rows have to arrive sorted by
 * the grouping fields. As soon as the handler returns false, the rest of the month and the later
 * months are dropped.
 */
#include "module/payslips/bord_zarfi_obj.h"

#include "framework/data/sql.h"
#include "framework/reports/report_selection.h"
#include "module/common/payroll_settings.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/results/merged_difference.h"
#include "module/payslips/list_reports.h"

namespace {

// A code field of the selection that can describe a summary, with the SELECT that reads the name of a code.
struct CodeField {
    int field;
    QStringView caption;
    QStringView description;
};
// NewSummary lists restrictions in this order, not in the clerk's. %1 is the code; %2, the
// condition for company and month, is used only for HESAP.
constexpr CodeField CodeFields[] = {
    {4, u"HES.KOD.", u"SELECT HESAPACIK FROM HESAP WHERE HESAPKODU=%1 AND %2"},
    {11, u"DET.KOD ", u"SELECT ISIM FROM DETACIK WHERE DETAYKOD=%1"},
    {5, u"GRUP.KOD", u"SELECT GRUP_ISIM FROM PERGRUP WHERE GRUP_KOD=%1"},
    {6, u"KOD-1   ", u"SELECT GRUP_ISIM FROM PERKOD1 WHERE GRUP_KOD=%1"},
    {7, u"KOD-2   ", u"SELECT GRUP_ISIM FROM PERKOD2 WHERE GRUP_KOD=%1"},
    {8, u"KOD-3   ", u"SELECT GRUP_ISIM FROM PERKOD3 WHERE GRUP_KOD=%1"},
    {9, u"KOD-4   ", u"SELECT GRUP_ISIM FROM PERKOD4 WHERE GRUP_KOD=%1"},
    {10, u"KOD-5   ", u"SELECT GRUP_ISIM FROM PERKOD5 WHERE GRUP_KOD=%1"},
};

constexpr int CompanyField = 0;

// A row without a field ends the list, unless it holds a bracket; then the search goes on behind
// it. A field restricted twice appears twice, which doesn't matter to the callers, who only look
// for its presence.
std::vector<int> RestrictedFields(const ReportSelection& selection) {
    std::vector<int> fields;
    for (int i = 0; i < ReportSelection::RestrictionCount; ++i) {
        if (const int field = selection.GetSelectInfo(i); field != ReportSelection::NoField)
            fields.push_back(field);
        else if (selection.GetParantezler(i) <= NoBracket)
            break;
    }
    return fields;
}

}  // namespace

// The last month is included: from 2025/11 to 2026/1, three months are run. Summaries don't span
// months, since each one begins and ends within RunMonth.
void TBordZarfiObj::InternalExecute(const PayslipHandler& handlePayslip) {
    for (YearMonth month = options_.first; RunMonth(month, handlePayslip) && month < options_.last;)
        month = month.Shifted(1);
}

bool TBordZarfiObj::RunMonth(YearMonth month, const PayslipHandler& handlePayslip) {
    TXQuery Sicilayotr(nullptr);
    // Both sources go by the name SICILAYOTR in the query, so conditions that name this table fit
    // either.
    const bool withLeavers = options_.Fark() || options_.IncludesClosedMonths();
    OpenSelection(Sicilayotr,
                  withLeavers ? u"SELECT * FROM SICILAYOTR"_s : u"SELECT * FROM SICILAYOTRBORDRO SICILAYOTR"_s,
                  selection_, options_.HasSummaries() && !options_.kumuleSir);
    if (options_.Fark()) RefuseRunOverChangedDifferences(month, Sicilayotr.SQL()->Text());

    const std::vector<int> groupingFields = GroupingFields();
    const PayslipFigures::Support sharing = SupportSharing();
    std::map<QString, PayslipFigures> companies;
    std::optional<Payslip> summary;
    QStringList group;
    // Needs a name so that it lives until the method returns, and not just for this statement.
    const UnchangedPayroll unchanged(Sicilayotr);
    for (const TXQuery& row : Rows(Sicilayotr)) {
        const QString company = Text(row, u"ISYERI");
        PayslipFigures& figures =
            companies.try_emplace(company, CompanyMonth{month, company}, options_, sharing).first->second;
        // Checked by name, because the same company turns up with each of its employees and again
        // in later months.
        if (figures.IsInAnotherMonth() && !skippedCompanies_.contains(company)) skippedCompanies_.append(company);
        // An employee without a payslip neither adds to a summary nor ends a group.
        const std::optional<Payslip> slip = figures.Of(row);
        if (!slip) continue;

        if (options_.HasSummaries()) {
            // A summary shows the name of one company, so it includes employees of others only if the clerk has chosen
            // that.
            QStringList values{options_.kumuleSir ? QString() : company};
            // Trimmed and in capitals, so codes that differ only in case or outer blanks stay in
            // one group.
            for (const int field : groupingFields)
                values.append(UpperTurkish(Text(row, selection_.ColumnOf(field)).trimmed()));
            // The exchange empties `summary`, so the next line starts a new one with this
            // employee. With the groups A, A, B, the summary of A is passed on at the third row
            // and that of B after the loop.
            if (summary && values != group && !handlePayslip(*std::exchange(summary, std::nullopt))) return false;
            if (!summary) summary = NewSummary(*slip, row);
            group = values;
            summary->AddEmployeeToGroupTotals(*slip);
        }
        // Comes after the step above, so a group's summary is handed over before the first payslip
        // of the next group.
        if (!options_.HasOnlySummaries() && !handlePayslip(*slip)) return false;
    }
    return !summary || handlePayslip(*summary);
}

// The sort fields whose change begins a new summary: the first one with subtotals, and with `x_toplamal` also the first
// two.
std::vector<int> TBordZarfiObj::GroupingFields() const {
    std::vector<int> fields;
    bool hasSubtotal = false;
    for (int level = 0; level < ReportSelection::SortLevelCount; ++level) {
        const int field = selection_.GetBreakInfo(level);
        if (field == ReportSelection::NoField) continue;
        // The exchange runs only at a level with a subtotal, so this is true for the first such
        // level alone. With subtotals at levels 1 and 2, level 1 decides; x_toplamal adds level 0.
        const bool decides = selection_.GetOrderSum(level) && !std::exchange(hasSubtotal, true);
        if (decides || (options_.x_toplamal && level < 2)) fields.push_back(field);
    }
    return fields;
}

// The state pays the minimum wage support for the whole company, so a summary of selected employees doesn't show it.
PayslipFigures::Support TBordZarfiObj::SupportSharing() const {
    using enum PayslipFigures::Support;
    if (options_.prgno != 142 || options_.Basimtip != PayslipFormat::A4) return None;
    constexpr int ofEverybody[] = {CompanyField, 14, 15, 34, 35};  // the last four: entry, exit, year, state
    for (const int field : RestrictedFields(selection_))
        if (std::ranges::count(ofEverybody, field) == 0) return None;
    // Without grouping fields, a summary covers whole companies. Otherwise several summaries share
    // one company's support.
    return GroupingFields().empty() ? Whole : SharedByPremium;
}

Payslip TBordZarfiObj::NewSummary(const Payslip& first, const TDataSet& row) const {
    Payslip summary{.company = first.company, .period = first.period, .paidIn = first.paidIn, .isSummary = true};
    const CompanyMonth month{first.period, first.company.code};
    // A summary across companies is headed by the current company, not by that of its first
    // employee. This PayslipFigures is created just to read the heading.
    if (options_.kumuleSir && first.company.code != CurrentCompany())
        summary.company = PayslipFigures({first.period, CurrentCompany()}, options_).Company();
    for (const int field : GroupingFields())
        if (field != CompanyField) summary.groupedBy.push_back(FieldOf(field, row, month));
    const std::vector<int> restricted = RestrictedFields(selection_);
    for (const CodeField& code : CodeFields)
        if (std::ranges::count(restricted, code.field) > 0)
            summary.restrictions.push_back(FieldOf(code.field, row, month));
    return summary;
}

// A field outside CodeFields is described by its column name and value alone. For a code, its name
// is looked up as well, and stays empty if the code isn't found.
Payslip::GroupField TBordZarfiObj::FieldOf(int field, const TDataSet& row, const CompanyMonth& month) const {
    const QString column = selection_.ColumnOf(field);
    const QString value = Text(row, column);
    const auto code = std::ranges::find(CodeFields, field, &CodeField::field);
    if (code == std::end(CodeFields)) return {column, value};
    return {code->caption.toString(), value,
            ReadText(Sql(code->description, value, month.Condition())).value_or(QString())};
}
