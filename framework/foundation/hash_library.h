#pragma once

#include <mutex>

#include "platform/libraries/outside_libraries.h"

// The suite's hash library, which derives the passwords of its databases. It is loaded on first use. A call raises an
// error when the library or its function is missing, and returns an empty text when the library refuses.
class TZelvarHashObj {
public:
    TZelvarHashObj() = default;
    ~TZelvarHashObj() { CloseDLL(); }
    TZelvarHashObj(const TZelvarHashObj&) = delete;
    TZelvarHashObj& operator=(const TZelvarHashObj&) = delete;

    QString HashValue(const QString& hashPath, const QString& input);
    QString DBPassWord(const QString& hashPath, const QString& userName, const QString& key);
    void CloseDLL();

private:
    using HashFunction = bool(quint8 kind, const char16_t* input, char16_t* output);
    std::function<HashFunction> Load(const QString& hashPath);
    QString HashText(quint8 kind, const QString& hashPath, const QString& input);

    std::mutex mutex_;
    LibraryHandle library_ = 0;
    std::function<HashFunction> hash_;
};

// Returns the hash library of this process.
TZelvarHashObj& ZelvarHash();
