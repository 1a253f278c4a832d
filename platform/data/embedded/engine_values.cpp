/*
 * Carries values between the program's variants and SQLite, in both directions. Bound parameters
 * and callback results go out through a switch on the variant's type; columns and callback
 * arguments come in by the class in which SQLite holds them. SQLite has no class for dates or
 * booleans, so dates travel as ISO text and booleans as integers, and only a column read with a
 * date field type turns such text back into a date. Texts and blobs go out with SQLITE_TRANSIENT,
 * because SQLite must copy them before the local buffers disappear.
 */
#include "platform/data/embedded/engine_values.h"

#include <sqlite3.h>

#include <QStringConverter>
#include <QVarLengthArray>
#include <cmath>

#include "platform/data/dialect/sql_errors.h"
#include "platform/data/one_letter.h"
#include "platform/runtime/rounding.h"

namespace {

// sqlite3_value_text has to come before sqlite3_value_bytes, because the conversion to UTF-8 can
// change the size. A text of one ASCII byte takes a short path without decoding.
QString TextOf(sqlite3_value* value) {
    const unsigned char* text = sqlite3_value_text(value);
    const int size = sqlite3_value_bytes(value);
    if (size == 1 && *text < 0x80) return OneLetter(*text);
    return QString::fromUtf8(reinterpret_cast<const char*>(text), size);
}

// For a blob of length zero SQLite returns a null pointer, from which QByteArray makes an empty
// array.
QByteArray BytesOf(sqlite3_value* value) {
    const void* bytes = sqlite3_value_blob(value);
    return QByteArray(static_cast<const char*>(bytes), sqlite3_value_bytes(value));
}

// Writes the rows of a table function as JSON, from which the engine's json_each makes rows again.
QString WriteJson(const VariantArray& array) {
    QString json = u"["_s;
    for (const Variant& item : array.items) {
        if (json.size() > 1) json += u',';
        json += u'"';
        for (const QChar c : item.ToText()) {
            if (c == u'"' || c == u'\\') json += u'\\';
            if (c < u' ')
                json += u"\\u%1"_s.arg(c.unicode(), 4, 16, QChar(u'0'));
            else
                json += c;
        }
        json += u'"';
    }
    return json + u']';
}

// An empty text becomes null, and a text that is no ISO date is returned as it is, so that odd
// contents of a date column can still be read.
Variant ParseStoredDate(Variant value) {
    if (!value.IsText()) return value;
    const QString text = value.ToText();
    if (text.isEmpty()) return Variant::Null();
    const auto date = IsoToDate(text);
    return date ? Variant::Date(*date) : value;
}

}  // namespace

void BindText(sqlite3_stmt* statement, int position, QStringView text) {
    QStringEncoder encoder(QStringEncoder::Utf8);
    // requiredSpace gives an upper limit, so the encoder can't run past the buffer. Up to 512
    // bytes need no heap memory. The real length is passed along, which makes a terminating zero
    // unnecessary.
    QVarLengthArray<char, 512> buffer(encoder.requiredSpace(text.size()));
    const char* end = encoder.appendToBuffer(buffer.data(), text);
    sqlite3_bind_text(statement, position, buffer.data(), int(end - buffer.data()), SQLITE_TRANSIENT);
}

void BindValue(sqlite3_stmt* statement, int position, const Variant& value) {
    switch (value.VarType()) {
        case Variant::Type::Empty:
        case Variant::Type::Null: sqlite3_bind_null(statement, position); break;
        case Variant::Type::Single:
        case Variant::Type::Double:
        case Variant::Type::Currency: sqlite3_bind_double(statement, position, value.ToDouble()); break;
        case Variant::Type::Date: BindText(statement, position, DateToIso(value.ToDate())); break;
        case Variant::Type::Boolean: sqlite3_bind_int(statement, position, value.ToBool()); break;
        case Variant::Type::Bytes: {
            const QByteArray bytes = value.ToBytes();
            sqlite3_bind_blob(statement, position, bytes.constData(), int(bytes.size()), SQLITE_TRANSIENT);
            break;
        }
        case Variant::Type::Text:
        case Variant::Type::Object:
        case Variant::Type::Array: BindText(statement, position, value.ToText()); break;
        // The remaining types are bound as 64-bit integers.
        default: sqlite3_bind_int64(statement, position, value.ToInt()); break;
    }
}

