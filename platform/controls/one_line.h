#pragma once

#include <QString>

class QLineEdit;

// Replaces line breaks, tabs and other control characters by blanks, or removes them at the ends. A spreadsheet ends
// each copied cell with a line break, which an edit with one line would store without showing it.
QString ReplaceLineBreaks(const QString& text);

// Does the same with text that the mouse has put into an edit. Returns whether there was something to replace.
bool ReplaceLineBreaksIn(QLineEdit& line);
