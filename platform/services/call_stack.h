#pragma once

#include "platform/runtime/text.h"

// Returns the current call stack, one call a line, with as many names as the system can find.
QString CallStackText();
