/*
 * Walks a parsed statement and completes its tree in place: tables get their engine names and
 * columns, names are bound to them, and values to be stored are converted for their columns. The
 * order matters. The tables of a select get their columns and visible names first, then come the
 * join conditions, the items and the other clauses, then the unions, and after them ORDER BY,
 * which needs the finished result columns. Scopes link a select to the selects around it through
 * plain pointers to local objects, so they hold only during the call.
 */
#include "platform/data/dialect/sql_resolver.h"

#include <QSet>

#include "platform/data/dialect/sql_errors.h"
#include "platform/data/dialect/sql_grouping.h"
#include "platform/data/dialect/sql_lookups.h"
#include "platform/data/dialect/sql_narrowing.h"
#include "platform/data/dialect/sql_token.h"

namespace {

// Returns the first match, or null. The pointer leads into the given vector and is valid only
// while that vector stays unchanged.
const SqlColumn* FindColumn(const std::vector<SqlColumn>& columns, QStringView name) {
    for (const SqlColumn& column : columns)
        if (SameName(column.name, name)) return &column;
    return nullptr;
}

// The source being named is left out by its address, or its own alias would count as taken.
bool IsAliasUsed(QStringView alias, const std::vector<std::unique_ptr<SqlSource>>& sources, const SqlSource* except) {
    for (const auto& source : sources)
        if (source.get() != except && SameName(source->alias, alias)) return true;
    return false;
}

// The view's filter refers to the view's name. This replaces that name by the alias that the table has here.
QString MakeViewFilter(const WritableView& view, const QString& alias) {
    // With the filter V.ACTIVE = 1, the view V and the alias V_2, the result is "V_2".ACTIVE = 1.
    // The variable copied marks the end of the part of the filter that is already in the result.
    QString filter;
    qsizetype copied = 0;
    for (SqlToken token = NextSqlToken(view.filter, 0); token.kind != SqlTokenKind::End;
         token = NextSqlToken(view.filter, token.to)) {
        const bool isView = SameName(QStringView(view.filter).sliced(token.from, token.to - token.from), view.name);
        // Only a plain word is replaced, so a text literal that happens to hold the view's name
        // stays as it is.
        if (!isView || token.kind != SqlTokenKind::Word) continue;
        filter += view.filter.mid(copied, token.from - copied) + u'"' + alias + u'"';
        copied = token.to;
    }
    return filter + view.filter.mid(copied);
}

}  // namespace

// An unknown type gives way to the other one. After that a date wins, then ftFloat, then any other
// number, so a text beside a whole number gives the number's type. If both are numbers but neither
// is ftFloat, the first one wins.
SqlType FindCommonType(SqlType a, SqlType b) {
    if (a.field == ftUnknown) return b;
    if (b.field == ftUnknown) return a;
    if (a.IsDate()) return a;
    if (b.IsDate()) return b;
    if (a.field == ftFloat || b.field == ftFloat) return {ftFloat};
    if (a.IsNumber()) return a;
    if (b.IsNumber()) return b;
    // Two texts of sizes 10 and 20 give 20. A size of 0 sets no limit, so if either size is 0, the
    // result is 0 as well.
    return {a.field == ftMemo || b.field == ftMemo ? ftMemo : a.field, a.size && b.size ? std::max(a.size, b.size) : 0};
}

void SqlResolver::Refuse(int error, const QString& why, qsizetype place) const {
    RaiseSqlError(error, u"%1 (%2)."_s.arg(why, QuoteSqlPlace(text_, place, 1)));
}

// ---- Statements

void SqlResolver::Resolve(SqlStatement& statement) {
    // Conditions of IF and arguments of calls stand outside any select, so they have no tables to
    // search. The scope keeps a pointer to this empty list, which therefore has to outlive it.
    const Sources noSources;
    const Scope emptyScope{&noSources, nullptr};
    switch (statement.kind) {
        case SqlStatementKind::Select: Resolve(*statement.select, nullptr); break;
        case SqlStatementKind::Insert: ResolveInsert(statement); break;
        case SqlStatementKind::Update:
        case SqlStatementKind::Delete: ResolveUpdateOrDelete(statement); break;
        case SqlStatementKind::If: Resolve(statement.condition, emptyScope); break;
        case SqlStatementKind::Call:
            for (SqlNodePtr& argument : statement.arguments) Resolve(argument, emptyScope);
            break;
        case SqlStatementKind::CreateTable: break;
    }
}

