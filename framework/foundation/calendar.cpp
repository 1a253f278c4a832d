#include "framework/foundation/calendar.h"

#include "framework/foundation/basis_class.h"
#include "framework/foundation/host_library.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/thread_session.h"
#include "platform/runtime/number_text.h"

namespace {

bool IsRightToLeftIn(TZelvarCulture culture) {
    return ThreadSession && ThreadSession->RightToLeft() && ThreadSession->ZelvarCulture() == culture;
}

// Reads the day, month or year from a text in the short date format. `part` is "dd", "mm" or "yyyy". Returns 0 when the
// format lacks that part or the text has no number there.
int ReadDatePart(const QString& text, QStringView part) {
    const qsizetype at = ProcessFormat().shortDateFormat.indexOf(part, 0, Qt::CaseInsensitive);
    return at < 0 ? 0 : text.mid(at, part.size()).toInt();
}

bool IsIranian() { return ThreadSession && ThreadSession->ZelvarCulture() == ncIran; }

struct LocalMonth {
    int year = 0;
    int month = 0;
};

QString PadWithZeros(int number, int width) { return u"%1"_s.arg(number, width, 10, QChar(u'0')); }

void RequireInDateFormat(QStringView part) {
    const QString& format = ProcessFormat().shortDateFormat;
    if (!format.contains(part, Qt::CaseInsensitive))
        RaiseWarning(u"Tarih çevirim işleminde hata oluştu\r\n"_s + format + u" değeri çevrim için uygun değil"_s);
}

int LocalDatePart(TDateTime date, QStringView part, int gregorianValue) {
    if (!IsIranian()) return gregorianValue;
    RequireInDateFormat(part);
    return ReadDatePart(LocalizationConvert::DateToLocalStr(date), part);
}

LocalMonth MonthOf(TDateTime date) {
    const DateParts parts = DecodeDate(date);
    return {LocalDatePart(date, u"yyyy", parts.year), LocalDatePart(date, u"mm", parts.month)};
}

TDateTime FirstDayOf(LocalMonth month) {
    if (!IsIranian()) return EncodeDate(month.year, month.month, 1);
    return LocalizationConvert::StrFarsiToDate(
        LocalizationConvert::EnCodeToFarsiDate(QString::number(month.year), QString::number(month.month), u"1"_s));
}

TDateTime LastDayOf(LocalMonth month) { return FirstDayOf({month.year + month.month / 12, month.month % 12 + 1}) - 1; }

bool IsBetween(const QString& text, int least, int most) {
    return DataCheck::IsInteger(text) && text.toInt() >= least && text.toInt() <= most;
}

// Returns the first month of the financial year that contains the session's entry date.
LocalMonth FirstMonthOfFinancialYear(int firstMonth) {
    const int first = firstMonth >= 1 && firstMonth <= 12 ? firstMonth : 1;
    const LocalMonth entry = MonthOf(Session().Ent_Kayit_Tar());
    return {entry.month < first ? entry.year - 1 : entry.year, first};
}

}  // namespace

std::optional<TDateTime> DataCheck::Date(const QString& text) {
    return IsWellFormedDate(text) ? ParseDate(text) : std::nullopt;
}

bool DataCheck::IsWellFormedDate(const QString& text) {
    QString parted = text.trimmed();
    if (parted.endsWith(ProcessFormat().dateSeparator)) parted.chop(1);
    return parted.count(ProcessFormat().dateSeparator) == 2;
}

bool DataCheck::IsFloat(QString text) { return ParseFloat(text.remove(ProcessFormat().thousandSeparator)).has_value(); }

bool DataCheck::IsInteger(const QString& text) {
    bool isInteger = false;
    text.toInt(&isInteger);
    return isInteger;
}

bool IsFarsiRightToLeft() { return IsRightToLeftIn(ncIran); }
bool IsArabicRightToLeft() { return IsRightToLeftIn(ncEgypt); }

QString LocalizationConvert::DateToLocalStr(TDateTime date) {
    const QString text = DateToText(date);
    return ThreadSession && ThreadSession->ZelvarCulture() == ncIran ? StrDateToStrFarsi(text) : text;
}

QString LocalizationConvert::StrDateToStrFarsi(const QString& text) { return CallStrDateToStrFarsi(text); }
TDateTime LocalizationConvert::StrFarsiToDate(const QString& text) { return CallStrFarsiToDate(text); }

bool LocalizationConvert::CanBeFarsiDate(const QString& text) {
    if (!ThreadSession || !ThreadSession->RightToLeft() || text.isEmpty()) return false;
    if (ThreadSession->ZelvarCulture() != ncIran) return true;
    const int day = ReadDatePart(text, u"dd"), month = ReadDatePart(text, u"mm"), year = ReadDatePart(text, u"yyyy");
    return day >= 1 && day <= 31 && month >= 1 && month <= 12 && year > 1000;
}

