// Dragging from control to control. The mouse stays with the control on which it was pressed, so that one
// finds out what lies below it.

#include <QApplication>
#include <QMouseEvent>

#include "platform/controls/screen.h"
#include "platform/controls/win_control.h"

namespace {

struct Drag {
    TControl* source = nullptr;
    bool accepted = false;
    QPoint pressed, at;
};
Drag& CurrentDrag() {
    static Drag drag;
    return drag;
}

struct Target {
    TControl* control;
    QPoint at;
};

// The nearest one that takes part in dragging at all.
Target FindTargetAt(QPoint screenPoint) {
    TControl* control = TControl::Of(QApplication::widgetAt(screenPoint));
    while (control && !control->OnDragOver && !control->OnDragDrop) control = control->Parent();
    return {control, control ? control->ScreenToClient(screenPoint) : QPoint()};
}

}  // namespace

void TControl::BeginDrag() {
    CurrentDrag().source = this;
    CurrentDrag().accepted = false;
    Screen().SetCursor(crNo);
}

bool TControl::Dragging() const { return CurrentDrag().source == this; }

void TControl::EndDrag(bool drop) {
    if (!Dragging()) return;
    const bool accepted = std::exchange(CurrentDrag().accepted, false);
    CurrentDrag().source = nullptr;
    Screen().SetCursor(crDefault);
    const Target target = FindTargetAt(CurrentDrag().at);
    if (drop && accepted && target.control)
        target.control->OnDragDrop(target.control, this, target.at.x(), target.at.y());
}

// True for what the mouse does while something is dragged: the control itself hears nothing of that.
bool TControl::HandleDragEvent(QEvent& event) {
    const auto& mouse = static_cast<QMouseEvent&>(event);
    const QPoint at = mouse.globalPosition().toPoint();
    if (event.type() == QEvent::MouseButtonPress) CurrentDrag().pressed = at;
    if (event.type() == QEvent::MouseMove && DragMode == dmAutomatic && !Dragging() &&
        mouse.buttons() & Qt::LeftButton &&
        (at - CurrentDrag().pressed).manhattanLength() >= QApplication::startDragDistance())
        BeginDrag();
    if (!Dragging()) return false;
    CurrentDrag().at = at;
    if (event.type() == QEvent::MouseButtonRelease) {
        EndDrag(true);
        return true;
    }
    const Target target = FindTargetAt(at);
    CurrentDrag().accepted = target.control && bool(target.control->OnDragDrop);
    if (target.control)
        target.control->OnDragOver(target.control, this, target.at.x(), target.at.y(), CurrentDrag().accepted);
    Screen().SetCursor(CurrentDrag().accepted ? crDrag : crNo);
    return true;
}
