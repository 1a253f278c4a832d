#pragma once

#include <memory>

#include "platform/runtime/text.h"

class TWinControl;

// What test robots and screen readers learn of an entry control. They get it while the program runs with the switch
// "UIAUTOMATION".
class TUIAccessibleControl {
public:
    // Null without the switch, and for controls into which nothing is entered.
    static std::unique_ptr<TUIAccessibleControl> CreateAccesibleObject(TWinControl* AComponent);

    // So that they do. To be called once the application is there: whoever comes last is asked first.
    static void OfferToDesktop();

    explicit TUIAccessibleControl(TWinControl& component) : component_(component) {}

    enum Type { Other = 0, Button = 50000, ComboBox = 50003, Edit = 50004, Tab = 50018, Group = 50026 };
    Type ControlType() const;
    QString Name() const;  // with the tag, which tells controls of one name apart; a check box has its caption
    QString AutomationId() const;
    QString ClassName() const;

    bool IsReadOnly() const;
    QString Value() const;  // never that of a password
    void SetValue(const QString& value);

private:
    TWinControl& component_;
};
