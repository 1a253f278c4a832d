#pragma once

#include "platform/components/component.h"
#include "platform/controls/color.h"
#include "platform/controls/keys.h"

class QEvent;
class QPoint;
class QRect;
class QSize;
class QWidget;
class TCanvas;
class TFont;
class TForm;
class TPopupMenu;
class TWinControl;

// A part of a form that the user sees. It owns the widget that shows it but isn't a widget itself. So code that uses
// controls needs no widget header, and a widget never outlives its control.
class TControl : public TComponent {
    Q_OBJECT
    Q_PROPERTY(int Left READ Left WRITE SetLeft)
    Q_PROPERTY(int Top READ Top WRITE SetTop)
    Q_PROPERTY(int Width READ Width WRITE SetWidth)
    Q_PROPERTY(int Height READ Height WRITE SetHeight)
    Q_PROPERTY(TAlign Align READ Align WRITE SetAlign)
    Q_PROPERTY(TAnchors Anchors READ Anchors WRITE SetAnchors)
    Q_PROPERTY(bool Beside READ Beside WRITE SetBeside)
    Q_PROPERTY(bool Visible READ Visible WRITE SetVisible)
    Q_PROPERTY(bool Enabled READ Enabled WRITE SetEnabled)
    Q_PROPERTY(QString Hint MEMBER Hint)
    Q_PROPERTY(bool ShowHint MEMBER ShowHint)
    Q_PROPERTY(QString HelpKeyword MEMBER HelpKeyword)
    Q_PROPERTY(TFont* Font READ Font WRITE SetFont)
    Q_PROPERTY(bool ParentFont READ ParentFont WRITE SetParentFont)
    Q_PROPERTY(TColor Color READ Color WRITE SetColor)
    Q_PROPERTY(TCursor Cursor READ Cursor WRITE SetCursor)
    Q_PROPERTY(TBiDiMode BiDiMode READ BiDiMode WRITE SetBiDiMode)
    Q_PROPERTY(TPopupMenu* PopupMenu READ PopupMenu WRITE SetPopupMenu)
    Q_PROPERTY(TDragMode DragMode MEMBER DragMode)
    Q_PROPERTY(TNotifyEvent OnClick MEMBER OnClick)
    Q_PROPERTY(TNotifyEvent OnDblClick MEMBER OnDblClick)
    Q_PROPERTY(TNotifyEvent OnResize MEMBER OnResize)
    Q_PROPERTY(TNotifyEvent OnMouseEnter MEMBER OnMouseEnter)
    Q_PROPERTY(TNotifyEvent OnMouseLeave MEMBER OnMouseLeave)
    Q_PROPERTY(TMouseEvent OnMouseDown MEMBER OnMouseDown)
    Q_PROPERTY(TMouseMoveEvent OnMouseMove MEMBER OnMouseMove)
    Q_PROPERTY(TMouseEvent OnMouseUp MEMBER OnMouseUp)
    Q_PROPERTY(TDragOverEvent OnDragOver MEMBER OnDragOver)
    Q_PROPERTY(TDragDropEvent OnDragDrop MEMBER OnDragDrop)

public:
    enum TAlign { alNone, alTop, alBottom, alLeft, alRight, alClient };
    Q_ENUM(TAlign)
    enum TAnchor { akLeft = 1, akTop = 2, akRight = 4, akBottom = 8 };
    Q_DECLARE_FLAGS(TAnchors, TAnchor)
    Q_FLAG(TAnchors)
    enum TAlignment { taLeftJustify, taRightJustify, taCenter };
    Q_ENUM(TAlignment)
    enum TBiDiMode { bdLeftToRight, bdRightToLeft };
    Q_ENUM(TBiDiMode)
    enum TCursor {
        crHandPoint = -21,
        crSizeAll = -22,
        crNo = -18,
        crDrag = -12,
        crHourGlass = -11,
        crSizeWE = -9,
        crSizeNS = -7,
        crIBeam = -4,
        crCross = -3,
        crArrow = -2,
        crNone = -1,
        crDefault = 0,
    };
    Q_ENUM(TCursor)

