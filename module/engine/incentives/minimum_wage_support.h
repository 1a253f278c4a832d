#pragma once

#include "module/common/parameter_row.h"

struct MinimumWageSupport {
    double Tutar = 0;         // what the state pays
    double Gun = 0;           // days that it is paid for
    double IsverenPrimi = 0;  // the employer's premium of the month; only when asked for
};

// The state's support towards the minimum wage of a month, from the stored totals of the months before. Nothing without
// the base year and month on the company's card.
MinimumWageSupport CalculateMinimumWageSupport(const PayrollParameters& P, int Yil, int Ay, bool WithPremium);
