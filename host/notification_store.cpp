/*
 * Keeps notifications in three tables: the message, one row for each recipient, and the
 * attachments. A recipient's row moves from undelivered to delivered (RECIPIENTDATE) in
 * DeliverNotifications and then to read (READDATE). The lists of received notifications show
 * delivered rows only, so delivery has to run before a new one appears there. Storing and deleting
 * each run in one transaction and share Remove, which checks the sender.
 */
#include "host/notification_store.h"

#include "framework/data/conn_transactions.h"
#include "framework/data/record_writer.h"
#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/users.h"
#include "platform/runtime/clock.h"
#include "platform/runtime/code_page.h"

namespace {

constexpr size_t MaximumLineCount = 1000;  // mailing payslips creates a notification for each employee

Raw Notifications() { return {NotificationTable(u"TBLNOTIFICATIONS"_s)}; }
Raw Recipients() { return {NotificationTable(u"TBLRECIPIENTS"_s)}; }
Raw Attachments() { return {NotificationTable(u"TBLNOTIFYATTACHMENT"_s)}; }

int NumberOf(const TXQuery& row, QStringView column) { return int(row.FieldByName(column)->AsInteger()); }

// Works inside the caller's transaction, so that the message and its dependent rows disappear
// together. An id that isn't stored is ignored: it comes back as a message with Id 0.
void Remove(int id, int sender) {
    const auto stored = TNotificationMessage::GetNotificationMessageById(id, fgheader);
    if (stored->Id == 0) return;
    if (stored->SsoUserID != sender) RaiseWarning(u"Bir bildirimi yalnız gönderen değiştirebilir veya silebilir."_s);
    stored->Delete();
    for (const Raw& table : {Recipients(), Attachments()})
        ExecuteSql(Sql(u"DELETE FROM %1 WHERE NOTIFICATIONID=%2", table, id));
}

// The condition may use N for the notification and R for its recipients. It applies before the
// grouping, so it also decides which recipients are counted. COUNT(R.READDATE) skips nulls: with
// three recipients of whom one has read the message, the line gets 3 recipients and 1 reader. The
// outer join keeps a notification without recipients, with 0 and 0, if the condition allows it.
std::vector<NotificationLine> Lines(const QString& condition) {
    const TKullanPEngine users(false, true, true, false);
    std::vector<NotificationLine> lines;
    for (const TXQuery& row :
         Rows(Sql(u"SELECT N.ID,N.RELEASEDATE,N.TYPE,N.TITLE,N.SSOUSERID,N.YUZONOTIFICATIONID,COUNT(R.ID) RECIPIENTS,"
                  "COUNT(R.READDATE) READERS FROM %1 N LEFT OUTER JOIN %2 R ON R.NOTIFICATIONID=N.ID WHERE %3 "
                  "GROUP BY N.ID,N.RELEASEDATE,N.TYPE,N.TITLE,N.SSOUSERID,N.YUZONOTIFICATIONID "
                  "ORDER BY N.RELEASEDATE DESC,N.ID DESC",
                  Notifications(), Recipients(), Raw(condition)))) {
        // The rows come newest first, so the limit cuts off the oldest.
        if (lines.size() == MaximumLineCount) break;
        // This message is never stored. It only lends its methods for deciphering the title and
        // naming the type, and gets its fields before they are called.
        TNotificationMessage header;
        header.Title = row.FieldByName(u"TITLE")->AsString();
        header.NotifyTYPE = quint8(NumberOf(row, u"TYPE"));
        header.RiruvNotificationID = NumberOf(row, u"YUZONOTIFICATIONID");
        header.DecipherTexts();
        // A positive YUZONOTIFICATIONID takes the sender's name from the message itself. Otherwise
        // the name comes from the user list, and stays empty if the user isn't found there.
        const TKullanP* sender = users.FindUserBySSOUserId(NumberOf(row, u"SSOUSERID"));
        lines.push_back({.id = NumberOf(row, u"ID"),
                         .released = row.FieldByName(u"RELEASEDATE")->AsDateTime(),
                         .type = header.NotifyTypeStr(),
                         .title = header.Title,
                         .sender = header.RiruvNotificationID > 0 ? header.UserName()
                                   : sender                       ? sender->ISIM_SOYAD
                                                                  : QString(),
                         .recipients = NumberOf(row, u"RECIPIENTS"),
                         .readers = NumberOf(row, u"READERS")});
    }
    return lines;
}

}  // namespace

