#pragma once

#include "module/common/months.h"

// The formats of a payslip, in the order of the window's list.
enum class PayslipFormat { PrePrinted, Plain, A4, Special, Design, Mail, OwnDesign };

struct PayslipOptions {
    int prgno = 141;
    PayslipFormat Basimtip = PayslipFormat::PrePrinted;
    YearMonth current;      // of the clerk's company
    YearMonth first, last;  // the months that are printed
    bool kumuleSir = false;
    bool Ayicitop = false;
    bool Saatgun = false;
    bool icmal = false;       // a summary after the payslips
    bool x_toplamal = false;  // a summary for each value of the first two sort fields
    bool NetUcretYaz = false;
    bool TabanHesapla = false;
    bool UnvOnce = false;
    bool FGunNormBordrodan = false;
    bool FFarkHesapBas = false;
    bool FGirCikBas = false;
    bool FBunyeGirTarBas = false;
    bool FKisiselEPosta = false;
    bool asOnePdf = false;
    bool isAdvance = false;
    int FAvansBordroKesintiNo = -1;
    // If a wage is agreed in this currency (0: in any foreign currency), its payslip also shows the net pay in that
    // currency, converted at the rate `DovKur`. With the rate 0, payslips show liras only.
    int currency = 0;
    double DovKur = 0;
    QString DovIsim;
    QString DipNotFileContent;
    QString epostaBaslik;

    bool Fark() const { return prgno == 113 || prgno == 114; }
    bool HasOnlySummaries() const { return prgno == 114 || prgno == 142; }
    bool IsDesignedSummary() const { return HasOnlySummaries() && Basimtip == PayslipFormat::Design; }
    bool HasSummaries() const { return icmal || x_toplamal || HasOnlySummaries(); }
    // If the advance isn't a deduction, it was paid in the closed parts of the month.
    bool HasOnlyClosedParts() const { return isAdvance && FAvansBordroKesintiNo < 0; }
    // Whether companies that have already closed the printed month get payslips, too.
    bool IncludesClosedMonths() const { return Basimtip == PayslipFormat::OwnDesign || first != current; }
    bool IsText() const { return Basimtip <= PayslipFormat::A4; }
};
