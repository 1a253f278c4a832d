// How the focus moves through a form. Qt reports where it went. The form then calls Exit and Enter of all controls on
// the way, and moves the focus back if one of them refuses to let it go.

#include <QApplication>
#include <QKeyEvent>
#include <QKeySequence>
#include <algorithm>

#include "platform/components/guarded.h"
#include "platform/components/messages.h"
#include "platform/controls/button.h"
#include "platform/controls/form.h"
#include "platform/controls/form_widget.h"
#include "platform/controls/key_numbers.h"
#include "platform/controls/menu.h"
#include "platform/controls/page_control.h"
#include "platform/controls/screen.h"
#include "platform/controls/scroll_box.h"
#include "platform/runtime/handles.h"

void TForm::FocusMoved(QWidget* now) {
    auto* control = dynamic_cast<TWinControl*>(TControl::Of(now));
    TForm* const form = control ? control->ParentForm() : nullptr;
    // Questions, menus and open lists are windows of their own. While one is open, the form keeps its focused control.
    if (form && !form->IsDestroying() && now->window() == form->Widget())
        Guarded([=] { form->FocusArrived(*control); });
}

void TForm::FinishActiveControl() {
    TWinControl* const control = focused_;
    if (control == this || control != activeControl_) return;
    const int move = ++focusMoveCount_;
    const auto enterAgain = [&] {
        if (move == focusMoveCount_) EnterDownTo(*control, move);
    };
    focused_ = control->Parent();
    try {
        control->Exit();
    } catch (...) {
        enterAgain();
        throw;
    }
    enterAgain();
}

void TForm::FocusArrived(TWinControl& next) {
    activeControl_ = &next == this ? nullptr : &next;
    refusedControl_ = nullptr;
    Screen().ControlFocused(&next);
    if (focused_ == &next) return;
    const int move = ++focusMoveCount_;
    TWinControl* const before = focused_;
    if (!LeaveUpTo(next, move) || !EnterDownTo(next, move)) return;
    QueueUpdateActions();
    for (TWinControl* around = next.Parent(); around; around = around->Parent()) {
        if (auto* box = qobject_cast<TScrollBox*>(around)) box->ScrollInView(&next);
        if (auto* page = qobject_cast<TTabSheet*>(around); page && !next.IsInvisibleTabStop()) page->ScrollInView(next);
    }
    FocusChanged(before == this ? nullptr : before, &next);
}

// Calls Exit of the control that had the focus, and of each container around it that doesn't contain `next`. Returns
// false when the focus stays there or was moved elsewhere meanwhile.
bool TForm::LeaveUpTo(TWinControl& next, int move) {
    TWinControl* const before = focused_;
    try {
        while (!focused_->ContainsControl(&next)) {
            TWinControl* const leaving = focused_;
            focused_ = leaving->Parent();
            if (leaving->IsUsable()) leaving->Exit();
            if (move == focusMoveCount_) continue;
            refusedControl_ = &next;
            return false;
        }
        return true;
    } catch (...) {
        if (move == focusMoveCount_) before->Widget()->setFocus();
        refusedControl_ = &next;
        ReportException();  // only after the focus is back, since a message box takes it
        return false;
    }
}

bool TForm::EnterDownTo(TWinControl& next, int move) {
    while (focused_ != &next) {
        TWinControl* entering = &next;
        while (entering->Parent() != focused_) entering = entering->Parent();
        focused_ = entering;
        entering->Enter();
        if (move != focusMoveCount_) return false;
    }
    return true;
}

// `gone` may already be in its destructor. If it had the focus, the next control gets it.
void TForm::ForgetControl(const TControl& gone) {
    const auto isGone = [&](const TControl* control) {
        while (control && control != &gone) control = control->Parent();
        return control != nullptr;
    };
    TWinControl* const next = isGone(activeControl_) && Showing() ? FindNextControl(activeControl_, true) : nullptr;
    if (isGone(focused_)) focused_ = gone.Parent();
    if (isGone(activeControl_)) activeControl_ = nullptr;
    if (isGone(refusedControl_)) refusedControl_ = nullptr;
    Screen().ForgetIfActive(gone);
    if (next && !next->IsInvisibleTabStop()) next->SetFocus();
}

TWinControl* TForm::ActiveControl() const { return activeControl_; }

void TForm::SetActiveControl(TWinControl* control) {
    if (IsLoading() || !control) {
        activeControl_ = control;
    } else if (control->CanFocus()) {
        // While the window isn't active, for example after a message, Qt reports the new focus only later.
        if (!Widget()->isActiveWindow()) activeControl_ = control;
        control->Widget()->setFocus(Qt::TabFocusReason);  // selects the text of an edit
    }
}

