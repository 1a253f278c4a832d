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
    bool usesWorkerBases = false;  // of those under law 5073

    // Of a printed one.
    QString documentKind;  // empty for any
    QString KanunNo, ownerIdentityNumber;
    bool countsPersonsWithoutDays = false;  // those without a day

    // The month's own e-declaration has all kinds of work, each on a document of its own.
    bool HasAllWork() const { return !prints && !isDifference; }
};

// Over SICILAYOTR: the month's row of each insured employee, with BELGE and KANUN.
QString OlderPremiumEmployeesSql(const OlderPremiumOptions& options);

struct DaysAndEarnings {
    double days = 0;
    double earnings = 0;
};

// What that document says of one employee.
class OlderPremiumMonth {
public:
    // Calculates the month, and adds it to the buffers.
    OlderPremiumMonth(const OlderPremiumOptions& options, CompanyPayroll& payroll, const TDataSet& row,
                      PremiumDocBuffers& buffers);

    const TDataSet& Row;
    DaysAndEarnings Normal, Mining;
    std::optional<Employment> Entry, Exit;  // the last ones of the month
    // By the leave register, for fewer than 30 days.
    int MissingDays = 0;
    std::optional<QString> MissingReason;

    bool BelongsToOtherDocument() const;  // than the printed document is for
    bool HasLine() const;
    bool HasNoDays() const { return Normal.days + Mining.days == 0; }
    bool IsNotional() const;
    bool IsOnRemissionDocument() const { return isRemission_; }
    QString EgunNeden() const;

    bool HasPaidLeave() const { return FromEarlierParts(u"DEV_IZIN_GUN") + Pj.ssk_izin_gun > 0; }
    DaysAndEarnings PaidLeave() const { return LeaveOf(Pj, options_.isDifference ? 0 : Pj.ssk_izin_gun); }
    DaysAndEarnings PrintedLeave() const { return LeaveOf(Pj, Pj.ssk_izin_gun); }
    std::optional<DaysAndEarnings> LeaveForTotals() const;
    // No premiums are remitted for leave: of a member of the remission it stands on a document without a law.
    std::optional<DaysAndEarnings> LeaveOnSeparateDocument() const;

private:
    // With the employment that the month ends in.
    void Calculate(CompanyPayroll& payroll, PremiumDocBuffers& buffers, const std::optional<Employment>& work);
    void ComputeDaysAndEarnings();
    void ReadMissingDays(const CompanyMonth& month, const Employments& works);
    DaysAndEarnings LeaveOf(const puantaj_record& month, double daysAtFloor) const;
    // What earlier periods of the month left; a difference payroll stands alone.
    double FromEarlierParts(QStringView column) const { return options_.isDifference ? 0 : Amount(Row, column); }
    double AllMiningDays() const { return Amount(Row, u"DEV_MADEN_GUN") + Pj.maden_gun; }

    const OlderPremiumOptions& options_;
    const bool isRemission_;
    puantaj_record Pj;
    std::optional<puantaj_record> whole_;  // of a member of the remission
    double dailyFloor_ = 0, dailyCeiling_ = 0;
    bool appliesFloor_ = false;
};
