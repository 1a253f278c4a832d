#pragma once

#include "module/utilities/selected_employees.h"

// A share of the month's net pay that is paid ahead.
struct Advance {
    int deduction = 1;         // takes it back, and tells it from the month's other advances
    double rate = 0;           // in percent
    double minimumAmount = 0;  // a smaller one is not paid
    bool countsLivingAllowance = false;
};

// Takes the place of an earlier advance of the same deduction.
void PayAdvances(const CompanyRun& company, const Advance& advance);
