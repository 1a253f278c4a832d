#pragma once

#include "platform/data/embedded/definition.h"
#include "platform/data/embedded/engine.h"

// Changes the tables in a file of the given version to those of the definition, and keeps their rows: adds new tables
// and columns, runs the definition's upgrades, and rebuilds each table that still differs. Raises an error if a column
// would be lost. Tables that the definition doesn't contain are not changed.
// Call this within a transaction, after removing all views, triggers and indexes, and with foreign keys switched off.
void UpgradeTables(Engine& engine, const DatabaseDefinition& definition, int version);
