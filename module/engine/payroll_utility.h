#pragma once

#include <array>

#include "platform/runtime/date_time.h"

class TDataSet;
class TXQuery;

// The wage code's daily hours, or those of the company; above 24 they are monthly ones.
double GetDailyHours(double codeHours, double companyHours);
double GetDailyHours(const TDataSet& Hesap, const TDataSet& Sirket);

// Days of a month with the weekly and public holidays among them.
struct MonthDays {
    int days = 0;
    int sundays = 0;
    int holidays = 0;
};
// Over the spells of the entry and exit history that end in the reference date's month.
MonthDays CountEmploymentDaysInMonth(const QString& Isyeri, const QString& SicilNo, bool latestOnly,
                                     TDateTime reference);

enum class MissingLines { RowsOnly, WithDays };
// Gives every item of the employee's wage code that has no payroll line an empty one; the lines of normal, weekly
// rest and public holidays get the month's days. Each statement needs the user's right for that month.
void CreateMissingPuantajRows(int Yil, int Ay, const QString& Isyeri, TDateTime GirisTar, double GunlukSaat,
                              MissingLines Mode, TDateTime CikisTar, char UcretNevi, const QString& HesapKodu,
                              const QString& SicilNo);

// The monthly dues of the employee's union.
double CalculateUnionDues(const TDataSet& Sicil, double CalismaGunu, double GunlukSaat);

// How many of each banknote and coin an amount takes, the largest first.
void CountDenominations(std::array<int, 21>& counts, double amount);

// "0000000001234.50"
QString FormatAmountZeroPadded(int width, int decimals, QChar separator, double amount);

// 2 when the employee is to be declared as not having worked during sick leave, else 0.
int CountAutoSickLeaveDays(const QString& SicilNo, int Ay, int Yil);

// The days of the company's current month on which the employee is employed.
int CountEmployedDaysOfCurrentMonth(const TDataSet& Sirket, const QString& SicilNo, bool latestOnly, TDateTime GirisTar,
                                    TDateTime CikisTar);

// --- Identity, dates and texts ---

bool IsValidTCKimlikNo(QStringView number);
double TruncateToDigits(int digits, double value);
inline TDateTime EncodeLastDayOfMonth(int year, int month) { return EncodeDate(year, month, DaysInMonth(year, month)); }
TDateTime GetPensionEnrolmentStartDate(const TDataSet& KodPrm);
// Without Turkish letters, also those of old DOS files.
QString ToAsciiText(QString text);
QString GetEmployeeEMail(const TDataSet& Sicil);
QString GetEmployeePersonalEMail(const TDataSet& Sicil);

// --- Sums over the year, for the exemption of private insurance ---

double GetYearlyInsuranceExemptionLimit(TXQuery& query, const QString& Isyeri);
double SumDirectExpensesOfYear(TXQuery& query, const QString& Isyeri, const QString& SicilNo);

double CountLeaveDays(const QString& Isyeri, const QString& SicilNo, int Yil, int Ay, bool subtractHolidays);

// --- Wage scale ---

struct TUcret {
    double Ucreti = 0;
    char UcretNevi = 0;
    bool NetAnlas = false;
    int DovTipi = 0;
    char Koru = 0;
};
// By the years of service; all empty when no row of the scale fits.
TUcret GetWageScaleWage(int Yil, int Ay, const QString& Isyeri, const QString& SicilNo, char HangiYilSay, char Skala,
                        bool exactYears);
