#pragma once

#include "platform/data/driver.h"

// Gives everybody in a company of January 2023 the same employee-month and lines in so many months before it.
inline void AddEarlierMonths(SqlDriver& driver, int months) {
    for (const QString& table : {u"TBLHESAP"_s, u"TBLHESAPDET"_s, u"TBLSICILAY"_s, u"TBLPUANTAJ"_s}) {
        QStringList columns;
        const auto rows = driver.Execute(u"SELECT * FROM %1 WHERE 1 = 2"_s.arg(table));
        for (const SqlColumn& column : rows->Columns())
            if (!column.autoIncrement && column.name != u"YIL" && column.name != u"AY") columns.append(column.name);
        const QString insert =
            u"INSERT INTO %1 (YIL, AY, %2) SELECT ?, ?, %2 FROM %1 WHERE ISYERI = '01' AND YIL = 2023 AND AY = 1"_s.arg(
                table, columns.join(u','));
        for (int back = 0; back < months; ++back)
            driver.Execute(insert, std::vector<Variant>{2022 - back / 12, 12 - back % 12});
    }
}
