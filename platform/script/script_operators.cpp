/*
 * Computes the results of the script operators on Variants. Arithmetic turns each operand into an
 * Operand, calculates in qint64 if both are whole and in double otherwise, and passes the raw
 * number with both operand types to a result function, which picks the type of the answer. The bit
 * operators take a similar path through BitsOf and BitResult, with Null handled apart. Comparison
 * first decides whether the two values meet as texts or as numbers. No state is kept between
 * calls, and errors leave through RaiseFault.
 */
#include "platform/script/script_operators.h"

#include <cmath>

#include "platform/script/script_value.h"

namespace {

using Type = Variant::Type;

// An operand of arithmetic: a whole number or a float. The type of the result depends on the types of both operands.
struct Operand {
    // Null here marks an operand without a value. Callers test for it before they use the numbers,
    // which are then 0.
    Type type;
    // OperandOf fills this for whole operands too, so mixed arithmetic such as 2 + 0.5 can read it
    // without a check.
    double number = 0;
    // Stays 0 for a float, so read it only after IsWhole, or go through ToRoundedWhole.
    qint64 whole = 0;

    // Boolean and Empty need no mention, because OperandOf has already made them a SmallInt.
    bool IsWhole() const { return type == Type::Byte || type == Type::SmallInt || type == Type::Integer; }
};

Operand WholeOperand(Type type, qint64 whole) { return {type, double(whole), whole}; }

// Null stays Null; a text becomes a Double.
Operand OperandOf(const Variant& value) {
    switch (value.VarType()) {
        case Type::Empty: return WholeOperand(Type::SmallInt, 0);
        // True counts as -1, so True + True is -2.
        case Type::Boolean: return WholeOperand(Type::SmallInt, value.Whole() ? -1 : 0);
        case Type::Byte:
        case Type::SmallInt:
        case Type::Integer: return WholeOperand(value.VarType(), value.Whole());
        case Type::Single:
        case Type::Double:
        case Type::Currency:
        case Type::Date: return {value.VarType(), value.Number()};
        case Type::Null: return {Type::Null};
        case Type::Int64:
        // Neither type has a rule of its own here: the value is converted first and then
        // classified again.
        case Type::Object: return OperandOf(ToScriptType(PlainValue(value)));
        default: return {Type::Double, ToNumber(value)};
    }
}

// Orders the whole types by size. All other types share rank 3, which keeps them out of the small
// types that GivesSingle accepts.
int TypeRank(Type type) {
    switch (type) {
        case Type::Byte: return 0;
        case Type::SmallInt: return 1;
        case Type::Integer: return 2;
        default: return 3;
    }
}

// Returns the result of two whole numbers in the larger of their types, or in the next larger type that can hold it.
Variant WholeResult(const Operand& a, const Operand& b, qint64 whole) {
    // A result that fits keeps the larger type: Byte 200 + Byte 50 is the Byte 250. Byte 200 +
    // Byte 100 is 300, and Byte 3 - Byte 5 is -2; neither fits a Byte, so NumberOf chooses the
    // type from the value. Rank 1 goes there directly.
    const int rank = std::max(TypeRank(a.type), TypeRank(b.type));
    if (rank == 0 && whole >= 0 && whole <= 255) return Variant::Byte(quint8(whole));
    if (rank == 2 && whole >= INT_MIN && whole <= INT_MAX) return int(whole);
    return NumberOf(whole);
}

// Infinity and NaN both end as Overflow, so a caller that wants another fault for NaN must test
// for it first.
Variant RequireFinite(double value) {
    if (!std::isfinite(value)) RaiseFault(ScriptFault::Overflow);
    return value;
}

// Whether the result is a Single. With a Long operand it isn't, because a Single has too few digits for a Long.
bool GivesSingle(const Operand& a, const Operand& b) {
    // Ranks 0 and 1 are Byte and SmallInt. Single has rank 3 and therefore needs its own test.
    const auto fits = [](const Operand& x) { return x.type == Type::Single || TypeRank(x.type) < 2; };
    return (a.type == Type::Single || b.type == Type::Single) && fits(a) && fits(b);
}

Variant FloatResult(const Operand& a, const Operand& b, double value) {
    // Two Singles of 1E30 multiply to 1E60, which is infinite as a float, so that result stays a
    // Double.
    if (GivesSingle(a, b) && std::isfinite(float(value))) return Variant::Single(float(value));
    return RequireFinite(value);
}

bool IsEitherOfType(const Operand& a, const Operand& b, Type type) { return a.type == type || b.type == type; }

Variant SumResult(const Operand& a, const Operand& b, double value) {
    // The order matters: a Date wins over Currency, and Currency wins over the float types.
    if (IsEitherOfType(a, b, Type::Date)) return Variant::Date(ToScriptDate(value));
    if (IsEitherOfType(a, b, Type::Currency)) return ToCurrency(value);
    return FloatResult(a, b, value);
}

}  // namespace

