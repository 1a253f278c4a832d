#pragma once

#include <memory>

#include "platform/data/driver.h"

// The tree of a batch. The parser builds it; the resolver finds out what its names mean and of which type
// everything is, and marks conversions; the writer turns it into the engine's dialect.

struct SqlSelect;
struct SqlSource;
struct SqlNode;
using SqlNodePtr = std::unique_ptr<SqlNode>;

enum class SqlNodeKind {
    Literal,    // number `index` of the batch's literals
    Parameter,  // number `index` of the caller's values
    Null,
    Constant,  // a word that the engine knows, or a text that belongs to the statement's form, such as a date part
    Column,
    Star,
    Sign,  // before its operand
    Operation,
    Chain,  // any number of conditions joined by AND or OR
    Not,
    Call,
    Cast,
    Case,  // operand or null, then pairs, then the ELSE when the count is even
    Between,
    In,
    Like,
    IsNull,
    Exists,
    Subselect,
};

// What a value is: a field's type and the characters of a text.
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
    int position = 0;  // among the result's columns, when it names one of them
};

struct SqlWindow {
    std::vector<SqlNodePtr> partition;
    std::vector<SqlOrderTerm> order;
};

struct SqlNode {
    explicit SqlNode(SqlNodeKind k) : kind(k) {}

    SqlNodeKind kind;
    qsizetype place = 0;  // in the text, for errors
    QString word;         // operator, name of a column or function, constant
    QString qualifier;    // what stands before the point
    int index = -1;
    bool negated = false;   // NOT IN, NOT LIKE …
    bool distinct = false;  // COUNT(DISTINCT x)
    std::vector<SqlNodePtr> parts;
    std::unique_ptr<SqlSelect> select;
    std::unique_ptr<SqlWindow> window;

    // Set by the resolver, but for the target of a Cast.
    SqlType type;
    const SqlSource* source = nullptr;  // of a Column
    QString written;                    // a Column's name as the statement has it; of a stored value, its column
    SqlType targetType;                 // a Literal or Parameter is brought to this type when it is bound
    bool isForColumn = false;           // … to be written into a column, where "" is no date
    bool isAggregate = false;           // a Call over all rows of a group
    bool mayReadTables = false;         // a Call that may read tables
};

// Whether a value is made from all rows of a group: SUM(x)+1.
bool HasAggregate(const SqlNode& node);
// Whether it reads tables while the statement runs, by a subselect or a function of the database.
bool ReadsTables(const SqlNode& node);

enum class SqlJoin { First, Comma, Inner, Left, Right, Full, Cross };

// An entry behind FROM.
struct SqlSource {
    qsizetype place = 0;
    SqlJoin join = SqlJoin::First;
    SqlNodePtr on;
    QString database;  // before the points, empty when there is none
    QString name;
    QString alias;                      // as written; unique among all that are visible once resolved
    std::unique_ptr<SqlSelect> select;  // a derived table
    SqlNodePtr call;                    // a function that gives rows
    bool isLocked = false;              // UPDLOCK: nobody else writes there until the transaction ends

    // Set by the resolver.
    QString visibleName;  // the name by which the statement knows it
    QString engineTable;
    QString engineDatabase;
    QString viewFilter;  // of a writable view whose base table stands here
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
    // UNION and its like: the word and the next select.
    std::vector<std::pair<QString, std::unique_ptr<SqlSelect>>> unions;
    std::vector<SqlOrderTerm> order;

    // Set by the resolver.
    bool isOnlyTestedForRows = false;  // by EXISTS: its items do not count
    std::vector<SqlColumn> columns;    // of the result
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
    int rowLimit = 0;  // of SET ROWCOUNT; 0 for none

    std::unique_ptr<SqlSelect> select;  // a Select, or what an Insert takes its rows from
    std::unique_ptr<SqlSource> target;  // of a writing statement
    std::vector<QString> columns;       // of an Insert
    std::vector<std::vector<SqlNodePtr>> rows;
    std::vector<SqlAssignment> assignments;
    std::vector<std::unique_ptr<SqlSource>> sources;  // behind FROM of an Update or Delete
    SqlNodePtr condition;                             // WHERE; of an If, what it tests
    SqlSource* targetSource = nullptr;                // which of the sources is changed; set by the resolver

    QString procedure;
    std::vector<SqlNodePtr> arguments;

    std::vector<SqlStatementPtr> then, otherwise;

    std::vector<SqlColumn> definitions;  // of a CreateTable
};
