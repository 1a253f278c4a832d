/*
 * Searches a value and its nested `parts` for a property; null parts count as no, and an aggregate
 * inside a subselect isn't found.
 */
#include "platform/data/dialect/sql_syntax.h"

#include <algorithm>

namespace {

bool IsTrueForAnyPart(const SqlNode& node, bool (*test)(const SqlNode&)) {
    return std::any_of(node.parts.begin(), node.parts.end(),
                       [&](const SqlNodePtr& part) { return part && test(*part); });
}

}  // namespace

bool HasAggregate(const SqlNode& node) { return node.isAggregate || IsTrueForAnyPart(node, HasAggregate); }

bool ReadsTables(const SqlNode& node) {
    return node.select || node.mayReadTables || IsTrueForAnyPart(node, ReadsTables);
}
