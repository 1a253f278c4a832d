#pragma once

#include "platform/data/dialect/sql_syntax.h"

// The value for a `?` in the engine's text: a literal of the statement or a parameter of the caller.
struct SqlBinding {
    bool isLiteral = false;
    int index = 0;
    SqlType targetType;
    bool isForColumn = false;
    QString column;  // the column in which the value is stored
};

// A statement in the engine's dialect.
struct SqlText {
    QString text;
    std::vector<SqlBinding> bindings;  // in the order of the `?` in the text
    QString writesTo;                  // the engine's name for the database that the statement writes to or locks
};

// Writes resolved trees as text. Each private function appends the part of a statement that it is named after.
class SqlWriter {
public:
    explicit SqlWriter(QStringView source) : source_(source) {}
    SqlText Write(const SqlStatement& statement);
    SqlText Write(const SqlNode& value);  // writes a select that returns the value

private:
    void Insert(const SqlStatement& statement);
    void Update(const SqlStatement& statement);
    void UpdateFromSelect(const SqlStatement& statement);
    void Delete(const SqlStatement& statement);
    void CreateTable(const SqlStatement& statement);
    void TargetTable(const SqlSource& target, const QString& alias);
    void FromAndWhere(const SqlStatement& statement);

    void Select(const SqlSelect& select, int rowLimit = 0);
    void SelectWithoutOrder(const SqlSelect& select, bool withLimit);
    void Sources(const std::vector<std::unique_ptr<SqlSource>>& sources);
    void Source(const SqlSource& source);
    void Order(const std::vector<SqlOrderTerm>& order);
    void SingleValue(const SqlSelect& select);

    void Value(const SqlNode& node);
    void ValueWithCollation(const SqlNode& node);  // adds the collation if the engine doesn't know it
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
