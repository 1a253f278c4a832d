#pragma once

#include <QStringList>

#include "platform/runtime/text.h"

// The text of an SQL file of this folder, which the library carries with it: "company/triggers.sql".
QString ReadDatabaseFile(const QString& name);
// The names of a folder's files, in order: "company/views/others.sql".
QStringList DatabaseFilesIn(const QString& folder);
// Their texts, one after another.
QString ReadDatabaseFolder(const QString& folder);
