#pragma once

#include "platform/controls/control.h"

class QKeyEvent;

// A control that can have the focus and contain other controls.
class TWinControl : public TControl {
    Q_OBJECT
    Q_PROPERTY(int TabOrder READ TabOrder WRITE SetTabOrder)
    Q_PROPERTY(bool TabStop MEMBER TabStop)
    Q_PROPERTY(TLayout Layout READ Layout WRITE SetLayout)
    Q_PROPERTY(TNotifyEvent OnEnter MEMBER OnEnter)
    Q_PROPERTY(TNotifyEvent OnExit MEMBER OnExit)
    Q_PROPERTY(TKeyEvent OnKeyDown MEMBER OnKeyDown)
    Q_PROPERTY(TKeyPressEvent OnKeyPress MEMBER OnKeyPress)
    Q_PROPERTY(TKeyEvent OnKeyUp MEMBER OnKeyUp)

public:
    // How a container arranges the controls that are neither aligned nor placed by code.
    enum class TLayout {
        free,     // each where code or the resource puts it
        rows,     // a caption and its control in each row; see Beside
        columns,  // side by side, each as wide as it needs
        buttons,  // side by side at the end of the line, all equally wide
    };
    Q_ENUM(TLayout)

    ~TWinControl() override;

    int ControlCount() const { return int(controls_.size()); }
    TControl* Control(int index) const;  // raises EListError
    const std::vector<TControl*>& Controls() const { return controls_; }
    bool ContainsControl(const TControl* control) const;  // also true for the control itself

    TLayout Layout() const { return layout_; }
    void SetLayout(TLayout layout);
    // Between these two calls, no controls are arranged. Calls may nest.
    void DisableAlign() { ++alignLocks_; }
    void EnableAlign();
    bool IsAlignLocked() const { return alignLocks_ > 0; }
    void Realign();
    void ScrollBy(int dx, int dy);
    void ScaleBy(int multiplier, int divisor);

    int TabOrder() const;  // position in the parent's tab order; -1 without a parent
    void SetTabOrder(int order);
    bool TabStop;

    bool CanFocus() const;
    // Whether Tab stops here now.
    virtual bool IsTabStop() const { return TabStop && CanFocus(); }
    bool Focused() const;  // false if only a control in it has the focus
    // Does nothing if the control cannot have the focus. The exit handler of the control that has it may refuse.
    virtual void SetFocus();
    // Whether the width was set to 0: nobody sees the control, but Tab can still reach it.
    bool IsInvisibleTabStop() const;

    // Sets whether files may be dropped on the control from other programs.
    void SetAcceptsFiles(bool accepts);

    TNotifyEvent OnEnter, OnExit;
    TKeyEvent OnKeyDown, OnKeyUp;
    TKeyPressEvent OnKeyPress;

    std::vector<TComponent*> ChildComponents() const override;

    // Returns all controls below this one that can have the focus, in the order in which Tab visits them.
    std::vector<TWinControl*> TabControls() const;

protected:
    // `tabStop` is the initial value of TabStop.
    TWinControl(TComponent* owner, QWidget* widget, bool tabStop = false);

    // Enables or disables all controls in the container, like the container itself.
    void PassEnabledToChildren();

    // The widget that contains the widgets of the child controls.
    virtual QWidget* ClientWidget() const { return Widget(); }
    // Called when a control is added or removed. An override of ControlAdded puts the control's widget where it
    // belongs.
    virtual void ControlAdded(TControl& control);
    virtual void ControlRemoved(TControl&) {}

    // Called when the control has got the focus and when it is about to lose it. During Exit, the form's active control
    // is already the next one. An exception in Exit keeps the focus here.
    virtual void Enter() { DoEnter(); }
    virtual void Exit() { DoExit(); }
    virtual void DoEnter() { OnEnter(this); }
    virtual void DoExit() { OnExit(this); }

    virtual void KeyDown(quint16& key, TShiftState shift) { OnKeyDown(this, key, shift); }
    virtual void KeyPress(QChar& key) { OnKeyPress(this, key); }
    virtual void KeyUp(quint16& key, TShiftState shift) { OnKeyUp(this, key, shift); }
    // Whether the control uses a key itself that the form could use, too: Enter in a memo, Esc in an open list.
    virtual bool WantsKey(quint16) const { return false; }
    // Gets a key that no handler has used. Returns true if the key was a command and has been carried out.
    virtual bool HandleKeyCommand(const QKeyEvent&) { return false; }

    virtual void FilesDropped(const QStringList&) {}

    bool HandleWidgetEvent(QEvent& event) override;
    void Loaded() override;

private:
    friend class TControl;
    friend class TForm;

    bool IsUsable() const;  // whether it and all its parents are shown and enabled
    void Insert(TControl& control);
    void Remove(TControl& control);
    bool HandleKeyEvent(const QKeyEvent& event);

    std::vector<TControl*> controls_;
    std::vector<TWinControl*> tabList_;  // in tab order
    TLayout layout_ = TLayout::free;
    int requestedTabOrder_ = -1;  // the resource's tab order, until all controls exist
    int alignLocks_ = 0;
    bool acceptsFiles_ = false;
};
