/*
 * Turns a double into decimal digits and a power of ten, rounds it in that form and converts it
 * back. The constructor and RoundedTo both end in DropDigits, which rounds and then strips the
 * zeros. Because the digits are decimal, 1.005 becomes 1.01 at two decimals, although the double
 * itself lies slightly below 1.005.
 */
#include "platform/runtime/decimal.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <string>

namespace {

constexpr std::array<quint64, 20> PowersOfTen = [] {
    std::array<quint64, 20> powers{1};
    for (size_t i = 1; i < powers.size(); ++i) powers[i] = powers[i - 1] * 10;
    return powers;
}();

}  // namespace

Decimal::Decimal(double positive, int significantDigits) {
    // The number is printed as d.dddddddddddddde±xx.
    char text[40];
    // At least 15 digits are printed even if fewer are wanted, so that DropDigits does the
    // rounding and 2.5 at one digit becomes 3.
    const int printed = std::clamp(significantDigits, MaxDigits, 17);
    const char* const end =
        std::to_chars(text, text + sizeof text, positive, std::chars_format::scientific, printed - 1).ptr;
    const char* const sign = std::find<const char*>(text, end, 'e') + 1;
    std::from_chars(*sign == '+' ? sign + 1 : sign, end, exponent_);
    exponent_ -= printed - 1;
    for (const char* c = text; c != sign - 1; ++c)
        if (*c != '.') digits_ = digits_ * 10 + quint64(*c - '0');
    DropDigits(std::max(printed - significantDigits, 0));
}

void Decimal::DropDigits(int count) {
    if (count > 0) {
        // 10^20 wouldn't fit into quint64, and at most 17 digits are far less than half of it, so
        // the result is 0.
        digits_ = count < 20 ? (digits_ + PowersOfTen[size_t(count)] / 2) / PowersOfTen[size_t(count)] : 0;
        exponent_ += count;
    }
    while (digits_ != 0 && digits_ % 10 == 0) {
        digits_ /= 10;
        ++exponent_;
    }
    if (digits_ == 0) exponent_ = 0;
}

Decimal Decimal::RoundedTo(int decimals) const {
    Decimal rounded = *this;
    rounded.DropDigits(-decimals - exponent_);
    return rounded;
}

double Decimal::AsDouble() const {
    constexpr int exact = 15;  // a double holds the numbers on both sides of the division exactly
    if (digits_ < PowersOfTen[exact] && exponent_ <= 0 && exponent_ >= -exact)
        return double(digits_) / double(PowersOfTen[size_t(-exponent_)]);
    // Other numbers go through text, because from_chars finds the nearest double.
    const std::string text = std::to_string(digits_) + 'e' + std::to_string(exponent_);
    double value = 0;
    std::from_chars(text.data(), text.data() + text.size(), value);
    return value;
}
