#include "module/banks/online/frm_personel_maas_online.h"

#include <QScopeGuard>

#include "framework/controls/zel_edit.h"
#include "framework/forms/form_status_line.h"
#include "framework/foundation/messages.h"
#include "module/banks/online/frm_wait_window.h"
#include "module/shell/refusal.h"
#include "platform/controls/dialogs.h"
#include "platform/controls/memo.h"
#include "platform/controls/menu.h"
#include "platform/controls/shapes.h"
#include "platform/controls/standard.h"
#include "platform/runtime/clock.h"

#include "module/banks/online/frm_personel_maas_online.form.inc"

using Logic = BankOnlineBusinessLogic;

namespace {

const QString NoAnswer = u"errResponse"_s, NotSent = u"errNotSent"_s;

// The bank has said that it did not take the order.
const QStringList Refusals = u"errSecurity errQuery errLoad errFormat"_s.split(u' ');
// It objects to something in it, and may have paid all the others. Any further answer but "errNone" leaves all open.
const QStringList Objections = u"errRecInsert errValue"_s.split(u' ');

OnlineBankLogRow::Sent SentBefore(const XmlDocument& packet) {
    return OnlineBankLogRow::SentLately(packet, Refusals + QStringList{NotSent});
}

// Cheques or payments have gone well, which says nothing of the salaries.
bool IsOfAnotherOrder(const XmlDocument& answer) {
    const QString code = answer.Root().Find(u"sourceExp").Text().trimmed();
    return code == u"TC" || code == u"OD";
}

// An advance is a reason for another amount. A wage that has been corrected since is none: only the difference is owed.
QString WarningOfSecondPayment(const OnlineBankLogRow::Sent& sent) {
    QString warning;
    if (sent.same > 0)
        warning +=
            u"DİKKAT: Bu ödemelerden %1 tanesi bankaya daha önce gönderildi. Yeniden gönderilirse iki kez "
            "ödenebilir.\r\n\r\n"_s.arg(sent.same);
    if (sent.otherAmount > 0)
        warning += u"Bu ödemelerden %1 tanesinin hesabına son iki haftada başka bir tutar gönderildi.\r\n\r\n"_s.arg(
            sent.otherAmount);
    return warning;
}

}  // namespace

void TfrmPersonelMaasOnline::TakePacket(TSupportedBank bank, const XmlDocument& packet) {
    new TFormStatusLine(*this);
    ActiveBanka = bank;
    objZelvarMAAS = packet;
    Logic::DisplayXMLContent(*webBrowser, packet);
    const XmlElement trailer = packet.Root().Child(u"PERMAAS").Child(u"MAASTRAIL");
    const QString count = trailer.Child(u"ADET").Text();
    neToplam->SetText(
        u"%1 ödeme, %2"_s.arg(count, FloatToFixedText(TextToFloatStrict(trailer.Child(u"TOPLAM").Text()), 2, true)));
    const bool NothingToSend = count == u"0";
    btnSenkronize->SetEnabled(!NothingToSend);
}

void TfrmPersonelMaasOnline::btnSenkronizeClick(TObject*) {
    const OnlineBankLogRow::Sent sent = SentBefore(*objZelvarMAAS);
    sentBefore_ = sent.same;
    if (ShowMessageBox(WarningOfSecondPayment(sent) +
                           u"Personel maaş ödemeleri online banka transfer işlemi, dönüşü olmayan bir işlemdir."
                           "Devam etmek istediğinize emin misiniz?"_s,
                       ConfirmationMessage) != mrYes)
        return;
    btnSenkronize->SetEnabled(false);
    const auto enables = qScopeGuard([this] { btnSenkronize->SetEnabled(true); });
    PersonelMaasMainForSending();
}

