#pragma once

#include <optional>

#include "platform/runtime/text.h"

// How numbers and dates are written for people. One for the whole process, set from the session.
struct FormatSettings {
    QChar decimalSeparator = u',';
    QChar thousandSeparator = u'.';
    QChar dateSeparator = u'.';
    QChar timeSeparator = u':';
    QString shortDateFormat = u"dd/mm/yyyy"_s;  // "/" stands for the date separator
    QString shortTimeFormat = u"hh:nn"_s;
    QString longTimeFormat = u"hh:nn:ss"_s;
    int twoDigitYearWindow = 50;

    // Point, no grouping, ISO dates: for files and SQL.
    static const FormatSettings& Invariant();
};
const FormatSettings& ProcessFormat();
// Only to set it: all threads share its texts, and even walking through one that isn't const changes it.
FormatSettings& MutableProcessFormat();

// Shortest general form with at most so many significant digits: 1234.5, 0.0001, 1E-5.
QString FloatToText(double value, const FormatSettings& format = ProcessFormat(), int significantDigits = 15);
// Fixed decimals, with or without grouping. From 1E18 on this and FormatFloat write the general form.
QString FloatToFixedText(double value, int decimals, bool grouping, const FormatSettings& format = ProcessFormat());
// By a mask such as ",0.00;-,0.00", "#,##0.##" or "000.00": sections for positive, negative and zero.
QString FormatFloat(const QString& mask, double value, const FormatSettings& format = ProcessFormat());

// Reading raises EConvertError that names the text; the optional forms answer nothing instead.
double TextToFloatStrict(QStringView text, const FormatSettings& format = ProcessFormat());
qint64 TextToIntStrict(QStringView text);
std::optional<double> ParseFloat(QStringView text, const FormatSettings& format = ProcessFormat());
std::optional<qint64> ParseInt(QStringView text);
