#pragma once

#include <vector>

#include "platform/runtime/date_time.h"
#include "platform/runtime/object.h"

class TZelFormLink;

constexpr quint8 UserNotification = 200;
constexpr quint8 MailResultNotification = 205;

struct TNotificationRecipient {
    int SSOUserId = 0;
    int BranchCode = 0;
};

enum TNotificationAttachmentType { HyperLink, ZelvarLink, Binaryfile, ClibBoardData };

struct TNotificationAttachment {
    TNotificationAttachmentType AttachmentType = HyperLink;
    QString Data;  // the address, or the file in Base64
    QString Description;
    QString FileName;
    QString AttacmentExtension;

    // Raises an error when the file can't be read or has more than 5 MB.
    void InsertFile(const QString& fileName, TNotificationAttachmentType type);
};

// A short message to users of the suite, which its notification service shows them. Users are known there by their
// single-sign-on numbers.
class TNotificationMessage : public TObject {
public:
    TNotificationMessage();

    QString Title;
    QString Msg;
    quint8 NotifyTYPE = UserNotification;
    TDateTime RealeseDate;  // shown from then on
    int SsoUserID = 0;      // the sender
    QString Company;
    QString MsgGuid;
    bool SILENT = false;
    std::vector<TNotificationRecipient> RecipentList;
    std::vector<TNotificationAttachment> AttachmentList;

    // As the service takes it. One without a title gets the usual one.
    QString Serialize();
    // Hands it to the host, which has the line to the service.
    void DoSend();
};

// From the session's user. Nothing happens without a recipient; EConvertError for one that is no number.
void SendNotification(const QString& title, const QString& text, const QString& recipient, quint8 type,
                      const TZelFormLink* link = nullptr);
