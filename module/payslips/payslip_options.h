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
    int currency = 0;   // wages agreed in this foreign currency are printed in it, too; 0 for any currency
    double DovKur = 0;  // the exchange rate for these wages; 0 prints liras only
    QString DovIsim;
    QString DipNotFileContent;
    QString epostaBaslik;

    bool Fark() const { return prgno == 113 || prgno == 114; }
    bool HasOnlySummaries() const { return prgno == 114 || prgno == 142; }
    bool IsDesignedSummary() const { return HasOnlySummaries() && Basimtip == PayslipFormat::Design; }
    bool HasSummaries() const { return icmal || x_toplamal || HasOnlySummaries(); }
    // If the advance isn't a deduction, it was paid in the closed parts of the month.
    bool HasOnlyClosedParts() const { return isAdvance && FAvansBordroKesintiNo < 0; }
    // Whether months that the company has already closed can be printed. In programs 141 and 142, a clerk can choose
    // them with the window's own design only.
    bool IncludesClosedMonths() const { return Basimtip == PayslipFormat::OwnDesign || first != current; }
    bool IsText() const { return Basimtip <= PayslipFormat::A4; }
};
