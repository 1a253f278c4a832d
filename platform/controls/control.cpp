/*
 * Joins a control to the Qt widget that it owns and turns the widget's events into the control's
 * own handlers. The constructor records the widget in a shared map and installs the control as its
 * event filter, and the destructor undoes both before it deletes the widget. Events go from
 * eventFilter, which sorts out those that don't count, to HandleWidgetEvent and, for the mouse, on
 * to HandleMouseEvent, which calls the virtual methods that fire the On... events. Sizes set by
 * code are kept apart from the widget's actual size; WantedSize combines them with the preferred
 * size, and ReportSizeChange makes the parent's layout ask again.
 */
#include "platform/controls/control.h"

#include <QApplication>
#include <QHelpEvent>
#include <QLabel>
#include <QLayout>
#include <QMouseEvent>
#include <QPainter>
#include <QStyle>
#include <QToolTip>
#include <QWidget>
#include <unordered_map>

#include "platform/components/guarded.h"
#include "platform/controls/application.h"
#include "platform/controls/canvas.h"
#include "platform/controls/form.h"
#include "platform/controls/menu.h"
#include "platform/controls/win_control.h"

namespace {

// Holds an entry from a control's constructor to its destructor. Inner widgets have no entry of
// their own, so Of must climb to find their control.
std::unordered_map<const QObject*, TControl*>& ControlsByWidget() {
    static auto* owners = new std::unordered_map<const QObject*, TControl*>;  // outlives every control
    return *owners;
}

bool IsMouseEvent(QEvent::Type type) {
    return type == QEvent::MouseButtonPress || type == QEvent::MouseButtonRelease ||
           type == QEvent::MouseButtonDblClick || type == QEvent::MouseMove;
}

}  // namespace

// The surface is the widget itself until SetSurface names an inner one, so code that uses surface_
// needs no null check.
TControl::TControl(TComponent* owner, QWidget* widget) : TComponent(owner), widget_(widget), surface_(widget) {
    Application();  // sets the program's look, which every control needs
    ControlsByWidget().emplace(widget, this);
    widget->installEventFilter(this);
}

// The order matters: the parent lets go of the control while its widget still exists, and the
// filter is removed before the deletion, so that events sent while the widget is destroyed don't
// reach a half-destroyed control.
TControl::~TControl() {
    if (parent_) parent_->Remove(*this);
    ControlsByWidget().erase(widget_);
    widget_->removeEventFilter(this);
    delete widget_;
}

Qt::CursorShape TControl::ToQtCursor(TCursor cursor) {
    switch (cursor) {
        case crHandPoint: return Qt::PointingHandCursor;
        case crSizeAll: return Qt::SizeAllCursor;
        case crNo: return Qt::ForbiddenCursor;
        case crDrag: return Qt::DragMoveCursor;
        case crHourGlass: return Qt::WaitCursor;
        case crSizeWE: return Qt::SizeHorCursor;
        case crSizeNS: return Qt::SizeVerCursor;
        case crIBeam: return Qt::IBeamCursor;
        case crCross: return Qt::CrossCursor;
        case crNone: return Qt::BlankCursor;
        // Both give the arrow. SetCursor doesn't come here with crDefault, since it unsets the
        // widget's cursor instead.
        case crArrow:
        case crDefault: break;
    }
    return Qt::ArrowCursor;
}

TControl* TControl::Of(const QWidget* widget) {
    // Begins with the widget itself, so the innermost control wins when controls are nested. A
    // null widget gives null.
    for (; widget; widget = widget->parentWidget())
        if (const auto found = ControlsByWidget().find(widget); found != ControlsByWidget().end()) return found->second;
    return nullptr;
}

int TControl::Left() const { return widget_->x(); }
int TControl::Top() const { return widget_->y(); }
int TControl::Width() const { return widget_->width(); }
int TControl::Height() const { return widget_->height(); }

void TControl::PlaceAt(int left, int top) {
    // Set even if the coordinates stay the same: calling SetLeft with the current position is
    // enough to count as a position set by code.
    hasOwnPosition_ = true;
    widget_->move(left, top);
    ReportSizeChange();
}
void TControl::SetLeft(int left) { PlaceAt(left, Top()); }
void TControl::SetTop(int top) { PlaceAt(Left(), top); }

