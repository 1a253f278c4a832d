#pragma once

#include <set>

#include "module/engine/results/month_results.h"

// Calculates the figures of the payroll register, without its window and its sheet.

struct RegisterRules {
    YearMonth current;  // the current month of the clerk's company
    YearMonth period;   // the current month, or that of a difference payroll
    bool Fark = false;
    bool showsSskNumber = false;     // identifies employees by their SGK number
    bool Ayicitop = false;           // includes the closed parts of the month
    bool saat2gun = true;            // converts hours to days
    bool TabanHesapla = false;       // calculates the employer's premium on the worker's base
    bool FGunNormBordrodan = false;  // a difference payroll shows the days that were paid in the month itself
    bool FFarkHesapBas = false;      // lists only employees whose lines have amounts
};

// Working time by kind of day, in days or in hours.
struct WorkTime {
    double normal = 0, rest = 0, holiday = 0, leave = 0;

    double All() const { return normal + rest + holiday + leave; }
    double& Of(char dayKind);
};

struct RegisterEmployee {
    const TDataSet* row = nullptr;  // the employee's row in the selection
    const TDataSet* Sirket = nullptr;
    bool Fark = false;
    QString number, name, entry, exit, taxNumber;
    char wageKind = 'A';
    double Ucreti = 0, dailyWage = 0, dailyHours = 0;
    bool isMinimumWageEarner = false;
    WorkTime days, hours;
    puantaj_record pj;    // with the closed parts if the clerk includes them
    puantaj_record open;  // without the closed parts
    double kum_gv_mat = 0, kum_gvergi = 0, kum_AsgUcrGVMat = 0;
    double Dev_IkiAyOnceden_Sarf = 0, Dev_BirAyOnceden_Sarf = 0, Dev_Sarkan = 0;

    QString Text(QStringView column) const { return ::Text(*row, column); }
    double Hours(double hoursOfLines, double workedDays) const {
        return wageKind == 'S' ? hoursOfLines : dailyHours * workedDays;
    }
    double Refund() const { return pj.vi_mat - pj.vidvtut; }
};

// Calculates the register's figures for the employees of one company.
class RegisterCompany {
public:
    RegisterCompany(const QString& company, const RegisterRules& rules);

    const TDataSet& Row() const { return results_.Row(); }
    double PremiumCeiling() const;
    bool IsInAnotherMonth() const;  // than the register; always false for a difference payroll
    // Whether the employee works in the register's month and has a payroll there.
    bool IncludesEmployee(const QString& SicilNo) const;
    RegisterEmployee ProcessEmployee(const TDataSet& SicilAyOtr);

private:
    double EmployeeDailyHours(const QString& wageCode);
    void Calculate(RegisterEmployee& e, const EmployeeMonth& month) const;
    void SumDaysAndHours(RegisterEmployee& e, const EmployeeMonth& month) const;

    const RegisterRules& rules_;
    const CompanyMonth month_;
    const MonthResults results_;
    const double workingDays_;
    const Raw lines_;  // table with the payroll lines
    std::set<QString> withAmounts_;
    std::map<QString, double> dailyHours_;  // by wage code
};

// The premiums that one or several companies owe SGK, and the numbers of their employees.
struct RegisterSummary {
    struct HeadCounts {
        int women = 0, men = 0, disabled = 0;
    };
    double sskisvr = 0, topIsvrIssizlik = 0, sskisci = 0, topIsciIssizlik = 0, tasisvr = 0, sskisvrm = 0;
    HeadCounts minimumWage, otherWage, withoutTax, withoutPremium;
    int KisiSay = 0;

    void AccumulateCompanyTotals(const RegisterEmployee& e, const RegisterRules& rules);
};

// The rate of the employee who has the company's highest minimum living allowance.
double TopAgiRate(const TDataSet& Sirket);
// Returns a raise, not a wage: by how much the employee's wage has risen from the month `then` to the month `current`.
// The raise is per hour, day or month, like the wage in `then`.
double GetEmployeeWage(const EmployeeMonth& then, YearMonth current, double dailyHours);
// The premiums, including unemployment, that the employer would owe if a base below the premium floor weren't raised to
// it.
double EmployerPremiumOnWorkersBase(const puantaj_record& pj, YearMonth month);
// The premiums without the unemployment premium, rounded so that the two add up to what is paid.
double WorkersSgkPremium(const puantaj_record& pj);
double EmployersSgkPremium(const puantaj_record& pj);
