/*
 * Adapts a database edit to the type of its field: numbers get thousand separators, dates are
 * completed, and the last value can be recalled. The constructor wraps the link's two handlers, so
 * that showing a field also formats it and writing a number removes the separators again. focused_
 * decides which form a number has: plain while the user types, grouped otherwise. Enter and Exit
 * switch it, and Exit also depends on the order of its steps.
 */
#include "framework/controls/dbn_edit.h"

#include <cmath>

#include "framework/controls/control_text.h"
#include "framework/controls/farsi_input.h"
#include "framework/controls/typed_date.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/number_formats.h"
#include "framework/foundation/thread_session.h"
#include "platform/runtime/exceptions.h"

namespace {

const ClassRegistration<TDBNEdit> registration;

bool IsDate(const TField* field) { return field && (field->DataType == ftDate || field->DataType == ftDateTime); }

}  // namespace

TDBNEdit::TDBNEdit(TComponent* owner) : TDBEdit(owner) {
    // The captures take the inherited handlers before the assignments replace them. The wrapper
    // runs the inherited one first, since the text must be there before it can be grouped.
    link_->OnDataChange = [this, show = link_->OnDataChange] {
        show();
        LimitLength();
        GroupShownNumber();
    };
    link_->OnUpdateData = [this, write = link_->OnUpdateData] {
        if (IsNumber())
            Field()->SetAsString(Text().remove(ProcessFormat().thousandSeparator));
        else
            write();
    };
    if (!TFarsiInput::IsNeeded()) return;
    auto* const local = new TFarsiInput(this);
    local->HoldsDate = [this] { return IsDate(Field()); };
    local->OnGetWinCtrlText = [this](QString& text) { text = Field()->DisplayText(); };
    local->OnSetWinCtrlText = [this](TDateTime date) {
        if (link_->Edit()) Field()->SetAsDateTime(date);
    };
}

void TDBNEdit::Loaded() {
    TDBEdit::Loaded();
    hidesZeroDecimals_ = GetControlZDSDecimalKind(this) != 0;
    if (ZDSType != zdstNone) decimals_ = GetControlZDSValues(this).value_or(decimals_);
    // The decimal places are known only now, so the field is shown once more.
    link_->Reset();
}

bool TDBNEdit::IsNumber() const {
    const TField* const field = Field();
    return field && (field->DataType == ftSmallint || field->DataType == ftInteger || field->DataType == ftFloat);
}

bool TDBNEdit::IsGregorianDate() const {
    // Without a session the date counts as Gregorian.
    return IsDate(Field()) && !(ThreadSession && ThreadSession->ZelvarCulture() == ncIran);
}

void TDBNEdit::LimitLength() {
    const TField* const field = Field();
    // A limit that is already set stays. Otherwise six characters hold the longest smallint,
    // "-32768", and a date gets the length of its format, such as 10 for "dd.mm.yyyy".
    if (MaxLength() != 0 || !field) return;
    SetMaxLength(field->DataType == ftSmallint ? 6
                 : field->DataType == ftFloat  ? 28
                 : field->DataType == ftDate   ? int(ProcessFormat().shortDateFormat.size())
                                               : field->DisplayWidth());
}

// Enters the text as the user would, which also puts the record into editing.
void TDBNEdit::EnterText(const QString& text) {
    if (Field() && !link_->Edit()) return;
    SetText(text);
}

// The navigator's button also calls this when there is no last value yet. The record then keeps its value.
void TDBNEdit::SonDegerYaz() {
    if (lastValue_.IsKept()) EnterText(lastValue_.Text());
    GoToNextControl(*this);
}

void TDBNEdit::KeyDown(quint16& key, TShiftState shift) {
    TDBEdit::KeyDown(key, shift);
    const TField* const field = Field();
    if (!field) return;
    // Space empties a date whose whole text is selected. Otherwise it separates day, month and year.
    const bool isMarked = SelLength() > 0 && SelLength() == EditText().size();
    if (key == Key::Space && field->DataType == ftDateTime && isMarked && link_->Edit()) {
        Field()->SetAsDateTime(EmptyDate);
        SelectAll();
    }
    if (key == Key::Down && shift.ctrl) ShowQuickViewOf(Text(), field);
    if (lastValue_.IsRecalledBy(key, shift)) SonDegerYaz();
}

