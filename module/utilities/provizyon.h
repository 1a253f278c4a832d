#pragma once

#include "module/utilities/payroll_lines.h"

// A provision definition of the current company, in one month: a payment that falls due once is accrued in the months
// around it, and deducted again so that the net pay stays.
class TProvizyon {
public:
    // Of an unknown code it stays empty, and does nothing.
    TProvizyon(const QString& code, const TBordroGlobalQueries& queries, YearMonth month);

    QString Kod, Aciklama, HesapKodu;
    int BaslangicAy = 0;
    int AySayisi = 0;
    int OdenecekAy = 0;
    bool Brut = false;
    double ToplamTutar = 0;
    int KesintiSiraNo = 0;
    int HesaplanacakTip = 0;
    int ProvizyonTip = 0;
    int HesaplanacakSiraNo = 0;
    int ProvizyonSiraNo = 0;
    int SimdikiYil = 0;
    int SimdikiAy = 0;
    const TBordroGlobalQueries& BordroGlobalQueries;

    bool CoversMonth() const { return SimdikiAy >= BaslangicAy && SimdikiAy < BaslangicAy + AySayisi; }
    // Writes the month's share into both of his lines, or raises and writes neither.
    void ProvizyonHesapla(const QString& SicilNo) const;

private:
    ItemKey PaidItem() const { return {HesaplanacakTip, HesaplanacakSiraNo}; }
    ItemKey ProvisionItem() const { return {ProvizyonTip, ProvizyonSiraNo}; }
    double CalculateShare(const EmployeeMonth& month) const;
    double CalculateGrossOfShare(const QString& SicilNo, double net) const;
};
