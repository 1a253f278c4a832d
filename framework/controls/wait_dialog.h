#pragma once

#include "framework/controls/wait_dialog.form.h"
#include "platform/controls/form.h"

// Says that something takes a while. Each thread has one at a time, which any code in it may change or close.
class TWaitDialog : public TForm, public TWaitDialogComponents {
    Q_OBJECT
    Q_PROPERTY(QString Caption READ Caption WRITE SetCaption)
    Q_PROPERTY(bool CloseAuto MEMBER CloseAuto)

public:
    explicit TWaitDialog(TComponent* owner = nullptr) : TForm(owner) {}
    ~TWaitDialog() override;

    // Shows a new one, which the caller frees or leaves to CloseAndFree. Without a caption it asks to wait.
    static TWaitDialog* ShowWaitDialog(const QString& Acaption, const QString& Amessage, bool ACloseAuto);
    // Of the thread's dialog; nothing happens while it has none.
    static void UpdateWaitMessage(const QString& AMessage);
    static void CloseAndFree();

    const QString& Caption() const { return caption_; }
    void SetCaption(const QString& caption);
    // Grows with the text, and never shrinks.
    void SetWaitMessage(const QString& Atext);
    bool CloseAuto = true;  // hides when it is told so by message

    void FormCreate(TObject* Sender);
    void WndProc(TMessage& message) override;

protected:
    void DoShow() override;

private:
    QString caption_;
};

// Told to a dialog: 1 hides it, anything else shows it.
constexpr int WaitDialogMessage = 1029;
