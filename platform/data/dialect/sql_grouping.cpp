/*
 * A walk over the output, HAVING and ORDER BY of a grouped select looks for a column that is
 * neither inside an aggregate nor part of a grouped value. FindUngroupedColumn decides whether the
 * select groups at all, and Grouping then does the walk and keeps the first column it finds.
 */
#include "platform/data/dialect/sql_grouping.h"

#include <algorithm>

namespace {

// The values of literals are not compared, because one translation serves statements with different literals.
bool IsSameValue(const SqlNodePtr& a, const SqlNodePtr& b) {
    // Two missing parts are equal, as in two CASE nodes without a compared value. Values that
    // contain a subselect never count as the same.
    if (!a || !b) return !a && !b;
    return a->kind == b->kind && a->word == b->word && a->source == b->source && a->negated == b->negated &&
           !a->select && !b->select && std::ranges::equal(a->parts, b->parts, IsSameValue);
}

class Grouping {
public:
    explicit Grouping(const SqlSelect& select) : select_(select) {}

    const SqlNode* FindStrayColumn() {
        if (!select_.isOnlyTestedForRows)
            for (const SqlItem& item : select_.items) Visit(item.value);
        Visit(select_.having);
        for (const SqlOrderTerm& term : select_.order) Visit(term.value);
        return strayColumn_;
    }

private:
    // A match with a grouped value ends the descent for the whole subtree. With `GROUP BY a + b`,
    // the value `(a + b) * 2` passes, but a alone is stray.
    void Visit(const SqlNodePtr& node) {
        if (!node || strayColumn_ || node->isAggregate) return;
        if (std::ranges::any_of(select_.group, [&](const SqlNodePtr& value) { return IsSameValue(value, node); }))
            return;
        if (std::ranges::any_of(select_.sources, [&](const auto& source) { return source.get() == node->source; }))
            strayColumn_ = node.get();
        for (const SqlNodePtr& part : node->parts) Visit(part);
        if (node->window) {
            for (const SqlNodePtr& value : node->window->partition) Visit(value);
            for (const SqlOrderTerm& term : node->window->order) Visit(term.value);
        }
        if (node->select) Visit(*node->select);
    }
    // Inner selects are searched because they may refer to columns of the grouped select. Their
    // own columns pass, since their sources aren't in select_.sources.
    void Visit(const SqlSelect& inner) {
        for (const SqlItem& item : inner.items) Visit(item.value);
        for (const auto& source : inner.sources) {
            Visit(source->on);
            if (source->select) Visit(*source->select);
        }
        Visit(inner.where);
        Visit(inner.having);
        for (const auto& [word, next] : inner.unions) Visit(*next);
    }

    const SqlSelect& select_;
    const SqlNode* strayColumn_ = nullptr;
};

}  // namespace

const SqlNode* FindUngroupedColumn(const SqlSelect& select) {
    // HAVING or an aggregate makes a group even without GROUP BY.
    const bool groups =
        !select.group.empty() || select.having ||
        std::ranges::any_of(select.items, [](const SqlItem& item) { return HasAggregate(*item.value); });
    return groups ? Grouping(select).FindStrayColumn() : nullptr;
}
