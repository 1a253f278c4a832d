#pragma once

#include "platform/script/script_error.h"
#include "platform/script/script_limits.h"

// What VBScript does with values. Where nothing else is said, an object stands for its default member's value,
// Null raises 94 and what cannot be converted raises 13, naming the value.

double ToNumber(const Variant& value);
qint64 ToWhole(const Variant& value);  // halves to even; not yet checked for any type
int ToLong(const Variant& value);
bool ToCondition(const Variant& value);  // of If, While and Until: Null is false
QString ToScriptText(const Variant& value);
TDateTime ToScriptDate(const Variant& value);

Variant ToInteger(const Variant& value);
Variant ToByte(const Variant& value);
Variant ToSingle(const Variant& value);
Variant ToCurrency(const Variant& value);
Variant ToBoolean(const Variant& value);

// The value that an object stands for; every other value is itself.
Variant PlainValue(const Variant& value);
// The same for those who only ask what it is: an object that stands for no value is itself.
Variant ValueOrObject(const Variant& value);
// Types that scripts do not know become those that they do.
Variant ToScriptType(Variant value);
Variant NumberOf(qint64 whole);  // as small a type as holds it: Integer, Long, Double

QString TypeNameOf(const Variant& value);
// How an error names a value: [string: "abc"]
QString DescribeValue(const Variant& value);

// Halves to even, as VBScript's Round does.
double RoundToEven(double value, int decimals);
double RoundCurrency(double value, int decimals = 4);  // whose halves are exact

// An argument that was left out: f(1, , 3)
Variant MissingArgument();
bool IsMissing(const Variant& value);

bool IsScriptNumeric(const Variant& value);
bool IsScriptDate(const Variant& value);
