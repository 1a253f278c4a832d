#pragma once

#include <QFile>

#include "platform/runtime/text.h"

// A small file beside a database in which whoever takes the write lock leaves a name, so that others who wait in vain
// can say for whom. It is never cleared: the next writer writes over it.
class WriteNote {
public:
    WriteNote(const QString& databasePath, const QString& user);
    void WriteUser();
    QString Read();  // "AYŞE (PC1, 13:45)"; empty when nobody left one

private:
    std::unique_ptr<QFile> file_;
    QString user_;
};
