/*
 * Tests rounding to decimals, rounding and truncating to whole numbers, and division. Half-away
 * rounding works on the number's 15-digit decimal text, so it is checked against a table and then
 * against a second implementation that works on written digits. Conversions to whole numbers throw
 * outside the range of qint64.
 */
#include "platform/runtime/rounding.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstdio>
#include <random>
#include <string>

#include "platform/runtime/exceptions.h"

TEST(Rounding, RoundHalfAwayRoundsTheDecimalText) {
    const struct {
        double value;
        int decimals;
        double rounded;
    } cases[] = {
        {1.005, 2, 1.01},
        {2.675, 2, 2.68},
        {8.835, 2, 8.84},
        {1.0049999, 2, 1.0},
        {2.344999, 2, 2.34},
        {0.125, 2, 0.13},
        {0.5, 0, 1},
        {1.5, 0, 2},
        {2.5, 0, 3},
        {0.49999999999999, 0, 0},
        {1234567.885, 2, 1234567.89},
        {99999999999.995, 2, 100000000000},
        {999999999999.9996, 2, 1000000000000},
        {12345678901234.567, 2, 12345678901234.6},  // only one decimal is left within 15 digits
        {123456789012345678.0, 0, 123456789012346000},
        {1.00499999999999501, 2, 1.01},  // is 1.005 in 15 digits
        {15, -1, 20},
        {14.99, -1, 10},
        {1250, -2, 1300},
        {49, -2, 0},
        {0.1 + 0.2, 15, 0.3},
        {1.23456789012, 10, 1.2345678901},
        {1e-20, 2, 0},
        {1e-20, 20, 1e-20},
        {5e22, 2, 5e22},
        {0, 2, 0},
    };
    // 1.005 is stored a little below that value, yet its 15-digit text ends in 5 and so rounds to
    // 1.01. Negative decimals round before the point: 1250 to -2 gives 1300. Each case must mirror
    // for the opposite sign.
    for (const auto& [value, decimals, rounded] : cases) {
        EXPECT_EQ(RoundHalfAway(value, decimals), rounded) << value << " to " << decimals;
        EXPECT_EQ(RoundHalfAway(-value, decimals), -rounded) << -value << " to " << decimals;
    }
    // Negative zero compares equal to zero, so the table can't notice a leftover sign.
    EXPECT_FALSE(std::signbit(RoundHalfAway(-0.001, 2)));
    EXPECT_TRUE(std::isnan(RoundHalfAway(NAN, 2)));
}

namespace {

// Rounds the way a clerk does on paper: on the written digits.
double RoundOnPaper(double value, int decimals) {
    // The format gives one digit, a point, 14 digits, an e and the exponent. That puts the
    // fraction at offset 2 and the exponent at offset 17.
    char text[40];
    std::snprintf(text, sizeof text, "%.14e", std::fabs(value));
    std::string digits = std::string(1, text[0]) + std::string(text + 2, 14);
    int exponent = std::atoi(text + 17) + 1;  // the number is 0.digits * 10^exponent
    // Counts the digits that stay. For 1.005 to two decimals the digits are 1005 and zeros, the
    // exponent is 1 and three stay. The fourth is 5, so 100 becomes 101 and the result is 0.101e1,
    // or 1.01.
    const int kept = exponent + decimals;
    // Below zero even the first digit lies behind the rounding place, so nothing can carry.
    // Exactly zero goes on, because 50 to -2 still rounds up to 100.
    if (kept < 0) return 0;
    if (kept < 15) {
        bool carry = digits[size_t(kept)] >= '5';
        digits.resize(size_t(kept));
        // A 9 turns into 0 and passes the carry on to the left.
        for (size_t i = digits.size(); carry && i-- > 0;) {
            carry = digits[i] == '9';
            digits[i] = carry ? '0' : char(digits[i] + 1);
        }
        // A carry past the first digit needs a new leading 1: 9.995 to two decimals goes from 999
        // to 1000 with exponent 2, which is 10.
        if (carry) {
            digits.insert(0, "1");
            ++exponent;
        }
    }
    const double rounded = std::strtod(("0." + digits + "0e" + std::to_string(exponent)).c_str(), nullptr);
    return value < 0 && rounded != 0 ? -rounded : rounded;
}

}  // namespace

TEST(Rounding, RoundHalfAwayAgreesWithRoundingOnPaper) {
    // The fixed seed lets a failing run be repeated.
    std::mt19937_64 random(20230101);
    const auto pick = [&](qint64 from, qint64 to) { return std::uniform_int_distribution<qint64>(from, to)(random); };
    for (int i = 0; i < 200000; ++i) {
        const int decimals = int(pick(-3, 9));
        // An odd number halved ends in .5, and the division moves that 5 just behind the last kept
        // decimal. For example 201 / 2 is 100.5, and with two decimals it becomes 1.005.
        const double half = double(2 * pick(0, qint64(std::pow(10, double(pick(1, 14))))) + 1) / 2;
        double value = half / std::pow(10, decimals);
        // Moves up to 12 neighbouring doubles away from the tie, where rounding on binary and on
        // decimal digits are most likely to disagree.
        for (qint64 step = pick(-12, 12); step != 0; step += step < 0 ? 1 : -1)
            value = std::nextafter(value, step < 0 ? 0 : INFINITY);
        if (i % 2) value = -value;
        // Every fifth value is scaled at random, so that ordinary numbers are tried besides near
        // ties.
        if (i % 5 == 0) value *= std::uniform_real_distribution(0.0, 1.0)(random);
        ASSERT_EQ(RoundHalfAway(value, decimals), RoundOnPaper(value, decimals))
            << std::hexfloat << value << " to " << decimals;
    }
}

TEST(Rounding, RoundsAndTruncatesToWholeNumbers) {
    const struct {
        double value;
        qint64 halfEven;
        qint64 truncated;
    } cases[] = {
        {0.5, 0, 0}, {1.5, 2, 1},  {2.5, 2, 2},
        {3.5, 4, 3}, {2.51, 3, 2}, {2251799813685249.5, 2251799813685250, 2251799813685249},
    };
    // Ties go to the even neighbour: 2.5 gives 2 and 3.5 gives 4. The largest case lies just above
    // 2^51, where a double can still hold a half.
    for (const auto& [value, halfEven, truncated] : cases) {
        EXPECT_EQ(RoundHalfEven(value), halfEven) << value;
        EXPECT_EQ(RoundHalfEven(-value), -halfEven) << -value;
        EXPECT_EQ(Truncate(value), truncated) << value;
        EXPECT_EQ(Truncate(-value), -truncated) << -value;
    }
    // -2^63 is the smallest qint64 and fits, whereas 2^63 is one more than the largest and must
    // throw.
    EXPECT_EQ(Truncate(-9223372036854775808.0), std::numeric_limits<qint64>::min());
    for (const double outside : {9223372036854775808.0, -1e19, double(NAN), double(INFINITY)}) {
        EXPECT_THROW(RoundHalfEven(outside), EMathError);
        EXPECT_THROW(Truncate(outside), EMathError);
    }
}

TEST(Rounding, DivisionByZeroIsAnError) {
    EXPECT_EQ(Divide(9, 2), 4.5);
    EXPECT_THROW(Divide(1, 0), EZeroDivide);
    // Negative zero counts as zero, and zero divided by zero throws as well instead of giving NaN.
    EXPECT_THROW(Divide(0, -0.0), EZeroDivide);
}
