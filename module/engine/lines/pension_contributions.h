#pragma once

#include "module/common/months.h"
#include "module/common/parameter_row.h"

struct PensionContributionRequest {
    QString Isyeri;
    QString SicilNo;  // empty: every participant of the company
    int Yil = 0;
    int Ay = 0;
    int KesintiNo = 0;  // number of the deduction item that collects the contribution
    // Other deduction items that already collect part of the contribution. Each entry is an item number, which "-" and
    // a text may follow.
    QStringList OncekiKesintiler;
};

struct PensionContributions {
    int participants = 0;
    QStringList withoutLine;  // participants who pay nothing, since their payroll lacks the deduction
};
// Writes the month's contributions to the automatic private pension into the employees' deduction lines, as far as the
// net pay suffices. The caller must calculate the new net pay.
PensionContributions CalculateBEMContributions(const PayrollParameters& P, const PensionContributionRequest& Request);
// Whether NETI of a deduction line is the share of the base that a pension contribution takes. In the line of an
// insurance premium, NETI is the exempt part.
inline bool IsContributionShare(double neti) { return neti > 0 && neti < 1; }

TDateTime GetPensionEnrolmentStartDate(const TDataSet& KodPrm);
