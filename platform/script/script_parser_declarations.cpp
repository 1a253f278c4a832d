/*
 * Reads variables, constants, procedures and classes. ReadDeclaration serves the script and
 * procedure bodies, while ReadClass passes each member to ReadClassMember; both use the same
 * ReadVariables and ReadProcedure and tell them which list to fill. A procedure or class grows in
 * a local tree, which procedure_ or class_ points to meanwhile, and moves into its list once it is
 * complete. Its names go into a scope of its own, which replaces the surrounding one until its
 * end.
 */
#include <utility>

#include "platform/script/script_parser.h"

void ScriptParser::Declare(const ScriptToken& name, bool isProcedure) {
    // emplace keeps an existing entry, so known->second tells what the name was declared as first.
    // Sub A twice passes, but Dim a with Sub A fails in either order.
    const auto [known, isNew] = openBlocks_.names.emplace(FoldName(name.text), isProcedure);
    if (!isNew && !(known->second && isProcedure)) Fail(ScriptFault::NameRedefined, name.place);
}

void ScriptParser::ReadDeclaration() {
    const bool isPrivate = Is(Word::Private);
    const bool hasAccess = isPrivate || Is(Word::Public);
    // nesting_ is checked too because a block such as If leaves procedure_ at main.
    const bool atTop = procedure_ == &tree_.main && nesting_ == 0;
    if (hasAccess) {
        if (!atTop) Fail(ScriptFault::Syntax);
        Skip();
    }
    if (Accept(Word::Const)) return ReadConstants();
    if (Is(Word::Sub) || Is(Word::Function) || Is(Word::Class)) {
        // A procedure between If and End If is always declared, whatever the condition.
        if (Is(Word::Class) ? !atTop : procedure_ != &tree_.main) Fail(ScriptFault::Syntax);
        return Is(Word::Class) ? ReadClass() : ReadProcedure(tree_.procedures, isPrivate, false);
    }
    // A comma shows that Property is an ordinary variable name here, as in Public Property, x.
    if (IsName(u"Property") && Ahead().kind != Kind::Comma) Fail(ScriptFault::OnlyInClass);
    // Skips the leading word, such as Dim. Private or Public has been skipped above.
    if (!hasAccess) Skip();
    ReadVariables(procedure_->variables, isPrivate);
}

void ScriptParser::ReadVariables(std::vector<VariableTree>& variables, bool isPrivate) {
    do {
        const ScriptToken& name = ReadName();
        Declare(name);
        VariableTree variable{.name = name.text, .place = name.place, .isPrivate = isPrivate};
        if (Accept(Kind::Open)) {
            variable.isArray = true;
            while (!Is(Kind::Close)) {
                // -1 stands for anything but a number literal, so the range check below refuses it
                // as well. Empty parentheses never get here and leave an array without bounds.
                const double bound = Is(Kind::Literal) && Next().value.IsNumber() ? Next().value.ToDouble() : -1;
                // The range must be checked before int(bound), since converting a double that
                // doesn't fit is undefined. The last test refuses fractions: 2.5 becomes 2, which
                // differs.
                if (bound < 0 || bound > INT_MAX || bound != int(bound)) Fail(ScriptFault::ExpectedInteger);
                variable.bounds.push_back(int(bound));
                Skip();
                if (!Accept(Kind::Comma)) break;
            }
            Expect(Kind::Close, ScriptFault::ExpectedClose);
        }
        variables.push_back(std::move(variable));
    } while (Accept(Kind::Comma));
}

void ScriptParser::ReadConstants() {
    do {
        const ScriptToken& name = ReadName();
        Declare(name);
        Expect(Kind::Equal, ScriptFault::ExpectedEqual);
        // Outside procedures this is tree_.main, so constants of the script and of a procedure
        // take the same path.
        procedure_->constants.push_back({name.text, ReadConstantValue()});
    } while (Accept(Kind::Comma));
}

Variant ScriptParser::ReadConstantValue() {
    // ReadUnary is enough for signed numbers, because it turns -5 into a single literal. It stops
    // before an operator, so of 1 + 2 only the 1 is read, and (5) is refused because it yields a
    // Group.
    const ScriptExpressionPtr value = ReadUnary();
    if (value->kind != ScriptExpression::Kind::Literal) Fail(ScriptFault::ExpectedLiteral, value->place);
    return value->value;
}

ProcedureTree::Kind ScriptParser::ReadProcedureKind() {
    using P = ProcedureTree::Kind;
    if (Accept(Word::Sub)) return P::Sub;
    if (Accept(Word::Function)) return P::Function;
    if (!AcceptName(u"Property")) Fail(ScriptFault::ExpectedFunction);
    if (!class_) Fail(ScriptFault::OnlyInClass);
    if (AcceptName(u"Get")) return P::Get;
    if (AcceptName(u"Let")) return P::Let;
    if (Accept(Word::Set)) return P::Set;
    Fail(ScriptFault::ExpectedAccessor);
}

