#pragma once

#include <QtGlobal>

// Money is a double that stands for its 15-digit decimal text: 1.005 is rounded as the
// 1.005 that the clerk typed, not as the 1.00499999999999989 that the processor holds.

// Rounds halves away from zero, by the decimal text: RoundHalfAway(1.005, 2) is 1.01.
double RoundHalfAway(double value, int decimals);

// To a whole number, halves to the even one: 2.5 gives 2, 3.5 gives 4.
qint64 RoundHalfEven(double value);

// Removes the decimals: 2.9 gives 2, -2.9 gives -2.
qint64 Truncate(double value);

// a / b, but raises EZeroDivide when b is 0, instead of returning infinity.
double Divide(double a, double b);
