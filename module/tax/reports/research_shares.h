#pragma once

#include "module/engine/calculation/puantaj_record.h"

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
