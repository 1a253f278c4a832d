#pragma once

#include "platform/runtime/text.h"

// Texts that the grid shows by itself. They are English until the program gives them in its own language.
QString CxText(const QString& english);
void SetCxText(const QString& english, const QString& text);
