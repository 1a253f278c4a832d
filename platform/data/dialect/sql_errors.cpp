/*
 * Raises errors in the form that callers know from SQL Server, and holds two checks that use them.
 * FitToColumnSize and RequireFiniteNumber hand back a usable value or end in RaiseSqlError, which
 * adds the state from SqlStateOf. QuoteSqlPlace only builds text for a message.
 */
#include "platform/data/dialect/sql_errors.h"

#include <cmath>

// Numbers without a case of their own, such as SqlSyntax, share the general state 42000.
QString SqlStateOf(int nativeError) {
    switch (nativeError) {
        case SqlUnknownTable: return u"42S02"_s;
        case SqlUnknownColumn: return u"42S22"_s;
        case SqlWrongValueCount: return u"21S01"_s;
        case SqlManyRowsInSubselect: return u"21000"_s;
        case SqlBadDate: return u"22007"_s;
        case SqlBadNumber: return u"22018"_s;
        case SqlTextTooLong: return u"22001"_s;
        case SqlOverflow: return u"22003"_s;
        case SqlDivisionByZero: return u"22012"_s;
        case SqlMissingValue:
        case SqlViolatedReference:
        case SqlDuplicateIndexKey:
        case SqlDuplicateKey: return u"23000"_s;
        default: return u"42000"_s;
    }
}

void RaiseSqlError(int nativeError, const QString& description) {
    throw ESqlError(
        {{u"Microsoft OLE DB Provider for SQL Server"_s, description, SqlStateOf(nativeError), nativeError}});
}

QStringView FitToColumnSize(QStringView text, int size, QStringView column) {
    // Kept for the message, because the loop below shortens the text. Blanks go only until the
    // text fits: "ab   " becomes "ab  " for size 4.
    const qsizetype length = text.size();
    while (text.size() > size && text.endsWith(u' ')) text.chop(1);
    if (text.size() > size)
        RaiseSqlError(SqlTextTooLong, u"'%1…' metni %2 alanına sığmıyor: %3 karakter, en çok %4."_s
                                          .arg(text.first(std::min<qsizetype>(20, text.size())), column)
                                          .arg(length)
                                          .arg(size));
    return text;
}

double RequireFiniteNumber(double number) {
    // Infinity and NaN both count as an overflow.
    if (!std::isfinite(number)) RaiseSqlError(SqlOverflow, u"Aritmetik taşma hatası."_s);
    return number;
}

QString QuoteSqlPlace(QStringView text, qsizetype from, qsizetype length) {
    constexpr qsizetype Around = 30;
    // A place behind the end, as when a statement stops too early, is moved to the end.
    from = std::min(from, text.size());
    const QStringView before = text.first(from);
    const qsizetype line = before.count(u'\n') + 1;
    // On the first line lastIndexOf returns -1, so the column is from + 1.
    const qsizetype column = from - (before.lastIndexOf(u'\n') + 1) + 1;
    const qsizetype start = std::max<qsizetype>(0, from - Around);
    const qsizetype end = std::min(text.size(), from + std::min(length, Around) + Around);
    const QString stretch = text.sliced(start, end - start).toString().simplified();
    // The stretch is filled in last, so a %1 within the statement stays as it is.
    return u"satır %1, sütun %2: %3%4%5"_s.arg(line).arg(column).arg(start > 0 ? u"… "_s : QString(), stretch,
                                                                     end < text.size() ? u" …"_s : QString());
}
