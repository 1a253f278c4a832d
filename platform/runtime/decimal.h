#pragma once

#include <QtGlobal>

// A positive number as people write it: digits * 10^exponent, without zeros at the end of its digits. Rounding and
// number texts are based on it, so the program calculates with the same number that it shows.
class Decimal {
public:
    static constexpr int MaxDigits = 15;  // a double keeps any decimal number of so many digits

    explicit Decimal(double positive, int significantDigits = MaxDigits);

    Decimal RoundedTo(int decimals) const;  // rounds halves up
    double AsDouble() const;

    quint64 Digits() const { return digits_; }
    int Exponent() const { return exponent_; }

private:
    void DropDigits(int count);

    quint64 digits_ = 0;
    int exponent_ = 0;
};
