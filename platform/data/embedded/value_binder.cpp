/*
 * Supplies the placeholders of a translated SQLite statement with values. Bind goes through the
 * bindings in order, fetches each value from the literals or the parameters, converts it to the
 * target type of its place and hands it to SQLite. ValueOf uses the same two sources for procedure
 * arguments but converts nothing. The binder keeps views and references instead of copies, so the
 * text, the tokens, the parameters and the date order must outlive it.
 */
#include "platform/data/embedded/value_binder.h"

#include <QVarLengthArray>
#include <charconv>
#include <cmath>

#include "platform/data/dialect/sql_errors.h"
#include "platform/data/embedded/engine_values.h"
#include "platform/runtime/rounding.h"

namespace {

// The engine's text functions stop at a NUL character.
void CheckText(QStringView text) {
    if (text.contains(QChar(0))) RaiseSqlError(SqlSyntax, u"Metin NUL karakteri içeremez."_s);
}

// Reads a number that the lexer has recognised. This is several times faster than QString's own conversions, which
// consider locales.
template <class Number>
std::optional<Number> ParseNumberIfItFits(QStringView literal) {
    // std::from_chars reads char and not QChar. A number contains plain ASCII characters, so
    // nothing is lost, and up to 32 of them need no heap memory.
    QVarLengthArray<char, 32> digits;
    for (const QChar c : literal) digits.append(c.toLatin1());
    Number number{};
    // A number out of range gives no value, so the caller can try a wider type.
    if (std::from_chars(digits.begin(), digits.end(), number).ec != std::errc()) return std::nullopt;
    return number;
}

}  // namespace

void ValueBinder::Bind(sqlite3_stmt* statement, const std::vector<SqlBinding>& bindings) const {
    int position = 0;
    for (const SqlBinding& binding : bindings) {
        // SQLite counts placeholders from 1, so the position is raised before its first use.
        ++position;
        const Variant value = binding.isLiteral ? Literal(binding.index) : Parameter(binding.index);
        BindValue(statement, position, ConvertForBinding(value, binding));
    }
}

Variant ValueBinder::Literal(int index) const {
    // The end of a token is exclusive: from 5 to 8 means three characters.
    const SqlToken& token = literals_[size_t(index)];
    const QStringView text = text_.sliced(token.from, token.to - token.from);
    if (token.kind == SqlTokenKind::Text) return Variant(RemoveSqlQuotes(text));
    if (token.kind == SqlTokenKind::Integer)
        if (const auto whole = ParseNumberIfItFits<qint64>(text)) return Variant(*whole);
    // Reached by fractions and by whole numbers beyond 64 bits. 9223372036854775808 is one too
    // large for qint64 and becomes a double.
    if (const auto number = ParseNumberIfItFits<double>(text)) return Variant(*number);
    // std::from_chars also reports numbers that are too small. QString turns 1e-400 into 0, while
    // 1e400 becomes infinity and goes to the check for finite numbers.
    return Variant(RequireFiniteNumber(text.toDouble()));
}

const Variant& ValueBinder::Parameter(int index) const {
    // The cast turns a negative index into a huge one, so this check covers both ends. The message
    // counts from 1: index 2 is reported as parameter 3.
    if (size_t(index) >= parameters_.size())
        RaiseSqlError(SqlSyntax, u"%1. parametrenin değeri verilmemiş."_s.arg(index + 1));
    return parameters_[size_t(index)];
}

Variant ValueBinder::ValueOf(const SqlNode& argument) const {
    switch (argument.kind) {
        case SqlNodeKind::Literal: return Literal(argument.index);
        case SqlNodeKind::Parameter: return Parameter(argument.index);
        case SqlNodeKind::Null: return Variant::Null();
        case SqlNodeKind::Constant: return Variant(argument.word);
        // The operand may itself have a sign, hence the recursion. An Int64 stays whole; anything
        // else is negated as a double.
        case SqlNodeKind::Sign: {
            const Variant value = ValueOf(*argument.parts[0]);
            return value.VarType() == Variant::Type::Int64 ? Variant(-value.ToInt()) : Variant(-value.ToDouble());
        }
        default: RaiseSqlError(SqlNotUnderstood, u"Yordamlara yalnız sabit değerler verilebilir."_s);
    }
}

