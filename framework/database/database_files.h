#pragma once

#include "platform/runtime/text.h"

// The text of an SQL file of this folder, which the library carries with it: "company/triggers.sql".
QString ReadDatabaseFile(const QString& name);
// All files of a folder, in the order of their names.
QString ReadDatabaseFolder(const QString& name);
