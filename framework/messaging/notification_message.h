#pragma once

#include <memory>
#include <vector>

#include "framework/messaging/notification_attachment.h"
#include "framework/messaging/service_dates.h"
#include "platform/runtime/object.h"

class TZelFormLink;

constexpr quint8 UserNotification = 200;
constexpr quint8 SecretNotification = 201;  // title and text are stored encrypted
constexpr quint8 MailResultNotification = 205;
QString NotificationTypeText(int type);  // empty for an unknown type

// The full name of one of the notification service's tables, which all companies share.
QString NotificationTable(const QString& table);

struct TNotificationRecipient {
    int SSOUserId = 0;
    int BranchCode = 0;
    TDateTime RecipientDate = NoServiceDate;  // when the message reached this user
    int Id = 0;
    int NotificationId = 0;
    TDateTime ReadDate = NoServiceDate;

    // Both store the current time of the database, if this recipient has been stored.
    void UpdateRecipientDate() const;
    void UpdateRecipientReadDate() const;

    QString Serialize() const;
    static TNotificationRecipient Deserialize(const QString& text);
};

enum TNotificationMsgSendProtocol { useWebSocket /*through the host*/, useWebApi };
enum TNotificationFlag { fgheader = 1, fgrecipients = 2, fgAttachments = 4 };
using TNotificationFlags = int;  // 0 stands for all flags

// A short message that the suite's notification service shows to users. The service identifies them by their
// single-sign-on numbers.
class TNotificationMessage : public TObject {
public:
    TNotificationMessage();

    int Id = 0;
    QString Title;
    QString Msg;
    quint8 NotifyTYPE = UserNotification;
    TDateTime RealeseDate;        // the message is shown from then on
    int SsoUserID = 0;            // the sender
    int RiruvNotificationID = 0;  // set if the message came from the maker's own service
    QString Company;
    QString MsgGuid;
    int ExternalId = 0;
    QString ExternalObject;  // further data as JSON
    bool SILENT = false;
    TNotificationMsgSendProtocol Protocol = useWebSocket;
    std::vector<TNotificationRecipient> RecipentList;
    std::vector<TNotificationAttachment> AttachmentList;
    QString ErrorMessage;  // why the last file couldn't be attached

    QString NotifyTypeStr() const { return NotificationTypeText(NotifyTYPE); }
    QString UserName() const;  // of the sender

    // The returned references are valid until the next recipient or attachment is added.
    TNotificationRecipient& InsertRecipent(TNotificationRecipient recipient);
    TNotificationRecipient& AddNewRecipient() { return InsertRecipent({}); }
    TNotificationAttachment& AddAttachment(TNotificationAttachment attachment);
    // If the attachment's file can't be read, the user gets a message and the operation is aborted.
    TNotificationAttachment& AddNewAttacment();

    // The message as JSON for the service. An empty title is replaced by the default one.
    QString Serialize();
    static std::unique_ptr<TNotificationMessage> Deserialize(const QString& text);

    // Raises an error when the service's web interface refuses the message.
    void DoSend();
    // Lets the user write or read the message, and sends it when he presses the button.
    void ShowUI(bool ReadOnly);

    // Returns a message with Id 0 when there is no such notification.
    static std::unique_ptr<TNotificationMessage> GetNotificationMessageById(int Id, TNotificationFlags Flags = 0);
    // Reads the notifications whose ID the select returns.
    static std::vector<std::unique_ptr<TNotificationMessage>> GetNotificationList(const QString& select,
                                                                                  TNotificationFlags Flags = 0);
    void GetAttacments();
    void Delete() const;  // raises a warning if the message has already reached somebody
    void DecipherTexts();

private:
    void PostToHost();
    void PostToWebApi();
};

// Sends a notification from the session's user. Does nothing if `recipient` is empty; raises EConvertError if it isn't
// a number.
void SendNotification(const QString& title, const QString& text, const QString& recipient, quint8 type,
                      const TZelFormLink* link = nullptr);
