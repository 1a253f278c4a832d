#pragma once

#include <memory>
#include <vector>

#include "framework/messaging/notification_attachment.h"
#include "framework/messaging/service_dates.h"
#include "platform/runtime/object.h"

class TZelFormLink;

constexpr quint8 UserNotification = 200;
constexpr quint8 SecretNotification = 201;  // title and text are stored enciphered
constexpr quint8 MailResultNotification = 205;
QString NotificationTypeText(int type);  // empty for an unknown one

// One of the service's tables, which all companies share.
QString NotificationTable(const QString& table);

struct TNotificationRecipient {
    int SSOUserId = 0;
    int BranchCode = 0;
    TDateTime RecipientDate = NoServiceDate;  // when it reached him
    int Id = 0;
    int NotificationId = 0;
    TDateTime ReadDate = NoServiceDate;

    // Of a stored one, by the database's clock.
    void UpdateRecipientDate() const;
    void UpdateRecipientReadDate() const;

    QString Serialize() const;
    static TNotificationRecipient Deserialize(const QString& text);
};

enum TNotificationMsgSendProtocol { useWebSocket /*through the host*/, useWebApi };
enum TNotificationFlag { fgheader = 1, fgrecipients = 2, fgAttachments = 4 };
using TNotificationFlags = int;  // none means all

// A short message to users of the suite, which its notification service shows them. Users are known there by their
// single-sign-on numbers.
class TNotificationMessage : public TObject {
public:
    TNotificationMessage();

    int Id = 0;
    QString Title;
    QString Msg;
    quint8 NotifyTYPE = UserNotification;
    TDateTime RealeseDate;        // shown from then on
    int SsoUserID = 0;            // the sender
    int RiruvNotificationID = 0;  // of one that came from the maker's own service
    QString Company;
    QString MsgGuid;
    int ExternalId = 0;
    QString ExternalObject;  // JSON that is carried along
    bool SILENT = false;
    TNotificationMsgSendProtocol Protocol = useWebSocket;
    std::vector<TNotificationRecipient> RecipentList;
    std::vector<TNotificationAttachment> AttachmentList;
    QString ErrorMessage;  // why the last file couldn't be attached

    QString NotifyTypeStr() const { return NotificationTypeText(NotifyTYPE); }
    QString UserName() const;  // of the sender

    // What they answer is valid until the next one is added.
    TNotificationRecipient& InsertRecipent(TNotificationRecipient recipient);
    TNotificationRecipient& AddNewRecipient() { return InsertRecipent({}); }
    TNotificationAttachment& AddAttachment(TNotificationAttachment attachment);
    // When its file can't be read the user is told, and the operation ends silently.
    TNotificationAttachment& AddNewAttacment();

    // As the service takes it. One without a title gets the usual one.
    QString Serialize();
    static std::unique_ptr<TNotificationMessage> Deserialize(const QString& text);

    // Raises an error when the service's web interface doesn't take it.
    void DoSend();
    // Lets the user write or read it, and sends it when he says so.
    void ShowUI(bool ReadOnly);

    // With an Id of 0 when there is no such notification.
    static std::unique_ptr<TNotificationMessage> GetNotificationMessageById(int Id, TNotificationFlags Flags = 0);
    // Those whose ID the select gives.
    static std::vector<std::unique_ptr<TNotificationMessage>> GetNotificationList(const QString& select,
                                                                                  TNotificationFlags Flags = 0);
    void GetAttacments();
    void Delete() const;  // refused once it has reached somebody
    void DecipherTexts();

private:
    void PostToHost();
    void PostToWebApi();
};

// From the session's user. Nothing happens without a recipient; EConvertError for one that is no number.
void SendNotification(const QString& title, const QString& text, const QString& recipient, quint8 type,
                      const TZelFormLink* link = nullptr);
