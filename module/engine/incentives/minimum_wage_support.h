#pragma once

#include <map>

#include "module/common/months.h"
#include "module/common/parameter_row.h"
#include "module/engine/calculation/puantaj_record.h"

struct MinimumWageSupport {
    double Tutar = 0;         // what the state pays
    double Gun = 0;           // days that it is paid for
    double IsverenPrimi = 0;  // the employer's premium of the month; 0 unless `WithPremium`
    double KapananPrim = 0;   // the part of IsverenPrimi from closed parts of the month
};

// Calculates the state's support for the minimum wage in a month, from the stored totals of earlier months. Returns
// zeros when the company's parameters name no base year and month.
MinimumWageSupport CalculateMinimumWageSupport(const PayrollParameters& P, int Yil, int Ay, bool WithPremium);

// Whether the support is paid for employees with this kind of premium document.
bool IsSupportedDocument(const QString& kind);
// The employee's part of MinimumWageSupport::IsverenPrimi, by which the support is divided among employees. The
// remission of the worker's own premium (law 6322) doesn't reduce it.
inline double PremiumForSupport(const puantaj_record& month, double remitted) {
    return month.ssk_isvr - month.isz_isvr - (remitted - month.K6322_TERKIN_ISCI_TUTAR);
}

// The month of the previous year with whose insured days those of `month` are compared: the first one that has any,
// from the same calendar month on but not before `base`. Returns `month` itself when there is none, or when the support
// began (`base`) in the same year.
YearMonth SupportReferenceMonth(const CompanyMonth& month, YearMonth base);
// The employer's premium in the month's stored normal and difference payrolls, less remissions. The support is never
// higher than this.
double EmployerPremiumPayable(const CompanyMonth& month);

struct SupportedDays {
    double all = 0;
    double mining = 0;  // the mining days among `all`
    double base = 0;
};
// Maps employee numbers to the stored days and premium base of the month. Leaves out employees without days or base,
// with a kind of document that isn't supported, or with a remission that excludes the support.
std::map<QString, SupportedDays> SupportedDaysOf(const CompanyMonth& month);