void TControl::SetWidth(int width) {
    // A negative width must not be stored, since HasOwnWidth takes it to mean that no width was
    // set. SetWidth(-5) therefore stores 0, which is a width of its own.
    ownWidth_ = std::max(width, 0);
    widget_->resize(ownWidth_, Height());
    ReportSizeChange();
}

void TControl::SetHeight(int height) {
    ownHeight_ = std::max(height, 0);
    widget_->resize(Width(), ownHeight_);
    ReportSizeChange();
}

// Afterwards the control has its own position, width and height, so WantedSize no longer depends
// on the preferred size, except for a caption that needs more width.
void TControl::SetBounds(int left, int top, int width, int height) {
    PlaceAt(left, top);
    SetWidth(width);
    SetHeight(height);
}

// An edge moves with the container only if it is anchored. Take a control at left 10 with width
// 100 in a container that grows by 50: with akLeft and akRight it stays at 10 and becomes 150
// wide; with akRight alone its right edge moves first and then its left one, so it stands at 60
// and is still 100 wide; without akRight it doesn't change.
void TControl::KeepDistanceToEdges(QSize growth) {
    const QRect before = widget_->geometry();
    QRect place = before;
    if (anchors_ & akRight) place.setRight(place.right() + growth.width());
    if (anchors_ & akRight && !(anchors_ & akLeft)) place.setLeft(place.left() + growth.width());
    if (anchors_ & akBottom) place.setBottom(place.bottom() + growth.height());
    if (anchors_ & akBottom && !(anchors_ & akTop)) place.setTop(place.top() + growth.height());
    // Records a size only if anchoring has changed it. A control that merely moved keeps following
    // its preferred size. The lower limit of 0 keeps a shrinking container from producing a
    // negative value, which would mean "no own width".
    if (place.width() != before.width()) ownWidth_ = std::max(place.width(), 0);
    if (place.height() != before.height()) ownHeight_ = std::max(place.height(), 0);
    widget_->setGeometry(place);
}

QRect TControl::ClientRect() const { return QRect(0, 0, ClientWidth(), ClientHeight()); }
// Leaves out the frame and margins of the surface, so this can be smaller than Width() even
// without an inner widget.
int TControl::ClientWidth() const { return surface_->contentsRect().width(); }
int TControl::ClientHeight() const { return surface_->contentsRect().height(); }
QPoint TControl::ClientToScreen(QPoint point) const { return surface_->mapToGlobal(point); }
QPoint TControl::ScreenToClient(QPoint point) const { return surface_->mapFromGlobal(point); }

// Takes the larger value in each direction: a hint of 80 x 20 and a minimum of 60 x 25 give 80 x
// 25.
QSize TControl::PreferredSize() const { return widget_->sizeHint().expandedTo(widget_->minimumSizeHint()); }

QSize TControl::WantedSize(bool isMinimum) const {
    QSize size = PreferredSize();
    if (isMinimum) {
        const QSize smallest = widget_->minimumSizeHint();
        // Only directions in which the widget or its inner layout can grow fall back to the
        // minimum. In the others the control asks for its preferred size even as a minimum, so
        // that it isn't squeezed.
        Qt::Orientations grows = widget_->sizePolicy().expandingDirections();
        if (const QLayout* inner = widget_->layout()) grows |= inner->expandingDirections();
        if (grows & Qt::Horizontal) size.setWidth(smallest.width());
        if (grows & Qt::Vertical) size.setHeight(smallest.height());
    }
    // With a caption that needs 70, an own width of 50 gives 70 and one of 120 gives 120. An own
    // width of 0 stays 0, since it hides the control on purpose. This comes last, so that sizes
    // set by code override the hints above.
    if (HasOwnWidth()) size.setWidth(NeedsCaptionWidth() && ownWidth_ ? std::max(ownWidth_, size.width()) : ownWidth_);
    if (HasOwnHeight()) size.setHeight(ownHeight_);
    return size;
}

// Qt then invalidates the layout that holds the widget and arranges it later, so several changes
// in a row don't each cause an arrangement.
void TControl::ReportSizeChange() { widget_->updateGeometry(); }

void TControl::SetAlign(TAlign align) {
    align_ = align;
    ReportSizeChange();
}

void TControl::SetBeside(bool beside) {
    beside_ = beside;
    ReportSizeChange();
}

void TControl::SetVisible(bool visible) {
    if (visible == visible_) return;
    visible_ = visible;
    // Without a parent only the flag changes, since Qt would show a parentless widget as a window
    // of its own.
    if (parent_) widget_->setVisible(visible);
}

