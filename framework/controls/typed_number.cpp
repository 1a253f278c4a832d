/*
 * Shows thousand separators in an edit while its keys work on the bare number. HandleNumberKey()
 * takes the separators out, gives the key to the line edit and has GroupThousands() put them back.
 * Both write through SetTextSilently(), which keeps the caret, the selection and the modified
 * mark. TypedNumber judges a single key, while NumberLook and PasteNumber() deal with whole
 * numbers.
 */
#include "framework/controls/typed_number.h"

#include <QKeyEvent>
#include <QLineEdit>
#include <QSignalBlocker>
#include <cmath>

#include "framework/foundation/amounts.h"
#include "platform/controls/clipboard.h"
#include "platform/controls/edit.h"
#include "platform/controls/key_numbers.h"
#include "platform/runtime/exceptions.h"
#include "platform/runtime/grouped_number.h"
#include "platform/runtime/number_text.h"

namespace {

[[noreturn]] void RefuseAsNumber(const QString& text) {
    throw EConvertError(u"'%1' geçerli bir sayı değil"_s.arg(text));
}

// The cast is not checked, so the edit's widget must be a QLineEdit.
QLineEdit& Line(const TCustomEdit& edit) { return static_cast<QLineEdit&>(*edit.Widget()); }

// Changes only the separators. The number stays the same, so no change event is fired.
void SetTextSilently(TCustomEdit& edit, const QString& text) {
    QLineEdit& line = Line(edit);
    const QString before = line.text();
    if (text == before) return;
    const QChar separator = ProcessFormat().thousandSeparator;
    // Counts the letters before the old place without separators and walks through the new text
    // until as many have passed. The end of 1234 is place 4 and becomes place 5 in 1.234.
    const auto newPositionOf = [&](int place) {
        qsizetype digits = place - before.first(place).count(separator);
        int position = 0;
        for (; digits > 0; ++position) digits -= text[position] != separator;
        return position;
    };
    const int caret = line.cursorPosition();
    // The sum of both ends minus the caret is the end where the caret is not: for a selection from
    // 2 to 5 with the caret at 2, this gives 5.
    const int otherEnd = line.hasSelectedText() ? line.selectionStart() + line.selectionEnd() - caret : caret;
    const bool modified = line.isModified();
    const QSignalBlocker unchanged(line);
    edit.TCustomEdit::SetText(text);  // the edit's own SetText might format the number
    line.setCursorPosition(newPositionOf(otherEnd));
    // Marks from the fixed end towards the caret, backwards if the count is negative, so that
    // Shift and an arrow key go on from the right end.
    line.cursorForward(true, newPositionOf(caret) - newPositionOf(otherEnd));
    // Setting a line edit's text clears its modified mark, so the mark is put back last.
    line.setModified(modified);
}

QString RemoveThousandSeparators(QString text) { return text.remove(ProcessFormat().thousandSeparator); }

}  // namespace

void GroupThousands(TCustomEdit& edit) {
    QString text = RemoveThousandSeparators(edit.Text());
    const qsizetype point = text.indexOf(ProcessFormat().decimalSeparator);
    // Goes from right to left, so that an insertion does not shift the places still to come. The
    // bound keeps a separator from following the minus: -123 stays as it is, and -1234 becomes
    // -1.234.
    for (qsizetype place = (point < 0 ? text.size() : point) - 3; place > text.lastIndexOf(u'-') + 1; place -= 3)
        text.insert(place, ProcessFormat().thousandSeparator);
    SetTextSilently(edit, text);
}

bool HandleNumberKey(TCustomEdit& edit, QEvent& event) {
    if (event.type() != QEvent::KeyPress) return false;
    const auto& key = static_cast<const QKeyEvent&>(event);
    // Copy is left out so that the separators are still in the text when it is copied.
    if (KeyNumberOf(key) == Key::Tab || key.matches(QKeySequence::Copy)) return false;
    SetTextSilently(edit, RemoveThousandSeparators(edit.Text()));
    // A direct call of event() passes by the event filters, so the key cannot come back here
    // through one.
    Line(edit).event(&event);
    GroupThousands(edit);
    return true;
}

TypedNumber::TypedNumber(const TCustomEdit& edit)
    : text_(edit.Text().remove(edit.SelStart(), edit.SelLength())),
      caret_(edit.SelStart()),
      pointAt_(text_.indexOf(ProcessFormat().decimalSeparator)) {}

bool TypedNumber::Refuses(QChar key, int decimals) const {
    if (key == ProcessFormat().decimalSeparator) return decimals == 0 || pointAt_ >= 0;
    if (key == u'-') return caret_ > 0 || text_.contains(u'-');
    const bool isDigit = key >= u'0' && key <= u'9';
    // With 2 decimals, 12,34 has 3 letters from the comma on and takes no further digit behind it,
    // while 12,3 has 2 and does. Digits before the comma are not limited, and neither are decimals
    // if `decimals` is AnyDecimals.
    return isDigit && decimals > 0 && pointAt_ >= 0 && caret_ > pointAt_ && text_.size() - pointAt_ > decimals;
}

void AppendThreeZeros(TCustomEdit& edit) {
    edit.SetText(edit.Text() + u"000"_s);
    MoveCaretToEnd(edit);
}

void MoveCaretToEnd(TCustomEdit& edit) { edit.SetSelStart(int(edit.Text().size())); }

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
    // Each turn asks for one more zero at the end than were dropped so far. With 8 decimals,
    // 1,12500000 stops at 3, and 150,00000000 stops at the lower bound of 2.
    int shown = decimals;
    while (shown > ofMoney && all.endsWith(QString(decimals - shown + 1, u'0'))) --shown;
    return shown;
}

bool IsNumberText(const QString& text) { return ParseFloat(RemoveThousandSeparators(text)).has_value(); }

QString PlainNumber(const QString& text) {
    if (!text.trimmed().isEmpty() && !IsNumberText(text)) RefuseAsNumber(text);
    return FloatToText(TextToFloat(text));
}

void PasteNumber(TCustomEdit& edit) {
    const QString pasted = Clipboard().AsText().trimmed();
    if (pasted.isEmpty()) return;
    const QString whole = edit.Text().replace(edit.SelStart(), edit.SelLength(), pasted);
    // PlainNumber() removes separators wherever they stand. Without this check a pasted 1.5 would
    // become 15 where the dot separates thousands.
    if (!IsGroupedByThousands(pasted)) RefuseAsNumber(pasted);
    const QString number = PlainNumber(whole);
    // The length is counted without separators, and a MaxLength of 0 sets no limit.
    if (edit.MaxLength() > 0 && number.size() > edit.MaxLength()) RefuseAsNumber(whole);
    // The edit is touched only after all checks have passed. Replacing the selection, unlike
    // setting the text, lets undo bring the old number back.
    edit.SelectAll();
    edit.SetSelText(number);
}
