#pragma once

#include "module/selection/graphic_form.h"
#include "module/sgk_online/premium/insured_month.h"

// One printed premium document: a first page with the premiums and 7 lines, then pages of 25.
class PremiumPages {
public:
    // The company at its head outlives it.
    PremiumPages(const PremiumOptions& options, const DeclaredCompany& company);

    // The employee is a row of PremiumEmployeesSql.
    void Add(const DeclaredCompany& company, const TDataSet& employee);
    // After the last one. False when nobody stands on the document.
    bool Finish();

    const QString& Company() const { return code_; }
    void Print(TOnSorguForm& selection, bool isOneOfSeveral);

private:
    struct Totals {
        double persons = 0, days = 0, base = 0;
    };
    // The last employee's, which tell the rates of the document.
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
    const bool separatesBonus_;  // into wage and bonus, since July 2010
    GraphicForm form_;
    PremiumDocBuffers buffers_;
    Insurance insurance_;
    int line_ = 0;
    Totals page_, earlierPages_;
    int entries_ = 0, exits_ = 0;
};
