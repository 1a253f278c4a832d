#pragma once

#include "module/utilities/selected_employees.h"

// A share of the month's net pay that is paid ahead.
struct Advance {
    int deduction = 1;         // the deduction that collects it, which also identifies it among the month's advances
    double rate = 0;           // in percent
    double minimumAmount = 0;  // smaller advances are not paid
    bool countsLivingAllowance = false;
};

// Pays the advances and replaces those that an earlier run of this month wrote for the same deduction.
void PayAdvances(const CompanyRun& company, const Advance& advance);