void SqlResolver::ResolveInsert(SqlStatement& statement) {
    const Sources noSources;
    const Scope emptyScope{&noSources, nullptr};
    SqlSource& target = *statement.target;
    Resolve(target, nullptr);
    // This comes before the column names are looked up, because it replaces the target's columns
    // by those of the base table.
    ReplaceViewByBaseTable(target);

    std::vector<SqlColumn> columns;
    for (const QString& name : statement.columns) {
        const SqlColumn* column = FindColumn(target.columns, name);
        if (!column) Refuse(SqlUnknownColumn, u"Geçersiz sütun adı '%1'"_s.arg(name), target.place);
        columns.push_back(*column);
    }
    // Without a column list the values go to the table's columns in order. For a table with an
    // automatic ID, NAME and AGE, two values are expected. An insert with neither rows nor a
    // select keeps an empty list.
    if (statement.columns.empty() && (statement.select || !statement.rows.empty())) {
        for (const SqlColumn& column : target.columns)  // a key that the database assigns is left out
            if (!column.autoIncrement) columns.push_back(column);
    }
    // The names are written back as the table spells them, and a list that was left out becomes
    // explicit.
    statement.columns.clear();
    for (const SqlColumn& column : columns) statement.columns.push_back(column.name);

    const auto check = [&](size_t count) {
        if (count != columns.size())
            Refuse(SqlWrongValueCount,
                   u"Sütun sayısı (%1) ile değer sayısı (%2) uyuşmuyor"_s.arg(columns.size()).arg(count),
                   statement.place);
    };
    for (auto& row : statement.rows) {
        check(row.size());
        for (size_t i = 0; i < row.size(); ++i) {
            // The value is resolved first, because the conversion depends on its type.
            Resolve(row[i], emptyScope);
            ConvertForColumn(row[i], columns[i]);
        }
    }
    if (statement.select) {
        Resolve(*statement.select, nullptr);
        // The count is taken after resolving, when each star has been expanded into its columns.
        check(statement.select->columns.size());
        ConvertItemsForColumns(*statement.select, columns);
    }
}

// Each part of a union delivers rows of its own, so its items need the same conversions. The index
// stays in range because the caller has checked the first select's count and ResolveUnions that of
// the others.
void SqlResolver::ConvertItemsForColumns(SqlSelect& select, const std::vector<SqlColumn>& columns) {
    for (size_t i = 0; i < columns.size(); ++i) ConvertForColumn(select.items[i].value, columns[i]);
    for (auto& [word, next] : select.unions) ConvertItemsForColumns(*next, columns);
}

void SqlResolver::ResolveUpdateOrDelete(SqlStatement& statement) {
    const Scope scope{&statement.sources, nullptr};
    // These tables have no outer select. All of them need a visible name before FindTarget
    // compares the target with those names.
    for (auto& source : statement.sources) {
        Resolve(*source, nullptr);
        SetVisibleName(*source, &statement.sources, nullptr);
    }
    SqlSource& target = FindTarget(statement);
    // The view is replaced before any join condition, assignment or WHERE is resolved, so the
    // columns in them are looked up in the base table. The filter needs the final alias, which is
    // set by now.
    ReplaceViewByBaseTable(target);
    for (auto& source : statement.sources) ResolveJoinCondition(*source, scope);
    for (SqlAssignment& assignment : statement.assignments) {
        const SqlColumn* column = FindColumn(target.columns, assignment.column);
        if (!column) Refuse(SqlUnknownColumn, u"Geçersiz sütun adı '%1'"_s.arg(assignment.column), assignment.place);
        // The assignment keeps the column's name as the table spells it.
        assignment.column = column->name;
        Resolve(assignment.value, scope);
        ConvertForColumn(assignment.value, *column);
    }
    if (statement.condition) Resolve(statement.condition, scope);
    ReplaceInByExists(statement.condition);
    // This is a plain pointer. FindTarget returns an element of statement.sources, and that list
    // owns the table.
    statement.targetSource = &target;
}

