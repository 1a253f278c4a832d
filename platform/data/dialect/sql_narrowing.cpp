/*
 * Copies constants from the conditions of a select into its derived tables, so that these produce
 * fewer rows. FindFixedColumns gathers the columns that must equal a literal or parameter, and
 * NarrowDerivedTables adds a matching equality to each derived table that can take it. The outer
 * conditions stay in place, so the copies only drop rows that would fail there anyway.
 */
#include "platform/data/dialect/sql_narrowing.h"

#include <algorithm>
#include <map>

namespace {

// Both pointers borrow nodes from the select's tree, so they are valid only while those nodes
// exist.
struct Equality {
    const SqlNode* column;
    const SqlNode* other;
};

// Collects the equalities that hold for every row of the result. The condition of an outer join only restricts the
// table that it joins, so `onlySource` limits them to that table.
void CollectEqualities(const SqlNodePtr& condition, const SqlSource* onlySource, std::vector<Equality>& found) {
    if (!condition) return;
    if (condition->kind == SqlNodeKind::Chain && condition->word == u"AND")
        for (const SqlNodePtr& part : condition->parts) CollectEqualities(part, onlySource, found);
    // Equalities below OR or NOT are not collected, as they need not hold for each row.
    if (condition->kind != SqlNodeKind::Operation || condition->word != u"=") return;
    const SqlNode* a = condition->parts[0].get();
    const SqlNode* b = condition->parts[1].get();
    // Equality between unlike types, such as text and a number, may depend on a conversion, so it
    // isn't passed on to other columns.
    const bool haveSimilarTypes = (a->type.IsText() && b->type.IsText()) || (a->type.IsWhole() && b->type.IsWhole());
    for (const Equality each : {Equality{a, b}, Equality{b, a}})
        if (haveSimilarTypes && each.column->kind == SqlNodeKind::Column &&
            (!onlySource || each.column->source == onlySource))
            found.push_back(each);
}

using FixedColumns = std::map<std::pair<const SqlSource*, QString>, const SqlNode*>;

FixedColumns FindFixedColumns(const SqlSelect& select) {
    std::vector<Equality> equalities;
    CollectEqualities(select.where, nullptr, equalities);
    for (const auto& source : select.sources) {
        // Such joins can add rows in which the tables before them are null, so no column is
        // treated as fixed.
        if (source->join == SqlJoin::Right || source->join == SqlJoin::Full) return {};
        CollectEqualities(source->on, source->join == SqlJoin::Left ? source.get() : nullptr, equalities);
    }
    FixedColumns fixed;
    // Repeats until a pass adds nothing, so constants travel through chains. With `A.x = B.y AND
    // B.y = 5`, the first pass fixes B.y and the second fixes A.x. The first value found for a
    // column is kept, which guarantees an end.
    for (bool grew = true; std::exchange(grew, false);) {
        for (const auto [column, other] : equalities) {
            const SqlNode* value = other;
            if (const auto known = fixed.find({other->source, other->word}); known != fixed.end())
                value = known->second;
            if (value->kind == SqlNodeKind::Literal || value->kind == SqlNodeKind::Parameter)
                grew |= fixed.try_emplace({column->source, column->word}, value).second;
        }
    }
    return fixed;
}

// Only for nodes without parts, subselect or window, which are not copied. The index is kept, so
// the copy refers to the same literal or parameter.
SqlNodePtr CopyLeaf(const SqlNode& leaf) {
    auto copy = std::make_unique<SqlNode>(leaf.kind);
    copy->word = leaf.word;
    copy->index = leaf.index;
    copy->type = leaf.type;
    copy->source = leaf.source;
    copy->targetType = leaf.targetType;
    return copy;
}

bool HasWindow(const SqlNodePtr& node) { return node && (node->window || std::ranges::any_of(node->parts, HasWindow)); }

// Whether rows can be left out of a select without changing the others.
bool MayBeNarrowed(const SqlSelect& select) {
    // TOP and window functions depend on which other rows are present, and a new condition would
    // reach only the first select of a union.
    return !select.top && select.unions.empty() && std::ranges::none_of(select.items, HasWindow, &SqlItem::value);
}

void AddEquality(SqlSelect& select, const SqlNode& column, const SqlNode& value) {
    auto same = std::make_unique<SqlNode>(SqlNodeKind::Operation);
    same->word = u"="_s;
    same->parts.push_back(CopyLeaf(column));
    same->parts.push_back(CopyLeaf(value));
    auto all = std::make_unique<SqlNode>(SqlNodeKind::Chain);
    all->word = u"AND"_s;
    all->parts.push_back(std::move(same));
    // The old condition becomes one part of the AND, so an OR inside it keeps its grouping.
    if (select.where) all->parts.push_back(std::move(select.where));
    select.where = std::move(all);
}

}  // namespace

// With `D.k = 5` outside, `(SELECT k, SUM(v) FROM T GROUP BY k) D` gets `WHERE k = 5` inside.
void NarrowDerivedTables(SqlSelect& select) {
    if (std::ranges::none_of(select.sources, [](const auto& source) { return bool(source->select); })) return;
    const FixedColumns fixed = FindFixedColumns(select);
    for (const auto& source : select.sources) {
        if (!source->select || !MayBeNarrowed(*source->select)) continue;
        SqlSelect& derived = *source->select;
        bool narrowed = false;
        for (size_t i = 0; i < derived.items.size(); ++i) {
            // The columns and items of a derived table run in parallel: columns[i] names the value
            // of items[i].
            const auto value = fixed.find({source.get(), derived.columns[i].name});
            const SqlNode& item = *derived.items[i].value;
            // The item must come directly from a source of the derived table; sums and other
            // computed values are left alone.
            const bool isOwn =
                std::ranges::any_of(derived.sources, [&](const auto& own) { return own.get() == item.source; });
            if (value == fixed.end() || !isOwn) continue;
            AddEquality(derived, item, *value->second);
            narrowed = true;
        }
        // The added equality may in turn fix columns of tables nested deeper, so the derived table
        // is handled the same way.
        if (narrowed) NarrowDerivedTables(derived);
    }
}
