#pragma once

#include "module/common/months.h"

class BatchRun;

// Wage codes: each is the template of payroll items for the employees that have it, and is defined for each month anew.

// The company's current month, for which its wage codes are defined. `Sirket` is the company's row.
struct WageCodeMonth : CompanyMonth {
    explicit WageCodeMonth(const TDataSet& Sirket) : CompanyMonth(Current(Sirket)) {}

    QString Filter() const {
        return Sql(u"(ISYERI = %1) and yil = %2 and ay = %3 and ayici = 0", company, year, month);
    }
    QString FilterOf(const QString& code) const;  // the rows of one code
};

// Returns the INSERT that copies rows of the table under another wage code, with every column that the table has in
// this database.
QString CopyUnderCodeSql(const QString& code, const QString& table, const QString& condition);

// Copies the leave table of one wage code to another, unless that has its own already.
void CopyLeaveTable(const QString& fromCompany, const QString& fromCode, const QString& company, const QString& code);
// Copies the leave and severance rules of one wage code to another, unless that has its own already.
void CopyLeaveAndSeverance(const QString& fromCompany, const QString& fromCode, const QString& company,
                           const QString& code);

// Renames a wage code of the current month, with everything that refers to it. After a failure nothing has changed.
void RenameWageCode(BatchRun& run, const TDataSet& Sirket, const QString& OldCode, const QString& NewCode);
