#pragma once

#include "platform/data/dataset.h"

// The open parameter queries of a calculation, each on its row. The engine reads them by column name. A column that a
// company's database may not have yet is read only where a rule needs it.
struct PayrollParameters {
    TDataSet* Sirket = nullptr;     // the company with its current period
    TDataSet* KodPrm = nullptr;     // the company's payroll parameters
    TDataSet* Glob = nullptr;       // the legal parameters of the month
    TDataSet* Gelir = nullptr;      // income-tax brackets of the year
    TDataSet* Ozgelir = nullptr;    // special income-tax table
    TDataSet* Vergiiade = nullptr;  // refund table
    TDataSet* Ayortasi = nullptr;   // for a premium ceiling that changes within the month
};

inline double Amount(const TDataSet& row, QStringView column) { return row.FieldByName(column)->AsFloat(); }
inline int Count(const TDataSet& row, QStringView column) { return int(row.FieldByName(column)->AsInteger()); }
inline QString Text(const TDataSet& row, QStringView column) { return row.FieldByName(column)->AsString(); }

// The first character of a column, or `empty` when the column is empty.
inline char Letter(const TDataSet& row, QStringView column, char empty = 'H') {
    const QString text = Text(row, column);
    return text.isEmpty() ? empty : text.front().toLatin1();
}
inline bool IsYes(const TDataSet& row, QStringView column) { return Letter(row, column) == 'E'; }

inline QString NameOf(const TDataSet& employee) { return Text(employee, u"ADI") + u' ' + Text(employee, u"SOYADI"); }
