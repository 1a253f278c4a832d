#pragma once

#include <map>
#include <memory>

#include "module/common/bordro_global_queries.h"
#include "module/engine/calculation/puantaj_record.h"
#include "module/engine/lines/item_lines.h"

// Helpers for single payroll lines, shared by the runs over many employees.

QString NotInPayrollText(ItemKey item);  // why an employee without such a line is left out

// The payroll lines that a company's employees have of one item, as they were when this object was created.
class ItemLines {
public:
    ItemLines(const CompanyMonth& month, ItemKey item);
    const LineAmounts* Of(const QString& employee) const;  // null for an employee without such a line

private:
    std::map<QString, LineAmounts> lines_;
};

puantaj_record CalculateEmployeeMonth(const TDataSet& SicilAy, const TBordroGlobalQueries& queries);

// Returns `values` with the amount that follows from them by the gross wage or the agreed net wage. `SicilAy` must also
// have the columns of the card.
LineAmounts CalculateAmounts(const TDataSet& SicilAy, const TDataSet& definition, const LineAmounts& values, Wage wage,
                             const TDataSet& Sirket);

// Collects statements and sends them to the database in blocks of `size`. The last block is sent only when the owner
// calls Send.
class EmployeeStatements {
public:
    explicit EmployeeStatements(qsizetype size) : size_(size) {}
    void Add(const QString& employee, const QString& statement);
    void Send();

private:
    qsizetype size_;
    QStringList statements_;
    QString first_, last_;
};
