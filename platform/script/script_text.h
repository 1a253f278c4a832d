#pragma once

#include <QStringList>
#include <optional>

#include "platform/runtime/date_time.h"

// How a running script reads and writes numbers and dates: as the process does, until the script asks for another
// country's way with SetLocale.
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
    static ScriptLocale OfProcess();                            // Turkish names and the process format
    static std::optional<ScriptLocale> Find(QStringView name);  // "en-us", "1055"
};

// The one of the script that runs in this thread.
const ScriptLocale& CurrentScriptLocale();
// Puts a script's locale in force while it exists.
class ScriptLocaleScope {
public:
    explicit ScriptLocaleScope(const ScriptLocale& locale);
    ~ScriptLocaleScope();
    ScriptLocaleScope(const ScriptLocaleScope&) = delete;
    ScriptLocaleScope& operator=(const ScriptLocaleScope&) = delete;

private:
    const ScriptLocale* previousLocale_;
};

// 15 significant digits; with an exponent where that many places before or behind the comma are too few.
QString FormatScriptNumber(double value, int digits = 15, const ScriptLocale& locale = CurrentScriptLocale());
// Grouping, a sign before or behind, brackets for negative, the currency sign, an exponent, &H and &O.
// As in every country, the thousand separator may stand anywhere: with a decimal comma "1.5" is 15.
std::optional<double> ParseScriptNumber(QStringView text, const ScriptLocale& locale = CurrentScriptLocale());

// The date, the time, or both when both are there.
QString FormatScriptDate(TDateTime date, const ScriptLocale& locale = CurrentScriptLocale());
QString FormatScriptTime(TDateTime date, const ScriptLocale& locale = CurrentScriptLocale());
// In the country's order; in another order when only that gives a date. Month names are understood.
std::optional<TDateTime> ParseScriptDate(QStringView text, const ScriptLocale& locale = CurrentScriptLocale());

// Scripts count time in whole seconds.
struct ScriptMoment {
    DateParts date;
    int hour = 0;
    int minute = 0;
    int second = 0;
};
ScriptMoment DecodeScriptDate(TDateTime date);
// A day and a time of day as one value; before 1900 the time counts away from zero.
TDateTime JoinDateAndTime(double day, double time);
int ToFourDigitYear(int year);  // 0 to 29 are of this century, 30 to 99 of the last one
