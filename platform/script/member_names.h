#pragma once

#include "platform/runtime/automation.h"
#include "platform/script/script_token.h"

// Returns the number of a member: its position, from 1 on, in a built-in object's list of folded names.
template <size_t count>
int FindMemberNumber(const char16_t* const (&names)[count], QStringView name) {
    const auto found = std::find(std::begin(names), std::end(names), FoldName(name));
    return found == std::end(names) ? AutomationObject::NoMember : int(found - std::begin(names)) + 1;
}
