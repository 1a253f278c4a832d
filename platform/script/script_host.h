#pragma once

#include <functional>

#include "platform/runtime/automation.h"

// The functions of the host program that a script may use. Using one that isn't set raises an error.
struct ScriptHost {
    bool AllowUI = true;  // whether MsgBox and InputBox are allowed
    std::function<int(const QString& text, int buttons, const QString& title)> OnMessage;
    std::function<QString(const QString& prompt, const QString& title, const QString& proposed)> OnQuestion;
    // Creates the objects for CreateObject. Returns null for classes that the host does not know.
    std::function<std::shared_ptr<AutomationObject>(const QString& className)> OnCreateObject;
};