void TDBNEdit::KeyPress(QChar& key) {
    TDBEdit::KeyPress(key);
    if (!IsNumber()) return;
    // A minus is accepted only at the start of the text.
    if (key == u'-' && SelStart() > 0) key = QChar();
    if (key != u'+') return;
    // The plus itself never enters a number. In a float field that may be changed it appends three
    // zeros, so "12" becomes "12000" wherever the caret is.
    key = QChar();
    if (Field()->DataType != ftFloat || ReadOnly()) return;
    EnterText(Text() + u"000"_s);
    MoveCaretToEnd(*this);
}

QString TDBNEdit::FormatNumber(double value) const {
    // ZDSType takes precedence over the mask; with neither, the number keeps the decimals it has.
    if (ZDSType != zdstNone) return FormatFloatText(value, decimals_[size_t(ZDSType)], hidesZeroDecimals_);
    if (!numberMask_.isEmpty()) return FormatFloat(numberMask_, value);
    return FormatFloatText(value, TypedNumber::AnyDecimals);
}

// Adds thousand separators to a number, but not while the edit has the focus.
void TDBNEdit::GroupShownNumber() {
    if (!focused_ && IsNumber() && IsNumberText(Text())) SetText(FormatNumber(TextToFloat(Text())));
}

void TDBNEdit::Change() {
    TDBEdit::Change();
    GroupShownNumber();
}

void TDBNEdit::PasteFromClipboard() {
    if (ReadOnly()) return;
    if (IsNumber()) return PasteNumber(*this);
    IsGregorianDate() ? PasteDate(*this) : TDBEdit::PasteFromClipboard();
}

void TDBNEdit::Enter() {
    focused_ = true;
    TField* const field = Field();
    if (field && field->DataType == ftDateTime) {
        const TDateTime date = field->AsDateTime();
        // The whole part of a date value is its day and the fraction its time: 45000.75 becomes
        // 45000. Edit() is tested last, so a date without a time does not put the record into
        // editing.
        if (date > 0 && date != std::trunc(date) && link_->Edit()) field->SetAsDateTime(std::trunc(date));
    }
    TDBEdit::Enter();
}

// An empty date stays empty: a date that nobody typed must not come into the record.
void TDBNEdit::CompleteDate() {
    if (!IsGregorianDate() || IsBlank() || !IsMasked()) return;
    // The digits are aligned first; only if a "_" then still marks an unfilled place is the date
    // completed.
    AlignDigits();
    if (EditText().contains(u'_')) SetText(CompletedDate(EditText()));
}

void TDBNEdit::ConfirmCentury() {
    if (!IsGregorianDate()) return;
    TDateTime date = Field()->AsDateTime();
    if (ConfirmCenturyOfDate(date)) Field()->SetAsDateTime(date);
}

void TDBNEdit::Exit() {
    DoBeforeExitHook();
    CompleteDate();
    // Taken before the inherited Exit, which can show the text anew in its grouped form. The
    // recalled value is thus what the user typed.
    const QString typed = IsMasked() && IsBlank() ? QString() : Text();  // an empty date still has its separators
    // Must be cleared before the inherited Exit, or GroupShownNumber would leave the number plain.
    focused_ = false;
    TDBEdit::Exit();
    lastValue_.Keep(typed);
    // Reads the date from the field, so it has to follow the inherited Exit, which writes the
    // typed text there.
    ConfirmCentury();
    DoAfterExitHook();
}

void TDBNEdit::SetIsKVKKAnonim(bool anonymised) {
    // Set before SetEnabled, because EnabledChanged looks at it.
    anonymised_ = anonymised;
    SetEnabled(!anonymised);
}

void TDBNEdit::EnabledChanged() {
    TDBEdit::EnabledChanged();
    // Other code cannot enable an anonymised edit: it is disabled again at once. That calls this
    // method a second time, now with Enabled() false, so it goes on to the label and ends.
    if (anonymised_ && Enabled()) return SetEnabled(false);
    EnableLabelOf(*this);
}

#include "moc_dbn_edit.cpp"
