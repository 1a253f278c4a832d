#pragma once

#include <QFile>

#include "platform/runtime/text.h"

// A small file beside a database. Whoever takes the write lock writes his name into it, so that a connection that has
// waited in vain can report who holds the lock. The name is never removed, only replaced by that of the next writer.
class WriteNote {
public:
    WriteNote(const QString& databasePath, const QString& user);
    void WriteUser();
    QString Read();  // for example "AYŞE (PC1, 13:45)"; empty when there is no note

private:
    std::unique_ptr<QFile> file_;
    QString user_;
};
