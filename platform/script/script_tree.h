#pragma once

#include <functional>

#include "platform/script/script_token.h"

// The syntax tree of a script. The parser builds it, and the compiler turns it into a program.

enum class ScriptOperator : quint8 {
    Add,
    Subtract,
    Multiply,
    Divide,
    IntegerDivide,
    Modulo,
    Power,
    Join,
    Equal,
    NotEqual,
    Less,
    LessEqual,
    Greater,
    GreaterEqual,
    Is,
    And,
    Or,
    Xor,
    Eqv,
    Imp,
    Negate,
    Not,
};

struct ScriptExpression;
using ScriptExpressionPtr = std::unique_ptr<ScriptExpression>;

struct ScriptExpression {
    enum class Kind : quint8 {
        Literal,
        Name,
        Me,
        WithObject,  // the object of the With block, as in ".Member"
        Member,      // left.name
        Call,        // left(arguments): a call, an element or an indexed property
        Group,       // (left)
        Unary,
        Binary,
        Join,  // arguments & arguments & ...
        New,
    };

    Kind kind;
    ScriptPosition place;
    ScriptOperator op = ScriptOperator::Add;
    int depth = 1;  // levels of the tree that begins here
    Variant value;
    QString name;
    ScriptExpressionPtr left;
    ScriptExpressionPtr right;
    std::vector<ScriptExpressionPtr> arguments;  // null for one that was left out
};

struct ScriptStatement;
using ScriptBlock = std::vector<ScriptStatement>;

// A branch of If or Select Case: its condition or values (none for Else) and its statements.
struct ScriptBranch {
    ScriptPosition place;
    std::vector<ScriptExpressionPtr> conditions;
    ScriptBlock body;
};

struct ScriptStatement {
    enum class Kind : quint8 {
        Call,     // the call is `value`
        Let,      // target = value
        Set,      // Set target = value
        ReDim,    // ReDim target(bounds); the bounds are the arguments of `value`
        If,       // its parts are `branches`
        Select,   // compares `value` with the conditions of `branches`
        For,      // target = value To limit Step step
        ForEach,  // target In value
        DoWhile,  // `value` is the condition, or null
        DoUntil,
        LoopWhile,  // the same, tested after the body
        LoopUntil,
        While,     // While ... Wend
        With,      // the object is `value`
        ExitLoop,  // `exits` tells which loop: For or Do
        ExitProcedure,
        OnErrorResume,
        OnErrorStop,
    };

    Kind kind;
    ScriptPosition place;
    ScriptPosition end;  // of the line that closes a block
    ScriptExpressionPtr target;
    ScriptExpressionPtr value;
    ScriptExpressionPtr limit;
    ScriptExpressionPtr step;
    bool preserve = false;
    ScriptToken::Word exits = ScriptToken::Word::None;
    std::vector<ScriptBranch> branches;
    ScriptBlock body;
};

struct VariableTree {
    QString name;
    ScriptPosition place;
    bool isPrivate = false;
    bool isArray = false;
    std::vector<int> bounds;  // upper bounds; none for Dim a()
};

struct ConstantTree {
    QString name;
    Variant value;
};

struct ParameterTree {
    QString name;
    bool byValue = false;
};

struct ProcedureTree {
    enum class Kind : quint8 { Sub, Function, Get, Let, Set };
    Kind kind = Kind::Sub;
    QString name;
    ScriptPosition place;
    ScriptPosition end;
    bool isPrivate = false;
    bool isDefault = false;
    std::vector<ParameterTree> parameters;
    std::vector<VariableTree> variables;
    std::vector<ConstantTree> constants;
    std::vector<QString> reDimVariables;  // ReDim may replace a declaration
    ScriptBlock body;

    bool HasResult() const { return kind == Kind::Function || kind == Kind::Get; }
};

struct ClassTree {
    QString name;
    std::vector<VariableTree> fields;
    std::vector<ProcedureTree> procedures;
};

// `main` contains the text's own statements, which stand outside all procedures.
struct ScriptTree {
    bool isExplicit = false;  // Option Explicit
    ProcedureTree main;
    std::vector<ProcedureTree> procedures;
    std::vector<ClassTree> classes;
};

// Calls `visit` with each name that a block uses. `isAssigned` is true where the name is a variable that gets its
// value.
void VisitNames(const ScriptBlock& block, const std::function<void(const QString& name, bool isAssigned)>& visit);
void VisitNames(const ScriptExpression& expression,
                const std::function<void(const QString& name, bool isAssigned)>& visit);
