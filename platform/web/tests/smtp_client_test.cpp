/*
 * Tests SendMail against local SMTP servers that record the mails and logins they receive. The
 * tests cover the encoding of texts and files, attempts to smuggle in headers or recipients, the
 * encryption that a login requires, and what the error messages tell. Logins succeed only after a
 * TrustedCertificate has been created for the local servers' certificate.
 */
#include "platform/web/smtp_client.h"

#include <gmock/gmock.h>

#include "platform/web/trusted_certificate.h"
#include "tests/support/local_smtp_server.h"
#include "tests/support/printers.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;

namespace {

// Has just the sender and one recipient, the least that SendMail accepts; the tests add what they
// need.
MailMessage Mail() { return {.From = u"ik@ornek.example"_s, .To = {u"ali@ornek.example"_s}}; }

}  // namespace

TEST(SmtpClient, DeliversTurkishTextsAndFilesUnchanged) {
    const LocalSmtpServer server;
    // Unencoded, the quotes and the semicolon would end the parameter. The name is also longer
    // than one section.
    const QString longName = u"Şubat bordrosu; \"İğdır\" şubesi, çalışanların tümü için.pdf"_s;
    MailMessage mail = Mail();
    // An unencoded comma would separate two addresses.
    mail.FromName = u"IŞIK, Gülşen"_s;
    // The second address is also in To, but is expected only once among the recipients.
    mail.Cc = {u"o'neil@ornek.example"_s, u"ali@ornek.example"_s};
    // 239 bytes, so the subject needs several encoded words, with cuts that must not split a
    // letter. The blank at the end is trimmed because composing would drop it.
    mail.Subject = u"Ücret pusulanız ğüşiöç "_s.repeated(8).trimmed();
    // A line with a single dot would end the mail in SMTP. The long line has 4000 bytes without a
    // break.
    mail.Body = u"İlk satır\n.\r\n"_s + QString(2000, u'ş');
    // The length 11 is given because the data contains a zero byte, at which the string would
    // otherwise end. The second file is empty.
    mail.Attachments = {{longName, QByteArray("%PDF\0\xFF\r\n.\r\n", 11)}, {u"boş.txt"_s, {}}};
    SendMail({server.Host()}, mail);

    HeardMail heard = server.Mails().at(0);
    EXPECT_EQ(heard.Sender, mail.From);
    EXPECT_THAT(heard.Recipients, ElementsAre(u"ali@ornek.example", u"o'neil@ornek.example"));
    EXPECT_EQ(heard.Headers[u"from"_s], u"IŞIK, Gülşen <ik@ornek.example>");
    EXPECT_EQ(heard.Headers[u"subject"_s], mail.Subject);
    EXPECT_EQ(heard.BodyType, u"text/plain");
    EXPECT_EQ(heard.Body, u"İlk satır\r\n.\r\n"_s + QString(2000, u'ş'));
    EXPECT_EQ(heard.Attachments.size(), 2u);
    EXPECT_EQ(heard.Attachments[longName], mail.Attachments[0].Content);
    for (const QByteArray& line : heard.Raw.split('\n')) {
        // The split leaves the "\r" on each line, so this allows 78 characters.
        EXPECT_LE(line.size(), 79) << line.toStdString();
        // Where char is signed, this excludes bytes from 0x80 on as well as zero bytes.
        EXPECT_TRUE(std::ranges::all_of(line, [](char c) { return c > 0; })) << line.toStdString();
    }
}

TEST(SmtpClient, LineBreaksCannotAddHeadersOrRecipients) {
    const LocalSmtpServer server;
    const QString forged = u"x\r\nBcc: casus@kotu.example"_s;
    MailMessage mail = Mail();
    mail.Subject = mail.FromName = forged;
    mail.Attachments = {{forged, "1"}};
    SendMail({server.Host()}, mail);
    EXPECT_FALSE(server.Mails().at(0).Raw.contains("\nBcc"));

    // These fail for different reasons: an added SMTP command, a final line break, two addresses
    // in one, a letter outside ASCII, a missing host, and no text at all. Each is tried as sender,
    // To and Cc.
    for (const QString& address : {u"a@b.example>\r\nRCPT TO:<casus@kotu.example"_s, u"a@b.example\n"_s,
                                   u"a@b.example,casus@kotu.example"_s, u"ayşe@b.example"_s, u"ali"_s, u""_s}) {
        EXPECT_THROW(SendMail({server.Host()}, {.From = address, .To = Mail().To}), EWebError);
        EXPECT_THROW(SendMail({server.Host()}, {.From = Mail().From, .To = {address}}), EWebError);
        EXPECT_THROW(SendMail({server.Host()}, {.From = Mail().From, .To = Mail().To, .Cc = {address}}), EWebError);
    }
    // Only the mail from above has arrived.
    EXPECT_EQ(server.Mails().size(), 1u);
}

