/*
 * Keeps what all forms share: the list of forms, the active form and control, the cursor and the
 * menu font. Forms report here when they come, go, are activated or are hidden. New forms join at
 * the end of forms_, and activation moves a form to the front.
 */
#include "platform/controls/screen.h"

#include <QApplication>
#include <QScreen>
#include <QWidget>
#include <algorithm>

#include "platform/controls/form.h"
#include "platform/runtime/exceptions.h"

TScreen& Screen() {
    static auto* screen = new TScreen;  // outlives every form
    return *screen;
}

void TScreen::SetCursor(TControl::TCursor cursor) {
    if (cursor == cursor_) return;
    // Qt stacks override cursors, so the old one must go before the next is set.
    if (cursor_ != TControl::crDefault) QGuiApplication::restoreOverrideCursor();
    cursor_ = cursor;
    if (cursor_ != TControl::crDefault) QGuiApplication::setOverrideCursor(TControl::ToQtCursor(cursor));
}

TFont* TScreen::MenuFont() {
    if (!menuFont_)
        menuFont_ = std::make_unique<TFont>(QApplication::font("QMenu"), clWindowText, [](const TFont& font) {
            // Qt keeps fonts by widget class, so both must be set.
            for (const char* where : {"QMenu", "QMenuBar"}) QApplication::setFont(font.Drawn(), where);
        });
    return menuFont_.get();
}

QRect TScreen::DesktopRect() const { return QGuiApplication::primaryScreen()->virtualGeometry(); }
QRect TScreen::MonitorRect(const TForm& form) const { return form.Widget()->screen()->geometry(); }
QRect TScreen::WorkAreaRect(const TForm& form) const {
    // Qt takes a window that was never shown for one on the first monitor, so the window's centre decides.
    const QScreen* const place = QGuiApplication::screenAt(form.Widget()->geometry().center());
    // The centre may lie on no monitor; then the window's own screen is used.
    return (place ? place : form.Widget()->screen())->availableGeometry();
}

void TScreen::AddForm(TForm& form) { forms_.push_back(&form); }

void TScreen::RemoveForm(TForm& form) {
    std::erase(forms_, &form);
    ForgetIfActive(form);
    if (activeForm_ == &form) activeForm_ = nullptr;
}

void TScreen::FormActivated(TForm& form) {
    if (activeForm_ == &form) return;
    TForm* const before = activeForm_;
    activeForm_ = &form;
    std::erase(forms_, &form);
    forms_.insert(forms_.begin(), &form);
    // Runs after the switch, so code called from here already finds the new form active.
    if (before) before->Deactivate();
    // Deactivate may have led to another form becoming active, and this one must not be activated
    // after it.
    if (activeForm_ != &form) return;
    form.Activate();
    OnActiveFormChange(this);
}

void TScreen::FormHidden(TForm& form) {
    if (activeForm_ != &form) return;
    activeForm_ = nullptr;
    form.Deactivate();
}

void TScreen::ControlFocused(TWinControl* control) {
    activeControl_ = control;
    OnActiveControlChange(this);
}

void TScreen::ForgetIfActive(const TControl& gone) {
    // Climbs from the active control through its parents, so it is also forgotten when something
    // around it goes.
    const TControl* control = activeControl_;
    while (control && control != &gone) control = control->Parent();
    if (control) activeControl_ = nullptr;
}

#include "moc_screen.cpp"
