#include "platform/services/folders.h"

#include <QDir>
#include <QFile>
#include <QStandardPaths>

#include "platform/runtime/exceptions.h"

QString NativePath(QString path) { return QDir::separator() == u'/' ? path.replace(u'\\', u'/') : path; }

QString SpecialFolder(int number) {
    constexpr int localApplicationData = 28;
    constexpr int commonApplicationData = 35;
    const QString own = QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation);
    if (number == localApplicationData) return QDir::toNativeSeparators(own);
    if (number == commonApplicationData) return QDir::toNativeSeparators(qEnvironmentVariable("ProgramData", own));
    return {};
}

QString TemporaryFolder() {
    const QString folder = QStandardPaths::writableLocation(QStandardPaths::GenericCacheLocation) + u"/zelvar"_s;
    MakePrivateFolder(folder);
    return QDir::toNativeSeparators(folder);
}

QString DocumentsFolder() {
    const QString documents = QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation);
    return QDir(documents).exists() ? documents : QDir::homePath();
}

void MakePrivateFolder(const QString& path) {
    const QString folder = NativePath(path);
    constexpr auto ownerOnly = QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner;
    if (!QDir().mkpath(folder) || !QFile::setPermissions(folder, ownerOnly))
        throw EOSError(u"Klasör oluşturulamadı: "_s + path);
}

void MakePrivateFile(const QString& path) {
    QFile file(NativePath(path));
    constexpr auto ownerOnly = QFile::ReadOwner | QFile::WriteOwner;
    if (!file.open(QIODevice::Append, ownerOnly) || !file.setPermissions(ownerOnly))
        throw EStreamError(u"Dosya yazılamadı: "_s + path);
}
