#pragma once

#include <span>

#include "platform/runtime/exceptions.h"
#include "platform/runtime/variant.h"

// An error with its own number, which a script reads in Err.Number.
class EAutomationError : public Exception {
public:
    EAutomationError(int number, QString message) : Exception(std::move(message)), number_(number) {}
    QString ClassName() const override { return u"EAutomationError"_s; }
    int Number() const { return number_; }

private:
    int number_;
};

// An object whose members scripts use by name. FindMember finds the number of a name, ignoring case, and Invoke uses
// that number.
class AutomationObject : public std::enable_shared_from_this<AutomationObject> {
public:
    enum class Access { Get, Put, PutObject, Call };
    static constexpr int DefaultMember = 0;
    static constexpr int NoMember = -1;

    virtual ~AutomationObject() = default;

    virtual QString TypeName() const = 0;
    // The number of a member, or NoMember.
    virtual int FindMember(QStringView name) const = 0;
    // Objects with the same key have the same member numbers, so a caller may reuse a number that it has found. With a
    // null key it must call FindMember each time.
    virtual const void* MemberTableKey() const { return nullptr; }
    // When a property is set, the new value is the last argument. A value that is written to an argument also reaches
    // the caller's variable. An exception becomes the script's run-time error with the same message.
    virtual Variant Invoke(int member, Access access, std::span<Variant> arguments) = 0;
    // Returns the items for a script's `For Each`, or nothing when the object is no collection.
    virtual std::optional<std::vector<Variant>> Items() const { return std::nullopt; }
    // The names that the script editor suggests while somebody types.
    virtual std::vector<QString> MemberNames() const { return {}; }
};
