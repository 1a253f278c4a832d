#pragma once

#include <span>

#include "platform/runtime/exceptions.h"
#include "platform/runtime/variant.h"

// A failure with a number of its own, which a script reads in Err.Number.
class EAutomationError : public Exception {
public:
    EAutomationError(int number, QString message) : Exception(std::move(message)), number_(number) {}
    QString ClassName() const override { return u"EAutomationError"_s; }
    int Number() const { return number_; }

private:
    int number_;
};

// An object that scripts reach by member name. Names are looked up once, without case, and called by number.
class AutomationObject : public std::enable_shared_from_this<AutomationObject> {
public:
    enum class Access { Get, Put, PutObject, Call };
    static constexpr int DefaultMember = 0;
    static constexpr int NoMember = -1;

    virtual ~AutomationObject() = default;

    virtual QString TypeName() const = 0;
    // The number of a member, or NoMember.
    virtual int FindMember(QStringView name) const = 0;
    // Objects with the same key number their members alike, so that a found number can be kept. Null: ask each time.
    virtual const void* MemberTableKey() const { return nullptr; }
    // For Put the new value is the last argument. What is written to an argument reaches the caller's variable.
    // An exception becomes the script's run-time error with the same message.
    virtual Variant Invoke(int member, Access access, std::span<Variant> arguments) = 0;
    // For `For Each`: the items, or nothing when the object is no collection.
    virtual std::optional<std::vector<Variant>> Items() const { return std::nullopt; }
    // For completion in the editor.
    virtual std::vector<QString> MemberNames() const { return {}; }
};
