/*
 * Shows a salary packet, sends it to the bank and records each sending so that nobody is paid
 * twice by mistake. ShowPacket must run first, since the button handlers use the packet it stores.
 * A click on send counts earlier sendings and asks the clerk; then PersonelMaasMainForSending logs
 * the order, exchanges it and sorts the result by errType. That errType completes the log row,
 * which later counts rely on, and decides which warning appears.
 */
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

// The program sets these two itself. NotSentErrType means that nothing was paid, while
// NoAnswerErrType is in neither list below and so leaves the outcome open.
const QString NoAnswerErrType = u"errResponse"_s, NotSentErrType = u"errNotSent"_s;

// With these answers, the bank says that it has not accepted the order.
const QStringList RefusalErrTypes = u"errSecurity errQuery errLoad errFormat"_s.split(u' ');
// With these answers, the bank rejects some payments, but may have made all others. After any other errType except
// "errNone", nobody knows what was paid.
const QStringList ObjectionErrTypes = u"errRecInsert errValue"_s.split(u' ');

// Passes the outcomes after which no payment was made. Objections and unusable answers are left
// out of that list, because part or all of such an order may have been paid.
OnlineBankLogRow::Sent CountSentBefore(const XmlDocument& packet) {
    return OnlineBankLogRow::CountSentLately(packet, RefusalErrTypes + QStringList{NotSentErrType});
}

// Whether the answer confirms cheques (TC) or other payments (OD), and so says nothing about the salaries.
bool ConfirmsAnotherOrderType(const XmlDocument& answer) {
    const QString code = answer.Root().Find(u"sourceExp").Text().trimmed();
    // Works by exclusion: an empty or different code does not make the answer belong to another
    // order type.
    return code == u"TC" || code == u"OD";
}

// A second payment with another amount is right after an advance. After a corrected wage it is wrong, since only the
// difference is owed.
QString WarningOfSecondPayment(const OnlineBankLogRow::Sent& sent) {
    // Both paragraphs can appear together. With both counts at 0 the text stays empty, so the
    // caller can put it before its question unconditionally.
    QString warning;
    if (sent.sameAmountCount > 0)
        warning +=
            u"DİKKAT: Bu ödemelerden %1 tanesi bankaya daha önce gönderildi. Yeniden gönderilirse iki kez "
            "ödenebilir.\r\n\r\n"_s.arg(sent.sameAmountCount);
    if (sent.otherAmountCount > 0)
        warning +=
            u"Bu ödemelerden %1 tanesinin gideceği hesaba son iki haftada başka bir tutar da gönderildi. "
            "Fazla ödeme olmadığını kontrol ediniz.\r\n\r\n"_s.arg(sent.otherAmountCount);
    return warning;
}

}  // namespace

void TfrmPersonelMaasOnline::ShowPacket(TSupportedBank bank, const XmlDocument& packet) {
    new TFormStatusLine(*this);
    ActiveBanka = bank;
    objZelvarMAAS = packet;
    Logic::DisplayXMLContent(*webBrowser, packet);
    // Count and total come from the packet's trailer; the payments are not added up here.
    const XmlElement trailer = packet.Root().Child(u"PERMAAS").Child(u"MAASTRAIL");
    const QString count = trailer.Child(u"ADET").Text();
    neToplam->SetText(
        u"%1 ödeme, %2"_s.arg(count, FloatToFixedText(TextToFloatStrict(trailer.Child(u"TOPLAM").Text()), 2, true)));
    const bool NothingToSend = count == u"0";
    btnSenkronize->SetEnabled(!NothingToSend);
}

void TfrmPersonelMaasOnline::btnSenkronizeClick(TObject*) {
    const OnlineBankLogRow::Sent sent = CountSentBefore(*objZelvarMAAS);
    // Kept as the baseline for the second count in OnSending, so it must be set before the clerk
    // is asked.
    sentBeforeCount_ = sent.sameAmountCount;
    if (ShowMessageBox(WarningOfSecondPayment(sent) +
                           u"Personel maaş ödemeleri online banka transfer işlemi, dönüşü olmayan bir işlemdir."
                           "Devam etmek istediğinize emin misiniz?"_s,
                       ConfirmationMessage) != mrYes)
        return;
    btnSenkronize->SetEnabled(false);
    // Enables the button again on every way out, also when sending raises an exception.
    const auto enables = qScopeGuard([this] { btnSenkronize->SetEnabled(true); });
    PersonelMaasMainForSending();
}

