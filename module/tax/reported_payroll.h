#pragma once

#include <map>
#include <optional>

#include "module/common/bordro_global_queries.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/results/report_routines.h"

// The month that a company works in, as a report calculates it. For the thread that made it.
class ReportedPayroll {
public:
    explicit ReportedPayroll(const QString& company) : month(CompanyMonth::Current(company)), queries(month) {}

    const CompanyMonth month;
    const TBordroGlobalQueries queries;
    const TDataSet& Row() const { return queries.xqPerGenel(); }

    // The period that is worked on, without the month's earlier ones.
    puantaj_record Calculate(const QString& employee) const;
    double RefundOf(const QString& employee, const RefundReceipts& receipts) const;
    // By the brackets of the year and the company's method, before any exemption.
    double TaxOn(double priorBase, double base) const;
};

// The companies of a report's employees. Nothing may change the payroll while it lives.
class ReportedPayrolls {
public:
    // To be asked for each employee anew: it drops what the engine has kept of those before him.
    const ReportedPayroll& Of(const QString& company);

private:
    std::map<QString, ReportedPayroll> companies_;
    const ReportedPayroll* last_ = nullptr;
    int employees_ = 0;
    std::optional<UnchangedPayroll> unchanged_;
};

QString JoinedColumns(const TDataSet& row, std::initializer_list<QStringView> columns, const QString& between);
QString NameOf(const TDataSet& employee);
QString AddressOf(const TDataSet& company);
