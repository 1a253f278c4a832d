#include "framework/foundation/calendar.h"

#include "framework/foundation/basis_class.h"
#include "framework/foundation/host_library.h"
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
