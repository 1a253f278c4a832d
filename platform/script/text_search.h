#pragma once

#include <QString>

// Text functions for running scripts. Long searches and long texts are stopped by the script's limits.

// Return the position of the first match from `from` on, or of the last match that ends at `end` or before; -1 if there
// is none.
qsizetype FindText(QStringView text, QStringView wanted, qsizetype from, bool ignoresCase);
qsizetype FindLastText(QStringView text, QStringView wanted, qsizetype end, bool ignoresCase);

int CompareIgnoringCase(const QString& a, const QString& b);

void AppendText(QString& text, QStringView more);  // raises error 14 if the text gets too long
