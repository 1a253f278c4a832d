/*
 * Converts variants to the numbers, texts, dates and Booleans that scripts work with, and raises a
 * script fault where that fails. Numeric conversions meet in ToNumber, which resolves an object
 * through PlainValue first; the integer types then pass through ToWhole for rounding and through a
 * range check. TypeNameOf and DescribeValue provide the wording that faults use for a value.
 */
#include "platform/script/script_value.h"

#include <cmath>

#include "platform/script/script_text.h"

namespace {

constexpr int ArgumentNotFound = -2147352572;
// Currency counts ten-thousandths in a signed 64-bit integer, so it ends near 2^63 / 10000.
constexpr double MaxCurrency = 922337203685477.58;
constexpr TDateTime FirstDate = -657434;  // 1 January 100
constexpr TDateTime LastDate = 2958466;   // the day after 31 December 9999

[[noreturn]] void RaiseMismatch(const Variant& value) { RaiseFault(ScriptFault::TypeMismatch, DescribeValue(value)); }

qint64 ToWholeInRange(const Variant& value, qint64 least, qint64 most) {
    const qint64 whole = ToWhole(value);
    if (whole < least || whole > most) RaiseFault(ScriptFault::Overflow, DescribeValue(value));
    return whole;
}

}  // namespace

Variant MissingArgument() { return Variant::Error(ArgumentNotFound); }
// Both tests are needed: a plain number that equals the code is a real argument, and so is an
// error value with another code.
bool IsMissing(const Variant& value) {
    return value.VarType() == Variant::Type::Error && value.Whole() == ArgumentNotFound;
}

Variant PlainValue(const Variant& value) {
    Variant plain = value;
    // A default member may itself return an object, so the loop goes on until it has a plain
    // value. The depth limit ends a chain that never gets there, such as an object whose default
    // member returns the object itself. Nothing raises ObjectNotSet at any depth.
    for (int depth = 0; plain.IsObject(); ++depth) {
        const std::shared_ptr<AutomationObject> object = plain.ToObject();
        if (!object) RaiseFault(ScriptFault::ObjectNotSet);
        if (depth > 20) RaiseFault(ScriptFault::MemberNotSupported);
        plain = ToScriptType(object->Invoke(AutomationObject::DefaultMember, AutomationObject::Access::Get, {}));
    }
    return plain;
}

Variant ValueOrObject(const Variant& value) {
    if (!value.IsObject() || !value.Object()) return value;
    // The copy keeps the object while its default member runs, whatever happens meanwhile to the
    // variable that `value` refers to.
    const Variant object = value;
    try {
        return PlainValue(object);
    } catch (const EScriptError& error) {
        const auto fault = ScriptFault(error.Number());
        // These two faults are taken to mean that the object has no value that can be read without
        // arguments. Any other fault goes on to the caller.
        if (fault != ScriptFault::MemberNotSupported && fault != ScriptFault::WrongArguments) throw;
        return object;
    }
}

Variant ToScriptType(Variant value) {
    return value.VarType() == Variant::Type::Int64 ? NumberOf(value.Whole()) : value;
}

Variant NumberOf(qint64 whole) {
    // For example, 32767 becomes an Integer, 32768 a Long and 2147483648 a Double. Beyond 2^53 a
    // Double can't hold every whole number, so the last digits may change.
    if (whole >= SHRT_MIN && whole <= SHRT_MAX) return Variant::SmallInt(qint16(whole));
    if (whole >= INT_MIN && whole <= INT_MAX) return int(whole);
    return double(whole);
}

double ToNumber(const Variant& value) {
    switch (value.VarType()) {
        case Variant::Type::Empty: return 0;
        case Variant::Type::SmallInt:
        case Variant::Type::Integer:
        case Variant::Type::Byte:
        case Variant::Type::Int64: return double(value.Whole());
        // True counts as -1, whatever nonzero number the variant holds.
        case Variant::Type::Boolean: return value.Whole() ? -1 : 0;
        case Variant::Type::Single:
        case Variant::Type::Double:
        case Variant::Type::Currency:
        case Variant::Type::Date: return value.Number();
        case Variant::Type::Null: RaiseFault(ScriptFault::InvalidUseOfNull);
        case Variant::Type::Object: return ToNumber(PlainValue(value));
        case Variant::Type::Text:
            if (const auto number = ParseScriptNumber(value.Text())) {
                // A number too large for a double arrives as infinity. It is an overflow, not a
                // text of the wrong type.
                if (std::isinf(*number)) RaiseFault(ScriptFault::Overflow);
                return *number;
            }
            RaiseMismatch(value);
        default: RaiseMismatch(value);
    }
}

