/*
 * Points the variables at folders inside a temporary directory and restores them at the end.
 */
#include "tests/support/temporary_home.h"

#include "platform/services/folders.h"

TemporaryHome::TemporaryHome() {
    for (size_t i = 0; i < variables_.size(); ++i) {
        const QString folder = folder_.filePath(QString::fromLatin1(variables_[i]));
        MakePrivateFolder(folder);
        before_[i] = qgetenv(variables_[i]);
        qputenv(variables_[i], folder.toLocal8Bit());
    }
}

TemporaryHome::~TemporaryHome() {
    for (size_t i = 0; i < variables_.size(); ++i) {
        // A null array means that the variable didn't exist, unlike one that was set but empty, so
        // it is removed again.
        if (before_[i].isNull())
            qunsetenv(variables_[i]);
        else
            qputenv(variables_[i], before_[i]);
    }
}
