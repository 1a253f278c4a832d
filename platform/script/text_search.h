#pragma once

#include <QString>

// Work on the texts of a script, within its limits.

// The place of the first one from `from` on, and of the last one that lies before `end`; -1 for none.
qsizetype FindText(QStringView text, QStringView wanted, qsizetype from, bool ignoresCase);
qsizetype FindLastText(QStringView text, QStringView wanted, qsizetype end, bool ignoresCase);

int CompareIgnoringCase(const QString& a, const QString& b);

void AppendText(QString& text, QStringView more);  // raises 14
