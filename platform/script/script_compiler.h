#pragma once

#include "platform/script/script_program.h"

enum class ScriptKind {
    Statements,
    StatementsWithoutAssumedVariables,  // the same, without taking assigned names for variables of the script
    Expression,                         // its value is the result of the program's own procedure
};

// Compiles a text, or answers what it compiled before. `outerProcedure` is the procedure that evaluates the text:
// its variables become the parameters of the program's own procedure.
std::shared_ptr<const ScriptProgram> CompileScript(const QString& source, ScriptKind kind,
                                                   const ScriptProcedure* outerProcedure = nullptr);
