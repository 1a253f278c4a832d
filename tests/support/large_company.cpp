#include "tests/support/large_company.h"

#include "module/common/months.h"
#include "platform/data/driver.h"
#include "tests/support/payroll_month.h"

namespace {

const QString OfModel = u"ISYERI = '01' AND SICILNO = '1001'"_s;

bool Has(SqlDriver& driver, const QString& table, const QString& where) {
    return driver.Execute(Sql(u"SELECT 1 FROM %1 WHERE %2", Raw(table), Raw(where)))->Next();
}

YearMonth CurrentMonth(SqlDriver& driver) {
    const auto company = driver.Execute(u"SELECT SIMDIKIYIL, SIMDIKIAY FROM TBLSIRKET WHERE ISYERI = '01'"_s);
    company->Next();
    return {int(company->Value(0).ToInt()), int(company->Value(1).ToInt())};
}

}  // namespace

void CopyRows(SqlDriver& driver, const QString& table, const QString& replaced, const QString& values,
              const QString& where) {
    QStringList columns;
    {
        const auto rows = driver.Execute(Sql(u"SELECT * FROM %1 WHERE 1 = 2", Raw(table)));
        for (const SqlColumn& column : rows->Columns())
            if (!column.autoIncrement && !replaced.split(u',').contains(column.name)) columns.append(column.name);
    }
    driver.Execute(Sql(u"INSERT INTO %1 (%2, %3) SELECT %4, %3 FROM %1 WHERE %5", Raw(table), Raw(replaced),
                       Raw(columns.join(u',')), Raw(values), Raw(where)));
}

void AddHistory(SqlDriver& driver, int months, const puantaj_record* totals) {
    const YearMonth now = CurrentMonth(driver);
    const auto ofYear = [](YearMonth month) { return Sql(u"ISYERI = '01' AND YIL = %1", month.year); };
    const auto ofMonth = [&](YearMonth month) { return ofYear(month) + Sql(u" AND AY = %1", month.month); };
    driver.Begin();
    for (int back = 1; back <= months; ++back) {
        const YearMonth then = now.Shifted(-back);
        const QString values = Sql(u"%1, %2", then.year, then.month);
        for (const QString& table : {u"TBLGELIR"_s, u"TBLOZGELIR"_s, u"TBLVERGIIADE"_s})
            if (!Has(driver, table, ofYear(then)))
                CopyRows(driver, table, u"YIL"_s, QString::number(then.year), ofYear(now));
        for (const QString& table : {u"TBLGLOB"_s, u"TBLSIRKETAY"_s, u"TBLHESAP"_s, u"TBLHESAPDET"_s})
            if (!Has(driver, table, ofMonth(then))) CopyRows(driver, table, u"YIL,AY"_s, values, ofMonth(now));
        for (const QString& table : {u"TBLSICILAY"_s, u"TBLPUANTAJ"_s})
            CopyRows(driver, table, u"YIL,AY"_s, values, ofMonth(now));
        if (totals) StoreTotals(driver, u"1001"_s, then.year, then.month, *totals);
    }
    driver.Commit();
}

// Each copying statement doubles the number of employees.
void AddEmployees(SqlDriver& driver, int copies) {
    if (copies < 1) return;
    const auto number = [](int copy) { return QString::number(FirstCopy + copy); };
    driver.Begin();
    for (const QString& table : {u"TBLSICIL"_s, u"TBLSICILEK"_s, u"TBLGIRCIK"_s, u"TBLSICILAY"_s, u"TBLPUANTAJ"_s,
                                 u"TBLPUAN"_s, u"TBLKIDEMPUA"_s}) {
        // Programs recognize an employee after a transfer by his first number, so each copy needs one of its own.
        bool hasFirstNumber = false;
        for (const auto rows = driver.Execute(Sql(u"SELECT * FROM %1 WHERE 1 = 2", Raw(table)));
             const SqlColumn& column : rows->Columns())
            hasFirstNumber |= column.name == u"ILKSICILNO";
        const auto copy = [&](const QString& as, const QString& where) {
            CopyRows(driver, table, hasFirstNumber ? u"SICILNO,ILKSICILNO"_s : u"SICILNO"_s,
                     hasFirstNumber ? as + u',' + as : as, where);
        };
        copy(Sql(u"%1", number(0)), OfModel);
        for (int have = 1; have < copies; have *= 2)
            copy(Sql(u"CAST(CAST(SICILNO AS INT) + %1 AS VARCHAR(15))", have),
                 Sql(u"ISYERI = '01' AND SICILNO >= %1 AND SICILNO < %2 AND LEN(SICILNO) = 6", number(0),
                     number(std::min(have, copies - have))));
    }
    driver.Commit();
}

void ReadBareMonth(SqlDriver& driver, const QString& employee) {
    const EmployeeMonth month{{{2023, 1}, u"01"_s}, employee};
    for (const QString& table : {u"TBLSICILAY"_s, u"TBLPUANTAJ"_s})
        for (const auto rows = driver.Execute(Sql(u"SELECT * FROM %1 WHERE %2", Raw(table), month.Condition()));
             rows->Next();)
            for (int column = 0; column < int(rows->Columns().size()); ++column)
                if (rows->Value(column).IsNothing()) continue;
}
