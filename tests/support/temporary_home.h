#pragma once

#include <QTemporaryDir>
#include <array>

#include "platform/runtime/text.h"

// An empty home while it lives: own settings registry, own application data, own temporary files.
// Each test program has one; a test that must start from nothing makes another.
class TemporaryHome {
public:
    TemporaryHome();
    ~TemporaryHome();

    QString FilePath(const QString& name) const { return folder_.filePath(name); }

private:
    static constexpr std::array variables_ = {"XDG_CONFIG_HOME", "XDG_DATA_HOME", "XDG_CACHE_HOME", "XDG_RUNTIME_DIR"};

    QTemporaryDir folder_;
    std::array<QByteArray, variables_.size()> before_;
};
