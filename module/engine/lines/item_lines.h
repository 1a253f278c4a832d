#pragma once

#include <memory>

#include "module/common/months.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_items.h"

class TXQuery;

// Functions for single payroll lines, used by programs that fill them outside the payroll window.

struct LineAmounts {
    double deger = 0;
    double tutar = 0;
    double neti = 0;

    static LineAmounts OfRow(const TDataSet& row);
    QString Assignments() const;
    bool operator==(const LineAmounts&) const = default;
};

// Returns a line with only the new amount. An earning keeps its days, since they are declared to the SGK.
LineAmounts LineWithNewAmount(const TDataSet& HesapDet, double storedValue, double amount);
// Returns the value that a line keeps when another amount is written into it. Hours such as overtime are cleared, or
// the next gross-up would pay them by the wage again. Pieces such as meals stay, since their tax exemption depends on
// them.
double ValueKeptWithNewAmount(const TDataSet& HesapDet, double storedValue);

// Returns the item as the wage code of that employee-month defines it, together with columns of the code itself; null
// when the code doesn't have the item.
std::shared_ptr<const TXQuery> DefinitionOf(const TDataSet& SicilAy, ItemKey item);

Raw LineCondition(const EmployeeMonth& month, ItemKey item);
LineAmounts ReadLine(const EmployeeMonth& month, ItemKey item);  // all 0 when there is no such line
// Sums what the closed parts of the month have paid for the item. When a line is filled for the whole month, only the
// rest is still owed.
LineAmounts ReadEarlierParts(const EmployeeMonth& month, ItemKey item);
QString LineUpdate(const EmployeeMonth& month, ItemKey item, const QString& assignments);
QString LineUpdate(const EmployeeMonth& month, ItemKey item, const LineAmounts& amounts);

double DaysOfEarlierParts(const EmployeeMonth& month);  // premium days
// An SQL condition for payroll lines whose item was already paid or deducted in this month: in an earlier part of the
// month, or by the company from which the employee was transferred. Use it only for items that are due once a month.
Raw PaidEarlierInMonthCondition(YearMonth month, QStringView line = u"PUANTAJ");
bool IsPaidEarlierInMonth(const EmployeeMonth& month, ItemKey item);

bool HasNetWage(const TDataSet& SicilAy);
// Whether the line pays days of an agreed net wage. Such lines are only grossed up together, because a separate gross
// for one of them would pay another wage.
bool IsPartOfNetWage(const TDataSet& SicilAy, const TDataSet& HesapDet);
inline const QString GrossUpNetWageAsWholeText =
    u"Netten anlaşmalı ücretin kalemleri tek tek brüte çevrilemez. Hepsini birlikte 223 numaralı "
    "programda çeviriniz."_s;

struct LineSources {
    const TDataSet& HesapDet;
    const TDataSet& Sicil;
    const TDataSet& SicilAy;
    const TDataSet& Hesap;
    const TDataSet& Sirket;
};

// Creates a line in memory only, for the engine to calculate in.
std::unique_ptr<TDataSet> ScratchLine(const TDataSet& SicilAy, ItemKey item, const LineAmounts& amounts);

enum class Wage { Gross, Net };
// Returns the line with the amounts that the engine calculates from its value. With Wage::Net, the amount of a wage
// line is a net that must still be grossed up.
LineAmounts CalculateAmountsOfLine(const LineSources& rows, const LineAmounts& line, Wage wage, bool Hesaplandi);
// The gross that pays the line's net on top of the employee's stored lines.
double GrossOfLine(const TDataSet& SicilAy, const PayrollParameters& P, ItemKey item, const LineAmounts& line);