// Asks the widget, unlike Visible(), which returns only what was set for this control and stays
// true inside a hidden parent.
bool TControl::Showing() const { return widget_->isVisible(); }

void TControl::SetEnabled(bool enabled) {
    // Compares with the control's own flag, not with the widget's state, which is also disabled
    // whenever a parent is.
    if (enabled == enabled_) return;
    enabled_ = enabled;
    widget_->setEnabled(enabled);
    EnabledChanged();
}

// Creates the font object at the first request. Later requests hand it the widget's current font,
// so that what it inherits is up to date. Changes to the object come back through ApplyFont. The
// control owns the object, and SetParentFont(true) destroys it, so callers shouldn't keep the
// pointer.
TFont* TControl::Font() const {
    if (!font_)
        font_ = std::make_unique<TFont>(widget_->font(), clWindowText,
                                        [this](const TFont& font) { const_cast<TControl*>(this)->ApplyFont(font); });
    else
        font_->InheritFrom(widget_->font());
    return font_.get();
}

void TControl::SetFont(TFont* font) { Font()->Assign(font); }

void TControl::ApplyFont(const TFont& font) {
    widget_->setFont(font.Drawn());
    const QColor color(ColorToRgb(font.Color()));
    // Sets the palette only if the colour differs, so a control whose text colour was never
    // changed goes on inheriting its palette. The disabled group is left alone, which keeps
    // disabled text looking disabled.
    if (QPalette palette = widget_->palette(); palette.color(QPalette::Active, QPalette::Text) != color) {
        for (const QPalette::ColorRole role : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText})
            for (const QPalette::ColorGroup group : {QPalette::Active, QPalette::Inactive})
                palette.setColor(group, role, color);
        widget_->setPalette(palette);
    }
    ReportSizeChange();
}

bool TControl::ParentFont() const { return !font_ || font_->InheritsEverything(); }

void TControl::SetParentFont(bool follow) {
    // There is nothing to do for false: a control stops following its parent when its own font is
    // changed.
    if (!follow) return;
    // An empty QFont has no attributes set, so Qt lets the widget inherit its parent's font again.
    widget_->setFont(QFont());
    font_.reset();
}

TColor TControl::Color() const {
    if (color_ != clDefault) return color_;
    // Resolves clDefault by the kind of surface: entry fields and lists usually draw on Base,
    // other widgets on Window.
    return surface_->backgroundRole() == QPalette::Base ? clWindow : clBtnFace;
}

void TControl::SetColor(TColor color) {
    if (color == color_) return;
    color_ = color;
    QPalette palette = widget_->palette();
    // Uses Color() rather than the parameter, so that clDefault becomes a real colour. color_ must
    // already be set at this point.
    palette.setColor(surface_->backgroundRole(), QColor(ColorToRgb(Color())));
    widget_->setPalette(palette);
    // Qt doesn't fill the background of a plain child widget by itself, so the new colour wouldn't
    // show without this.
    if (surface_->backgroundRole() == QPalette::Window) surface_->setAutoFillBackground(true);
}

void TControl::SetCursor(TCursor cursor) {
    cursor_ = cursor;
    // An unset cursor lets the parent's cursor show through, whereas crArrow forces the arrow.
    if (cursor == crDefault)
        widget_->unsetCursor();
    else
        widget_->setCursor(ToQtCursor(cursor));
}

bool TControl::IsRightToLeft() const { return widget_->isRightToLeft(); }
void TControl::SetBiDiMode(TBiDiMode mode) {
    widget_->setLayoutDirection(mode == bdRightToLeft ? Qt::RightToLeft : Qt::LeftToRight);
}

// Leaves the old container before entering the new one, and parent_ already names the new one when
// Insert runs. With null, the widget loses its parent too and Qt hides it, but the control still
// owns it.
void TControl::SetParent(TWinControl* parent) {
    if (parent == parent_) return;
    if (parent_) parent_->Remove(*this);
    parent_ = parent;
    if (parent)
        parent->Insert(*this);
    else
        widget_->setParent(nullptr);
}

TForm* TControl::ParentForm() const {
    const TControl* top = this;
    while (top->parent_) top = top->parent_;
    // Gives null if the topmost control isn't a form, for example while a container hasn't been
    // put on one yet. Callers must check.
    return qobject_cast<TForm*>(const_cast<TControl*>(top));
}