// Finds the table after FROM that a statement changes: the one with this alias, or else the only one with this name. If
// there is none, the target itself is added to the tables.
SqlSource& SqlResolver::FindTarget(SqlStatement& statement) {
    SqlSource& target = *statement.target;
    if (target.database.isEmpty())
        for (auto& source : statement.sources)
            if (SameName(source->visibleName, target.name) && source->engineTable.size()) return *source;

    Resolve(target, nullptr);
    SqlSource* found = nullptr;
    for (auto& source : statement.sources) {
        // Here the resolved engine names are compared, so the spelling and the alias of the table
        // don't matter. If the table occurs twice, as in a join with itself, the target has to be
        // named by its alias.
        if (source->engineTable != target.engineTable || source->engineDatabase != target.engineDatabase) continue;
        if (found) Refuse(SqlAmbiguousColumn, u"'%1' tablosu belirsiz"_s.arg(target.name), target.place);
        found = source.get();
    }
    if (found) return *found;

    // Ownership moves into the list and statement.target becomes null. The table itself stays at
    // its address, so the caller gets a reference to the object in the list.
    statement.target->join = statement.sources.empty() ? SqlJoin::First : SqlJoin::Comma;
    statement.sources.push_back(std::move(statement.target));
    SetVisibleName(*statement.sources.back(), &statement.sources, nullptr);
    return *statement.sources.back();
}

// Writing to a view changes its base table, but only the rows that the view shows.
void SqlResolver::ReplaceViewByBaseTable(SqlSource& source) {
    const WritableView* view = catalogue_.FindView(source.name);
    // Only a name without a database can mean one of these views.
    if (!view || !source.database.isEmpty()) return;
    const SqlTable* base = catalogue_.FindTable({}, view->baseTable);
    if (!base) Refuse(SqlUnknownTable, u"Geçersiz nesne adı '%1'"_s.arg(view->baseTable), source.place);
    source.engineDatabase = base->database;
    source.engineTable = base->name;
    source.columns = base->columns;
    source.viewFilter = MakeViewFilter(*view, source.alias);
}

// Converts a value as SQL Server does when it stores it in the column: dates get the stored format, a column of whole
// numbers drops decimals, and a text that is too long raises an error.
void SqlResolver::ConvertForColumn(SqlNodePtr& value, const SqlColumn& column) {
    const SqlType type{column.type, column.size};
    if (value->kind == SqlNodeKind::Null) return;
    // A literal or parameter isn't wrapped in a call. It only gets notes on the column's type and
    // name, for when its value is bound.
    if (value->kind == SqlNodeKind::Literal || value->kind == SqlNodeKind::Parameter) {
        value->targetType = type;
        value->isForColumn = true;
        value->written = column.name;
        return;
    }
    // ConvertTo may replace the node, so the given type is read after it.
    if (type.IsText()) ConvertTo(value, type);
    const SqlType given = value->type;
    QString function;
    // A date column of the same type already holds the stored format and is copied as it is. Any
    // other value for a date column goes through a function.
    if (type.IsDate() && (given.field != type.field || value->kind != SqlNodeKind::Column))
        function = type.field == ftDate ? u"srv_store_date"_s : u"srv_store_datetime"_s;
    if (type.IsWhole() && !given.IsWhole()) function = u"srv_to_whole"_s;
    const bool isStoredNumber = value->kind == SqlNodeKind::Column && given.IsNumber();
    if (type.field == ftFloat && !isStoredNumber) function = u"srv_number"_s;
    // A size of 0 means that the length isn't known, so it is checked when the statement runs. For
    // a column of 10 characters, a text of size 8 needs no call, but one of size 15 does.
    if (type.field == ftString && given.IsText() && (given.size == 0 || given.size > type.size))
        function = u"srv_store_text"_s;
    if (function.isEmpty()) return;

    auto call = std::make_unique<SqlNode>(SqlNodeKind::Call);
    call->place = value->place;
    call->word = function;
    call->type = type;
    call->parts.push_back(std::move(value));
    // The function for texts also gets the limit and the column's name as constants.
    if (type.field == ftString)
        for (const QString& word : {QString::number(type.size), column.name}) {
            auto constant = std::make_unique<SqlNode>(SqlNodeKind::Constant);
            constant->word = word;
            call->parts.push_back(std::move(constant));
        }
    value = std::move(call);
}

