/*
 * Turns a MailMessage into the bytes of a MIME mail. Compose checks the addresses, writes the
 * headers and then adds either a single text part or, with attachments, a multipart body whose
 * parts are separated by a random boundary. Names and the subject enter the headers only as base64
 * words or percent-encoded sections, while bodies and files become base64 lines.
 */
#include "platform/web/mail_message.h"

#include <QDateTime>
#include <QFile>
#include <QFileInfo>
#include <QMimeDatabase>
#include <QRegularExpression>
#include <QUuid>

#include "platform/services/folders.h"

namespace {

constexpr qsizetype LineLength = 76;
// 39 bytes give 52 characters of base64 without padding, and 64 with the 12 characters around
// them; an encoded word may have at most 75.
constexpr qsizetype BytesInEncodedWord = 39;  // of a header's text, so that its lines stay short
constexpr qsizetype BytesInSection = 18;      // of a file name, where a byte may need three characters
constexpr const char* FoldedLineBreak = "\r\n ";

QByteArray FormatHeader(const char* name, const QByteArray& value) { return name + (": " + value) + "\r\n"; }

QByteArray NewId() { return QUuid::createUuid().toByteArray(QUuid::Id128); }

QByteArray CheckedAddress(const QString& address) {
    if (!IsMailAddress(address)) throw EWebError(u"Geçersiz e-posta adresi: "_s + address.simplified());
    // Loses nothing, since the check lets only ASCII pass.
    return address.toLatin1();
}

QByteArray AddressList(const QStringList& addresses) {
    QByteArrayList list;
    for (const QString& address : addresses) list.append(CheckedAddress(address));
    return list.join(QByteArray(",") + FoldedLineBreak);
}

// Splits a text into pieces of at most `size` bytes, but never inside a character.
QByteArrayList SplitUtf8(const QString& text, qsizetype size) {
    // simplified() makes a single blank of each run of line breaks, tabs and blanks. An empty text
    // gives no pieces.
    const QByteArray bytes = text.simplified().toUtf8();
    QByteArrayList pieces;
    for (qsizetype begin = 0, end = 0; begin < bytes.size(); begin = end) {
        // A cut before a continuation byte (10xxxxxx) moves back to the start of that character:
        // if ş occupies bytes 17 and 18, a piece of 18 bytes shrinks to 17. `size` must be at
        // least 4, the longest character, or a piece could become empty and the loop would never
        // end.
        end = std::min(begin + size, bytes.size());
        while (end < bytes.size() && (bytes[end] & 0xC0) == 0x80) --end;
        pieces.append(bytes.sliced(begin, end - begin));
    }
    return pieces;
}

// Encodes the text of a header by RFC 2047.
QByteArray EncodedWords(const QString& text) {
    QByteArrayList words;
    for (const QByteArray& piece : SplitUtf8(text, BytesInEncodedWord))
        words.append("=?UTF-8?B?" + piece.toBase64() + "?=");
    // Readers drop the line break and blank between two encoded words, so the pieces join without
    // a gap.
    return words.join(FoldedLineBreak);
}

// Encodes the name of an attachment by RFC 2231.
QByteArray FileNameParameter(const QString& name) {
    QByteArray parameter;
    for (int section = 0; const QByteArray& piece : SplitUtf8(name, BytesInSection)) {
        // "boş.txt" becomes filename*0*=UTF-8''bo%C5%9F.txt. Further sections count up from 1 and
        // don't repeat the character set.
        parameter += QByteArray(";") + FoldedLineBreak + "filename*" + QByteArray::number(section) + "*=";
        parameter += (section++ == 0 ? "UTF-8''" : "") + piece.toPercentEncoding();
    }
    return parameter;
}

QByteArray Content(const QByteArray& bytes) {
    const QByteArray encoded = bytes.toBase64();
    QByteArray lines = FormatHeader("Content-Transfer-Encoding", "base64") + "\r\n";
    for (qsizetype i = 0; i < encoded.size(); i += LineLength) lines += encoded.mid(i, LineLength) + "\r\n";
    return lines;
}

QByteArray TextPart(const MailMessage& mail) {
    // "\r\n" must come first, or it would count as two line breaks.
    static const QRegularExpression lineBreak(u"\r\n|\r|\n"_s);
    return FormatHeader("Content-Type", mail.IsHtml ? "text/html; charset=UTF-8" : "text/plain; charset=UTF-8") +
           Content(QString(mail.Body).replace(lineBreak, u"\r\n"_s).toUtf8());
}

// The file name is written twice, because older mail programs look for it beside the content type.
QByteArray AttachmentPart(const MailAttachment& file) {
    const QString known = QMimeDatabase().mimeTypeForFile(file.FileName, QMimeDatabase::MatchExtension).name();
    // MIME forbids base64 for these types, so a mail attached as .eml is sent as
    // application/octet-stream.
    const bool mayBeEncoded = !known.startsWith(u"message/") && !known.startsWith(u"multipart/");
    const QByteArray type = mayBeEncoded ? known.toLatin1() : "application/octet-stream";
    return FormatHeader("Content-Type", type + ';' + FoldedLineBreak + "name=\"" + EncodedWords(file.FileName) + '"') +
           FormatHeader("Content-Disposition", "attachment" + FileNameParameter(file.FileName)) + Content(file.Content);
}

QByteArray MultipartContent(const MailMessage& mail) {
    // Cannot occur in the parts' contents, because base64 contains no "_".
    const QByteArray boundary = "=_" + NewId();
    // The line break before the hyphens belongs to the separator, not to the part above it.
    const QByteArray next = "\r\n--" + boundary;
    QByteArray text =
        FormatHeader("Content-Type", QByteArray("multipart/mixed;") + FoldedLineBreak + "boundary=\"" + boundary + '"');
    text += next + "\r\n" + TextPart(mail);
    for (const MailAttachment& file : mail.Attachments) text += next + "\r\n" + AttachmentPart(file);
    return text + next + "--\r\n";
}

}  // namespace