TComponent* TControl::ParentComponent() const { return parent_; }
// A component that can't contain controls becomes null in the cast, which takes the control out of
// its present parent.
void TControl::SetParentComponent(TComponent* parent) { SetParent(dynamic_cast<TWinControl*>(parent)); }

void TControl::BringToFront() { widget_->raise(); }
void TControl::SendToBack() { widget_->lower(); }
void TControl::Invalidate() { surface_->update(); }
void TControl::Repaint() { surface_->repaint(); }

void TControl::Click() { OnClick(this); }

void TControl::DblClick() { OnDblClick(this); }

void TControl::SetPopupMenu(TPopupMenu* menu) {
    popupMenu_ = menu;
    FreeNotification(menu);
}

void TControl::Notification(TComponent* component, Operation operation) {
    TComponent::Notification(component, operation);
    // The control doesn't own the menu, so it must forget it here; otherwise the next ContextMenu
    // event would use a deleted object.
    if (operation == Operation::Remove && component == popupMenu_) popupMenu_ = nullptr;
}

void TControl::Watch(QWidget* inner) { inner->installEventFilter(this); }

void TControl::SetSurface(QWidget* inner) {
    // The filter on the control's own widget stays, so events of both widgets arrive, and
    // eventFilter tells them apart by `watched`.
    surface_ = inner;
    Watch(inner);
}

bool TControl::eventFilter(QObject* watched, QEvent* event) {
    switch (event->type()) {
        case QEvent::KeyPress:
        case QEvent::KeyRelease: {
            // Ignores keys that code sends. Qt also passes a key that no widget handled up to the form, but it must not
            // count as pressed again in each container.
            if (!event->spontaneous()) return false;
            // On a busy machine a key can arrive before the window system reports that a new window has the focus.
            if (event->type() == QEvent::KeyPress && watched == widget_->window()->focusWidget() &&
                !widget_->isActiveWindow() && !QApplication::activePopupWidget())
                QApplication::setActiveWindow(widget_->window());
            // If no widget has the focus, only the control's own widget counts, so that the key is
            // still reported once and not again for an inner widget.
            const QWidget* focused = QApplication::focusWidget();
            if (focused ? watched != focused : watched != widget_) return false;
            break;
        }
        case QEvent::Paint:
            if (!drawsItself_ || watched != surface_) return false;
            break;
        case QEvent::Resize:
            // A frame and its inner widget both get a Resize event; only the surface's counts, so
            // OnResize fires once and finds the new client size.
            if (watched != surface_) return false;
            break;
        case QEvent::MouseButtonPress:
        case QEvent::MouseButtonRelease:
        case QEvent::MouseButtonDblClick:
        case QEvent::MouseMove:
            // Swallows the event, since Qt would otherwise offer a click on a disabled widget to
            // its parent.
            if (!widget_->isEnabled()) return true;
            break;
        case QEvent::Enter:
        case QEvent::Leave:
        case QEvent::ToolTip:
        case QEvent::ContextMenu:
        case QEvent::Wheel:
        case QEvent::DragEnter:
        case QEvent::Drop:
        case QEvent::Close:
        case QEvent::WindowActivate:
        case QEvent::WindowDeactivate:
        case QEvent::WindowStateChange: break;
        default: return false;
    }
    if (event->type() == QEvent::KeyPress || event->type() == QEvent::MouseButtonRelease)
        if (TForm* form = ParentForm()) form->QueueUpdateActions();
    // Qt passes an unhandled click on to the parent, which wasn't clicked. So clicks end here if the widget itself has
    // no use for them.
    const bool isMine = IsMouseEvent(event->type()) && watched == surface_ && IgnoresMouse();
    bool handled = event->type() == QEvent::KeyPress;  // a key whose handler raises an exception goes no further
    // If the handler raises an exception, the assignment doesn't happen and `handled` keeps its
    // initial value. Events other than key presses then still reach the widget, unless isMine
    // stops them.
    Guarded([&] { handled = HandleWidgetEvent(*event); });
    return handled || isMine;
}

// Whether the widget itself does nothing with the mouse.
bool TControl::IgnoresMouse() const {
    // Compares the exact class, since a class derived from QLabel may well use the mouse. A
    // derived class without Q_OBJECT shares its base's meta object and counts as the base.
    const QMetaObject* const type = widget_->metaObject();
    return drawsItself_ || type == &QWidget::staticMetaObject || type == &QLabel::staticMetaObject;
}

