#include "platform/data/dialect/sql_syntax.h"

#include <algorithm>

namespace {

bool AnyPart(const SqlNode& node, bool (*test)(const SqlNode&)) {
    return std::any_of(node.parts.begin(), node.parts.end(),
                       [&](const SqlNodePtr& part) { return part && test(*part); });
}

}  // namespace

bool HasAggregate(const SqlNode& node) { return node.aggregate || AnyPart(node, HasAggregate); }

bool ReadsTables(const SqlNode& node) { return node.select || node.reads || AnyPart(node, ReadsTables); }
