#pragma once

#include <memory>

#include "platform/data/driver.h"

// The syntax tree of a batch. The parser builds it. The resolver finds out what its names refer to and which types its
// values have, and adds conversions. The writer turns it into the engine's dialect.

struct SqlSelect;
struct SqlSource;
struct SqlNode;
using SqlNodePtr = std::unique_ptr<SqlNode>;

enum class SqlNodeKind {
    Literal,    // `index` is its number among the literals of the batch
    Parameter,  // `index` is its number among the caller's parameters
    Null,
    Constant,  // a text that is part of the statement's form, such as a part of a date
    Column,
    Star,
    Sign,  // a sign before its only operand
    Operation,
    Chain,  // any number of conditions joined by AND or OR
    Not,
    Call,
    Cast,
    Case,  // parts: the operand or null, pairs of WHEN and THEN, and perhaps an ELSE
    Between,
    In,
    Like,
    IsNull,
    Exists,
    Subselect,
};

// The type of a value, and the size of a text or the decimals of a number.
struct SqlType {
    TFieldType field = ftUnknown;
    int size = 0;

    bool IsText() const { return field == ftString || field == ftMemo; }
    bool IsWhole() const {
        return field == ftInteger || field == ftSmallint || field == ftAutoInc || field == ftLargeint;
    }
    bool IsNumber() const { return IsWhole() || field == ftFloat || field == ftBoolean; }
    bool IsDate() const { return field == ftDateTime || field == ftDate; }
};

struct SqlOrderTerm {
    SqlNodePtr value;
    bool descending = false;
    int position = 0;  // number of the result's column that it names, from 1; 0 for none
};

struct SqlWindow {
    std::vector<SqlNodePtr> partition;
    std::vector<SqlOrderTerm> order;
};

struct SqlNode {
    explicit SqlNode(SqlNodeKind k) : kind(k) {}

    SqlNodeKind kind;
    qsizetype place = 0;  // position in the statement, for error messages
    QString word;         // operator, name of a column or function, constant
    QString qualifier;    // the name before the point
    int index = -1;
    bool negated = false;   // NOT IN, NOT LIKE …
    bool distinct = false;  // COUNT(DISTINCT x)
    std::vector<SqlNodePtr> parts;
    std::unique_ptr<SqlSelect> select;
    std::unique_ptr<SqlWindow> window;

    // Set by the resolver. The parser already sets the type of a literal and the target type of a Cast.
    SqlType type;
    const SqlSource* source = nullptr;  // table of a Column
    QString written;           // for a Column, its name in the statement; for a stored value, its target column
    SqlType targetType;        // a Literal or Parameter is converted to this type when it is bound
    bool isForColumn = false;  // the value is stored in a column, where "" as a date becomes null
    bool isAggregate = false;  // a Call that combines all rows of a group
    bool mayReadTables = false;
};

// Whether a value is calculated from all rows of a group, like SUM(x)+1.
bool HasAggregate(const SqlNode& node);
// Whether calculating the value reads tables, by a subselect or by a function of the database.
bool ReadsTables(const SqlNode& node);

enum class SqlJoin { First, Comma, Inner, Left, Right, Full, Cross };

// A table, derived table or table function after FROM.
struct SqlSource {
    qsizetype place = 0;
    SqlJoin join = SqlJoin::First;
    SqlNodePtr on;
    QString database;  // name before the points; may be empty
    QString name;
    QString alias;                      // once resolved, unique among all visible tables
    std::unique_ptr<SqlSelect> select;  // the select of a derived table
    SqlNodePtr call;                    // the call of a function that returns rows
    bool isLocked = false;              // by UPDLOCK: nobody else can write there until the transaction ends

    // Set by the resolver.
    QString visibleName;  // the name by which the statement knows it
    QString engineTable;
    QString engineDatabase;
    QString viewFilter;  // filter of the writable view that this base table replaces
    std::vector<SqlColumn> columns;
};

struct SqlItem {
    SqlNodePtr value;
    QString alias;
};

struct SqlSelect {
    qsizetype place = 0;
    bool distinct = false;
    SqlNodePtr top;
    std::vector<SqlItem> items;
    std::vector<std::unique_ptr<SqlSource>> sources;
    SqlNodePtr where;
    std::vector<SqlNodePtr> group;
    SqlNodePtr having;
    // UNION, EXCEPT or INTERSECT, each with the select after it.
    std::vector<std::pair<QString, std::unique_ptr<SqlSelect>>> unions;
    std::vector<SqlOrderTerm> order;

    // Set by the resolver.
    bool isOnlyTestedForRows = false;  // EXISTS only checks for rows, so the items don't matter
    std::vector<SqlColumn> columns;    // columns of the result
};

struct SqlAssignment {
    QString column;
    qsizetype place = 0;
    SqlNodePtr value;
};

struct SqlStatement;
using SqlStatementPtr = std::unique_ptr<SqlStatement>;

enum class SqlStatementKind { Select, Insert, Update, Delete, Call, If, CreateTable };

struct SqlStatement {
    SqlStatementKind kind;
    qsizetype place = 0;
    int rowLimit = 0;  // from SET ROWCOUNT; 0 means no limit

    std::unique_ptr<SqlSelect> select;  // of a Select, or of an Insert that stores selected rows
    std::unique_ptr<SqlSource> target;  // table that a statement writes to
    std::vector<QString> columns;       // columns that an Insert names
    std::vector<std::vector<SqlNodePtr>> rows;
    std::vector<SqlAssignment> assignments;
    std::vector<std::unique_ptr<SqlSource>> sources;  // tables after FROM in an Update or Delete
    SqlNodePtr condition;                             // the condition after WHERE or IF
    SqlSource* targetSource = nullptr;                // the one of `sources` that is changed; set by the resolver

    QString procedure;
    std::vector<SqlNodePtr> arguments;

    std::vector<SqlStatementPtr> then, otherwise;

    std::vector<SqlColumn> definitions;  // the columns that a CreateTable defines
};
