#pragma once

#include "platform/script/script_tree.h"

// A compiled script, as ScriptMachine runs it. It never changes and doesn't depend on the host, so a formula is
// compiled once for all employees and threads.

// Where a value lies while a procedure runs.
struct ValueLocation {
    enum Kind : quint32 {
        Slot,       // of the running procedure: its variables, then its intermediate results
        Constant,   // of the program
        Field,      // of the object whose method runs
        Element,    // the variable or array element that the instruction before has found
        Parameter,  // the caller's variable or value
        Global,     // a variable of the script; `index` is that of its name in the program
        Nowhere,
    };
    quint32 kind : 4 = Nowhere;
    quint32 index : 28 = 0;

    bool operator==(const ValueLocation&) const = default;
    explicit operator bool() const { return kind != Nowhere; }
};

// The first two slots of each procedure: its result and the object Me.
constexpr ValueLocation ResultSlot{ValueLocation::Slot, 0};
constexpr ValueLocation MeSlot{ValueLocation::Slot, 1};

// The operations of the instructions below. Usually `a` receives the result, `b` and `c` are the operands, and `count`
// arguments were pushed before. `number` is the index of a name or member, or the instruction to jump to.
enum class ScriptOp : quint8 {
    Copy,       // a = b, without any conversion
    Let,        // a = b; if b is an object, its default value
    SetObject,  // Set a = b
    Clear,      // empties `count` slots from a on

    Push,           // b becomes the next argument
    PushName,       // the same for the variable of a name; if it isn't a variable, its value is stored in a
    PushMissing,    // for an argument that was left out
    CopyArguments,  // copies the last `count` arguments into the slots from a on

    // Names that are looked up at run time. If nothing outside the procedure has the name, it means the procedure's
    // variable b.
    LoadName,          // a = name
    CallName,          // a = name(arguments)
    StoreName,         // name(arguments) = a
    RefuseAssignment,  // raises an error: the name is a constant
    FindName,          // finds the variable, which the next instruction reads as Element

    CallValue,         // a = b(arguments): an element, a default member or a procedure reference
    StoreElement,      // a(arguments) = b
    FindElement,       // finds b(arguments), which the next instruction reads as Element
    WriteElementBack,  // a(arguments) = b, if a called procedure has changed b, whose old value is c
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
    JumpUnless,  // when b is not true
    ForStart,    // a = b, with the limit and the step in the slots from c on
    ForNext,     // a = a + step
    ForTest,     // jumps while a has not passed the limit; b: slots of limit and step
    EachStart,   // stores the items of b and the position in the slots from a on
    EachNext,    // b = next item of a, then jumps; doesn't jump when there is none

    ReDim,  // ReDim a(arguments)
    OnErrorResume,
    OnErrorStop,
    Leave,  // Exit Sub, Exit Function and Exit Property
    Return,
};

struct ScriptInstruction {
    // Flags in `detail`, for the operations that use them.
    enum Detail : quint8 {
        SetsObject = 1,       // Set, not Let
        IsStatement = 2,      // the result is not used
        FromInsideClass = 4,  // private members may be used
        MovesValue = 8,       // b is an intermediate result that is not needed afterwards
        Preserves = 16,       // ReDim Preserve
        Declares = 32,        // Dim a(5): the array keeps its size
        OnlyIfVariable = 64,  // no error when the name is no variable
        KeepsObjects = 128,   // assigns an object itself, even without Set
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
        QString name;  // in its first spelling
        ValueLocation place;
        bool isUndeclared = false;  // visible only while nothing outside the procedure has the name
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
    int NextStatement(int instruction) const;  // where the next statement begins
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
    const ScriptProcedure* FindCallable(QStringView name) const;  // finds a function, a sub or a property's Get
};

struct ScriptProgram {
    struct Name {
        QString text;
        QString folded;
        bool isDeclared = false;         // by Dim or Public
        bool isAssumedVariable = false;  // used as a variable; if undeclared, it must have no other meaning
    };

    std::vector<Variant> constants;
    std::vector<Name> names;
    std::vector<QString> members;
    ScriptProcedure main;
    std::vector<ScriptProcedure> procedures;
    std::vector<ScriptClass> classes;
    std::vector<ConstantTree> publicConstants;
};
