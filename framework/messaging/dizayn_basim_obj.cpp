/*
 * Prints a document or mails it, using a design library that is loaded for the current thread.
 * Print() loads the library, hands it the host's input, runs one of the two jobs and then normally
 * unloads it. For mails, the derived class first supplies the recipients; each of them then gets
 * either standard content or the output of a design, which goes to SendEPostaMail. The steps pass
 * their data on through members such as AdrList, EPostaDizaynId and HTMLContent, so their order
 * matters.
 */
#include "framework/messaging/dizayn_basim_obj.h"

#include <QTemporaryDir>
#include <QRegularExpression>

#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/shell.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/zel_profiler.h"
#include "framework/messaging/eposta.h"
#include "framework/messaging/eposta_dizayn.h"
#include "platform/services/whole_file.h"

LibraryHandle& TDizaynBasimObj::DizaynHandle() {
    thread_local LibraryHandle library = 0;
    return library;
}

void TDizaynBasimObj::LoadBasimDLL() {
    if (!DizaynHandle() && !GetDLLName().isEmpty()) DizaynHandle() = LoadDll(Session().Prog_Dir() + GetDLLName());
}

void TDizaynBasimObj::FreeBasimDLL() {
    // The handle is zeroed as it is taken, so a second call does nothing and the next load starts
    // afresh.
    if (DizaynHandle()) FreeModuleDll(std::exchange(DizaynHandle(), 0));
}

void TDizaynBasimObj::ResetEPostaBilgileri() {
    EPostaDisIslemTipi = disitNone;
    AdrList = {};
    IrtibatList.clear();
    EPostaDizaynId = -1;
    HTMLContent.clear();
    EPostaKonu.clear();
}

TQvPrintDataInfo TDizaynBasimObj::Print() {
    LoadBasimDLL();
    ProfilerMark(u"Dizayn.Basim.Print.BasimDLLYuklendi");
    // Runs after an exception, too. By then `run` has ended, so no export of the library is still
    // held when it is unloaded.
    const auto finish = qScopeGuard([this] {
        SetScreenCursor(TControl::crDefault);
        if (AfterPrintDisposeDizaynDll) FreeBasimDLL();
    });
    const auto run = [this] {
        const bool hasInput = IsBridgeActive() && ThreadPrintInput;
        if (const auto give = GetProcFromDLL<void(std::shared_ptr<void>)>("SetQvPrintInputData"); give && hasInput)
            give(ThreadPrintInput);
        // This also drops recipients and an EPostaDisIslemTipi that were set before Print(), so
        // EPostaHazirlik has to supply them.
        ResetEPostaBilgileri();
        EPostaMi ? void(DoEPostaOperations()) : DoBasimOperations();
        const auto ask = GetProcFromDLL<TQvPrintDataInfo()>("GetQvPrintDataInfo");
        return ask && hasInput ? ask() : TQvPrintDataInfo();
    };
    return DizaynHandle() ? CallLibrary(DizaynHandle(), run) : run();
}

void TDizaynBasimObj::DoBasimOperations() {
    BasimHazirlik();
    DizaynBasim();
}

int TDizaynBasimObj::DoEPostaOperations() {
    if (Session().EPosta_Uygulamasi() != u'E') return 0;
    ProfilerMark(u"Dizayn.Basim.EPostaOperations.EPostaHazirlik");
    EPostaHazirlik();
    if (IrtibatList.empty()) return SendMailToAddressee();
    int sent = 0;
    for (const TMailList& contact : IrtibatList) {
        AdrList = contact;
        // Makes the design be chosen anew for each contact. Without contacts, an id that
        // EPostaHazirlik has set is kept.
        EPostaDizaynId = -1;
        // A sent mail counts as 1: three contacts, one of them without an address, give at most 2.
        sent += SendMailToAddressee();
    }
    return sent;
}

