#pragma once

#include "module/common/bordro_global_queries.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/severance/severance_pay.h"

struct Severance : SeverancePay {
    int KidG = 30;      // days paid for a year of service
    int YilKacGun = 0;  // days in a year, by the rules that were applied

    double Total() const;  // severance and notice pay, each net rounded by itself
};

// The severance rules of a company in its current month. The form, the slip and the liability reports all calculate
// here, so their results agree. Only the thread that created an object may use it.
class CompanySeverance {
public:
    explicit CompanySeverance(const QString& company);

    enum Amounts { Stored, CalculatedAtExit };
    // Calculates severance and notice pay for a row of KIDEM.
    Severance Of(const TDataSet& Kidem, TDateTime exit, Amounts amounts);
    const TDataSet& RulesOf(const TDataSet& Kidem);

    const TDataSet& KidemPar() const { return kidemPar_; }
    PayrollParameters Parameters() const { return month_.Parameters(); }

private:
    const QString company_;
    const TBordroGlobalQueries month_;
    TXQuery kidemPar_{nullptr}, kidHesap_{nullptr};
};

// The employee's exit date, or `defaultDate` if he hasn't left.
TDateTime ExitDateOr(const TDataSet& Kidem, TDateTime defaultDate);
// Selects the employee's severance data.
RowsOf KidemOf(const TDataSet& employee);
