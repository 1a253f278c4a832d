// The suite's e-mail library: delivers to the company's own mail server, which the session names, keeps the mail log,
// and remembers the results until it is unloaded.

#include <mutex>

#include "framework/foundation/basis_class.h"
#include "framework/foundation/secrets.h"
#include "framework/foundation/thread_session.h"
#include "framework/messaging/eposta.h"
#include "framework/messaging/mail_results_window.h"
#include "platform/components/guarded.h"
#include "platform/components/messages.h"
#include "platform/web/smtp_client.h"

namespace {

// Guards `results`, which all threads share. lastError needs no lock, since each thread has its
// own.
std::mutex mutex;
std::vector<MailRecord> results;
thread_local QString lastError;

// Taken by value, so dropping the body saves memory here while the caller's record keeps it for
// the mail log.
void AddResult(MailRecord mail) {
    mail.Body.clear();
    const std::lock_guard lock(mutex);
    results.push_back(std::move(mail));
}

std::vector<MailRecord> RemoveAndReturnResults() {
    const std::lock_guard lock(mutex);
    // Reading and emptying happen under one lock, so a mail that another thread adds meanwhile
    // lands either in this batch or in the next and isn't lost.
    return std::exchange(results, {});
}

// Splits only at ";". An address in another notation hasn't been checked by the consent filter, and is refused.
QStringList SplitItems(const QString& list) {
    QStringList items;
    for (const QString& item : list.split(u';'))
        if (!item.trimmed().isEmpty()) items.append(item.trimmed());
    return items;
}

// Reports every problem by an exception, which EPostaGonder turns into the record's error text.
void SendToMailServer(const TBasisClass& session, const MailRecord& mail, const QString& fromName, bool isHtml) {
    const SmtpServer server{session.SMTPServerName(), session.SMTPUserName(), session.SMTPUserPassword()};
    if (server.Name.trimmed().isEmpty())
        throw Exception(u"İşyerinin e-posta sunucusu tanımlı değil. Sistem yöneticinize başvurunuz."_s);
    if (mail.From.isEmpty())
        throw Exception(u"Gönderenin e-posta adresi tanımlı değil. Sistem yöneticinize başvurunuz."_s);
    MailMessage message{mail.From, fromName, SplitItems(mail.To), SplitItems(mail.CC), mail.Subject, mail.Body, isHtml};
    // Files are attached before anything is sent, so an exception here stops the whole mail
    // instead of sending it without the file.
    for (const QString& path : SplitItems(mail.Attachments))
        message.Attachments.push_back(MailAttachment::FromFile(path));
    SendMail(server, message);
}

bool EPostaGonder(DataGlobal data, bool isHtml, bool writesLog, QString from, QString fromName, QString to, QString cc,
                  QString subject, QString attachments, QString body, int /*businessUnit*/) {
    // The session is the one the caller passed in, not the thread's own.
    const TBasisClass& session = *data->GetBasisClass();
    MailRecord mail{from.trimmed(), to, cc, subject, body, attachments};
    // The login of the mail server serves as sender if it is an address. Otherwise From stays
    // empty and SendToMailServer refuses the mail.
    if (mail.From.isEmpty() && IsMailAddress(session.SMTPUserName())) mail.From = session.SMTPUserName();
    try {
        SendToMailServer(session, mail, fromName, isHtml);
    } catch (const Exception& error) {
        // This text reaches the sender, the results and the log, so secrets are removed before it
        // is stored.
        mail.Error = WithoutSecrets(error.Message());
    }
    // Also set after a success, which clears the reason left by an earlier mail of this thread.
    lastError = mail.Error;
    AddResult(mail);
    if (writesLog) Guarded([&] { WriteMailLog(mail); });  // the mail is sent even if its log entry fails
    return mail.IsSent();
}

void EPostaSonucGoster() {
    // Taken out before the window opens, so the lock isn't held while the user reads and no result
    // is shown twice. The lambda refers to this local list and therefore relies on Synchronize()
    // waiting for it to finish.
    const std::vector<MailRecord> mails = RemoveAndReturnResults();
    if (!mails.empty()) Synchronize([&] { TMailResultsWindow::ShowResults(mails); });
}

// Constructing this object at program start registers the exports. Names and signatures must match
// what callers ask for, such as the types in eposta.h.
const struct MailLibrary : OfferedLibrary {
    MailLibrary() : OfferedLibrary(u"Mervost.DLL"_s) {
        Export<EPostaGonderExport>("EPostaGonder", EPostaGonder);
        Export<EPostaHatasiExport>("EPostaHatasi", [] { return lastError; });
        Export<void()>("EPostaSonucGoster", EPostaSonucGoster);
        // Unloading is always agreed to and discards results that weren't shown.
        Export<bool()>("ZelvarDLLCanUnLoad", [] {
            RemoveAndReturnResults();
            return true;
        });
    }
} library;

}  // namespace
