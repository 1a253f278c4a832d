#pragma once

#include <map>

#include "module/common/months.h"
#include "module/common/parameter_row.h"
#include "module/engine/calculation/puantaj_record.h"

struct MinimumWageSupport {
    double Tutar = 0;         // what the state pays
    double Gun = 0;           // days that it is paid for
    double IsverenPrimi = 0;  // the employer's premium of the month; only when asked for
    double KapananPrim = 0;   // of that, what the closed parts of the month have
};

// The state's support towards the minimum wage of a month, from the stored totals of the months before. Nothing without
// the base year and month on the company's card.
MinimumWageSupport CalculateMinimumWageSupport(const PayrollParameters& P, int Yil, int Ay, bool WithPremium);

// By the kind of his premium document.
bool IsSupportedDocument(const QString& kind);
// An employee's part in that premium, by which the support is shared. What the state takes over of his own premium,
// too, lessens nothing of the employer's.
inline double PremiumForSupport(const puantaj_record& month, double remitted) {
    return month.ssk_isvr - month.isz_isvr - (remitted - month.K6322_TERKIN_ISCI_TUTAR);
}

// With which the days of a month are compared: the first month of the year before in which the company had insured
// days, from the same month on. The month itself where there is none, and in the year in which the support began.
YearMonth SupportReferenceMonth(const CompanyMonth& month, YearMonth base);
// Of the stored normal and difference payrolls, less what the state takes over: no support is higher.
double EmployerPremiumPayable(const CompanyMonth& month);

struct SupportedDays {
    double all = 0;
    double mining = 0;  // among them
    double base = 0;
};
// By employee number, of those who have days and a base in the stored month and no wage remission.
std::map<QString, SupportedDays> SupportedDaysOf(const CompanyMonth& month);
