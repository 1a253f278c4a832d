#pragma once

#include <functional>
#include <optional>

#include "framework/data/user_rights.h"

// Users lock single records against each other. Which programs offer that, and which row a lock stands for, is in
// LOCKEDDATA_MAPPING; a lock's key is made of the values of the mapped columns.
struct LockMapping {
    int module = 0;
    int program = 0;
    QString table;
    QStringList columns;

    bool Covers(const QString& tableName) const;  // the view or the table behind it
};

// Read once, when a module starts: a write to any other table then costs nothing.
void LoadLockMappings();
std::optional<LockMapping> FindLockMapping(int module, int program);

// Whether nobody has locked the record against that, or the user is among those whom the lock lets in.
bool IsRecordOpenToUser(int module, int program, const QString& key, quint8 operation);

// The value that a row has in the database; nothing for a column that was not read.
using StoredTextReader = std::function<std::optional<QString>(const QString& column)>;
// Raises a warning when the current user may not edit, or delete, that row.
void CheckRowLock(const QString& table, const StoredTextReader& row, UserOperation operation);
// After the row was deleted: another one may come under its key.
void RemoveRowLock(const QString& table, const StoredTextReader& row);
