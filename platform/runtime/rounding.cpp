#include "platform/runtime/rounding.h"

#include <array>
#include <charconv>
#include <cmath>
#include <limits>

#include "platform/runtime/exceptions.h"

namespace {

constexpr int MaxDecimals = 15;
constexpr std::array<double, MaxDecimals + 1> PowersOfTen = {1e0, 1e1, 1e2,  1e3,  1e4,  1e5,  1e6,  1e7,
                                                             1e8, 1e9, 1e10, 1e11, 1e12, 1e13, 1e14, 1e15};

// A positive number so near to a half that only its 15 digits can tell on which side it lies.
bool RoundsUpByText(double value, int decimals) {
    // d.dddddddddddddde±xx
    char text[40];
    const auto end = std::to_chars(text, text + sizeof text, value, std::chars_format::scientific, 14);
    int exponent = 0;
    const char* sign = end.ptr - 1;
    while (*sign != 'e') --sign;
    ++sign;
    std::from_chars(*sign == '+' ? sign + 1 : sign, end.ptr, exponent);
    const int place = exponent + decimals + 1;  // of the first digit that falls away
    if (place < 0 || place > 14) return false;
    const char digit = place == 0 ? text[0] : text[place + 1];
    return digit >= '5';
}

[[noreturn]] void RaiseTooLarge() { throw EMathError(u"Invalid floating point operation"_s); }

}  // namespace

double RoundHalfAway(double value, int decimals) {
    if (!std::isfinite(value) || decimals > MaxDecimals || decimals < -MaxDecimals) return value;
    const double positive = std::fabs(value);
    const double power = PowersOfTen[size_t(std::abs(decimals))];
    const long double scaled = decimals >= 0 ? static_cast<long double>(positive) * power
                                             : static_cast<long double>(positive) / power;
    if (scaled >= 1e15L) return value;  // 15 digits reach no further than this place

    long double whole = std::floor(scaled);
    const long double above = scaled - whole - 0.5L;
    const long double doubtful = (scaled + 1) * 4e-15L;
    if (above > doubtful)
        whole += 1;
    else if (above >= -doubtful && RoundsUpByText(positive, decimals))
        whole = std::floor(scaled + 0.5L + doubtful);
    const double result = decimals >= 0 ? double(whole) / power : double(whole) * power;
    return value < 0 && result != 0 ? -result : result;
}

qint64 RoundHalfEven(double value) {
    if (!(std::fabs(value) < 9.2e18)) RaiseTooLarge();
    return std::llrint(value);
}

qint64 Truncate(double value) {
    if (!(std::fabs(value) < 9.2e18)) RaiseTooLarge();
    return qint64(value);
}

double Divide(double a, double b) {
    if (b == 0) throw EZeroDivide(u"Floating point division by zero"_s);
    return a / b;
}