void StoreNotification(const TNotificationMessage& message) {
    RecordWriter notifications(Notifications().text, u"TBLNOTIFICATIONS_SEQ"_s);
    RecordWriter recipients(Recipients().text, u"TBLRECIPIENTS_SEQ"_s);
    RecordWriter attachments(Attachments().text, u"TBLNOTIFYATTACHMENT_SEQ"_s);
    // Removing the old version and inserting the new one belong to one transaction. An exception
    // in any insert leaves before Commit, so the old version isn't lost to a half-stored new one.
    ConnTransaction transaction;
    if (message.Id > 0) Remove(message.Id, message.SsoUserID);
    // A replaced notification gets a new id here, and its recipients start again as undelivered
    // and unread.
    const int id = notifications.Insert({{u"SSOUSERID"_s, message.SsoUserID},
                                         {u"TITLE"_s, message.Title},
                                         {u"MESSAGE"_s, message.Msg},
                                         {u"TYPE"_s, int(message.NotifyTYPE)},
                                         {u"RELEASEDATE"_s, Variant::Date(message.RealeseDate)},
                                         {u"YUZONOTIFICATIONID"_s, message.RiruvNotificationID},
                                         {u"COMPANY"_s, message.Company},
                                         {u"MESSAGEGUID"_s, message.MsgGuid}});
    for (const TNotificationRecipient& recipient : message.RecipentList)
        recipients.Insert({{u"NOTIFICATIONID"_s, id},
                           {u"SSOUSERID"_s, recipient.SSOUserId},
                           {u"BRANCHCODE"_s, recipient.BranchCode}});
    for (const TNotificationAttachment& attachment : message.AttachmentList)
        attachments.Insert({{u"NOTIFICATIONID"_s, id},
                            {u"DESCRIPTION"_s, attachment.Description},
                            {u"TYPE"_s, int(attachment.AttachmentType)},
                            {u"FILETYPE"_s, attachment.AttacmentExtension},
                            {u"DATA"_s, Variant(Encode(attachment.Data))}});
    transaction.Commit();
}

void DeleteNotification(int id, int sender) {
    TXQuery connection(nullptr);
    connection.OpenForTestConnection();
    ConnTransaction transaction(connection.DataBase());
    Remove(id, sender);
    transaction.Commit();
}

int DeliverNotifications(int user) {
    constexpr qsizetype longestList = 1000;  // the longest that Oracle accepts
    int unread = 0;
    QStringList due;
    for (const TXQuery& row : Rows(Sql(u"SELECT R.ID,R.RECIPIENTDATE,N.RELEASEDATE FROM %1 R INNER JOIN %2 N ON "
                                       "N.ID=R.NOTIFICATIONID WHERE R.SSOUSERID=%3 AND R.READDATE IS NULL",
                                       Recipients(), Notifications(), user))) {
        // A notification released in the future is neither counted nor delivered. A later call
        // finds it again, because its read date is still null.
        if (row.FieldByName(u"RELEASEDATE")->AsDateTime() > Now()) continue;
        ++unread;
        // A null date reads as no later than NoServiceDate, which marks a row not yet delivered.
        // Rows delivered earlier count as unread but keep their first delivery time.
        if (row.FieldByName(u"RECIPIENTDATE")->AsDateTime() <= NoServiceDate)
            due.append(row.FieldByName(u"ID")->AsString());
    }
    // With 2500 due rows, i is 0, 1000 and 2000, which gives updates of 1000, 1000 and 500 ids.
    // With none, no statement runs.
    for (qsizetype i = 0; i < due.size(); i += longestList)
        ExecuteSql(Sql(u"UPDATE %1 SET RECIPIENTDATE=%2 WHERE ID IN (%3)", Recipients(), SqlDate(Now(), true),
                       Raw(due.mid(i, longestList).join(u','))));
    return unread;
}

void MarkAllNotificationsRead(int user) {
    // Undelivered rows are left alone, so a notification that the user hasn't been shown yet
    // doesn't count as read.
    ExecuteSql(Sql(u"UPDATE %1 SET READDATE=%2 WHERE SSOUSERID=%3 AND RECIPIENTDATE IS NOT NULL AND READDATE IS NULL",
                   Recipients(), SqlDate(Now(), true), user));
}

std::vector<NotificationLine> ReceivedNotifications(int user) {
    return Lines(Sql(u"R.SSOUSERID=%1 AND R.RECIPIENTDATE IS NOT NULL", user));
}

std::vector<NotificationLine> SentNotifications(int user) {
    // Mail result notifications are left out, even though they carry the user's number as sender.
    return Lines(Sql(u"N.SSOUSERID=%1 AND N.TYPE<>%2", user, MailResultNotification));
}
