#include "framework/controls/db_number.h"

#include "framework/controls/typed_number.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/number_formats.h"
#include "platform/runtime/exceptions.h"
#include "platform/runtime/rounding.h"

namespace {

const ClassRegistration<TDBNumber> registration;

constexpr QChar Backspace(8), Cut(24), Escape(27);

}  // namespace

TDBNumber::TDBNumber(TComponent* owner) : TCustomMaskEdit(owner) {
    SetAlignment(taRightJustify);
    link_->OnDataChange = [this] { ShowField(); };
    link_->OnUpdateData = [this] {
        ValidateEdit();
        Field()->SetAsString(PlainNumber(Text()));
    };
}

double TDBNumber::AsFloat() const { return TextToFloat(Text()); }
int TDBNumber::AsInteger() const { return int(Truncate(AsFloat())); }

void TDBNumber::Loaded() {
    TCustomMaskEdit::Loaded();
    RemoveLengthLimit();
    hidesZeroDecimals_ = GetControlZDSDecimalKind(this) != 0;
    if (ZDSType != zdstNone)
        if (const auto decimals = GetControlZDSValues(this)) Decimal = quint8(decimals->at(size_t(ZDSType)));
    ShowFieldAgain();
}

void TDBNumber::SetDataField(const QString& name) {
    RemoveLengthLimit();
    DataBound::SetDataField(name);
}

// Removes a maximum length that equals the size of a text field: it would leave no room for thousand separators.
void TDBNumber::RemoveLengthLimit() {
    const TField* const field = Field();
    if (MaxLength() > 0 && field && field->IsText() && field->Size == MaxLength()) SetMaxLength(0);
}

int TDBNumber::Decimals() const { return Decimal > 0 || ZDSType != zdstNone ? Decimal : TypedNumber::AnyDecimals; }

void TDBNumber::ShowField() {
    TCustomMaskEdit::SetReadOnly(!link_->CanModify());
    const QString text = Field() ? Field()->DisplayText() : QString();
    if (text == shown_ && link_->Editing()) return;  // the field has not changed, so the typed text stays
    shown_ = text;
    SetText(text);
    Format();
    if (AutoSelect && Focused() && !link_->Editing()) SelectAll();  // typing then replaces the new record's value
}

void TDBNumber::ShowFieldAgain() {
    shown_ = QString(QChar());  // no field has this text, so ShowField shows its text again
    link_->Reset();
}

void TDBNumber::Format() {
    const QString text = Text();
    if (!IsNumberText(text)) return;  // a lone minus may still get digits; other text is refused on leaving the edit
    SetText(NumberLook{Decimals(), hidesZeroDecimals_, focused_}.Format(TextToFloat(text)));
}

bool TDBNumber::HandleWidgetEvent(QEvent& event) {
    return TCustomMaskEdit::HandleWidgetEvent(event) || HandleNumberKey(*this, event);
}

void TDBNumber::EnterText(const QString& text) {
    if (Field() && !link_->Edit()) return;
    SetText(text);
}

void TDBNumber::KeyDown(quint16& key, TShiftState shift) {
    TCustomMaskEdit::KeyDown(key, shift);
    if (key == Key::Delete || (key == Key::Insert && shift.shift)) link_->Edit();
    // The number is rewritten while it is typed, so the edit's own undo has nothing to restore. Ctrl+Z shows the
    // field's value again instead.
    if (key == 'Z' && shift.ctrl && !shift.alt && !shift.shift) {
        ShowFieldAgain();
        SelectAll();
        key = Key::None;
    }
    if (!lastValue_.IsRecalledBy(key, shift)) return;
    EnterText(lastValue_.Text());
    GoToNextControl(*this);
}

void TDBNumber::KeyPress(QChar& key) {
    TCustomMaskEdit::KeyPress(key);
    if (key.isNull()) return;
    if (key == Escape) {
        ShowFieldAgain();
        key = QChar();
        return;
    }
    const bool isLetter = key >= u' ' && key <= u'\xFF';
    if ((isLetter && Field() && !Field()->IsValidChar(key)) || TypedNumber(*this).Refuses(key, Decimals())) {
        key = QChar();
        return;
    }
    if (key == u'+') {
        if (AsFloat() > 0 && !ReadOnly()) {
            EnterText(Text() + u"000"_s);
            Format();
        }
        key = QChar();
        return;
    }
    const bool edits = isLetter || key == Backspace || key == Cut;
    if (edits && Field() && !link_->Edit()) key = QChar();
}

void TDBNumber::PasteFromClipboard() {
    if (!link_->CanModify()) return;
    PasteNumber(*this);
    Format();
}

void TDBNumber::CutToClipboard() {
    if (!link_->Edit()) return;
    TCustomMaskEdit::CutToClipboard();
    GroupThousands(*this);
}

void TDBNumber::Change() {
    if (AcceptChange(*this)) TCustomMaskEdit::Change();
}

void TDBNumber::Enter() {
    focused_ = true;
    if (!link_->Modified()) ShowFieldAgain();  // a refused text stays there to be corrected
    TCustomMaskEdit::Enter();
}

void TDBNumber::Exit() {
    link_->UpdateRecord();
    focused_ = false;
    ShowFieldAgain();
    CheckCursor();
    DoExit();
}

void TDBNumber::DoExit() {
    TCustomMaskEdit::DoExit();
    lastValue_.Keep(Text());
}

void TDBNumber::EnabledChanged() {
    TCustomMaskEdit::EnabledChanged();
    EnableLabelOf(*this);
}

#include "moc_db_number.cpp"
