#pragma once

#include "module/engine/results/premium_document.h"
#include "module/sgk_forms/company_payroll.h"
#include "module/sgk_online/premium/declaration_data.h"

// What the clerk chose for one run of the premium document up to September 2008.
struct OlderPremiumOptions {
    YearMonth month;
    bool isDifference = false;
    bool prints = false;
    DocumentNature nature = DocumentNature::Original;
    char work = 'H';               // E underground, I notional service, H all else
    bool usesWorkerBases = false;  // uses workers' premium bases, for employees under law 5073

    // Only used for printing.
    QString documentKind;  // empty for all kinds
    QString KanunNo, ownerIdentityNumber;
    bool countsPersonsWithoutDays = false;  // includes persons without days in the total of persons

    // Whether all kinds of work are declared together, each on a document of its own. This is so in an e-declaration,
    // except for a difference payroll.
    bool HasAllWork() const { return !prints && !isDifference; }
};

// Selects the month's row of each insured employee, joined with SICILAYOTR. BELGE and KANUN are his document kind and
// law.
QString OlderPremiumEmployeesSql(const OlderPremiumOptions& options);

struct DaysAndEarnings {
    double days = 0;
    double earnings = 0;
};

// An employee's data for the premium document up to September 2008.
class OlderPremiumMonth {
public:
    // Calculates the employee's month and adds it to the document's totals in `buffers`.
    OlderPremiumMonth(const OlderPremiumOptions& options, CompanyPayroll& payroll, const TDataSet& row,
                      PremiumDocBuffers& buffers);

    const TDataSet& Row;
    DaysAndEarnings Normal, Mining;
    std::optional<Employment> Entry, Exit;  // the last entry and the last exit in the month
    // From recorded absences; only set if fewer than 30 days are declared.
    int MissingDays = 0;
    std::optional<QString> MissingReason;

    bool BelongsToOtherDocument() const;  // his work isn't of the kind that is printed
    bool HasLine() const;
    bool HasNoDays() const { return Normal.days + Mining.days == 0; }
    bool IsNotional() const;
    bool IsOnRemissionDocument() const { return isRemission_; }
    QString EgunNeden() const;

    bool HasPaidLeave() const { return FromEarlierParts(u"DEV_IZIN_GUN") + Pj.ssk_izin_gun > 0; }
    DaysAndEarnings PaidLeave() const { return LeaveOf(Pj, options_.isDifference ? 0 : Pj.ssk_izin_gun); }
    DaysAndEarnings PrintedLeave() const { return LeaveOf(Pj, Pj.ssk_izin_gun); }
    std::optional<DaysAndEarnings> LeaveForTotals() const;
    // Premiums aren't remitted for leave. So the leave of an employee with a remission is declared on a document
    // without a law.
    std::optional<DaysAndEarnings> LeaveOnSeparateDocument() const;

private:
    // `work` is the latest employment that began by the end of the month.
    void Calculate(CompanyPayroll& payroll, PremiumDocBuffers& buffers, const std::optional<Employment>& work);
    void ComputeDaysAndEarnings();
    void ReadMissingDays(const CompanyMonth& month, const Employments& works);
    DaysAndEarnings LeaveOf(const puantaj_record& month, double daysAtFloor) const;
    // Returns the amount that earlier parts of the month have stored in `column`. A difference payroll doesn't include
    // them, so it gets 0.
    double FromEarlierParts(QStringView column) const { return options_.isDifference ? 0 : Amount(Row, column); }
    double AllMiningDays() const { return Amount(Row, u"DEV_MADEN_GUN") + Pj.maden_gun; }

    const OlderPremiumOptions& options_;
    const bool isRemission_;
    puantaj_record Pj;
    std::optional<puantaj_record> whole_;  // the whole month; only set for an employee with a remission
    double dailyFloor_ = 0, dailyCeiling_ = 0;
    bool appliesFloor_ = false;
};
