#include "framework/messaging/notification_message.h"

#include <QFile>
#include <QFileInfo>
#include <QScopeGuard>
#include <thread>

#include "framework/controls/form_link.h"
#include "framework/forms/host_messages.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/text_routines.h"
#include "framework/foundation/thread_session.h"
#include "platform/components/messages.h"
#include "platform/runtime/clock.h"
#include "platform/runtime/handles.h"
#include "platform/services/folders.h"
#include "platform/services/json.h"

namespace {

constexpr int UsualTitleText = -6119;
constexpr int TooLargeText = -6154;
constexpr int MostMegabytes = 5;
constexpr qsizetype Base64LineLength = 76;
constexpr std::chrono::milliseconds TimeToPassOn{200};

QString Base64Lines(const QByteArray& bytes) {
    const QByteArray encoded = bytes.toBase64();
    QByteArrayList lines;
    for (qsizetype i = 0; i < encoded.size(); i += Base64LineLength) lines.append(encoded.mid(i, Base64LineLength));
    return QString::fromLatin1(lines.join("\r\n"));
}

// The service gives messages and their parts their numbers.
Json ToJson(const TNotificationRecipient& recipient) {
    return {{"ID", 0}, {"NOTIFICATIONID", 0}, {"SSOUSERID", recipient.SSOUserId}, {"BRANCHCODE", recipient.BranchCode}};
}

Json ToJson(const TNotificationAttachment& attachment) {
    return {{"ID", 0},
            {"NOTIFICATIONID", 0},
            {"Base64Data", attachment.Data},
            {"DESCRIPTION", attachment.Description},
            {"TYPE", int(attachment.AttachmentType)},
            {"FILETYPE", attachment.AttacmentExtension},
            {"FILENAME", attachment.FileName}};
}

template <class Item>
Json ToJson(const std::vector<Item>& items) {
    Json array = Json::array();
    for (const Item& item : items) array.push_back(ToJson(item));
    return array;
}

}  // namespace

void TNotificationAttachment::InsertFile(const QString& fileName, TNotificationAttachmentType type) {
    Data.clear();
    const QFileInfo info(NativePath(fileName));
    if (info.size() > MostMegabytes * 1024 * 1024)
        throw Exception(FormatText(GetIdText(TooLargeText), {QString::number(MostMegabytes)}));
    QFile file(info.filePath());
    if (!info.isFile() || !file.open(QIODevice::ReadOnly)) throw EStreamError(u"Ek dosya okunamadı: "_s + fileName);
    *this = {type, Base64Lines(file.readAll()), info.fileName(), fileName,
             info.suffix().isEmpty() ? QString() : u'.' + info.suffix()};
}

TNotificationMessage::TNotificationMessage() : RealeseDate(Now()), MsgGuid(NewGuidText()) {}

QString TNotificationMessage::Serialize() {
    if (Title.isEmpty()) Title = GetIdText(UsualTitleText);
    return JsonText(
        {{"ID", 0},
         {"TITLE", Title},
         {"MESSAGE", Msg},
         {"TYPE", NotifyTYPE},
         {"RELEASEDATE", FormatDateTime(u"yyyy-mm-dd hh:nn:ss"_s, RealeseDate, FormatSettings::Invariant())},
         {"SSOUSERID", SsoUserID},
         {"COMPANY", Company},
         {"YUZONOTIFICATIONID", 0},
         {"MESSAGEGUID", MsgGuid},
         {"EXTERNALID", 0},
         {"SILENT", SILENT},
         {"RECIPENTS", ToJson(RecipentList)},
         {"ATTACMENTS", ToJson(AttachmentList)},
         {"EXTERNALOBJECT", nullptr}});
}

void TNotificationMessage::DoSend() {
    if (MsgGuid.isEmpty()) MsgGuid = NewGuidText();
    SendTo(Session().MainFormHandle(), HostMessage::Notification, 1, HandleOf(this));
    std::this_thread::sleep_for(TimeToPassOn);
}

void SendNotification(const QString& title, const QString& text, const QString& recipient, quint8 type,
                      const TZelFormLink* link) {
    if (recipient.isEmpty()) return;
    TNotificationMessage message;
    message.SsoUserID = GetUserSsoId();
    message.RecipentList = {{.SSOUserId = int(TextToIntStrict(recipient))}};
    message.NotifyTYPE = type;
    message.Title = title;
    message.Msg = text;
    if (link && link->isValid()) {
        const QString path = link->Savetofile();
        const QScopeGuard removal([&] { QFile::remove(path); });
        message.AttachmentList.emplace_back().InsertFile(path, ZelvarLink);
    }
    message.DoSend();
}
