#include "platform/services/whole_file.h"

#include <QDir>
#include <QSaveFile>
#include <algorithm>
#include <cerrno>

#include "platform/runtime/exceptions.h"
#include "platform/services/folders.h"

namespace {

// Returns a Turkish text for the usual errors, because the system describes them in English.
QString DescribeError(const QFileDevice& file) {
    const std::pair<int, QString> reasons[] = {{ENOENT, u"Böyle bir dosya ya da klasör yok."_s},
                                               {ENOTDIR, u"Böyle bir klasör yok."_s},
                                               {EACCES, u"Dosyaya ya da klasörüne erişim izniniz yok."_s},
                                               {EROFS, u"Disk salt okunur."_s},
                                               {ENAMETOOLONG, u"Dosyanın adı çok uzun."_s}};
    for (const auto& [number, reason] : reasons)
        if (file.errorString() == qt_error_string(number)) return reason;
    return file.errorString();
}

// On a full disk, QSaveFile may write only a part of a large block, report success and replace the file by what it has.
// Nor does commit() report that the last, buffered bytes didn't fit. This class notices both.
class CheckedFile : public QSaveFile {
public:
    using QSaveFile::QSaveFile;

    bool Commit() { return failure_.isEmpty() && RecordFailure(flush()) && RecordFailure(commit()); }
    QString Failure() const { return failure_.isEmpty() ? DescribeError(*this) : failure_; }

private:
    qint64 writeData(const char* data, qint64 size) override {
        return failure_.isEmpty() && RecordFailure(QSaveFile::writeData(data, size) == size) ? size : -1;
    }

    // After a part has been written, only errno tells why the rest couldn't be.
    bool RecordFailure(bool succeeded) {
        if (succeeded) return true;
        const bool isFull = errno == ENOSPC || errno == EFBIG || error() == ResourceError;
        failure_ = isFull ? u"Diskte yer kalmadı."_s : DescribeError(*this);
        return false;
    }

    QString failure_;
};

}  // namespace

void StreamWholeFile(const QString& path, const std::function<void(QIODevice&)>& write) {
    CheckedFile file(NativePath(path));
    if (file.open(QIODevice::WriteOnly)) write(file);
    if (!file.isOpen() || !file.Commit()) throw EStreamError(u"Dosya yazılamadı: %1\r\n%2"_s.arg(path, file.Failure()));
}

void WriteWholeFile(const QString& path, QByteArrayView bytes) {
    StreamWholeFile(path, [bytes](QIODevice& file) { file.write(bytes.data(), bytes.size()); });
}

QByteArray ReadWholeFile(const QString& path) {
    QFile file(NativePath(path));
    QByteArray bytes;
    if (file.open(QIODevice::ReadOnly)) bytes = file.readAll();
    if (file.error() != QFile::NoError)
        throw EStreamError(u"Dosya okunamadı: %1\r\n%2"_s.arg(path, DescribeError(file)));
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
