#pragma once

#include "platform/controls/win_control.h"

// Shows a part of the controls in it, and scrolls to the one that gets the focus.
class TScrollBox : public TWinControl {
    Q_OBJECT

public:
    explicit TScrollBox(TComponent* owner = nullptr);

    void ScrollInView(TControl* control);

protected:
    QWidget* ClientWidget() const override;
};
