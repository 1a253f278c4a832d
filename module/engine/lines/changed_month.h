#pragma once

#include <memory>

#include "framework/data/xquery.h"
#include "module/common/bordro_global_queries.h"
#include "module/common/months.h"

// Updates the payroll lines after a program has changed the employee month or the card:
//   ChangedMonth changed(month, parameters);  // reads the month as it is before the change
//   ExecuteSql(…);
//   changed.UpdateLines();
class ChangedMonth {
public:
    ChangedMonth(const EmployeeMonth& month, const TBordroGlobalQueries& parameters);

    // Reads the month again, and recalculates the lines that depend on a column whose value has changed. An amount that
    // a clerk typed instead of days or hours stays. After a new wage code, or for a new month, creates all lines.
    void UpdateLines();
    // Recalculates the payroll lines of items with one of these multipliers (CARPAN), even if nothing has changed.
    void RecalculateLines(QStringView multipliers);

    const TDataSet& Row() const { return *row_; }  // also has columns of the card and the wage code
    bool HasWageCode() const;                      // whether the wage code is defined in this month
    bool IsAgreedAsNet() const { return IsYes(*row_, u"NETTENGIT"); }

    void StoreWage(QStringView column, double amount);
    // Returns false when no gross wage can be calculated: the employee has no net wage or no payroll lines.
    bool StoreGrossOfNet();
    void GrossUpLines() const;

private:
    void ReadRow();
    bool ConvertCurrencyWage(const TDataSet& before);

    const EmployeeMonth month_;
    const TBordroGlobalQueries& parameters_;
    std::unique_ptr<TXQuery> row_;
};

bool LinesDependOn(QStringView column);
// Returns the multipliers (CARPAN) of the items whose payroll lines must be recalculated after this change.
QString MultipliersOfChange(const TDataSet& before, const TDataSet& now);

// Calculates the gross of an agreed net wage, and the lines that depend on it, for a month that was created with
// another month's gross or without one.
void StoreGrossOfAgreedNet(const EmployeeMonth& month);
