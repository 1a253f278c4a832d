#pragma once

#include <QString>
#include <functional>
#include <memory>

#include "module/common/payroll_items.h"

// A payroll line that is stored nowhere, to calculate an amount in.
std::unique_ptr<TDataSet> MakeScratchLine(const QString& Isyeri, const QString& SicilNo, ItemKey item);

// The rows that a payroll line's amount follows from, each on the employee's own.
struct LineRows {
    TDataSet& Line;            // gets TUTAR, for some kinds DEGER and NETI; the caller posts
    const TDataSet& HesapDet;  // the item's definition
    const TDataSet& Sicil;
    const TDataSet& SicilAy;
    const TDataSet& Hesap;   // the wage code
    const TDataSet& Sirket;  // the company with its current month
    // The month that is paid, where an earlier one is calculated by the definitions of today.
    int Yil = 0;
    int Ay = 0;
};

// Multiplier kinds whose amounts follow from the wage, are paid for children, or are due once a month.
inline constexpr QStringView WageMultipliers = u"UAGSE";
inline constexpr QStringView ChildrenMultipliers = u"CIRLKO";
inline constexpr QStringView MonthlyMultipliers = u"BVETCOIRLK";
inline constexpr QStringView NetMultipliers = u"BMCOIRLKVHT";  // their amounts may be agreed as net
Raw QuotedLettersSql(QStringView letters);                     // for IN
// These kinds pay a value, by the wage or by a factor. What stands on a line of theirs without a value was typed.
bool PaysByValue(const QString& carpan);
inline const QString IsTypedCondition =
    u"(COALESCE(PUANTAJ.DEGER,0)=0 AND (COALESCE(PUANTAJ.TUTAR,0)<>0 OR COALESCE(PUANTAJ.NETI,0)<>0))"_s;
bool FollowsFromWage(const TDataSet& HesapDet);
bool IsFixedItem(const TDataSet& HesapDet);  // due once a month
bool IsAgreedAsNet(const TDataSet& HesapDet);

// The amount of a line from its value, by the multiplier kind of its item. Fixed items are calculated once a month:
// while Hesaplanacak is 1 and Hesaplandi is off.
void CalculateLineAmount(const LineRows& Rows, bool Hesaplandi, int Hesaplanacak);
// The same for lines that follow from the employee's net wage.
void SetLineValueAndAmount(const LineRows& Rows, bool Hesaplandi, int Hesaplanacak);
// The yearly amount of a severance or notice item, whose definition holds a number of months. SabitKyk are the
// employee's fixed amounts.
void CalculateLineAmountByCarpan(const LineRows& Rows, TDataSet& SabitKyk);

// Items of kind X are calculated by a formula of the company's own; whoever runs scripts enters himself here at start.
using AmountScript = std::function<double(const TDataSet& HesapDet, const QString& SicilNo)>;
void RegisterAmountScript(AmountScript script);
