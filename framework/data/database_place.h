#pragma once

#include "platform/runtime/text.h"

// The sample database, for users who have no database of their own.
constexpr QStringView SampleDatabase = u"Ornek";
constexpr QStringView SampleAccountingDatabase = u"OrnekMuhasebe";  // in the same folder as the sample

// Returns the file of a database without a server. A `database` that contains a folder is the path itself. Others are
// in the user's data folder. The sample has a folder of its own there, because all databases of a folder share one
// ZELVAR database.
QString EmbeddedDatabaseFile(const QString& database);

// Whether missing database files may be created: only until a user has logged in. Later, an empty file would receive
// the user's input instead of the real one, and an empty folder would prevent moving the real one back.
bool MayMakeDatabases();
