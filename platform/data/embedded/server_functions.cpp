/*
 * Gives SQLite the functions, the LIKE and the collation that statements written for SQL Server
 * expect. RegisterServerFunctions enters the table of callbacks in a connection; when a statement
 * calls one, CallBack wraps SQLite's raw values in Arguments, runs the function and hands the
 * returned variant to SetResult. An exception is stored in the engine and the call is reported as
 * failed, so that it can be raised again outside SQLite. The aggregate srv_single has its own pair
 * of callbacks, which share a small state in SQLite's memory.
 */
#include "platform/data/embedded/server_functions.h"

#include <sqlite3.h>

#include <cmath>
#include <cstring>

#include "platform/data/dialect/sql_errors.h"
#include "platform/data/dialect/sql_like.h"
#include "platform/data/embedded/engine.h"
#include "platform/data/embedded/engine_values.h"
#include "platform/runtime/clock.h"
#include "platform/runtime/rounding.h"

namespace {

// The arguments of a function call.
class Arguments {
public:
    // Holds only pointers to SQLite's values, which are valid during the call, so an object of
    // this class must not be kept after it.
    Arguments(Engine& engine, int count, sqlite3_value** values) : engine_(engine), count_(count), values_(values) {}

    Engine& Connection() const { return engine_; }
    int Count() const { return count_; }
    sqlite3_value* operator[](int i) const { return values_[i]; }
    bool IsNull(int i) const { return sqlite3_value_type(values_[i]) == SQLITE_NULL; }
    // sqlite3_value_numeric_type first tries to read a text as a number, so '12' counts as one and
    // 'abc' doesn't.
    bool IsNumber(int i) const { return sqlite3_value_numeric_type(values_[i]) != SQLITE_TEXT && !IsNull(i); }
    QString Text(int i) const {
        const auto* text = reinterpret_cast<const char*>(sqlite3_value_text(values_[i]));
        return QString::fromUtf8(text, sqlite3_value_bytes(values_[i]));
    }
    double Number(int i) const { return sqlite3_value_double(values_[i]); }
    // Clamping keeps a large number large: 3000000000 becomes 2147483647, where a plain cast would
    // make it negative.
    int WholeNumber(int i) const { return int(std::clamp<qint64>(sqlite3_value_int64(values_[i]), INT_MIN, INT_MAX)); }