Variant AddValues(const Variant& a, const Variant& b) {
    // Objects are replaced by their plain values before the tests below, because a text behind an
    // object decides between joining and adding.
    if (a.IsObject() || b.IsObject()) return AddValues(PlainValue(a), PlainValue(b));
    // "1" + "2" is "12", but "1" + 2 goes on to the arithmetic and gives the Double 3.
    if (a.IsText() && b.IsText()) return JoinValues(a, b);
    if (a.IsNull() || b.IsNull()) return Variant::Null();  // even if the other operand is a text that is no number
    // Empty leaves the text as it is, without reading it as a number.
    if (a.IsEmpty() && b.IsText()) return b;
    if (b.IsEmpty() && a.IsText()) return a;
    const Operand x = OperandOf(a);
    const Operand y = OperandOf(b);
    if (x.IsWhole() && y.IsWhole()) return WholeResult(x, y, x.whole + y.whole);
    return SumResult(x, y, x.number + y.number);
}

// Unlike +, this has no meaning for texts, so "5" - "3" reads both as numbers and gives the Double
// 2.
Variant SubtractValues(const Variant& a, const Variant& b) {
    const Operand x = OperandOf(a);
    const Operand y = OperandOf(b);
    if (IsEitherOfType(x, y, Type::Null)) return Variant::Null();
    if (x.IsWhole() && y.IsWhole()) return WholeResult(x, y, x.whole - y.whole);
    // The distance between two dates is a plain number. SumResult would turn it back into a Date,
    // so this test has to come first.
    if (x.type == Type::Date && y.type == Type::Date) return x.number - y.number;
    return SumResult(x, y, x.number - y.number);
}

Variant MultiplyValues(const Variant& a, const Variant& b) {
    const Operand x = OperandOf(a);
    const Operand y = OperandOf(b);
    if (IsEitherOfType(x, y, Type::Null)) return Variant::Null();
    // The largest product of two 32-bit numbers is 2^62, which still fits in qint64, so
    // WholeResult sees the exact value.
    if (x.IsWhole() && y.IsWhole()) return WholeResult(x, y, x.whole * y.whole);
    // Money times a whole number or money stays money. Times a Single, a Double or a text it
    // becomes a Double through FloatResult.
    const bool isMoney = (x.type == Type::Currency && (y.IsWhole() || y.type == Type::Currency)) ||
                         (y.type == Type::Currency && x.IsWhole());
    if (isMoney) return ToCurrency(x.number * y.number);
    return FloatResult(x, y, x.number * y.number);
}

// Never gives a whole type: 6 / 3 is the Double 2. A Single remains possible through FloatResult.
Variant DivideValues(const Variant& a, const Variant& b) {
    const Operand x = OperandOf(a);
    const Operand y = OperandOf(b);
    if (IsEitherOfType(x, y, Type::Null)) return Variant::Null();
    // 0 / 0 raises Overflow, while 5 / 0 raises DivisionByZero.
    if (y.number == 0) RaiseFault(x.number == 0 ? ScriptFault::Overflow : ScriptFault::DivisionByZero);
    return FloatResult(x, y, x.number / y.number);
}

namespace {

// \ and Mod work on whole numbers: their operands are rounded, halves to even.
qint64 ToRoundedWhole(const Operand& x) { return x.IsWhole() ? x.whole : ToLong(x.number); }
Type WholeTypeOf(const Operand& x) { return x.IsWhole() ? x.type : Type::Integer; }

template <class Calculation>
Variant WholeDivision(const Variant& a, const Variant& b, Calculation calculate) {
    const Operand x = OperandOf(a);
    const Operand y = OperandOf(b);
    if (IsEitherOfType(x, y, Type::Null)) return Variant::Null();
    const qint64 dividend = ToRoundedWhole(x);
    const qint64 divisor = ToRoundedWhole(y);
    if (divisor == 0) RaiseFault(ScriptFault::DivisionByZero);
    return WholeResult({WholeTypeOf(x)}, {WholeTypeOf(y)}, calculate(dividend, divisor));
}

}  // namespace

Variant IntegerDivide(const Variant& a, const Variant& b) {
    return WholeDivision(a, b, [](qint64 x, qint64 y) { return x / y; });
}

