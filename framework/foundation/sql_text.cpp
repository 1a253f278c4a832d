/*
 * Turns values into SQL text and puts them into a pattern. Each SqlValue constructor writes its
 * finished text at once, using the session's database for dates, and FillSql then only copies
 * these texts to their places.
 */
#include "framework/foundation/sql_text.h"

#include <cmath>

#include "framework/foundation/amounts.h"
#include "framework/foundation/sql_dialect.h"
#include "platform/runtime/exceptions.h"

SqlValue::SqlValue(QStringView text) : text_(QuotedSQLStr(text)) {}

SqlValue::SqlValue(const QStringList& texts) {
    for (const QString& text : texts) text_ += (text_.isEmpty() ? QString() : u","_s) + QuotedSQLStr(text);
    // "IN ()" is a syntax error, while a comparison with NULL is never true. NOT IN therefore
    // finds no row either.
    if (texts.isEmpty()) text_ = u"NULL"_s;
}

SqlValue::SqlValue(double number) {
    if (!std::isfinite(number)) throw EConvertError(u"Hesaplama sonuç vermedi. Girdiğiniz sayıları kontrol ediniz."_s);
    text_ = FloatToDisplayStr(number);
}

SqlValue::SqlValue(SqlDate date) : text_(DateToSQL(date.withTime, date.date)) {}

QString FillSql(QStringView pattern, std::span<const SqlValue> values) {
    const auto digitAt = [pattern](qsizetype at) {
        return at < pattern.size() && pattern[at] >= u'0' && pattern[at] <= u'9';
    };
    QString text;
    text.reserve(pattern.size() + 16 * qsizetype(values.size()));
    qsizetype from = 0;
    // `from` moves through the pattern only, never through the result, so inserted values aren't
    // searched for signs.
    for (qsizetype sign; (sign = pattern.indexOf(u'%', from)) >= 0;) {
        text += pattern.sliced(from, sign - from);
        from = sign + 1;
        if (!digitAt(from)) {
            text += u'%';
            if (pattern.sliced(from).startsWith(u'%')) ++from;
            continue;
        }
        size_t number = pattern[from++].unicode() - u'0';
        // A second digit always belongs to the number: "%12" is value 12, never value 1 followed
        // by a 2.
        if (digitAt(from)) number = 10 * number + pattern[from++].unicode() - u'0';
        if (number < 1 || number > values.size())
            throw EConvertError(
                u"Program hatası: işlem yapılamadı. Sistem yöneticinize başvurunuz (SQL metnindeki %1. değer yok)."_s
                    .arg(number));
        const QString& value = values[number - 1].Text();
        // Two minus signs would start an SQL comment.
        if (text.endsWith(u'-') && value.startsWith(u'-')) text += u' ';
        text += value;
    }
    return text += pattern.sliced(from);
}
