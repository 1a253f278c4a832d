#pragma once

#include "platform/script_editor/zscex.h"

// The editor for the scripts of the suite: in the session's language, and with the objects that every script has.
class TZSCEXP : public TZSCEX {
    Q_OBJECT

public:
    explicit TZSCEXP(TComponent* owner = nullptr);

protected:
    // All keys are the editor's. Only the function keys that it has no use for go to the form.
    bool HandleWidgetEvent(QEvent& event) override;
    bool OnlyReturnsObject(const QString& member) const override;

private:
    std::shared_ptr<AutomationObject> FZelvarCore;
};
