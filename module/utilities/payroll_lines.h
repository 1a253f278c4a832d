#pragma once

#include <map>
#include <memory>

#include "module/common/bordro_global_queries.h"
#include "module/engine/calculation/puantaj_record.h"

// What the runs over many employees know of single payroll lines.

enum PayrollItemKind { EarningKind = 1, AllowanceKind = 2, DeductionKind = 3, ExemptionKind = 4 };

struct PayrollItem {
    int kind = EarningKind;
    int number = 0;

    static PayrollItem OfRow(const TDataSet& row);
    Raw Condition(QStringView table = {}) const;  // TIP = 3 AND SIRA_NO = 1
    QString Caption() const;                      // "Kesinti 1"
    QString NotInPayroll() const;                 // why an employee without its line is passed over
    std::optional<QString> Name() const;
    bool operator==(const PayrollItem&) const = default;
};

struct LineValues {
    double value = 0;
    double amount = 0;
    double net = 0;

    static LineValues OfRow(const TDataSet& line);
    QString Assignments() const;
    bool operator==(const LineValues&) const = default;
};

// The lines that a company's employees have of one item, as they were when it was made.
class ItemLines {
public:
    ItemLines(const CompanyMonth& month, PayrollItem item);
    const LineValues* Of(const QString& employee) const;  // null when he has none

private:
    std::map<QString, LineValues> lines_;
};

// The item as the wage code of that employee-month defines it, with the code's own columns; null when it has none.
std::shared_ptr<const TXQuery> DefinitionOf(const TDataSet& SicilAy, PayrollItem item);

bool IsNetAgreed(const TDataSet& SicilAy);
puantaj_record CalculatedMonth(const TDataSet& SicilAy, const TBordroGlobalQueries& queries);

// A line that is stored nowhere, for the engine to work in.
std::unique_ptr<TDataSet> ScratchLineOf(const TDataSet& SicilAy, PayrollItem item, const LineValues& values);
// The values with the amount that follows from them: by the gross wage, or by the agreed net. SicilAy has the card too.
enum class ByWage { Gross, Net };
LineValues WithAmount(const TDataSet& SicilAy, const TDataSet& definition, const LineValues& values, ByWage wage,
                      const TDataSet& Sirket);
// The amount that pays the line's net, or without one its amount, on top of his other lines.
double GrossOf(const TDataSet& SicilAy, PayrollItem item, const LineValues& values,
               const TBordroGlobalQueries& queries);

QString LineUpdate(const EmployeeMonth& month, PayrollItem item, const QString& assignments);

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
