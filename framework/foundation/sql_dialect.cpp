/*
 * Writes the pieces of SQL whose form depends on the database. Kind() asks the session at each
 * call, so a text is valid only for the database of the session that built it. Dates go from
 * GetDBDateFormat through DateToDBStr to DateToSQL, which adds quotes, and ParseDateByDBFormat
 * goes the other way. Substitutes for NULL come from GetEmptyValueSQL, which IsNullSQL and
 * FieldValueToSQL share. Many functions put spaces around their result, so that it can be joined
 * to other SQL.
 */
#include "framework/foundation/sql_dialect.h"

#include "framework/foundation/amounts.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/session_data.h"
#include "framework/foundation/sql_text.h"
#include "framework/foundation/thread_session.h"
#include "platform/data/dataset.h"
#include "platform/runtime/exceptions.h"

namespace {

TDataBaseType Kind() { return Session().DataBaseType(); }

// Keeps the separators that the database's date format has, whatever the user's own are.
const FormatSettings& PlainSeparators() {
    // Built once and then shared by all threads, which only read it.
    static const FormatSettings settings = [] {
        FormatSettings plain;
        plain.dateSeparator = u'/';
        plain.timeSeparator = u':';
        return plain;
    }();
    return settings;
}

}  // namespace

// The length is computed first and the buffer is not initialised, so the loop must write exactly
// that many characters. O'Neil has 6 characters and 1 quote, which makes 6 + 1 + 2 = 9.
QString QuotedSQLStr(QStringView text) {
    const qsizetype quotes = text.count(u'\'');
    QString quoted(text.size() + quotes + 2, Qt::Uninitialized);
    QChar* out = quoted.data();
    *out++ = u'\'';
    if (quotes == 0) {
        out = std::copy(text.begin(), text.end(), out);
    } else {
        for (const QChar c : text) {
            *out++ = c;
            if (c == u'\'') *out++ = c;
        }
    }
    *out = u'\'';
    return quoted;
}

QString DoubleQuotes(const QString& text) { return QString(text).replace(u'\'', u"''"_s); }

bool IsSqlServer() { return Kind() == dtMsSQL; }

QString GetDBDateFormat() { return Kind() == dtOracle ? u"YYYY-MM-DD"_s : Session().FormatDate(); }

QString DateToDBStr(TDateTime date) {
    return date > 0 ? FormatDateTime(GetDBDateFormat(), date, PlainSeparators()) : QString();
}

// Without a time, or without a date, this is the quoted form of DateToDBStr, so a missing date
// becomes ''. Oracle gets seconds, other databases only hours and minutes.
QString DateToSQL(bool withTime, TDateTime date) {
    if (!withTime || date <= 0) return QuotedSQLStr(DateToDBStr(date));
    if (Kind() == dtOracle)
        return QuotedSQLStr(FormatDateTime(GetDBDateFormat() + u" HH:NN:SS"_s, date, PlainSeparators()));
    QString text = FormatDateTime(GetDBDateFormat() + u" HH:NN"_s, date, PlainSeparators());
    // A format may contain its separator as a plain character, which PlainSeparators doesn't
    // change. If the process separates dates with a dot, "31.12.2024 08:30" becomes "31/12/2024
    // 08:30".
    if (!text.contains(u'/')) text.replace(ProcessFormat().dateSeparator, u'/');
    return QuotedSQLStr(text);
}

QString DBDateStrFromText(const QString& text) { return DateToDBStr(TextToDate(text)); }

QString DBDateStrToDisplay(const QString& text) { return ParseDateByDBFormat(text); }

// Reads the text by position: each character belongs to the part whose letter stands at the same
// place in the format. With YYYY-MM-DD, "2024-03-05 10:00" gives 2024, 03 and 05, and the time is
// ignored because the format ends before it. Parts that are missing or not numeric become 0 before
// the date is checked.
QString ParseDateByDBFormat(const QString& text) {
    const QString format = GetDBDateFormat().toUpper();
    QString year, month, day;
    for (qsizetype i = 0; i < std::min(format.size(), text.size()); ++i) {
        if (format[i] == u'Y') year += text[i];
        if (format[i] == u'M') month += text[i];
        if (format[i] == u'D') day += text[i];
    }
    const int y = year.toInt(), m = month.toInt(), d = day.toInt();
    return IsValidDate(y, m, d) ? DateToText(EncodeDate(y, m, d)) : QString();
}

bool IsNumericFieldType(int fieldType) {
    return fieldType == ftSmallint || fieldType == ftInteger || fieldType == ftFloat;
}

bool IsDateTimeFieldType(int fieldType) {
    return fieldType == ftDate || fieldType == ftTime || fieldType == ftDateTime;
}

