#pragma once

#include "platform/data/dialect/sql_catalogue.h"
#include "platform/data/dialect/sql_syntax.h"

// Returns the type that SQL Server gives to a value that may have either type.
SqlType FindCommonType(SqlType a, SqlType b);

// Finds out what the names in a statement refer to and which types its values have. It also adds conversions where the
// engine would compare, add or store values differently from SQL Server.
class SqlResolver {
public:
    SqlResolver(SqlCatalogue& catalogue, QStringView text) : catalogue_(catalogue), text_(text) {}

    void Resolve(SqlStatement& statement);
    void Resolve(SqlSelect& select) { Resolve(select, nullptr); }

private:
    using Sources = std::vector<std::unique_ptr<SqlSource>>;

    // The tables whose columns an expression can use. Those of its own select are searched first, then those of the
    // outer selects.
    struct Scope {
        const Sources* sources;
        const Scope* outer;
    };

    // Statements
    void ResolveInsert(SqlStatement& statement);
    void ResolveUpdateOrDelete(SqlStatement& statement);
    SqlSource& FindTarget(SqlStatement& statement);
    void ReplaceViewByBaseTable(SqlSource& source);
    void ConvertForColumn(SqlNodePtr& value, const SqlColumn& column);
    void ConvertItemsForColumns(SqlSelect& select, const std::vector<SqlColumn>& columns);

    // Selects
    void Resolve(SqlSelect& select, const Scope* outer);
    void ResolveUnions(SqlSelect& select, const Scope* outer);
    void Resolve(SqlSource& source, const Scope* outer);
    void ResolveJoinCondition(SqlSource& source, const Scope& scope);
    void SetVisibleName(SqlSource& source, const Sources* siblings, const Scope* outer);
    void ExpandStar(SqlSelect& select, size_t item, const Scope& scope);
    void ResolveOrder(std::vector<SqlOrderTerm>& order, const SqlSelect* result, const Scope& scope);

    // Values
    void Resolve(SqlNodePtr& node, const Scope& scope);
    void ResolveColumn(SqlNode& column, const Scope& scope);
    void ResolveOperation(SqlNodePtr& node);
    void ResolveDateArithmetic(SqlNodePtr& node);
    void ResolveCase(SqlNode& node);
    void ResolveCall(SqlNodePtr& node, const Scope& scope);
    void ResolveServerFunction(SqlNodePtr& node, const struct ServerFunction& function);
    void ResolveCast(SqlNodePtr& node);
    void MakeComparable(SqlNodePtr& left, SqlNodePtr& right);
    // Converts a value to the type. Literals and parameters are converted when they are bound, other values by a call
    // or cast where the engine needs one.
    void ConvertTo(SqlNodePtr& node, SqlType type);

    [[noreturn]] void Refuse(int error, const QString& why, qsizetype place) const;

    SqlCatalogue& catalogue_;
    QStringView text_;
};
