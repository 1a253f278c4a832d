/*
 * Holds a notification with its recipients and attachments, sends it and reads it back from the
 * database. DoSend either hands the message to the host window or posts its JSON to the web
 * service, depending on Protocol; SendNotification builds and sends one in a single call.
 * GetNotificationList loads its messages one by one through GetNotificationMessageById, which
 * reads header and recipients from one join, then the attachments, and deciphers the texts last.
 * Queries for stored messages use NotificationQuery.
 */
#include "framework/messaging/notification_message.h"

#include <QFile>
#include <QScopeGuard>
#include <thread>

#include "framework/controls/form_link.h"
#include "framework/data/sql.h"
#include "framework/forms/host_messages.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/installation_settings.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/scramblers.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/text_routines.h"
#include "framework/foundation/thread_session.h"
#include "framework/messaging/rest/y_rest_client.h"
#include "framework/messaging/service_access.h"
#include "platform/components/messages.h"
#include "platform/runtime/clock.h"
#include "platform/runtime/code_page.h"
#include "platform/runtime/handles.h"

namespace {

constexpr int DefaultTitleText = -6119;
constexpr int DeliveredText = -6132;
constexpr std::chrono::milliseconds DelayAfterSending{200};

// Uses a database session of its own, so it is not part of a transaction that a program has open.
struct NotificationQuery : TXQuery {
    NotificationQuery() : TXQuery(nullptr) { SetIPSSessionId(u"Notifications"_s); }

    QString Text(QStringView field) { return FieldByName(field)->AsString(); }
    int Number(QStringView field) { return int(FieldByName(field)->AsInteger()); }
    // Raises earlier moments to NoServiceDate, which Serialize treats as no date.
    TDateTime Moment(QStringView field) { return std::max(FieldByName(field)->AsDateTime(), NoServiceDate); }
};

void StoreRecipientTime(int id, const QString& column) {
    // A recipient who isn't stored yet has no row to update.
    if (id <= 0) return;
    // The time comes from the database server's clock, not from this computer. The column goes
    // into the statement as raw text, so it must be a fixed name, as in both callers.
    NotificationQuery().Execute(Sql(u"UPDATE %1 SET %2=%3 WHERE ID=%4", Raw(NotificationTable(u"TBLRECIPIENTS"_s)),
                                    Raw(column), Raw(IsSqlServer() ? u"GETDATE()"_s : u"SYSDATE"_s), id));
}

int NumberOf(const Json& object, const char* name) { return JsonMemberText(object, name).toInt(); }

template <class Item>
Json ToJsonArray(const std::vector<Item>& items) {
    Json array = Json::array();
    // Parses the item's text again so that it is nested as a JSON object; added as text, it would
    // become a quoted string that ElementsOf couldn't pass on as an object.
    for (const Item& item : items) array.push_back(ParseJson(item.Serialize()));
    return array;
}

QStringList ElementsOf(const Json& object, const char* name) {
    QStringList elements;
    // Turns the elements back into text, because the Deserialize methods of recipients and
    // attachments take text.
    for (const Json& element : JsonMember<Json>(object, name)) elements.append(JsonText(element));
    return elements;
}

}  // namespace

QString NotificationTypeText(int type) {
    // Types 100 to 103 share one text. A type without a case gets an empty text, so a new type
    // needs its own case here.
    switch (type) {
        case 100:
        case 101:
        case 102:
        case 103: return GetIdText(-6171);
        case 104: return GetIdText(-6173);
        case UserNotification: return GetIdText(-6147);
        case SecretNotification: return GetIdText(-6145);
        case 202: return GetIdText(-6159);
        case 203: return GetIdText(-6299);
        case 204: return GetIdText(-6350);
        case MailResultNotification: return GetIdText(-6785);
        default: return {};
    }
}

QString NotificationTable(const QString& table) { return GetCrossDBTableName(u"ZELVAR"_s, table); }

// --- Recipients ---

void TNotificationRecipient::UpdateRecipientDate() const { StoreRecipientTime(Id, u"RECIPIENTDATE"_s); }
void TNotificationRecipient::UpdateRecipientReadDate() const { StoreRecipientTime(Id, u"READDATE"_s); }