// The remainder has the sign of the dividend: -7 Mod 3 is -1.
Variant ModuloValues(const Variant& a, const Variant& b) {
    return WholeDivision(a, b, [](qint64 x, qint64 y) { return x % y; });
}

Variant PowerValues(const Variant& a, const Variant& b) {
    const Operand x = OperandOf(a);
    const Operand y = OperandOf(b);
    if (IsEitherOfType(x, y, Type::Null)) return Variant::Null();
    // std::pow would give infinity here, which RequireFinite would report as Overflow.
    if (x.number == 0 && y.number < 0) RaiseFault(ScriptFault::InvalidCall);
    const double result = std::pow(x.number, y.number);
    // A negative base with a fractional exponent, such as (-8) ^ 0.5, gives NaN. This must be
    // caught before RequireFinite for the same reason.
    if (std::isnan(result)) RaiseFault(ScriptFault::InvalidCall);
    return RequireFinite(result);
}

Variant NegateValue(const Variant& a) {
    const Operand x = OperandOf(a);
    if (x.type == Type::Null) return Variant::Null();
    // The SmallInt as second operand lifts a Byte out of its type, since a Byte has no negative
    // values. -INT_MIN is too large for an Integer and goes to NumberOf.
    if (x.IsWhole()) return WholeResult(x, {Type::SmallInt}, -x.whole);
    if (x.type == Type::Currency) return Variant::Currency(-x.number);
    if (x.type == Type::Date) return Variant::Date(ToScriptDate(-x.number));
    return x.type == Type::Single ? Variant::Single(float(-x.number)) : Variant(-x.number);
}

Variant JoinValues(const Variant& a, const Variant& b) {
    if (a.IsText() && b.IsText()) {
        CheckTextLength(a.Text().size() + b.Text().size());
        return a.Text() + b.Text();
    }
    const Variant x = PlainValue(a);
    const Variant y = PlainValue(b);
    // Only two Nulls give Null. A single one counts as an empty text, so Null & "a" is "a".
    if (x.IsNull() && y.IsNull()) return Variant::Null();
    return (x.IsNull() ? QString() : ToScriptText(x)) + (y.IsNull() ? QString() : ToScriptText(y));
}

namespace {

// Returns the bits of an operand with their type. A Boolean stays a Boolean.
Operand BitsOf(const Variant& value) {
    // True has all bits set, so that Not True is 0 and thus False.
    if (value.VarType() == Type::Boolean) return {Type::Boolean, 0, value.Whole() ? -1 : 0};
    // These two words must be caught before OperandOf, which would try to read them as numbers.
    if (value.IsText() && (SameName(value.Text(), u"True") || SameName(value.Text(), u"False")))
        return BitsOf(ToBoolean(value));
    const Operand x = OperandOf(value);
    if (x.type == Type::Null) return x;
    // Fractions are rounded first: "2.5" becomes the Integer 2. `number` stays 0, so the result is
    // of use only for its bits.
    return {WholeTypeOf(x), 0, ToRoundedWhole(x)};
}

// The operands are sign-extended to 64 bits, so cutting the result to the chosen type loses no
// information for signed types. For a Byte the cut matters: Not of the Byte 5 is -6 in 64 bits and
// becomes 250.
Variant BitResult(const Operand& a, const Operand& b, qint64 bits) {
    if (a.type == Type::Boolean && b.type == Type::Boolean) return bits != 0;
    if (a.type == Type::Byte && b.type == Type::Byte) return Variant::Byte(quint8(bits));
    if (a.type == Type::Integer || b.type == Type::Integer) return int(bits);
    return Variant::SmallInt(qint16(bits));
}

qint64 CombineBits(BitOperator op, qint64 a, qint64 b) {
    switch (op) {
        case BitOperator::And: return a & b;
        case BitOperator::Or: return a | b;
        case BitOperator::Xor: return a ^ b;
        case BitOperator::Eqv: return ~(a ^ b);
        case BitOperator::Imp: return ~a | b;
    }
    // Reached only with a value outside the enumeration.
    return 0;
}

// Null means "unknown". So the result is Null unless the other operand alone decides it: False And Null is False.
Variant CombineWithNull(BitOperator op, const Operand& a, const Operand& b) {
    // The known operand is passed twice to BitResult, so the result has its type. 5 Or Null is 5,
    // Null Imp 5 is 5, and 5 Imp Null is ~5 = -6. Xor and Eqv depend on both sides and always end
    // as Null.
    const bool leftIsNull = a.type == Type::Null;
    const Operand& known = leftIsNull ? b : a;
    if (known.type == Type::Null) return Variant::Null();
    if (op == BitOperator::And && known.whole == 0) return BitResult(known, known, 0);
    if (op == BitOperator::Or && known.whole != 0) return BitResult(known, known, known.whole);
    if (op == BitOperator::Imp && leftIsNull && known.whole != 0) return BitResult(known, known, known.whole);
    if (op == BitOperator::Imp && !leftIsNull && known.whole != -1) return BitResult(known, known, ~known.whole);
    return Variant::Null();
}

}  // namespace

