#pragma once

#include "module/utilities/payroll_lines.h"

// A provision definition of the current company in one month. A payment that falls due once is accrued over several
// months, and each share is deducted again, so the net pay stays the same.
class TProvizyon {
public:
    // With an unknown code the object stays empty, and ProvizyonHesapla does nothing.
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
    // Writes the month's share into the employee's lines for accrual and deduction, or throws and writes neither.
    void ProvizyonHesapla(const QString& SicilNo) const;

private:
    ItemKey PaidItem() const { return {HesaplanacakTip, HesaplanacakSiraNo}; }
    ItemKey ProvisionItem() const { return {ProvizyonTip, ProvizyonSiraNo}; }
    double CalculateShare(const EmployeeMonth& month) const;
    double CalculateGrossOfShare(const QString& SicilNo, double net) const;
};
