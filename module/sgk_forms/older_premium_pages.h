#pragma once

#include "module/selection/graphic_form.h"
#include "module/sgk_forms/older_premium_month.h"

// Prints a company's premium document up to September 2008: a first page with the premiums and 7 lines, then pages of
// 25 lines. They are added behind the pages that the form already has.
class OlderPremiumPages {
public:
    static constexpr int LinesOfFirstPage = 7, LinesOfOtherPages = 25;

    OlderPremiumPages(GraphicForm& form, const OlderPremiumOptions& options, CompanyPayroll& payroll)
        : form_(form), options_(options), payroll_(payroll), firstPage_(form.PageCount()) {}

    void Add(const TDataSet& employee);
    void Finish();

private:
    struct Totals {
        int persons = 0;
        DaysAndEarnings premium, leave;
    };

    void NextPrintLine(const TDataSet& employee);
    void WriteDocumentHeader(FormPage page, const TDataSet& employee) const;
    void PlacePrintRow(const OlderPremiumMonth& month);
    void WritePageTotals();
    void WriteBranchTotals(FormPage page);
    void WriteCounts(FormPage page) const;
    int PageCount() const { return form_.PageCount() - firstPage_; }
    FormPage LastPage() const { return form_.PageAt(form_.PageCount() - 1); }

    GraphicForm& form_;
    const OlderPremiumOptions& options_;
    CompanyPayroll& payroll_;
    const int firstPage_;
    PremiumDocBuffers buffers_;
    QString status_, kind_;  // of the employee whose premium rates are used
    Totals page_, earlierPages_;
    Totals onLeave_;  // includes employees who have no line on the document
    int lines_ = 0, withoutDaysCount_ = 0, entries_ = 0, exits_ = 0, absent_ = 0, missingDays_ = 0;
};
