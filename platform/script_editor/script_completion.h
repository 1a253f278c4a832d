#pragma once

#include <QStringList>
#include <functional>
#include <map>

#include "platform/runtime/automation.h"

// Finds the names that can complete what the user types in a script.
class ScriptCompletion {
public:
    void AddObject(const QString& name, std::shared_ptr<AutomationObject> object);
    // Whether a member only returns an object, without any other effect. Only such members are called, to complete the
    // members of that object.
    std::function<bool(const QString& member)> OnlyReturnsObject;

    // Returns the names that are possible at the caret, between the texts `before` and `after`. They are sorted, and
    // include names that don't begin with the letters typed so far.
    QStringList NamesAt(const QString& before, const QString& after) const;

private:
    using Object = std::shared_ptr<AutomationObject>;

    Object ObjectOf(const QString& path, const QString& before, int depth = 0) const;
    Object ReadMemberObject(const Object& object, const QString& name) const;
    QStringList StandaloneNames(const QString& text) const;

    std::map<QString, Object> objects_;
};

// Returns the name, or the part of one, with which a text ends.
QString LastWordOf(const QString& text);
