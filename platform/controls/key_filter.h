#pragma once

#include <QObject>
#include <functional>

#include "platform/controls/keys.h"

class TWinControl;

// Sees the keys of a control before it and its form do, as long as it lives: for who lends the control out.
class KeyFilter : public QObject {
public:
    // True keeps the key from everyone else.
    using Handler = std::function<bool(quint16 key, TShiftState shift)>;
    KeyFilter(TWinControl& control, Handler handler);

private:
    bool eventFilter(QObject* watched, QEvent* event) override;

    Handler handler_;
};

// As if it had been typed there: the control and its handler may change or refuse it.
void SendCharacter(TWinControl& control, QChar character);
// Who holds Enter a little too long would press the next button as well, or close a message unread. From now on only
// those who want Enter for themselves get it again and again.
void IgnoreHeldEnter();
