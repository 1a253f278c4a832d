#include "platform/runtime/rounding.h"

#include <array>
#include <cmath>

#include "platform/runtime/decimal.h"
#include "platform/runtime/exceptions.h"

namespace {

constexpr int MaxFastDecimals = 9;
constexpr std::array<double, MaxFastDecimals + 1> PowersOfTen = {1e0, 1e1, 1e2, 1e3, 1e4, 1e5, 1e6, 1e7, 1e8, 1e9};

// Relative tolerance for the difference between a number's 15 decimal digits and its binary value.
constexpr double DigitTolerance = 6e-15;
// From this size on, too few of the 15 digits are left to recognise a half, so Decimal rounds the number.
constexpr double FastRoundingLimit = 1e13;

void RequireInt64Range(double value) {
    constexpr double limit = 9223372036854775808.0;
    if (!(value >= -limit && value < limit)) throw EMathError(u"Sayı hesaplanamayacak kadar büyük"_s);
}

double RoundPositive(double value, int decimals) {
    if (decimals >= 0 && decimals <= MaxFastDecimals) {
        const double power = PowersOfTen[size_t(decimals)];
        const double whole = std::floor(value * power);
        const double half = (whole + 0.5) / power;
        if (whole < FastRoundingLimit) {
            if (value >= half) return (whole + 1) / power;
            if (half - value > half * DigitTolerance) return whole / power;
        }
    }
    return Decimal(value).RoundedTo(decimals).AsDouble();
}

}  // namespace

double RoundHalfAway(double value, int decimals) {
    if (!std::isfinite(value)) return value;
    const double rounded = RoundPositive(std::fabs(value), decimals);
    return value < 0 && rounded != 0 ? -rounded : rounded;
}

qint64 RoundHalfEven(double value) {
    RequireInt64Range(value);
    return std::llrint(value);
}

qint64 Truncate(double value) {
    RequireInt64Range(value);
    return qint64(value);
}

double Divide(double a, double b) {
    if (b == 0) throw EZeroDivide(u"Sıfıra bölünemez"_s);
    return a / b;
}
