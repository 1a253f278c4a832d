#pragma once

#include <QHash>

#include "platform/runtime/text.h"

// The two texts in which a query tells what became of a record: the values of its key, and NAME:value for what was
// written. Each value has a line of its own, also one that holds line breaks.

QString JoinChangeLines(const QStringList& lines);
QStringList SplitChangeLines(const QString& text);

// By name; of two lines with one name the later holds.
QHash<QString, QString> ReadNewValues(const QString& newValues);
