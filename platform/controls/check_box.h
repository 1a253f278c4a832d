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
    // Every change fires OnClick, also one that code makes.
    TCheckBoxState State() const;
    void SetState(TCheckBoxState state);
    bool Checked() const { return State() == cbChecked; }
    void SetChecked(bool checked) { SetState(checked ? cbChecked : cbUnchecked); }
    bool AllowGrayed() const;
    void SetAllowGrayed(bool allow);
    TAlignment Alignment() const;  // where the box stands
    void SetAlignment(TAlignment alignment);

protected:
    bool NeedsCaptionWidth() const override { return true; }
    bool ReportsClicksItself() const override { return true; }
};

// Of those in one container, one is checked.
class TRadioButton : public TWinControl {
    Q_OBJECT
    Q_PROPERTY(QString Caption READ Caption WRITE SetCaption)
    Q_PROPERTY(bool Checked READ Checked WRITE SetChecked)

public:
    explicit TRadioButton(TComponent* owner = nullptr);

    QString Caption() const;
    void SetCaption(const QString& caption);
    bool Checked() const;
    void SetChecked(bool checked);  // fires OnClick when it becomes the one

    bool IsTabStop() const override;

protected:
    bool NeedsCaptionWidth() const override { return true; }
    bool ReportsClicksItself() const override { return true; }
};