QString LocalizationConvert::DBDateToLocalStr(const QString& text) {
    return IsIranian() ? StrDateToStrFarsi(text) : text;
}

// --- Day, month and year of a date ---

QString LocalizationConvert::GetLocalDayFromDateTime(TDateTime date) {
    return PadWithZeros(LocalDatePart(date, u"dd", DecodeDate(date).day), 2);
}
QString LocalizationConvert::GetLocalMonthFromDateTime(TDateTime date) { return PadWithZeros(MonthOf(date).month, 2); }
QString LocalizationConvert::GetLocalYearFromDateTime(TDateTime date) { return QString::number(MonthOf(date).year); }

bool LocalizationConvert::IsFarsiDay(const QString& text) { return IsBetween(text, 1, 31); }
bool LocalizationConvert::IsFarsiMonth(const QString& text) { return IsBetween(text, 1, 12); }
bool LocalizationConvert::IsFarsiYear(const QString& text) { return text.size() == 4 && IsBetween(text, 1001, 9999); }

QString LocalizationConvert::EnCodeToFarsiDate(const QString& year, const QString& month, const QString& day) {
    if (!IsFarsiYear(year) || !IsFarsiMonth(month) || !IsFarsiDay(day)) return {};
    QString text = UpperAscii(ProcessFormat().shortDateFormat);
    return text.replace(u"DD"_s, PadWithZeros(day.toInt(), 2))
        .replace(u"MM"_s, PadWithZeros(month.toInt(), 2))
        .replace(u"YYYY"_s, year);
}

TDateTime LocalizationConvert::EnCodeToLocalDate(const QString& year, const QString& month, const QString& day) {
    if (!IsIranian())
        return IsValidDate(year.toInt(), month.toInt(), day.toInt())
                   ? EncodeDate(year.toInt(), month.toInt(), day.toInt())
                   : 0;
    try {
        const QString text = EnCodeToFarsiDate(year, month, day);
        return text.isEmpty() ? 0 : StrFarsiToDate(text);
    } catch (const Exception&) {
        return 0;
    }
}

bool LocalizationConvert::IsItTrueLocalDate(const QString& year, const QString& month, const QString& day) {
    return EnCodeToLocalDate(year, month, day) > 0;
}

TDateTime LocalizationConvert::RecodeLocalDate_Day(int day, TDateTime date) {
    return EnCodeToLocalDate(GetLocalYearFromDateTime(date), GetLocalMonthFromDateTime(date), QString::number(day));
}

// --- Months, quarters and years ---

int LocalizationConvert::GetLastDayOfMonth(const QString& year, const QString& month) {
    int last = 24;
    while (last < 31 && IsItTrueLocalDate(year, month, QString::number(last + 1))) ++last;
    return last;
}

int LocalizationConvert::GetLastDayOfMonth(TDateTime date) {
    return int(GetLastDayDateOfMonth(date) - GetFirstDayDateOfMonth(date)) + 1;
}

TDateTime LocalizationConvert::GetFirstDayDateOfMonth(TDateTime date) { return FirstDayOf(MonthOf(date)); }
TDateTime LocalizationConvert::GetLastDayDateOfMonth(TDateTime date) { return LastDayOf(MonthOf(date)); }

TDateTime LocalizationConvert::GetFirstDayOfTerm(int term, TDateTime date) {
    return FirstDayOf({MonthOf(date).year, 3 * term - 2});
}
TDateTime LocalizationConvert::GetLastDayOfTerm(int term, TDateTime date) {
    return LastDayOf({MonthOf(date).year, 3 * term});
}

int LocalizationConvert::DateToDBMonth(TDateTime date) { return FarsiMonthToDBMonth(MonthOf(date).month); }

int LocalizationConvert::FarsiDateToDBMonth(const QString& text) {
    if (IsIranian()) RequireInDateFormat(u"mm");
    return FarsiMonthToDBMonth(ReadDatePart(text, u"mm"));
}

int LocalizationConvert::FarsiMonthToDBMonth(int month) {
    if (!IsIranian()) return month;
    return month >= 1 && month <= 12 ? (month + 2) % 12 + 1 : 0;
}

int LocalizationConvert::DBMonthToFarsiMonth(int month) {
    if (!IsIranian()) return month;
    if (month < 1 || month > 12)
        RaiseWarning(u"LocalizationConvert.MonthToFarsiMonth\r\n%1 ay kodu için çevrim hatası"_s.arg(month));
    return (month + 8) % 12 + 1;
}

TDateTime LocalMonthStartDate(int firstMonth, TDateTime date) {
    LocalMonth first = FirstMonthOfFinancialYear(firstMonth);
    const TDateTime start = FirstDayOf(first);
    if (date <= EmptyDate || date >= start) return start;
    --first.year;
    return FirstDayOf(first);
}

TDateTime LocalMonthEndDate(int firstMonth) {
    LocalMonth next = FirstMonthOfFinancialYear(firstMonth);
    ++next.year;
    return FirstDayOf(next) - 1;
}
