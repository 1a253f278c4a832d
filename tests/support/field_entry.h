#pragma once

#include "platform/controls/win_control.h"
#include "tests/support/user.h"

// Types over what the field holds, and stays in it.
inline void TypeOver(TWinControl& field, const QString& text) {
    field.SetFocus();
    Press("Ctrl+A");
    Type(text);
}

// The same, and goes on to the next field.
inline void Enter(TWinControl& field, const QString& text) {
    TypeOver(field, text);
    Press("Tab");
}
inline void Enter(TWinControl& field, const char* text) { Enter(field, QString::fromUtf8(text)); }