void TfrmPersonelMaasOnline::PersonelMaasMainForSending() {
    std::optional<OnlineBankLogRow> row;
    BankOrder order{.BankId = ActiveBanka, .InputXML = objZelvarMAAS->ToText()};
    order.OnSending = [&] {
        // A colleague may have been quicker with his login.
        if (SentBefore(*objZelvarMAAS).same > sentBefore_)
            RaiseWarning(u"Bu ödemeler az önce bankaya gönderildi. İkinci kez gönderilmedi."_s);
        try {
            row.emplace(*objZelvarMAAS);
        } catch (const Exception&) {
            RaiseWarning(u"Ödeme gönderilmedi: gönderim kaydı tutulamadı. Yeniden deneyiniz."_s);
        }
        answer_.reset();
        memoResult->SetText({});
        WebBrowserCevap->SetText({});
        Repaint();  // the last answer would stand there as long as the bank takes
    };
    std::optional<XmlDocument> answer;
    try {
        answer = Logic::LoadAnswer(RunBankProcess(order));
    } catch (const EAbort&) {
        if (!row) throw;
    } catch (const Exception& error) {
        if (!row) throw;
        ShowMessageBox(error.Message(), InformationMessage);
    }
    if (order.IsTurnedBack) {
        memoResult->SetText(sentBefore_ > 0
                                ? u"Bu gönderim bankaya ulaşmadı. Önceki gönderim ödenmiş olabilir."_s
                                : u"Gönderim bankaya ulaşmadı: ödeme yapılmadı. Yeniden gönderebilirsiniz."_s);
        return CompleteLog(*row, {}, NotSent);
    }

    QString errType = answer ? answer->Root().Find(u"errType").Text() : QString();
    if (order.IsAnswerMissing || errType.isEmpty() || (errType == u"errNone" && IsOfAnotherOrder(*answer)))
        errType = NoAnswer;
    const bool isOpen = row && errType != u"errNone" && !(Refusals + Objections).contains(errType);
    if (answer) {
        answer_ = Logic::Masked(*answer);
        Logic::DisplayXMLContent(*WebBrowserCevap, *answer_);
        Logic::ParseResultXML(*memoResult, *answer_, sbTEB);
    }
    if (row) CompleteLog(*row, answer ? answer_->ToText() : QString(), errType);
    if (isOpen) {
        TellThatItMayBePaid();
    } else if (row && Objections.contains(errType)) {
        TFrmWaitWindow::CloseCurrent();  // it says that the order has ended
        memoResult->SetText(memoResult->Text().trimmed() + u"\r\nBankanın reddetmediği ödemeler yapılmış olabilir."_s);
    }
}

void TfrmPersonelMaasOnline::CompleteLog(const OnlineBankLogRow& row, const QString& answer,
                                         const QString& errType) const {
    constexpr int notLogged = -2282;
    try {
        row.SaveXMLLog(answer, errType);
    } catch (const Exception&) {
        ShowMessageBox(GetIdText(notLogged), ErrorMessage);
    }
}

void TfrmPersonelMaasOnline::TellThatItMayBePaid() {
    const QString warning =
        u"Bankadan geçerli bir cevap alınamadı. Banka ödemeleri yapmış olabilir: bankaya sormadan "
        "yeniden göndermeyiniz."_s;
    TFrmWaitWindow::CloseCurrent();  // it may advise to try again
    memoResult->SetText(QString(warning + u"\r\n"_s + memoResult->Text()).trimmed());
    ShowMessageBox(warning, ErrorMessage);
}

void TfrmPersonelMaasOnline::btnCevirClick(TObject*) {
    WebBrowserCevap->SetVisible(memoResult->Visible());
    memoResult->SetVisible(!memoResult->Visible());
}

void TfrmPersonelMaasOnline::btnSaklaClick(TObject*) { DosyaSakla(rgXMLChoose->ItemIndex()); }

void TfrmPersonelMaasOnline::DosyaSakla(int choice) {
    const bool savesAnswer = choice == 1;
    if (savesAnswer && !answer_) Refuse(*rgXMLChoose, u"Saklanacak bir banka cevabı yok."_s);
    if (ActiveBanka == sbTEB)
        saveDialog->FileName =
            u"TEBMA%1%2.XML"_s.arg(savesAnswer ? u"Cevap" : u"Gonder", FormatDateTime(u"mmdd"_s, Today()));
    if (!saveDialog->Execute() || saveDialog->FileName.isEmpty()) return;
    // Without the bank's declaration, which may name any encoding.
    const XmlDocument document =
        savesAnswer ? XmlDocument::Parse(answer_->Root().ToText()) : Logic::Masked(*objZelvarMAAS);
    document.Save(saveDialog->FileName);
}

#include "moc_frm_personel_maas_online.cpp"
