#pragma once

#include "platform/controls/control.h"

// A text beside or above other controls. In the layout `rows` it belongs to the control after it, and the key that "&"
// marks moves the focus there.
class TCustomLabel : public TControl {
    Q_OBJECT

public:
    QString Caption() const { return caption_; }
    virtual void SetCaption(const QString& caption);
    TAlignment Alignment() const { return alignment_; }
    void SetAlignment(TAlignment alignment);
    bool WordWrap() const;
    void SetWordWrap(bool wrap);
    TWinControl* FocusControl() const { return focusControl_; }
    void SetFocusControl(TWinControl* control);
    bool AutoSize = true;  // the label grows with its text, even if its width was set
    bool Transparent = true;

protected:
    explicit TCustomLabel(TComponent* owner);
    bool NeedsCaptionWidth() const override { return AutoSize; }
    void Notification(TComponent* component, Operation operation) override;

private:
    void ShowCaption();

    QString caption_;
    TAlignment alignment_ = taLeftJustify;
    TWinControl* focusControl_ = nullptr;
};

class TLabel : public TCustomLabel {
    Q_OBJECT
    Q_PROPERTY(QString Caption READ Caption WRITE SetCaption)
    Q_PROPERTY(TAlignment Alignment READ Alignment WRITE SetAlignment)
    Q_PROPERTY(bool AutoSize MEMBER AutoSize)
    Q_PROPERTY(bool WordWrap READ WordWrap WRITE SetWordWrap)
    Q_PROPERTY(bool Transparent MEMBER Transparent)
    Q_PROPERTY(TWinControl* FocusControl READ FocusControl WRITE SetFocusControl)

public:
    explicit TLabel(TComponent* owner = nullptr) : TCustomLabel(owner) {}
};