// `row` is filled only in OnSending. While it is empty, nothing was sent and errors go on to the
// caller; once it is filled, the method must carry on to complete the log.
void TfrmPersonelMaasOnline::PersonelMaasMainForSending() {
    std::optional<OnlineBankLogRow> row;
    BankOrder order{.BankId = ActiveBanka, .InputXML = objZelvarMAAS->ToText()};
    // Any exception raised in here leaves `row` empty. If the clerk confirmed with a count of 0
    // and it is now 3, the order stops; if it was already 3 when he confirmed, it goes on.
    order.OnSending = [&] {
        // A colleague may have sent the payments while this clerk was logging in.
        if (CountSentBefore(*objZelvarMAAS).sameAmountCount > sentBeforeCount_)
            RaiseWarning(u"Bu ödemeler az önce bankaya gönderilmiş. İkinci kez gönderilmedi."_s);
        try {
            // The row must exist before the order goes out, or a later count would miss this
            // sending.
            row.emplace(*objZelvarMAAS);
        } catch (const Exception&) {
            RaiseWarning(u"Ödemeler bankaya gönderilmedi, çünkü program gönderimi kaydedemedi. Yeniden deneyiniz."_s);
        }
        answer_.reset();
        memoResult->SetText({});
        WebBrowserCevap->SetText({});
        Repaint();  // otherwise the previous answer would stay visible until the bank answers
    };
    std::optional<XmlDocument> answer;
    try {
        answer = Logic::LoadAnswer(RunBankProcess(order));
    } catch (const EAbort&) {
        // An abort after logging falls through with no answer and no message here, so that the
        // outcome is still recorded.
        if (!row) throw;
    } catch (const Exception& error) {
        if (!row) throw;
        ShowMessageBox(error.Message(), InformationMessage);
    }
    if (order.HasNotReachedBank) {
        memoResult->SetText(sentBeforeCount_ > 0
                                ? u"Ödemeler bu kez bankaya ulaşmadı, ama önceki gönderimde yapılmış olabilir. Yeniden "
                                  "göndermeden önce bankaya sorunuz."_s
                                : u"Ödemeler bankaya ulaşmadı; hiçbir ödeme yapılmadı. Yeniden gönderebilirsiniz."_s);
        return CompleteLog(*row, {}, NotSentErrType);
    }

    QString errType = answer ? answer->Root().Find(u"errType").Text() : QString();
    // Turns every unusable answer into errResponse, including a success that belongs to cheques or
    // other payments. Dereferencing `answer` is valid here, because errType can be errNone only if
    // there is one.
    if (order.IsAnswerMissing || errType.isEmpty() || (errType == u"errNone" && ConfirmsAnotherOrderType(*answer)))
        errType = NoAnswerErrType;
    // Open means logged, but neither confirmed, refused nor objected to. For example, errResponse
    // or an unknown errType is open, while errLoad and errValue are not.
    const bool isOpen = row && errType != u"errNone" && !(RefusalErrTypes + ObjectionErrTypes).contains(errType);
    if (answer) {
        // Masked before it is shown, logged or kept for saving, so all three use the masked text.
        answer_ = Logic::WithMaskedPassword(*answer);
        Logic::DisplayXMLContent(*WebBrowserCevap, *answer_);
        Logic::ParseResultXML(*memoResult, *answer_, sbTEB);
    }
    if (row) CompleteLog(*row, answer ? answer_->ToText() : QString(), errType);
    if (isOpen) {
        WarnThatBankMayHavePaid();
    } else if (row && ObjectionErrTypes.contains(errType)) {
        TFrmWaitWindow::CloseCurrent();  // the window may say that the whole order was stopped
        memoResult->SetText(
            memoResult->Text().trimmed() +
            u"\r\nBankanın reddetmediği ödemeler yapılmış olabilir. Yeniden göndermeden önce bankaya sorunuz."_s);
    }
}

// A failure to save is only reported, since the order has already been dealt with and the caller
// must still tell the clerk the outcome.
void TfrmPersonelMaasOnline::CompleteLog(const OnlineBankLogRow& row, const QString& answer,
                                         const QString& errType) const {
    constexpr int notLogged = -2282;
    try {
        row.SaveXMLLog(answer, errType);
    } catch (const Exception&) {
        ShowMessageBox(GetIdText(notLogged), ErrorMessage);
    }
}

void TfrmPersonelMaasOnline::WarnThatBankMayHavePaid() {
    const QString warning =
        u"Bankadan geçerli bir cevap alınamadı. Banka ödemeleri yapmış olabilir: bankaya sormadan "
        "yeniden göndermeyiniz."_s;
    TFrmWaitWindow::CloseCurrent();  // the window may advise to try again
    // Puts the warning above what the memo already shows; trimming removes the line break if the
    // memo was empty.
    memoResult->SetText(QString(warning + u"\r\n"_s + memoResult->Text()).trimmed());
    ShowMessageBox(warning, ErrorMessage);
}

void TfrmPersonelMaasOnline::btnCevirClick(TObject*) {
    // Must come before the next line, which changes the state read here; swapped, both controls
    // would be shown or hidden together.
    WebBrowserCevap->SetVisible(memoResult->Visible());
    memoResult->SetVisible(!memoResult->Visible());
}

void TfrmPersonelMaasOnline::btnSaklaClick(TObject*) { DosyaSakla(rgXMLChoose->ItemIndex()); }

// Choice 1 saves the bank's answer, any other choice the packet with its password masked. For TEB,
// the suggested name on 15 March is TEBMACevap0315.XML for an answer.
void TfrmPersonelMaasOnline::DosyaSakla(int choice) {
    const bool savesAnswer = choice == 1;
    if (savesAnswer && !answer_) Refuse(*rgXMLChoose, u"Banka cevabı saklanamadı, çünkü bankadan cevap gelmedi."_s);
    if (ActiveBanka == sbTEB)
        saveDialog->FileName =
            u"TEBMA%1%2.XML"_s.arg(savesAnswer ? u"Cevap" : u"Gonder", FormatDateTime(u"mmdd"_s, Today()));
    if (!saveDialog->Execute() || saveDialog->FileName.isEmpty()) return;
    // Leaves out the XML declaration of the bank's answer, which may name any encoding.
    const XmlDocument document =
        savesAnswer ? XmlDocument::Parse(answer_->Root().ToText()) : Logic::WithMaskedPassword(*objZelvarMAAS);
    document.Save(saveDialog->FileName);
}

#include "moc_frm_personel_maas_online.cpp"
