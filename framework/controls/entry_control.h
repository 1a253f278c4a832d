#pragma once

#include "platform/controls/keys.h"
#include "platform/runtime/variant.h"

class TControl;

// What all entry controls of the framework do alike.

// The text that the user left in a control last. Ctrl+Right brings it back and goes on to the next control.
class TLastValue {
public:
    void Keep(const QString& text);
    bool IsKept() const { return !value_.IsNull(); }
    QString Text() const { return value_.ToText(); }
    // Whether this key asks for a value that is there.
    bool IsRecalledBy(quint16 key, TShiftState shift) const { return key == Key::Right && shift.ctrl && IsKept(); }

private:
    Variant value_ = Variant::Null();
};

// When the events under way are done.
void GoToNextControl(const TControl& control);

// The caption of a control is named after it: SICILNO_L for SICILNO and for its copies, SICILNO__1 and so on. Null when
// it has none.
TControl* FindLabelOf(const TControl& control);
// It is enabled with the control.
void EnableLabelOf(const TControl& control);

// The input mask of dates in the session's format.
QString BuildDateEditMask();
