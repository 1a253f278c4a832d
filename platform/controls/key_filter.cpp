#include "platform/controls/key_filter.h"

#include <QCoreApplication>
#include <QKeyEvent>
#include <QWidget>

#include "platform/components/guarded.h"
#include "platform/controls/key_numbers.h"
#include "platform/controls/win_control.h"

KeyFilter::KeyFilter(TWinControl& control, Handler handler) : handler_(std::move(handler)) {
    control.Widget()->installEventFilter(this);
}

bool KeyFilter::eventFilter(QObject*, QEvent* event) {
    if (event->type() != QEvent::KeyPress) return false;
    const auto& key = static_cast<const QKeyEvent&>(*event);
    bool taken = false;
    Guarded([&] { taken = handler_(KeyNumberOf(key), HeldIn(key)); });
    return taken;
}

void SendCharacter(TWinControl& control, QChar character) {
    struct Keyboard : TWinControl {
        using TWinControl::KeyPress;
    };
    (control.*&Keyboard::KeyPress)(character);
    if (character.isNull()) return;
    QKeyEvent typed(QEvent::KeyPress, 0, Qt::NoModifier, QString(character));
    QCoreApplication::sendEvent(control.Widget(), &typed);
}