Variant ValueBinder::ConvertForBinding(const Variant& value, const SqlBinding& binding) const {
    // Null is handled before the types, so the conversions below don't meet it.
    if (value.IsNothing()) return Variant::Null();
    if (binding.targetType.IsDate()) return ToDate(value, binding);
    if (binding.targetType.IsNumber()) return ToNumber(value, binding);
    if (binding.targetType.IsText()) return ToText(value, binding);
    if (binding.targetType.field == ftBlob) return Variant(value.ToBytes());
    // Without a known target type the value goes on as it is, but a text must still be free of
    // NUL.
    if (value.IsText()) CheckText(value.ToText());
    return value;
}

// An empty text is no date. In a column it becomes null. In a comparison it stays empty, which is before every date.
Variant ValueBinder::ToDate(const Variant& value, const SqlBinding& binding) const {
    TDateTime date = 0;
    if (value.IsText()) {
        const QString text = value.ToText();
        if (text.trimmed().isEmpty()) return binding.isForColumn ? Variant::Null() : Variant(QString());
        const auto read = ReadSqlDate(text, order_);
        if (!read) RaiseSqlError(SqlBadDate, u"'%1' tarihe çevrilemiyor."_s.arg(text.left(40)));
        date = *read;
    } else if (value.VarType() == Variant::Type::Date) {
        date = value.ToDate();
        // Such a date stands for "no date" and is therefore stored and compared as null.
        if (date == 0 || date <= EmptyDate) return Variant::Null();
    } else {
        // TDateTime counts from 30 December 1899, two days earlier. The number 0 thus becomes 2,
        // which is 1 January 1900.
        date = value.ToDouble() + 2;  // SQL Server counts days from 1 January 1900
    }
    // The time is removed only for a date column. In a comparison it is kept, because 1 May 9:30
    // isn't equal to 1 May.
    if (binding.isForColumn && binding.targetType.field == ftDate) date = std::trunc(date);
    return Variant::Date(date);
}

Variant ValueBinder::ToNumber(const Variant& value, const SqlBinding& binding) const {
    const bool whole = binding.targetType.IsWhole();
    if (value.VarType() == Variant::Type::Boolean) return Variant(int(value.ToBool()));
    if (!value.IsText()) {
        if (!whole) return Variant(RequireFiniteNumber(value.ToDouble()));
        // An Int64 is returned as it is, since a double can't represent every whole number above
        // 2^53.
        return value.VarType() == Variant::Type::Int64 ? value
                                                       : Variant(Truncate(RequireFiniteNumber(value.ToDouble())));
    }
    const QString text = value.ToText().trimmed();
    // SQL Server also converts an empty text to 0.
    if (text.isEmpty()) return Variant(0);
    bool isNumber = false;
    // A whole target accepts no fraction, so the text "2.5" is refused there. The decimal sign is
    // a point whatever the user's locale is.
    const Variant number = whole ? Variant(text.toLongLong(&isNumber)) : Variant(text.toDouble(&isNumber));
    // QString also reads "inf" and "nan" as numbers, so a successful conversion isn't enough.
    if (!isNumber || !std::isfinite(number.ToDouble()))
        RaiseSqlError(SqlBadNumber, u"'%1' sayıya çevrilemiyor."_s.arg(text.left(40)));
    return number;
}

Variant ValueBinder::ToText(const Variant& value, const SqlBinding& binding) const {
    if (value.VarType() == Variant::Type::Date) return Variant(DateToIso(value.ToDate()));
    // The invariant format keeps the user's decimal separator out of the database.
    if (value.VarType() == Variant::Type::Double)
        return Variant(FloatToText(value.ToDouble(), FormatSettings::Invariant()));
    const QString text = value.ToText();
    CheckText(text);
    const int size = binding.targetType.size;
    // The size matters for a column only. In a comparison a longer text stays whole; if it were
    // shortened, it could match a row that it doesn't equal.
    return binding.isForColumn && size > 0 && text.size() > size
               ? Variant(FitToColumnSize(text, size, binding.column).toString())
               : Variant(text);
}
