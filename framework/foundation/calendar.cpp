#include "framework/foundation/calendar.h"

#include "framework/foundation/basis_class.h"
#include "framework/foundation/host_library.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/thread_session.h"

namespace {

bool IsRightToLeftIn(TZelvarCulture culture) {
    return ThreadSession && ThreadSession->RightToLeft() && ThreadSession->ZelvarCulture() == culture;
}

// What stands where the short date format has that part; 0 when it has none or no number is there.
int PartOf(const QString& text, QStringView part) {
    const qsizetype at = ProcessFormat().shortDateFormat.indexOf(part, 0, Qt::CaseInsensitive);
    return at < 0 ? 0 : text.mid(at, part.size()).toInt();
}

bool IsIranian() { return ThreadSession && ThreadSession->ZelvarCulture() == ncIran; }

struct LocalMonth {
    int year = 0;
    int month = 0;
};

LocalMonth MonthOf(TDateTime date) {
    const DateParts parts = DecodeDate(date);
    if (!IsIranian()) return {parts.year, parts.month};
    const QString text = LocalizationConvert::DateToLocalStr(date);
    return {PartOf(text, u"yyyy"), PartOf(text, u"mm")};
}

TDateTime FirstDayOf(LocalMonth month) {
    if (!IsIranian()) return EncodeDate(month.year, month.month, 1);
    QString text = ProcessFormat().shortDateFormat.toUpper();
    text.replace(u"DD"_s, u"01"_s);
    text.replace(u"MM"_s, u"%1"_s.arg(month.month, 2, 10, QChar(u'0')));
    text.replace(u"YYYY"_s, u"%1"_s.arg(month.year, 4, 10, QChar(u'0')));
    return LocalizationConvert::StrFarsiToDate(text);
}

// Where the financial year with the entry date begins.
LocalMonth FinancialYear(int firstMonth) {
    const int first = firstMonth >= 1 && firstMonth <= 12 ? firstMonth : 1;
    const LocalMonth entry = MonthOf(Session().Ent_Kayit_Tar());
    return {entry.month < first ? entry.year - 1 : entry.year, first};
}

}  // namespace

std::optional<TDateTime> DataCheck::Date(const QString& text) {
    QString parted = text.trimmed();
    if (parted.endsWith(ProcessFormat().dateSeparator)) parted.chop(1);
    return parted.count(ProcessFormat().dateSeparator) == 2 ? ParseDate(text) : std::nullopt;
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
    const int day = PartOf(text, u"dd"), month = PartOf(text, u"mm"), year = PartOf(text, u"yyyy");
    return day >= 1 && day <= 31 && month >= 1 && month <= 12 && year > 1000;
}

int LocalizationConvert::DateToDBMonth(TDateTime date) { return FarsiMonthToDBMonth(MonthOf(date).month); }

int LocalizationConvert::FarsiDateToDBMonth(const QString& text) {
    const QString& format = ProcessFormat().shortDateFormat;
    if (IsIranian() && !format.contains(u"mm"_s, Qt::CaseInsensitive))
        RaiseWarning(u"Tarih çevirim işleminde hata oluştu\r\n"_s + format + u" değeri çevrim için uygun değil"_s);
    return FarsiMonthToDBMonth(PartOf(text, u"mm"));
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
    LocalMonth first = FinancialYear(firstMonth);
    const TDateTime start = FirstDayOf(first);
    if (date <= EmptyDate || date >= start) return start;
    --first.year;
    return FirstDayOf(first);
}

TDateTime LocalMonthEndDate(int firstMonth) {
    LocalMonth next = FinancialYear(firstMonth);
    ++next.year;
    return FirstDayOf(next) - 1;
}
