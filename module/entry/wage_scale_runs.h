#pragma once

#include <optional>

#include "module/common/batch_run.h"
#include "module/common/bordro_global_queries.h"

// The wages of the scale are written into the employees' current month.

// By which of the employees' codes a company's scale goes.
struct ScaleGrouping {
    QString codeTable;     // PERGRUP
    QString cardColumn;    // of SICIL
    QString listedColumn;  // of SICILAYOTR

    // Of the letter in UCRETSCALEKOD; none for a company without a scale.
    static std::optional<ScaleGrouping> Of(char kind);
    // Raises a warning for a company without a scale.
    static ScaleGrouping OfCompany(const TDataSet& Sirket);
};

// Each employee with that code gets the last step that his years of service have reached.
void ApplyScaleCode(BatchRun& run, const TBordroGlobalQueries& month, const QString& code);

struct ScaleSelection {
    Raw companies;  // a condition on ISYERI
    Raw codesSql;
    QString firstCode, lastCode;  // empty: no limit
    std::optional<int> minYearsOfService, maxYearsOfService;
};
// Those whose steps are selected.
QStringList ScaleCodes(const TDataSet& Sirket, const ScaleSelection& selection);
// Each selected step goes to the employees with its code whose years of service are exactly its own. Month, grouping
// and the counting of service are those of `Sirket`.
void ApplyScaleSteps(BatchRun& run, const TDataSet& Sirket, const ScaleSelection& selection);
