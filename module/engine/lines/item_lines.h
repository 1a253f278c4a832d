#pragma once

#include <memory>

#include "module/common/months.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_items.h"

class TXQuery;

// Single payroll lines, for the programs that fill them outside the payroll window.

struct LineAmounts {
    double deger = 0;
    double tutar = 0;
    double neti = 0;

    static LineAmounts OfRow(const TDataSet& row);
    QString Assignments() const;
    bool operator==(const LineAmounts&) const = default;
};

// The line with that amount alone. The days of an earning are declared to the institution, and stay.
LineAmounts WithNewAmount(const TDataSet& HesapDet, double storedValue, double amount);
// The value that is left when an amount is written over it. Hours would be paid by the wage again by the next gross-up;
// pieces, such as meals, still count for what is free of tax.
double ValueUnderNewAmount(const TDataSet& HesapDet, double storedValue);

// The item as the wage code of that employee-month defines it, with the code's own columns; null when it has none.
std::shared_ptr<const TXQuery> DefinitionOf(const TDataSet& SicilAy, ItemKey item);

Raw LineCondition(const EmployeeMonth& month, ItemKey item);
LineAmounts ReadLine(const EmployeeMonth& month, ItemKey item);  // all zero when there is none
// What the closed parts of the month have paid by the item. Who fills a line by the whole month owes only the rest.
LineAmounts ReadEarlierParts(const EmployeeMonth& month, ItemKey item);
QString LineUpdate(const EmployeeMonth& month, ItemKey item, const QString& assignments);
QString LineUpdate(const EmployeeMonth& month, ItemKey item, const LineAmounts& amounts);

double DaysOfEarlierParts(const EmployeeMonth& month);  // paid by the day
// Of the month's PUANTAJ lines those whose item, when it is due once a month, an earlier part of the month has paid.
Raw PaidByEarlierPart(const EmployeeMonth& month);
bool IsPaidByEarlierPart(const EmployeeMonth& month, ItemKey item);

bool HasNetWage(const TDataSet& SicilAy);
// Days of a net wage bring it together: a gross for the share of one alone would pay another wage.
bool IsPartOfNetWage(const TDataSet& SicilAy, const TDataSet& HesapDet);
inline const QString NetWageIsWhole =
    u"Netten anlaşmalı ücretin günleri tek tek brüte çevrilemez. 223 numaralı programda hepsini birlikte çeviriniz."_s;

struct LineSources {
    const TDataSet& HesapDet;
    const TDataSet& Sicil;
    const TDataSet& SicilAy;
    const TDataSet& Hesap;
    const TDataSet& Sirket;
};

// A line that is stored nowhere, for the engine to work in.
std::unique_ptr<TDataSet> ScratchLine(const TDataSet& SicilAy, ItemKey item, const LineAmounts& amounts);

enum class Wage { Gross, Net };
// The line with the amounts that the engine gives its value. By the net wage, the amount is still to be grossed up.
LineAmounts CalculatedLine(const LineSources& rows, const LineAmounts& line, Wage wage, bool Hesaplandi);
// The gross that pays the line's net on top of the employee's stored lines.
double GrossOfLine(const TDataSet& SicilAy, const PayrollParameters& P, ItemKey item, const LineAmounts& line);
