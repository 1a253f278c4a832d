#include "platform/controls/key_filter.h"

#include <QApplication>
#include <QKeyEvent>
#include <QWidget>

#include "platform/components/guarded.h"
#include "platform/controls/key_numbers.h"
#include "platform/controls/win_control.h"

namespace {

struct KeyAccess : TWinControl {
    using TWinControl::KeyPress;
    using TWinControl::WantsKey;
};

class HeldEnterFilter : public QObject {
public:
    using QObject::QObject;

private:
    // A key event goes to the window first and then to the widgets in it. Only the first one counts here.
    bool eventFilter(QObject* receiver, QEvent* event) override {
        const bool isPress = event->type() == QEvent::KeyPress;
        if (!receiver->isWindowType() || (!isPress && event->type() != QEvent::KeyRelease)) return false;
        const auto& key = static_cast<const QKeyEvent&>(*event);
        const bool isEnter = KeyNumberOf(key) == Key::Return;
        if (!isPress) {
            if (isEnter) released_ = key.timestamp();
            return false;
        }
        const quint64 before = std::exchange(pressed_, key.timestamp());
        if (!isEnter || !IsRepeated(key, before)) return false;
        const auto* const control = dynamic_cast<TWinControl*>(TControl::Of(QApplication::focusWidget()));
        return !control || !(control->*&KeyAccess::WantsKey)(Key::Return);
    }

    // On a real screen Qt often doesn't recognise that a held key repeats itself: the key is then released and pressed
    // at the same moment. Keys typed while a remote screen was stuck look the same, but they all arrive at once.
    bool IsRepeated(const QKeyEvent& key, quint64 before) const {
        constexpr quint64 atOnce = 10;
        return (key.isAutoRepeat() || key.timestamp() == released_) && key.timestamp() - before >= atOnce;
    }

    quint64 pressed_ = 0, released_ = 0;
};

}  // namespace

KeyFilter::KeyFilter(TWinControl& control, Handler handler) : handler_(std::move(handler)) {
    control.Widget()->installEventFilter(this);
}

bool KeyFilter::eventFilter(QObject*, QEvent* event) {
    if (event->type() != QEvent::KeyPress) return false;
    const auto& key = static_cast<const QKeyEvent&>(*event);
    bool taken = false;
    Guarded([&] { taken = handler_(KeyNumberOf(key), ShiftStateOf(key)); });
    return taken;
}

void SendCharacter(TWinControl& control, QChar character) {
    (control.*&KeyAccess::KeyPress)(character);
    if (character.isNull()) return;
    QKeyEvent typed(QEvent::KeyPress, 0, Qt::NoModifier, QString(character));
    QCoreApplication::sendEvent(control.Widget(), &typed);
}

void IgnoreHeldEnter() { qApp->installEventFilter(new HeldEnterFilter(qApp)); }