// ---- Selects

void SqlResolver::Resolve(SqlSelect& select, const Scope* outer) {
    const Scope scope{&select.sources, outer};
    for (auto& source : select.sources) {
        // A derived table gets the outer scope and not this select's own, so it can't refer to the
        // tables beside it.
        Resolve(*source, outer);
        SetVisibleName(*source, &select.sources, outer);
    }
    // This needs a loop of its own, because a condition may name any table of the list and all of
    // them must have their columns and names by then.
    for (auto& source : select.sources) ResolveJoinCondition(*source, scope);

    for (size_t i = 0; i < select.items.size(); ++i) {
        // The star's columns take its place from index i on, so the loop goes on with the first of
        // them.
        while (i < select.items.size() && select.items[i].value->kind == SqlNodeKind::Star)
            ExpandStar(select, i, scope);
        if (i == select.items.size()) break;
        Resolve(select.items[i].value, scope);
        const SqlNode& value = *select.items[i].value;
        SqlColumn column{select.items[i].alias, value.type.field, value.type.size};
        if (value.kind == SqlNodeKind::Column) {
            // This relies on a resolved column knowing its source, with word being the name of a
            // column there.
            const SqlColumn* storedColumn = FindColumn(value.source->columns, value.word);
            column.autoIncrement = storedColumn->autoIncrement;
            column.nullable = storedColumn->nullable;
            if (column.name.isEmpty()) column.name = value.written;
        }
        // There is one entry for each item, in the same order. Unions, INSERT and the positions in
        // ORDER BY count on that.
        select.columns.push_back(column);
    }
    if (select.top) Resolve(select.top, scope);
    if (select.where) Resolve(select.where, scope);
    ReplaceInByExists(select.where);
    for (SqlNodePtr& value : select.group) Resolve(value, scope);
    if (select.having) Resolve(select.having, scope);
    ResolveUnions(select, outer);
    ResolveOrder(select.order, &select, scope);
    // Columns are compared with GROUP BY only now, when the items, the groups, HAVING and ORDER BY
    // have been resolved.
    if (const SqlNode* column = FindUngroupedColumn(select))
        Refuse(SqlNotGrouped, u"'%1' sütunu ne bir toplama işlevinde ne de GROUP BY içinde"_s.arg(column->word),
               column->place);
    NarrowDerivedTables(select);
}

void SqlResolver::ResolveUnions(SqlSelect& select, const Scope* outer) {
    for (auto& [word, next] : select.unions) {
        Resolve(*next, outer);
        if (next->columns.size() != select.columns.size())
            Refuse(SqlWrongValueCount, u"%1 ile birleştirilen sorguların sütun sayıları farklı"_s.arg(word),
                   next->place);
        // The types build up from part to part: texts of sizes 10, 20 and 15 end with size 20. The
        // merged column no longer stands for one stored column, so it isn't an automatic key.
        for (size_t i = 0; i < select.columns.size(); ++i) {
            SqlColumn& column = select.columns[i];
            const SqlType type =
                FindCommonType({column.type, column.size}, {next->columns[i].type, next->columns[i].size});
            column.type = type.field;
            column.size = type.size;
            column.autoIncrement = false;
        }
    }
}

