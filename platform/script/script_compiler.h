#pragma once

#include "platform/script/script_program.h"

enum class ScriptKind {
    Statements,
    StatementsWithoutAssumedVariables,  // undeclared names aren't assumed to be variables of the script
    Expression,                         // `main` returns its value
};

// Compiles a text, or returns the program that was compiled from the same text before. With `outerProcedure`, the text
// is evaluated inside that procedure, whose variables become the parameters of `main`.
std::shared_ptr<const ScriptProgram> CompileScript(const QString& source, ScriptKind kind,
                                                   const ScriptProcedure* outerProcedure = nullptr);
