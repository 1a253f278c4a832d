#pragma once

#include <QByteArray>
#include <functional>

#include "platform/runtime/text.h"

// Reads a ZIP file that may come from anybody. The sizes that it states aren't trusted: bytes are counted while they
// are unpacked. All failures raise EStreamError.
class ZipArchive {
public:
    ZipArchive(const QString& fileName, qint64 mostBytes);  // limit for all that is unpacked from it
    ~ZipArchive();
    ZipArchive(const ZipArchive&) = delete;
    ZipArchive& operator=(const ZipArchive&) = delete;

    bool Has(const QString& entry);
    void Read(const QString& entry, const std::function<void(const QByteArray& piece)>& receive);

private:
    void* zip_;
    qint64 bytesLeft_;
};
