#pragma once

#include <map>
#include <memory>

#include "module/common/bordro_global_queries.h"
#include "module/engine/calculation/puantaj_record.h"
#include "module/engine/lines/item_lines.h"

// What the runs over many employees know of single payroll lines.

QString ShortCaption(ItemKey item);      // "Kesinti 1"
QString NotInPayrollText(ItemKey item);  // why an employee without its line is passed over

// The lines that a company's employees have of one item, as they were when it was made.
class ItemLines {
public:
    ItemLines(const CompanyMonth& month, ItemKey item);
    const LineAmounts* Of(const QString& employee) const;  // null when he has none

private:
    std::map<QString, LineAmounts> lines_;
};

puantaj_record CalculateEmployeeMonth(const TDataSet& SicilAy, const TBordroGlobalQueries& queries);

// The values with the amount that follows from them: by the gross wage, or by the agreed net. SicilAy has the card too.
LineAmounts CalculateAmounts(const TDataSet& SicilAy, const TDataSet& definition, const LineAmounts& values, Wage wage,
                             const TDataSet& Sirket);

// Statements that go to the database so many at a time. Whoever made it sends the rest.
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
