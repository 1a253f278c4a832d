#include "framework/foundation/automation_members.h"

int AutomationMembers::Find(QStringView name) const {
    const auto found = numbers_.find(LowerAscii(name.toString()));
    return found == numbers_.end() ? AutomationObject::NoMember : found->second;
}

Variant AutomationMembers::Invoke(AutomationObject& object, int member, AutomationObject::Access access,
                                  Arguments arguments) const {
    if (member == AutomationObject::DefaultMember) member = default_;
    if (member < 1 || member > int(members_.size())) RaiseFault(ScriptFault::MemberNotSupported);
    return members_[size_t(member - 1)].body(object, access, arguments);
}

std::vector<QString> AutomationMembers::Names() const {
    std::vector<QString> names;
    for (const Member& member : members_) names.push_back(member.name);
    return names;
}

void AutomationMembers::Add(const QString& name, Body body) {
    members_.push_back({name, std::move(body)});
    numbers_.insert_or_assign(LowerAscii(name), int(members_.size()));
}

void AutomationMembers::AddAll(const AutomationMembers& base) {
    for (const Member& member : base.members_) Add(member.name, member.body);
    default_ = base.default_;
}
