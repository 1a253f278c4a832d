#pragma once

#include <memory>

#include "module/common/months.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/engine/calculation/puantaj_hesap.h"

// Columns of an employee-month's row in SICILAY that a calculation needs besides its inputs.
struct MonthFlags {
    MonthFlags() = default;
    explicit MonthFlags(const TDataSet& Sicilay);

    bool hasEmployerUnemploymentIncentive = false;
    bool hasAgreedNet = false;
    bool isMinimumWageEarner = false;
    bool hasMinimumWageExemption = false;
    double remissionDays = 0;  // for the remission of law 4447, provisional article 26
};

// One calculation from gross to net, with the data that its stages share. Run() calls the stages in their order; each
// stage is in a file of its own.
class Brut2NetRun {
public:
    Brut2NetRun(puantaj_record& Pj, const PayrollParameters& P, const Brut2NetRequest& Request);
    ~Brut2NetRun();

    void Run();

private:
    void ReadPeriod();
    void ReadEmployeeMonths();
    void UseCurrentStampTaxRate();
    bool LoadInputs();
    void CheckParameters() const;
    void CheckInputs() const;
    void RefuseUnreadableLines() const;
    [[noreturn]] void Refuse(const QString& why) const;

    // line_pass.cpp: what each payroll line adds to earnings, days and bases
    void AddUpLines();
    void AddPayLine(Brut2NetTraR& line);
    void AddDeductionLine(const Brut2NetTraR& line);
    void AddToPremiumBase(const Brut2NetTraR& line);
    double AddToIncomeTaxBase(Brut2NetTraR& line);
    void AddDays(const Brut2NetTraR& line, double days, double exempt);
    void RoundAndLimitDays();
    void LimitToThirtyDays();

    // These are in premium_stage.cpp.
    void AddCarriedExcess();
    void CalculatePremiums();
    void CalculateLeavePartOfWorkerBase();
    void ApplyCeiling();
    void CalculateEmployerBase();
    void ApplyCompanyRules();
    void SplitWageAndBonus();
    void CalculateFloorDifference();
    void AdjustLeaveBases();
    void CalculateMiningBases();
    void SplitDaysOfAugust2003();

    // These are in tax_stage.cpp.
    void ApplyFlightCrewStampTaxExemption();
    void CalculateIncomeTax();
    void CalculateMinimumWageExemption();
    double TaxExemptedUntilNow() const;
    void CalculateIncomeTaxOfMonth();
    void CalculateStampTax();
    void CalculateNetPay();
    void CalculateAllowance();

    // These are in remission_stage.cpp.
    void CalculateRemissions();
    void AdjustNetPay();
    void RoundNetPay();
    void SettleCarriedRounding();
    double CalculateNetLostToCarriedEarnings();
    void ClearUncountedDays();

    bool LeavesInMonth() const;
    bool ClosesRoundingAtYearEnd() const;

    puantaj_record& Pj;
    const PayrollParameters& P;
    const Brut2NetRequest& R;

    Brut2NetInputs ownInputs_;
    Brut2NetInputs& inputs_;
    Brut2NetMasR& Mas;

    YearMonth current_;        // the company's current month, or the one that the request names instead
    YearMonth calculated_;     // the month to calculate; in a difference payroll a past one
    int closedPartCount_ = 0;  // in `current_`; 0 when the request ignores them
    QString isyeri_;
    QString sicilKanun_;
    MonthFlags
        lastClosedPart_;   // the same as `openPart_` if no part is closed, or in a month other than the current one
    MonthFlags openPart_;  // the row with AYICI 0: the month without its closed parts
    std::unique_ptr<TPuantajHesap> hesap_;
    bool k5510M80_ = false;
    char yuvBoAl_ = 'A';
    bool raporlu_ = false;

    double BrutGVMatrahi = 0;       // pay subject to income tax, after exemptions, including research pay
    double BrutArgeGVMatrahi = 0;   // the research pay in BrutGVMatrahi
    double IzinGVMatrahi = 0;       // leave pay subject to income tax, without research items
    double KesintiGVMuaf = 0;       // deductions that lower the income-tax base
    double ArgeSSKMatrahi = 0;      // premium base of research pay for days other than leave
    double IzinSSKMatrahi = 0;      // premium base of leave pay, without research items
    double BrutArgeSSKMatrahi = 0;  // research part of the wage that bears premiums
    double untaxedMiningPay_ = 0;
    double untaxedMiningShare_ = 0;  // `untaxedMiningPay_` as a share of the premium base before the ceiling

    double taban_ = 0;  // premium floor for 30 days, like `monthCeiling_`; `tavan_` is this employee-month's ceiling
    double monthCeiling_ = 0;
    double tavan_ = 0;
};
