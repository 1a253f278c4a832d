#pragma once

#include "platform/data/embedded/definition.h"
#include "platform/data/embedded/engine.h"

// Opens a database file. Creates it when it is missing, and upgrades an older one to the definition's version. The
// connection then has the collation and functions of SQL Server, but not yet the definition's own functions.
std::unique_ptr<Engine> OpenDatabaseFile(const QString& path, const DatabaseDefinition& definition,
                                         const QString& user);

// Attaches the file of the definition's second database to a connection.
void AttachDatabaseFile(Engine& engine, const DatabaseDefinition& definition, const QString& path, const QString& user);
