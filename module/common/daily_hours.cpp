/*
 * Picks the daily hours: with 0 for the code and 225 for the company the result is 7.5, while 24
 * stays 24.
 */
#include "module/common/daily_hours.h"

#include "module/common/parameter_row.h"

double GetDailyHours(double codeHours, double companyHours) {
    const double hours = codeHours != 0 ? codeHours : companyHours;
    return hours > 24 ? hours / 30 : hours;
}

double GetDailyHours(const TDataSet& Hesap, const TDataSet& Sirket) {
    return GetDailyHours(Amount(Hesap, u"GUNLUK_SAAT"), Amount(Sirket, u"GUNLUK_SAAT"));
}
