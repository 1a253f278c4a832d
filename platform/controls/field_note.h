#pragma once

#include <QString>

class TWinControl;

// Shows a text right below a control, until the user presses a key or a mouse button. There is only one such note at a
// time.
void ShowNoteAt(TWinControl& control, const QString& text);
// Returns the text that ShowNoteAt shows at the control now, or an empty text.
QString NoteAt(const TWinControl& control);
