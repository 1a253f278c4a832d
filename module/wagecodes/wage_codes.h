#pragma once

#include "module/common/months.h"

class BatchRun;

// Wage codes: each is the template of payroll items for the employees that have it, and is defined for each month anew.

// The company's current month, in which its codes are kept. Sirket is its row.
struct WageCodeMonth : CompanyMonth {
    explicit WageCodeMonth(const TDataSet& Sirket) : CompanyMonth(Current(Sirket)) {}

    QString Filter() const {
        return Sql(u"(ISYERI = %1) and yil = %2 and ay = %3 and ayici = 0", company, year, month);
    }
    QString FilterOf(const QString& code) const;  // the rows of one code
};

// The statement that copies rows of the table under another code, with every column that this database has.
QString CopyUnderCodeSql(const QString& code, const QString& table, const QString& condition);

// A code gives as much leave as the other, unless it has a table of its own already.
void CopyLeaveTable(const QString& fromCompany, const QString& fromCode, const QString& company, const QString& code);
// A code that is made from another gives as much leave and severance, unless it has rules of its own already.
void CopyLeaveAndSeverance(const QString& fromCompany, const QString& fromCode, const QString& company,
                           const QString& code);

// Gives a code of the month a new name, with all that hangs on it. All or nothing.
void RenameWageCode(BatchRun& run, const TDataSet& Sirket, const QString& OldCode, const QString& NewCode);
