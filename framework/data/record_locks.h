#pragma once

#include <functional>
#include <optional>

#include "framework/data/user_rights.h"

// Users can lock a record against changes by others. LOCKEDDATA_MAPPING lists the programs that offer this, each with
// the table and the columns whose values form the key of a lock.
struct LockMapping {
    int module = 0;
    int program = 0;
    QString table;
    QStringList columns;

    bool Covers(const QString& tableName) const;  // whether it is the mapped view or its table
};

// Reads the mappings once, when a module starts, so that writing to a table without locks needs no query for them.
void LoadLockMappings();
std::optional<LockMapping> FindLockMapping(int module, int program);

// Whether the current user may do `operation` on the record: it isn't locked against that, or the lock excepts the
// user.
bool IsRecordOpenToUser(int module, int program, const QString& key, quint8 operation);

// Returns the value that a row has in the database, or nothing for a column that was not read.
using StoredTextReader = std::function<std::optional<QString>(const QString& column)>;
// Raises a warning when the current user may not edit, or delete, that row.
void CheckRowLock(const QString& table, const StoredTextReader& row, UserOperation operation);
// Removes the lock of a deleted row, because a new row may get the same key.
void RemoveRowLock(const QString& table, const StoredTextReader& row);
