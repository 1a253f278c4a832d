#pragma once

#include <optional>

#include "platform/runtime/date_time.h"

// Dates are always stored in the Gregorian calendar. Sessions in Iran show them in the Iranian calendar, into which the
// host converts them.

class DataCheck {
public:
    // Reads a date such as 31.12.2024, which must have three parts. Returns nothing when the text is no date.
    static std::optional<TDateTime> Date(const QString& text);
    static bool IsDate(const QString& text) { return Date(text).has_value(); }
    static bool IsWellFormedDate(const QString& text);  // checks only the number of parts
    static bool IsFloat(QString text);                  // thousand separators are allowed
    static bool IsInteger(const QString& text);         // whether it is a 32-bit number
    static TDateTime GetZeroDate() { return EmptyDate; }
    static bool IsZeroDate(TDateTime date) { return date == EmptyDate; }
};

bool IsFarsiRightToLeft();
bool IsArabicRightToLeft();

class LocalizationConvert {
public:
    static QString DateToLocalStr(TDateTime date);
    static QString StrDateToStrFarsi(const QString& text);
    static TDateTime StrFarsiToDate(const QString& text);
    // Whether the text can be converted in a right-to-left session. In Iran it must be a date of the Iranian calendar.
    static bool CanBeFarsiDate(const QString& text);

    static QString DBDateToLocalStr(const QString& text);

    // The parts of a date in the session's calendar: day and month with two digits, year with four.
    static QString GetLocalDayFromDateTime(TDateTime date);
    static QString GetLocalMonthFromDateTime(TDateTime date);
    static QString GetLocalYearFromDateTime(TDateTime date);
    static bool IsFarsiDay(const QString& text);
    static bool IsFarsiMonth(const QString& text);
    static bool IsFarsiYear(const QString& text);
    // Return an empty text, or 0, when the parts make no date.
    static QString EnCodeToFarsiDate(const QString& year, const QString& month, const QString& day);
    static TDateTime EnCodeToLocalDate(const QString& year, const QString& month, const QString& day);
    static bool IsItTrueLocalDate(const QString& year, const QString& month, const QString& day);
    static TDateTime RecodeLocalDate_Day(int day, TDateTime date);

    // First and last days of the month, quarter or year that contains the date, in the session's calendar.
    static int GetLastDayOfMonth(const QString& year, const QString& month);
    static int GetLastDayOfMonth(TDateTime date);
    static TDateTime GetFirstDayDateOfMonth(TDateTime date);
    static TDateTime GetLastDayDateOfMonth(TDateTime date);
    static TDateTime GetFirstDayDateofYear(TDateTime date) { return GetFirstDayOfTerm(1, date); }
    static TDateTime GetLastDayDateOfYear(TDateTime date) { return GetLastDayOfTerm(4, date); }
    static TDateTime GetFirstDayOfTerm(int term, TDateTime date);  // `term` is the quarter, 1 to 4
    static TDateTime GetLastDayOfTerm(int term, TDateTime date);

    // Convert months for the database, which stores their number in the Gregorian calendar whatever the session's
    // calendar is.
    static int DateToDBMonth(TDateTime date);
    static int FarsiDateToDBMonth(const QString& text);
    static int FarsiMonthToDBMonth(int month);  // 0 for an invalid month
    static int DBMonthToFarsiMonth(int month);
};

// First and last day of the financial year that begins with month `firstMonth` (1 to 12) and contains the session's
// entry date. For a `date` before that first day, LocalMonthStartDate returns the day twelve months earlier.
TDateTime LocalMonthStartDate(int firstMonth, TDateTime date = EmptyDate);
TDateTime LocalMonthEndDate(int firstMonth);
