#include "platform/data/embedded/database_file.h"

#include <QCryptographicHash>
#include <QFileInfo>
#include <QRegularExpression>
#include <QtEndian>

#include "platform/data/dialect/sql_errors.h"
#include "platform/data/embedded/engine_values.h"
#include "platform/data/embedded/server_functions.h"
#include "platform/data/embedded/table_upgrade.h"

namespace {

// Only the owner may read the file, because it holds payroll data.
void CreateEmptyFile(const QString& path) {
    QFile file(path);
    const bool made =
        file.open(QIODevice::WriteOnly | QIODevice::NewOnly, QFileDevice::ReadOwner | QFileDevice::WriteOwner);
    if (!made && !QFileInfo::exists(path))  // another process may have created it first
        RaiseSqlError(4060, u"Veritabanı dosyası oluşturulamadı: %1 (%2)"_s.arg(path, file.errorString()));
}

qint64 ReadVersion(Engine& engine) { return engine.Number(u"PRAGMA user_version"_s); }

// Hashes the definition's tables, views, triggers and indexes. Each file stores this number, so that a changed
// definition is noticed.
qint64 HashTablesAndViews(const DatabaseDefinition& definition) {
    const QString text = definition.tables + definition.derived;
    const QByteArray hash = QCryptographicHash::hash(text.toUtf8(), QCryptographicHash::Sha256);
    return qFromBigEndian<qint32>(hash.constData());
}

void DropViewsTriggersAndIndexes(Engine& engine) {
    QString drops;
    {
        EngineStatement names(engine,
                              u"SELECT type || ' IF EXISTS \"' || name || '\"' FROM sqlite_master "
                              "WHERE type IN ('view', 'trigger', 'index') AND sql IS NOT NULL"_s);
        while (names.Step()) drops += u"DROP %1;"_s.arg(ColumnValue(names.Handle(), 0).ToText());
    }
    engine.Run(drops);
}

// Whether the file has a table of this definition. A version number alone doesn't show that, because other programs
// number their files, too.
bool HasTableOfDefinition(Engine& engine, const DatabaseDefinition& definition) {
    EngineStatement names(engine, u"SELECT name FROM sqlite_master WHERE type = 'table'"_s);
    while (names.Step()) {
        const QString name = QRegularExpression::escape(ColumnValue(names.Handle(), 0).ToText());
        if (definition.tables.contains(QRegularExpression(u"(?i)\\bTABLE\\s+\\W?%1\\b"_s.arg(name)))) return true;
    }
    return false;
}

void CreateOrUpgradeTables(Engine& engine, const DatabaseDefinition& definition) {
    const int version = int(ReadVersion(engine));
    const bool isForeign = version == 0 ? engine.Number(u"SELECT count(*) FROM sqlite_master"_s) > 0
                                        : !HasTableOfDefinition(engine, definition);
    if (isForeign)
        RaiseSqlError(948,
                      u"Dosya bu programın veritabanı değil, sistem yöneticinize başvurunuz: %1"_s.arg(engine.Path()));
    if (version > definition.version)
        RaiseSqlError(
            948, u"Veritabanı programın daha yeni bir sürümüyle oluşturulmuş. Önce programı güncelleyiniz: %1"_s.arg(
                     engine.Path()));
    if (version == 0) {
        engine.Run(definition.tables + u';' + definition.derived);
    } else {
        DropViewsTriggersAndIndexes(engine);  // tables can't be changed while views refer to them
        UpgradeTables(engine, definition, version);
        engine.Run(definition.derived + u"; ANALYZE main"_s);
    }
    engine.Run(u"PRAGMA user_version=%1"_s.arg(definition.version));
}

void BringUpToDate(Engine& engine, const DatabaseDefinition& definition) {
    const qint64 definitionHash = HashTablesAndViews(definition);
    const auto isUpToDate = [&] {
        return ReadVersion(engine) == definition.version && engine.Number(u"PRAGMA application_id"_s) == definitionHash;
    };
    if (isUpToDate()) return;
    engine.LockForWriting(u"main"_s);
    try {
        // Another process may have upgraded the file before this one got the lock.
        if (!isUpToDate()) {
            CreateOrUpgradeTables(engine, definition);
            engine.Run(u"PRAGMA application_id=%1"_s.arg(definitionHash));
        }
        engine.Run(u"COMMIT"_s);
    } catch (...) {
        if (engine.IsInTransaction()) engine.Run(u"ROLLBACK"_s);
        throw;
    }
}

}  // namespace

std::unique_ptr<Engine> OpenDatabaseFile(const QString& path, const DatabaseDefinition& definition,
                                         const QString& user) {
    if (!QFileInfo::exists(path)) CreateEmptyFile(path);
    auto engine = std::make_unique<Engine>(path, user);
    RegisterServerFunctions(*engine);
    // With these settings, others can read while one process writes, and committed data survives a power cut.
    engine->Run(u"PRAGMA journal_mode=WAL; PRAGMA synchronous=FULL"_s);
    BringUpToDate(*engine, definition);
    engine->Run(u"PRAGMA foreign_keys=ON"_s);
    return engine;
}

void AttachDatabaseFile(Engine& engine, const DatabaseDefinition& definition, const QString& path,
                        const QString& user) {
    const DatabaseDefinition* attached = FindDatabaseDefinition(definition.attachedDefinition);
    if (!attached) RaiseSqlError(911, u"Veritabanı tanımı bulunamadı: %1"_s.arg(definition.attachedDefinition));
    OpenDatabaseFile(path, *attached, user);  // creates or upgrades the file
    engine.Attach(path, definition.attachedAs);
}