bool TDizaynBasimObj::SendMailToAddressee() {
    HTMLContent.clear();  // else a contact whose design produces nothing would get the mail of the previous one
    const bool isPayroll = Session().ZelvarPrg() == npMirvalen;
    const auto entry = FindEPostaDizaynModul(EPostaDisIslemTipi, AdrList.DizaynBilgileri);
    // Payroll mails always take the design path, even without an entry. Other mails need an entry
    // that asks for a design, and OzelDizaynDesteklensin.
    if (!isPayroll && !(entry && entry->EPOSTADIZAYN && OzelDizaynDesteklensin)) {
        StandartEPosta();
        return SendPreparedMail(false);
    }
    if (EPostaDizaynId == -1) EPostaDizaynId = GetEPostaDizaynNo(GetModulID(), entry);
    if (EPostaDizaynId == -1) return false;
    BasimHazirlik();
    DizaynEPosta();
    // `entry` can be null here only for payroll, so isPayroll must be tested before `entry` is
    // used.
    return SendPreparedMail(!isPayroll &&
                            (entry->EKOLARAKGONDERILSIN || (!IrtibatList.empty() && IsWebDesktopStyle())));
}

bool TDizaynBasimObj::SendPreparedMail(bool asAttachment) {
    constexpr int commonTexts = 255, attachedText = 2669, riskLimitText = 4708;
    if (AdrList.ToAdr.isEmpty() || HTMLContent.isEmpty()) return false;
    QString subject = EPostaKonu;
    if (EPostaIcIslemTipi == icitRiskLimitiAsildi) subject += u" - "_s + GetTextById(riskLimitText, commonTexts);
    // For a web desktop, design libraries write the page to a file themselves. HTMLContent is then its path.
    const bool isFile = GorselMi || (asAttachment && IsWebDesktopStyle() && QFile::exists(HTMLContent));
    QStringList files;
    if (AdrList.DosyaEkOlarakGonderilsin) files = FileAttachmentNames.split(u';', Qt::SkipEmptyParts);
    QString body = HTMLContent;
    // Declared outside the branch because the temporary folder is deleted with this object, and
    // the attachment must exist until the mail has been handed over.
    std::optional<QTemporaryDir> folder;
    if (isFile) {
        files.prepend(HTMLContent);
    } else if (asAttachment) {
        files.prepend(folder.emplace().filePath(GetSafeFileName(subject) + u".html"_s));
        // The byte order mark tells the program that opens the file that it is UTF-8.
        WriteWholeFile(files.first(), "\xEF\xBB\xBF" + HTMLContent.toUtf8());
    }
    if (isFile || asAttachment) body = subject + u"\r\n"_s + GetTextById(attachedText, commonTexts);
    // Set up before the PDFs are protected, so the file is also deleted if that raises an
    // exception. The name is read only at the end, after DoSetPasswordToPDF may have changed it.
    const auto removeContent = qScopeGuard([&] {
        if (isFile) QFile::remove(files.first());
    });
    for (QString& file : files)
        if (file.endsWith(u".pdf", Qt::CaseInsensitive)) DoSetPasswordToPDF(file);
    const bool isSent = SendEPostaMail(AdrList.ToAdr, AdrList.CCAdr, subject, files.join(u';'), body, true, true,
                                       SessionUser, EPostaGonderen);
    ProfilerMark(u"Dizayn.Basim.EPostaOperations.MailGonderildi");
    return isSent;
}

QString GetSafeFileName(const QString& subject) {
    // ";" is replaced, too, because it separates the files of a mail.
    static const QRegularExpression forbidden(uR"(["*/:<>?\\|;])"_s), blank(uR"(\s)"_s);
    // "Teklif: A / B" becomes "Teklif_A_B". No step lengthens the text, so the result has at most
    // 255 characters, to which the caller adds the extension.
    return subject.left(255).replace(forbidden, u"_"_s).replace(u" _ "_s, u"_"_s).remove(blank);
}
