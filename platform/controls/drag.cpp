// Dragging from one control to another. Mouse events go to the control where the button was pressed, so the control
// below the mouse is searched here.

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

// Finds the nearest control at this point that has a handler for dragging.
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

// Returns true for a mouse event during dragging, so that the control doesn't handle it otherwise.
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
