#pragma once

#include <QStringList>
#include <functional>

class SqlDriver;

#include "platform/runtime/text.h"

// The text of an SQL file of this folder, which the library carries with it: "company/triggers.sql".
QString ReadDatabaseFile(const QString& name);
// The names of a folder's files, in order: "company/views/others.sql".
QStringList ListDatabaseFiles(const QString& folder);
// Their texts, one after another.
QString ReadDatabaseFolder(const QString& folder);

// All or nothing: half a company opens and then fails in places nobody expects.
void InTransaction(SqlDriver& driver, const std::function<void()>& fill);