bool IsMailAddress(const QString& text) {
    // \z, unlike $, doesn't tolerate a final line break, and \w matches only ASCII here. A host
    // without a dot is accepted.
    static const QRegularExpression address(uR"(\A[\w.!#$%&'*+/=?^`{|}~-]{1,64}@[A-Za-z0-9-]+(\.[A-Za-z0-9-]+)*\z)"_s);
    return address.match(text).hasMatch();
}

MailAttachment MailAttachment::FromFile(const QString& path) {
    const QFileInfo info(NativePath(path));
    QFile file(info.filePath());
    if (!info.isFile() || !file.open(QIODevice::ReadOnly)) throw EStreamError(u"Ek dosya okunamadı: "_s + path);
    MailAttachment attachment{info.fileName(), file.readAll()};
    // An error while reading would otherwise leave a truncated attachment unnoticed.
    if (file.error() != QFile::NoError) throw EStreamError(u"Ek dosya okunamadı: "_s + path);
    return attachment;
}

QByteArray MailMessage::Compose() const {
    const QByteArray sender = CheckedAddress(From);
    const QByteArray name = EncodedWords(FromName);
    QByteArray text = FormatHeader("Date", QDateTime::currentDateTime().toString(Qt::RFC2822Date).toLatin1());
    text += FormatHeader("From", name.isEmpty() ? sender : name + FoldedLineBreak + '<' + sender + '>');
    text += FormatHeader("To", AddressList(To));
    if (!Cc.isEmpty()) text += FormatHeader("Cc", AddressList(Cc));
    text += FormatHeader("Subject", EncodedWords(Subject));
    text += FormatHeader("Message-ID", '<' + NewId() + sender.sliced(sender.indexOf('@')) + '>');
    text += FormatHeader("MIME-Version", "1.0");
    return text + (Attachments.empty() ? TextPart(*this) : MultipartContent(*this));
}