// Returns all other controls in the order in which Tab reaches them from `control`.
std::vector<TWinControl*> TForm::ControlsAfter(const TWinControl* control, bool forward) const {
    std::vector<TWinControl*> controls = TabControls();
    if (!forward) std::reverse(controls.begin(), controls.end());
    const auto here = std::find(controls.begin(), controls.end(), control);
    if (here != controls.end()) {
        std::rotate(controls.begin(), here, controls.end());
        controls.erase(controls.begin());
    }
    return controls;
}

TWinControl* TForm::FindNextControl(TWinControl* from, bool forward) const {
    for (TWinControl* control : ControlsAfter(from, forward))
        if (control->IsTabStop()) return control;
    return nullptr;
}

// If there is no other control, the user stays in his field, but has finished what he typed there.
void TForm::SelectNext(TWinControl* from, bool forward) {
    TWinControl* const next = FindNextControl(from, forward);
    next ? next->SetFocus() : FinishActiveControl();
}

// Returns the control that has the focus when the form opens: a field rather than the tabs around it.
TWinControl* TForm::FirstControl() const {
    for (TWinControl* control : TabControls())
        if (control->IsTabStop() && !control->IsInvisibleTabStop() && control->ControlCount() == 0) return control;
    return nullptr;
}

// An invisible tab stop runs an action when it gets the focus. The user wants that action only when he leaves the last
// field with Tab. He doesn't want it when the form opens, when he goes back, or when his field disappears.
bool TForm::MoveByTab(bool forward) {
    const auto* const focus = dynamic_cast<TWinControl*>(TControl::Of(QApplication::focusWidget()));
    const bool steps = focus && focus->CanFocus();
    for (TWinControl* next : ControlsAfter(activeControl_, forward)) {
        if (!next->IsTabStop() || (next->IsInvisibleTabStop() && !(steps && forward))) continue;
        next->SetFocus();
        return true;
    }
    if (steps) Guarded([this] { FinishActiveControl(); });
    return steps;
}

bool FormWidget::focusNextPrevChild(bool next) { return form_.MoveByTab(next); }

TCustomButton* TForm::FindButton(bool (TCustomButton::*is)() const) const {
    for (TWinControl* control : TabControls())
        if (auto* button = qobject_cast<TCustomButton*>(control); button && (button->*is)() && button->CanFocus())
            return button;
    return nullptr;
}

bool TForm::HandleDialogKey(const QKeyEvent& event, TWinControl& focused) {
    const quint16 key = KeyNumberOf(event);
    const TShiftState held = ShiftStateOf(event);
    if (held.HasNoModifiers() && !focused.WantsKey(key)) {
        TCustomButton* button = nullptr;
        if (key == Key::Return) button = qobject_cast<TCustomButton*>(&focused);
        if (key == Key::Return && !button) button = FindButton(&TCustomButton::Default);
        if (key == Key::Escape) button = FindButton(&TCustomButton::Cancel);
        if (button) {
            button->Click();
            return true;
        }
    }
    if (TPageControl* pages = key == Key::Tab && held.ctrl ? TPageControl::FindForCtrlTab(*this, &focused) : nullptr) {
        pages->SelectNextPage(!held.shift);
        return true;
    }
    // F10 does the same, since many desktops use Alt+Space themselves.
    if (windowMenu_ && ((key == Key::Space && held.alt) || (key == Key::F10 && held.HasNoModifiers()))) {
        windowMenu_->Popup(ClientToScreen(QPoint(0, 0)));
        return true;
    }
    const bool isCommand = held.ctrl || held.alt || key >= Key::F1 || key == Key::Delete || key == Key::Insert;
    return isCommand &&
           PressShortCut(QKeySequence(event.keyCombination()).toString(QKeySequence::PortableText), focused);
}

// Searches the form's menu, then the context menus of the focused control and of the containers around it.
bool TForm::PressShortCut(const QString& keys, TWinControl& focused) {
    if (menu_ && menu_->PressShortCut(keys)) return true;
    for (const TControl* control = &focused; control; control = control->Parent())
        if (control->PopupMenu() && control->PopupMenu()->PressShortCut(keys)) return true;
    return false;
}

// Calls UpdateActions after the current event, and only once if several events come together.
void TForm::QueueUpdateActions() {
    if (updating_ || !Showing()) return;
    updating_ = true;
    Queue([handle = HandleOf(this)] {
        if (auto* form = ObjectOf<TForm>(handle)) {
            form->updating_ = false;
            form->UpdateActions();
        }
    });
}
