#include "framework/foundation/versions.h"

#include <atomic>

#include "framework/foundation/basis_class.h"
#include "framework/foundation/host_library.h"
#include "framework/foundation/text_routines.h"
#include "framework/foundation/thread_session.h"

namespace {

std::atomic<const void*> ownCode = reinterpret_cast<const void*>(&SetOwnLibrary);

}  // namespace

void SetOwnLibrary(const void* code) { ownCode = code; }

// Keeps the name, because every logged statement needs it and the search for it is slow.
QString GetLibraryFileName() {
    thread_local std::pair<const void*, QString> known;
    if (const void* const code = ownCode; known.second.isEmpty() || known.first != code)
        known = {code, LibraryFileOf(code)};
    return known.second;
}

bool IsApprovedVersionAtLeast(int major, int minor, int release, bool useFileVersion) {
    if (!useFileVersion) return Session().OnayliVer().IsAtLeast(major, minor, release);
    return GetFileVersionParts() >= FileVersion{quint16(major), quint16(minor), quint16(release), 0};
}

QString FormatVersionText(int major, int minor, int release, int width) {
    QStringList parts;
    for (const int part : {major, minor, release}) parts.append(PadLeft(QString::number(part), width, u'0'));
    return parts.join(u'.');
}

FileVersion GetFileVersionParts(const QString& fileName) {
    return FileVersionOf(fileName.isEmpty() ? GetLibraryFileName() : fileName);
}

QString GetFileVersionText(const QString& fileName) {
    QStringList parts;
    for (const int part : GetFileVersionParts(fileName)) parts.append(QString::number(part));
    return parts.join(u'.');
}

QString GetMainAppVersion() { return CallZelMainAppVersion(); }

bool IsSsoServiceVersionAtLeast(int scheme, int minimum) {
    const QString file = Session().OrtakProgDir() + u"..\\SSO\\Zelvar.Framework.SsoService.SsoCom.dll"_s;
    const FileVersion version = FileVersionOf(file);
    switch (scheme) {
        case 0: return version >= FileVersion{2, 0, 2, quint16(minimum)};
        case 1: return version >= FileVersion{9, 0, quint16(minimum), 0};
        default: return false;
    }
}
