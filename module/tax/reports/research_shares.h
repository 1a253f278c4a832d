#pragma once

#include "module/engine/results/month_results.h"

// The monthly premium of the worker or of the employer, divided into research and other work.
struct PremiumShares {
    static PremiumShares OfWorker(const puantaj_record& pj) { return {pj.ssk_isci, pj.arge_ssk_isci, pj.isz_isci}; }
    static PremiumShares OfEmployer(const puantaj_record& pj) { return {pj.ssk_isvr, pj.arge_ssk_isvr, pj.isz_isvr}; }

    double premium;       // the whole premium
    double research;      // premium for research, including its unemployment premium
    double unemployment;  // unemployment premium for all work

    double ResearchUnemployment() const { return premium > 0 ? unemployment * research / premium : 0; }
    double OtherUnemployment() const { return unemployment - ResearchUnemployment(); }
    double Insurance() const { return premium - unemployment; }
    double ResearchInsurance() const { return research - ResearchUnemployment(); }
    double OtherInsurance() const { return premium - research - OtherUnemployment(); }
};

// Closed parts store how much of the worker's premium is for research, but not how much of the employer's premium and
// the premium base. The same percentage is used for these, and also for the gross if no research gross is stored.
inline puantaj_record ClosedPartsWithResearch(const MonthResults& payroll, const QString& employee) {
    puantaj_record closed = payroll.ClosedParts(employee);
    const double research = closed.ssk_isci > 0 ? closed.arge_ssk_isci / closed.ssk_isci : 0;
    closed.Arge = research > 0 || closed.arge_gv_mat_hes > 0;
    if (closed.arge_brut == 0) closed.arge_brut = research * closed.brut;
    closed.arge_ssk_mat = research * closed.ssk_isvr_mat_hes;
    closed.arge_ssk_isvr = research * closed.ssk_isvr;
    return closed;
}
