#pragma once

#include "platform/runtime/event.h"
#include "platform/runtime/text.h"

enum TNotificationAttachmentType { HyperLink, ZelvarLink, Binaryfile, ClibBoardData };
TNotificationAttachmentType AttachmentTypeOf(int number);  // an unknown one is of the kind that is never opened

struct TNotificationAttachment {
    TNotificationAttachmentType AttachmentType = HyperLink;
    QString Data;  // the address, or the file in Base64
    QString Description;
    QString FileName;
    QString AttacmentExtension;
    int Id = 0;
    int NotificationId = 0;
    Event<const QString& /*why*/> OnError;

    bool IsFile() const { return AttachmentType == ZelvarLink || AttachmentType == Binaryfile; }
    // Raises an error, after OnError has heard of it, when the file can't be read or has more than 5 MB.
    void InsertFile(const QString& fileName, TNotificationAttachmentType type);
    QString DecodeToFile() const;  // the path of a new temporary file
    // It comes from somebody else: programs, and addresses that aren't of the web, are refused with a warning.
    void Execute() const;

    QString Serialize() const;
    static TNotificationAttachment Deserialize(const QString& text);
};
