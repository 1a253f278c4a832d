#pragma once

#include "module/common/months.h"

// Those with days in the month's payroll and no wage that would pay them, whatever allowances they get. Their premium
// is due all the same.
QStringList EmployeesWithoutWage(const CompanyMonth& month);
QString MissingWagesText(const QStringList& employees);

// Who earns less for a whole month, except apprentices and part-timers.
QStringList EmployeesBelowMinimumWage(const CompanyMonth& month, double minimumWage, double companyHours);
