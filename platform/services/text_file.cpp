#include "platform/services/text_file.h"

#include <QFile>
#include <QSaveFile>

#include "platform/runtime/exceptions.h"
#include "platform/services/folders.h"

void WriteTextFile(const QString& path, QStringView text, CodePage page) {
    QSaveFile file(NativePath(path));
    const QByteArray bytes = Encode(text, page);
    if (!file.open(QIODevice::WriteOnly) || file.write(bytes) != bytes.size() || !file.commit())
        throw EStreamError(u"Dosya yazılamadı: %1\r\n%2"_s.arg(path, file.errorString()));
}

QString ReadTextFile(const QString& path, CodePage page) {
    QFile file(NativePath(path));
    if (!file.open(QIODevice::ReadOnly))
        throw EStreamError(u"Dosya okunamadı: %1\r\n%2"_s.arg(path, file.errorString()));
    return Decode(file.readAll(), page);
}