qint64 ToWhole(const Variant& value) {
    const double number = ToNumber(value);
    // The limit lies just below 2^63, so llrint can't leave the range of qint64. The negated
    // comparison also catches NaN, for which every comparison is false.
    if (!(std::fabs(number) < 9e18)) RaiseFault(ScriptFault::Overflow, DescribeValue(value));
    // llrint follows the current rounding mode, by default halves to even: 2.5 gives 2 and 3.5
    // gives 4.
    return std::llrint(number);
}

int ToLong(const Variant& value) { return int(ToWholeInRange(value, INT_MIN, INT_MAX)); }
Variant ToInteger(const Variant& value) {
    // For such a text the upper limit rises to 65535, and the cast to qint16 reinterprets the 16
    // bits: 40000 becomes -25536. Without the leading &, 40000 overflows.
    const bool isBits = value.IsText() && value.Text().trimmed().startsWith(u'&');  // "&HFFFF" is -1
    return Variant::SmallInt(qint16(ToWholeInRange(value, SHRT_MIN, isBits ? USHRT_MAX : SHRT_MAX)));
}
Variant ToByte(const Variant& value) {
    // This must come before the range check, because ToNumber turns True into -1, which isn't a
    // valid Byte.
    if (value.VarType() == Variant::Type::Boolean) return Variant::Byte(value.Whole() ? 255 : 0);
    return Variant::Byte(quint8(ToWholeInRange(value, 0, 255)));
}

Variant ToSingle(const Variant& value) {
    const float single = float(ToNumber(value));
    // The cast to float turns a number like 1E+39 into infinity, so the overflow shows only
    // afterwards.
    if (std::isinf(single)) RaiseFault(ScriptFault::Overflow, DescribeValue(value));
    return Variant::Single(single);
}

Variant ToCurrency(const Variant& value) {
    const double number = ToNumber(value);
    if (std::fabs(number) > MaxCurrency) RaiseFault(ScriptFault::Overflow, DescribeValue(value));
    return Variant::Currency(RoundCurrency(number));
}

Variant ToBoolean(const Variant& value) {
    if (value.VarType() == Variant::Type::Boolean) return value;
    // The object is resolved here and not left to ToNumber, so that a default member with the text
    // "True" is still compared with the two words below.
    if (value.IsObject()) return ToBoolean(PlainValue(value));
    if (value.IsText()) {
        if (SameName(value.Text(), u"True")) return true;
        if (SameName(value.Text(), u"False")) return false;
    }
    return ToNumber(value) != 0;
}

bool ToCondition(const Variant& value) {
    if (value.VarType() == Variant::Type::Boolean) return value.Whole() != 0;
    // The object is resolved before the test for Null, so a default member that is Null makes the
    // condition false too.
    const Variant plain = PlainValue(value);
    return !plain.IsNull() && ToBoolean(plain).Whole() != 0;
}

QString ToScriptText(const Variant& value) {
    switch (value.VarType()) {
        case Variant::Type::Text: return value.Text();
        case Variant::Type::Empty: return {};
        case Variant::Type::Null: RaiseFault(ScriptFault::InvalidUseOfNull);
        case Variant::Type::Boolean: return value.Whole() ? u"True"_s : u"False"_s;
        case Variant::Type::SmallInt:
        case Variant::Type::Integer:
        case Variant::Type::Byte:
        case Variant::Type::Int64: return QString::number(value.Whole());
        case Variant::Type::Single: return FormatScriptNumber(value.Number(), 7);
        case Variant::Type::Double:
        case Variant::Type::Currency: return FormatScriptNumber(value.Number());
        case Variant::Type::Date: return FormatScriptDate(value.Number());
        case Variant::Type::Object: return ToScriptText(PlainValue(value));
        default: RaiseMismatch(value);
    }
}

