#pragma once

#include "platform/data/embedded/definition.h"

// The functions and procedures that statements call by name, by subject. Functions read base tables, not the views
// that follow the session's company.
void AddSessionRoutines(DatabaseDefinition& company);
void AddServiceRoutines(DatabaseDefinition& company);     // service time, leave
void AddPayrollRoutines(DatabaseDefinition& company);     // payroll lines, severance, stored amounts
void AddAccountingRoutines(DatabaseDefinition& company);  // vouchers, exchange rates
void AddLogRoutines(DatabaseDefinition& company);
void AddTagRoutines(DatabaseDefinition& company);
