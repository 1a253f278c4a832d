#pragma once

#include <QtGlobal>

// A positive number as people write it: digits * 10^exponent, without zeros at the end of its digits.
// All rounding and all number texts go through it, so that what is shown is what is reckoned with.
class Decimal {
public:
    static constexpr int MaxDigits = 15;  // what a double holds of every decimal text

    explicit Decimal(double positive, int significantDigits = MaxDigits);

    Decimal RoundedTo(int decimals) const;  // halves up
    double AsDouble() const;

    quint64 Digits() const { return digits_; }
    int Exponent() const { return exponent_; }

private:
    void DropDigits(int count);

    quint64 digits_ = 0;
    int exponent_ = 0;
};
