#pragma once

#include "platform/controls/modal_result.h"
#include "platform/controls/win_control.h"

class TCustomButton : public TWinControl {
    Q_OBJECT

public:
    QString Caption() const;
    void SetCaption(const QString& caption);
    // Enter presses the one, wherever the focus is, and Esc the other.
    bool Default() const { return default_; }
    void SetDefault(bool on);
    bool Cancel() const { return cancel_; }
    void SetCancel(bool on) { cancel_ = on; }
    // What the form's dialog ends with after the button's handler.
    TModalResult ModalResult = mrNone;

    void Click() override;

protected:
    explicit TCustomButton(TComponent* owner);
    bool KeepsCaption() const override { return true; }
    bool ClicksItself() const override { return true; }
    void ActionChanged(TAction& action) override;

private:
    bool default_ = false;
    bool cancel_ = false;
};

class TButton : public TCustomButton {
    Q_OBJECT
    Q_PROPERTY(QString Caption READ Caption WRITE SetCaption)
    Q_PROPERTY(bool Default READ Default WRITE SetDefault)
    Q_PROPERTY(bool Cancel READ Cancel WRITE SetCancel)
    Q_PROPERTY(int ModalResult MEMBER ModalResult)

public:
    explicit TButton(TComponent* owner = nullptr) : TCustomButton(owner) {}
};
