#pragma once

#include <memory>

#include "module/engine/calculation/calculate_brut2net.h"
#include "module/engine/calculation/puantaj_hesap.h"

// What a calculation asks about the employee-month itself.
struct MonthFlags {
    MonthFlags() = default;
    explicit MonthFlags(const TDataSet& Sicilay);

    bool hasEmployerUnemploymentIncentive = false;  // SSK_ISZ_ISVR_TESVIK
    bool hasAgreedNet = false;                      // NETTENGIT
    bool isMinimumWageEarner = false;               // ASGARI_UCRETLI
    bool hasMinimumWageExemption = false;           // S_YEDEK2
    double remissionDays = 0;                       // K4447_GM26_HESAPLANAN_GUN
};

// One calculation from gross to net: what its stages share. Each stage is a method in a file of its own; their order
// is that of Run().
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

    // premium_stage.cpp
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

    // tax_stage.cpp
    void ApplyFlightCrewStampTaxExemption();
    void CalculateIncomeTax();
    void CalculateMinimumWageExemption();
    double TaxExemptedUntilNow() const;
    void CalculateIncomeTaxOfMonth();
    void CalculateStampTax();
    void CalculateNetPay();
    void CalculateAllowance();

    // remission_stage.cpp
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

    int yil_ = 0;  // the company's current month, or what the caller put in its place
    int ay_ = 0;
    int farkYil_ = 0;  // the month that is calculated
    int farkAy_ = 0;
    int closedPartCount_ = 0;  // of the company's month
    QString isyeri_;
    QString sicilKanun_;
    MonthFlags lastClosedPart_;  // of the open part
    MonthFlags openPart_;        // of the month itself
    std::unique_ptr<TPuantajHesap> hesap_;
    bool k5510M80_ = false;
    char yuvBoAl_ = 'A';
    bool raporlu_ = false;

    double BrutGVMatrahi = 0;       // liable to income tax after exemptions, research included
    double BrutArgeGVMatrahi = 0;   // the same of research items
    double IzinGVMatrahi = 0;       // liable leave pay of other items
    double KesintiGVMuaf = 0;       // deductions that are not liable
    double ArgeSSKMatrahi = 0;      // research premium base of working days
    double IzinSSKMatrahi = 0;      // premium base of leave of other items
    double BrutArgeSSKMatrahi = 0;  // research part of the insurable wage
    double untaxedMiningPay_ = 0;
    double untaxedMiningShare_ = 0;  // of the premium base, before its ceiling

    double taban_ = 0;  // premium floor and ceiling of 30 days, and of this employee-month
    double monthCeiling_ = 0;
    double tavan_ = 0;
};
