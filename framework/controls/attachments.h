#pragma once

#include <vector>

#include "platform/runtime/text.h"

// A picture or document that is attached to a record. It is a row of the table EVRAK; Content() reads the file itself.
struct Attachment {
    int number = 0;
    QString file, description, date;
    QString guid;  // its identifier, if an external document system stores the file
    int size = 0;
    bool storedAsPicture = false;

    bool IsPicture() const;
    QByteArray Content() const;  // raises an error if it is empty
    // Returns the stored file name without folders and invalid characters.
    QString FileName() const;
    // Only known kinds of documents may be opened: the desktop would also start a program that somebody has attached.
    bool MayBeOpened() const;
    void WriteTo(const QString& path) const;
    QString WriteForOpening() const;  // writes to a new private folder and returns the path
};

std::vector<Attachment> ReadAttachments(int tableType, const QString& code);
bool IsPictureFile(const QString& name);
// Returns the attachment library's name for a kind of record, such as "Personel" for 3.
QString AttachmentTableName(int tableType);
