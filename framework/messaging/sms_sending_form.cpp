/*
 * Builds a small progress window for a batch of messages and keeps its counter text current. Open
 * sizes the window for the longest text it will show, displays it, and makes the first SendMessage
 * call with 0 sent. The caller owns the returned window and can call SendMessage again as the work
 * advances.
 */
#include "framework/messaging/sms_sending_form.h"

#include <QCoreApplication>

#include "framework/controls/resource_images.h"
#include "platform/controls/standard.h"

#include "framework/messaging/sms_sending_form.form.inc"

namespace {

constexpr int MinWidth = 404;
constexpr int FormHeight = 88;
constexpr int ImageSize = 52;
constexpr int RightMargin = 24;

QString ProgressText(int underWay, int all) { return u"Mesaj(lar) gönderiliyor...  %1/%2"_s.arg(underWay).arg(all); }

}  // namespace

std::unique_ptr<TfrmSMSSending> TfrmSMSSending::Open(int TotalMessageCount) {
    std::unique_ptr<TfrmSMSSending> form(CreateComponent<TfrmSMSSending>());
    ZelvarResourceObj().GetPNGImage(*form->Resim->Picture(), u"PNGEMAIL_16"_s, ImageSize);
    // Both numbers are set to the total, which gives the text with the most digits: 120 messages
    // are measured as 120/120.
    const int longestText = form->TextWidth(ProgressText(TotalMessageCount, TotalMessageCount));
    form->lblSending->SetWidth(longestText);
    form->SetClientWidth(std::max(MinWidth, form->lblSending->Left() + longestText + RightMargin));
    form->SetClientHeight(FormHeight);
    form->Show();
    form->SendMessage(0, TotalMessageCount);
    return form;
}

void TfrmSMSSending::SendMessage(int InProcessMessageCount, int TotalMessageCount) {
    lblSending->SetCaption(ProgressText(InProcessMessageCount, TotalMessageCount));
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);  // lets a new window paint itself
}

#include "moc_sms_sending_form.cpp"
