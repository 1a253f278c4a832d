#include "platform/data/embedded/database_file.h"

#include <QFileInfo>

#include "platform/data/dialect/sql_errors.h"
#include "platform/data/embedded/server_functions.h"

namespace {

// Payroll data is nobody else's to read.
void CreateEmptyFile(const QString& path) {
    QFile file(path);
    const bool made = file.open(QIODevice::WriteOnly | QIODevice::NewOnly, QFileDevice::ReadOwner | QFileDevice::WriteOwner);
    if (!made && !QFileInfo::exists(path))  // unless another process was quicker
        RaiseSqlError(4060, u"Veritabanı dosyası oluşturulamadı: %1 (%2)"_s.arg(path, file.errorString()));
}

qint64 VersionOf(Engine& engine) { return engine.Number(u"PRAGMA user_version"_s); }

void BringToVersion(Engine& engine, const DatabaseDefinition& definition) {
    if (VersionOf(engine) == definition.version) return;
    engine.BeginWriting();
    try {
        qint64 version = VersionOf(engine);  // another process may have done it meanwhile
        if (version > definition.version)
            RaiseSqlError(948, u"Veritabanı daha yeni bir sürümle oluşturulmuş: %1"_s.arg(engine.Path()));
        if (version == 0) {
            if (engine.Number(u"SELECT count(*) FROM sqlite_master"_s) > 0)
                RaiseSqlError(948, u"Dosya bu programın veritabanı değil: %1"_s.arg(engine.Path()));
            engine.Run(definition.schema);
        } else {
            for (; version < definition.version; ++version) engine.Run(definition.upgrades.at(size_t(version) - 1));
        }
        engine.Run(u"PRAGMA user_version=%1"_s.arg(definition.version));
        engine.Run(u"COMMIT"_s);
    } catch (...) {
        if (engine.IsInTransaction()) engine.Run(u"ROLLBACK"_s);
        throw;
    }
}

}  // namespace

std::unique_ptr<Engine> OpenDatabaseFile(const QString& path, const DatabaseDefinition& definition, const QString& user) {
    if (!QFileInfo::exists(path)) CreateEmptyFile(path);
    auto engine = std::make_unique<Engine>(path, user);
    RegisterServerFunctions(*engine);
    // Readers go on while one writes, and what is committed outlives a power cut.
    engine->Run(u"PRAGMA journal_mode=WAL; PRAGMA synchronous=FULL; PRAGMA foreign_keys=ON"_s);
    BringToVersion(*engine, definition);
    return engine;
}

void AttachDatabaseFile(Engine& engine, const DatabaseDefinition& definition, const QString& path, const QString& user) {
    const DatabaseDefinition* attached = FindDatabaseDefinition(definition.attachedDefinition);
    if (!attached) RaiseSqlError(911, u"Veritabanı tanımı bulunamadı: %1"_s.arg(definition.attachedDefinition));
    OpenDatabaseFile(path, *attached, user);  // makes and upgrades it
    engine.Run(u"ATTACH '%1' AS \"%2\""_s.arg(QString(path).replace(u'\'', u"''"_s), definition.attachedAs));
}
