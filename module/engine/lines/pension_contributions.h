#pragma once

#include "module/common/months.h"
#include "module/common/parameter_row.h"

struct PensionContributionRequest {
    QString Isyeri;
    QString SicilNo;  // empty: every participant of the company
    int Yil = 0;
    int Ay = 0;
    int KesintiNo = 0;  // the deduction item that takes the contribution
    // Items that collect a part of it already: a number, which may be followed by "-" and a text.
    QStringList OncekiKesintiler;
};

// The month's contributions of the automatic private pension, written into the employees' deduction lines, as far as
// the net pay reaches. Whoever has no such line gets none. The new net pay is for the caller to calculate. Answers with
// the number of participants.
int CalculateBEMContributions(const PayrollParameters& P, const PensionContributionRequest& Request);
// Their lines have as NETI the share of the base that they are. A premium has its exempt part there.
inline bool IsContributionShare(double neti) { return neti > 0 && neti < 1; }

TDateTime GetPensionEnrolmentStartDate(const TDataSet& KodPrm);
