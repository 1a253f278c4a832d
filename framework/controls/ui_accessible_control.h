#pragma once

#include <memory>

#include "platform/runtime/text.h"

class TWinControl;

// What test robots and screen readers can read and set in an entry control. This works only if the program was started
// with the switch "UIAUTOMATION".
class TUIAccessibleControl {
public:
    // Returns null without the switch, and for controls into which nothing is entered.
    static std::unique_ptr<TUIAccessibleControl> CreateAccesibleObject(TWinControl* AComponent);

    // Makes the controls available to robots and screen readers. Call this after the application object was created,
    // because the factory that was installed last is asked first.
    static void OfferToDesktop();

    explicit TUIAccessibleControl(TWinControl& component) : component_(component) {}

    enum Type { Other = 0, Button = 50000, ComboBox = 50003, Edit = 50004, Tab = 50018, Group = 50026 };
    Type ControlType() const;
    QString Name() const;  // a check box's caption, else the component's name and its Tag, if any
    QString AutomationId() const;
    QString ClassName() const;

    bool IsReadOnly() const;
    QString Value() const;  // empty for a password
    void SetValue(const QString& value);

private:
    TWinControl& component_;
};
