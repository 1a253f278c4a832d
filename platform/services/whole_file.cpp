#include "platform/services/whole_file.h"

#include <QDir>
#include <QSaveFile>
#include <algorithm>

#include "platform/runtime/exceptions.h"
#include "platform/services/folders.h"

// commit() alone does not tell when the last, buffered bytes found no room.
void StreamWholeFile(const QString& path, const std::function<void(QIODevice&)>& write) {
    QSaveFile file(NativePath(path));
    if (file.open(QIODevice::WriteOnly)) write(file);
    if (!file.isOpen() || file.error() != QFile::NoError || !file.flush() || !file.commit())
        throw EStreamError(u"Dosya yazılamadı: %1\r\n%2"_s.arg(path, file.errorString()));
}

void WriteWholeFile(const QString& path, QByteArrayView bytes) {
    StreamWholeFile(path, [bytes](QIODevice& file) { file.write(bytes.data(), bytes.size()); });
}

QByteArray ReadWholeFile(const QString& path) {
    QFile file(NativePath(path));
    QByteArray bytes;
    if (file.open(QIODevice::ReadOnly)) bytes = file.readAll();
    if (file.error() != QFile::NoError)
        throw EStreamError(u"Dosya okunamadı: %1\r\n%2"_s.arg(path, file.errorString()));
    return bytes;
}

QString FindFileBelow(const QString& folder, const QString& path) {
    QString found = NativePath(folder);
    for (const QString& part : QString(path).replace(u'\\', u'/').split(u'/', Qt::SkipEmptyParts)) {
        const QDir above(found);
        const QStringList names = above.exists(part) ? QStringList{part} : above.entryList();
        const auto name = std::ranges::find_if(names, [&](const QString& other) { return SameName(other, part); });
        if (name == names.end()) return {};
        found = above.filePath(*name);
    }
    return QFileInfo(found).isFile() ? found : QString();
}
