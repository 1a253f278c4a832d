#pragma once

#include <memory>

#include "platform/runtime/text.h"

// Signs files with the key of a PKCS #12 file. Raises EStreamError.
class FileSigner {
public:
    FileSigner(const QString& keyFile, const QString& password);
    ~FileSigner();

    // Writes a detached CMS signature into a file of the same name with ".p7s" after it.
    void SignFile(const QString& fileName) const;

private:
    struct Key;
    std::unique_ptr<Key> key_;
};
