#include "framework/data/record_locks.h"

#include <map>
#include <mutex>
#include <set>

#include "framework/data/conn_transactions.h"
#include "framework/data/record_locks_in_scripts.h"
#include "framework/data/sql.h"
#include "framework/data/statement_kind.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/right_requests.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/text_routines.h"
#include "framework/foundation/thread_session.h"
#include "platform/runtime/string_list.h"

namespace {

constexpr int RecordLockedText = -6198;
constexpr int EditsLocked = 1, DeletionLocked = 2;

struct {
    std::mutex mutex;
    QString database;
    std::vector<LockMapping> mappings;
    std::vector<const LockedDetail*> details;
} loaded;

template <class Condition>
std::vector<LockMapping> MappingsWhere(Condition condition) {
    const std::lock_guard lock(loaded.mutex);
    std::vector<LockMapping> found;
    std::ranges::copy_if(loaded.mappings, std::back_inserter(found), condition);
    if (!found.empty() && (!ThreadSession || ThreadSession->DataBaseName() != loaded.database)) found.clear();
    return found;
}

std::vector<LockMapping> MappingsOf(const QString& table) {
    return MappingsWhere([&](const LockMapping& mapping) { return mapping.Covers(table); });
}

std::optional<QString> KeyOf(const LockMapping& mapping, const StoredText& row) {
    QStringList values;
    for (const QString& column : mapping.columns) {
        const std::optional<QString> value = row(column);
        if (!value) return std::nullopt;
        values.append(value->trimmed());
    }
    return JoinLinkData(values);
}

// For a row of which a part of the key is unknown: every lock that it may have.
QStringList PossibleKeysOf(const LockMapping& mapping, const StoredText& row) {
    QStringList keys;
    for (const TXQuery& locks : Rows(Sql(u"SELECT KEYDATA FROM LOCKEDDATAMAS WHERE MODUL_NO=%1 AND PROGRAM_NO=%2",
                                         mapping.module, mapping.program))) {
        const QString key = locks.Field(0)->AsString();
        const QStringList values = SplitLinkData(key);
        bool fits = true;
        for (qsizetype i = 0; i < mapping.columns.size() && fits; ++i)
            if (const auto own = row(mapping.columns[i]))
                fits = CompareAsDatabase(own->trimmed(), values.value(i)) == 0;
        if (fits) keys.append(key);
    }
    return keys;
}

QStringView WithoutPrefix(QStringView table) {
    return table.startsWith(u"TBL", Qt::CaseInsensitive) ? table.sliced(3) : table;
}

std::vector<const LockedDetail*> DetailsOf(const LockMapping& mapping) {
    const std::lock_guard lock(loaded.mutex);
    std::vector<const LockedDetail*> found = loaded.details;
    std::erase_if(found, [&](const LockedDetail* detail) { return !mapping.Covers(detail->master); });
    return found;
}

struct LockedRecord {
    int locked = 0;
    std::multiset<QStringList> rows;  // as much of them as must stay
    bool operator==(const LockedRecord&) const = default;
};

// By their keys, those that are locked against the current user.
using LockedRecords = std::map<QString, LockedRecord>;

LockedRecords ReadLockedRecords(const LockMapping& mapping) {
    LockedRecords records;
    std::vector<QStringList> keyValues(size_t(mapping.columns.size()));
    for (const TXQuery& lock : Rows(Sql(
             u"SELECT KEYDATA, KILITLENECEK_ISLEM FROM LOCKEDDATAMAS LDM WHERE MODUL_NO=%1 AND PROGRAM_NO=%2 AND NOT "
             "EXISTS (SELECT LDY.INCKEYNO FROM LOCKEDDATAYETKILILER LDY WHERE LDY.LOCKEDDATAMAS_ID=LDM.INCKEYNO AND "
             "LDY.YETKILI_KULLANICI_NO=%3) "
             // Without its mapping a lock would be gone at the next login.
             "AND EXISTS (SELECT M.MODUL_NO FROM LOCKEDDATA_MAPPING M WHERE M.MODUL_NO=%1 AND M.PROGRAM_NO=%2)",
             mapping.module, mapping.program, Session().Zelvar_User()))) {
        const QString key = lock.Field(0)->AsString();
        records[key].locked = int(lock.Field(1)->AsInteger());
        const QStringList values = SplitLinkData(key);
        for (size_t i = 0; i < keyValues.size(); ++i) keyValues[i].append(values.value(qsizetype(i)));
    }
    if (records.empty()) return records;

    QStringList conditions;
    for (size_t i = 0; i < keyValues.size(); ++i)
        conditions.append(Sql(u"%1 IN (%2)", Raw(mapping.columns[qsizetype(i)]), keyValues[i]));
    const auto keep = [&](const QString& table, const QString& columns, bool isDetail) {
        for (const TXQuery& row :
             Rows(Sql(u"SELECT %1 FROM %2 WHERE %3", Raw(columns), Raw(table), Raw(conditions.join(u" AND "))))) {
            const auto record = records.find(
                *KeyOf(mapping, [&](const QString& column) { return row.FieldByName(column)->AsString(); }));
            if (record == records.end()) continue;
            QStringList values = {table};
            if (record->second.locked != DeletionLocked)
                for (const TField* field : row.Fields()) values.append(field->AsString());
            else if (isDetail)
                continue;
            record->second.rows.insert(values);
        }
    };
    // The table behind the view: a statement may name it, and so reach the rows of any company.
    keep(u"TBL"_s + WithoutPrefix(mapping.table).toString(), u"*"_s, false);
    for (const LockedDetail* detail : DetailsOf(mapping)) keep(detail->table, detail->columns, true);
    return records;
}

std::vector<LockedRecords> ReadLockedRecords() {
    std::vector<LockedRecords> all;
    for (const LockMapping& mapping : MappingsWhere([](const LockMapping& any) { return !any.columns.isEmpty(); }))
        if (LockedRecords records = ReadLockedRecords(mapping); !records.empty()) all.push_back(std::move(records));
    return all;
}

void KeepLockedRecords(bool mayChange, const std::function<void()>& send) {
    if (!mayChange || ReadLockedRecords().empty()) return send();
    ConnTransaction transaction;
    // Read again: what a colleague stored until the transaction began is not this statement's doing.
    const std::vector<LockedRecords> before = ReadLockedRecords();
    send();
    if (ReadLockedRecords() != before) RaiseWarning(GetTextById(RecordLockedText));
    transaction.Commit();
}

}  // namespace

