#include "platform/services/desktop.h"

#include <QDesktopServices>
#include <QFileInfo>
#include <QMimeDatabase>
#include <QProcess>
#include <QUrl>

#include "platform/runtime/exceptions.h"
#include "platform/services/folders.h"

namespace {

// When the desktop finds no program for a file, it doesn't report that to us, so we look for one before opening the
// file.
bool HasProgramFor(const QFileInfo& file) {
    QProcess query;
    query.start(u"xdg-mime"_s, {u"query"_s, u"default"_s, QMimeDatabase().mimeTypeForFile(file).name()});
    return !query.waitForFinished() || !query.readAllStandardOutput().trimmed().isEmpty();
}

}  // namespace

void OpenWithDesktop(const QString& target) {
    const bool isAddress = target.contains(u"://"_s) || target.startsWith(u"mailto:"_s, Qt::CaseInsensitive);
    const QFileInfo file(NativePath(target));
    if (!isAddress && !file.exists()) throw EOSError(u"Dosya bulunamadı: "_s + target);
    if ((file.isFile() && !HasProgramFor(file)) ||
        !QDesktopServices::openUrl(isAddress ? QUrl(target) : QUrl::fromLocalFile(file.absoluteFilePath())))
        throw EOSError(u"Bilgisayarınızda bu dosyayı açacak program yok, sistem yöneticinize başvurunuz: "_s + target);
}
