#include "platform/services/desktop.h"

#include <QDesktopServices>
#include <QFileInfo>
#include <QUrl>

#include "platform/runtime/exceptions.h"
#include "platform/services/folders.h"

void OpenWithDesktop(const QString& target) {
    const bool isAddress = target.contains(u"://"_s) || target.startsWith(u"mailto:"_s, Qt::CaseInsensitive);
    const QFileInfo file(NativePath(target));
    if (!isAddress && !file.exists()) throw EOSError(u"Dosya bulunamadı: "_s + target);
    if (!QDesktopServices::openUrl(isAddress ? QUrl(target) : QUrl::fromLocalFile(file.absoluteFilePath())))
        throw EOSError(u"Bu dosyayı açacak bir program yok: "_s + target);
}
