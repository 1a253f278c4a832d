#pragma once

#include "platform/controls/keys.h"
#include "platform/runtime/variant.h"

class TControl;

// What the framework's entry controls have in common.

// The text that the user left in a control last. Ctrl+Right brings it back and goes on to the next control.
class TLastValue {
public:
    void Keep(const QString& text);
    bool IsKept() const { return !value_.IsNull(); }
    QString Text() const { return value_.ToText(); }
    // Whether the key is Ctrl+Right and there is a text to recall.
    bool IsRecalledBy(quint16 key, TShiftState shift) const { return key == Key::Right && shift.ctrl && IsKept(); }

private:
    Variant value_ = Variant::Null();
};

// Moves the focus to the next control, after the current events have been handled.
void GoToNextControl(const TControl& control);

// Finds the label that is named after a control: SICILNO_L for SICILNO and for its copies SICILNO__1 and so on. Returns
// null if there is none.
TControl* FindLabelOf(const TControl& control);
// Enables the control's label if the control is enabled, and otherwise disables it.
void EnableLabelOf(const TControl& control);

// The input mask of dates in the session's format.
QString BuildDateEditMask();
