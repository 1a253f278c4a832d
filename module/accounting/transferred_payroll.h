#pragma once

#include "module/accounting/transfer_options.h"
#include "module/engine/incentives/minimum_wage_support.h"
#include "module/engine/results/month_results.h"

// An item that was paid in cash or deducted, over all parts of the month that go.
struct PaidItem {
    ItemKey item;
    double amount = 0;
    double days = 0;
    double netWithoutDays = 0;  // of an item that counts no premium days
    int advanceKind = 0;        // 1 on allowances, 2 on the wage
};

// Days or a ratio that an employee has spent at a cost centre.
struct CentreAttendance {
    ItemKey item;
    QString centre;
    QString project;
    bool isRatio = false;
    double value = 0;
    bool isWorkedDay = false;
    bool isOfResearch = false;
};

// The current part of a month, calculated, and the closed ones as they were stored.
struct MonthFigures {
    puantaj_record pj;
    double leaveRate = 0;  // of the employer's premium on days of leave
    // A pensioner's premium and taxes are rounded only in their sum: what that adds to his pay.
    double roundingCents = 0;
};

struct TransferredEmployee {
    QString number;
    QString wageCode;
    QString centre;  // DETAY_KOD
    QString project;
    QString reference;
    QString currentAccount;
    QString allowanceNetAccount, allowanceAdvanceAccount, wageAdvanceAccount;
    QString workerKind;  // ISCI_MEMUR
    bool isPensioner = false;
    bool earnsMinimumWage = false;
    bool getsTaxRemission = false;  // with his pay, in place of the employer
    QString documentKind;
    double carriedDebt = 0;  // that was taken off his net pay
    std::span<const PaidItem> items;
    std::span<const CentreAttendance> attendance;
    MonthFigures month;
};

// The month that a company transfers. Reads each table once, whatever the number of employees.
class TransferredPayroll {
public:
    TransferredPayroll(const QString& company, const TransferOptions& options);

    const TDataSet& Sirket() const { return results_.Row(); }
    const CompanyMonth& Current() const { return current_; }
    const CompanyMonth& Month() const { return month_; }
    bool PaysAllowanceWithNet() const { return IsYes(Law(), u"C_YEDEK2"); }
    const MinimumWageSupport& Support() const { return support_; }
    // Due once a month, it went with the voucher of the month's first part.
    bool IsSupportBooked() const { return options_.currentPartOnly && support_.KapananPrim > 0; }

    QString EmployeesSql() const;
    // Of a row of that select; nothing for who has no payroll in the month.
    std::optional<TransferredEmployee> Employee(const TDataSet& row) const;

private:
    const TDataSet& Law() const { return results_.queries.Glob(); }
    Raw PartsCondition(QStringView table) const;
    void ReadItems();
    void ReadAttendance();

    const TransferOptions& options_;
    const CompanyMonth current_;
    const CompanyMonth month_;
    const MonthResults results_;
    MinimumWageSupport support_;
    // By the employee's number.
    std::map<QString, std::vector<PaidItem>> items_;
    std::map<QString, std::vector<CentreAttendance>> attendance_;
    std::map<QString, double> carriedDebts_;
    std::map<QString, QString> projects_;
};
