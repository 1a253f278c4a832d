/*
 * Sends one mail through libcurl. SendMail composes the text, makes a URL of the configured server
 * name and gives curl two callbacks: one feeds it the text, the other remembers the server's last
 * error reply. After a failure, `errorReply` and `rest` decide which message the caller gets.
 */
#include "platform/web/smtp_client.h"

#include <QUrl>
#include <cstring>

#include "platform/web/transfer.h"

namespace {

constexpr int RelayPort = 25;
constexpr int EncryptedPort = 465;
constexpr int SubmissionPort = 587;
constexpr long ConnectSeconds = 20;

QString AddressOf(const SmtpServer& server) {
    const QString name = server.Name.trimmed();
    // Without a scheme, "host:587" would be read as a scheme named "host".
    const QUrl given(name.contains(u"://") ? name : u"smtp://"_s + name);
    if (!given.isValid() || given.host().isEmpty())
        throw EWebError(u"E-posta sunucusunun adı geçersiz. Sistem yöneticinize başvurunuz."_s);
    const bool isEncrypted = given.scheme() == u"smtps" || given.port() == EncryptedPort;
    // Built anew, so that only the host and port of the given name are used.
    QUrl address;
    address.setScheme(isEncrypted ? u"smtps"_s : u"smtp"_s);
    address.setHost(given.host());
    address.setPort(given.port(isEncrypted ? EncryptedPort : server.UserName.isEmpty() ? RelayPort : SubmissionPort));
    return address.toString(QUrl::FullyEncoded);
}

size_t CopyNextBytes(char* buffer, size_t, size_t room, void* source) {
    QByteArrayView& rest = *static_cast<QByteArrayView*>(source);
    const size_t count = std::min(room, size_t(rest.size()));
    std::memcpy(buffer, rest.data(), count);
    // Curl calls this until it returns 0, which happens once `rest` is empty.
    rest = rest.sliced(qsizetype(count));
    return count;
}

// Keeps the server's error reply, which tells for example that it doesn't know a recipient, or that the mail is too
// large.
size_t KeepErrorReply(char* line, size_t, size_t count, void* errorReply) {
    if (count > 0 && (*line == '4' || *line == '5'))
        *static_cast<QString*>(errorReply) = QString::fromUtf8(line, qsizetype(count)).simplified();
    // Any other number would make curl abort the transfer.
    return count;
}

}  // namespace

void SendMail(const SmtpServer& server, const MailMessage& mail) {
    if (mail.To.isEmpty()) throw EWebError(u"Alıcının e-posta adresi yok."_s);
    // Must precede the transfer: it throws on an invalid address before one can reach the SMTP
    // commands.
    const QByteArray text = mail.Compose();
    // Only a view, so `text` must live until Run has returned.
    QByteArrayView rest = text;
    QString errorReply;
    QStringList recipients = mail.To + mail.Cc;
    // Somebody in both To and Cc gets the mail once.
    recipients.removeDuplicates();

    WebTransfer transfer(AddressOf(server), "smtp,smtps", server.TimeLimit);
    transfer.Set(CURLOPT_CONNECTTIMEOUT, ConnectSeconds);
    transfer.Set(CURLOPT_USE_SSL, long(server.UserName.isEmpty() ? CURLUSESSL_TRY : CURLUSESSL_ALL));
    if (!server.UserName.isEmpty()) transfer.SetLogin(server.UserName, server.Password);
    transfer.SetText(CURLOPT_MAIL_FROM, mail.From);
    transfer.SetList(CURLOPT_MAIL_RCPT, recipients);
    transfer.Set(CURLOPT_UPLOAD, 1L);
    transfer.Set(CURLOPT_READFUNCTION, CopyNextBytes);
    transfer.Set(CURLOPT_READDATA, &rest);
    transfer.Set(CURLOPT_HEADERFUNCTION, KeepErrorReply);
    transfer.Set(CURLOPT_HEADERDATA, &errorReply);
    try {
        transfer.Run();
    } catch (const EWebError& error) {
        if (!errorReply.isEmpty()) throw EWebError(u"E-posta sunucusu kabul etmedi: "_s + errorReply);
        // If part of the text is left, the server can't have accepted the mail. Otherwise only its
        // confirmation may be missing, and sending again could deliver the mail twice.
        if (!rest.isEmpty()) throw;
        throw EWebError(
            u"E-posta yine de ulaşmış olabilir: sunucu aldığını bildirmedi. Yeniden göndermeden önce alıcıya "
            "sorunuz. "_s +
            error.Message());
    }
}
