#pragma once

#include <QTemporaryDir>
#include <array>

#include "platform/runtime/text.h"

// An empty home folder as long as this object exists, with its own settings registry, application data and temporary
// files. Each test program has one. A test that must start from nothing creates another.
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