bool TControl::HandleWidgetEvent(QEvent& event) {
    switch (event.type()) {
        case QEvent::Enter: MouseEnter(); return false;
        case QEvent::Leave: MouseLeave(); return false;
        case QEvent::Resize:
            // Arranges the controls in it first, so that the handler finds them at their new positions.
            if (QLayout* layout = OnResize ? widget_->layout() : nullptr) {
                // activate() does nothing for a layout that Qt considers up to date, so it has to
                // be invalidated first.
                layout->invalidate();
                layout->activate();
            }
            OnResize(this);
            return false;
        case QEvent::Paint: {
            // Qt allows painting on a widget only during its paint event, so painter and canvas
            // live no longer than this block. Returning true keeps the widget from drawing over
            // the result.
            QPainter painter(surface_);
            TCanvas canvas(painter);
            Paint(canvas);
            return true;
        }
        case QEvent::ToolTip:
            if (Hint.isEmpty() || !ShowsHint()) return false;
            QToolTip::showText(static_cast<QHelpEvent&>(event).globalPos(), Hint, widget_);
            return true;
        case QEvent::ContextMenu:
            if (!popupMenu_ || !popupMenu_->AutoPopup) return false;
            // Set anew each time before the menu opens, since one menu can serve several controls.
            popupMenu_->PopupComponent = this;
            popupMenu_->Popup(static_cast<QContextMenuEvent&>(event).globalPos());
            return true;
        case QEvent::MouseButtonPress:
        case QEvent::MouseButtonRelease:
        case QEvent::MouseButtonDblClick:
        case QEvent::MouseMove: return HandleMouseEvent(event);
        default: return false;
    }
}

bool TControl::HandleMouseEvent(QEvent& event) {
    // Dragging comes first: an event that it uses causes neither mouse events nor a click.
    if (HandleDragEvent(event)) return true;
    const auto& mouse = static_cast<QMouseEvent&>(event);
    // The event may come from the frame or from an inner widget, each with its own origin, so the
    // position is converted by way of the screen.
    const QPoint at = ScreenToClient(mouse.globalPosition().toPoint());
    const TMouseButton button = mouse.button() == Qt::RightButton    ? TMouseButton::Right
                                : mouse.button() == Qt::MiddleButton ? TMouseButton::Middle
                                                                     : TMouseButton::Left;
    TShiftState held = CurrentShiftState();
    // Worked out before the switch, because a release clears clicking_ before it calls any
    // handler. If the button is pressed on the control but released outside the surface, MouseUp
    // runs without Click.
    const bool clicks = clicking_ && button == TMouseButton::Left && surface_->rect().contains(at);
    switch (event.type()) {
        case QEvent::MouseButtonPress:
            clicking_ = button == TMouseButton::Left && !ReportsClicksItself();
            MouseDown(button, held, at.x(), at.y());
            break;
        case QEvent::MouseButtonDblClick:
            held.twice = true;
            // Qt sends press, release, double click, release. The first release causes Click, and
            // clearing the flag here keeps the second one from causing another after DblClick.
            clicking_ = false;
            MouseDown(button, held, at.x(), at.y());
            if (button == TMouseButton::Left) DblClick();
            break;
        case QEvent::MouseButtonRelease:
            clicking_ = false;
            MouseUp(button, held, at.x(), at.y());
            if (clicks) Click();
            break;
        default: MouseMove(held, at.x(), at.y());
    }
    // The widget still gets the event for its own work, unless eventFilter ends it there because
    // the widget ignores the mouse.
    return false;
}

void TControl::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    OnMouseDown(this, button, shift, x, y);
}
void TControl::MouseMove(TShiftState shift, int x, int y) { OnMouseMove(this, shift, x, y); }
void TControl::MouseUp(TMouseButton button, TShiftState shift, int x, int y) { OnMouseUp(this, button, shift, x, y); }
void TControl::MouseLeave() { OnMouseLeave(this); }
void TControl::MouseEnter() {
    // Qt reports movements without a pressed button only with tracking on. It is switched on only
    // if a handler wants them, which spares other controls these events.
    if (OnMouseMove) surface_->setMouseTracking(true);
    OnMouseEnter(this);
}

// One ShowHint on the way up is enough, so a control can't switch hints off for itself while a
// parent has them on.
bool TControl::ShowsHint() const {
    for (const TControl* control = this; control; control = control->parent_)
        if (control->ShowHint) return true;
    return false;
}

#include "moc_control.cpp"
