#pragma once

#include "platform/controls/mask_edit.h"
#include "platform/runtime/date_time.h"

// The edit in which the user types a date as it is written in his country.
class TDateInput : public TCustomMaskEdit {
    Q_OBJECT

public:
    explicit TDateInput(TComponent* owner) : TCustomMaskEdit(owner) {}

    TNotifyEvent OnBeforeExit;  // an error that it raises keeps the focus in the edit

protected:
    void Exit() override;
};

// Dates are stored in the same way everywhere. In right-to-left sessions of Iran or Egypt, this component covers a date
// control with an edit of its own. In Iran that edit shows and reads dates of the local calendar.
class TFarsiInput : public TComponent {
    Q_OBJECT

public:
    explicit TFarsiInput(TWinControl* WinCtrl);
    ~TFarsiInput() override;

    // Whether a component is for dates: a date picker, or an edit with a date mask.
    static bool IsItDateComponent(const TComponent* C);
    static bool IsNeeded();
    static void AttachTo(TWinControl& control);  // does nothing if the control already has one

    std::function<bool()> HoldsDate;  // for controls whose field can change: whether it is a date now
    // If set, these read and write the date instead of the control's own text.
    Event<QString&> OnGetWinCtrlText;
    Event<TDateTime> OnSetWinCtrlText;

    // Updates the date input after the control's date, position or state has changed.
    void FollowControl();
    TDateInput& Input() { return *input_; }

protected:
    void Notification(TComponent* component, Operation operation) override;

private:
    QString ControlText() const;
    QString LocalDateText() const;
    void WriteControl(TDateTime date);
    void StoreTypedDate();

    class Watcher;
    TWinControl* control_;
    TDateInput* input_;
    std::unique_ptr<Watcher> watcher_;
    QString shown_;
};
