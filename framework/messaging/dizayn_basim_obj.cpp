#include "framework/messaging/dizayn_basim_obj.h"

#include <QTemporaryDir>

#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/thread_session.h"
#include "framework/messaging/eposta.h"
#include "framework/messaging/eposta_dizayn.h"
#include "platform/services/whole_file.h"

int TDizaynBasimObj::DoEPostaOperations() {
    if (Session().EPosta_Uygulamasi() != u'E') return 0;
    EPostaHazirlik();
    if (IrtibatList.empty()) return MailAddressee();
    int sent = 0;
    for (const TMailList& contact : IrtibatList) {
        AdrList = contact;
        EPostaDizaynId = -1;
        sent += MailAddressee();
    }
    return sent;
}

bool TDizaynBasimObj::MailAddressee() {
    HTMLContent.clear();  // or he would get that of the one before, where the design gives nothing
    const bool isPayroll = Session().ZelvarPrg() == npMirvalen;
    const auto entry = FindEPostaDizaynModul(EPostaDisIslemTipi, AdrList.DizaynBilgileri);
    if (!isPayroll && !(entry && entry->EPOSTADIZAYN && OzelDizaynDesteklensin)) {
        StandartEPosta();
        return SendPreparedMail(false);
    }
    if (EPostaDizaynId == -1) EPostaDizaynId = GetEPostaDizaynNo(GetModulID(), entry);
    if (EPostaDizaynId == -1) return false;
    DizaynEPosta();
    return SendPreparedMail(!isPayroll && entry->EKOLARAKGONDERILSIN);
}

bool TDizaynBasimObj::SendPreparedMail(bool asAttachment) {
    constexpr int commonTexts = 255, attachedText = 2669;
    if (AdrList.ToAdr.isEmpty() || HTMLContent.isEmpty()) return false;
    QStringList files;
    if (AdrList.DosyaEkOlarakGonderilsin) files = FileAttachmentNames.split(u';', Qt::SkipEmptyParts);
    QString body = HTMLContent;
    std::optional<QTemporaryDir> folder;
    if (GorselMi) {
        files.prepend(HTMLContent);
    } else if (asAttachment) {
        files.prepend(folder.emplace().filePath(GetSafeFileName(EPostaKonu) + u".html"_s));
        WriteWholeFile(files.first(), "\xEF\xBB\xBF" + HTMLContent.toUtf8());
    }
    if (GorselMi || asAttachment) body = EPostaKonu + u"\r\n"_s + GetTextById(attachedText, commonTexts);
    const auto removeContent = qScopeGuard([&] {
        if (GorselMi) QFile::remove(files.first());
    });
    for (QString& file : files)
        if (file.endsWith(u".pdf", Qt::CaseInsensitive)) DoSetPasswordToPDF(file);
    return SendEPostaMail(AdrList.ToAdr, AdrList.CCAdr, EPostaKonu, files.join(u';'), body, true, true);
}

QString GetSafeFileName(const QString& subject) {
    // ";" parts the files of a mail.
    static const QRegularExpression forbidden(uR"(["*/:<>?\\|;])"_s), blank(uR"(\s)"_s);
    return subject.left(255).replace(forbidden, u"_"_s).replace(u" _ "_s, u"_"_s).remove(blank);
}
