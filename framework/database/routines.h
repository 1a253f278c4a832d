#pragma once

#include "platform/data/embedded/definition.h"

// Each function adds the functions and procedures of one subject that SQL statements can call. Those functions read the
// base tables, because the views show only the session's company.
void AddSessionRoutines(DatabaseDefinition& company);
void AddServiceRoutines(DatabaseDefinition& company);     // service time, leave
void AddPayrollRoutines(DatabaseDefinition& company);     // payroll lines, severance, stored amounts
void AddAccountingRoutines(DatabaseDefinition& company);  // vouchers, exchange rates
void AddLogRoutines(DatabaseDefinition& company);
void AddTagRoutines(DatabaseDefinition& company);
