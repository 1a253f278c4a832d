#pragma once

#include "platform/controls/application.h"

// A message with one button, and another one that opens what only a helper wants to read.
void ShowDetailsBox(const QString& text, const QString& details, TApplication::TMessageKind kind);
