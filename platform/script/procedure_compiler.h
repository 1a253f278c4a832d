#pragma once

#include <map>
#include <set>

#include "platform/script/script_program.h"

// Fills the tables of a program (names, members and constants) while it is compiled.
class ProgramTables {
public:
    explicit ProgramTables(ScriptProgram& program) : program_(program) {}

    // Declares the variables and constants of the text's own statements, which all its procedures see.
    void Declare(const ProcedureTree& main);
    void AssumeVariable(const QString& variable);
    ValueLocation Find(const QString& folded) const;  // Nowhere for names that are resolved at run time

    int Name(const QString& text);
    int Member(const QString& text);
    ValueLocation Constant(const Variant& value);
    const Variant& ValueOf(ValueLocation constant) const { return program_.constants[constant.index]; }

private:
    ScriptProgram& program_;
    std::map<QString, int> names_;
    std::map<QString, int> members_;
    std::map<QString, ValueLocation> known_;
};

struct ProcedureScope {
    bool isExplicit = false;
    bool isMain = false;               // the text's own statements, whose variables belong to the whole script
    const ClassTree* owner = nullptr;  // the class, if the procedure is a method
    const ScriptProcedure* outerProcedure = nullptr;  // evaluates the text, which sees its variables
};

// Turns one procedure's tree into instructions.
class ProcedureCompiler {
public:
    ProcedureCompiler(ProgramTables& names, const ProcedureTree& declaration, ProcedureScope scope);

    ScriptProcedure Compile();
    ScriptProcedure CompileExpression(const ScriptExpression& expression);

private:
    // Names
    struct KnownName {
        ValueLocation place;
        QString name;
    };
    void Declare(const QString& name, ValueLocation place) { known_[FoldName(name)] = {place, name}; }
    void DeclareOuterVariables();
    void DeclareLocals();
    void AddUndeclaredVariables();
    void AddUndeclaredVariable(const QString& name);
    void ListVisibleNames();
    ValueLocation Find(const QString& name) const;
    ValueLocation FindUndeclared(const QString& name) const;
    bool IsCurrentFunction(const QString& name) const;
    bool IsClassMember(const QString& folded) const;

    // Expressions. These return where the value lies. If `wanted` is given, the result of an operator is written there;
    // other values may lie elsewhere.
    ValueLocation Evaluate(const ScriptExpression& expression, ValueLocation wanted = {});
    ValueLocation EvaluateName(const ScriptExpression& expression);
    ValueLocation EvaluateBinary(const ScriptExpression& expression, ValueLocation wanted);
    ValueLocation EvaluateJoin(const ScriptExpression& expression, ValueLocation wanted);
    ValueLocation EvaluateUnary(const ScriptExpression& expression, ValueLocation wanted);
    ValueLocation EvaluateCall(const ScriptExpression& callee, const std::vector<ScriptExpressionPtr>& arguments,
                               quint8 detail = 0);
    bool MayRunCode(const ScriptExpression& expression) const;

    // Arguments. An array element is passed like a variable: if the called procedure changes it, the new value is
    // written back into the array.
    struct ElementArgument {
        QString array;
        std::vector<ValueLocation> indices;
        ValueLocation value;
        ValueLocation before;
    };
    using Places = std::vector<ValueLocation>;
    void PushArguments(const std::vector<ScriptExpressionPtr>& arguments,
                       std::vector<ElementArgument>* elementArguments);
    void PushArgument(const ScriptExpression& argument, std::vector<ElementArgument>* elementArguments);
    ElementArgument PushElement(const ScriptExpression& element);
    bool IsElement(const ScriptExpression& argument) const;
    Places EvaluateAll(const std::vector<ScriptExpressionPtr>& arguments);
    void Push(const Places& places);
    void WriteElementsBack(const std::vector<ElementArgument>& elementArguments);

    // Targets of assignments
    void CompileAssignment(const ScriptStatement& statement);
    void StoreElement(const ScriptExpression& target, ValueLocation value, quint8 detail);
    ValueLocation FindVariable(const QString& name, quint8 detail = 0);

    // Statements
    void CompileBlock(const ScriptBlock& block);
    void CompileStatement(const ScriptStatement& statement);
    void CompileCall(const ScriptExpression& call);
    void CompileArrays();
    void CompileReDim(const ScriptStatement& statement);
    void CompileIf(const ScriptStatement& statement);
    void CompileSelect(const ScriptStatement& statement);
    void CompileFor(const ScriptStatement& statement);
    void CompileForEach(const ScriptStatement& statement);
    void CompileDo(const ScriptStatement& statement);
    void CompileWith(const ScriptStatement& statement);
    void CompileBody(const ScriptStatement& statement, ScriptToken::Word exits);

    // Instructions
    int Emit(ScriptOp op, ValueLocation a = {}, ValueLocation b = {}, ValueLocation c = {}, quint8 detail = 0,
             size_t count = 0);
    int EmitNumbered(ScriptOp op, int number, ValueLocation a = {}, ValueLocation b = {}, quint8 detail = 0,
                     size_t count = 0);
    void MarkStatement(ScriptPosition place);
    int NextInstruction() const { return int(procedure_.code.size()); }
    void SetJumpTargetHere(int instruction) { procedure_.code[size_t(instruction)].number = NextInstruction(); }
    ValueLocation NewSlot();
    ValueLocation NewObjectSlot();
    ValueLocation CopyIfChangeable(ValueLocation place);  // copies a value that other code could change
    bool IsIntermediate(ValueLocation place) const {
        return place.kind == ValueLocation::Slot && int(place.index) >= variableCount_;
    }

    ProgramTables& names_;
    const ProcedureTree& declaration_;
    const ProcedureScope scope_;
    ScriptProcedure procedure_;
    std::map<QString, KnownName> known_;       // declared names, by their folded form
    std::map<QString, KnownName> undeclared_;  // names that are used here and declared nowhere, by their folded form
    int variableCount_ = 2;                    // slots before those of the intermediate results
    int nextFreeSlot_ = 2;
    int objectSlotsEnd_ = 0;  // the slot after the last intermediate result that may hold an object
    Places withObjects_;
    struct Loop {
        ScriptToken::Word word;
        std::vector<int> exits;
    };
    std::vector<Loop> loops_;
};
