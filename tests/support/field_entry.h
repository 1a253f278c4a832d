#pragma once

#include "platform/controls/win_control.h"
#include "tests/support/user.h"

// Replaces the text of the field, and stays in it.
inline void TypeOver(TWinControl& field, const QString& text) {
    field.SetFocus();
    Press("Ctrl+A");
    Type(text);
}

// Replaces the text of the field, and goes on to the next field.
inline void Enter(TWinControl& field, const QString& text) {
    TypeOver(field, text);
    Press("Tab");
}
inline void Enter(TWinControl& field, const char* text) { Enter(field, QString::fromUtf8(text)); }
