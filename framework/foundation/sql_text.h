#pragma once

#include <QStringList>
#include <concepts>
#include <span>

#include "platform/runtime/date_time.h"

// SQL that is ready: a name, a condition, a whole select. Never what somebody typed.
struct Raw {
    QString text;
};

// Dates are numbers to the compiler, so they must be marked. One that isn't set is written as ''.
struct SqlDate {
    TDateTime date;
    bool withTime = false;
};

// A value as it stands in a statement.
class SqlValue {
public:
    SqlValue(Raw sql) : text_(std::move(sql.text)) {}
    SqlValue(QStringView text);
    SqlValue(const QString& text) : SqlValue(QStringView(text)) {}
    SqlValue(const char16_t* text) : SqlValue(QStringView(text)) {}
    SqlValue(QChar letter) : SqlValue(QStringView(&letter, 1)) {}
    SqlValue(char letter) : SqlValue(QChar::fromLatin1(letter)) {}
    SqlValue(const QStringList& texts);  // for IN (…); an empty list finds nothing
    template <std::integral Number>
    SqlValue(Number number) : text_(QString::number(number)) {}
    SqlValue(double number);  // raises EConvertError for what is no number
    SqlValue(SqlDate date);
    SqlValue(bool) = delete;  // columns differ: 'E' and 'H', 1 and 0

    const QString& Text() const { return text_; }

private:
    QString text_;
};

QString FillSql(QStringView pattern, std::span<const SqlValue> values);

// The one way for values into a statement: %1 to %99 are replaced in a single pass, so that nothing in a value is
// read again. "%%" is a per cent sign, and so is a "%" before anything but a digit.
//
//     Sql(u"UPDATE %1 SET UCRETI = %2 WHERE SICILNO = %3 AND GIRISTAR < %4", Raw(table), 26005.5, number, SqlDate(day))
template <class... Values>
QString Sql(QStringView pattern, const Values&... values) {
    const SqlValue written[] = {SqlValue(values)...};
    return FillSql(pattern, written);
}
