#pragma once

#include <QHash>

#include "platform/runtime/text.h"

// A query describes a changed record by two texts: the values of its key, and NAME:value for each key field and each
// written field. Each value takes one line, even if it contains line breaks.

QString JoinChangeLines(const QStringList& lines);
QStringList SplitChangeLines(const QString& text);

// Returns the values by field name. If a name occurs twice, the later value counts.
QHash<QString, QString> ReadNewValues(const QString& newValues);
