#pragma once

#include <QStringList>

#include "platform/runtime/text.h"

// The interfaces that the objects of a product offer to scripts and other programs. An installation may have this list
// as a file: the library's identifier and version on the first line, then one interface identifier on each line.
struct TypeLibrary {
    QString id;
    QString version;
    QStringList interfaces;

    bool Declares(QStringView interfaceId) const { return interfaces.contains(interfaceId, Qt::CaseInsensitive); }

    static TypeLibrary Load(const QString& path);  // raises EStreamError for an unreadable file
    static TypeLibrary FindRegistered(QStringView id, QStringView version);  // raises EOSError when there is none
};

// Registers an interface in this process, so that no file is needed:
//   static const TypeLibraryEntry entry(BridgeLibrary, u"{8BB15F6F-…}");
struct TypeLibraryEntry {
    TypeLibraryEntry(QStringView libraryId, QStringView interfaceId);
};