void SqlResolver::Resolve(SqlSource& source, const Scope* outer) {
    const Sources noSources;
    if (source.select) {
        Resolve(*source.select, outer);
        source.columns = source.select->columns;
        QSet<QString> names;
        // A plain select may return two columns named ID, but a derived table may not, because a
        // reference to ID from outside would be ambiguous. Columns without a name can't be
        // referred to and are left out of the check.
        for (const SqlColumn& column : source.columns) {
            const QString name = UpperAscii(column.name);
            if (!name.isEmpty() && names.contains(name))
                Refuse(8156, u"'%1' sütunu '%2' içinde birden fazla"_s.arg(column.name, source.alias), source.place);
            names.insert(name);
        }
        return;
    }
    if (source.call) {
        const SqlFunction* function = catalogue_.FindFunction(source.name);
        if (!function || !function->isTable)
            Refuse(SqlUnknownTable, u"Geçersiz nesne adı '%1'"_s.arg(source.name), source.place);
        // The arguments can use columns of the outer selects but not of the tables beside the
        // function. Its result is a single text column named VALUE.
        Resolve(source.call, Scope{&noSources, outer});
        source.columns = {{u"VALUE"_s, ftString}};
        return;
    }
    const SqlTable* table = catalogue_.FindTable(source.database, source.name);
    if (!table) Refuse(SqlUnknownTable, u"Geçersiz nesne adı '%1'"_s.arg(source.name), source.place);
    source.engineDatabase = table->database;
    source.engineTable = table->name;
    source.columns = table->columns;
}

void SqlResolver::ResolveJoinCondition(SqlSource& source, const Scope& scope) {
    if (source.on) Resolve(source.on, scope);
}

// An inner select may refer to a column of an outer table without naming the table. The translated text always names
// it, so no two visible tables may have the same alias.
void SqlResolver::SetVisibleName(SqlSource& source, const Sources* siblings, const Scope* outer) {
    source.visibleName = source.alias.isEmpty() ? source.name : source.alias;
    const auto isTaken = [&](const QString& alias) {
        if (IsAliasUsed(alias, *siblings, &source)) return true;
        for (const Scope* scope = outer; scope; scope = scope->outer)
            if (IsAliasUsed(alias, *scope->sources, &source)) return true;
        return false;
    };
    // If an outer select and an inner one both use STAFF without an alias, the inner table becomes
    // STAFF_2. Its visibleName stays STAFF, since that is how the statement's text refers to it.
    source.alias = source.visibleName;
    for (int number = 2; isTaken(source.alias); ++number)
        source.alias = source.visibleName + u'_' + QString::number(number);
}

void SqlResolver::ExpandStar(SqlSelect& select, size_t item, const Scope& scope) {
    const QString qualifier = select.items[item].value->qualifier;
    const qsizetype place = select.items[item].value->place;
    std::vector<SqlItem> columns;
    for (const auto& source : *scope.sources) {
        // T.* takes only the columns of T, while a plain star takes those of all tables in the
        // order of the list. Tables of outer selects are never included.
        if (!qualifier.isEmpty() && !SameName(source->visibleName, qualifier)) continue;
        for (const SqlColumn& column : source->columns) {
            SqlItem each;
            each.value = std::make_unique<SqlNode>(SqlNodeKind::Column);
            each.value->place = place;
            each.value->source = source.get();
            each.value->word = each.value->written = column.name;
            each.value->type = {column.type, column.size};
            columns.push_back(std::move(each));
        }
    }
    if (columns.empty()) Refuse(SqlSyntax, u"'*' hiçbir tabloya uymuyor"_s, place);
    select.items.erase(select.items.begin() + qsizetype(item));
    // Items own their nodes, so they are moved into the list and not copied.
    select.items.insert(select.items.begin() + qsizetype(item), std::make_move_iterator(columns.begin()),
                        std::make_move_iterator(columns.end()));
}

// A name in ORDER BY means the result's column of that name first, and only then a column of the tables.
void SqlResolver::ResolveOrder(std::vector<SqlOrderTerm>& order, const SqlSelect* result, const Scope& scope) {
    for (SqlOrderTerm& term : order) {
        // A term without a value already holds a position.
        if (!term.value) continue;
        if (result && term.value->kind == SqlNodeKind::Column && term.value->qualifier.isEmpty()) {
            int found = 0;
            for (size_t i = 0; i < result->columns.size(); ++i)
                if (SameName(result->columns[i].name, term.value->word)) found = found ? -1 : int(i) + 1;
            if (found > 0) {
                term.position = found;
                term.value.reset();
                continue;
            }
        }
        Resolve(term.value, scope);
    }
}
