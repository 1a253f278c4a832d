#include "framework/foundation/automation_members.h"

#include "platform/runtime/exceptions.h"

int AutomationMembers::Find(QStringView name) const {
    const auto found = numbers_.find(LowerAscii(name.toString()));
    return found == numbers_.end() ? AutomationObject::NoMember : found->second;
}

Variant AutomationMembers::Invoke(AutomationObject& object, int member, AutomationObject::Access access,
                                  Arguments arguments) const {
    if (member < 1 || member > int(members_.size()))
        throw Exception(u"Object doesn't support this property or method"_s);
    return members_[size_t(member - 1)].body(object, access, arguments);
}

std::vector<QString> AutomationMembers::Names() const {
    std::vector<QString> names;
    for (const Member& member : members_) names.push_back(member.name);
    return names;
}

void AutomationMembers::RaiseReadOnly() { throw Exception(u"Cannot assign to a read-only property"_s); }

void AutomationMembers::Add(const QString& name, Body body) {
    members_.push_back({name, std::move(body)});
    numbers_.emplace(LowerAscii(name), int(members_.size()));
}
