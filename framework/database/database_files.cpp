#include "framework/database/database_files.h"

#include <QDir>
#include <QFile>

#include "platform/runtime/exceptions.h"

static void InitResources() {
    Q_INIT_RESOURCE(database);
}

QString ReadDatabaseFile(const QString& name) {
    InitResources();
    QFile file(u":/database/"_s + name);
    if (!file.open(QIODevice::ReadOnly)) throw EStreamError(u"missing in the library: "_s + name);
    return QString::fromUtf8(file.readAll()) + u'\n';
}

QString ReadDatabaseFolder(const QString& name) {
    InitResources();
    QString text;
    for (const QString& file : QDir(u":/database/"_s + name).entryList({u"*.sql"_s}, QDir::Files, QDir::Name)) {
        text += ReadDatabaseFile(name + u'/' + file);
    }
    return text;
}