TDateTime ToScriptDate(const Variant& value) {
    if (value.IsObject()) return ToScriptDate(PlainValue(value));
    // For anything but text, ToNumber returns a number or raises a fault. So the fallback below,
    // which reads Text(), runs for texts alone.
    auto parsed = value.IsText() ? ParseScriptDate(value.Text()) : ToNumber(value);
    // A text may also hold the number of a day. But a text with thousand separators isn't read as a number:
    // "31.02.2023" is an invalid date, not the day 31022023.
    if (!parsed && !value.Text().contains(CurrentScriptLocale().format.thousandSeparator))
        parsed = ParseScriptNumber(value.Text());
    if (!parsed) RaiseMismatch(value);
    const TDateTime date = *parsed;
    // LastDate itself is excluded, so every time on the last day is valid, such as 2958465.75 for
    // 18:00. The negated form refuses NaN as well.
    if (!(date >= FirstDate && date < LastDate)) RaiseFault(ScriptFault::Overflow, DescribeValue(value));
    return date;
}

QString TypeNameOf(const Variant& value) {
    switch (value.VarType()) {
        case Variant::Type::Empty: return u"Empty"_s;
        case Variant::Type::Null: return u"Null"_s;
        // Script names are one size off from the variant types: the 16-bit SmallInt is a script's
        // Integer, and the 32-bit Integer is its Long.
        case Variant::Type::SmallInt: return u"Integer"_s;
        case Variant::Type::Integer: return u"Long"_s;
        case Variant::Type::Single: return u"Single"_s;
        case Variant::Type::Double: return u"Double"_s;
        case Variant::Type::Currency: return u"Currency"_s;
        case Variant::Type::Date: return u"Date"_s;
        case Variant::Type::Text: return u"String"_s;
        case Variant::Type::Error: return u"Error"_s;
        case Variant::Type::Boolean: return u"Boolean"_s;
        case Variant::Type::Byte: return u"Byte"_s;
        case Variant::Type::Int64: return u"Long"_s;
        case Variant::Type::Bytes: return u"Byte()"_s;
        case Variant::Type::Array: return u"Variant()"_s;
        case Variant::Type::Object: {
            const std::shared_ptr<AutomationObject> object = value.ToObject();
            return object ? object->TypeName() : u"Nothing"_s;
        }
    }
    return {};
}

QString DescribeValue(const Variant& value) {
    constexpr qsizetype longest = 40;
    switch (value.VarType()) {
        case Variant::Type::Text: {
            const QString& text = value.Text();
            // A text of 41 characters appears as its first 40 and three dots.
            return u"[string: \"%1\"]"_s.arg(text.size() > longest ? text.first(longest) + u"..."_s : text);
        }
        case Variant::Type::Empty: return {};
        case Variant::Type::Null: return u"[null]"_s;
        case Variant::Type::Object:
        case Variant::Type::Array:
        case Variant::Type::Bytes:
        case Variant::Type::Error: return u"[%1]"_s.arg(LowerAscii(TypeNameOf(value)));
        case Variant::Type::Boolean:
        case Variant::Type::Date: return u"[%1: %2]"_s.arg(LowerAscii(TypeNameOf(value)), ToScriptText(value));
        // ToScriptText describes a value that it can't convert by calling this function. The types
        // it refuses are all handled above, so the two can't call each other endlessly.
        default: return u"[number: %1]"_s.arg(ToScriptText(value));
    }
}

double RoundToEven(double value, int decimals) {
    const double power = std::pow(10.0, decimals);
    const double scaled = value * power;
    // From 2^53 on, a double has no fraction left to round. Returning early also keeps an overflow
    // in the multiplication from turning the value into infinity.
    if (!std::isfinite(scaled) || std::fabs(scaled) >= 9007199254740992.0) return value;
    // For example, 0.125 with two decimals is scaled to 12.5, rounded to 12 and returned as 0.12.
    return std::nearbyint(scaled) / power;
}

double RoundCurrency(double value, int decimals) {
    constexpr int held = 4;
    if (decimals >= held) return RoundToEven(value, held);
    // Scaling to whole ten-thousandths removes the binary error. 1.015 * 100 is slightly less than
    // 101.5 and would round to 101; here 1.015 gives 10150 units, then exactly 101.5, which rounds
    // to 102 and returns 1.02.
    const double units = std::nearbyint(value * std::pow(10.0, held));
    return std::nearbyint(units / std::pow(10.0, held - decimals)) / std::pow(10.0, decimals);
}

bool IsScriptNumeric(const Variant& value) {
    switch (value.VarType()) {
        case Variant::Type::Text: return ParseScriptNumber(value.Text()).has_value();
        case Variant::Type::Empty: return true;
        default: return value.IsNumber();
    }
}

bool IsScriptDate(const Variant& value) {
    // An object isn't resolved here, so it counts as no date even if its default member holds one.
    return value.VarType() == Variant::Type::Date || (value.IsText() && ParseScriptDate(value.Text()));
}
