/*
 * Reads SQL files that are built into the library as Qt resources, and runs changes to a database
 * as a unit.
 */
#include "framework/database/database_files.h"

#include <QDir>
#include <QFile>

#include "platform/data/driver.h"
#include "platform/runtime/exceptions.h"

// Q_INIT_RESOURCE must stand outside a namespace. Without it, a static library's resources may be
// missing.
static void InitResources() { Q_INIT_RESOURCE(database); }

QString ReadDatabaseFile(const QString& name) {
    InitResources();
    QFile file(u":/database/"_s + name);
    if (!file.open(QIODevice::ReadOnly)) throw EStreamError(u"missing in the library: "_s + name);
    // The line break keeps a file's last line, perhaps a comment, from running into the next file.
    return QString::fromUtf8(file.readAll()) + u'\n';
}

QStringList ListDatabaseFiles(const QString& folder) {
    InitResources();
    // The order is that of text, so "10.sql" comes before "2.sql". Upgrade files get their version
    // from it.
    QStringList names = QDir(u":/database/"_s + folder).entryList({u"*.sql"_s}, QDir::Files, QDir::Name);
    for (QString& name : names) name.prepend(folder + u'/');
    return names;
}

QString ReadDatabaseFolder(const QString& folder) {
    QString text;
    for (const QString& name : ListDatabaseFiles(folder)) text += ReadDatabaseFile(name);
    return text;
}

void InTransaction(SqlDriver& driver, const std::function<void()>& fill) {
    driver.Begin();
    try {
        fill();
        driver.Commit();
    } catch (...) {
        // A failed Commit also ends here; a failed Begin doesn't.
        driver.RollBack();
        throw;
    }
}
