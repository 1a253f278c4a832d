/*
 * Runs an edit for texts and numbers, in which a number can be regrouped while the user types.
 * KeyDown and KeyPress drop what the field's type refuses and note the old text of a number in
 * before_, from which Undo restores it. Format rewrites the text and depends on Decimal, which
 * Loaded settles, and on focused_, which Enter and Exit switch. Exit checks the value before it
 * formats it and reports the end of the entry.
 */
#include "framework/controls/zel_edit.h"

#include "framework/foundation/amounts.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/number_formats.h"
#include "platform/runtime/exceptions.h"
#include "platform/runtime/rounding.h"

namespace {

const ClassRegistration<TZelEdit> registration;

constexpr QChar Backspace(8), Paste(22), Cut(24), Escape(27);
constexpr double LargestByte = 255;

int UsualLength(TZelEdit::TTypeOfField type) {
    switch (type) {
        case TZelEdit::taByte: return 3;
        case TZelEdit::taChar: return 1;
        case TZelEdit::taDouble: return 24;
        case TZelEdit::taInteger: return 7;
        default: return 0;
    }
}

}  // namespace

void TZelEdit::Loaded() {
    if (TypeOfField != taDouble) Decimal = 0;
    if (TypeOfField != taDouble && TypeOfField != taInteger) Comma = false;
    TCustomMaskEdit::Loaded();
    // A length that is already set wins. With 0, a taInteger edit gets 7 characters and a taString
    // edit stays at 0.
    if (MaxLength() == 0) SetMaxLength(UsualLength(TypeOfField));
    hidesZeroDecimals_ = GetControlZDSDecimalKind(this) != 0;
    if (ZDSType == zdstNone) return;
    if (const auto decimals = GetControlZDSValues(this)) Decimal = quint8(decimals->at(size_t(ZDSType)));
}

QString TZelEdit::Text() const { return IsMasked() ? EditText() : TCustomMaskEdit::Text(); }

void TZelEdit::SetText(const QString& text) {
    if (text == Text()) return;
    TCustomMaskEdit::SetText(text);
    FormatIfGrouped();
}

double TZelEdit::AsFloat() const { return TextToFloat(Text()); }
int TZelEdit::AsInteger() const { return int(Truncate(AsFloat())); }

void TZelEdit::Format() {
    const QString text = Text();
    if (!IsNumberText(text)) return;  // a lone minus may still get digits; other text is refused on leaving the edit
    const NumberLook look{Decimal > 0 ? Decimal : TypedNumber::AnyDecimals, hidesZeroDecimals_, focused_};
    // The base class sets the text, because this class's SetText would call Format again.
    TCustomMaskEdit::SetText(look.Format(TextToFloat(text)));
}

void TZelEdit::FormatIfGrouped() {
    if (!IsGrouped()) return;
    Format();
    MoveCaretToEnd(*this);
}

bool TZelEdit::HandleWidgetEvent(QEvent& event) {
    return TCustomMaskEdit::HandleWidgetEvent(event) || (IsGrouped() && HandleNumberKey(*this, event));
}

int TZelEdit::Decimals() const {
    // The type is tested first, because Loaded can put the user's setting into Decimal for other
    // types too.
    if (TypeOfField != taDouble || (ZDSType != zdstNone && Decimal == 0)) return 0;
    return Decimal > 0 ? Decimal : TypedNumber::AnyDecimals;
}

bool TZelEdit::RefusesInNumber(QChar key) const {
    // Escape is not in this list, so a number edit swallows it instead of restoring the last
    // value.
    const bool belongs = (key >= u'0' && key <= u'9') || key == u'-' || key == ProcessFormat().decimalSeparator ||
                         key == Backspace || key == Paste || key == Cut;
    return !belongs || TypedNumber(*this).Refuses(key, Decimals());
}

