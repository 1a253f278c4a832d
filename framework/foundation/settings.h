#pragma once

#include "platform/runtime/text.h"

// Special program parameters: whether one is set, and its value when it is.
bool ReadPrgParamFlag(const QString& group, const QString& key);
QString ReadPrgParamText(const QString& group, const QString& key);
// The rows of PRGOZELPRM that hold for the session; an empty group or key does not narrow them.
QString BuildPrgOzelParamWhere(const QString& group, const QString& key);
