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

// Returns the company's mail account if the user has no address of his own, and otherwise nothing. Without either, it
// warns once, or each single mail would fail with that message.
QString SubstituteSenderAddress() {
    TMailList own;
    GetKullaniciMailList(Session().Zelvar_User(), own);
    if (!own.ToAdr.trimmed().isEmpty()) return {};
    const QString account = Session().SMTPUserName();
    if (!IsMailAddress(account))
        RaiseWarning(
            u"Hiçbir bordro gönderilmedi, çünkü sizin e-posta adresiniz tanımlı değil. Sistem yöneticinize "
            "başvurunuz."_s);
    return account;
}

}  // namespace

TMirBasimObj::TMirBasimObj(const PayslipOptions& options)
    : options_(options), alwaysAsPdf_(MirvalenFlag("GORSELDIZAYNEPOSTA")) {}

bool TMirBasimObj::Prepare() {
    constexpr int pdfNotice = 14524;
    if (Session().EPosta_Uygulamasi() != u'E')
        RaiseWarning(
            u"Hiçbir bordro gönderilmedi, çünkü bu işyerinde e-posta kullanımı kapalı. Sistem yöneticinize "
            "başvurunuz."_s);
    EPostaGonderen = SubstituteSenderAddress();
    if (alwaysAsPdf_) {
        ShowMessageBox(PayrollText(pdfNotice), InformationMessage);
        return true;
    }
    EPostaDizaynId =
        GetEPostaDizaynNo(GetModulID(), {}, FindOrCreateEPostaDizayn(GetModulID(), u"BORDRO"_s, u"Ücret bordrosu"_s));
    return EPostaDizaynId != -1;
}

void TMirBasimObj::Send(const Payslip& slip) {
    if (slip.employee.address.isEmpty())
        RaiseWarning(u"Personelin e-posta adresi girilmemiş. 22 numaralı programda giriniz."_s);
    const QScopedValueRollback<const Payslip*> current(slip_, &slip);
    // A page inside the mail can't have a password, so a payslip with a password is sent as a PDF.
    const bool asPdf = alwaysAsPdf_ || !slip.employee.password.isEmpty();
    if (asPdf ? SendAsPdf() : DoEPostaOperations() == 1) return;
    RaiseWarning(u"%1 adresine gönderilemedi. %2"_s.arg(slip.employee.address, MailFailure()).trimmed());
}

void TMirBasimObj::EPostaHazirlik() {
    AdrList = {.ToAdr = slip_->employee.address};
    EPostaKonu = options_.epostaBaslik;
}

void TMirBasimObj::DizaynEPosta() { HTMLContent = PayslipDesign(*slip_, options_).ToHtml(); }

// Each PDF has a temporary folder of its own, which is deleted with it, so no file can be sent to the next employee.
bool TMirBasimObj::SendAsPdf() {
    const QTemporaryDir folder(QDir(NativePath(GetAppTempFolder(u"Eposta"_s))).filePath(u"XXXXXX"_s));
    if (!folder.isValid())
        RaiseWarning(
            u"Bordronun PDF dosyası oluşturulamadı: geçici klasör açılamıyor. Sistem yöneticinize başvurunuz."_s);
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
