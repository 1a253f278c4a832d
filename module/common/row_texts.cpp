#include "module/common/row_texts.h"

QString JoinedColumns(const TDataSet& row, std::initializer_list<QStringView> columns, QStringView between) {
    QStringList texts;
    for (const QStringView column : columns) texts.append(Text(row, column));
    return texts.join(between);
}

QString IdentityNumberOf(const TDataSet& card) {
    const QString number = Text(card, u"MERNISNO").trimmed();
    return number.isEmpty() ? Text(card, u"YABANCIKIMLIKNO").trimmed() : number;
}

Raw IdentityNumberExpression(const QString& card) {
    return {Sql(u"COALESCE(NULLIF(%1.MERNISNO,''),NULLIF(%1.YABANCIKIMLIKNO,''))", Raw(card))};
}
