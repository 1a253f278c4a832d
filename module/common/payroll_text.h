#pragma once

#include "framework/foundation/messages.h"

constexpr int PayrollModule = 301;

// One of the module's own texts.
inline QString PayrollText(int number) { return GetTextById(number, PayrollModule); }
