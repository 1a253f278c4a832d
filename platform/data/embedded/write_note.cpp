/*
 * Keeps the name, computer and time of the last writer in a file beside the database. WriteUser
 * replaces the text in place, and Read opens the file anew by its name.
 */
#include "platform/data/embedded/write_note.h"

#include <QSysInfo>

#include "platform/runtime/clock.h"

WriteNote::WriteNote(const QString& databasePath, const QString& user)
    : file_(std::make_unique<QFile>(databasePath + u"-writer"_s)), user_(user.isEmpty() ? u"?"_s : user) {}

void WriteNote::WriteUser() {
    // If the file can't be opened, there is no note, but the lock still works.
    if (!file_->isOpen() &&
        !file_->open(QIODevice::ReadWrite | QIODevice::Unbuffered, QFileDevice::ReadOwner | QFileDevice::WriteOwner))
        return;
    constexpr int Length = 160;
    const QString text =
        u"%1 (%2, %3)"_s.arg(user_.left(50), QSysInfo::machineHostName().left(40), FormatDateTime(u"hh':'nn"_s, Now()));
    file_->seek(0);
    // The fixed length in bytes makes a short name cover a longer one completely. Read trims the
    // padding.
    file_->write(text.toUtf8().left(Length).leftJustified(Length));
}

QString WriteNote::Read() {
    QFile file(file_->fileName());
    return file.open(QIODevice::ReadOnly) ? QString::fromUtf8(file.readAll()).trimmed() : QString();
}
