/*
 * Turns script text into a ScriptProgram and keeps the results for reuse. CompileScript looks for
 * the text in a cache that its callers share under a mutex, and calls Compile if it isn't there.
 * Compile parses the text, declares its names, and then has ProcedureCompiler translate class
 * procedures, free procedures and the main body, all with the same name tables. Names come first,
 * so that a body can refer to something that stands further down in the text. Finished programs
 * are handed out as pointers to const, because several callers may hold the same one.
 */
#include "platform/script/script_compiler.h"

#include <QHash>
#include <mutex>
#include <unordered_map>

#include "platform/script/intrinsics.h"
#include "platform/script/procedure_compiler.h"
#include "platform/script/script_parser.h"

namespace {

// Adds variables for the undeclared names to which the text's own statements assign a value.
void AssumeVariables(ProgramTables& names, const ScriptTree& text) {
    std::set<QString> taken;
    for (const ConstantTree& constant : text.main.constants) taken.insert(FoldName(constant.name));
    for (const ProcedureTree& procedure : text.procedures) taken.insert(FoldName(procedure.name));
    for (const ClassTree& declaration : text.classes) taken.insert(FoldName(declaration.name));
    // Names are compared in folded form. For example, `x = 1` adds x, but an assignment to the
    // name of a function, constant, class or intrinsic of the text adds nothing. Bodies of
    // procedures aren't visited.
    VisitNames(text.main.body, [&](const QString& name, bool isAssigned) {
        const QString folded = FoldName(name);
        if (isAssigned && !taken.contains(folded) && !IsIntrinsic(folded)) names.AssumeVariable(name);
    });
}

std::shared_ptr<const ScriptProgram> Compile(const QString& source, ScriptKind kind,
                                             const ScriptProcedure* outerProcedure) {
    if (source.size() > MaxScriptLength) RaiseFault(ScriptFault::TextTooDeep);
    const auto program = std::make_shared<ScriptProgram>();
    ProgramTables names(*program);
    ScriptTree text;
    if (kind == ScriptKind::Expression) {
        // The tree is still empty here and merely stands in for the procedure around the
        // expression. An expression declares no names, so the steps below are skipped.
        ProcedureCompiler compiler(names, text.main, {.isMain = true, .outerProcedure = outerProcedure});
        program->main = compiler.CompileExpression(*ParseScriptExpression(source));
        return program;
    }
    text = ParseScript(source);
    if (!outerProcedure) {
        names.Declare(text.main);
        program->publicConstants = text.main.constants;
        if (kind == ScriptKind::Statements && !text.isExplicit) AssumeVariables(names, text);
    }
    const ProcedureScope scope{.isExplicit = text.isExplicit};
    for (const ClassTree& declaration : text.classes) {
        ScriptClass& compiled = program->classes.emplace_back();
        compiled.name = declaration.name;
        for (const VariableTree& field : declaration.fields)
            compiled.fields.push_back({field.name, field.isPrivate, field.isArray, field.bounds});
        for (const ProcedureTree& procedure : declaration.procedures) {
            // The size before push_back is the index that this procedure is about to get, 0 for
            // the first.
            if (procedure.isDefault) compiled.defaultProcedure = int(compiled.procedures.size());
            compiled.procedures.push_back(
                ProcedureCompiler(names, procedure, {.isExplicit = text.isExplicit, .owner = &declaration}).Compile());
        }
    }
    for (const ProcedureTree& procedure : text.procedures)
        program->procedures.push_back(ProcedureCompiler(names, procedure, scope).Compile());
    program->main = ProcedureCompiler(names, text.main,
                                      {.isExplicit = text.isExplicit, .isMain = true, .outerProcedure = outerProcedure})
                        .Compile();
    return program;
}

}  // namespace

std::shared_ptr<const ScriptProgram> CompileScript(const QString& source, ScriptKind kind,
                                                   const ScriptProcedure* outerProcedure) {
    constexpr qsizetype maxPrograms = 1000;
    constexpr qsizetype maxLetters = MaxScriptLength;
    struct Key {
        QString source;
        ScriptKind kind;
        // The kind belongs to the key because the same text can mean different things: `a = 1`
        // compares as an expression but assigns as a statement.
        bool operator==(const Key&) const = default;
    };
    struct Hash {
        size_t operator()(const Key& key) const { return qHash(key.source, size_t(key.kind)); }
    };
    static std::unordered_map<Key, std::shared_ptr<const ScriptProgram>, Hash> programCache;
    static qsizetype cachedLetterCount = 0;
    static std::mutex guard;

    // Such a program depends on the variables of the outer procedure, which the key doesn't
    // contain, so it must not get into the cache.
    if (outerProcedure) return Compile(source, kind, outerProcedure);
    const Key key{source, kind};
    {
        const std::lock_guard lock(guard);
        if (const auto found = programCache.find(key); found != programCache.end()) return found->second;
    }
    // Compiled without the lock, so that a long text doesn't hold up other threads. Two threads
    // may then compile the same text; emplace keeps the first program, and the second caller uses
    // its own.
    const std::shared_ptr<const ScriptProgram> program = Compile(source, kind, nullptr);
    const std::lock_guard lock(guard);
    cachedLetterCount += source.size();
    // The cache is emptied as a whole, not entry by entry. With 1000 programs held, the next new
    // text becomes the sole entry. Programs still in use live on through their shared pointers.
    if (qsizetype(programCache.size()) >= maxPrograms || cachedLetterCount > maxLetters) {
        programCache.clear();
        cachedLetterCount = source.size();
    }
    programCache.emplace(key, program);
    return program;
}
