#pragma once

#include "module/common/batch_run.h"

class GraphicForm;
class TXQuery;

struct AllowanceListOptions {
    int year = 0;
    bool includesClosedParts = false;  // adds the closed parts of the current month
    bool hasRunningTotals = false;     // each page includes the totals of earlier pages
    bool isCumulated = false;          // a new company doesn't begin a new page
};

// Prints the employees, which are rows of SICILAYOTR, twenty on a page. Allowances of closed months are read from the
// database, and the current month is calculated.
void FillAllowanceList(GraphicForm& form, TXQuery& employees, const AllowanceListOptions& options,
                       const BatchRun::Progress& show);
