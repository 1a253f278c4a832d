/*
 * Finds employees whose wage is missing or below the minimum wage in a payroll month, and words
 * the warning about missing wages. Both searches return trimmed employee numbers in ascending
 * order, and MissingWagesText turns such a list into the message.
 */
#include "module/common/outdated_wages.h"

#include "framework/data/sql.h"
#include "module/common/employee_list.h"
#include "module/common/parameter_row.h"
#include "module/common/wage_conversion.h"

QStringList EmployeesWithoutWage(const CompanyMonth& month) {
    QStringList employees;
    // Lists those with a quantity but no amount in their TIP 1 rows, while both wage columns are
    // empty or 0. Employees without such rows don't appear. Joining by SICILNO is enough, since
    // both conditions fix the same company, month and part.
    for (const TXQuery& row :
         Rows(Sql(u"SELECT M.SICILNO FROM SICILAY M, PUANTAJ P WHERE %1 AND COALESCE(M.UCRETI, 0) = 0 AND "
                  "COALESCE(M.NETI, 0) = 0 AND %2 AND P.SICILNO = M.SICILNO AND P.TIP = "
                  "1 GROUP BY M.SICILNO HAVING SUM(P.DEGER) > 0 AND SUM(P.TUTAR) = 0 ORDER BY M.SICILNO",
                  month.Condition(u"M"), month.Condition(u"P"))))
        employees.append(Text(row, u"SICILNO").trimmed());
    return employees;
}

QString MissingWagesText(const QStringList& employees) {
    return u"Ücreti girilmemiş personele ücret ödenmiyor (sicil no: %1). Ücretini 206 numaralı programda "
           "giriniz; döviz ücretiyse 130 numaralı programda çeviriniz. Sonra ödemeyi yeniden oluşturunuz."_s.arg(
               EmployeeListText(employees));
}

QStringList EmployeesBelowMinimumWage(const CompanyMonth& month, double minimumWage, double companyHours) {
    // The cent is added before the conversion to a month. If a daily wage counts 30 times, 33.33
    // becomes 33.34 * 30 = 1000.20 and passes a minimum of 1000, while 33.32 becomes 999.90 and is
    // listed.
    constexpr double wholeMonth = 30, ofOneUnit = 0.01;
    QStringList numbers;
    // The IS NULL tests are needed because a comparison with NULL is never true in SQL and would
    // drop those employees. Wages of 0 are left out, as are employees with a KISMIGUN from 1 to
    // 29.
    for (const TXQuery& row : Rows(Sql(
             u"SELECT M.SICILNO, M.UCRET_NEVI, M.UCRETI FROM SICILAY M WHERE %1 AND M.UCRETI > 0 AND (M.NETTENGIT IS "
             "NULL OR M.NETTENGIT <> 'E') AND (M.SSK_DURUM IS NULL OR M.SSK_DURUM <> 'C') AND NOT EXISTS (SELECT "
             "E.SICILNO FROM SICILEK E WHERE E.ISYERI = M.ISYERI AND E.SICILNO = M.SICILNO AND E.KISMIGUN BETWEEN 1 "
             "AND 29) ORDER BY M.SICILNO",
             month.Condition(u"M")))) {
        const char kind = Letter(row, u"UCRET_NEVI", 'A');
        // A daily or hourly wage is rounded to cents, so it may be up to a cent too low.
        if (WageToMonthly(kind, Amount(row, u"UCRETI") + ofOneUnit, wholeMonth, companyHours) <= minimumWage)
            numbers.append(Text(row, u"SICILNO").trimmed());
    }
    return numbers;
}
