#pragma once

#include <QString>

class QLineEdit;

// What comes from elsewhere may hold line breaks and tabs: a spreadsheet ends each copied cell with one. A field of one
// line doesn't show them, and would store them.
QString ReplaceLineBreaks(const QString& text);

// The same for what got into a field by the mouse. Whether there was something to take out.
bool ReplaceLineBreaksIn(QLineEdit& line);
