/*
 * Turns files into attachments that can travel as JSON, and opens attachments again. InsertFile
 * stores a file's content in Data as Base64, DecodeToFile writes it back to a temporary file, and
 * Execute chooses how to open it by type. Serialize and Deserialize share their member names, so a
 * name must change in both.
 */
#include "framework/messaging/notification_attachment.h"

#include <QFile>
#include <QFileInfo>
#include <QRegularExpression>

#include "framework/controls/form_link.h"
#include "framework/foundation/folders.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/shell.h"
#include "framework/foundation/text_routines.h"
#include "framework/messaging/service_access.h"
#include "platform/runtime/code_page.h"
#include "platform/services/folders.h"
#include "platform/services/json.h"
#include "platform/services/whole_file.h"

namespace {

constexpr int TooLargeText = -6154;
constexpr int MaxMegabytes = 5;
constexpr qsizetype Base64LineLength = 76;

// The desktop runs files with these extensions when it opens them.
constexpr QStringView ProgramExtensions =
    u"appimage application appx bash bat bin chm cmd com command cpl csh deb desktop dll exe gadget hta inf jar jnlp "
    "js jse ksh library lnk msc msi msix msp pif pl ps1 psm1 py pyc pyw rb reg rpm run scf scr sct sh so url vb vbe "
    "vbs ws wsc wsf wsh xll";

QString ToBase64Lines(const QByteArray& bytes) {
    const QByteArray encoded = bytes.toBase64();
    QByteArrayList lines;
    // A 100-byte file gives 136 Base64 characters, so lines of 76 and 60; mid() returns what is
    // left for the last one.
    for (qsizetype i = 0; i < encoded.size(); i += Base64LineLength) lines.append(encoded.mid(i, Base64LineLength));
    return QString::fromLatin1(lines.join("\r\n"));
}

QByteArray ReadContent(const QFileInfo& info) {
    // The limit is 5 * 1024 * 1024 = 5242880 bytes, and a file of exactly that size still passes.
    // The check comes before reading, so a larger file doesn't fill the memory.
    if (info.size() > MaxMegabytes * 1024 * 1024)
        throw Exception(FormatText(GetIdText(TooLargeText), {QString::number(MaxMegabytes)}));
    QFile file(info.filePath());
    // A missing file has size 0 and passes the size check, so it is caught here, as is a folder.
    if (!info.isFile() || !file.open(QIODevice::ReadOnly))
        throw EStreamError(u"Ek dosya okunamadı: "_s + info.filePath());
    return file.readAll();
}

// The sender chose the extension, so it must be made safe before it becomes part of a path.
QString RemoveSpecialCharacters(const QString& extension) {
    static const QRegularExpression other(u"[^A-Za-z0-9]"_s);
    // Takes what follows the last dot, then drops everything but ASCII letters and digits: ".pdf"
    // gives "pdf", "a.b/c" gives "bc".
    return extension.section(u'.', -1).remove(other);
}

}  // namespace

void TNotificationAttachment::InsertFile(const QString& fileName, TNotificationAttachmentType type) {
    // Old content goes first, so a failed read doesn't leave it behind. The other members change
    // only after a successful read.
    Data.clear();
    const QFileInfo info(NativePath(fileName));
    try {
        Data = ToBase64Lines(ReadContent(info));
    } catch (const Exception& error) {
        OnError(error.Message());
        throw;
    }
    AttachmentType = type;
    Description = info.fileName();
    FileName = fileName;
    AttacmentExtension = info.suffix().isEmpty() ? QString() : u'.' + info.suffix();
}

QString TNotificationAttachment::DecodeToFile() const {
    const QString extension = RemoveSpecialCharacters(AttacmentExtension);
    const QString path = GetTempFolder() + NewGuidText() + (extension.isEmpty() ? QString() : u'.' + extension);
    // The line breaks that ToBase64Lines adds do no harm, because fromBase64 skips characters
    // outside its alphabet by default.
    WriteWholeFile(path, QByteArray::fromBase64(Data.toLatin1()));
    return path;
}

void TNotificationAttachment::Execute() const {
    switch (AttachmentType) {
        case HyperLink:
            if (!IsWebAddress(Data))
                RaiseWarning(u"Adres açılmadı, çünkü http:// ya da https:// ile başlamıyor: "_s + Data);
            OpenDocument(u"OPEN"_s, Data);
            return;
        case ZelvarLink: {
            // The content of a link is itself a serialized form link, so it is decoded in memory
            // and needs no temporary file. The code relies on RaiseWarning not returning, as a
            // null link would be used below.
            const auto link = TZelFormLink::Deserilize(Decode(QByteArray::fromBase64(Data.toLatin1())));
            if (!link)
                RaiseWarning(u"Ekteki bağlantı bozuk olduğu için kayıt açılamadı. Kaydı kendi programından açınız: "_s +
                             Description);
            return link->LinkExecute();
        }
        case Binaryfile:
            // Cleans the extension just as DecodeToFile does, so the check sees the one the file
            // will get: ".Ex-e" becomes "exe" and is refused.
            if (ProgramExtensions.split(u' ').contains(
                    QStringView(RemoveSpecialCharacters(AttacmentExtension).toLower())))
                RaiseWarning(u"Ek açılmadı, çünkü bir program dosyası: "_s + Description);
            OpenDocument({}, DecodeToFile());
            return;
        case ClibBoardData: return;
    }
}

QString TNotificationAttachment::Serialize() const {
    return JsonText({{"ID", Id},
                     {"NOTIFICATIONID", NotificationId},
                     {"Base64Data", Data},
                     {"DESCRIPTION", Description},
                     {"TYPE", int(AttachmentType)},
                     {"FILETYPE", AttacmentExtension},
                     {"FILENAME", FileName}});
}

TNotificationAttachment TNotificationAttachment::Deserialize(const QString& text) {
    const Json json = ParseJson(text);
    // OnError isn't part of the text, so the result has no handler.
    return {.AttachmentType = AttachmentTypeOf(JsonMemberText(json, "TYPE").toInt()),
            .Data = JsonMemberText(json, "Base64Data"),
            .Description = JsonMemberText(json, "DESCRIPTION"),
            .FileName = JsonMemberText(json, "FILENAME"),
            .AttacmentExtension = JsonMemberText(json, "FILETYPE"),
            .Id = JsonMemberText(json, "ID").toInt(),
            .NotificationId = JsonMemberText(json, "NOTIFICATIONID").toInt()};
}

TNotificationAttachmentType AttachmentTypeOf(int number) {
    // The bounds are the first and last enumerators, 0 and 3, so 4 or -1 becomes ClibBoardData. A
    // type added after the last one needs a new upper bound.
    return number >= HyperLink && number <= ClibBoardData ? TNotificationAttachmentType(number) : ClibBoardData;
}