QString TNotificationRecipient::Serialize() const {
    Json json = {{"ID", Id}, {"NOTIFICATIONID", NotificationId}, {"SSOUSERID", SSOUserId}, {"BRANCHCODE", BranchCode}};
    // Dates that aren't set are left out instead of being sent as a placeholder.
    if (RecipientDate > NoServiceDate) json["RECIPIENTDATE"] = FormatServiceMoment(RecipientDate);
    if (ReadDate > NoServiceDate) json["READDATE"] = FormatServiceMoment(ReadDate);
    return JsonText(json);
}

TNotificationRecipient TNotificationRecipient::Deserialize(const QString& text) {
    const Json json = ParseJson(text);
    return {.SSOUserId = NumberOf(json, "SSOUSERID"),
            .BranchCode = NumberOf(json, "BRANCHCODE"),
            .RecipientDate = ParseServiceMoment(JsonMemberText(json, "RECIPIENTDATE")),
            .Id = NumberOf(json, "ID"),
            .NotificationId = NumberOf(json, "NOTIFICATIONID"),
            .ReadDate = ParseServiceMoment(JsonMemberText(json, "READDATE"))};
}

// --- The message ---

TNotificationMessage::TNotificationMessage() : RealeseDate(Now()), MsgGuid(NewGuidText()) {}

QString TNotificationMessage::UserName() const {
    // A message with a RiruvNotificationID shows the name of a system from the settings, "Sistem"
    // by default. For others the name is looked up by SsoUserID, and an unknown user gives an
    // empty text.
    if (RiruvNotificationID > 0) return InstallationSetting(u"BildirimSistemAdi", u"Sistem"_s);
    return ReadText(Sql(u"SELECT ISIM_SOYAD FROM REHKULLANP WHERE SSOUSERID=%1", SsoUserID)).value_or(QString());
}

TNotificationRecipient& TNotificationMessage::InsertRecipent(TNotificationRecipient recipient) {
    // The recipient takes over the Id the message has now, so Id must be set before recipients are
    // added. Both Deserialize and GetNotificationMessageById keep this order.
    recipient.NotificationId = Id;
    return RecipentList.emplace_back(recipient);
}

TNotificationAttachment& TNotificationMessage::AddAttachment(TNotificationAttachment attachment) {
    attachment.NotificationId = Id;
    // The returned reference is valid only until the list next grows, since a vector may then move
    // its elements.
    return AttachmentList.emplace_back(std::move(attachment));
}

TNotificationAttachment& TNotificationMessage::AddNewAttacment() {
    TNotificationAttachment& attachment = AddAttachment({});
    // The handler keeps a pointer to this message, so the message must stay at its address while
    // the attachment can still call it.
    attachment.OnError = [this](const QString& why) {
        ErrorMessage = why;
        // The plain name ErrorMessage is the member set above; the :: picks the kind of message
        // box instead.
        ShowMessageBox(why, ::ErrorMessage);
        Abort();
    };
    return attachment;
}

QString TNotificationMessage::Serialize() {
    // Fills in a missing title in the message itself, which is why this method isn't const.
    if (Title.isEmpty()) Title = GetIdText(DefaultTitleText);
    // The member names, RECIPENTS and ATTACMENTS included, are the ones Deserialize looks up, so a
    // change on one side must be made on the other. An empty ExternalObject is written as null,
    // which Deserialize leaves empty.
    return JsonText({{"ID", Id},
                     {"TITLE", Title},
                     {"MESSAGE", Msg},
                     {"TYPE", NotifyTYPE},
                     {"RELEASEDATE", FormatServiceMoment(RealeseDate)},
                     {"SSOUSERID", SsoUserID},
                     {"COMPANY", Company},
                     {"YUZONOTIFICATIONID", RiruvNotificationID},
                     {"MESSAGEGUID", MsgGuid},
                     {"EXTERNALID", ExternalId},
                     {"SILENT", SILENT},
                     {"RECIPENTS", ToJsonArray(RecipentList)},
                     {"ATTACMENTS", ToJsonArray(AttachmentList)},
                     {"EXTERNALOBJECT", ExternalObject.isEmpty() ? Json() : ParseJson(ExternalObject)}});
}

