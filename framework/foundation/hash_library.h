#pragma once

#include <mutex>

#include "platform/libraries/outside_libraries.h"

// The suite's hash library, from which the passwords of its databases come. Loaded on first use; a call raises an
// error while the library or its export is missing. An empty result is the library's refusal.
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

// The one of this process.
TZelvarHashObj& ZelvarHash();
