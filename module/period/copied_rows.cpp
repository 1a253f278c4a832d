#include "module/period/copied_rows.h"

#include "framework/data/sql.h"
#include "framework/data/xquery.h"

QString CopyRowsSql(const QString& table, const Raw& condition, const OtherValues& others, QStringView omittedColumn) {
    TXQuery empty(nullptr);
    empty.RecSQL(Sql(u"Select * from %1 Where 1=2", Raw(table)));
    QStringList columns, values;
    for (const TField* field : empty.Fields()) {
        const QString column = UpperAscii(field->FieldName);
        if (column == omittedColumn) continue;
        const auto other = others.find(column);
        columns.append(column);
        values.append(other == others.end() ? column : other->second.Text());
    }
    return Sql(u"INSERT INTO %1 (%2) SELECT %3 FROM %1 WHERE %4", Raw(table), Raw(columns.join(u',')),
               Raw(values.join(u',')), condition);
}

void DropEmptyTaxTable(const QString& table, const Raw& ofYear) {
    ExecuteSql(Sql(u"DELETE FROM %1 WHERE %2 AND DEGER1 IS NULL AND ORAN1 IS NULL", Raw(table), ofYear));
}
