#pragma once

#include "platform/runtime/text.h"

// The text of a number in the set of a module. Sets are files texts/MODULE.txt, a number, a tab and its text on each
// line; a text in double quotes keeps the blanks at its ends. Without a text the answer names the number and the log
// says so, once.
QString MessageText(int moduleNo, int textNo);
