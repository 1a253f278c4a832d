#pragma once

#include <QSet>

#include "module/common/months.h"
#include "module/common/parameter_row.h"

class TXQuery;

// What the tools that fill the month's payroll lines do alike. None of them makes or deletes a line.

struct ItemKey {
    int tip = 1;
    int sira_no = 1;

    static ItemKey OfRow(const TDataSet& row) { return {Count(row, u"TIP"), Count(row, u"SIRA_NO")}; }
    bool IsEarning() const { return tip == 1 || tip == 2; }
    QString Caption() const;  // "Kazanç Sıra No : 4"

    auto operator<=>(const ItemKey&) const = default;
};

struct LineAmounts {
    double deger = 0;
    double tutar = 0;
    double neti = 0;

    static LineAmounts OfRow(const TDataSet& row);
    bool operator==(const LineAmounts&) const = default;
};

Raw LineCondition(const EmployeeMonth& month, ItemKey item);
QString LineUpdate(const EmployeeMonth& month, ItemKey item, const LineAmounts& amounts);

// Those who have a line of the item, each by the DatabaseKey of his number.
QSet<QString> EmployeesWithLine(const CompanyMonth& month, ItemKey item);
QString MissingLineText(ItemKey item);
QString MissingLineNote(const QString& employee, ItemKey item);

bool HasNetWage(const TDataSet& SicilAy);

struct LineSources {
    const TDataSet& HesapDet;
    const TDataSet& Sicil;
    const TDataSet& SicilAy;
    const TDataSet& Hesap;
    const TDataSet& Sirket;
};
// Opens the rows of his wage code and of one of its items; false unless there are both.
bool PrepareHesapQueries(TXQuery& Hesap, TXQuery& HesapDet, const TDataSet& SicilAy, ItemKey item);

enum class Wage { Gross, Net };
// The line with the amounts that the engine gives its value. By the net wage, the amount is still to be grossed up.
LineAmounts CalculatedLine(const LineSources& rows, const LineAmounts& line, Wage wage, bool Hesaplandi);
// The gross that pays the line's net on top of the employee's stored lines.
double GrossOfLine(const TDataSet& SicilAy, const PayrollParameters& P, ItemKey item, const LineAmounts& line);

// Has the database give a stored line the amount of its value, and then does the same as the next.
void CalculateStoredLine(const EmployeeMonth& month, ItemKey item, const TDataSet& Sirket);
void CopyAmountToNet(const EmployeeMonth& month, ItemKey item);  // only where the item is agreed as net
// After lines were calculated from the gross wage, as the payroll window does it.
void SettleWageRoundingOf(const CompanyMonth& month, const QStringList& employees);
