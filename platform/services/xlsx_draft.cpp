#include "platform/services/xlsx_draft.h"

#include <minizip/unzip.h>
#include <minizip/zip.h>
#include <zlib.h>

#include <charconv>

#include "platform/runtime/exceptions.h"
#include "platform/services/whole_file.h"

namespace {

constexpr qsizetype FullPrecisionLength = 17;  // a number with fewer characters is already written exactly

// Writes each number with as few digits as it needs: 75.96, where the library wrote 75.95999999999999. So a program
// that reads the file's XML, for example an authority's, finds the exact amount.
QByteArray ShortenNumbers(const QByteArray& sheet) {
    static const QByteArray begin = "<v>", end = "</v>";
    QByteArray text;
    text.reserve(sheet.size());
    qsizetype copied = 0;
    for (qsizetype at = sheet.indexOf(begin); at >= 0; at = sheet.indexOf(begin, at)) {
        at += begin.size();
        const qsizetype size = sheet.indexOf(end, at) - at;
        if (size < FullPrecisionLength) continue;
        const qsizetype cell = sheet.lastIndexOf("<c ", at);
        if (sheet.mid(cell, sheet.indexOf('>', cell) - cell).contains("t=\"str\"")) continue;  // text of a formula
        char shortest[32];
        const char* const last =
            std::to_chars(std::begin(shortest), std::end(shortest), sheet.mid(at, size).toDouble()).ptr;
        text.append(sheet.constData() + copied, at - copied).append(shortest, last - shortest);
        copied = at + size;
    }
    return text.append(sheet.constData() + copied, sheet.size() - copied);
}

qsizetype CountRowBytes(const QByteArray& sheet) {
    static const QByteArray begin = "<sheetData>";
    const qsizetype at = sheet.indexOf(begin);
    return at < 0 ? 0 : sheet.lastIndexOf("</sheetData>") - at - begin.size();
}

// Whether the XML text ends with the end tag of its first element.
bool IsComplete(const QByteArray& part) {
    const qsizetype root = part.indexOf('<', part.startsWith("<?") ? 1 : 0) + 1;
    return part.trimmed().endsWith("</" + part.mid(root, part.indexOf(' ', root) - root) + '>');
}

}  // namespace

XlsxDraft::XlsxDraft(const QString& fileName, Rows rows) : fileName_(fileName) {
    lxw_workbook_options options = {.constant_memory = rows == Streamed};
    if (file_.open()) book_.reset(workbook_new_opt(QFile::encodeName(file_.fileName()).constData(), &options));
    Require(book_ != nullptr);
}

void XlsxDraft::Check(lxw_error error) const {
    if (error == LXW_NO_ERROR) return;
    const bool isDiskError = error >= LXW_ERROR_CREATING_XLSX_FILE && error <= LXW_ERROR_ZIP_CLOSE;
    throw EStreamError(u"Dosya yazılamadı: %1\r\n%2"_s.arg(
        fileName_, isDiskError
                       ? u"Geçici dosyalar yazılamadı, diskte yer kalmamış olabilir. Sistem yöneticinize başvurunuz."_s
                       : QString::fromUtf8(lxw_strerror(error))));
}

void XlsxDraft::Save() {
    QHash<QByteArray, qsizetype> rowBytes;
    lxw_worksheet* sheet;
    STAILQ_FOREACH(sheet, book_->worksheets, list_pointers) {
        if (!sheet->optimize) continue;
        lxw_worksheet_write_single_row(sheet);  // the last row is still in memory
        Require(std::fflush(sheet->file) == 0 && !std::ferror(sheet->file));
        rowBytes["xl/worksheets/sheet" + QByteArray::number(sheet->index + 1) + ".xml"] = std::ftell(sheet->file);
    }
    Check(workbook_close(book_.release()));
    QTemporaryFile copy;
    Require(copy.open());
    CopyTo(copy.fileName(), rowBytes);
    WriteWholeFile(fileName_, ReadWholeFile(copy.fileName()));
}

void XlsxDraft::CopyTo(const QString& path, const QHash<QByteArray, qsizetype>& rowBytes) const {
    const std::unique_ptr<void, int (*)(void*)> source(unzOpen64(QFile::encodeName(file_.fileName()).constData()),
                                                       unzClose);
    std::unique_ptr<void, int (*)(void*)> target(zipOpen64(QFile::encodeName(path).constData(), APPEND_STATUS_CREATE),
                                                 [](void* file) { return zipClose(file, nullptr); });
    Require(source && target);
    for (int found = unzGoToFirstFile(source.get()); found == UNZ_OK; found = unzGoToNextFile(source.get())) {
        unz_file_info64 info;
        char name[256];
        Require(unzGetCurrentFileInfo64(source.get(), &info, name, sizeof name, nullptr, 0, nullptr, 0) == UNZ_OK);
        QByteArray content(qsizetype(info.uncompressed_size), Qt::Uninitialized);
        Require(unzOpenCurrentFile(source.get()) == UNZ_OK);
        Require(unzReadCurrentFile(source.get(), content.data(), unsigned(content.size())) == int(content.size()));
        unzCloseCurrentFile(source.get());
        Require(IsComplete(content));
        if (QByteArrayView(name).startsWith("xl/worksheets/sheet")) {
            // The library deletes streamed rows from the disk once it has copied them. That can make room for the end
            // of the sheet although some rows are missing, so their size is compared.
            const qsizetype size = CountRowBytes(content);
            Require(rowBytes.value(name, size) == size);
            content = ShortenNumbers(content);
        }
        const zip_fileinfo stamp{.tmz_date = {.tm_mday = 1, .tm_mon = 0, .tm_year = 1980}};  // the library's own date
        Require(zipOpenNewFileInZip(target.get(), name, &stamp, nullptr, 0, nullptr, 0, nullptr, Z_DEFLATED,
                                    Z_DEFAULT_COMPRESSION) == ZIP_OK);
        Require(zipWriteInFileInZip(target.get(), content.constData(), unsigned(content.size())) == ZIP_OK);
        Require(zipCloseFileInZip(target.get()) == ZIP_OK);
    }
    Require(zipClose(target.release(), nullptr) == ZIP_OK);
}