    enum TDragMode { dmManual, dmAutomatic };
    Q_ENUM(TDragMode)
    using TDragOverEvent = Event<TObject*, TObject*, int, int, bool&>;
    using TDragDropEvent = Event<TObject*, TObject*, int, int>;

    // How a dialog ended: the button that closed it.
    enum TModalResult : int {
        mrNone = 0,
        mrOk = 1,
        mrCancel = 2,
        mrAbort = 3,
        mrRetry = 4,
        mrIgnore = 5,
        mrYes = 6,
        mrNo = 7,
    };
    Q_ENUM(TModalResult)

    ~TControl() override;

    // The position in the parent. Normally the parent's layout decides it; a control whose position is set by code
    // leaves the layout, one whose size is set stays in it. A control of width 0 is invisible but can still be reached
    // by Tab.
    int Left() const;
    void SetLeft(int left);
    int Top() const;
    void SetTop(int top);
    int Width() const;
    void SetWidth(int width);
    int Height() const;
    void SetHeight(int height);
    void SetBounds(int left, int top, int width, int height);
    int ClientWidth() const;
    int ClientHeight() const;
    QRect ClientRect() const;
    QPoint ClientToScreen(QPoint point) const;
    QPoint ScreenToClient(QPoint point) const;

    TAlign Align() const { return align_; }
    void SetAlign(TAlign align);
    // The edges of a container with free layout to which the control keeps its distance.
    TAnchors Anchors() const { return anchors_; }
    void SetAnchors(TAnchors anchors) { anchors_ = anchors; }
    // In the layout `rows`, puts the control into the same row as the one before it.
    bool Beside() const { return beside_; }
    void SetBeside(bool beside);

    bool Visible() const { return visible_; }
    virtual void SetVisible(bool visible);
    void Show() { SetVisible(true); }
    void Hide() { SetVisible(false); }
    bool Showing() const;  // whether it and all its parents are visible
    bool Enabled() const { return enabled_; }
    void SetEnabled(bool enabled);

    QString Hint;
    bool ShowHint = false;  // Hint is shown if this control or a parent has ShowHint
    QString HelpKeyword;

    TFont* Font() const;
    void SetFont(TFont* font);
    bool ParentFont() const;
    void SetParentFont(bool follow);
    TColor Color() const;
    void SetColor(TColor color);
    TCursor Cursor() const { return cursor_; }
    void SetCursor(TCursor cursor);
    TBiDiMode BiDiMode() const { return IsRightToLeft() ? bdRightToLeft : bdLeftToRight; }
    void SetBiDiMode(TBiDiMode mode);
    bool IsRightToLeft() const;

    TPopupMenu* PopupMenu() const { return popupMenu_; }
    void SetPopupMenu(TPopupMenu* menu);

    TWinControl* Parent() const { return parent_; }
    void SetParent(TWinControl* parent);
    TForm* ParentForm() const;  // for a form, the form itself

    virtual void BringToFront();
    void SendToBack();
    void Invalidate();
    void Refresh() { Repaint(); }
    void Repaint();
    void Update() { Repaint(); }

    // Called when the control is clicked with the mouse or pressed by its key.
    virtual void Click();
    virtual void DblClick();

    // Drags the control to another control of the program. With dmAutomatic, the mouse starts this.
    TDragMode DragMode = dmManual;
    void BeginDrag();
    bool Dragging() const;
    void EndDrag(bool drop);
    // Fired for the control below the mouse, with the dragged control as a parameter. OnDragOver says whether it may be
    // dropped there.
    TDragOverEvent OnDragOver;
    TDragDropEvent OnDragDrop;

