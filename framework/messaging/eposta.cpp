/*
 * Sends mails through a separate mail library and notifies the user of each result. SendEPostaMail
 * finds the sender, drops recipients without permission, calls the library and keeps its reason
 * for a refusal for MailFailure. Between LoadMervostDLL and ShowMervostResultsAndUnload, mails
 * share one loaded library; outside such a batch, each mail loads and frees its own. The batch
 * belongs to the whole process, whereas the reason for a failure belongs to the thread that sent
 * the mail.
 */
#include "framework/messaging/eposta.h"

#include <QCoreApplication>
#include <QScopeGuard>
#include <atomic>

#include "framework/foundation/basis_class.h"
#include "framework/foundation/installation_settings.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/shell.h"
#include "framework/foundation/thread_session.h"
#include "framework/messaging/iletisim_izin_kontrol.h"
#include "framework/messaging/mail_list.h"
#include "framework/messaging/notification_message.h"
#include "framework/data/session_branch.h"
#include "platform/components/guarded.h"
#include "platform/components/messages.h"

namespace {

constexpr int NoOwnAddressText = -1906;
constexpr int WithheldText = -6232;
constexpr int SentText = -6786;
constexpr int NotSentText = -6787;
constexpr int FailureText = -6788;
constexpr int MaxSenderNameLength = 200;

std::atomic<LibraryHandle> MervostDLLHandle = 0;  // the library of the open batch
// Cleared at the start of each SendEPostaMail and filled only when the library refuses a mail. It
// stays empty when the mail never reaches the library, for example because there is no recipient.
thread_local QString LastFailure;

QString LibraryPath() { return CommonLibraryPath(u"Mervost.DLL"_s); }

// The mail library of the open batch, or one that is loaded for this mail alone.
class MailLibrary {
public:
    MailLibrary() : handle_(MervostDLLHandle), isOwn_(!handle_) {
        if (isOwn_) handle_ = LoadDll(LibraryPath());
        if (!handle_) RaiseWarning(LibraryPath() + u" dosyası okunamadı"_s);
    }
    ~MailLibrary() {
        // An exception that left a destructor would end the program. A library of the batch is
        // left loaded for the next mail.
        if (isOwn_) Guarded([this] { FreeModuleDll(handle_); });
    }
    // A copy would free the same library a second time.
    MailLibrary(const MailLibrary&) = delete;
    MailLibrary& operator=(const MailLibrary&) = delete;

    LibraryHandle Handle() const { return handle_; }

private:
    // Must stay before isOwn_: members are initialized in the order of their declaration, and
    // isOwn_ is derived from handle_.
    LibraryHandle handle_;
    const bool isOwn_;
};

struct Sender {
    QString address;
    QString name;
};

Sender SenderFor(int user) {
    TMailList own;
    GetKullaniciMailList(user == SessionUser ? Session().Zelvar_User() : user, own);
    // In debug mode the address comes from a setting. Otherwise the user is told that the address
    // is missing, and the sender's address stays empty; SendEPostaMail doesn't stop for that.
    if (own.ToAdr.isEmpty() && Session().ZelvarDebug())
        own.ToAdr = InstallationSetting(u"DenemeEPostaAdresi");
    else if (own.ToAdr.isEmpty())
        ShowMessageBox(GetIdText(NoOwnAddressText), InformationMessage);
    return {own.ToAdr, own.ToName.left(MaxSenderNameLength)};
}

QString WithoutControlCharacters(QString body) {
    for (QChar& c : body)
        if (c < u'\n') c = u' ';
    return body;
}

void ShowCursor(TControl::TCursor cursor) {
    if (InWindowThread()) SetScreenCursor(cursor);
}

void NotifyUserOfResult(bool isSent, const QString& subject, const QString& to) {
    QStringList lines{subject};
    if (!isSent) lines += GetIdText(FailureText);
    lines += to;
    if (!isSent) lines += LastFailure;
    // Leaves no blank lines where the subject or the reason is empty.
    lines.removeAll(QString());
    SendNotification(GetIdText(isSent ? SentText : NotSentText), lines.join(u"\r\n"_s), QString::number(GetUserSsoId()),
                     MailResultNotification);
}

// Why the library refused the last mail. An older library lacks this export and only logs the reason.
QString LibraryErrorText(LibraryHandle library) {
    const auto why = FindExport<EPostaHatasiExport>(library, "EPostaHatasi");
    return why ? CallLibrary(library, why) : QString();
}

void CloseBatchAtExit() {
    // Qt calls this when the application object is destroyed, so a batch that is still open shows
    // its results and is unloaded. Without an open batch nothing happens.
    qAddPostRoutine([] { Guarded(ShowMervostResultsAndUnload); });
}
Q_COREAPP_STARTUP_FUNCTION(CloseBatchAtExit)

}  // namespace

bool SendEPostaMail(const QString& To, const QString& CC, const QString& Subject, const QString& Attachments,
                    const QString& Body, bool WriteToLog, bool HtmlSupport, int user, const QString& From) {
    LastFailure.clear();
    if (Session().EPosta_Uygulamasi() != u'E' || To.isEmpty()) return false;
    // With From given, the user's own address isn't looked up, and the sender has no name.
    const Sender sender = From.isEmpty() ? SenderFor(user) : Sender{From};
    const int businessUnit = SessionBranch::Read().BusinessUnit;
    const TKvkkIzinArr permitted = CheckKvkkIzin(To, CC, sender.address, Subject, Attachments);
    if (!permitted.Withheld.isEmpty())
        ShowMessageBox(FormatText(GetIdText(WithheldText), {u"e-posta"_s}) + u"\r\n"_s + permitted.Withheld,
                       InformationMessage);
    // Permitted CC addresses alone aren't enough: without a permitted To, nothing is sent.
    if (permitted.To.isEmpty()) return false;

    ShowCursor(TControl::crHourGlass);
    const QScopeGuard usualCursor([] { ShowCursor(TControl::crDefault); });
    const MailLibrary library;
    const auto send = FindExport<EPostaGonderExport>(library.Handle(), "EPostaGonder");
    if (!send) return false;
    const bool isSent = CallLibrary(library.Handle(), [&] {
        return send(GetDataGlobal(), HtmlSupport, WriteToLog, sender.address, sender.name, permitted.To, permitted.CC,
                    Subject, Attachments, WithoutControlCharacters(Body), businessUnit);
    });
    // The reason has to be fetched here, while `library` still keeps the module loaded.
    if (!isSent) LastFailure = LibraryErrorText(library.Handle());
    // The mail may have been sent, so an error in the notification must not make the caller send it again.
    Guarded([&] { NotifyUserOfResult(isSent, Subject, permitted.To); });
    return isSent;
}

QString MailFailure() { return LastFailure; }

void LoadMervostDLL() {
    // A second call keeps the open batch. Calls aren't counted, so the first
    // ShowMervostResultsAndUnload closes it.
    if (!MervostDLLHandle) MervostDLLHandle = LoadDll(LibraryPath());
}

void ShowMervostResultsAndUnload() {
    // Takes the handle and closes the batch in one step: if two threads get here, only one frees
    // the library, and later mails load their own.
    const LibraryHandle library = MervostDLLHandle.exchange(0);
    if (!library) return;
    // Set up before the results are shown, so the library is unloaded even if showing them fails.
    const QScopeGuard release([&] { Guarded([&] { FreeModuleDll(library); }); });
    if (const auto show = FindExport<void()>(library, "EPostaSonucGoster")) CallLibrary(library, show);
}
