#pragma once

#include <QStringList>

#include "platform/runtime/text.h"

// Which interfaces the objects of a product offer to scripts and other programs. An installation may carry it as a
// file: the library's identifier and version on the first line, then an interface identifier on each.
struct TypeLibrary {
    QString id;
    QString version;
    QStringList interfaces;

    bool Declares(QStringView interfaceId) const { return interfaces.contains(interfaceId, Qt::CaseInsensitive); }

    static TypeLibrary Load(const QString& path);                            // raises EStreamError
    static TypeLibrary FindRegistered(QStringView id, QStringView version);  // raises EOSError
};

// Makes an interface known in this process without a file:
//   static const TypeLibraryEntry entry(BridgeLibrary, u"{8BB15F6F-…}");
struct TypeLibraryEntry {
    TypeLibraryEntry(QStringView libraryId, QStringView interfaceId);
};
