#pragma once

#include <map>
#include <set>

#include "platform/script/script_program.h"

// The tables of a program while it is made.
class ProgramTables {
public:
    explicit ProgramTables(ScriptProgram& program) : program_(program) {}

    // The variables and constants of the text itself, which all its procedures see.
    void Declare(const ProcedureTree& main);
    void Assume(const QString& variable);
    ScriptPlace Find(const QString& folded) const;  // Nowhere for names that only the host can tell

    int Name(const QString& text);
    int Member(const QString& text);
    ScriptPlace Constant(const Variant& value);
    const Variant& ValueOf(ScriptPlace constant) const { return program_.constants[constant.index]; }

private:
    ScriptProgram& program_;
    std::map<QString, int> names_;
    std::map<QString, int> members_;
    std::map<QString, ScriptPlace> known_;
};

struct ProcedureScope {
    bool isExplicit = false;
    bool isMain = false;                      // the text's own statements: their variables are the script's
    const ClassTree* owner = nullptr;         // whose method it is
    const ScriptProcedure* around = nullptr;  // whose variables it sees
};

// Turns one procedure's tree into instructions.
class ProcedureCompiler {
public:
    ProcedureCompiler(ProgramTables& names, const ProcedureTree& declaration, ProcedureScope scope);

    ScriptProcedure Compile();
    ScriptProcedure CompileExpression(const ScriptExpression& expression);

private:
    // Names
    struct Known {
        ScriptPlace place;
        QString name;
    };
    void Declare(const QString& name, ScriptPlace place) { known_[FoldName(name)] = {place, name}; }
    void DeclareAround();
    void DeclareLocals();
    void AddOwnVariables();
    void AddOwnVariable(const QString& name);
    void ListVisible();
    ScriptPlace Find(const QString& name) const;
    ScriptPlace FindOwn(const QString& name) const;
    bool IsOwnName(const QString& name) const;
    bool IsClassMember(const QString& folded) const;

    // Expressions. What is wanted in a certain place is put there, if its last step computes it.
    ScriptPlace Evaluate(const ScriptExpression& expression, ScriptPlace wanted = {});
    ScriptPlace EvaluateName(const ScriptExpression& expression);
    ScriptPlace EvaluateBinary(const ScriptExpression& expression, ScriptPlace wanted);
    ScriptPlace EvaluateJoin(const ScriptExpression& expression, ScriptPlace wanted);
    ScriptPlace EvaluateUnary(const ScriptExpression& expression, ScriptPlace wanted);
    ScriptPlace EvaluateCall(const ScriptExpression& callee, const std::vector<ScriptExpressionPtr>& arguments,
                             quint8 detail = 0);
    bool MayRunCode(const ScriptExpression& expression) const;

    // Arguments. An element is handed over like a variable: what the called procedure does to it comes back.
    struct Lent {
        QString array;
        std::vector<ScriptPlace> indices;
        ScriptPlace value;
        ScriptPlace before;
    };
    using Places = std::vector<ScriptPlace>;
    void PushArguments(const std::vector<ScriptExpressionPtr>& arguments, std::vector<Lent>* lent);
    void PushArgument(const ScriptExpression& argument, std::vector<Lent>* lent);
    Lent PushElement(const ScriptExpression& element);
    bool IsElement(const ScriptExpression& argument) const;
    Places EvaluateAll(const std::vector<ScriptExpressionPtr>& arguments);
    void Push(const Places& places);
    void TakeBack(const std::vector<Lent>& lent);

    // Targets
    void CompileAssignment(const ScriptStatement& statement);
    void StoreElement(const ScriptExpression& target, ScriptPlace value, quint8 detail);
    ScriptPlace FindVariable(const QString& name, quint8 detail = 0);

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
    int Emit(ScriptOp op, ScriptPlace a = {}, ScriptPlace b = {}, ScriptPlace c = {}, quint8 detail = 0,
             size_t count = 0);
    int EmitNumbered(ScriptOp op, int number, ScriptPlace a = {}, ScriptPlace b = {}, quint8 detail = 0,
                     size_t count = 0);
    void Mark(ScriptPosition place);
    int Here() const { return int(procedure_.code.size()); }
    void JumpHere(int instruction) { procedure_.code[size_t(instruction)].number = Here(); }
    ScriptPlace NewSlot();
    ScriptPlace NewObjectSlot();
    ScriptPlace Stable(ScriptPlace place);  // that no other code can change
    bool IsIntermediate(ScriptPlace place) const {
        return place.kind == ScriptPlace::Slot && int(place.index) >= variables_;
    }

    ProgramTables& names_;
    const ProcedureTree& declaration_;
    const ProcedureScope scope_;
    ScriptProcedure procedure_;
    std::map<QString, Known> known_;  // declared here; names are folded
    std::map<QString, Known> own_;    // used here and declared nowhere
    int variables_ = 2;               // slots before the intermediate results
    int free_ = 2;
    int objects_ = 0;  // behind the last intermediate result that may hold an object
    Places withs_;
    struct Loop {
        ScriptToken::Word word;
        std::vector<int> exits;
    };
    std::vector<Loop> loops_;
};
