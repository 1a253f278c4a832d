#pragma once

#include "module/common/bordro_global_queries.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/severance/severance_pay.h"

struct Severance : SeverancePay {
    int KidG = 30;      // days paid for a year of service
    int YilKacGun = 0;  // of the rules that were applied

    double Total() const;  // as it is paid, of the two rounded nets
};

// The rules of a company in its current month. Form, slip and liability reports all ask here, so that they agree.
// Belongs to the thread that made it.
class CompanySeverance {
public:
    explicit CompanySeverance(const QString& company);

    enum Amounts { Stored, CalculatedAtExit };
    // Of a row of KIDEM.
    Severance Of(const TDataSet& Kidem, TDateTime exit, Amounts amounts);
    const TDataSet& RulesOf(const TDataSet& Kidem);

    const TDataSet& KidemPar() const { return kidemPar_; }
    PayrollParameters Parameters() const { return month_.Parameters(); }

private:
    const QString company_;
    const TBordroGlobalQueries month_;
    TXQuery kidemPar_{nullptr}, kidHesap_{nullptr};
};

// The day on which he left, or else that one.
TDateTime ExitDateOr(const TDataSet& Kidem, TDateTime defaultDate);
// His severance data.
RowsOf KidemOf(const TDataSet& employee);
