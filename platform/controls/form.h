#pragma once

#include <QRect>

#include "platform/controls/win_control.h"

class TBitmap;
class TCustomButton;
class TMainMenu;

// Posted to a form: moves the focus to the next control in tab order, or to the previous one with a WParam
// other than 0. With an LParam, WParam is the handle of the control that shall have it.
constexpr int WM_NEXTDLGCTL = 0x0028;
// A command of the window menu, by its number in WParam.
constexpr int WM_SYSCOMMAND = 0x0112;

// A window. Make it with CreateComponent<TMyForm>(owner): that reads its resource, then calls CreateWnd and
// OnCreate. Later come OnShow, OnActivate, OnClose and, when it is freed, OnDestroy.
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
    int AlphaBlendValue() const;  // 255 hides all that lies behind
    void SetAlphaBlendValue(int value);
    void SetIcon(const TBitmap& icon);
    // 0 sets no limit.
    void SetMaximumSize(int width, int height);
    // The window that it stays above and closes with: the host's, for a form of a module.
    TForm* PopupParent() const { return popupParent_; }
    void SetPopupParent(TForm* window);
    TMainMenu* Menu() const { return menu_; }
    void SetMenu(TMainMenu* menu);
    // Commands of the window itself, beside its contents: Alt+Space, or the right button beside all controls.
    TPopupMenu& WindowMenu();

    void SetVisible(bool visible) override;
    void BringToFront() override;
    // Runs until a result is set or the window is closed. It may refuse both, by OnCloseQuery or caNone.
    virtual TModalResult ShowModal();
    bool IsModal() const { return modal_; }
    TModalResult ModalResult = mrNone;
    // Asks OnCloseQuery, then does what OnClose says; hides the form unless that wants something else.
    void Close();
    virtual bool CloseQuery();
    // Frees the form when the events under way are done.
    void Release();

    TWinControl* ActiveControl() const;
    void SetActiveControl(TWinControl* control);
    // In tab order, in a circle, among those that can have the focus; null when there is none. From none it is
    // the first one.
    TWinControl* FindNextControl(TWinControl* from, bool forward) const;
    void SelectNext(TWinControl* from, bool forward);
    // Tells the active control that it is left, and enters it again: what was typed there counts from now on. Its page
    // hears nothing. What the control refuses is raised.
    void FinishActiveControl();
    // As if it had been pressed on the form itself; true when somebody took it.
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
    // The steps in which the window is made, in this order, before OnCreate.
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
    // What the window fills when it is maximised; nothing for the screen.
    virtual std::optional<QRect> MaximizedBounds() { return {}; }
    // The focus is with `next` now and everyone was told.
    virtual void FocusChanged(TWinControl* /*previous*/, TWinControl* /*next*/) {}
    // Called once after whatever the user did: the place to enable and disable.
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

    // The focus: see form_focus.cpp.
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
    QRect maximizedBounds_, restoredBounds_;  // of a window that fills less than the screen
    int drawingLocks_ = 0;
    bool modal_ = false;
    bool positioned_ = false;
    bool showsWhenCreated_ = false;
    bool menuChanged_ = false;
    bool updating_ = false;

    TWinControl* activeControl_ = nullptr;   // has the focus, or will when the window is active
    TWinControl* focused_ = this;            // the last one that was entered
    TWinControl* refusedControl_ = nullptr;  // did not get the focus that it was given
    int focusMoveCount_ = 0;
};
Q_DECLARE_OPERATORS_FOR_FLAGS(TForm::TBorderIcons)

// Keeps a form as it looks while many things on it change. Locks may nest.
class DrawingLock {
public:
    explicit DrawingLock(TForm& form);
    ~DrawingLock();
    DrawingLock(const DrawingLock&) = delete;
    DrawingLock& operator=(const DrawingLock&) = delete;

private:
    TForm& form_;
};
