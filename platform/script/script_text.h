#pragma once

#include <QStringList>
#include <optional>

#include "platform/runtime/date_time.h"

// The formats in which a running script reads and writes numbers and dates. They are those of the process, until the
// script chooses another country with SetLocale.
struct ScriptLocale {
    int id = 0;
    FormatSettings format;
    bool twelveHours = false;
    QString currency;
    QStringList months;  // January first
    QStringList days;    // Sunday first
    QStringList shortDays;
    int firstDayOfWeek = 1;

    static const ScriptLocale& American();
    static ScriptLocale OfProcess();                            // Turkish day and month names, formats of the process
    static std::optional<ScriptLocale> Find(QStringView name);  // "en-us", "1055"
};

// The locale of the script that runs in this thread.
const ScriptLocale& CurrentScriptLocale();
// Makes a script's locale the current one of this thread, as long as the scope exists.
class ScriptLocaleScope {
public:
    explicit ScriptLocaleScope(const ScriptLocale& locale);
    ~ScriptLocaleScope();
    ScriptLocaleScope(const ScriptLocaleScope&) = delete;
    ScriptLocaleScope& operator=(const ScriptLocaleScope&) = delete;

private:
    const ScriptLocale* previousLocale_;
};

// Writes a number with up to `digits` significant digits, or with an exponent if it needs more places than that before
// or after the comma.
QString FormatScriptNumber(double value, int digits = 15, const ScriptLocale& locale = CurrentScriptLocale());
// Accepts grouping, a sign before or after the number, brackets around a negative number, the currency sign, an
// exponent, &H and &O.
// The thousand separator may stand between any digits before the comma: with a decimal comma, "1.5" is 15.
std::optional<double> ParseScriptNumber(QStringView text, const ScriptLocale& locale = CurrentScriptLocale());

// Writes the date, the time, or both if `date` has both.
QString FormatScriptDate(TDateTime date, const ScriptLocale& locale = CurrentScriptLocale());
QString FormatScriptTime(TDateTime date, const ScriptLocale& locale = CurrentScriptLocale());
// Reads day, month and year in the country's order, or in another order if only that gives a valid date. Months may be
// given by name.
std::optional<TDateTime> ParseScriptDate(QStringView text, const ScriptLocale& locale = CurrentScriptLocale());

// Scripts count time in whole seconds.
struct ScriptMoment {
    DateParts date;
    int hour = 0;
    int minute = 0;
    int second = 0;
};
ScriptMoment DecodeScriptDate(TDateTime date);
// Joins a day and a time of day into one value. A negative day is one before 1900: there the time is subtracted.
TDateTime JoinDateAndTime(double day, double time);
int ToFourDigitYear(int year);  // 0 to 29 become 2000 to 2029, 30 to 99 become 1930 to 1999
