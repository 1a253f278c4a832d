#pragma once

#include "platform/controls/win_control.h"

class TCheckBox : public TWinControl {
    Q_OBJECT
    Q_PROPERTY(QString Caption READ Caption WRITE SetCaption)
    Q_PROPERTY(bool Checked READ Checked WRITE SetChecked)
    Q_PROPERTY(TCheckBoxState State READ State WRITE SetState)
    Q_PROPERTY(bool AllowGrayed READ AllowGrayed WRITE SetAllowGrayed)
    Q_PROPERTY(TAlignment Alignment READ Alignment WRITE SetAlignment)

public:
    enum TCheckBoxState { cbUnchecked, cbChecked, cbGrayed };
    Q_ENUM(TCheckBoxState)

    explicit TCheckBox(TComponent* owner = nullptr);

    QString Caption() const;
    void SetCaption(const QString& caption);
    // Every change of the state fires OnClick, also a change by code.
    TCheckBoxState State() const;
    void SetState(TCheckBoxState state);
    bool Checked() const { return State() == cbChecked; }
    void SetChecked(bool checked) { SetState(checked ? cbChecked : cbUnchecked); }
    bool AllowGrayed() const;
    void SetAllowGrayed(bool allow);
    TAlignment Alignment() const;  // on which side of the text the box is
    void SetAlignment(TAlignment alignment);

protected:
    bool NeedsCaptionWidth() const override { return true; }
    bool ReportsClicksItself() const override { return true; }
};

// Of the radio buttons in one container, only one is checked.
class TRadioButton : public TWinControl {
    Q_OBJECT
    Q_PROPERTY(QString Caption READ Caption WRITE SetCaption)
    Q_PROPERTY(bool Checked READ Checked WRITE SetChecked)

public:
    explicit TRadioButton(TComponent* owner = nullptr);

    QString Caption() const;
    void SetCaption(const QString& caption);
    bool Checked() const;
    void SetChecked(bool checked);  // fires OnClick when the button becomes checked

    bool IsTabStop() const override;

protected:
    bool NeedsCaptionWidth() const override { return true; }
    bool ReportsClicksItself() const override { return true; }
};