// Reading the value directly saves further calls. That is only safe because a connection belongs to one thread.
Variant ColumnValue(sqlite3_stmt* statement, int column) {
    return ArgumentValue(sqlite3_column_value(statement, column));
}

// Lets the field type decide only where the stored class suits it. A case that breaks off ends at
// the last line, which returns the value in its stored type.
Variant ColumnValue(sqlite3_stmt* statement, int column, TFieldType type) {
    sqlite3_value* const value = sqlite3_column_value(statement, column);
    const int stored = sqlite3_value_type(value);
    if (stored == SQLITE_NULL) return Variant::Null();
    switch (type) {
        case ftSmallint:
        case ftInteger:
        case ftAutoInc:
            if (stored != SQLITE_INTEGER) break;
            // Picks the smallest fitting type: in a ftSmallint column 40000 doesn't survive the
            // cast to qint16 and becomes an int, while 3000000000 doesn't fit an int either and
            // stays a 64-bit number.
            if (const qint64 number = sqlite3_value_int64(value); number == int(number))
                return type == ftSmallint && number == qint16(number) ? Variant::SmallInt(qint16(number))
                                                                      : Variant(int(number));
            break;
        case ftFloat:
            // A text or blob in a number column keeps its type. An integer goes on and is returned
            // as a double.
            if (stored == SQLITE_TEXT || stored == SQLITE_BLOB) break;
            return Variant(RequireFiniteNumber(sqlite3_value_double(value)));
        case ftString:
        case ftMemo:
            // Writes the number by the program's own rules, where TextOf would leave the format to
            // SQLite.
            if (stored == SQLITE_FLOAT)
                return Variant(FloatToText(sqlite3_value_double(value), FormatSettings::Invariant()));
            return Variant(TextOf(value));
        case ftBlob: return Variant(BytesOf(value));
        case ftDate:
        case ftDateTime: return ParseStoredDate(ArgumentValue(value));
        default: break;
    }
    return ArgumentValue(value);
}

Variant ArgumentValue(sqlite3_value* value) {
    switch (sqlite3_value_type(value)) {
        case SQLITE_NULL: return Variant::Null();
        case SQLITE_INTEGER: return Variant(qint64(sqlite3_value_int64(value)));
        case SQLITE_FLOAT: return Variant(sqlite3_value_double(value));
        case SQLITE_BLOB: return Variant(BytesOf(value));
        default: return Variant(TextOf(value));
    }
}

void SetResult(sqlite3_context* context, const Variant& value) {
    const auto setText = [&](const QString& text) {
        const QByteArray utf8 = text.toUtf8();
        sqlite3_result_text(context, utf8.constData(), int(utf8.size()), SQLITE_TRANSIENT);
    };
    switch (value.VarType()) {
        case Variant::Type::Empty:
        case Variant::Type::Null: sqlite3_result_null(context); break;
        case Variant::Type::Single:
        case Variant::Type::Double:
        case Variant::Type::Currency: sqlite3_result_double(context, value.ToDouble()); break;
        case Variant::Type::Date: setText(DateToIso(value.ToDate())); break;
        case Variant::Type::Boolean: sqlite3_result_int(context, value.ToBool()); break;
        // Here an array becomes JSON for json_each, whereas BindValue binds its plain text.
        case Variant::Type::Array: setText(WriteJson(*value.ToArray())); break;
        case Variant::Type::Bytes: {
            const QByteArray bytes = value.ToBytes();
            sqlite3_result_blob(context, bytes.constData(), int(bytes.size()), SQLITE_TRANSIENT);
            break;
        }
        case Variant::Type::Text:
        case Variant::Type::Object: setText(value.ToText()); break;
        default: sqlite3_result_int64(context, value.ToInt()); break;
    }
}
