/*
 * Finds the version that a library or program carries as text, and the file that a piece of
 * running code came from. The version is read by searching the mapped bytes of the file for its
 * mark, so the library isn't loaded for it.
 */
#include "platform/libraries/library_file.h"

#include <dlfcn.h>

#include <QFile>
#include <QFileInfo>
#include <string>
#include <string_view>

#include "platform/services/folders.h"

namespace {

// Put together at run time, so that a search in this library's own file doesn't find the text here.
std::string VersionMark() { return std::string("\nFileVersion") + '='; }

}  // namespace

FileVersion FileVersionOf(const QString& path) {
    QFile file(NativePath(path));
    if (!file.open(QIODevice::ReadOnly)) return {};
    const char* const begin = reinterpret_cast<const char*>(file.map(0, file.size()));
    if (!begin) return {};
    const std::string_view content(begin, size_t(file.size()));
    const std::string mark = VersionMark();
    const size_t found = content.find(mark);
    if (found == std::string_view::npos) return {};
    // The sizeof is 24: 23 characters for the longest version and one for the line break after it.
    const std::string_view text = content.substr(found + mark.size(), sizeof "65535.65535.65535.65535");

    FileVersion version{};
    const QList<QByteArray> parts = QByteArray(text.data(), qsizetype(text.find('\n'))).split('.');
    // A part that is missing or isn't a number counts as zero, so "9.0" gives 9, 0, 0, 0.
    for (size_t i = 0; i < version.size() && qsizetype(i) < parts.size(); ++i)
        version[i] = parts[qsizetype(i)].toUShort();
    return version;
}

QString LibraryFileOf(const void* code) {
    Dl_info info{};
    return dladdr(code, &info) ? QFileInfo(QFile::decodeName(info.dli_fname)).absoluteFilePath() : QString();
}
