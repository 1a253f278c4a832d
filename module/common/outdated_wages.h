#pragma once

#include "module/common/months.h"

// Employees with days in the month's payroll, but without a wage that pays them, even if they get allowances. Their
// premium is due all the same.
QStringList EmployeesWithoutWage(const CompanyMonth& month);
QString MissingWagesText(const QStringList& employees);

// Employees who earn less than the minimum wage for a whole month. Apprentices, part-timers and employees with an
// agreed net wage are left out.
QStringList EmployeesBelowMinimumWage(const CompanyMonth& month, double minimumWage, double companyHours);
