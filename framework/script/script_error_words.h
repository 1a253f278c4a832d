#pragma once

#include <QString>

// Returns a description of a script engine's error that a clerk understands. Errors that scripts raise themselves keep
// their own text.
QString ExplainScriptError(int number, const QString& description);
