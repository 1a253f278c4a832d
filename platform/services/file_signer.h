#pragma once

#include <memory>

#include "platform/runtime/text.h"

// Signs files with the key of a PKCS #12 file. Raises EStreamError.
class FileSigner {
public:
    FileSigner(const QString& keyFile, const QString& password);
    ~FileSigner();

    // A detached CMS signature beside the file, with ".p7s" after its name.
    void SignFile(const QString& fileName) const;

private:
    struct Key;
    std::unique_ptr<Key> key_;
};
