#pragma once

#include <QString>

// What an error of the script engine means to a clerk. Errors that scripts raise themselves keep their own words.
QString ExplainScriptError(int number, const QString& description);
