#pragma once

#include <QString>

class TWinControl;

// Says something right below a control, until the user presses a key or a mouse button. A window has one at most.
void ShowNoteAt(TWinControl& control, const QString& text);
// What is said at the control now.
QString NoteAt(const TWinControl& control);
