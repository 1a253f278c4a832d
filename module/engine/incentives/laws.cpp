/*
 * Adds up the remissions in the table of laws.h by the debt that they lessen and writes the four
 * sums back into the same payroll record.
 */
#include "module/engine/incentives/laws.h"

double SumOfRemissions(const puantaj_record& Pj, Debt debt) {
    double sum = 0;
    for (const Remission& remission : Remissions)
        if (remission.debt == debt) sum += Pj.*remission.amount;
    return sum;
}

void StoreSumsOfRemissions(puantaj_record& Pj) {
    Pj.ToplamSskTerkinTutari = SumOfRemissions(Pj, Debt::Premium);
    Pj.ToplamGvTerkinTutari = SumOfRemissions(Pj, Debt::IncomeTax);
    Pj.ToplamDVTerkinTutari = SumOfRemissions(Pj, Debt::StampTax);
    Pj.ToplamUcretTerkinTutari = SumOfRemissions(Pj, Debt::Wages);
}
