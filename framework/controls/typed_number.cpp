#include "framework/controls/typed_number.h"

#include <cmath>

#include "framework/foundation/amounts.h"
#include "platform/controls/edit.h"
#include "platform/runtime/number_text.h"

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

QString PlainNumber(const QString& text) { return FloatToText(TextToFloat(text)); }
