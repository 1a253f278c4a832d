#pragma once

#include "platform/runtime/variant.h"

// The operators of VBScript. Whole numbers grow to the next type when they overflow; Null makes the result Null.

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

// Between two variables a number is always less than a text. But a literal in the code makes the other operand its
// own type: x = 5 reads the text in x as a number, x = "5" writes the number in x as a text. A truth value
// beside a text is always its word.
enum class LiteralSide : quint8 {
    None = 0,
    Left = 1,
    Right = 2,
    Both = 3,
    Case = 6,  // the right one, of a Case: a text that is no number is no error there
};
enum class ValueOrder : qint8 { Less = -1, Equal = 0, Greater = 1, Unknown = 2 };  // Unknown: one is Null
ValueOrder CompareValues(const Variant& a, const Variant& b, LiteralSide literal = LiteralSide::None);
