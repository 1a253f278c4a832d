#pragma once

#include "platform/controls/win_control.h"

// Shows a part of what it holds, and follows the focus.
class TScrollBox : public TWinControl {
    Q_OBJECT

public:
    explicit TScrollBox(TComponent* owner = nullptr);

    void ScrollInView(TControl* control);

protected:
    QWidget* ClientWidget() const override;
};
