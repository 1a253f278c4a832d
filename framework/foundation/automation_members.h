#pragma once

#include <QHashFunctions>
#include <functional>
#include <unordered_map>

#include "platform/runtime/automation.h"

// The members of an automation class, in the order of its interface: one table for each class, shared by its objects.
//
//   static const AutomationMembers members = MembersOf<TZelStrings>(u"IZelStrings"_s)
//       .Property(u"Text"_s, [](TZelStrings& list) { return Variant(list.Text()); },
//                 [](TZelStrings& list, const Variant& value) { list.SetText(value.ToText()); })
//       .Method(u"Add"_s, [](TZelStrings& list, std::span<Variant> arguments) { ... });
class AutomationMembers {
public:
    using Arguments = std::span<Variant>;
    using Body = std::function<Variant(AutomationObject& object, AutomationObject::Access access, Arguments arguments)>;

    explicit AutomationMembers(QString interfaceName) : interfaceName_(std::move(interfaceName)) {}

    const QString& InterfaceName() const { return interfaceName_; }
    // Numbers start at 1.
    int Find(QStringView name) const;
    Variant Invoke(AutomationObject& object, int member, AutomationObject::Access access, Arguments arguments) const;
    std::vector<QString> Names() const;

protected:
    static bool IsRead(AutomationObject::Access access) {
        return access == AutomationObject::Access::Get || access == AutomationObject::Access::Call;
    }
    [[noreturn]] static void RaiseReadOnly();
    void Add(const QString& name, Body body);

private:
    struct Member {
        QString name;
        Body body;
    };
    QString interfaceName_;
    std::vector<Member> members_;
    std::unordered_map<QString, int> numbers_;
};

template <class T>
class MembersOf : public AutomationMembers {
public:
    using AutomationMembers::AutomationMembers;

    template <class Getter>
    MembersOf& Property(const QString& name, Getter get) {
        return Property(name, std::move(get), nullptr);
    }
    template <class Getter, class Setter>
    MembersOf& Property(const QString& name, Getter get, Setter set) {
        Add(name, [get, set](AutomationObject& object, AutomationObject::Access access, Arguments arguments) {
            if (AutomationMembers::IsRead(access)) return Variant(get(static_cast<T&>(object)));
            if constexpr (std::is_null_pointer_v<Setter>)
                AutomationMembers::RaiseReadOnly();
            else
                set(static_cast<T&>(object), arguments.back());
            return Variant();
        });
        return *this;
    }
    // A property that is asked for with an index or other arguments.
    template <class Getter, class Setter>
    MembersOf& Item(const QString& name, Getter get, Setter set) {
        Add(name, [get, set](AutomationObject& object, AutomationObject::Access access, Arguments arguments) {
            if (AutomationMembers::IsRead(access)) return Variant(get(static_cast<T&>(object), arguments));
            set(static_cast<T&>(object), arguments.first(arguments.size() - 1), arguments.back());
            return Variant();
        });
        return *this;
    }
    // What it returns, if anything, is the result.
    template <class Function>
    MembersOf& Method(const QString& name, Function function) {
        Add(name, [function](AutomationObject& object, AutomationObject::Access, Arguments arguments) {
            if constexpr (std::is_void_v<std::invoke_result_t<Function, T&, Arguments>>) {
                function(static_cast<T&>(object), arguments);
                return Variant();
            } else {
                return Variant(function(static_cast<T&>(object), arguments));
            }
        });
        return *this;
    }
};
