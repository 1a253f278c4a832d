/*
 * Builds statements for tables whose columns are known only at run time: ColumnsOf reads the names
 * from the database, and CopyRowsSql only returns its text for the caller to run, while
 * DropEmptyTaxTable deletes at once.
 */
#include "module/period/copied_rows.h"

#include "framework/data/sql.h"
#include "framework/data/xquery.h"

QStringList ColumnsOf(const QString& table) {
    TXQuery empty(nullptr);
    // The condition 1=2 matches no row, so only the column descriptions are fetched.
    empty.ColumnSchemaSupport = true;
    empty.RecSQL(Sql(u"Select * from %1 Where 1=2", Raw(table)));
    QStringList columns;
    for (const TField* field : empty.Fields())
        // Automatically numbered columns can't be copied. Some drivers don't report them, so their name is checked.
        if (!empty.IsAutoInc(field) && !SameName(field->FieldName, u"INCKEYNO"))
            columns.append(UpperAscii(field->FieldName));
    return columns;
}

QString CopyRowsSql(const QString& table, const Raw& condition, const OtherValues& others) {
    QStringList columns, values;
    for (const QString& column : ColumnsOf(table)) {
        const auto other = others.find(column);
        columns.append(column);
        // A column without another value selects itself: with YIL set to 2025, ISYERI,YIL is
        // filled from SELECT ISYERI,2025. Keys that name no column are ignored.
        values.append(other == others.end() ? column : other->second.Text());
    }
    return Sql(u"INSERT INTO %1 (%2) SELECT %3 FROM %1 WHERE %4", Raw(table), Raw(columns.join(u',')),
               Raw(values.join(u',')), condition);
}

void DropEmptyTaxTable(const QString& table, const Raw& ofYear) {
    ExecuteSql(Sql(u"DELETE FROM %1 WHERE %2 AND DEGER1 IS NULL AND ORAN1 IS NULL", Raw(table), ofYear));
}
