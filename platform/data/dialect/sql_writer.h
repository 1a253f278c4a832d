#pragma once

#include "platform/data/dialect/sql_syntax.h"

// What is bound to a `?` of the engine's text: a literal of the statement or a value of the caller.
struct SqlBinding {
    bool isLiteral = false;
    int index = 0;
    SqlType targetType;
    bool isForColumn = false;
    QString column;  // that it is stored in
};

// A statement in the engine's dialect.
struct SqlText {
    QString text;
    std::vector<SqlBinding> bindings;  // in the order of the text
    QString writesTo;                  // the engine's word for the database that it writes to, or locks
};

// Writes resolved trees.
class SqlWriter {
public:
    explicit SqlWriter(QStringView source) : source_(source) {}
    SqlText Write(const SqlStatement& statement);
    SqlText Write(const SqlNode& value);  // as a select of that value

private:
    void Insert(const SqlStatement& statement);
    void Update(const SqlStatement& statement);
    void UpdateFromSelect(const SqlStatement& statement);
    void Delete(const SqlStatement& statement);
    void CreateTable(const SqlStatement& statement);
    void TargetTable(const SqlSource& target, const QString& alias);
    void FromAndWhere(const SqlStatement& statement);  // FROM … WHERE …

    void Select(const SqlSelect& select, int rowLimit = 0);
    void SelectWithoutOrder(const SqlSelect& select, bool withLimit);
    void Sources(const std::vector<std::unique_ptr<SqlSource>>& sources);
    void Source(const SqlSource& source);
    void Order(const std::vector<SqlOrderTerm>& order);
    void SingleValue(const SqlSelect& select);

    void Value(const SqlNode& node);
    void ValueWithCollation(const SqlNode& node);  // with the collation when it has none by itself
    void Operand(const SqlNode& node, int precedence, bool right);
    void Operation(const SqlNode& node);
    void Chain(const std::vector<SqlNodePtr>& parts, size_t from, size_t to, const QString& word);
    void Case(const SqlNode& node);
    void In(const SqlNode& node);
    void Call(const SqlNode& node);
    void List(const std::vector<SqlNodePtr>& values, size_t from = 0);
    void ValueInBrackets(const SqlNode& node);
    void Column(const SqlNode& node);
    void Name(QStringView name);

    QStringView source_;
    SqlText out_;
};