std::unique_ptr<TNotificationMessage> TNotificationMessage::Deserialize(const QString& text) {
    const Json json = ParseJson(text);
    auto message = std::make_unique<TNotificationMessage>();
    // Set before the recipients and attachments are read below, because they copy it as their
    // NotificationId.
    message->Id = NumberOf(json, "ID");
    message->Title = JsonMemberText(json, "TITLE");
    message->Msg = JsonMemberText(json, "MESSAGE");
    message->NotifyTYPE = quint8(NumberOf(json, "TYPE"));
    message->RealeseDate = ParseServiceMoment(JsonMemberText(json, "RELEASEDATE"));
    message->SsoUserID = NumberOf(json, "SSOUSERID");
    message->Company = JsonMemberText(json, "COMPANY");
    message->RiruvNotificationID = NumberOf(json, "YUZONOTIFICATIONID");
    message->MsgGuid = JsonMemberText(json, "MESSAGEGUID");
    message->ExternalId = NumberOf(json, "EXTERNALID");
    // Comparing with true turns a null member into false instead of converting it.
    message->SILENT = JsonMember<Json>(json, "SILENT") == true;
    for (const QString& recipient : ElementsOf(json, "RECIPENTS"))
        message->InsertRecipent(TNotificationRecipient::Deserialize(recipient));
    for (const QString& attachment : ElementsOf(json, "ATTACMENTS"))
        message->AddAttachment(TNotificationAttachment::Deserialize(attachment));
    if (const Json external = JsonMember<Json>(json, "EXTERNALOBJECT"); !external.is_null())
        message->ExternalObject = JsonText(external);
    return message;
}

// --- Sending ---

void TNotificationMessage::DoSend() {
    // The constructor creates a GUID, but a message that was read from JSON or the database can
    // have an empty one.
    if (MsgGuid.isEmpty()) MsgGuid = NewGuidText();
    Protocol == useWebApi ? PostToWebApi() : PostToHost();
    // Blocks the calling thread for 200 ms after either way of sending, so ten messages in a row
    // take at least two seconds.
    std::this_thread::sleep_for(DelayAfterSending);
}

void TNotificationMessage::PostToHost() {
    // The host gets a handle to this object, not its JSON, so the message must stay alive while
    // that handle is in use.
    SendTo(Session().MainFormHandle(), HostMessage::Notification, 1, HandleOf(this));
}

void TNotificationMessage::PostToWebApi() {
    YRestClient client;
    client.CustomHeaders = {TrustedKeyHeader()};
    client.POST2JSON(ServiceAddress(GetNotificationHost(), ServicePort()) + u"/api/Notification/Post"_s, Serialize());
}

void SendNotification(const QString& title, const QString& text, const QString& recipient, quint8 type,
                      const TZelFormLink* link) {
    // Without a recipient nothing is sent, and no error is raised.
    if (recipient.isEmpty()) return;
    TNotificationMessage message;
    message.SsoUserID = GetUserSsoId();
    message.AddNewRecipient().SSOUserId = int(TextToIntStrict(recipient));
    message.NotifyTYPE = type;
    message.Title = title;
    message.Msg = text;
    // A missing or invalid link doesn't stop the message; it goes out without an attachment.
    if (link && link->isValid()) {
        const QString path = link->Savetofile();
        // The file is removed at the end of this block, before sending. That is early enough,
        // because InsertFile has already copied its content into Data.
        const QScopeGuard removal([&] { QFile::remove(path); });
        message.AddNewAttacment().InsertFile(path, ZelvarLink);
    }
    message.DoSend();
}

// --- Stored messages ---

