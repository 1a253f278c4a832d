#pragma once

#include "framework/controls/wait_dialog.form.h"
#include "platform/controls/form.h"

// Asks the user to wait. Each thread has one dialog at a time, which any code in that thread may change or close.
class TWaitDialog : public TForm, public TWaitDialogComponents {
    Q_OBJECT
    Q_PROPERTY(QString Caption READ Caption WRITE SetCaption)
    Q_PROPERTY(bool CloseAuto MEMBER CloseAuto)

public:
    explicit TWaitDialog(TComponent* owner = nullptr) : TForm(owner) {}
    ~TWaitDialog() override;

    // Shows a new dialog. The caller frees it, or calls CloseAndFree. Without a caption it says "please wait".
    static TWaitDialog* ShowWaitDialog(const QString& Acaption, const QString& Amessage, bool ACloseAuto);
    // These change and close the thread's dialog, if it has one.
    static void UpdateWaitMessage(const QString& AMessage);
    static void CloseAndFree();

    const QString& Caption() const { return caption_; }
    void SetCaption(const QString& caption);
    // Shows the text. The dialog gets wider for a long one, and never narrower.
    void SetWaitMessage(const QString& Atext);
    bool CloseAuto = true;  // WaitDialogMessage can hide and show it

    void FormCreate(TObject* Sender);
    void WndProc(TMessage& message) override;

protected:
    void DoShow() override;

private:
    QString caption_;
};

// A message to a wait dialog: WParam 1 hides it, any other value shows it.
constexpr int WaitDialogMessage = 1029;
