#pragma once

#include "module/common/months.h"

// Wages stay as they are when the ground changes on which they were found. The clerk has to be told.

// The gross of an agreed net is found on the law and the tax base of its time. The condition is on SICILAY.
bool HaveNetWages(const Raw& employees);
inline const QString FindGrossAgain = u"Bu ayın brüt ücretlerini 186 numaralı programla yeniden hesaplayınız."_s;

// Those with days in the month's payroll and no wage that would pay them, whatever allowances they get. Their premium
// is due all the same.
QStringList EmployeesWithoutWage(const CompanyMonth& month);
QString MissingWagesText(const QStringList& employees);

// Who earns less for a whole month, except apprentices and part-timers.
QStringList BelowMinimumWage(const CompanyMonth& month, double minimumWage, double companyHours);
