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

// Something on a form. It owns the widget that shows it and is none itself: whoever uses controls needs no
// widget header, and a widget never outlives its control.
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

    // Where it is in its parent. Normally the parent decides that; a position that code writes takes the control
    // out of the parent's order, a size is kept within it. A width of 0 hides a control that can still be
    // reached by Tab.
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
    // Which edges of a container with free layout it keeps its distance to.
    TAnchors Anchors() const { return anchors_; }
    void SetAnchors(TAnchors anchors) { anchors_ = anchors; }
    // In rows: stands in the row of the one before it.
    bool Beside() const { return beside_; }
    void SetBeside(bool beside);

    bool Visible() const { return visible_; }
    virtual void SetVisible(bool visible);
    void Show() { SetVisible(true); }
    void Hide() { SetVisible(false); }
    bool Showing() const;  // with all that it stands on
    bool Enabled() const { return enabled_; }
    void SetEnabled(bool enabled);

    QString Hint;
    bool ShowHint = false;  // shown when this or a parent says so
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
    TForm* ParentForm() const;  // itself, for a form

    virtual void BringToFront();
    void SendToBack();
    void Invalidate();
    void Refresh() { Repaint(); }
    void Repaint();
    void Update() { Repaint(); }

    // What a press of the mouse or of its key does.
    virtual void Click();
    virtual void DblClick();

    // Within the program, from control to control. With dmAutomatic the mouse begins it.
    TDragMode DragMode = dmManual;
    void BeginDrag();
    bool Dragging() const;
    void EndDrag(bool drop);
    // Of the control below the mouse, with the one that is dragged. The first says whether it may be dropped.
    TDragOverEvent OnDragOver;
    TDragDropEvent OnDragDrop;

    TNotifyEvent OnClick, OnDblClick, OnResize, OnMouseEnter, OnMouseLeave;
    TMouseEvent OnMouseDown, OnMouseUp;
    TMouseMoveEvent OnMouseMove;

    TComponent* ParentComponent() const override;
    void SetParentComponent(TComponent* parent) override;

    // For its container: the size it asks for. What shows a caption is never narrower than that; `isMinimum` is
    // how small those that take spare room may become.
    QSize WantedSize(bool isMinimum = false) const;
    virtual bool NeedsCaptionWidth() const { return false; }
    bool HasOwnWidth() const { return ownWidth_ >= 0; }
    bool HasOwnHeight() const { return ownHeight_ >= 0; }
    bool HasOwnPosition() const { return hasOwnPosition_; }

    // For code that works on the widget itself; it belongs to the control.
    QWidget* Widget() const { return widget_; }
    // The control that a widget, or what is inside it, belongs to.
    static TControl* Of(const QWidget* widget);
    static Qt::CursorShape ToQtCursor(TCursor cursor);

protected:
    // Takes the widget over.
    TControl(TComponent* owner, QWidget* widget);

    // As large as it wants to be, all of its text included.
    virtual QSize PreferredSize() const;
    // For those whose widget knows better when it was clicked.
    virtual bool ReportsClicksItself() const { return false; }
    // The preferred size changed: lets the parent arrange its controls again.
    void ReportSizeChange();

    // What happens to the widget, before it does its own part; true keeps it from that.
    virtual bool HandleWidgetEvent(QEvent& event);
    // Events of an inner widget count as the control's own.
    void Watch(QWidget* inner);
    // For widgets with an edge around their contents: what is drawn, and where the mouse is, is told as the
    // inner widget has it.
    void SetSurface(QWidget* inner);
    bool eventFilter(QObject* watched, QEvent* event) final;

    // For controls that draw themselves: called for each part that needs it once EnableOwnPainting was called.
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
    void KeepDistanceToEdges(QSize growth);  // of the container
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
    int ownWidth_ = -1;  // -1: as large as it likes
    int ownHeight_ = -1;
    bool hasOwnPosition_ = false;  // stands where code put it
    bool beside_ = false;
    bool visible_ = true;
    bool enabled_ = true;
    bool drawsItself_ = false;
    bool clicking_ = false;
};
Q_DECLARE_OPERATORS_FOR_FLAGS(TControl::TAnchors)

using TModalResult = TControl::TModalResult;
using enum TControl::TModalResult;
