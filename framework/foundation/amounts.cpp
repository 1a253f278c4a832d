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

// Amounts are kept with 8 decimals; what lies nearer to a half than that is the half.
constexpr int AmountDecimals = 8;
constexpr double AmountDoubt = 0.6e-8;
constexpr std::array<double, AmountDecimals + 1> PowersOfTen = {1e0, 1e1, 1e2, 1e3, 1e4, 1e5, 1e6, 1e7, 1e8};
// The part of a number by which its 15 digits may differ from what the processor holds.
constexpr double DigitDoubt = 1e-14;
constexpr double QuickLimit = 1e12;
constexpr double WholeLimit = 1e18;

QString WithoutThousands(QString text) {
    const QChar separator = ProcessFormat().thousandSeparator;
    return separator.isNull() ? text : text.remove(separator);
}

}  // namespace

double RoundDecimal(double value, int decimals) {
    decimals = std::clamp(decimals, 0, AmountDecimals);
    const double positive = std::fabs(value);
    const double power = PowersOfTen[size_t(decimals)];
    const double scaled = positive * power;
    if (scaled < QuickLimit) {
        const double whole = std::floor(scaled);
        const double aboveHalf = scaled - whole - 0.5;
        if (std::fabs(aboveHalf) > power * AmountDoubt + scaled * DigitDoubt) {
            const double rounded = (aboveHalf > 0 ? whole + 1 : whole) / power;
            return value < 0 && rounded != 0 ? -rounded : rounded;
        }
    }
    if (!(positive < WholeLimit)) throw EConvertError(u"'%1' is not a valid integer value"_s.arg(FloatToText(value)));
    return RoundHalfAway(RoundHalfAway(value, AmountDecimals), decimals);
}

QString FormatFloatText(double value, int decimals, bool trim) {
    QString text = FloatToFixedText(value, decimals < 0 ? AmountDecimals : decimals, true);
    const QChar separator = ProcessFormat().decimalSeparator;
    if ((decimals == -1 || trim) && text.contains(separator)) {
        while (text.endsWith(u'0')) text.chop(1);
        if (text.endsWith(separator)) text.chop(1);
    }
    return text;
}

QString FloatToDisplayStr(double value) {
    constexpr int allDecimals = 14;
    const TBasisClass& session = Session();
    const QChar wanted = session.FormatFloat();
    const QChar usual = session.ZelvarCulture() == ncIran ? ProcessFormat().decimalSeparator : QChar(u',');
    QString text = WithoutThousands(FormatFloatText(value, allDecimals, true));
    if (wanted == u'.' && !text.contains(u'.'))
        text.replace(usual, u'.');
    else if (wanted == usual && !text.contains(usual))
        text.replace(u'.', usual);
    const bool hasExponent = text.contains(u'E', Qt::CaseInsensitive);
    if (!text.contains(wanted) && !hasExponent) text += wanted + u'0';
    return text;
}

double TextToFloat(const QString& text) { return ParseFloat(WithoutThousands(text)).value_or(0); }

int TextToInt(const QString& text) {
    const auto value = ParseInt(WithoutThousands(text));
    return value && *value == int(*value) ? int(*value) : 0;
}
