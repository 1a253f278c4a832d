#pragma once

#include <optional>

#include "platform/runtime/date_time.h"

// Dates are stored as everywhere; sessions in Iran show them in the Iranian calendar, which the host knows.

class DataCheck {
public:
    // Three parts between the session's separators that make a day.
    static std::optional<TDateTime> Date(const QString& text);
    static bool IsDate(const QString& text) { return Date(text).has_value(); }
    static bool IsWellFormedDate(const QString& text);  // the parts alone
    static bool IsFloat(QString text);                  // thousands may be parted
    static bool IsInteger(const QString& text);         // of 32 bits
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
    // Whether a text is there to be converted; in Iran it must be a date of that calendar.
    static bool CanBeFarsiDate(const QString& text);

    static QString DBDateToLocalStr(const QString& text);

    // The parts of a date in the session's calendar: two digits, two digits and four.
    static QString GetLocalDayFromDateTime(TDateTime date);
    static QString GetLocalMonthFromDateTime(TDateTime date);
    static QString GetLocalYearFromDateTime(TDateTime date);
    static bool IsFarsiDay(const QString& text);
    static bool IsFarsiMonth(const QString& text);
    static bool IsFarsiYear(const QString& text);
    // Empty, and 0, for parts that make no date.
    static QString EnCodeToFarsiDate(const QString& year, const QString& month, const QString& day);
    static TDateTime EnCodeToLocalDate(const QString& year, const QString& month, const QString& day);
    static bool IsItTrueLocalDate(const QString& year, const QString& month, const QString& day);
    static TDateTime RecodeLocalDate_Day(int day, TDateTime date);

    // Of the month, the year and the quarters in which the date lies there.
    static int GetLastDayOfMonth(const QString& year, const QString& month);
    static int GetLastDayOfMonth(TDateTime date);
    static TDateTime GetFirstDayDateOfMonth(TDateTime date);
    static TDateTime GetLastDayDateOfMonth(TDateTime date);
    static TDateTime GetFirstDayDateofYear(TDateTime date) { return GetFirstDayOfTerm(1, date); }
    static TDateTime GetLastDayDateOfYear(TDateTime date) { return GetLastDayOfTerm(4, date); }
    static TDateTime GetFirstDayOfTerm(int term, TDateTime date);  // 1 to 4
    static TDateTime GetLastDayOfTerm(int term, TDateTime date);

    // Months are stored by their number in the common calendar, whatever the session's.
    static int DateToDBMonth(TDateTime date);
    static int FarsiDateToDBMonth(const QString& text);
    static int FarsiMonthToDBMonth(int month);  // 0 for what is no month
    static int DBMonthToFarsiMonth(int month);
};

// The financial year that begins with that month, 1 to 12, and holds the session's entry date: its first day, twelve
// months earlier for a date before it, and its last.
TDateTime LocalMonthStartDate(int firstMonth, TDateTime date = EmptyDate);
TDateTime LocalMonthEndDate(int firstMonth);
