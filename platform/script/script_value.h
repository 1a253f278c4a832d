#pragma once

#include "platform/script/script_error.h"
#include "platform/script/script_limits.h"

// Converts values as VBScript does. Unless a comment says otherwise, an object counts as the value of its default
// member, Null raises error 94, and a value that can't be converted raises error 13, which names the value.

double ToNumber(const Variant& value);
qint64 ToWhole(const Variant& value);  // rounds halves to even; the result may be too large for a Long
int ToLong(const Variant& value);
bool ToCondition(const Variant& value);  // for If, While and Until, where Null is false
QString ToScriptText(const Variant& value);
TDateTime ToScriptDate(const Variant& value);

Variant ToInteger(const Variant& value);
Variant ToByte(const Variant& value);
Variant ToSingle(const Variant& value);
Variant ToCurrency(const Variant& value);
Variant ToBoolean(const Variant& value);

// Returns the value of an object's default member. Any other value is returned unchanged.
Variant PlainValue(const Variant& value);
// The same for functions like IsNull and VarType. It returns an object that has no such value unchanged, instead of
// raising an error.
Variant ValueOrObject(const Variant& value);
// Converts a type that scripts don't know (Int64) to one that they know.
Variant ToScriptType(Variant value);
Variant NumberOf(qint64 whole);  // in the smallest type that holds it: Integer, Long or Double

QString TypeNameOf(const Variant& value);
// How an error names a value: [string: "abc"]
QString DescribeValue(const Variant& value);

// Rounds halves to even, as VBScript's Round does.
double RoundToEven(double value, int decimals);
double RoundCurrency(double value, int decimals = 4);  // rounds to four decimals first, so that halves are exact

// An argument that was left out: f(1, , 3)
Variant MissingArgument();
bool IsMissing(const Variant& value);

bool IsScriptNumeric(const Variant& value);
bool IsScriptDate(const Variant& value);
