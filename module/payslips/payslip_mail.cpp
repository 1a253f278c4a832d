#include "module/payslips/payslip_mail.h"

#include <QTemporaryDir>
#include <QScopedValueRollback>

#include "framework/foundation/messages.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/folders.h"
#include "framework/foundation/thread_session.h"
#include "framework/messaging/eposta.h"
#include "framework/messaging/eposta_dizayn.h"
#include "framework/messaging/mail_list.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/payslips/payslip_design.h"
#include "platform/printing/pdf_password.h"
#include "platform/printing/print_output.h"
#include "platform/services/folders.h"
#include "platform/web/mail_message.h"

namespace {

// Asked once: without a sender each single mail would say that the user has no address.
QString SenderWithoutOwnAddress() {
    TMailList own;
    GetKullaniciMailList(Session().Zelvar_User(), own);
    if (!own.ToAdr.trimmed().isEmpty()) return {};
    const QString account = Session().SMTPUserName();
    if (!IsMailAddress(account)) RaiseWarning(u"E-posta adresiniz tanımlı değil. Hiçbir bordro gönderilmedi."_s);
    return account;
}

}  // namespace

TMirBasimObj::TMirBasimObj(const PayslipOptions& options)
    : options_(options), alwaysAsPdf_(MirvalenFlag("GORSELDIZAYNEPOSTA")) {}

bool TMirBasimObj::Prepare() {
    constexpr int pdfNotice = 14524;
    if (Session().EPosta_Uygulamasi() != u'E')
        RaiseWarning(u"Bu işyerinde e-posta kullanımı açık değil. Hiçbir bordro gönderilmedi."_s);
    EPostaGonderen = SenderWithoutOwnAddress();
    if (alwaysAsPdf_) {
        ShowMessageBox(PayrollText(pdfNotice), InformationMessage);
        return true;
    }
    EPostaDizaynId =
        GetEPostaDizaynNo(GetModulID(), {}, ProvideEPostaDizayn(GetModulID(), u"BORDRO"_s, u"Ücret bordrosu"_s));
    return EPostaDizaynId != -1;
}

void TMirBasimObj::Send(const Payslip& slip) {
    if (slip.employee.address.isEmpty()) RaiseWarning(u"E-posta adresi girilmemiş."_s);
    const QScopedValueRollback<const Payslip*> current(slip_, &slip);
    // A page in the mail can't be given a password.
    const bool asPdf = alwaysAsPdf_ || !slip.employee.password.isEmpty();
    if (asPdf ? SendAsPdf() : DoEPostaOperations() == 1) return;
    RaiseWarning(u"%1 adresine gönderilemedi. %2"_s.arg(slip.employee.address, MailFailure()).trimmed());
}

void TMirBasimObj::EPostaHazirlik() {
    AdrList = {.ToAdr = slip_->employee.address};
    EPostaKonu = options_.epostaBaslik;
}

void TMirBasimObj::DizaynEPosta() { HTMLContent = PayslipDesign(*slip_, options_).ToHtml(); }

// Each has a folder of its own that goes with it, so that no file can reach the next employee.
bool TMirBasimObj::SendAsPdf() {
    const QTemporaryDir folder(QDir(NativePath(GetAppTempFolder(u"Eposta"_s))).filePath(u"XXXXXX"_s));
    if (!folder.isValid()) RaiseWarning(u"PDF dosyası için geçici klasör açılamadı."_s);
    const QString file = folder.filePath(PayslipFileName(*slip_));
    PayslipDocument document;
    document.Title = options_.epostaBaslik;
    document.Add({*slip_, options_});
    WritePdf(document, file);
    if (!slip_->employee.password.isEmpty()) ProtectPdf(file, slip_->employee.password);
    EPostaHazirlik();
    return SendEPostaMail(AdrList.ToAdr, {}, EPostaKonu, file, EPostaKonu + u" ektedir."_s, true, true, SessionUser,
                          EPostaGonderen);
}
