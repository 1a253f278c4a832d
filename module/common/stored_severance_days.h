#pragma once

#include "module/common/months.h"

// The days of service and of notice that a clerk has set by hand are those of one exit. Whoever takes that exit off the
// card calls this, or they would stand in for the calculated ones at the next.
void ForgetStoredSeveranceDays(const EmployeeMonth& employee);
