#pragma once

#include <QtGlobal>

// Money is a double that stands for its 15-digit decimal text: 1.005 is rounded as the
// 1.005 that the clerk typed, not as the 1.00499999999999989 that the processor holds.

// Halves away from zero, on the decimal text: RoundHalfAway(1.005, 2) is 1.01.
double RoundHalfAway(double value, int decimals);

// To a whole number, halves to the even one: 2.5 gives 2, 3.5 gives 4.
qint64 RoundHalfEven(double value);

// The whole part towards zero.
qint64 Truncate(double value);

// a / b, but an arithmetic error instead of an infinity when b is 0.
double Divide(double a, double b);
