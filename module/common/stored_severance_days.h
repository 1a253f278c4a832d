#pragma once

#include "module/common/months.h"

// Days of service and of notice that a clerk has entered by hand belong to one exit. Call this when that exit is
// removed from the card, or they would replace the calculated days at the next exit.
void ForgetStoredSeveranceDays(const EmployeeMonth& employee);
