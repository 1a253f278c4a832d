#include <cmath>

#include "platform/script/intrinsics.h"

namespace {

constexpr int LocaleDefault = -2;

struct NumberStyle {
    int decimals = 2;
    bool leadingZero = true;
    bool brackets = false;  // around negative numbers
    bool grouping = true;
};

// FormatCurrency and FormatPercent have the same arguments as FormatNumber(value [, decimals [, leading zero [,
// brackets [, grouping]]]]).
NumberStyle ReadNumberStyle(ScriptArguments arguments) {
    NumberStyle style;
    const auto choose = [&](int index, bool& flag) {
        const int choice = arguments.Long(index, LocaleDefault);
        if (choice != LocaleDefault) flag = choice != 0;
    };
    const int decimals = arguments.Long(1, -1);
    if (decimals < -1 || decimals > 99) RaiseFault(ScriptFault::InvalidCall);
    if (decimals >= 0) style.decimals = decimals;
    choose(2, style.leadingZero);
    choose(3, style.brackets);
    choose(4, style.grouping);
    return style;
}

double RequireNumber(const Variant& value) {
    if (PlainValue(value).IsNull()) RaiseFault(ScriptFault::TypeMismatch);
    return ToNumber(value);
}

QString Format(double value, const NumberStyle& style, const FormatSettings& format, const QString& prefix = {},
               const QString& suffix = {}) {
    if (std::isinf(value)) RaiseFault(ScriptFault::Overflow);
    QString text = FloatToFixedText(value, style.decimals, style.grouping, format);
    const bool negative = text.startsWith(u'-');
    if (negative) text.remove(0, 1);
    if (!style.leadingZero && text.size() > 1 && text.startsWith(u'0')) text.remove(0, 1);
    text = prefix + text + suffix;
    return !negative ? text : style.brackets ? u'(' + text + u')' : u'-' + text;
}

Variant FormatNumber(ScriptServices& services, ScriptArguments arguments) {
    return Format(RequireNumber(arguments[0]), ReadNumberStyle(arguments), services.Locale.format);
}

Variant FormatCurrency(ScriptServices& services, ScriptArguments arguments) {
    return Format(RequireNumber(arguments[0]), ReadNumberStyle(arguments), services.Locale.format,
                  services.Locale.currency);
}

Variant FormatPercent(ScriptServices& services, ScriptArguments arguments) {
    return Format(RequireNumber(arguments[0]) * 100, ReadNumberStyle(arguments), services.Locale.format, {}, u"%"_s);
}

QString LongDate(const ScriptLocale& locale, TDateTime date) {
    const DateParts parts = DecodeScriptDate(date).date;
    const QString month = locale.months[parts.month - 1];
    const QString weekday = locale.days[DayOfWeek(EncodeDate(parts.year, parts.month, parts.day)) - 1];
    if (locale.twelveHours) return u"%1, %2 %3, %4"_s.arg(weekday, month).arg(parts.day).arg(parts.year);
    return u"%1 %2 %3 %4"_s.arg(parts.day).arg(month).arg(parts.year).arg(weekday);
}

Variant FormatDateTime(ScriptServices& services, ScriptArguments arguments) {
    if (PlainValue(arguments[0]).IsNull()) RaiseFault(ScriptFault::TypeMismatch);
    const TDateTime date = ToScriptDate(arguments[0]);
    const ScriptLocale& locale = services.Locale;
    switch (arguments.Long(1)) {
        case 0: return FormatScriptDate(date, locale);
        case 1: return LongDate(locale, date);
        case 2: return DateToText(date, locale.format);
        case 3: return FormatScriptTime(date, locale);
        case 4: return ::FormatDateTime(u"hh:nn"_s, date, locale.format);
        default: RaiseFault(ScriptFault::InvalidCall);
    }
}

}  // namespace

IntrinsicList FormatIntrinsics() {
    static const Intrinsic functions[] = {
        {u"FormatCurrency"_s, 1, 5, FormatCurrency},
        {u"FormatDateTime"_s, 1, 2, FormatDateTime},
        {u"FormatNumber"_s, 1, 5, FormatNumber},
        {u"FormatPercent"_s, 1, 5, FormatPercent},
    };
    return functions;
}
