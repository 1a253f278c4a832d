#pragma once

#include "module/accounting/transfer_options.h"
#include "module/engine/incentives/minimum_wage_support.h"
#include "module/engine/results/month_results.h"

// An item that was paid in cash or deducted, summed over the transferred parts of the month.
struct PaidItem {
    ItemKey item;
    double amount = 0;
    double days = 0;
    double netWithoutDays = 0;  // the net amount, if the item counts no premium days
    int advanceKind = 0;        // 1 for an advance on allowances, 2 on the wage
};

// How much an employee has worked at a cost centre, in days or as a ratio.
struct CentreAttendance {
    ItemKey item;
    QString centre;
    QString project;
    bool isRatio = false;
    TDateTime day = 0;  // if `value` sums up several days, the last of them
    double value = 0;
    bool isWorkedDay = false;
    bool isOfResearch = false;
};

// The figures of a month: its current part is calculated, and closed parts are added as they were stored.
struct MonthFigures {
    puantaj_record pj;
    double leaveRate = 0;  // rate of the employer's premium on days of leave
    // For a pensioner, only the sum of premium and taxes is rounded. This is what the rounding adds to his pay.
    double roundingCents = 0;
};

struct TransferredEmployee {
    QString number;
    QString wageCode;
    QString centre;  // cost centre (DETAY_KOD)
    QString project;
    QString reference;
    QString currentAccount;
    QString allowanceNetAccount, allowanceAdvanceAccount, wageAdvanceAccount;
    QString workerKind;  // I for a worker, M for a civil servant (ISCI_MEMUR)
    bool isPensioner = false;
    bool earnsMinimumWage = false;
    bool getsTaxRemission = false;  // he gets the remitted tax, not the employer
    QString documentKind;
    double carriedDebt = 0;  // debt that was deducted from his net pay
    std::span<const PaidItem> items;
    std::span<const CentreAttendance> attendance;
    MonthFigures month;
};

// The payroll of the month that a company transfers. It reads each table only once for all employees.
class TransferredPayroll {
public:
    TransferredPayroll(const QString& company, const TransferOptions& options);

    const TDataSet& Sirket() const { return results_.Row(); }
    const CompanyMonth& Current() const { return current_; }
    const CompanyMonth& Month() const { return month_; }
    bool PaysAllowanceWithNet() const { return IsYes(Law(), u"C_YEDEK2"); }
    const MinimumWageSupport& Support() const { return support_; }
    // Whether the month's support was already booked with the voucher of its first part. It is due only once a month.
    bool IsSupportBooked() const { return options_.currentPartOnly && support_.KapananPrim > 0; }

    QString EmployeesSql() const;
    // Returns the employee of a row of that SELECT, or nothing if he has no payroll in the month.
    std::optional<TransferredEmployee> Employee(const TDataSet& row) const;

private:
    const TDataSet& Law() const { return results_.queries.Glob(); }
    Raw PartsCondition(QStringView table) const;
    void ReadItems();
    void ReadAttendance();
    static void RemoveAttendanceOfEarlierParts(std::vector<CentreAttendance>& rows, std::span<const PaidItem> paid);

    const TransferOptions& options_;
    const CompanyMonth current_;
    const CompanyMonth month_;
    const MonthResults results_;
    MinimumWageSupport support_;
    // The keys of these maps are employee numbers.
    std::map<QString, std::vector<PaidItem>> items_;
    std::map<QString, std::vector<CentreAttendance>> attendance_;
    std::map<QString, double> carriedDebts_;
    std::map<QString, QString> projects_;
};