// The order of the tests matters. Numbers are the same everywhere, and SQL Server takes '' for
// texts and also for dates, where it means 1 January 1900. Oracle needs that date written out.
QString GetEmptyValueSQL(int fieldType, bool forNullSubstitute) {
    if (IsNumericFieldType(fieldType)) return u" 0 "_s;
    if (Kind() == dtMsSQL) return u" '' "_s;
    if (IsDateTimeFieldType(fieldType)) return u' ' + QuotedSQLStr(DateToDBStr(EncodeDate(1900, 1, 1))) + u' ';
    // Oracle treats '' as NULL, so NVL with '' would return NULL again.
    return forNullSubstitute ? u" CHR(0) "_s : u" '' "_s;
}

QString GetNullSQL() { return u" NULL "_s; }

// For the column X and ftFloat on SQL Server the result is " IsNull(X,  0 ) ".
QString IsNullSQL(const QString& expression, int fieldType) {
    const QString function = Kind() == dtMsSQL ? u" IsNull("_s : u" NVL("_s;
    return function + expression + u", "_s + GetEmptyValueSQL(fieldType, true) + u") "_s;
}

// Returns only the name, without the opening bracket. Unlike IsNullSQL, it returns an empty text
// for a database that is neither SQL Server nor Oracle.
QString GetIsNullFunc() {
    switch (Kind()) {
        case dtMsSQL: return u" IsNull"_s;
        case dtOracle: return u" NVL"_s;
        default: return {};
    }
}

// Floats are read in the user's notation and written anew. A whole number stays as it is, and a
// text that ParseInt can't read is quoted, so it can't act as SQL outside a literal.
QString FieldValueToSQL(const QString& value, int fieldType, bool forNullSubstitute) {
    if (IsNumericFieldType(fieldType)) {
        const QString number = value.trimmed();
        if (number.isEmpty()) return GetEmptyValueSQL(fieldType, forNullSubstitute);
        if (fieldType == ftFloat) return FloatToDisplayStr(TextToFloat(number));
        return ParseInt(number) ? value : QuotedSQLStr(value);
    }
    // Only Oracle needs a substitute here. On SQL Server an empty text or date is simply ''.
    if (value.isEmpty() && Kind() == dtOracle) return GetEmptyValueSQL(fieldType, forNullSubstitute);
    return QuotedSQLStr(value);
}

QString GetConcatOp() { return Kind() == dtMsSQL ? u" + "_s : u" || "_s; }
QString GetDboPrefix() { return Kind() == dtMsSQL ? u"DBO."_s : QString(); }

// In a company for which YTLSirket is set, the shared currency table is replaced by YTLDOVIZ, so
// SQL Server gets "ZELVAR..YTLDOVIZ". The two dots leave out the schema, which SQL Server then
// fills with the default one.
QString GetCrossDBTableName(const QString& database, const QString& table) {
    const bool isCurrencyTable = SameName(database.trimmed(), u"ZELVAR") && SameName(table.trimmed(), u"DOVIZ");
    const QString name = isCurrencyTable && Session().YTLSirket() ? u"YTLDOVIZ"_s : table;
    switch (Kind()) {
        case dtMsSQL: return database + u".."_s + name;
        case dtOracle: return database + u'.' + name;
        default: return {};
    }
}

QString UpperCaseForDB(const QString& text) { return Kind() == dtOracle ? text : UpperTurkish(text); }

int CompareTextDB(const QString& a, const QString& b) {
    return Kind() == dtOracle ? CompareTurkish(a.trimmed(), b.trimmed())
                              : CompareTurkishIgnoringCase(a.trimmed(), b.trimmed());
}

int GetSqlServerMajorVersion() {
    if (Kind() != dtMsSQL) return 0;
    static constexpr QStringView versions[] = {u"8", u"9", u"10.0", u"10.5", u"11", u"12", u"13", u"14", u"15"};
    constexpr int first = 8;
    constexpr int newest = 16;
    QString sql = u"SELECT CASE \r\n"_s;
    int number = first;
    // The numbers follow the order of the list, from 8 for "8" to 16 for "15". Versions 10.0 and
    // 10.5 count separately, so 10.5 is 11. Whoever adds a version must raise `newest` with it if
    // later versions are to share its number.
    for (const QStringView version : versions)
        sql += Sql(u"WHEN  CAST(SERVERPROPERTY('productversion') AS varchar(255)) Like %1 THEN %2\r\n",
                   version.toString() + u'%', number++);
    sql += Sql(u"ELSE %1 END AS MajorVersion ", newest);
    // Shifts 8 to 16 down to 1 to 9. Version 10.5, for example, gives 11 - 8 + 1 = 4.
    return int(SelectRows(sql)->Field(0)->AsInteger()) - first + 1;
}
