#pragma once

#include "platform/controls/mask_edit.h"
#include "platform/runtime/date_time.h"

// The edit in which a date of the session's own calendar is typed.
class TDateInput : public TCustomMaskEdit {
    Q_OBJECT

public:
    explicit TDateInput(TComponent* owner) : TCustomMaskEdit(owner) {}

    TNotifyEvent OnBeforeExit;  // what it raises keeps the focus here

protected:
    void Exit() override;
};

// Dates are stored as everywhere. Where the session reads from right to left in Iran or Egypt, this lies over a date
// control, shows its date in the local calendar and writes back what is typed there.
class TFarsiInput : public TComponent {
    Q_OBJECT

public:
    explicit TFarsiInput(TWinControl* WinCtrl);
    ~TFarsiInput() override;

    // Whether a control is for dates: by its mask, or because it is a picker.
    static bool IsItDateComponent(const TComponent* C);
    static bool IsNeeded();
    static void AttachTo(TWinControl& control);  // unless it has one

    std::function<bool()> HoldsDate;  // for controls that show one field now and another one then
    // In place of the control's own text.
    Event<QString&> OnGetWinCtrlText;
    Event<TDateTime> OnSetWinCtrlText;

    // The control has another date, place or state.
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
