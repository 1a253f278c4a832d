#pragma once

#include "platform/script/script_tree.h"

// A compiled script: what the machine runs. It never changes and knows nothing of the host that runs it,
// so a formula is compiled once for all employees and threads.

// Where a value lies while a procedure runs.
struct ValueLocation {
    enum Kind : quint32 {
        Slot,       // of the running procedure: its variables, then its intermediate results
        Constant,   // of the program
        Field,      // of the object whose method runs
        Element,    // what the instruction before has found
        Parameter,  // the caller's variable or value
        Global,     // the script's variable with the program's name of that number
        Nowhere,
    };
    quint32 kind : 4 = Nowhere;
    quint32 index : 28 = 0;

    bool operator==(const ValueLocation&) const = default;
    explicit operator bool() const { return kind != Nowhere; }
};

// Each procedure's first slots.
constexpr ValueLocation ResultSlot{ValueLocation::Slot, 0};
constexpr ValueLocation MeSlot{ValueLocation::Slot, 1};

// `a` receives, `b` and `c` are read, `count` arguments were pushed before. `number` is that of a name, a member or a
// class, or the instruction to jump to.
enum class ScriptOp : quint8 {
    Copy,       // a = b, as it is
    Let,        // a = b, where an object gives its default value
    SetObject,  // Set a = b
    Clear,      // empties `count` slots from a on

    Push,           // b becomes the next argument
    PushName,       // the same for what a name stands for; a takes its value when it is no variable
    PushMissing,    // for an argument that was left out
    CopyArguments,  // the slots from a on take the values of the last `count` arguments

    // Names that only the host can tell: b is the procedure's own variable when nothing else has the name.
    LoadName,          // a = name
    CallName,          // a = name(arguments)
    StoreName,         // name(arguments) = a
    RefuseAssignment,  // the name is a constant's
    FindName,          // makes the variable the Element

    CallValue,         // a = b(arguments): an element, a default member or a procedure reference
    StoreElement,      // a(arguments) = b
    FindElement,       // makes b(arguments) the Element
    WriteElementBack,  // a(arguments) = b, unless b is still c: what a procedure did to an element that it was given
    GetMember,         // a = b.member(arguments)
    PutMember,         // a.member(arguments) = b
    New,               // a = New class

    Add,
    Subtract,
    Multiply,
    Divide,
    IntegerDivide,
    Modulo,
    Power,
    Combine,  // a = b And c; detail: BitOperator
    Compare,  // a = b < c; detail: ScriptOperator, count: LiteralSide
    Is,
    Negate,
    Not,
    Join,  // a = all arguments as one text

    Jump,
    JumpIf,      // when b is true
    JumpUnless,  // when b is not
    ForStart,    // a = b, with the limit and the step in the slots from c on
    ForNext,     // a = a + step
    ForTest,     // jumps while a has not passed the limit; b: slots of limit and step
    EachStart,   // the slots from a on keep the items of b and the position
    EachNext,    // b = next item of a, or jumps when there is none

    ReDim,  // a(arguments)
    OnErrorResume,
    OnErrorStop,
    Leave,  // Exit Sub and its like
    Return,
};

struct ScriptInstruction {
    // In `detail`, where an operation asks for them.
    enum Detail : quint8 {
        SetsObject = 1,       // Set, not Let
        IsStatement = 2,      // nobody wants the result
        FromInsideClass = 4,  // private members may be used
        MovesValue = 8,       // b is an intermediate result that nobody needs afterwards
        Preserves = 16,       // ReDim Preserve
        Declares = 32,        // Dim a(5): the array keeps its size
        OnlyIfVariable = 64,  // nothing happens when the name is no variable
        KeepsObjects = 128,   // objects stay objects, without Set
    };

    ScriptOp op;
    quint8 detail = 0;
    quint16 count = 0;
    ValueLocation a;
    ValueLocation b;
    union {
        ValueLocation c{};
        int number;
    };
};

struct ScriptProcedure {
    struct Mark {
        int instruction;  // where a statement begins
        ScriptPosition place;
    };
    struct VisibleName {
        QString name;  // as it was written first
        ValueLocation place;
        bool isUndeclared = false;  // only while nothing outside the procedure has the name
        Variant constant;
    };

    ProcedureTree::Kind kind = ProcedureTree::Kind::Sub;
    QString name;
    bool isPrivate = false;
    bool isExplicit = false;  // undeclared names are errors
    std::vector<ParameterTree> parameters;
    std::vector<ScriptInstruction> code;
    std::vector<Mark> marks;
    std::vector<VisibleName> visible;  // what Eval can reach by name
    int slots = 0;

    ScriptPosition PositionOf(int instruction) const;
    int NextStatement(int instruction) const;  // where the one behind begins
};

struct ScriptClass {
    struct Field {
        QString name;
        bool isPrivate = false;
        bool isArray = false;
        std::vector<int> bounds;
    };

    QString name;
    std::vector<Field> fields;
    std::vector<ScriptProcedure> procedures;
    int defaultProcedure = -1;

    int FindField(QStringView name) const;
    const ScriptProcedure* Find(QStringView name, ProcedureTree::Kind kind) const;
    const ScriptProcedure* FindCallable(QStringView name) const;  // a function, a sub or a property's Get
};

struct ScriptProgram {
    struct Name {
        QString text;
        QString folded;
        bool isDeclared = false;  // by Dim or Public
        bool isAssumedVariable =
            false;  // assigned like a variable, so it is used as one: no host object may have the name
    };

    std::vector<Variant> constants;
    std::vector<Name> names;
    std::vector<QString> members;
    ScriptProcedure main;
    std::vector<ScriptProcedure> procedures;
    std::vector<ScriptClass> classes;
    std::vector<ConstantTree> publicConstants;
};
