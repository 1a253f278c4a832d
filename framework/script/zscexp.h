#pragma once

#include "platform/script_editor/zscex.h"

// The editor for the scripts of the suite. Its texts are in the session's language, and it knows the objects that every
// script can use.
class TZSCEXP : public TZSCEX {
    Q_OBJECT

public:
    explicit TZSCEXP(TComponent* owner = nullptr);

protected:
    // The editor handles all keys itself, except for the function keys that it doesn't use. Those go to the form.
    bool HandleWidgetEvent(QEvent& event) override;
    bool OnlyReturnsObject(const QString& member) const override;

private:
    std::shared_ptr<AutomationObject> FZelvarCore;
};
