#pragma once

#include <vector>

#include "platform/runtime/text.h"

// A picture or a document that is attached to a record: a row of EVRAK without its content.
struct Attachment {
    int number = 0;
    QString file, description, date;
    QString guid;  // of one that the document management keeps
    int size = 0;
    bool storedAsPicture = false;

    bool IsPicture() const;
    QByteArray Content() const;  // raises when there is none
    // Without any folder that came with the stored name.
    QString FileName() const;
    // Only known kinds of documents are handed to the desktop, which would start a program as readily as it opens a
    // letter, whoever attached it.
    bool MayBeOpened() const;
    void WriteTo(const QString& path) const;
    QString WriteForOpening() const;  // into a private folder of its own; the file's path
};

std::vector<Attachment> ReadAttachments(int tableType, const QString& code);
bool IsPictureFile(const QString& name);
// How the attachment libraries name a kind of record.
QString AttachmentTableName(int tableType);
