#pragma once

#include "module/engine/calculation/brut2net_loader.h"

// What a calculation asks about the employee-month itself.
struct MonthFlags {
    MonthFlags() = default;
    explicit MonthFlags(const TDataSet& Sicilay);

    static const QString Columns;

    bool employerUnemploymentIncentive = false;  // SSK_ISZ_ISVR_TESVIK
    bool netAgreed = false;                      // NETTENGIT
    bool minimumWageEarner = false;              // ASGARI_UCRETLI
    bool exemptFromMinimumWageTax = false;       // S_YEDEK2
    double remissionDays = 0;                    // K4447_GM26_HESAPLANAN_GUN
};

// Reads what normal payrolls of these employees need in a few statements, where each calculation would send its own.
// While one exists, the calling thread calculates from it: for whoever changes nothing of them meanwhile.
class EmployeesAhead {
public:
    EmployeesAhead(const TDataSet& Sirket, const CompanyMonth& month, const QStringList& numbers);
    ~EmployeesAhead();
    EmployeesAhead(const EmployeesAhead&) = delete;
    EmployeesAhead& operator=(const EmployeesAhead&) = delete;

    struct Employee {
        Brut2NetInputs inputs;
        MonthFlags flags;
        QString lawCode;  // SSKKANUN
    };
    // Nothing for who has no lines.
    static const Employee* Find(const EmployeeMonth& month);

private:
    static thread_local const EmployeesAhead* current_;

    const EmployeesAhead* const outer_;
    const CompanyMonth month_;
    ByEmployee<Employee> employees_;
};
