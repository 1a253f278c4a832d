#pragma once

#include "platform/runtime/variant.h"

// The operators of VBScript. If a result is too large for its whole-number type, it gets the next larger type.
// Arithmetic with Null gives Null.

Variant AddValues(const Variant& a, const Variant& b);
Variant SubtractValues(const Variant& a, const Variant& b);
Variant MultiplyValues(const Variant& a, const Variant& b);
Variant DivideValues(const Variant& a, const Variant& b);
Variant IntegerDivide(const Variant& a, const Variant& b);
Variant ModuloValues(const Variant& a, const Variant& b);
Variant PowerValues(const Variant& a, const Variant& b);
Variant NegateValue(const Variant& a);
Variant JoinValues(const Variant& a, const Variant& b);  // &

enum class BitOperator : quint8 { And, Or, Xor, Eqv, Imp };
Variant CombineValues(BitOperator op, const Variant& a, const Variant& b);
Variant NotValue(const Variant& a);

// Which operand of a comparison is a literal in the code. Between two variables, a number is always less than a text.
// But a literal decides the type of the comparison: x = 5 reads a text in x as a number, x = "5" converts a number in x
// to a text. A Boolean is always compared with a text as "True" or "False".
enum class LiteralSide : quint8 {
    None = 0,
    Left = 1,
    Right = 2,
    Both = 3,
    Case = 6,  // the right one, in a Case, where a text that is no number is no error
};
enum class ValueOrder : qint8 { Less = -1, Equal = 0, Greater = 1, Unknown = 2 };  // Unknown: an operand is Null
ValueOrder CompareValues(const Variant& a, const Variant& b, LiteralSide literal = LiteralSide::None);
