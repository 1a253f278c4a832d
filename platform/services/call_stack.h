#pragma once

#include "platform/runtime/text.h"

// The calls that led here, a line each, as well as the system can name them.
QString CallStackText();
