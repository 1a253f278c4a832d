#include "framework/controls/typed_number.h"

#include <cmath>

#include "framework/foundation/amounts.h"
#include "platform/controls/clipboard.h"
#include "platform/controls/edit.h"
#include "platform/runtime/exceptions.h"
#include "platform/runtime/grouped_number.h"
#include "platform/runtime/number_text.h"

namespace {

[[noreturn]] void RefuseAsNumber(const QString& text) {
    throw EConvertError(u"'%1' geçerli bir sayı değil"_s.arg(text));
}

}  // namespace

TypedNumber::TypedNumber(const TCustomEdit& edit)
    : text_(edit.Text().remove(edit.SelStart(), edit.SelLength())),
      caret_(edit.SelStart()),
      pointAt_(text_.indexOf(ProcessFormat().decimalSeparator)) {}

bool TypedNumber::Refuses(QChar key, int decimals) const {
    if (key == ProcessFormat().decimalSeparator) return decimals == 0 || pointAt_ >= 0;
    if (key == u'-') return caret_ > 0 || text_.contains(u'-');
    const bool isDigit = key >= u'0' && key <= u'9';
    return isDigit && decimals > 0 && IsBehindPoint() && text_.size() - pointAt_ > decimals;
}

bool TypedNumber::IsLeftAsTyped(QChar key) const {
    return key == ProcessFormat().decimalSeparator || key == u'-' || IsBehindPoint();
}

void AppendThousand(TCustomEdit& edit) {
    edit.SetText(edit.Text() + u"000"_s);
    MoveCaretToEnd(edit);
}

void MoveCaretToEnd(TCustomEdit& edit) { edit.SetSelStart(int(edit.Text().size())); }

int CaretAfterFormat(const QString& before, int caret, const QString& after) {
    if (caret >= before.size()) return int(after.size());
    const QChar separator = ProcessFormat().thousandSeparator;
    qsizetype digits = caret - before.first(caret).count(separator);
    int place = 0;
    for (; digits > 0 && place < after.size(); ++place) digits -= after[place] != separator;
    return place;
}

QString NumberLook::Format(double value) const {
    const bool isWhole = value == std::trunc(value);
    if (decimals == TypedNumber::AnyDecimals || (hidesZeroDecimals && isWhole)) return FormatFloatText(value, -1);
    return FormatFloatText(value, DecimalsWorthShowing(value, decimals), focused || hidesZeroDecimals);
}

int DecimalsWorthShowing(double value, int decimals) {
    constexpr int mostAlwaysShown = 4;
    constexpr int ofMoney = 2;
    if (decimals <= mostAlwaysShown) return decimals;
    const QString all = FormatFloatText(value, decimals);
    int shown = decimals;
    while (shown > ofMoney && all.endsWith(QString(decimals - shown + 1, u'0'))) --shown;
    return shown;
}

bool IsNumberText(QString text) { return ParseFloat(text.remove(ProcessFormat().thousandSeparator)).has_value(); }

QString PlainNumber(const QString& text) {
    if (!text.trimmed().isEmpty() && !IsNumberText(text)) RefuseAsNumber(text);
    return FloatToText(TextToFloat(text));
}

void PasteNumber(TCustomEdit& edit) {
    const QString pasted = Clipboard().AsText().trimmed();
    if (pasted.isEmpty()) return;
    const QString whole = edit.Text().replace(edit.SelStart(), edit.SelLength(), pasted);
    if (!IsGroupedByThousands(pasted)) RefuseAsNumber(pasted);
    const QString number = PlainNumber(whole);
    if (edit.MaxLength() > 0 && number.size() > edit.MaxLength()) RefuseAsNumber(whole);
    edit.SelectAll();
    edit.SetSelText(number);
}
