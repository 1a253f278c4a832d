/*
 * Implements a progress bar, whose range and value live in the Qt widget, and a pair of arrows
 * that count a number up and down. With an associated edit, the text there decides: a click reads
 * it through Position, adds or subtracts Increment and writes the result back through SetPosition.
 */
#include "platform/controls/range_controls.h"

#include <QProgressBar>
#include <algorithm>

#include "platform/controls/canvas.h"
#include "platform/controls/look.h"
#include "platform/runtime/number_text.h"

namespace {

const ClassRegistration<TProgressBar> progressBar;
const ClassRegistration<TUpDown> upDown;

QProgressBar& Bar(const TControl& control) { return static_cast<QProgressBar&>(*control.Widget()); }

}  // namespace

TProgressBar::TProgressBar(TComponent* owner) : TWinControl(owner, new QProgressBar) {
    Bar(*this).setTextVisible(false);
    // A new QProgressBar stands at -1, below its minimum.
    Bar(*this).setValue(0);
}

int TProgressBar::Min() const { return Bar(*this).minimum(); }
void TProgressBar::SetMin(int min) { Bar(*this).setMinimum(min); }
int TProgressBar::Max() const { return Bar(*this).maximum(); }
void TProgressBar::SetMax(int max) { Bar(*this).setMaximum(max); }
int TProgressBar::Position() const { return Bar(*this).value(); }
// QProgressBar ignores a value outside its range, so 150 of 100 is cut to 100 first.
void TProgressBar::SetPosition(int position) { Bar(*this).setValue(std::clamp(position, Min(), Max())); }

TUpDown::TUpDown(TComponent* owner) : TWinControl(owner, new QWidget) {
    SetBeside(true);
    EnableOwnPainting();
}

int TUpDown::Position() const {
    if (!edit_) return position_;
    // Text that is no number falls back to position_, and "250" gives 100 with the default Max.
    // The clamping is done in 64 bits, before the cast to int.
    return int(std::clamp<qint64>(ParseInt(edit_->Text()).value_or(position_), Min, Max));
}

void TUpDown::SetPosition(int position) {
    position_ = std::clamp(position, Min, Max);
    if (edit_) edit_->SetText(QString::number(position_));
}

void TUpDown::SetAssociate(TCustomEdit* edit) {
    edit_ = edit;
    FreeNotification(edit);
    // An empty edit gets the current number, while text that is there already stays.
    if (edit && edit->Text().isEmpty()) SetPosition(position_);
}

void TUpDown::Notification(TComponent* component, Operation operation) {
    TWinControl::Notification(component, operation);
    // Otherwise Position would read from a freed edit.
    if (operation == Operation::Remove && component == edit_) edit_ = nullptr;
}

QSize TUpDown::PreferredSize() const { return QSize(Look::ArrowWidth, Look::FieldHeight); }

void TUpDown::Paint(TCanvas& canvas) {
    const QPoint middle = ClientRect().center();
    canvas.Pen()->Color = clBtnShadow;
    canvas.Brush()->Color = clWindow;
    canvas.Rectangle(0, 0, Width(), Height());
    canvas.Brush()->Color = clWindowText;
    canvas.Pen()->Style = TPen::psClear;
    // -1 draws the upper arrow and 1 the lower one, each with its tip 7 pixels from the middle.
    for (const int side : {-1, 1})
        canvas.Polygon({middle + QPoint(-4, 3 * side), middle + QPoint(4, 3 * side), middle + QPoint(0, 7 * side)});
}

void TUpDown::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    TWinControl::MouseDown(button, shift, x, y);
    if (button == TMouseButton::Left) SetPosition(Position() + (y < Height() / 2 ? Increment : -Increment));
}

#include "moc_range_controls.cpp"
