#pragma once

#include "module/common/batch_run.h"

class GraphicForm;
class TXQuery;

struct AllowanceListOptions {
    int year = 0;
    bool includesClosedParts = false;  // the current month with its earlier periods
    bool hasRunningTotals = false;     // from the first page on
    bool isCumulated = false;          // the next company goes on on the same page
};

// Twenty of these rows of SICILAYOTR a page: the closed months as they are stored, the current one calculated.
void FillAllowanceList(GraphicForm& form, TXQuery& employees, const AllowanceListOptions& options,
                       const BatchRun::Progress& show);