Variant CombineValues(BitOperator op, const Variant& a, const Variant& b) {
    const Operand x = BitsOf(PlainValue(a));
    const Operand y = BitsOf(PlainValue(b));
    if (IsEitherOfType(x, y, Type::Null)) return CombineWithNull(op, x, y);
    return BitResult(x, y, CombineBits(op, x.whole, y.whole));
}

// Flips each bit: Not 5 is -6, and only for a Boolean is that a logical negation.
Variant NotValue(const Variant& a) {
    const Operand x = BitsOf(PlainValue(a));
    return x.type == Type::Null ? Variant::Null() : BitResult(x, x, ~x.whole);
}

namespace {

// Needs no more than < from T. Texts are ordered by their character codes, so "Z" is less than
// "a".
template <class T>
ValueOrder OrderOf(const T& a, const T& b) {
    return a < b ? ValueOrder::Less : b < a ? ValueOrder::Greater : ValueOrder::Equal;
}

// Case is 6 and contains the bit of Right (6 & 2 = 2) but not that of Left (6 & 1 = 0).
bool IncludesSide(LiteralSide literal, LiteralSide side) { return (int(literal) & int(side)) != 0; }

// Converts `value` to a number that can be compared with `other`. A text beside a date is read as a date: as a number,
// "15.01.2023" would be fifteen million. A Double is rounded to the precision of a Single or an amount of money beside
// it.
double NumberToCompareWith(const Variant& value, const Variant& other) {
    // A Single 0.1 differs from a Double 0.1 in its later digits; cut to a float, the Double
    // equals it.
    if (value.VarType() == Type::Double && other.VarType() == Type::Single) return float(value.Number());
    if (value.VarType() == Type::Double && other.VarType() == Type::Currency) return RoundCurrency(value.Number());
    if (value.IsText() && other.VarType() == Type::Date) return ToScriptDate(value);
    return ToNumber(value);
}

}  // namespace

ValueOrder CompareValues(const Variant& a, const Variant& b, LiteralSide literal) {
    if (a.IsObject() || b.IsObject()) return CompareValues(PlainValue(a), PlainValue(b), literal);
    // Must come before the text tests, since a Null beside a text is Unknown too.
    if (a.IsNull() || b.IsNull()) return ValueOrder::Unknown;
    if (a.IsText() && b.IsText()) return OrderOf(a.Text(), b.Text());
    if (a.IsText() && b.IsEmpty()) return OrderOf(a.Text(), QString());
    if (a.IsEmpty() && b.IsText()) return OrderOf(QString(), b.Text());
    // From here to the end of the block, one side is a text and the other isn't. Two non-texts,
    // and arrays, go straight to the comparison as numbers.
    if (a.IsText() != b.IsText() && !a.IsArray() && !b.IsArray()) {
        if (a.VarType() == Type::Boolean || b.VarType() == Type::Boolean)
            return OrderOf(ToScriptText(a), ToScriptText(b));
        // With x = 5 and the text "5" in x, the text is on the left and the literal on the right:
        // only numberIsLiteral is true, and both are compared as numbers. With x = "5" and 5 in x,
        // only textIsLiteral is true, and both are compared as texts. Two literals are compared as
        // numbers.
        const bool textIsLiteral = IncludesSide(literal, a.IsText() ? LiteralSide::Left : LiteralSide::Right);
        const bool numberIsLiteral = IncludesSide(literal, a.IsText() ? LiteralSide::Right : LiteralSide::Left);
        if (!textIsLiteral && !numberIsLiteral) return a.IsText() ? ValueOrder::Greater : ValueOrder::Less;
        if (!numberIsLiteral) return OrderOf(ToScriptText(a), ToScriptText(b));
        // For Case, `a` is the text at this point: a number on the left would have left
        // numberIsLiteral false. An unreadable text counts as Greater, so the Case doesn't match
        // and no error arises.
        const bool isReadable = b.VarType() == Type::Date ? IsScriptDate(a) : IsScriptNumeric(a);
        if (literal == LiteralSide::Case && !isReadable) return ValueOrder::Greater;
    }
    return OrderOf(NumberToCompareWith(a, b), NumberToCompareWith(b, a));
}
