#include "module/engine/incentives/laws.h"

double Remitted(const puantaj_record& Pj, Debt debt) {
    double sum = 0;
    for (const Remission& remission : Remissions)
        if (remission.debt == debt) sum += Pj.*remission.amount;
    return sum;
}

void SumRemissions(puantaj_record& Pj) {
    Pj.ToplamSskTerkinTutari = Remitted(Pj, Debt::Premium);
    Pj.ToplamGvTerkinTutari = Remitted(Pj, Debt::IncomeTax);
    Pj.ToplamDVTerkinTutari = Remitted(Pj, Debt::StampTax);
    Pj.ToplamUcretTerkinTutari = Remitted(Pj, Debt::Wages);
}
