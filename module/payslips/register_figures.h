#pragma once

#include <set>

#include "module/engine/results/month_results.h"

// The figures of the payroll register, without its window and its sheet.

struct RegisterRules {
    YearMonth current;  // of the company that the clerk works in
    YearMonth period;   // the same, or the month of a difference payroll
    bool Fark = false;
    bool showsSskNumber = false;     // an employee is known by that number
    bool Ayicitop = false;           // with the month's closed periods
    bool saat2gun = true;            // hours count as days
    bool TabanHesapla = false;       // the employer's premium goes by the worker's base
    bool FGunNormBordrodan = false;  // a difference payroll shows the days that the month had
    bool FFarkHesapBas = false;      // only those whose lines have amounts
};

// Days, or hours.
struct WorkTime {
    double normal = 0, rest = 0, holiday = 0, leave = 0;

    double All() const { return normal + rest + holiday + leave; }
    double& Of(char dayKind);
};

struct RegisterEmployee {
    const TDataSet* row = nullptr;  // of the selection
    const TDataSet* Sirket = nullptr;
    bool Fark = false;
    QString number, name, entry, exit, taxNumber;
    char wageKind = 'A';
    double Ucreti = 0, dailyWage = 0, dailyHours = 0;
    bool isMinimumWageEarner = false;
    WorkTime days, hours;
    puantaj_record pj;    // with the closed periods, where they are asked for
    puantaj_record open;  // without
    double kum_gv_mat = 0, kum_gvergi = 0, kum_AsgUcrGVMat = 0;
    double Dev_IkiAyOnceden_Sarf = 0, Dev_BirAyOnceden_Sarf = 0, Dev_Sarkan = 0;

    QString Text(QStringView column) const { return ::Text(*row, column); }
    double Hours(double hoursOfLines, double workedDays) const {
        return wageKind == 'S' ? hoursOfLines : dailyHours * workedDays;
    }
    double Refund() const { return pj.vi_mat - pj.vidvtut; }
};

// One company's share of a register.
class RegisterCompany {
public:
    RegisterCompany(const QString& company, const RegisterRules& rules);

    const TDataSet& Row() const { return results_.Row(); }
    double PremiumCeiling() const;
    bool IsInAnotherMonth() const;  // than the register: of a difference, that doesn't matter
    // Who works in it, and has a payroll there.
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
    const Raw lines_;  // the table
    std::set<QString> withAmounts_;
    std::map<QString, double> dailyHours_;  // by wage code
};

// What a company, or several together, owe the institution, and whom they employ.
struct RegisterSummary {
    struct HeadCounts {
        int women = 0, men = 0, disabled = 0;
    };
    double sskisvr = 0, topIsvrIssizlik = 0, sskisci = 0, topIsciIssizlik = 0, tasisvr = 0, sskisvrm = 0;
    HeadCounts minimumWage, otherWage, withoutTax, withoutPremium;
    int KisiSay = 0;

    void AccumulateCompanyTotals(const RegisterEmployee& e, const RegisterRules& rules);
};

// Of the company's employee with the highest rate of the minimum living allowance.
double TopAgiRate(const TDataSet& Sirket);
// By how much the wage has risen since that month.
double GetEmployeeWage(const EmployeeMonth& then, YearMonth current);
// What the employer would pay if he didn't make a base below the floor up to it, for unemployment too.
double EmployerPremiumOnWorkersBase(const puantaj_record& pj, YearMonth month);
// The premiums without that for unemployment, in such cents that both add up to what is paid.
double WorkersSgkPremium(const puantaj_record& pj);
double EmployersSgkPremium(const puantaj_record& pj);
