#pragma once

#include <optional>

#include "platform/runtime/date_time.h"

// Dates are stored as everywhere; sessions in Iran show them in the Iranian calendar, which the host knows.

class DataCheck {
public:
    // Three parts between the session's separators that make a day.
    static std::optional<TDateTime> Date(const QString& text);
    static bool IsDate(const QString& text) { return Date(text).has_value(); }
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
