#pragma once

#include <optional>

#include "platform/runtime/text.h"

// How numbers and dates are written for people. The whole process uses one format, which the session sets.
struct FormatSettings {
    QChar decimalSeparator = u',';
    QChar thousandSeparator = u'.';
    QChar dateSeparator = u'.';
    QChar timeSeparator = u':';
    QString shortDateFormat = u"dd/mm/yyyy"_s;  // "/" stands for the date separator
    QString shortTimeFormat = u"hh:nn"_s;
    QString longTimeFormat = u"hh:nn:ss"_s;
    int twoDigitYearWindow = 50;

    // The format for files and SQL: decimal point, no thousand separators, ISO dates.
    static const FormatSettings& Invariant();
};
const FormatSettings& ProcessFormat();
// Use this only to change the format. All threads share its texts, and even a loop over a QString that isn't const may
// modify it.
FormatSettings& MutableProcessFormat();

// Writes the shortest text with at most `significantDigits` digits: 1234.5, 0.0001, 1E-5.
QString FloatToText(double value, const FormatSettings& format = ProcessFormat(), int significantDigits = 15);
// Writes a fixed number of decimals, with or without thousand separators. From 1E18 on, this function and FormatFloat
// return the text of FloatToText.
QString FloatToFixedText(double value, int decimals, bool grouping, const FormatSettings& format = ProcessFormat());
// Writes a number by a mask such as ",0.00;-,0.00", "#,##0.##" or "000.00". A mask may have sections for positive
// numbers, negative numbers and zero.
QString FormatFloat(const QString& mask, double value, const FormatSettings& format = ProcessFormat());

// For a text that is no number, the first two functions raise EConvertError, which quotes the text, and the other two
// return nothing.
double TextToFloatStrict(QStringView text, const FormatSettings& format = ProcessFormat());
qint64 TextToIntStrict(QStringView text);
std::optional<double> ParseFloat(QStringView text, const FormatSettings& format = ProcessFormat());
std::optional<qint64> ParseInt(QStringView text);
