#pragma once

#include <QObject>
#include <functional>

#include "platform/controls/keys.h"

class TWinControl;

// Gets the keys of a control before the control and its form do, as long as the filter exists.
class KeyFilter : public QObject {
public:
    // Returns true to keep the key from everyone else.
    using Handler = std::function<bool(quint16 key, TShiftState shift)>;
    KeyFilter(TWinControl& control, Handler handler);

private:
    bool eventFilter(QObject* watched, QEvent* event) override;

    Handler handler_;
};

// Acts as if `character` had been typed in the control. The control and its handler may change or refuse it.
void SendCharacter(TWinControl& control, QChar character);
// From now on, a held Enter key counts only once, except in controls that want Enter for themselves. If it repeated, it
// could press the next button as well, or close a message before the user has read it.
void IgnoreHeldEnter();
