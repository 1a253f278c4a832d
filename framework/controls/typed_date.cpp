#include "framework/controls/typed_date.h"

#include <algorithm>

#include "platform/controls/clipboard.h"
#include "platform/controls/mask_edit.h"
#include "platform/runtime/date_time.h"
#include "platform/runtime/exceptions.h"

namespace {

std::optional<TDateTime> DateIn(QString text) {
    if (const auto date = IsoToDate(text)) return date;
    for (const QChar separator : u"/-"_s) text.replace(separator, ProcessFormat().dateSeparator);
    return ParseDate(text);
}

}  // namespace

void PasteDate(TCustomMaskEdit& edit) {
    const QString pasted = Clipboard().AsText().trimmed();
    if (pasted.isEmpty()) return;
    const std::optional<TDateTime> date = DateIn(pasted);
    const bool isPart = std::all_of(pasted.begin(), pasted.end(), [](QChar letter) { return letter.isDigit(); });
    if (!date && !isPart) throw EConvertError(u"'%1' geçerli bir tarih değil"_s.arg(pasted));
    if (date) edit.SelectAll();
    edit.SetSelText(date ? DateToText(*date) : pasted);
}