    // Reads a date from a text in any known format, or from a number of days since 1900. Returns nothing for an empty
    // text and for a text that is no date.
    std::optional<TDateTime> Date(int i) const {
        const int type = sqlite3_value_type(values_[i]);
        // TDateTime counts its days from 30 December 1899, two days before 1 January 1900. So the
        // number 0 becomes 2, which is 1 January 1900.
        if (type == SQLITE_INTEGER || type == SQLITE_FLOAT) return Number(i) + 2;
        if (type != SQLITE_TEXT) return std::nullopt;
        return ReadSqlDate(Text(i), engine_.dateOrder);
    }

private:
    Engine& engine_;
    int count_;
    sqlite3_value** values_;
};

using Function = Variant (*)(const Arguments&);

// One row of the table below. An argumentCount of -1 accepts any number of arguments. For a
// deterministic function SQLite may calculate a call with constant arguments once and use the
// result for all rows of the statement.
struct ServerCallback {
    const char* name;
    int argumentCount;
    Function function;
    bool isDeterministic = true;
};

[[noreturn]] void RaiseInvalidDate(const QString& text) {
    RaiseSqlError(SqlBadDate, u"'%1' tarihe çevrilemiyor."_s.arg(text.left(40)));
}

// Numbers, and texts that SQLite can read as numbers, are taken directly; other texts are trimmed
// and parsed here. An empty text counts as 0, and one like 'abc' raises an error. Null would also
// come out as 0, so callers must test for it first.
double ReadNumber(const Arguments& a, int i) {
    if (a.IsNumber(i)) return RequireFiniteNumber(a.Number(i));
    const QString text = a.Text(i).trimmed();
    if (text.isEmpty()) return 0;
    bool isNumber = false;
    const double number = text.toDouble(&isNumber);
    if (!isNumber || !std::isfinite(number))
        RaiseSqlError(SqlBadNumber, u"'%1' sayıya çevrilemiyor."_s.arg(text.left(40)));
    return number;
}

// ---- Dates. One that cannot be used gives null.

Variant DateAdd(const Arguments& a) {
    // Arguments: (part, number, date).
    const auto date = a.Date(2);
    if (!date || a.IsNull(1)) return Variant::Null();
    return Variant::Date(AddToSqlDate(a.Text(0), a.Number(1), *date));
}

// Arguments: (date, days). Unlike DATEADD, adding a fraction of a day also changes the time.
Variant AddDays(const Arguments& a) {
    const auto date = a.Date(0);
    if (!date || a.IsNull(1)) return Variant::Null();
    // Rounds to whole seconds, of which a day has 86400, because the sum of two fractions seldom
    // hits a second exactly. Adding 0.5 moves the time by twelve hours.
    return Variant::Date(std::round((*date + a.Number(1)) * 86400) / 86400);
}

// Arguments: (part, from, to). One unusable date is enough to give null.
Variant DateDiff(const Arguments& a) {
    const auto from = a.Date(1);
    const auto to = a.Date(2);
    return from && to ? Variant(SqlDateDifference(a.Text(0), *from, *to)) : Variant::Null();
}

Variant DatePartOrNull(QStringView part, std::optional<TDateTime> date) {
    return date ? Variant(PartOfSqlDate(part, *date)) : Variant::Null();
}

// Converts a text that is compared with a date. A text that is no date raises an error, but an empty text stays empty.
Variant ToComparableDate(const Arguments& a) {
    if (a.IsNull(0)) return Variant::Null();
    const auto date = a.Date(0);
    if (date) return Variant::Date(*date);
    // Spaces alone count as empty too. The empty text is returned as a text and not as null, and
    // ToStoredDate recognizes it by that.
    if (const QString text = a.Text(0); !text.trimmed().isEmpty()) RaiseInvalidDate(text);
    return Variant(QString());
}

// Converts a value for a date column, where an empty text becomes null.
Variant ToStoredDate(const Arguments& a) {
    const Variant date = ToComparableDate(a);
    return date.IsText() ? Variant::Null() : date;
}

Variant ToStoredDateWithoutTime(const Arguments& a) {
    const Variant date = ToStoredDate(a);
    // The whole part of a date is its day and the fraction its time, so 45000.75 is stored as
    // 45000.
    return date.IsNull() ? date : Variant::Date(std::trunc(date.ToDate()));
}

// Arguments: (value, size, column).
Variant ToStoredText(const Arguments& a) {
    if (a.IsNull(0)) return Variant::Null();
    return Variant(FitToColumnSize(a.Text(0), a.WholeNumber(1), a.Text(2)).toString());
}

// ---- CAST and CONVERT

// Arguments: (value [, style]).
Variant CastToDate(const Arguments& a) {
    if (a.IsNull(0)) return Variant::Null();
    if (sqlite3_value_type(a[0]) != SQLITE_TEXT) return Variant::Date(*a.Date(0));
    const SqlDateOrder usual = a.Connection().dateOrder;
    const QString text = a.Text(0);
    // A style, if given, is turned into an order of day, month and year; without one, the
    // connection's own order applies.
    const auto date = ReadSqlDate(text, a.Count() > 1 ? OrderOfSqlStyle(a.WholeNumber(1), usual) : usual);
    if (!date && !text.trimmed().isEmpty()) RaiseInvalidDate(text);
    // An empty text gives 1 January 1900 here, while the functions for date columns make null of
    // it.
    return Variant::Date(date ? *date : EncodeDate(1900, 1, 1));
}

// Arguments: (kind, size, value [, style]). The kind "D" means that the value is a date.
Variant CastToText(const Arguments& a) {
    if (a.IsNull(2)) return Variant::Null();
    QString text;
    // A value of kind "D" that can't be read as a date isn't an error: it is written as a number
    // or text like any other.
    const auto date = a.Text(0) == u"D" ? a.Date(2) : std::nullopt;
    if (date) {
        // Without a fourth argument the date is written in style 0. A style that WriteSqlDate
        // doesn't know raises error 281.
        const int style = a.Count() > 3 ? a.WholeNumber(3) : 0;
        const auto written = WriteSqlDate(*date, style);
        if (!written) RaiseSqlError(281, u"%1 geçerli bir tarih biçimi değil."_s.arg(style));
        text = *written;
    } else if (sqlite3_value_type(a[2]) == SQLITE_FLOAT) {
        text = FloatToText(a.Number(2), FormatSettings::Invariant());
    } else {
        text = a.Text(2);
    }
    const int size = a.WholeNumber(1);
    // A size of 0 or less means no limit. With size 3, 'Ankara' becomes 'Ank'.
    return Variant(size > 0 ? text.left(size) : text);
}

// The test for null must come first, because ReadNumber would return 0.
Variant CastToWhole(const Arguments& a) { return a.IsNull(0) ? Variant::Null() : Variant(Truncate(ReadNumber(a, 0))); }

// Arguments: (decimals, value). Without decimals, the value isn't rounded.
Variant CastToNumber(const Arguments& a) {
    if (a.IsNull(1)) return Variant::Null();
    const double number = ReadNumber(a, 1);
    const QString decimals = a.Text(0);
    // The decimals are read as text because an empty one has a meaning of its own. Read as a
    // number it would be 0, which asks for rounding to a whole number.
    return Variant(decimals.isEmpty() ? number : RoundHalfAway(number, decimals.toInt()));
}

// ---- Numbers

Variant Round(const Arguments& a) {
    if (a.IsNull(0) || a.IsNull(1)) return Variant::Null();
    return Variant(RoundHalfAway(a.Number(0), a.WholeNumber(1)));
}

// Wrapped around a divisor, as SQLite itself gives null for a division by zero and raises no
// error. Any other value, null included, is returned in its own type, so that a division of two
// integers remains one.
Variant CheckDivisor(const Arguments& a) {
    if (!a.IsNull(0) && a.Number(0) == 0) RaiseSqlError(SqlDivisionByZero, u"Sıfıra bölme hatası."_s);
    return ArgumentValue(a[0]);
}

// ---- Texts

Variant Substring(const Arguments& a) {
    if (a.IsNull(0) || a.IsNull(1) || a.IsNull(2)) return Variant::Null();
    const int from = a.WholeNumber(1) - 1;
    // Positions start at 1, and a start before the text uses up part of the length. For ('ABCDE',
    // 0, 3), from is -1 and length 2, which gives 'AB'. If the length runs out before the text
    // begins, the result is empty.
    const int length = std::max(0, a.WholeNumber(2) + std::min(0, from));
    return Variant(a.Text(0).mid(std::max(0, from), length));
}

// Finds a part of a text by the database's rules for equal letters. Returns -1 when there is none.
qsizetype Find(const QString& text, const QString& part, qsizetype from) {
    // The bar stands behind the last character while the key is made, and is then cut off. Callers
    // use a position in the key as a position in the text, so this relies on a key having one
    // character for each character of the text.
    const auto keyOf = [](const QString& of) { return DatabaseKey(of + u'|').chopped(1); };
    return keyOf(text).indexOf(keyOf(part), from);
}

Variant Replace(const Arguments& a) {
    if (a.IsNull(0) || a.IsNull(1) || a.IsNull(2)) return Variant::Null();
    QString text = a.Text(0);
    const QString before = a.Text(1);
    const QString after = a.Text(2);
    // An empty part would be found at every position, and the loop below would never end.
    if (before.isEmpty()) return Variant(text);
    // The search goes on behind the inserted text, as it would otherwise find its own replacement.
    // With 'a' replaced by 'aa', 'aba' becomes 'aaba', the search continues at 2, and the result
    // is 'aabaa'.
    for (qsizetype at = Find(text, before, 0); at >= 0; at = Find(text, before, at + after.size()))
        text.replace(at, before.size(), after);
    return Variant(text);
}

// Arguments: (pattern, text [, escape]). SQLite passes the pattern first, although it stands on
// the right of LIKE.
Variant Like(const Arguments& a) {
    if (a.IsNull(0) || a.IsNull(1)) return Variant::Null();
    // The last pattern is kept, because a statement usually compares all rows with the same one.
    static thread_local QString lastText;
    // Each thread has its own pattern, so connections that run in different threads don't disturb
    // each other.
    static thread_local SqlPattern lastPattern{u""};
    const QString escape = a.Count() > 2 ? a.Text(2) : QString();
    // The escape belongs to the key, since the same pattern means something else with another one.
    // The line break makes the key differ from the empty lastText of a new thread, so the first
    // call always builds its pattern.
    const QString text = a.Text(0) + u'\n' + escape;
    if (text != lastText) {
        // The pattern is replaced before its key. If building it throws, the old pair still
        // belongs together.
        lastPattern = SqlPattern(a.Text(0), escape.isEmpty() ? QChar() : escape[0]);
        lastText = text;
    }
    return Variant(int(lastPattern.Matches(a.Text(1))));
}

// ---- About the server

Variant ObjectId(const Arguments& a) {
    // Only the last part of the name counts, without brackets: 'dbo.[CAR]' becomes 'CAR'.
    const QString name = a.Text(0).section(u'.', -1).remove(u'[').remove(u']');
    sqlite3_stmt* statement = nullptr;
    sqlite3_prepare_v2(a.Connection().Handle(),
                       "SELECT rowid FROM sqlite_master WHERE name=? COLLATE NOCASE AND type IN ('table','view')", -1,
                       &statement, nullptr);
    BindText(statement, 1, name);
    // The id is the table's rowid in sqlite_master, and null when there is no such table or view.
    // It must be read before sqlite3_finalize, which frees the row.
    const Variant id = sqlite3_step(statement) == SQLITE_ROW ? ColumnValue(statement, 0) : Variant::Null();
    sqlite3_finalize(statement);
    return id;
}

// The names under which statements find the functions. srv_now cuts off the fraction of a second,
// but first adds a millionth, so that 41.9999995 seconds become 42 and not 41. Registering "like"
// with two and three arguments replaces SQLite's own operator, without and with ESCAPE.
// srv_object_id isn't deterministic because its answer depends on the tables as well as on the
// name.
constexpr ServerCallback Callbacks[] = {
    {"srv_now", 0, [](const Arguments&) { return Variant::Date(std::trunc(Now() * 86400 + 1e-6) / 86400); }},
    {"srv_dateadd", 3, DateAdd},
    {"srv_add_days", 2, AddDays},
    {"srv_datediff", 3, DateDiff},
    {"srv_datepart", 2, [](const Arguments& a) { return DatePartOrNull(a.Text(0), a.Date(1)); }},
    {"srv_year", 1, [](const Arguments& a) { return DatePartOrNull(u"YEAR", a.Date(0)); }},
    {"srv_month", 1, [](const Arguments& a) { return DatePartOrNull(u"MONTH", a.Date(0)); }},
    {"srv_day", 1, [](const Arguments& a) { return DatePartOrNull(u"DAY", a.Date(0)); }},
    {"srv_date", 1, ToComparableDate},
    {"srv_store_date", 1, ToStoredDateWithoutTime},
    {"srv_store_datetime", 1, ToStoredDate},

    {"srv_store_text", 3, ToStoredText},
    {"srv_number", 1, [](const Arguments& a) { return a.IsNull(0) ? Variant::Null() : Variant(ReadNumber(a, 0)); }},

    {"srv_to_date", -1, CastToDate},
    {"srv_to_text", -1, CastToText},
    {"srv_to_whole", -1, CastToWhole},
    {"srv_to_number", -1, CastToNumber},

    {"srv_round", 2, Round},
    {"srv_floor", 1,
     [](const Arguments& a) { return a.IsNull(0) ? Variant::Null() : Variant(std::floor(a.Number(0))); }},
    {"srv_ceiling", 1,
     [](const Arguments& a) { return a.IsNull(0) ? Variant::Null() : Variant(std::ceil(a.Number(0))); }},
    {"srv_divisor", 1, CheckDivisor},

    {"srv_len", 1,
     [](const Arguments& a) {
         // Spaces at the end don't count: 'AB  ' has length 2, and a text of spaces has length 0.
         // Null is read as an empty text here, which the loop leaves alone.
         QString text = a.Text(0);
         while (text.endsWith(u' ')) text.chop(1);
         return a.IsNull(0) ? Variant::Null() : Variant(int(text.size()));
     }},
    {"srv_substring", 3, Substring},
    {"srv_left", 2,
     [](const Arguments& a) {
         // A negative count has to become 0, because QString::left returns the whole text for it.
         return a.IsNull(0) ? Variant::Null() : Variant(a.Text(0).left(std::max(0, a.WholeNumber(1))));
     }},
    {"srv_right", 2,
     [](const Arguments& a) {
         return a.IsNull(0) ? Variant::Null() : Variant(a.Text(0).right(std::max(0, a.WholeNumber(1))));
     }},
    {"srv_upper", 1,
     [](const Arguments& a) { return a.IsNull(0) ? Variant::Null() : Variant(UpperTurkish(a.Text(0))); }},
    {"srv_lower", 1,
     [](const Arguments& a) { return a.IsNull(0) ? Variant::Null() : Variant(LowerTurkish(a.Text(0))); }},
    {"srv_replace", 3, Replace},
    {"srv_charindex", 2,
     [](const Arguments& a) {
         // Arguments: (part, text). Find counts from 0 and returns -1 for nothing, so adding 1
         // gives SQL's position: 'B' in 'ABC' is at 2, and a missing part gives 0.
         return a.IsNull(0) || a.IsNull(1) ? Variant::Null() : Variant(int(Find(a.Text(1), a.Text(0), 0)) + 1);
     }},
    {"like", 2, Like},
    {"like", 3, Like},

    {"srv_serverproperty", 1, [](const Arguments&) { return Variant(u"15.0.2000.5"_s); }},
    {"srv_object_id", 1, ObjectId, false},
};

// What SQLite passes back with each call. There is one object for each registered function, and
// SQLite owns it.
struct BoundCallback {
    Engine& engine;
    Function function;
};

// Exceptions must not pass through SQLite's code. So they are kept in the connection and raised again after the
// statement.
template <class Body>
void KeepExceptions(Engine& engine, sqlite3_context* context, const Body& body) {
    try {
        body();
    } catch (...) {
        // Reporting an error to SQLite ends the statement, and control returns to the caller,
        // where the stored exception can be raised.
        engine.callbackError = std::current_exception();
        sqlite3_result_error(context, "", 0);
    }
}

// The common entry for all rows of Callbacks; the user data says which function is meant.
// SetResult runs within KeepExceptions too, because converting the result can also throw.
void CallBack(sqlite3_context* context, int count, sqlite3_value** values) {
    const auto& bound = *static_cast<BoundCallback*>(sqlite3_user_data(context));
    KeepExceptions(bound.engine, context,
                   [&] { SetResult(context, bound.function(Arguments(bound.engine, count, values))); });
}

// ---- The only value of a subselect

struct SingleValue {
    // A copy that belongs to this state and must be freed. SQLite fills the memory with zeros at
    // the first row, so the state starts without a value.
    sqlite3_value* value;
    bool hasValue;
};

void AddSingleValue(sqlite3_context* context, int, sqlite3_value** values) {
    auto& single = *static_cast<SingleValue*>(sqlite3_aggregate_context(context, sizeof(SingleValue)));
    KeepExceptions(*static_cast<Engine*>(sqlite3_user_data(context)), context, [&] {
        // Counts rows, not different values: two rows that both contain 5 are an error as well.
        if (single.hasValue)
            RaiseSqlError(SqlManyRowsInSubselect, u"Değer olarak kullanılan sorgu birden fazla satır döndürdü."_s);
        single.hasValue = true;
        // SQLite's own value is gone after this call, so a copy is needed until the end of the
        // group.
        single.value = sqlite3_value_dup(values[0]);
    });
}

void ReturnSingleValue(sqlite3_context* context) {
    // With size 0 SQLite allocates nothing and returns null when there was no row. A subselect
    // without rows thus gives null.
    auto* single = static_cast<SingleValue*>(sqlite3_aggregate_context(context, 0));
    if (!single || !single->value) return sqlite3_result_null(context);
    sqlite3_result_value(context, single->value);
    // sqlite3_result_value has made its own copy. SQLite calls this function also after a failed
    // row, so the value is freed then too.
    sqlite3_value_free(single->value);
}

// The sizes are in bytes, and the texts needn't end with a zero. Texts with different bytes can
// still be equal by the database's rules, so the shortcut only decides equality. Indexes are
// sorted in this order; if it changes, existing ones must be built again.
int CompareTexts(void*, int sizeA, const void* a, int sizeB, const void* b) {
    // A shortcut: most comparisons within an index are of equal texts, such as the company with itself.
    if (sizeA == sizeB && (sizeA == 0 || std::memcmp(a, b, size_t(sizeA)) == 0)) return 0;
    return CompareAsDatabase(QUtf8StringView(static_cast<const char*>(a), sizeA),
                             QUtf8StringView(static_cast<const char*>(b), sizeB));
}

}  // namespace

// Must run before statements that use these names are prepared on the connection.
void RegisterServerFunctions(Engine& engine) {
    sqlite3* handle = engine.Handle();
    sqlite3_create_collation_v2(handle, "TRSQL", SQLITE_UTF8, nullptr, CompareTexts, nullptr);
    for (const ServerCallback& each : Callbacks) {
        const int flags = SQLITE_UTF8 | (each.isDeterministic ? SQLITE_DETERMINISTIC : 0);
        // SQLite deletes the bound object through the last argument, when the function is replaced
        // or the connection closes.
        sqlite3_create_function_v2(handle, each.name, each.argumentCount, flags,
                                   new BoundCallback{engine, each.function}, CallBack, nullptr, nullptr,
                                   [](void* bound) { delete static_cast<BoundCallback*>(bound); });
    }
    // Here the user data is the engine itself, which SQLite doesn't own, so there is no function
    // to delete it.
    sqlite3_create_function_v2(handle, "srv_single", 1, SQLITE_UTF8, &engine, nullptr, AddSingleValue,
                               ReturnSingleValue, nullptr);
}
