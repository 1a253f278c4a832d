/*
 * Lays an edit over a date control and keeps the two in step. Events of the control reach
 * FollowControl through the watcher, and it copies the position, the state and the date text to
 * the edit. In the other direction, leaving the edit runs StoreTypedDate, which parses the text,
 * writes the date to the control and raises the control's OnExit. Both directions share shown_,
 * the text last exchanged, to tell a new date from a mere repaint or an untouched edit.
 */
#include "framework/controls/farsi_input.h"

#include <QEvent>
#include <QWidget>

#include "framework/controls/zel_edit.h"
#include "framework/foundation/calendar.h"
#include "platform/components/guarded.h"
#include "platform/controls/date_time_picker.h"

namespace {
constexpr int DropDownWidth = 20;
}

// StoreTypedDate is called through the event first, so an error that it raises skips DoExit.
void TDateInput::Exit() {
    OnBeforeExit(this);
    DoExit();
}

// Updates the date input when its control is moved, resized, shown, hidden, enabled, disabled or repainted.
class TFarsiInput::Watcher : public QObject {
public:
    Watcher(TFarsiInput& owner, QWidget& widget) : owner_(owner) { widget.installEventFilter(this); }

    bool eventFilter(QObject*, QEvent* event) override {
        switch (event->type()) {
            case QEvent::Move:
            case QEvent::Resize:
            case QEvent::Show:
            case QEvent::Hide:
            case QEvent::EnabledChange:
            case QEvent::ParentChange:
            // A repaint is also the sign that the control's text may have changed.
            case QEvent::Paint: Guarded([this] { owner_.FollowControl(); }); break;
            default: break;
        }
        // False lets the control handle the event itself as well.
        return false;
    }

private:
    TFarsiInput& owner_;
};

TFarsiInput::TFarsiInput(TWinControl* WinCtrl) : TComponent(WinCtrl), control_(WinCtrl), input_(new TDateInput(this)) {
    input_->Hide();
    input_->OnBeforeExit = [this](TObject*) { StoreTypedDate(); };
    // Comes last because the watched events lead to FollowControl, which needs input_.
    watcher_ = std::make_unique<Watcher>(*this, *control_->Widget());
}

TFarsiInput::~TFarsiInput() = default;

bool TFarsiInput::IsNeeded() { return IsFarsiRightToLeft() || IsArabicRightToLeft(); }

void TFarsiInput::AttachTo(TWinControl& control) {
    for (int i = 0; i < control.ComponentCount(); ++i)
        if (dynamic_cast<TFarsiInput*>(control.Component(i))) return;
    // The control owns the new component and frees it.
    new TFarsiInput(&control);
}

bool TFarsiInput::IsItDateComponent(const TComponent* C) {
    if (const auto* picker = dynamic_cast<const TDateTimePicker*>(C)) return picker->Kind() == TDateTimePicker::dtkDate;
    if (const auto* edit = dynamic_cast<const TZelEdit*>(C))
        return edit->TypeOfField == TZelEdit::taString && edit->EditMask().contains(u'/');
    const auto* const masked = dynamic_cast<const TMaskEdit*>(C);
    return masked && masked->EditMask().contains(u'/');
}

QString TFarsiInput::ControlText() const {
    QString text;
    if (OnGetWinCtrlText) {
        OnGetWinCtrlText(text);
    } else if (const auto* picker = dynamic_cast<const TDateTimePicker*>(control_)) {
        text = DataCheck::IsZeroDate(picker->Date()) ? QString() : DateToText(picker->Date());
    } else if (const auto* edit = dynamic_cast<const TCustomMaskEdit*>(control_); edit && !edit->IsBlank()) {
        text = edit->Text();
    }
    return text;
}

QString TFarsiInput::LocalDateText() const {
    const QString text = ControlText();
    const bool isLocal = IsFarsiRightToLeft() && LocalizationConvert::CanBeFarsiDate(text);
    return isLocal ? LocalizationConvert::StrDateToStrFarsi(text) : text;
}

void TFarsiInput::FollowControl() {
    if (control_->IsDestroying()) return;
    const bool active = control_->Visible() && control_->Parent() && (!HoldsDate || HoldsDate());
    if (active && input_->Parent() != control_->Parent()) {
        input_->SetParent(control_->Parent());
        input_->SetTabOrder(control_->TabOrder());
    }
    // Only one of the two is a tab stop. The control becomes one again when its edit is hidden.
    control_->TabStop = !active;
    input_->SetVisible(active);
    if (!active) return;
    const bool isPicker = dynamic_cast<TDateTimePicker*>(control_);
    // The right end of a picker stays uncovered so that its drop-down button can be clicked: a
    // picker 120 wide gets an edit 100 wide.
    input_->SetBounds(control_->Left(), control_->Top(), control_->Width() - (isPicker ? DropDownWidth : 0),
                      control_->Height());
    input_->SetEnabled(control_->Enabled());
    if (const auto* edit = dynamic_cast<const TCustomEdit*>(control_)) input_->SetReadOnly(edit->ReadOnly());
    input_->BringToFront();
    // Sets the text only if the control's date text differs from the one last exchanged. Otherwise
    // a repaint would overwrite what the user is typing.
    if (const QString text = LocalDateText(); text != std::exchange(shown_, text)) input_->SetText(text);
}

// A handler or a picker receives the zero date itself, whereas an edit shows it as an empty text.
void TFarsiInput::WriteControl(TDateTime date) {
    if (OnSetWinCtrlText)
        OnSetWinCtrlText(date);
    else if (auto* picker = dynamic_cast<TDateTimePicker*>(control_))
        picker->SetDate(date);
    else if (auto* edit = dynamic_cast<TCustomEdit*>(control_))
        edit->SetText(DataCheck::IsZeroDate(date) ? QString() : DateToText(date));
}

void TFarsiInput::StoreTypedDate() {
    const QString typed = input_->Text();
    if (typed != shown_) {
        const bool isEmpty = typed.trimmed().isEmpty();
        WriteControl(isEmpty                ? DataCheck::GetZeroDate()
                     : IsFarsiRightToLeft() ? LocalizationConvert::StrFarsiToDate(typed)
                                            : DataCheck::Date(typed).value_or(DataCheck::GetZeroDate()));
        // Set before FollowControl, which then replaces the typed text if the control reads
        // differently. In an Arabic session, a text that is no date reaches a picker as the zero
        // date, and the input becomes empty.
        shown_ = typed;
        FollowControl();
    }
    // The focus was in the input, so the control's exit handler is called from here, even if the
    // date is unchanged.
    control_->OnExit(control_);
}

void TFarsiInput::Notification(TComponent* component, Operation operation) {
    TComponent::Notification(component, operation);
    if (operation == Operation::Remove && component == input_) input_ = nullptr;
}

#include "moc_farsi_input.cpp"
