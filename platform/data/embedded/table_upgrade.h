#pragma once

#include "platform/data/embedded/definition.h"
#include "platform/data/embedded/engine.h"

// Brings the tables of a file of that version, with their rows, to what the definition says: new tables and columns
// are added, the definition's upgrades run, and a table that still differs is made anew. A column that would be lost
// is an error. Tables that the definition does not name are left alone.
//
// Needs a transaction, no views, triggers or indexes, and references that are not checked.
void UpgradeTables(Engine& engine, const DatabaseDefinition& definition, int version);
