#pragma once

#include <QStringList>
#include <concepts>
#include <span>

#include "platform/runtime/date_time.h"

// Finished SQL: a name, a condition or a whole SELECT. Never use it for a text that somebody has typed.
struct Raw {
    QString text;
};

// Marks a number as a date, because dates have the type of numbers. A date that isn't set is written as ''.
struct SqlDate {
    TDateTime date;
    bool withTime = false;
};

// A value as it is written into a statement.
class SqlValue {
public:
    SqlValue(Raw sql) : text_(std::move(sql.text)) {}
    SqlValue(QStringView text);
    SqlValue(const QString& text) : SqlValue(QStringView(text)) {}
    SqlValue(const char16_t* text) : SqlValue(QStringView(text)) {}
    SqlValue(QChar letter) : SqlValue(QStringView(&letter, 1)) {}
    SqlValue(char letter) : SqlValue(QChar::fromLatin1(letter)) {}
    SqlValue(const QStringList& texts);  // for IN (…); an empty list matches no row
    template <std::integral Number>
    SqlValue(Number number) : text_(QString::number(number)) {}
    SqlValue(double number);  // raises EConvertError for infinity and NaN
    SqlValue(SqlDate date);
    SqlValue(bool) = delete;  // write 'E' and 'H', or 1 and 0, as the column has it

    const QString& Text() const { return text_; }

private:
    QString text_;
};

QString FillSql(QStringView pattern, std::span<const SqlValue> values);

// Writes values into a statement. Always use this function for that. It replaces %1 to %99 in a single pass, so a "%1"
// inside a value stays as it is. "%%" is a per cent sign, and so is a "%" before anything but a digit.
//     Sql(u"UPDATE %1 SET UCRETI = %2 WHERE SICILNO = %3 AND GIRISTAR < %4", Raw(table), 26005.5, number, SqlDate(day))
template <class... Values>
QString Sql(QStringView pattern, const Values&... values) {
    const SqlValue written[] = {SqlValue(values)...};
    return FillSql(pattern, written);
}
