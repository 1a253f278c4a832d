/*
 * Turns partly typed or pasted dates into the process's date format. CompletedDate() works letter
 * by letter on the mask's text, while PasteDate() parses the clipboard as a whole and writes the
 * result through the edit's selection.
 */
#include "framework/controls/typed_date.h"

#include <algorithm>

#include "platform/controls/clipboard.h"
#include "platform/controls/mask_edit.h"
#include "platform/runtime/clock.h"
#include "platform/runtime/date_time.h"
#include "platform/runtime/exceptions.h"

namespace {

std::optional<TDateTime> ParsePastedDate(QString text) {
    // ISO comes first, because the replacement below would turn its hyphens into the process's
    // separator.
    if (const auto date = IsoToDate(text)) return date;
    for (const QChar separator : u"/-"_s) text.replace(separator, ProcessFormat().dateSeparator);
    return ParseDate(text);
}

// Lets ParseDate() choose the century: the two digits take the place of 2000 in the text of 1
// January 2000, and the year is read back with four digits.
QString CompleteYear(const QString& lastDigits, qsizetype yearAt) {
    QString firstOfYear = DateToText(EncodeDate(2000, 1, 1));
    firstOfYear.replace(yearAt, 4, lastDigits);
    return QString::number(DecodeDate(ParseDate(firstOfYear).value()).year);
}

}  // namespace

QString CompletedDate(QString text) {
    constexpr QChar blank = u'_';
    const qsizetype yearAt = ProcessFormat().shortDateFormat.indexOf(u"yyyy"_s, 0, Qt::CaseInsensitive);
    const QString year = yearAt < 0 ? QString() : text.mid(yearAt, 4);
    // "20__" is begun, but "____" and "2012" are not.
    const bool isBegun = year.endsWith(blank) && !year.startsWith(blank);
    const QString today = DateToText(Today());
    // Fills blanks from the same place in today's text. A begun year keeps its blanks, or "19__"
    // would borrow the last digits of this year.
    for (qsizetype i = 0; i < std::min(text.size(), today.size()); ++i)
        if (text[i] == blank && !(isBegun && i >= yearAt && i < yearAt + 4)) text[i] = today[i];
    if (isBegun && year.indexOf(blank) == 2) text.replace(yearAt, 4, CompleteYear(year.first(2), yearAt));
    return text;
}

void PasteDate(TCustomMaskEdit& edit) {
    const QString pasted = Clipboard().AsText().trimmed();
    if (pasted.isEmpty()) return;
    const std::optional<TDateTime> date = ParsePastedDate(pasted);
    // Digits that form no date, such as a day alone, replace only the selection.
    const bool isPart = std::all_of(pasted.begin(), pasted.end(), [](QChar letter) { return letter.isDigit(); });
    if (!date && !isPart) throw EConvertError(u"'%1' geçerli bir tarih değil"_s.arg(pasted));
    if (date) edit.SelectAll();
    edit.SetSelText(date ? DateToText(*date) : pasted);
}
