#pragma once

#include <QRect>

#include "platform/controls/control.h"
#include "platform/controls/font.h"

// What is on the screen now: the forms, the control that has the focus, and the size of the desktop.
class TScreen : public TComponent {
    Q_OBJECT

public:
    // While an exit handler runs, this is already the control that gets the focus.
    TWinControl* ActiveControl() const { return activeControl_; }
    TForm* ActiveForm() const { return activeForm_; }

    int FormCount() const { return int(forms_.size()); }
    const std::vector<TForm*>& Forms() const { return forms_; }

    TControl::TCursor Cursor() const { return cursor_; }
    void SetCursor(TControl::TCursor cursor);  // with crDefault each control shows its own cursor

    // The font of all menus.
    TFont* MenuFont();

    QRect DesktopRect() const;                    // all monitors together
    QRect MonitorRect(const TForm& form) const;   // the monitor that shows most of the form
    QRect WorkAreaRect(const TForm& form) const;  // the form's monitor without task bars

    TNotifyEvent OnActiveFormChange, OnActiveControlChange;

private:
    friend class TApplication;
    friend class TForm;
    friend TScreen& Screen();
    TScreen() = default;

    void AddForm(TForm& form);
    void RemoveForm(TForm& form);
    void FormActivated(TForm& form);
    void FormHidden(TForm& form);
    void ControlFocused(TWinControl* control);
    void ForgetIfActive(const TControl& gone);

    std::vector<TForm*> forms_;
    TForm* activeForm_ = nullptr;
    TWinControl* activeControl_ = nullptr;
    TControl::TCursor cursor_ = TControl::crDefault;
    std::unique_ptr<TFont> menuFont_;
};

TScreen& Screen();

// Shows the hourglass as long as the object exists.
class BusyCursor {
public:
    BusyCursor() : before_(Screen().Cursor()) { Screen().SetCursor(TControl::crHourGlass); }
    ~BusyCursor() { Screen().SetCursor(before_); }
    BusyCursor(const BusyCursor&) = delete;
    BusyCursor& operator=(const BusyCursor&) = delete;

private:
    TControl::TCursor before_;
};
