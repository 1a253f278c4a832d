#pragma once

#include "platform/controls/button.h"

// A button of the navigator, with an event that is called when it is enabled or disabled.
class TNavButton : public TButton {
    Q_OBJECT
    Q_PROPERTY(TNotifyEvent OnEnabledChanged MEMBER OnEnabledChanged)

public:
    using TButton::TButton;

    TNotifyEvent OnEnabledChanged;

protected:
    void EnabledChanged() override { OnEnabledChanged(this); }
};