TEST(SmtpClient, SendsPasswordOnlyEncryptedToTrustedServer) {
    // Returns a function, since ThrowsMessage has to make the call itself; send(name)() sends at
    // once.
    const auto send = [](const QString& name) { return [name] { SendMail({name, u"ik"_s, u"şifre"_s}, Mail()); }; };
    const LocalSmtpServer plain(LocalSmtpServer::Plain);
    const LocalSmtpServer offering(LocalSmtpServer::OffersTls);
    const LocalSmtpServer enciphered(LocalSmtpServer::Enciphered);
    EXPECT_THAT(send(plain.Host()), ThrowsMessage<EWebError>(HasSubstr("şifreli bağlantı kurulamadı")));
    EXPECT_THAT(send(offering.Host()), ThrowsMessage<EWebError>(HasSubstr("kimliği doğrulanamadı")));
    // The failed attempts must not have revealed the password.
    EXPECT_TRUE(plain.Logins().isEmpty() && offering.Logins().isEmpty());

    const TrustedCertificate trusted(LocalServer::Certificate());
    // The same server was refused before its certificate was trusted.
    send(offering.Host())();
    send(u"smtps://"_s + enciphered.Host())();
    EXPECT_THAT(offering.Logins() + enciphered.Logins(), ElementsAre(u"ik:şifre", u"ik:şifre"));
    EXPECT_EQ(offering.Mails().size() + enciphered.Mails().size(), 2u);
}

TEST(SmtpClient, ErrorContainsTheServersReply) {
    // Must offer TLS, or the login would fail before the server could judge the password.
    const LocalSmtpServer server(LocalSmtpServer::OffersTls);
    const TrustedCertificate trusted(LocalServer::Certificate());
    MailMessage mail = Mail();
    const auto logIn = [&] { SendMail({server.Host(), u"ik"_s, u"yanlış"_s}, mail); };
    EXPECT_THAT(logIn, ThrowsMessage<EWebError>(HasSubstr("535 Wrong password")));
    mail.Cc = {u"yok@ornek.example"_s};
    // One unknown recipient makes the whole mail fail, although the one in To is valid.
    EXPECT_THAT([&] { SendMail({server.Host()}, mail); }, ThrowsMessage<EWebError>(HasSubstr("<yok@ornek.example>")));
    EXPECT_TRUE(server.Mails().empty());
}

TEST(SmtpClient, ErrorSaysWhetherMailMayHaveArrived) {
    // Captured by reference, so that each case below can choose the line after which the server
    // falls silent.
    QByteArray lastHeard;
    const LocalServer server([&](ServerLine& line) {
        line.Write("220 deneme\r\n");
        while (true) {
            const QByteArray heard = line.ReadLine();
            // Returns without a reply, so the client waits in vain for an answer to this line.
            if (heard.isEmpty() || heard == lastHeard) return;
            if (heard.startsWith("DATA")) line.Write("354 Go on\r\n");
            if (heard.startsWith("EHLO") || heard.startsWith("MAIL") || heard.startsWith("RCPT"))
                line.Write("250 OK\r\n");
        }
    });
    const auto send = [&] { SendMail({server.Host()}, Mail()); };
    const auto saysThatItMayHaveArrived = HasSubstr("ulaşmış olabilir");
    // The dot ends the mail, so the whole text was sent and only the confirmation is missing.
    lastHeard = ".\r\n";
    EXPECT_THAT(send, ThrowsMessage<EWebError>(saysThatItMayHaveArrived));
    // Without a reply to DATA the client doesn't send the text, so the mail can't have arrived.
    lastHeard = "DATA\r\n";
    EXPECT_THAT(send, ThrowsMessage<EWebError>(testing::Not(saysThatItMayHaveArrived)));
}
