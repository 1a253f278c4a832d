#pragma once

#include "platform/controls/control.h"

class QKeyEvent;

// A control that can have the focus and hold others.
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
        free,     // each where it was put
        rows,     // caption and control, one pair below the other; see Beside
        columns,  // side by side, each as wide as it needs
        buttons,  // side by side at the end of the line, all equally wide
    };
    Q_ENUM(TLayout)

    ~TWinControl() override;

    int ControlCount() const { return int(controls_.size()); }
    TControl* Control(int index) const;  // raises EListError
    const std::vector<TControl*>& Controls() const { return controls_; }
    bool ContainsControl(const TControl* control) const;  // itself included

    TLayout Layout() const { return layout_; }
    void SetLayout(TLayout layout);
    // Arranges nothing between the two; calls may nest.
    void DisableAlign() { ++alignLocks_; }
    void EnableAlign();
    bool IsAlignLocked() const { return alignLocks_ > 0; }
    void Realign();
    void ScrollBy(int dx, int dy);
    void ScaleBy(int multiplier, int divisor);

    int TabOrder() const;  // the place in its parent; -1 without one
    void SetTabOrder(int order);
    bool TabStop;

    bool CanFocus() const;
    // Whether Tab stops here now.
    virtual bool IsTabStop() const { return TabStop && CanFocus(); }
    bool Focused() const;  // itself, not one that it holds
    // Does nothing when it cannot take the focus. The exit handler of the control that has it may refuse.
    virtual void SetFocus();
    // Focusable, shown and without any width: nobody sees it, Tab finds it.
    bool IsInvisibleTabStop() const;

    // Files may be dropped on it from outside.
    void SetAcceptsFiles(bool accepts);

    TNotifyEvent OnEnter, OnExit;
    TKeyEvent OnKeyDown, OnKeyUp;
    TKeyPressEvent OnKeyPress;

    std::vector<TComponent*> ChildComponents() const override;

    // All controls below it that can have the focus, in the order in which Tab visits them.
    std::vector<TWinControl*> TabControls() const;

protected:
    // Whether it stops at Tab from the start depends on what it is.
    TWinControl(TComponent* owner, QWidget* widget, bool tabStop = false);

    // For containers that are enabled and disabled with all that they hold.
    void PassEnabledToChildren();

    // The widget that holds the children.
    virtual QWidget* ClientWidget() const { return Widget(); }
    // A control comes or goes. What overrides the first one puts its widget where it belongs.
    virtual void ControlAdded(TControl& control);
    virtual void ControlRemoved(TControl&) {}

    // The focus came, or is about to go: the form's active control is already the next one. What is raised
    // while it goes keeps it here.
    virtual void Enter() { DoEnter(); }
    virtual void Exit() { DoExit(); }
    virtual void DoEnter() { OnEnter(this); }
    virtual void DoExit() { OnExit(this); }

    virtual void KeyDown(quint16& key, TShiftState shift) { OnKeyDown(this, key, shift); }
    virtual void KeyPress(QChar& key) { OnKeyPress(this, key); }
    virtual void KeyUp(quint16& key, TShiftState shift) { OnKeyUp(this, key, shift); }
    // Keys with which the control does something of its own although the form has a use for them:
    // Enter in a memo, Esc in an open list.
    virtual bool WantsKey(quint16) const { return false; }
    // A key that no handler took; true when it was a command that is done now.
    virtual bool HandleKeyCommand(const QKeyEvent&) { return false; }

    virtual void FilesDropped(const QStringList&) {}

    bool HandleWidgetEvent(QEvent& event) override;
    void Loaded() override;

private:
    friend class TControl;
    friend class TForm;

    bool IsUsable() const;  // shown and enabled with all that it stands on
    void Insert(TControl& control);
    void Remove(TControl& control);
    bool HandleKeyEvent(const QKeyEvent& event);

    std::vector<TControl*> controls_;
    std::vector<TWinControl*> tabList_;  // in tab order
    TLayout layout_ = TLayout::free;
    int requestedTabOrder_ = -1;  // what the resource asks for, until all are there
    int alignLocks_ = 0;
    bool acceptsFiles_ = false;
};
