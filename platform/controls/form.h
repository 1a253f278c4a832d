#pragma once

#include <QRect>

#include "platform/controls/win_control.h"

class TBitmap;
class TCustomButton;
class TMainMenu;

// A message that is posted to a form. It moves the focus to the next control in tab order, or to the previous one if
// WParam isn't 0. If LParam isn't 0, WParam is the handle of the control that gets the focus.
constexpr int WM_NEXTDLGCTL = 0x0028;
// A message with a command of the window menu. Its number is in WParam.
constexpr int WM_SYSCOMMAND = 0x0112;

// A window. Create it with CreateComponent<TMyForm>(owner), which reads its resource and then calls CreateWnd and
// OnCreate. Later it fires OnShow, OnActivate and OnClose, and OnDestroy when it is freed.
class TForm : public TWinControl {
    Q_OBJECT
    Q_PROPERTY(QString Caption READ Caption WRITE SetCaption)
    Q_PROPERTY(int ClientWidth READ ClientWidth WRITE SetClientWidth)
    Q_PROPERTY(int ClientHeight READ ClientHeight WRITE SetClientHeight)
    Q_PROPERTY(TBorderStyle BorderStyle READ BorderStyle WRITE SetBorderStyle)
    Q_PROPERTY(TBorderIcons BorderIcons READ BorderIcons WRITE SetBorderIcons)
    Q_PROPERTY(TFormStyle FormStyle READ FormStyle WRITE SetFormStyle)
    Q_PROPERTY(TPosition Position MEMBER Position)
    Q_PROPERTY(TWindowState WindowState READ WindowState WRITE SetWindowState)
    Q_PROPERTY(int AlphaBlendValue READ AlphaBlendValue WRITE SetAlphaBlendValue)
    Q_PROPERTY(bool KeyPreview MEMBER KeyPreview)
    Q_PROPERTY(TWinControl* ActiveControl READ ActiveControl WRITE SetActiveControl)
    Q_PROPERTY(TMainMenu* Menu READ Menu WRITE SetMenu)
    Q_PROPERTY(TNotifyEvent OnCreate MEMBER OnCreate)
    Q_PROPERTY(TNotifyEvent OnShow MEMBER OnShow)
    Q_PROPERTY(TNotifyEvent OnActivate MEMBER OnActivate)
    Q_PROPERTY(TNotifyEvent OnDeactivate MEMBER OnDeactivate)
    Q_PROPERTY(TNotifyEvent OnHide MEMBER OnHide)
    Q_PROPERTY(TNotifyEvent OnDestroy MEMBER OnDestroy)
    Q_PROPERTY(TCloseQueryEvent OnCloseQuery MEMBER OnCloseQuery)
    Q_PROPERTY(TCloseEvent OnClose MEMBER OnClose)

public:
    enum TBorderStyle { bsNone, bsSingle, bsSizeable, bsDialog, bsToolWindow, bsSizeToolWin };
    Q_ENUM(TBorderStyle)
    enum TBorderIcon { biSystemMenu = 1, biMinimize = 2, biMaximize = 4, biHelp = 8 };
    Q_DECLARE_FLAGS(TBorderIcons, TBorderIcon)
    Q_FLAG(TBorderIcons)
    enum TFormStyle { fsNormal, fsMDIChild, fsMDIForm, fsStayOnTop };
    Q_ENUM(TFormStyle)
    enum TPosition { poDesigned, poDefault, poScreenCenter, poDesktopCenter, poMainFormCenter, poOwnerFormCenter };
    Q_ENUM(TPosition)
    enum TWindowState { wsNormal, wsMinimized, wsMaximized };
    Q_ENUM(TWindowState)
    enum TCloseAction { caNone, caHide, caFree, caMinimize };
    Q_ENUM(TCloseAction)
    using TCloseQueryEvent = Event<TObject*, bool&>;
    using TCloseEvent = Event<TObject*, TCloseAction&>;

    explicit TForm(TComponent* owner = nullptr);
    ~TForm() override;

    QString Caption() const;
    void SetCaption(const QString& caption);
    void SetClientWidth(int width) { SetWidth(width); }
    void SetClientHeight(int height) { SetHeight(height); }
    TBorderStyle BorderStyle() const { return borderStyle_; }
    void SetBorderStyle(TBorderStyle style);
    TBorderIcons BorderIcons() const { return borderIcons_; }
    void SetBorderIcons(TBorderIcons icons);
    TFormStyle FormStyle() const { return formStyle_; }
    void SetFormStyle(TFormStyle style);
    TPosition Position = poDefault;
    TWindowState WindowState() const;
    void SetWindowState(TWindowState state);
    int AlphaBlendValue() const;  // from 0, invisible, to 255, opaque
    void SetAlphaBlendValue(int value);
    void SetIcon(const TBitmap& icon);
    // 0 sets no limit.
    void SetMaximumSize(int width, int height);
    // The window above which this one stays and with which it closes. For a form of a module, that is the host's
    // window.
    TForm* PopupParent() const { return popupParent_; }
    void SetPopupParent(TForm* window);
    TMainMenu* Menu() const { return menu_; }
    void SetMenu(TMainMenu* menu);
    // Commands for the window as a whole. The menu opens by Alt+Space, F10 or a right click beside all controls.
    TPopupMenu& WindowMenu();