void TZelEdit::KeyPress(QChar& key) {
    TCustomMaskEdit::KeyPress(key);
    const QChar typed = key;
    if (ReadOnly()) key = QChar();
    if (key.isNull()) return;
    if (!IsNumber()) {
        if (key != Escape) return;
        if (lastValue_.IsKept()) SetText(lastValue_.Text());
        SelectAll();
        key = QChar();
        return;
    }
    if (RefusesInNumber(key)) key = QChar();
    // A plus does not belong to a number, so key is already empty here and typed must be tested
    // instead. A read-only edit has returned before this.
    if (typed == u'+' && TypeOfField == taDouble) {
        RememberForUndo();
        AppendThreeZeros(*this);
    }
    if (!key.isNull()) RememberForUndo();
}

void TZelEdit::KeyDown(quint16& key, TShiftState shift) {
    TCustomMaskEdit::KeyDown(key, shift);
    if (key == Key::Delete && ReadOnly()) key = Key::None;
    // Delete brings no character to KeyPress, so the old text is noted here.
    if (key == Key::Delete) RememberForUndo();
    if (!ReadOnly() && lastValue_.IsRecalledBy(key, shift)) {
        SetText(lastValue_.Text());
        GoToNextControl(*this);
    }
    // These shortcuts are handled here, because number edits refuse their letters and read-only edits refuse all
    // letters.
    if (!shift.ctrl || shift.alt || shift.shift) return;
    if (key == 'C')
        CopyToClipboard();
    else if (key == 'A')
        SelectAll();
    else if (key == 'Z' && !ReadOnly())
        Undo();
    else
        return;
    key = Key::None;
}

void TZelEdit::PasteFromClipboard() {
    if (ReadOnly()) return;
    if (!IsNumber()) return TCustomMaskEdit::PasteFromClipboard();
    RememberForUndo();
    PasteNumber(*this);
    FormatIfGrouped();
}

void TZelEdit::CutToClipboard() {
    RememberForUndo();
    TCustomMaskEdit::CutToClipboard();
    if (IsGrouped()) GroupThousands(*this);
}

void TZelEdit::RememberForUndo() {
    // The same text twice in a row is kept once, so two calls before one change cost one undo
    // step.
    if (IsNumber() && (before_.isEmpty() || before_.last() != Text())) before_.append(Text());
}

// A number is rewritten while it is typed, and the edit's own undo would count each rewriting as a change. So numbers
// have their own list of texts to restore.
void TZelEdit::Undo() {
    if (!IsNumber()) return TCustomMaskEdit::Undo();
    while (!before_.isEmpty()) {
        const QString text = before_.takeLast();
        // An entry can equal the shown text if the noted key changed nothing. With "1" and "12" in
        // the list and "12" shown, "12" is skipped and "1" restored.
        if (text == Text()) continue;
        TCustomMaskEdit::SetText(text);
        break;
    }
    MoveCaretToEnd(*this);
}

void TZelEdit::Enter() {
    focused_ = true;
    before_.clear();
    TCustomMaskEdit::Enter();
}

void TZelEdit::Exit() {
    DoBeforeExitHook();
    // A mask without input is kept as an empty text, not as its literal characters. This comes
    // before the checks, so a value that they refuse is kept as well.
    lastValue_.Keep(IsMasked() && IsBlank() ? QString() : Text());
    if (IsNumber() && !IsMasked() && Modified()) PlainNumber(Text());  // raises an error if it is no number
    const bool fits = TypeOfField != taByte || (AsFloat() >= 0 && AsFloat() <= LargestByte);
    // For 256 in a taByte edit the method ends here: focused_ stays true, and neither DoExit nor
    // the last hook runs.
    if (!fits) RaiseWarning(u"Bu alana 0 ile 255 arasında bir sayı giriniz."_s);
    // Must change before FormatIfGrouped, because Format passes focused_ on to the number's look.
    focused_ = false;
    CheckCursor();
    FormatIfGrouped();
    DoExit();
    DoAfterExitHook();
}

void TZelEdit::EnabledChanged() {
    TCustomMaskEdit::EnabledChanged();
    EnableLabelOf(*this);
}

#include "moc_zel_edit.cpp"
