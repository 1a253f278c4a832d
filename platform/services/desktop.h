#pragma once

#include "platform/runtime/text.h"

// Opens a file, a folder or an address with the program that the desktop has for it. Raises EOSError.
void OpenWithDesktop(const QString& target);
