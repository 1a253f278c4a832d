#pragma once

#include <functional>

#include "module/common/months.h"

// Wage codes: each is the template of payroll items for the employees that have it, and is defined for each month anew.

// The company's current month, in which its codes are kept. Sirket is its row.
struct WageCodeMonth : CompanyMonth {
    explicit WageCodeMonth(const TDataSet& Sirket) : CompanyMonth(Current(Sirket)) {}

    QString Filter() const {
        return Sql(u"(ISYERI = %1) and yil = %2 and ay = %3 and ayici = 0", company, year, month);
    }
    QString FilterOf(const QString& code) const;  // the rows of one code
};

// Lets the user pick one of the month's codes; empty when he picks none.
QString PickWageCode(const WageCodeMonth& Month);

// Gives a code of the month a new name, with all that hangs on it. All or nothing. Progress is told before each step.
void RenameWageCode(const TDataSet& Sirket, const QString& OldCode, const QString& NewCode,
                    const std::function<void(const QString&)>& Progress);