    void SetVisible(bool visible) override;
    void BringToFront() override;
    // Shows the form and waits until a result is set or the user closes it. OnCloseQuery or caNone can refuse both.
    virtual TModalResult ShowModal();
    bool IsModal() const { return modal_; }
    TModalResult ModalResult = mrNone;
    // Closes the form, unless OnCloseQuery refuses. The form is hidden, unless OnClose chooses another action.
    void Close();
    virtual bool CloseQuery();
    // Frees the form when the current events have been handled.
    void Release();

    TWinControl* ActiveControl() const;
    void SetActiveControl(TWinControl* control);
    // Returns the next control in tab order after `from`, or the first one if `from` is null. After the last control
    // comes the first one again. Returns null when no other control can have the focus.
    TWinControl* FindNextControl(TWinControl* from, bool forward) const;
    void SelectNext(TWinControl* from, bool forward);
    // Calls Exit and then Enter of the active control, so that what was typed there counts from now on. The containers
    // around it aren't called. If Exit refuses by an exception, the caller gets that exception.
    void FinishActiveControl();
    // Handles a key as if it had been pressed on the form itself. Returns true if somebody has used it.
    bool HandleKey(const QKeyEvent& event) { return HandleKeyEvent(event); }
    bool KeyPreview = false;

    // Asks for the user's attention when the form is not the active one.
    void Flash();
    // Cuts the corners off, for small forms without a border.
    void RoundCorners(int radius);
    void SavePicture(const QString& fileName);
    TBitmap Picture();
    int TextWidth(const QString& text) const;

    TNotifyEvent OnCreate, OnShow, OnActivate, OnDeactivate, OnHide, OnDestroy;
    TCloseQueryEvent OnCloseQuery;
    TCloseEvent OnClose;

    void AfterConstruction() override;
    void BeforeDestruction() override;
    void WndProc(TMessage& message) override;

protected:
    // These create the window. They are called in this order, before OnCreate.
    virtual void CreateWnd();
    virtual void CreateParams() {}
    virtual void CreateWindowHandle() {}
    virtual void DoCreate() { OnCreate(this); }

    virtual void DoShow() { OnShow(this); }
    virtual void DoHide() { OnHide(this); }
    virtual void DoClose(TCloseAction& action) { OnClose(this, action); }
    virtual void DoDestroy() { OnDestroy(this); }
    virtual void Activate() { OnActivate(this); }
    virtual void Deactivate() { OnDeactivate(this); }
    virtual void WindowStateChanged() {}
    // The area that the window fills when it is maximised. No value means the whole screen.
    virtual std::optional<QRect> MaximizedBounds() { return {}; }
    // Called when `next` has got the focus and all controls on the way have been told.
    virtual void FocusChanged(TWinControl* /*previous*/, TWinControl* /*next*/) {}
    // Called once after each action of the user, so that controls can be enabled and disabled.
    virtual void UpdateActions() {}

    bool HandleWidgetEvent(QEvent& event) override;
    void Notification(TComponent* component, Operation operation) override;

private:
    friend class DrawingLock;
    friend class FormWidget;
    friend class TApplication;
    friend class TControl;
    friend class TScreen;
    friend class TWinControl;

    void ApplyWindowFlags();
    void ApplyPosition();
    void ShowWindow();
    void MaximizeWithinBounds();
    bool EndModal();
    void FinishClosing(TCloseAction action);

    // Functions for the focus: see form_focus.cpp.
    static void FocusMoved(QWidget* now);
    void FocusArrived(TWinControl& next);
    bool LeaveUpTo(TWinControl& next, int move);
    bool EnterDownTo(TWinControl& next, int move);
    void ForgetControl(const TControl& gone);
    bool WasRefused(const TWinControl& control) const { return refusedControl_ == &control; }
    std::vector<TWinControl*> ControlsAfter(const TWinControl* control, bool forward) const;
    TWinControl* FirstControl() const;
    bool MoveByTab(bool forward);
    TCustomButton* FindButton(bool (TCustomButton::*is)() const) const;
    bool HandleDialogKey(const QKeyEvent& event, TWinControl& focused);
    bool PressShortCut(const QString& keys, TWinControl& focused);
    void QueueUpdateActions();

    TBorderStyle borderStyle_ = bsSizeable;
    TBorderIcons borderIcons_ = TBorderIcons(biSystemMenu | biMinimize | biMaximize);
    TFormStyle formStyle_ = fsNormal;
    TForm* popupParent_ = nullptr;
    TMainMenu* menu_ = nullptr;
    std::unique_ptr<TPopupMenu> windowMenu_;
    QRect maximizedBounds_, restoredBounds_;  // of a window that is maximised to a part of the screen
    int drawingLocks_ = 0;
    bool modal_ = false;
    bool positioned_ = false;
    bool showsWhenCreated_ = false;
    bool menuChanged_ = false;
    bool updating_ = false;

    TWinControl* activeControl_ = nullptr;   // has the focus, or gets it when the window becomes active
    TWinControl* focused_ = this;            // the last control that was entered
    TWinControl* refusedControl_ = nullptr;  // a control that was to get the focus but didn't
    int focusMoveCount_ = 0;
};
Q_DECLARE_OPERATORS_FOR_FLAGS(TForm::TBorderIcons)

// Prevents drawing while many things on a form change. Locks may nest.
class DrawingLock {
public:
    explicit DrawingLock(TForm& form);
    ~DrawingLock();
    DrawingLock(const DrawingLock&) = delete;
    DrawingLock& operator=(const DrawingLock&) = delete;

private:
    TForm& form_;
};
