/*
 * Rewrites IN tests over correlated subselects as EXISTS. ReplaceInByExists walks down the AND and
 * OR chains of a condition, asks AcceptsAnotherCondition whether the subselect can take one more
 * test, and asks Correlation whether it depends on an outer row. Only then does ConvertInToExists
 * move the parts of the old node into a new one.
 */
#include "platform/data/dialect/sql_lookups.h"

#include <algorithm>

namespace {

// Finds out whether a select refers to a table outside itself.
class Correlation {
public:
    static bool Of(const SqlSelect& select) {
        Correlation correlation;
        correlation.Visit(select);
        return correlation.found_;
    }

private:
    void Visit(const SqlSelect& select) {
        const size_t before = ownSources_.size();
        // The sources of a select are all entered before any part is visited, since its conditions
        // may name each of them. They are removed at the end, so the list holds just the selects
        // that enclose the current node.
        for (const auto& source : select.sources) ownSources_.push_back(source.get());
        for (const auto& source : select.sources) {
            if (source->select) Visit(*source->select);
            Visit(source->call);
            Visit(source->on);
        }
        for (const SqlItem& item : select.items) Visit(item.value);
        Visit(select.where);
        Visit(select.having);
        for (const SqlNodePtr& value : select.group) Visit(value);
        for (const SqlOrderTerm& term : select.order) Visit(term.value);
        for (const auto& [word, next] : select.unions) Visit(*next);
        ownSources_.resize(before);
    }
    void Visit(const SqlNodePtr& node) {
        if (!node || found_) return;
        // A source that none of the open selects owns must belong to a select outside the tested
        // one.
        if (node->source && std::find(ownSources_.begin(), ownSources_.end(), node->source) == ownSources_.end())
            found_ = true;
        for (const SqlNodePtr& part : node->parts) Visit(part);
        if (node->select) Visit(*node->select);
    }

    std::vector<const SqlSource*> ownSources_;
    bool found_ = false;
};

// An added condition filters rows before TOP, grouping, aggregates and windows are worked out, so
// it would change their results. With a union it would reach only the first select.
bool AcceptsAnotherCondition(const SqlSelect& select) {
    const SqlNode& value = *select.items[0].value;
    return !select.top && select.unions.empty() && select.group.empty() && !select.having && !select.sources.empty() &&
           !value.window && !HasAggregate(value);
}

// `x IN (SELECT y FROM T WHERE c)` becomes `EXISTS (SELECT 1 FROM T WHERE y = x AND c)`. DISTINCT
// and the order are dropped, because EXISTS only asks whether there is a row.
SqlNodePtr ConvertInToExists(SqlNodePtr in) {
    SqlSelect& select = *in->select;
    auto same = std::make_unique<SqlNode>(SqlNodeKind::Operation);
    same->word = u"="_s;
    same->parts.push_back(std::move(select.items[0].value));
    same->parts.push_back(std::move(in->parts[0]));
    auto all = std::make_unique<SqlNode>(SqlNodeKind::Chain);
    all->word = u"AND"_s;
    all->parts.push_back(std::move(same));
    if (select.where) all->parts.push_back(std::move(select.where));
    select.where = std::move(all);

    auto one = std::make_unique<SqlNode>(SqlNodeKind::Constant);
    one->word = u"1"_s;
    select.items[0].value = std::move(one);
    select.distinct = false;
    select.order.clear();

    auto exists = std::make_unique<SqlNode>(SqlNodeKind::Exists);
    exists->place = in->place;
    exists->select = std::move(in->select);
    return exists;
}

}  // namespace

void ReplaceInByExists(SqlNodePtr& condition) {
    if (!condition) return;
    // NOT nodes aren't entered, and NOT IN is left alone: with a null among the values, IN may be
    // unknown where EXISTS is false, and a negation would turn that false into true.
    if (condition->kind == SqlNodeKind::Chain)
        for (SqlNodePtr& part : condition->parts) ReplaceInByExists(part);
    const bool isInSelect = condition->kind == SqlNodeKind::In && condition->select && !condition->negated;
    if (isInSelect && AcceptsAnotherCondition(*condition->select) && Correlation::Of(*condition->select))
        condition = ConvertInToExists(std::move(condition));
}
