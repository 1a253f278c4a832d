#pragma once

#include "module/selection/graphic_form.h"
#include "module/sgk_online/premium/insured_month.h"

// One printed premium document: a first page with the premiums and 7 lines, then pages of 25.
class PremiumPages {
public:
    // `company` is printed at the document's head and must exist as long as this object.
    PremiumPages(const PremiumOptions& options, const DeclaredCompany& company);

    // `employee` must be a row of PremiumEmployeesSql.
    void Add(const DeclaredCompany& company, const TDataSet& employee);
    // Writes the totals after the last employee. Returns false if nobody is on the document.
    bool Finish();

    const QString& Company() const { return code_; }
    void Print(TOnSorguForm& selection, bool isOneOfSeveral);

private:
    struct Totals {
        double persons = 0, days = 0, base = 0;
    };
    // Data of the last employee, from which the document's premium rates follow.
    struct Insurance {
        QString status, documentKind;
        bool foughtTerror = false;
    };

    void NextPrintLine();
    void WriteDocumentHeader();
    void WriteWorkplace();
    void PlacePrintRow(const TDataSet& employee, const InsuredLine& line);
    void WritePageTotals();
    void WriteBranchTotals();
    void WriteCounts();
    TReportParams& Page(int index) { return form_.PageAt(index).Params(); }
    TReportParams& LastPage() { return Page(form_.PageCount() - 1); }

    const PremiumOptions& options_;
    const DeclaredCompany& company_;
    const QString code_;
    const bool separatesBonus_;  // base is split into wage and bonus, since July 2010
    GraphicForm form_;
    PremiumDocBuffers buffers_;
    Insurance insurance_;
    int line_ = 0;
    Totals page_, earlierPages_;
    int entries_ = 0, exits_ = 0;
};
