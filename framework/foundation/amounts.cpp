#include "framework/foundation/amounts.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "framework/foundation/basis_class.h"
#include "framework/foundation/thread_session.h"
#include "platform/runtime/exceptions.h"
#include "platform/runtime/number_text.h"
#include "platform/runtime/rounding.h"

namespace {

// Amounts count with 8 decimals. A value within AmountTolerance of a half may be that half, so it is rounded by the
// exact, slower method.
constexpr int AmountDecimals = 8;
constexpr double AmountTolerance = 0.6e-8;
constexpr std::array<double, AmountDecimals + 1> PowersOfTen = {1e0, 1e1, 1e2, 1e3, 1e4, 1e5, 1e6, 1e7, 1e8};
// Relative tolerance for the difference between a number's 15 decimal digits and its binary value.
constexpr double DigitTolerance = 1e-14;
constexpr double FastRoundingLimit = 1e12;
constexpr double WholeNumberLimit = 1e18;

QString WithoutThousandSeparators(QString text) {
    const QChar separator = ProcessFormat().thousandSeparator;
    return separator.isNull() ? text : text.remove(separator);
}

void RemoveTrailingZeros(QString& text, QChar separator) {
    if (!text.contains(separator)) return;
    qsizetype length = text.size();
    while (text[length - 1] == u'0') --length;
    if (text[length - 1] == separator) --length;
    text.truncate(length);
}

}  // namespace

double RoundDecimal(double value, int decimals) {
    decimals = std::clamp(decimals, 0, AmountDecimals);
    const double positive = std::fabs(value);
    const double power = PowersOfTen[size_t(decimals)];
    const double scaled = positive * power;
    if (scaled < FastRoundingLimit) {
        const double aboveHalf = scaled - double(qint64(scaled)) - 0.5;
        if (std::fabs(aboveHalf) > power * AmountTolerance + scaled * DigitTolerance)
            return std::copysign(double(qint64(scaled + 0.5)) / power, value) + 0.0;  // "+ 0.0" turns -0.0 into 0.0
    }
    if (!(positive < WholeNumberLimit))
        throw EConvertError(u"'%1' geçerli bir tam sayı değil"_s.arg(FloatToText(value)));
    return RoundHalfAway(RoundHalfAway(value, AmountDecimals), decimals);
}

QString FormatFloatText(double value, int decimals, bool trimZeros) {
    QString text = FloatToFixedText(value, decimals < 0 ? AmountDecimals : decimals, true);
    if (decimals == -1 || trimZeros) RemoveTrailingZeros(text, ProcessFormat().decimalSeparator);
    return text;
}

QString FloatToDisplayStr(double value) {
    constexpr int allDecimals = 14;
    // A shortcut, because most totals of a month are 0.
    if (value == 0 && Session().FormatFloat() == u'.') return u"0.0"_s;
    FormatSettings format = FormatSettings::Invariant();
    format.decimalSeparator = Session().FormatFloat();
    QString text = FloatToFixedText(value, allDecimals, false, format);
    if (text.contains(u'E')) return text;
    RemoveTrailingZeros(text, format.decimalSeparator);
    return text.contains(format.decimalSeparator) ? text : text + format.decimalSeparator + u'0';
}

double TextToFloat(const QString& text) { return ParseFloat(WithoutThousandSeparators(text)).value_or(0); }

int TextToInt(const QString& text) {
    const auto value = ParseInt(WithoutThousandSeparators(text));
    return value && *value == int(*value) ? int(*value) : 0;
}
