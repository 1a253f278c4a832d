#pragma once

#include "platform/runtime/event.h"
#include "platform/runtime/text.h"

enum TNotificationAttachmentType { HyperLink, ZelvarLink, Binaryfile, ClibBoardData };
TNotificationAttachmentType AttachmentTypeOf(int number);  // an unknown number gives a type that is never opened

struct TNotificationAttachment {
    TNotificationAttachmentType AttachmentType = HyperLink;
    QString Data;  // the address, or the file in Base64
    QString Description;
    QString FileName;
    QString AttacmentExtension;
    int Id = 0;
    int NotificationId = 0;
    Event<const QString& /*reason*/> OnError;

    bool IsFile() const { return AttachmentType == ZelvarLink || AttachmentType == Binaryfile; }
    // Raises an error when the file can't be read or has more than 5 MB; OnError is called first.
    void InsertFile(const QString& fileName, TNotificationAttachmentType type);
    QString DecodeToFile() const;  // returns the path of a new temporary file
    // Opens the attachment. Somebody else has sent it, so programs and non-web addresses are refused with a warning.
    void Execute() const;

    QString Serialize() const;
    static TNotificationAttachment Deserialize(const QString& text);
};
