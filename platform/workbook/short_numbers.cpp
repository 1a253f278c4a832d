/*
 * Copies a zip archive entry by entry. In the worksheet entries it replaces each long number in a
 * v element by the shortest digits that give the same double; other entries keep their content. An
 * entry is held in memory as a whole. A failed read or write raises EStreamError, and the smart
 * pointers then close both archives.
 */
#include "platform/workbook/short_numbers.h"

#include <minizip/unzip.h>
#include <minizip/zip.h>
#include <zlib.h>

#include <QByteArray>
#include <QFile>
#include <charconv>
#include <memory>

#include "platform/runtime/exceptions.h"

namespace {

constexpr qsizetype AnyDouble = 17;  // digits, with the point: fewer are exact already

QByteArray WithShortNumbers(const QByteArray& sheet) {
    static const QByteArray begin = "<v>", end = "</v>";
    QByteArray text;
    text.reserve(sheet.size());
    qsizetype copied = 0;
    for (qsizetype at = sheet.indexOf(begin); at >= 0; at = sheet.indexOf(begin, at)) {
        at += begin.size();
        const qsizetype size = sheet.indexOf(end, at) - at;
        // 75.95999999999999 has 17 characters and goes on, 75.96 is skipped. Without an end tag
        // the size is negative, which skips the value too.
        if (size < AnyDouble) continue;
        // The shortest form of a double needs at most 24 characters.
        char shortest[32];
        const char* const last =
            std::to_chars(std::begin(shortest), std::end(shortest), sheet.mid(at, size).toDouble()).ptr;
        // `copied` is the end of what has been taken over. Skipped values don't move it, so they
        // go out with the next piece of text or with the last one.
        text.append(sheet.constData() + copied, at - copied).append(shortest, last - shortest);
        copied = at + size;
    }
    return text.append(sheet.constData() + copied, sheet.size() - copied);
}

void Require(bool done) {
    if (!done) throw EStreamError(u"Çalışma kitabı yazılamadı."_s);
}

}  // namespace

void CopyWithShortNumbers(const QString& from, const QString& to) {
    const std::unique_ptr<void, int (*)(void*)> source(unzOpen64(QFile::encodeName(from).constData()), unzClose);
    std::unique_ptr<void, int (*)(void*)> target(zipOpen64(QFile::encodeName(to).constData(), APPEND_STATUS_CREATE),
                                                 [](void* file) { return zipClose(file, nullptr); });
    Require(source && target);
    for (int found = unzGoToFirstFile(source.get()); found == UNZ_OK; found = unzGoToNextFile(source.get())) {
        unz_file_info64 info;
        char name[256];
        Require(unzGetCurrentFileInfo64(source.get(), &info, name, sizeof name, nullptr, 0, nullptr, 0) == UNZ_OK);
        QByteArray content(qsizetype(info.uncompressed_size), Qt::Uninitialized);
        Require(unzOpenCurrentFile(source.get()) == UNZ_OK);
        // A short read counts as a failure; an empty entry gives 0 on both sides.
        Require(unzReadCurrentFile(source.get(), content.data(), unsigned(content.size())) == int(content.size()));
        unzCloseCurrentFile(source.get());
        if (QByteArrayView(name).startsWith("xl/worksheets/sheet")) content = WithShortNumbers(content);
        const zip_fileinfo stamp{.tmz_date = {.tm_mday = 1, .tm_mon = 0, .tm_year = 1980}};  // as the library's own
        Require(zipOpenNewFileInZip(target.get(), name, &stamp, nullptr, 0, nullptr, 0, nullptr, Z_DEFLATED,
                                    Z_DEFAULT_COMPRESSION) == ZIP_OK);
        Require(zipWriteInFileInZip(target.get(), content.constData(), unsigned(content.size())) == ZIP_OK);
        Require(zipCloseFileInZip(target.get()) == ZIP_OK);
    }
    // zipClose writes the archive's directory, so its result matters. `release` keeps the smart
    // pointer from closing the file again.
    Require(zipClose(target.release(), nullptr) == ZIP_OK);
}
