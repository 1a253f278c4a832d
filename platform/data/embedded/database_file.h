#pragma once

#include "platform/data/embedded/definition.h"
#include "platform/data/embedded/engine.h"

// Opens the database, which is made when there is no file yet, and brought to the definition's version when it is
// older. Collation and functions of the server are there; a definition's own functions come later.
std::unique_ptr<Engine> OpenDatabaseFile(const QString& path, const DatabaseDefinition& definition,
                                         const QString& user);

// Makes the attached definition's file known to a connection.
void AttachDatabaseFile(Engine& engine, const DatabaseDefinition& definition, const QString& path, const QString& user);
