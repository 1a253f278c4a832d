#pragma once

#include <optional>

#include "module/common/batch_run.h"
#include "module/common/bordro_global_queries.h"

// Writes the wages of the wage scale into the employees' current month.

// Which of the codes on an employee's card the company's wage scale goes by.
struct ScaleGrouping {
    QString codeTable;     // for example PERGRUP
    QString cardColumn;    // the code's column in SICIL
    QString listedColumn;  // the code's column in SICILAYOTR

    // `kind` is the letter in UCRETSCALEKOD. Returns nothing for a company without a scale.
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
// The codes of the selected steps.
QStringList ScaleCodes(const TDataSet& Sirket, const ScaleSelection& selection);
// Gives the wage of each selected step to the employees with its code whose years of service are exactly those of the
// step. `Sirket` determines the month, the grouping and how service is counted.
void ApplyScaleSteps(BatchRun& run, const TDataSet& Sirket, const ScaleSelection& selection);
