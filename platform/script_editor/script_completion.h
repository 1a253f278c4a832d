#pragma once

#include <QStringList>
#include <functional>
#include <map>

#include "platform/runtime/automation.h"

// Knows which names may come where in a script.
class ScriptCompletion {
public:
    void AddObject(const QString& name, std::shared_ptr<AutomationObject> object);
    // Says of a member that it only hands out an object: nothing happens when it is asked just to see that object.
    std::function<bool(const QString& member)> OnlyReturnsObject;

    // The names that may stand where the caret is, between the two texts; sorted, whatever was typed of one.
    QStringList NamesAt(const QString& before, const QString& after) const;

private:
    using Object = std::shared_ptr<AutomationObject>;

    Object ObjectOf(const QString& path, const QString& before, int depth = 0) const;
    Object ReadMemberObject(const Object& object, const QString& name) const;
    QStringList StandaloneNames(const QString& text) const;

    std::map<QString, Object> objects_;
};

// The letters of a name at the end of a text.
QString LastWordOf(const QString& text);
