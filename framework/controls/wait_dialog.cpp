/*
 * Shows a small wait window that later calls can reach without a pointer to it. ShowWaitDialog()
 * creates and shows the window, and DoShow() stores its handle in a variable of the thread.
 * UpdateWaitMessage() and CloseAndFree() look the window up by that handle, so they must run in
 * the thread that showed it.
 */
#include "framework/controls/wait_dialog.h"

#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/thread_session.h"
#include "platform/controls/application.h"
#include "platform/controls/font.h"
#include "platform/controls/label.h"
#include "platform/controls/panel.h"
#include "platform/runtime/handles.h"
#include "framework/controls/wait_dialog.form.inc"

namespace {

constexpr int DialogWidth = 300;
constexpr int DialogHeight = 50;
constexpr int TextMargin = 40;
constexpr int DialogOpacity = 155;
constexpr int CornerRadius = 4;

// 0 stands for no dialog. If a second dialog is shown in the same thread, its handle replaces the
// first one.
thread_local qint32 currentDialog = 0;

}  // namespace

// Clears the handle however the dialog is destroyed, so that later updates do not look for it.
TWaitDialog::~TWaitDialog() { currentDialog = 0; }

void TWaitDialog::FormCreate(TObject*) {
    constexpr int pleaseWait = 5412, commonTexts = 255;
    SetWidth(DialogWidth);
    SetHeight(DialogHeight);
    SetAlphaBlendValue(DialogOpacity);
    // A long message widens the window, so the corners have to be cut anew after each change of
    // size.
    OnResize = [this](TObject*) { RoundCorners(CornerRadius); };
    Font()->SetName(u"Verdana"_s);
    Font()->SetSize(8);
    Font()->SetColor(clWhite);
    lblHeader->Font()->SetColor(clWhite);
    lblHeader->Font()->SetBold(true);
    lblHeader->SetCaption(GetTextById(pleaseWait, commonTexts));
    if (ThreadSession) SetPopupParent(ObjectOf<TForm>(ThreadSession->MainFormHandle()));
}

TWaitDialog* TWaitDialog::ShowWaitDialog(const QString& Acaption, const QString& Amessage, bool ACloseAuto) {
    auto* const dialog = CreateComponent<TWaitDialog>();
    dialog->SetWaitMessage(Amessage);
    dialog->SetCaption(Acaption);
    dialog->CloseAuto = ACloseAuto;
    dialog->Show();
    return dialog;
}

void TWaitDialog::UpdateWaitMessage(const QString& AMessage) {
    if (auto* const dialog = ObjectOf<TWaitDialog>(currentDialog)) dialog->SetWaitMessage(AMessage);
    // Lets the new text be painted while the caller is busy. Other waiting events are handled too,
    // so their handlers can run inside this call.
    Application().ProcessMessages();
}

void TWaitDialog::CloseAndFree() {
    // Deleting null does nothing, so this may be called without an open dialog.
    delete ObjectOf<TWaitDialog>(currentDialog);
    Application().ProcessMessages();
}

void TWaitDialog::DoShow() {
    TForm::DoShow();
    currentDialog = HandleOf(this);
}

void TWaitDialog::SetCaption(const QString& caption) {
    // An empty caption keeps the header text that FormCreate() has set.
    if (caption.isEmpty()) return;
    caption_ = caption;
    lblHeader->SetCaption(caption);
}

void TWaitDialog::SetWaitMessage(const QString& Atext) {
    const int width = TextWidth(Atext);
    // The window only grows. At a width of 300, a text of 320 makes it 360, and a shorter text
    // afterwards leaves it so.
    if (width > Width()) SetWidth(width + TextMargin);
    lblMessage->SetCaption(Atext);
}

void TWaitDialog::WndProc(TMessage& message) {
    TForm::WndProc(message);
    if (message.Msg != WaitDialogMessage) return;
    // With CloseAuto, a WParam of 1 hides the window and any other value shows it again. The
    // object itself lives on until it is deleted.
    if (CloseAuto) SetVisible(message.WParam != 1);
    Update();
}

#include "moc_wait_dialog.cpp"