void ScriptParser::ReadProcedure(std::vector<ProcedureTree>& procedures, bool isPrivate, bool isDefault) {
    ProcedureTree procedure;
    // Taken before the kind is read, so errors about the whole procedure point to its first word,
    // not to its name.
    procedure.place = Next().place;
    procedure.isPrivate = isPrivate;
    procedure.isDefault = isDefault;
    procedure.kind = ReadProcedureKind();
    using P = ProcedureTree::Kind;
    const bool isProperty = procedure.kind != P::Sub && procedure.kind != P::Function;
    const ScriptToken& name = ReadName();
    procedure.name = name.text;
    // Get, Let and Set of one property share a name, so CheckClassProcedure compares them instead.
    // In a class the flag is false, which makes a second method of the same name an error;
    // outside, a procedure may be declared again.
    if (!isProperty) Declare(name, !class_);

    // The procedure's own name has gone into the outer scope by now, while its parameters and
    // variables go into the new one. The zeroed counts also hide any loop or With block around the
    // procedure from its body.
    const OpenBlocks outside = std::exchange(openBlocks_, {});
    ProcedureTree* const before = std::exchange(procedure_, &procedure);
    ReadParameters(procedure);
    // Must run before the procedure joins class_->procedures, or it would be compared with itself.
    if (class_) CheckClassProcedure(*class_, procedure);
    procedure.body = ReadBlock();
    procedure.end = Next().place;
    Expect(Word::End, ScriptFault::ExpectedEnd);
    if (isProperty) {
        if (!AcceptName(u"Property")) Fail(ScriptFault::ExpectedProperty);
    } else if (procedure.kind == P::Sub) {
        Expect(Word::Sub, ScriptFault::ExpectedSub);
    } else {
        Expect(Word::Function, ScriptFault::ExpectedFunction);
    }
    // Must be put back before the local procedure is moved away and destroyed.
    procedure_ = before;
    openBlocks_ = outside;
    procedures.push_back(std::move(procedure));
}

void ScriptParser::ReadParameters(ProcedureTree& procedure) {
    if (!Accept(Kind::Open)) return;
    while (!Is(Kind::Close)) {
        const bool byValue = Accept(Word::ByVal);
        // ByRef is the default, so the word is skipped without being recorded.
        if (!byValue) Accept(Word::ByRef);
        const ScriptToken& name = ReadName();
        Declare(name);
        procedure.parameters.push_back({name.text, byValue});
        if (Accept(Kind::Open)) Expect(Kind::Close, ScriptFault::ExpectedClose);  // a() marks an array parameter
        if (!Accept(Kind::Comma)) break;
    }
    Expect(Kind::Close, ScriptFault::ExpectedClose);
}

void ScriptParser::CheckClassProcedure(const ClassTree& owner, const ProcedureTree& procedure) {
    using P = ProcedureTree::Kind;
    // These two names are special for any kind of procedure, and neither may have parameters.
    const bool isEvent = SameName(procedure.name, u"Class_Initialize") || SameName(procedure.name, u"Class_Terminate");
    const size_t count = procedure.parameters.size();
    const bool isWriter = procedure.kind == P::Let || procedure.kind == P::Set;
    if (isEvent && count > 0) Fail(ScriptFault::EventArguments, procedure.place);
    if (isWriter && count == 0) Fail(ScriptFault::AccessorWithoutArgument, procedure.place);
    if (procedure.isDefault && isWriter) Fail(ScriptFault::DefaultNotGet, procedure.place);
    for (const ProcedureTree& other : owner.procedures) {
        // Comes before the comparison of names, since a class may have only one default member,
        // whatever it is called.
        if (procedure.isDefault && other.isDefault) Fail(ScriptFault::DefaultTwice, procedure.place);
        if (!SameName(other.name, procedure.name)) continue;
        const bool otherWrites = other.kind == P::Let || other.kind == P::Set;
        if (other.kind == procedure.kind) Fail(ScriptFault::NameRedefined, procedure.place);
        // The last parameter of Let and Set is the new value and doesn't count. Get Item(i) gives
        // 1 - 0 and Let Item(i, v) gives 2 - 1, so they match; Let Item(v) gives 0 and fails. A
        // writer without parameters was refused above, so the subtraction can't wrap.
        if (count - isWriter != other.parameters.size() - otherWrites)
            Fail(ScriptFault::AccessorArguments, procedure.place);
    }
}

void ScriptParser::ReadClass() {
    Skip();
    const ScriptToken& name = ReadName();
    Declare(name);
    ClassTree declaration{.name = name.text};
    ExpectEndOfStatement();
    // The class name is declared outside, its members in a fresh scope, so a field may have the
    // name of a script variable.
    const OpenBlocks outside = std::exchange(openBlocks_, {});
    class_ = &declaration;
    // Separators are skipped before each test, so that empty lines don't reach ReadClassMember. If
    // the text ends without End Class, ReadClassMember raises the error and so ends the loop.
    for (SkipSeparators(); !Is(Word::End); SkipSeparators()) {
        ReadClassMember();
        ExpectEndOfStatement();
    }
    ReadEnd(Word::Class, ScriptFault::ExpectedClass);
    class_ = nullptr;
    openBlocks_ = outside;
    tree_.classes.push_back(std::move(declaration));
}

void ScriptParser::ReadClassMember() {
    const bool isPrivate = Is(Word::Private);
    const bool hasAccess = isPrivate || Is(Word::Public) || Is(Word::Dim);
    if (hasAccess) Skip();
    // Default is a keyword only before Sub, Function or Property. In Public Default, x it is the
    // name of a field.
    const bool isDefault = IsName(u"Default") && (Ahead().word == Word::Sub || Ahead().word == Word::Function ||
                                                  SameName(Ahead().text, u"Property"));
    if (isDefault) {
        if (!hasAccess || isPrivate) Fail(ScriptFault::DefaultNotPublic);
        Skip();
    }
    // Here too the next token decides: Property before Get, Let or Set begins a procedure, while
    // Public Property at the end of a line declares a field.
    const bool isProperty = IsName(u"Property") && (Ahead().kind == Kind::Name || Ahead().word == Word::Set);
    if (Is(Word::Sub) || Is(Word::Function) || isProperty)
        ReadProcedure(class_->procedures, isPrivate, isDefault);
    else if (hasAccess)
        ReadVariables(class_->fields, isPrivate);
    else
        Fail(Is(Kind::End) ? ScriptFault::ExpectedEnd : ScriptFault::Syntax);
}