bool LockMapping::Covers(const QString& tableName) const {
    return !columns.isEmpty() && SameName(WithoutPrefix(table), WithoutPrefix(tableName));
}

void LoadLockMappings() {
    std::vector<LockMapping> mappings;
    TXQuery query(nullptr);
    for (query.RecSQL(u"SELECT * FROM LOCKEDDATA_MAPPING"_s); !query.Eof(); query.Next()) {
        LockMapping& mapping = mappings.emplace_back();
        mapping.module = int(query.FieldByName(u"MODUL_NO")->AsInteger());
        mapping.program = int(query.FieldByName(u"PROGRAM_NO")->AsInteger());
        mapping.table = query.FieldByName(u"TABLENAME")->AsString().trimmed();
        for (int n = 1; const TField* const column = query.FindField(u"COLUMN%1"_s.arg(n)); ++n)
            mapping.columns.append(column->AsString().trimmed());
        mapping.columns.removeAll(QString());
    }
    const std::lock_guard lock(loaded.mutex);
    loaded.database = Session().DataBaseName();
    loaded.mappings = std::move(mappings);
}

std::optional<LockMapping> FindLockMapping(int module, int program) {
    const auto found =
        MappingsWhere([=](const LockMapping& any) { return any.module == module && any.program == program; });
    return found.empty() ? std::nullopt : std::optional(found.front());
}

bool IsRecordOpenToUser(int module, int program, const QString& key, quint8 operation) {
    if (key.isEmpty()) return true;
    const int locked = operation == DeleteOperation ? DeletionLocked : operation < DeleteOperation ? EditsLocked : 0;
    const QString lockedOperation = IsNullSQL(u"LDM.KILITLENECEK_ISLEM"_s, ftInteger);
    TXQuery lock(nullptr);
    if (!lock.RecSQL(u"SELECT LDM.INCKEYNO INCKEYNO FROM LOCKEDDATAMAS LDM\r\nWHERE LDM.MODUL_NO="_s +
                     QString::number(module) + u" AND LDM.PROGRAM_NO="_s + QString::number(program) +
                     u" AND LDM.KEYDATA="_s + QuotedSQLStr(key) + u"\r\n AND ("_s + lockedOperation + u"=0 OR "_s +
                     lockedOperation + u'=' + QString::number(locked) + u')'))
        return true;
    TXQuery allowed(nullptr);
    return allowed.RecSQL(
        u"SELECT LDY.YETKILI_KULLANICI_NO FROM LOCKEDDATAYETKILILER LDY\r\nWHERE LDY.LOCKEDDATAMAS_ID="_s +
        lock.FieldByName(u"INCKEYNO")->AsString() + u"\r\n  AND LDY.YETKILI_KULLANICI_NO="_s +
        QString::number(Session().Zelvar_User()));
}

void CheckRecordLock(int module, int program, const QString& key, UserOperation operation) {
    if (!IsRecordOpenToUser(module, program, key, operation)) RaiseWarning(GetTextById(RecordLockedText));
}

void CheckRowLock(const QString& table, const StoredText& row, UserOperation operation) {
    for (const LockMapping& mapping : MappingsOf(table)) {
        const std::optional<QString> whole = KeyOf(mapping, row);
        for (const QString& key : whole ? QStringList{*whole} : PossibleKeysOf(mapping, row))
            CheckRecordLock(mapping.module, mapping.program, key, operation);
    }
}

void RemoveRowLock(const QString& table, const StoredText& row) {
    for (const LockMapping& mapping : MappingsOf(table))
        if (const auto key = KeyOf(mapping, row)) UnlockData(mapping.module, mapping.program, *key);
}

void ExecuteForScript(TXQuery& query, const QString& statement) {
    // Without a text of its own the call sends the one that the query holds.
    KeepLockedRecords(ChangesData(statement.isEmpty() ? query.SQL()->Text() : statement),
                      [&] { query.Execute(statement); });
}

bool RecSQLForScript(TXQuery& query, const QString& statement) {
    bool found = false;
    KeepLockedRecords(ChangesData(statement), [&] { found = query.RecSQL(statement); });
    return found;
}

void SetActiveForScript(TXQuery& query, bool active) {
    KeepLockedRecords(active && ChangesData(query.SQL()->Text()), [&] { query.SetActive(active); });
}

// The query of a window follows that window's rules, and its events may ask the user.
void PostForScript(TXQuery& query) {
    KeepLockedRecords(!query.Owner(), [&] { query.Post(); });
}
void DeleteForScript(TXQuery& query) {
    KeepLockedRecords(!query.Owner(), [&] { query.Delete(); });
}

LockedDetail::LockedDetail(QString master, QString table, QString columns)
    : master(std::move(master)), table(std::move(table)), columns(std::move(columns)) {
    const std::lock_guard lock(loaded.mutex);
    loaded.details.push_back(this);
}

LockedDetail::~LockedDetail() {
    const std::lock_guard lock(loaded.mutex);
    std::erase(loaded.details, this);
}
