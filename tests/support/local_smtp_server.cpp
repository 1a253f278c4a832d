#include "tests/support/local_smtp_server.h"

#include <QRegularExpression>

namespace {

QString WithWordsDecoded(QString text) {
    static const QRegularExpression word(uR"(=\?UTF-8\?B\?([^?]*)\?=( (?==\?))?)"_s);
    for (auto found = word.match(text); found.hasMatch(); found = word.match(text))
        text.replace(found.capturedStart(), found.capturedLength(),
                     QString::fromUtf8(QByteArray::fromBase64(found.captured(1).toLatin1())));
    return text;
}

struct MimePart {
    std::map<QString, QString> headers;
    QString content;

    explicit MimePart(const QString& text) : content(text.section(u"\r\n\r\n"_s, 1)) {
        const QString unfolded = text.section(u"\r\n\r\n"_s, 0, 0).replace(u"\r\n "_s, u" "_s);
        for (const QString& line : unfolded.split(u"\r\n"_s, Qt::SkipEmptyParts))
            headers[LowerAscii(line.section(u':', 0, 0))] = WithWordsDecoded(line.section(u':', 1).trimmed());
    }
};

QString FileNameIn(const QString& disposition) {
    static const QRegularExpression section(uR"(filename\*\d+\*=(?:UTF-8'')?([^;]*))"_s);
    QByteArray name;
    for (const auto& found : section.globalMatch(disposition)) name += found.captured(1).toLatin1();
    return QString::fromUtf8(QByteArray::fromPercentEncoding(name));
}

void TakePart(MimePart part, HeardMail& mail) {
    const QString type = part.headers[u"content-type"_s];
    if (type.startsWith(u"multipart/")) {
        const QStringList parts = part.content.split(u"--"_s + type.section(u'"', 1, 1));
        for (qsizetype i = 1; i < parts.size() - 1; ++i) TakePart(MimePart(parts[i]), mail);
        return;
    }
    const QByteArray content = QByteArray::fromBase64(part.content.toLatin1());
    if (const QString name = FileNameIn(part.headers[u"content-disposition"_s]); !name.isEmpty()) {
        mail.Attachments[name] = content;
    } else {
        mail.BodyType = type.section(u';', 0, 0);
        mail.Body = QString::fromUtf8(content);
    }
}

}  // namespace

LocalSmtpServer::LocalSmtpServer(Kind kind) : kind_(kind), server_([this](ServerLine& line) { Serve(line); }) {}

std::vector<HeardMail> LocalSmtpServer::Mails() const {
    const std::lock_guard lock(mutex_);
    return mails_;
}

QStringList LocalSmtpServer::Logins() const {
    const std::lock_guard lock(mutex_);
    return logins_;
}

void LocalSmtpServer::Serve(ServerLine& line) {
    if (kind_ == Enciphered && !line.StartTls()) return;
    line.Write("220 deneme\r\n");
    HeardMail mail;
    for (QByteArray command = line.ReadLine(); !command.isEmpty(); command = line.ReadLine()) {
        const QString address = QString::fromUtf8(command).section(u'<', 1).section(u'>', 0, 0);
        QByteArray answer = "250 OK";
        if (command.startsWith("EHLO")) {
            const bool offersTls = kind_ == OffersTls && !line.IsEnciphered();
            answer = QByteArray("250-deneme\r\n") + (offersTls ? "250-STARTTLS\r\n" : "") + "250 AUTH PLAIN";
        } else if (command.startsWith("STARTTLS")) {
            line.Write("220 Go on\r\n");
            if (!line.StartTls()) return;
            continue;
        } else if (command.startsWith("AUTH")) {
            answer = TakeLogin(line);
        } else if (command.startsWith("MAIL")) {
            mail = {address};
        } else if (command.startsWith("RCPT")) {
            mail.Recipients.append(address);
            if (address.startsWith(u"yok@")) answer = "550 <" + address.toUtf8() + "> unknown";
        } else if (command.startsWith("DATA")) {
            answer = TakeMail(line, mail);
        } else if (command.startsWith("QUIT")) {
            return line.Write("221 Bye\r\n");
        }
        line.Write(answer + "\r\n");
    }
}

QByteArray LocalSmtpServer::TakeLogin(ServerLine& line) {
    line.Write("334 \r\n");
    const QString login = QString::fromUtf8(QByteArray::fromBase64(line.ReadLine()).replace('\0', ':')).mid(1);
    const std::lock_guard lock(mutex_);
    logins_.append(login);
    return login.endsWith(u":yanlış") ? "535 Wrong password" : "235 OK";
}

QByteArray LocalSmtpServer::TakeMail(ServerLine& line, HeardMail mail) {
    line.Write("354 Go on\r\n");
    for (QByteArray text = line.ReadLine(); text != ".\r\n"; text = line.ReadLine()) {
        if (text.isEmpty()) return "451 Cut off";
        mail.Raw += text;
    }
    const MimePart whole(QString::fromLatin1(mail.Raw));
    mail.Headers = whole.headers;
    TakePart(whole, mail);
    const std::lock_guard lock(mutex_);
    mails_.push_back(std::move(mail));
    return "250 OK";
}