std::unique_ptr<TNotificationMessage> TNotificationMessage::GetNotificationMessageById(int Id,
                                                                                       TNotificationFlags Flags) {
    // No flags means everything: header, recipients and attachments.
    if (Flags == 0) Flags = fgheader | fgrecipients | fgAttachments;
    auto message = std::make_unique<TNotificationMessage>();
    NotificationQuery row;
    // The join repeats the header in each recipient's row, so three recipients give three rows.
    // Being an outer join, it still gives one row for a message without recipients. An unknown Id
    // returns a newly constructed message, not null.
    if (!row.RecSQL(Sql(u"SELECT N.ID NID,N.SSOUSERID NSSOUSERID,TITLE,MESSAGE,TYPE,RELEASEDATE,YUZONOTIFICATIONID,"
                        "N.COMPANY,R.ID RID,BRANCHCODE,R.SSOUSERID RSSOUSERID,N.MESSAGEGUID,R.RECIPIENTDATE,R.READDATE "
                        "FROM %1 N LEFT OUTER JOIN %2 R ON R.NOTIFICATIONID=N.ID WHERE N.ID=%3 ORDER BY R.ID",
                        Raw(NotificationTable(u"TBLNOTIFICATIONS"_s)), Raw(NotificationTable(u"TBLRECIPIENTS"_s)), Id)))
        return message;
    // The header is read from the first row, before the loop below moves on. Id comes first
    // because InsertRecipent copies it.
    message->Id = row.Number(u"NID");
    message->Msg = row.Text(u"MESSAGE");
    message->Title = row.Text(u"TITLE");
    message->Company = row.Text(u"COMPANY");
    message->RealeseDate = row.Moment(u"RELEASEDATE");
    message->NotifyTYPE = quint8(row.Number(u"TYPE"));
    message->RiruvNotificationID = row.Number(u"YUZONOTIFICATIONID");
    message->SsoUserID = row.Number(u"NSSOUSERID");
    message->MsgGuid = row.Text(u"MESSAGEGUID");
    // Without recipients the row has no RID, and the check for a positive number keeps an empty
    // recipient out of the list.
    for (; (Flags & fgrecipients) && !row.Eof() && row.Number(u"RID") > 0; row.Next())
        message->InsertRecipent({.SSOUserId = row.Number(u"RSSOUSERID"),
                                 .BranchCode = row.Number(u"BRANCHCODE"),
                                 .RecipientDate = row.Moment(u"RECIPIENTDATE"),
                                 .Id = row.Number(u"RID"),
                                 .ReadDate = row.Moment(u"READDATE")});
    if (Flags & fgAttachments) message->GetAttacments();
    message->DecipherTexts();
    return message;
}

std::vector<std::unique_ptr<TNotificationMessage>> TNotificationMessage::GetNotificationList(const QString& select,
                                                                                             TNotificationFlags Flags) {
    std::vector<std::unique_ptr<TNotificationMessage>> messages;
    NotificationQuery row;
    // The select must return a column ID. Each row is then loaded with queries of its own: 20
    // messages with attachments take 1 + 20 + 20 = 41 queries.
    for (row.RecSQL(select); row.Found() && !row.Eof(); row.Next())
        messages.push_back(GetNotificationMessageById(row.Number(u"ID"), Flags));
    return messages;
}

// The cipher works on UTF-8, so its result needs no further decoding.
void TNotificationMessage::DecipherTexts() {
    // Only system messages and secret ones go through the cipher; the texts of the others are left
    // as they were read.
    if (RiruvNotificationID <= 0 && NotifyTYPE != SecretNotification) return;
    Title = ApplyOwnCipher(Title);
    Msg = ApplyOwnCipher(Msg);
}

void TNotificationMessage::GetAttacments() {
    NotificationQuery row;
    row.RecSQL(Sql(u"SELECT * FROM %1 WHERE NOTIFICATIONID=%2 ORDER BY ID",
                   Raw(NotificationTable(u"TBLNOTIFYATTACHMENT"_s)), Id));
    for (; row.Found() && !row.Eof(); row.Next()) {
        // The reference is used only within this pass, since the next attachment may move the
        // list's elements.
        TNotificationAttachment& attachment = AddNewAttacment();
        attachment.Id = row.Number(u"ID");
        attachment.Description = row.Text(u"DESCRIPTION");
        attachment.AttachmentType = AttachmentTypeOf(row.Number(u"TYPE"));
        attachment.AttacmentExtension = row.Text(u"FILETYPE");
        attachment.Data = Decode(row.FieldByName(u"DATA")->Value().ToBytes());
        // Comes last, because IsFile needs the type and DecodeToFile needs the extension and Data.
        // FileName then names a new temporary file, from which the input window takes its icon. A
        // web address stays in Data and needs no file.
        if (attachment.IsFile()) attachment.FileName = attachment.DecodeToFile();
    }
}

void TNotificationMessage::Delete() const {
    // One recipient with a RECIPIENTDATE is enough to refuse the deletion. The method relies on
    // RaiseWarning not returning, otherwise the DELETE below would still run.
    if (HasRow(Sql(u"SELECT ID FROM %1 WHERE RECIPIENTDATE IS NOT NULL AND NOTIFICATIONID=%2",
                   Raw(NotificationTable(u"TBLRECIPIENTS"_s)), Id)))
        RaiseWarning(GetIdText(DeliveredText));
    ExecuteSql(Sql(u"DELETE FROM %1 WHERE ID=%2", Raw(NotificationTable(u"TBLNOTIFICATIONS"_s)), Id));
}
