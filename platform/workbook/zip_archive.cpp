/*
 * Unpacks entries of a ZIP archive through minizip and hands them on in pieces of at most 64 KB,
 * so a large entry needn't fit in memory. The handle has one current entry: Read lets Has select
 * it and then opens it. All reads of an object share one budget of bytes.
 */
#include "platform/workbook/zip_archive.h"

#include <minizip/unzip.h>

#include <QFile>
#include <QScopeGuard>

#include "platform/runtime/exceptions.h"

namespace {

[[noreturn]] void RaiseDamaged() { throw EStreamError(u"Dosya bozuk."_s); }

}  // namespace

ZipArchive::ZipArchive(const QString& fileName, qint64 mostBytes)
    : zip_(unzOpen64(QFile::encodeName(fileName).constData())), bytesLeft_(mostBytes) {
    if (!zip_) RaiseDamaged();
}

ZipArchive::~ZipArchive() { unzClose(zip_); }

bool ZipArchive::Has(const QString& entry) {
    constexpr int ignoringCase = 2;
    return unzLocateFile(zip_, entry.toUtf8().constData(), ignoringCase) == UNZ_OK;
}

void ZipArchive::Read(const QString& entry, const std::function<void(const QByteArray&)>& receive) {
    if (!Has(entry) || unzOpenCurrentFile(zip_) != UNZ_OK) RaiseDamaged();
    auto close = qScopeGuard([this] { unzCloseCurrentFile(zip_); });
    for (;;) {
        QByteArray piece(1 << 16, Qt::Uninitialized);
        const int size = unzReadCurrentFile(zip_, piece.data(), unsigned(piece.size()));
        if (size < 0) RaiseDamaged();
        if (size == 0) break;
        // Charged before receive runs, so the piece that exceeds the limit isn't handed on.
        if ((bytesLeft_ -= size) < 0) throw EStreamError(u"Dosya çok büyük."_s);
        piece.truncate(size);
        receive(piece);
    }
    // From here the result of closing matters. When a wrong checksum raises, receive has already
    // had all the pieces.
    close.dismiss();
    if (unzCloseCurrentFile(zip_) != UNZ_OK) RaiseDamaged();  // fails if the checksum is wrong
}
