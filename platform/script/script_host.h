#pragma once

#include <functional>

#include "platform/runtime/automation.h"

// What a script may ask of the program that runs it. What is not set is refused.
struct ScriptHost {
    bool AllowUI = true;  // MsgBox and InputBox
    std::function<int(const QString& text, int buttons, const QString& title)> OnMessage;
    std::function<QString(const QString& prompt, const QString& title, const QString& proposed)> OnQuestion;
    // CreateObject: null for classes that the host does not know.
    std::function<std::shared_ptr<AutomationObject>(const QString& className)> OnCreateObject;
};
