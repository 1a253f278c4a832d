/*
 * Wraps a Qt scroll area around one inner widget, which ClientWidget hands out as the place for
 * the contents.
 */
#include "platform/controls/scroll_box.h"

#include <QScrollArea>

namespace {

const ClassRegistration<TScrollBox> registration;

QScrollArea& Area(const TControl& control) { return static_cast<QScrollArea&>(*control.Widget()); }

}  // namespace

TScrollBox::TScrollBox(TComponent* owner) : TWinControl(owner, new QScrollArea) {
    Area(*this).setWidget(new QWidget);
    // Without this, the inner widget would keep its own size instead of filling the visible area.
    Area(*this).setWidgetResizable(true);
    Area(*this).setFocusPolicy(Qt::NoFocus);
    Area(*this).setFrameShape(QFrame::NoFrame);
}

QWidget* TScrollBox::ClientWidget() const { return Area(*this).widget(); }
void TScrollBox::ScrollInView(TControl* control) { Area(*this).ensureWidgetVisible(control->Widget()); }

#include "moc_scroll_box.cpp"