    TNotifyEvent OnClick, OnDblClick, OnResize, OnMouseEnter, OnMouseLeave;
    TMouseEvent OnMouseDown, OnMouseUp;
    TMouseMoveEvent OnMouseMove;

    TComponent* ParentComponent() const override;
    void SetParentComponent(TComponent* parent) override;

    // The size that the control asks its container for. A control that shows a caption doesn't get narrower than the
    // caption. `isMinimum` asks for the smallest size of controls that can grow.
    QSize WantedSize(bool isMinimum = false) const;
    virtual bool NeedsCaptionWidth() const { return false; }
    bool HasOwnWidth() const { return ownWidth_ >= 0; }
    bool HasOwnHeight() const { return ownHeight_ >= 0; }
    bool HasOwnPosition() const { return hasOwnPosition_; }

    // The control's widget, for code that must work on it directly. The control owns it.
    QWidget* Widget() const { return widget_; }
    // Returns the control to which a widget or the nearest of its parent widgets belongs, or null.
    static TControl* Of(const QWidget* widget);
    static Qt::CursorShape ToQtCursor(TCursor cursor);

protected:
    // Takes ownership of `widget`.
    TControl(TComponent* owner, QWidget* widget);

    // The size that the control would like to have, with room for all of its text.
    virtual QSize PreferredSize() const;
    // For controls whose widget reports clicks by itself. The mouse then causes no Click() here.
    virtual bool ReportsClicksItself() const { return false; }
    // Call this when the preferred size has changed, so that the parent arranges its controls again.
    void ReportSizeChange();

    // Handles an event of the widget before the widget does. If it returns true, the widget doesn't get the event.
    virtual bool HandleWidgetEvent(QEvent& event);
    // Handles the events of an inner widget like those of the control's own widget.
    void Watch(QWidget* inner);
    // For widgets with an edge around their contents. Painting, sizes and mouse positions then refer to the inner
    // widget.
    void SetSurface(QWidget* inner);
    bool eventFilter(QObject* watched, QEvent* event) final;

    // Draws the control, if it has called EnableOwnPainting.
    virtual void Paint(TCanvas&) {}
    void EnableOwnPainting() { drawsItself_ = true; }

    virtual void EnabledChanged() {}
    virtual void MouseDown(TMouseButton button, TShiftState shift, int x, int y);
    virtual void MouseMove(TShiftState shift, int x, int y);
    virtual void MouseUp(TMouseButton button, TShiftState shift, int x, int y);
    virtual void MouseEnter();
    virtual void MouseLeave();
    void Notification(TComponent* component, Operation operation) override;

private:
    friend class ContainerLayout;
    friend class TForm;
    friend class TWinControl;

    void PlaceAt(int left, int top);
    void KeepDistanceToEdges(QSize growth);  // called when the container has grown by `growth`
    void ApplyFont(const TFont& font);
    bool ShowsHint() const;
    bool IgnoresMouse() const;
    bool HandleMouseEvent(QEvent& event);
    bool HandleDragEvent(QEvent& event);

    QWidget* widget_;
    QWidget* surface_;
    TWinControl* parent_ = nullptr;
    TPopupMenu* popupMenu_ = nullptr;
    mutable std::unique_ptr<TFont> font_;
    TColor color_ = clDefault;
    TCursor cursor_ = crDefault;
    TAlign align_ = alNone;
    TAnchors anchors_ = TAnchors(akLeft | akTop);
    int ownWidth_ = -1;  // -1: the preferred width
    int ownHeight_ = -1;
    bool hasOwnPosition_ = false;  // whether code has set the position
    bool beside_ = false;
    bool visible_ = true;
    bool enabled_ = true;
    bool drawsItself_ = false;
    bool clicking_ = false;
};
Q_DECLARE_OPERATORS_FOR_FLAGS(TControl::TAnchors)

using TModalResult = TControl::TModalResult;
using enum TControl::TModalResult;
