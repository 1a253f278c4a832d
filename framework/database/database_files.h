#pragma once

#include <QStringList>
#include <functional>

class SqlDriver;

#include "platform/runtime/text.h"

// Returns an SQL file of this folder, which is built into the library, for example "company/triggers.sql".
QString ReadDatabaseFile(const QString& name);
// Returns the names of a folder's files in alphabetical order, for example "company/views/others.sql".
QStringList ListDatabaseFiles(const QString& folder);
// Returns the contents of all files of a folder, one after another.
QString ReadDatabaseFolder(const QString& folder);

// Runs `fill` in a transaction. Otherwise a database could contain half a company, which would fail later in unexpected
// places.
void InTransaction(SqlDriver& driver, const std::function<void()>& fill);
