/*
 * Decides whether a lock keeps the current user from editing or deleting a row. LoadLockMappings
 * fills a list shared by all threads, and the row functions look up the mappings of a table there,
 * build a key from the row's columns and pass it on. Only IsRecordOpenToUser queries the locks
 * themselves, so a table without a mapping costs no query.
 */
#include "framework/data/record_locks.h"

#include <mutex>

#include "framework/data/xquery.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/right_requests.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/text_routines.h"
#include "framework/foundation/thread_session.h"
#include "platform/runtime/string_list.h"

namespace {

constexpr int RecordLockedText = -6198;
constexpr int EditsAreLocked = 1, DeletionsAreLocked = 2;

// The mutex guards both other members, which are replaced together so that the mappings always
// belong to the named database.
struct {
    std::mutex mutex;
    QString database;
    std::vector<LockMapping> mappings;
} loaded;

// Returns copies, so callers can run queries on the result without holding the mutex.
template <class Condition>
std::vector<LockMapping> FindMappings(Condition condition) {
    const std::lock_guard lock(loaded.mutex);
    std::vector<LockMapping> found;
    std::ranges::copy_if(loaded.mappings, std::back_inserter(found), condition);
    // Mappings of another database don't apply to this session, and without a session none do.
    if (!found.empty() && (!ThreadSession || ThreadSession->DataBaseName() != loaded.database)) found.clear();
    return found;
}

std::vector<LockMapping> FindMappingsOfTable(const QString& table) {
    return FindMappings([&](const LockMapping& mapping) { return mapping.Covers(table); });
}

// Joins the trimmed values in the order of the mapping's columns. One column that wasn't read
// makes the whole key unknown, and the callers then skip the mapping.
std::optional<QString> KeyOf(const LockMapping& mapping, const StoredTextReader& row) {
    QStringList values;
    for (const QString& column : mapping.columns) {
        const std::optional<QString> value = row(column);
        if (!value) return std::nullopt;
        values.append(value->trimmed());
    }
    return JoinLinkData(values);
}

// Removes the prefix from either side of the comparison, so TBLSTOCK and Stock count as the same
// table.
QStringView WithoutTblPrefix(QStringView table) {
    return table.startsWith(u"TBL", Qt::CaseInsensitive) ? table.sliced(3) : table;
}

}  // namespace

bool LockMapping::Covers(const QString& tableName) const {
    // A mapping without columns would give every row the same empty key, so it covers no table.
    return !columns.isEmpty() && SameName(WithoutTblPrefix(table), WithoutTblPrefix(tableName));
}

void LoadLockMappings() {
    std::vector<LockMapping> mappings;
    TXQuery query(nullptr);
    for (query.RecSQL(u"SELECT * FROM LOCKEDDATA_MAPPING"_s); !query.Eof(); query.Next()) {
        LockMapping& mapping = mappings.emplace_back();
        mapping.module = int(query.FieldByName(u"MODUL_NO")->AsInteger());
        mapping.program = int(query.FieldByName(u"PROGRAM_NO")->AsInteger());
        mapping.table = query.FieldByName(u"TABLENAME")->AsString().trimmed();
        // Reads COLUMN1, COLUMN2 and so on until the result has no such column, so the table may
        // have any number of them.
        for (int n = 1; const TField* const column = query.FindField(u"COLUMN%1"_s.arg(n)); ++n)
            mapping.columns.append(column->AsString().trimmed());
        // Unused columns are empty and drop out: A, empty, C becomes A, C.
        mapping.columns.removeAll(QString());
    }
    // Taken only after the query has finished, so other threads don't wait for the database.
    const std::lock_guard lock(loaded.mutex);
    loaded.database = Session().DataBaseName();
    loaded.mappings = std::move(mappings);
}

std::optional<LockMapping> FindLockMapping(int module, int program) {
    const auto found =
        FindMappings([=](const LockMapping& any) { return any.module == module && any.program == program; });
    return found.empty() ? std::nullopt : std::optional(found.front());
}

bool IsRecordOpenToUser(int module, int program, const QString& key, quint8 operation) {
    if (key.isEmpty()) return true;
    // A stored 0 locks against every operation. A delete also matches 2 and an operation below it
    // 1; anything above it matches only 0.
    const int locked = operation == DeleteOperation  ? DeletionsAreLocked
                       : operation < DeleteOperation ? EditsAreLocked
                                                     : 0;
    const QString lockedOperation = IsNullSQL(u"LDM.KILITLENECEK_ISLEM"_s, ftInteger);
    TXQuery lock(nullptr);
    if (!lock.RecSQL(u"SELECT LDM.INCKEYNO INCKEYNO FROM LOCKEDDATAMAS LDM\r\nWHERE LDM.MODUL_NO="_s +
                     QString::number(module) + u" AND LDM.PROGRAM_NO="_s + QString::number(program) +
                     u" AND LDM.KEYDATA="_s + QuotedSQLStr(key) + u"\r\n AND ("_s + lockedOperation + u"=0 OR "_s +
                     lockedOperation + u'=' + QString::number(locked) + u')'))
        return true;
    // Reached only when a matching lock exists; a row here names the user as an exception to it.
    TXQuery allowed(nullptr);
    return allowed.RecSQL(
        u"SELECT LDY.YETKILI_KULLANICI_NO FROM LOCKEDDATAYETKILILER LDY\r\nWHERE LDY.LOCKEDDATAMAS_ID="_s +
        lock.FieldByName(u"INCKEYNO")->AsString() + u"\r\n  AND LDY.YETKILI_KULLANICI_NO="_s +
        QString::number(Session().Zelvar_User()));
}

void CheckRowLock(const QString& table, const StoredTextReader& row, UserOperation operation) {
    // A table can have several mappings, and one lock that excludes the user is enough for the
    // warning.
    for (const LockMapping& mapping : FindMappingsOfTable(table)) {
        const std::optional<QString> key = KeyOf(mapping, row);
        if (key && !IsRecordOpenToUser(mapping.module, mapping.program, *key, operation))
            RaiseWarning(GetTextById(RecordLockedText));
    }
}

void RemoveRowLock(const QString& table, const StoredTextReader& row) {
    for (const LockMapping& mapping : FindMappingsOfTable(table))
        if (const auto key = KeyOf(mapping, row)) UnlockData(mapping.module, mapping.program, *key);
}
