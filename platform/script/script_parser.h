/*
 * Turns a script into a ScriptTree by recursive descent with one token of look-ahead. The
 * constructor splits the whole source into tokens, and the Read methods then walk through them
 * with at_ while they build declarations, statements and expressions. The meaning of the text
 * depends on shared state: procedure_ and class_ tell where declarations go, and openBlocks_ holds
 * the open blocks and known names of the current scope. Procedures and classes replace that state
 * when they begin and put it back when they end. The first mistake ends the parsing through Fail.
 */
#pragma once

#include <map>

#include "platform/script/script_tree.h"

// Reads a script, or one expression, into a tree. Raises EScriptError with the place of the first mistake.
ScriptTree ParseScript(QStringView source);
ScriptExpressionPtr ParseScriptExpression(QStringView source);

class ScriptParser {
public:
    explicit ScriptParser(QStringView source) : tokens_(TokenizeScript(source)) {}

    ScriptTree ReadScript();
    ScriptExpressionPtr ReadOnlyExpression();

private:
    using Kind = ScriptToken::Kind;
    using Word = ScriptToken::Word;

    // The loops and With blocks that are open at the parser's position, and the names declared so far.
    struct OpenBlocks {
        int forLoops = 0;
        int doLoops = 0;
        // Above zero, an expression may begin with a dot; ReadPrimary checks this.
        int withs = 0;
        std::map<QString, bool> names;  // declared names, folded; true for a procedure, which may be declared again
    };

    // Tokens
    const ScriptToken& Next() const { return tokens_[at_]; }
    // Stays on the last token at the end: with 5 tokens and at_ = 4 it returns tokens_[4] again.
    // The list must not be empty, or size() - 1 would wrap around.
    const ScriptToken& Ahead() const { return tokens_[std::min(at_ + 1, tokens_.size() - 1)]; }
    void Skip();
    bool Is(Kind kind) const { return Next().kind == kind; }
    bool Is(Word word) const { return Next().kind == Kind::Word && Next().word == word; }
    // Property, Get, Let and Default are keywords only in certain places. They arrive as plain
    // names and are recognised by their text, so a script can also use them as names of its own.
    bool IsName(QStringView name) const { return Is(Kind::Name) && SameName(Next().text, name); }
    bool Accept(Kind kind);
    bool Accept(Word word);
    bool AcceptName(QStringView name);
    void Expect(Kind kind, ScriptFault fault);
    void Expect(Word word, ScriptFault fault);
    const ScriptToken& ReadName();  // returns the next token, which must be a name
    bool AtEndOfStatement() const;
    void ExpectEndOfStatement();
    void SkipSeparators();
    [[noreturn]] void Fail(ScriptFault fault) const;
    [[noreturn]] static void Fail(ScriptFault fault, ScriptPosition place);

    // Expressions
    ScriptExpressionPtr ReadExpression() { return ReadBinary(1); }
    ScriptExpressionPtr ReadBinary(int level);
    ScriptExpressionPtr ReadUnary();
    ScriptExpressionPtr ReadOperand();
    ScriptExpressionPtr ReadPrimary();
    ScriptExpressionPtr ReadPath(ScriptExpressionPtr path);
    ScriptExpressionPtr ReadMember(ScriptExpressionPtr object);
    ScriptExpressionPtr ReadCallArguments(ScriptExpressionPtr callee);
    void ReadArguments(ScriptExpression& call);
    ScriptExpressionPtr Make(ScriptExpression::Kind kind, ScriptPosition place,
                             ScriptExpressionPtr left = nullptr) const;
    ScriptExpressionPtr MakeBinary(ScriptOperator op, ScriptPosition place, ScriptExpressionPtr left,
                                   ScriptExpressionPtr right) const;
    ScriptExpressionPtr MakeNamed(ScriptExpression::Kind kind, const ScriptToken& token,
                                  ScriptExpressionPtr left = nullptr) const;
    static void UpdateDepth(ScriptExpression& parent, const ScriptExpression& child);

    // Statements
    ScriptBlock ReadBlock();
    void ReadStatement(ScriptBlock& block);
    void ReadWordStatement(ScriptBlock& block);
    ScriptStatement ReadCallOrAssignment();
    ScriptStatement ReadCall();
    ScriptStatement ReadSet();
    ScriptStatement ReadIf();
    ScriptBlock ReadInlineBlock();
    ScriptStatement ReadSelect();
    ScriptStatement ReadFor();
    ScriptStatement ReadDo();
    ScriptStatement ReadWhile();
    ScriptStatement ReadWith();
    ScriptStatement ReadExit();
    ScriptStatement ReadOnError();
    void ReadReDim(ScriptBlock& block);
    bool ReadLoopCondition(ScriptStatement& statement, ScriptStatement::Kind whileKind,
                           ScriptStatement::Kind untilKind);
    // The pointer to member selects the count in openBlocks_ that belongs to this kind of loop.
    ScriptBlock ReadLoopBody(int OpenBlocks::*counter);
    ScriptStatement MakeStatement(ScriptStatement::Kind kind) const;
    void ReadEnd(Word word, ScriptFault fault);
    static void CheckAssignable(const ScriptExpression& target);

    // Declarations
    void ReadDeclaration();
    // The caller passes the list because the same syntax fills a procedure's variables and a
    // class's fields.
    void ReadVariables(std::vector<VariableTree>& variables, bool isPrivate);
    void ReadConstants();
    Variant ReadConstantValue();
    void ReadProcedure(std::vector<ProcedureTree>& procedures, bool isPrivate, bool isDefault);
    ProcedureTree::Kind ReadProcedureKind();
    void ReadParameters(ProcedureTree& procedure);
    static void CheckClassProcedure(const ClassTree& owner, const ProcedureTree& procedure);
    void ReadClass();
    void ReadClassMember();
    void Declare(const ScriptToken& name, bool isProcedure = false);

    // Limits how deeply a text may be nested, so that parsing can't overflow the stack.
    class Nesting {
    public:
        explicit Nesting(ScriptParser& parser);
        // Runs on every way out of a method, so an early return keeps the count right.
        ~Nesting() { --parser_.nesting_; }

    private:
        ScriptParser& parser_;
    };

    std::vector<ScriptToken> tokens_;
    size_t at_ = 0;
    // Number of Nesting objects alive. ReadDeclaration also takes zero as a sign that it is
    // outside any nested construct.
    int nesting_ = 0;
    ScriptTree tree_;
    // Receives variables and constants. It points into this very object, or to a local of
    // ReadProcedure while a procedure is read, so a parser must not be copied or moved.
    ProcedureTree* procedure_ = &tree_.main;
    // The class being read, a local of ReadClass; null outside a class, where Me and Property are
    // refused.
    ClassTree* class_ = nullptr;
    OpenBlocks openBlocks_;
};
