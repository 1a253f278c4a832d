#pragma once

#include "platform/runtime/text.h"

// The name of the database that shows the programs to who has none of his own.
constexpr QStringView SampleDatabase = u"Ornek";
constexpr QStringView SampleAccountingDatabase = u"OrnekMuhasebe";  // its accounting database, which lies beside it

// Where a database without a server lies. A name with a folder is that file; others lie with the user's own data, the
// sample apart from them, as the databases of a folder share the tables of their family.
QString EmbeddedDatabaseFile(const QString& database);

// Whoever has logged in works with files that are there. Made anew, an empty one would take what he enters, and an
// empty folder the one that is moved back.
bool MayMakeDatabases();
