#pragma once

#include <QString>
#include <functional>
#include <memory>

#include "module/common/payroll_items.h"

// Creates a payroll line in memory only, for calculating an amount.
std::unique_ptr<TDataSet> MakeScratchLine(const QString& Isyeri, const QString& SicilNo, ItemKey item);

// The rows from which the amount of a payroll line is calculated. Each must be positioned on the row of that employee
// or item.
struct LineRows {
    TDataSet& Line;            // receives TUTAR, and for some items DEGER and NETI; the caller posts it
    const TDataSet& HesapDet;  // the item's definition
    const TDataSet& Sicil;
    const TDataSet& SicilAy;
    const TDataSet& Hesap;   // the wage code
    const TDataSet& Sirket;  // the company with its current month
    // The month that is paid. Set it only where a past month is calculated by today's definitions.
    int Yil = 0;
    int Ay = 0;
};

// Letters of the multipliers (CARPAN), by what they have in common. The database's own routines repeat TimeMultipliers
// in framework/database/payroll_routines.cpp.
inline const QString TimeMultipliers = u"UAGS"_s;                      // pay months, days or hours by the wage
inline const QString WageMultipliers = TimeMultipliers + u"E"_s;       // depend on the wage: time and union dues
inline const QString ValueMultipliers = TimeMultipliers + u"MH"_s;     // pay the line's value: time, pieces and travel
inline const QString TypedNetMultipliers = TimeMultipliers + u"MB"_s;  // let a clerk type a net amount
inline constexpr QStringView ChildrenMultipliers = u"CIRLKO";
inline constexpr QStringView MonthlyMultipliers = u"BVETCOIRLK";  // are due once a month
inline constexpr QStringView NetMultipliers = u"BMCOIRLKVHT";     // their amounts may be agreed as net
Raw QuotedLettersSql(QStringView letters);                        // quoted, for SQL's IN
inline bool IsTimeMultiplier(char carpan) { return TimeMultipliers.contains(QLatin1Char(carpan)); }
// Whether the multiplier pays a value, such as days or pieces. If such a line has an amount but no value, a clerk has
// typed the amount.
bool PaysByValue(const QString& carpan);
inline const QString IsTypedCondition =
    u"(COALESCE(PUANTAJ.DEGER,0)=0 AND (COALESCE(PUANTAJ.TUTAR,0)<>0 OR COALESCE(PUANTAJ.NETI,0)<>0))"_s;
bool FollowsFromWage(const TDataSet& HesapDet);
bool IsFixedItem(const TDataSet& HesapDet);  // due once a month
bool IsAgreedAsNet(const TDataSet& HesapDet);
// An SQL condition: whether the item in `table` is agreed as net and has no formula. Nets of items with a formula are
// calculated one by one.
Raw IsNetWithoutFormulaCondition(QStringView table = u"D");

// Calculates the amount of a line from its value and the multiplier of its item. Fixed items are calculated only once a
// month: while `Hesaplanacak` is 1 and `Hesaplandi` is false.
void CalculateLineAmount(const LineRows& Rows, bool Hesaplandi, int Hesaplanacak);
// Does the same, but calculates lines that pay months, days or hours from the employee's net wage.
void SetLineValueAndAmount(const LineRows& Rows, bool Hesaplandi, int Hesaplanacak);
// Calculates the yearly amount of a severance or notice item, whose definition holds a number of months. `SabitKyk` has
// the employee's fixed amounts.
void CalculateLineAmountByCarpan(const LineRows& Rows, TDataSet& SabitKyk);

// Items with the multiplier X are calculated by a formula of the company. The module that runs scripts registers a
// function for that when the program starts.
using AmountScript = std::function<double(const TDataSet& HesapDet, const QString& SicilNo)>;
void RegisterAmountScript(AmountScript script);
