#pragma once

#include <QHashFunctions>
#include <functional>
#include <unordered_map>

#include "framework/foundation/automation_call.h"

// The members of an automation class, in the order of its interface. Each class has one table, which its objects share:
//   static const AutomationMembers members =
//       MembersOf<TZelStrings>(u"IZelStrings"_s)
//           .Property(u"Text"_s, &TZelStrings::Text, &TZelStrings::SetText)
//           .Item(u"Items"_s, [](TZelStrings& list, int index) { return list.Line(index); })
//           .Method(u"Add"_s, [](TZelStrings& list, const QString& line) { list.Add(line); });
// A script's arguments are converted to the parameter types of the function. A wrong number or type of arguments raises
// an error in the script. A function with a std::span<Variant> parameter gets the arguments unconverted.
class AutomationMembers {
public:
    using Arguments = std::span<Variant>;
    using Body = std::function<Variant(AutomationObject& object, AutomationObject::Access access, Arguments arguments)>;

    explicit AutomationMembers(QString interfaceName) : interfaceName_(std::move(interfaceName)) {}

    const QString& InterfaceName() const { return interfaceName_; }
    // Returns the number of a member, counted from 1, or AutomationObject::NoMember.
    int Find(QStringView name) const;
    Variant Invoke(AutomationObject& object, int member, AutomationObject::Access access, Arguments arguments) const;
    std::vector<QString> Names() const;

protected:
    static bool IsRead(AutomationObject::Access access) {
        return access == AutomationObject::Access::Get || access == AutomationObject::Access::Call;
    }
    void Add(const QString& name, Body body);
    void AddAll(const AutomationMembers& base);
    void MakeLastDefault() { default_ = int(members_.size()); }

private:
    struct Member {
        QString name;
        Body body;
    };
    QString interfaceName_;
    std::vector<Member> members_;
    std::unordered_map<QString, int> numbers_;
    int default_ = 0;
};

// The object that the functions of a table work on: the automation object itself, unless that only wraps another
// object. Then this template is specialised.
template <class T>
struct AutomationSelf {
    static T& Of(AutomationObject& object) { return static_cast<T&>(object); }
};

template <class T>
class MembersOf : public AutomationMembers {
public:
    using AutomationMembers::AutomationMembers;

    // Adds the members of the base class. Call this first, because members are numbered in the order in which they are
    // added.
    MembersOf& Includes(const AutomationMembers& base) {
        AddAll(base);
        return *this;
    }

    template <class Getter>
    MembersOf& Property(const QString& name, Getter get) {
        Add(name, [get](AutomationObject& object, AutomationObject::Access access, Arguments arguments) {
            if (!IsRead(access)) RaiseFault(ScriptFault::MemberNotSupported);
            return Read(get, object, arguments);
        });
        return *this;
    }
    template <class Getter, class Setter>
    MembersOf& Property(const QString& name, Getter get, Setter set) {
        Add(name, [get, set](AutomationObject& object, AutomationObject::Access access, Arguments arguments) {
            if (IsRead(access)) return Read(get, object, arguments);
            return CallWithArguments(set, AutomationSelf<T>::Of(object), arguments);
        });
        return *this;
    }
    // A property with an index or other arguments. `set` gets the new value as its last argument.
    template <class Getter>
    MembersOf& Item(const QString& name, Getter get) {
        Add(name, [get](AutomationObject& object, AutomationObject::Access access, Arguments arguments) {
            if (!IsRead(access)) RaiseFault(ScriptFault::MemberNotSupported);
            return CallWithArguments(get, AutomationSelf<T>::Of(object), arguments);
        });
        return *this;
    }
    template <class Getter, class Setter>
    MembersOf& Item(const QString& name, Getter get, Setter set) {
        Add(name, [get, set](AutomationObject& object, AutomationObject::Access access, Arguments arguments) {
            T& self = AutomationSelf<T>::Of(object);
            return IsRead(access) ? CallWithArguments(get, self, arguments) : CallWithArguments(set, self, arguments);
        });
        return *this;
    }
    // The function's return value, if any, is the result of the call.
    template <class Function>
    MembersOf& Method(const QString& name, Function function) {
        Add(name, [function](AutomationObject& object, AutomationObject::Access access, Arguments arguments) {
            if (!IsRead(access)) RaiseFault(ScriptFault::MemberNotSupported);
            return CallWithArguments(function, AutomationSelf<T>::Of(object), arguments);
        });
        return *this;
    }
    // Makes the member that was added last the default: a script gets it when it uses the object itself as a value.
    MembersOf& Default() {
        MakeLastDefault();
        return *this;
    }

private:
    // Arguments of a property without parameters select an element of its value: query.Fields("NAME")
    template <class Getter>
    static Variant Read(const Getter& get, AutomationObject& object, Arguments arguments) {
        return ElementOf(ToAutomation(std::invoke(get, AutomationSelf<T>::Of(object))), arguments);
    }
};
