#pragma once

#include <QByteArray>
#include <functional>

#include "platform/runtime/text.h"

// Reads a ZIP file that may be anybody's. What it says about its sizes isn't believed: bytes are counted as they are
// unpacked. All failures raise EStreamError.
class ZipArchive {
public:
    ZipArchive(const QString& fileName, qint64 mostBytes);  // of all that is read from it
    ~ZipArchive();
    ZipArchive(const ZipArchive&) = delete;
    ZipArchive& operator=(const ZipArchive&) = delete;

    bool Has(const QString& entry);
    void Read(const QString& entry, const std::function<void(const QByteArray& piece)>& receive);

private:
    void* zip_;
    qint64 bytesLeft_;
};
