#pragma once

#include "platform/runtime/text.h"

// Copies a spreadsheet file with each number in as few digits as it needs: 75.96, where the library that made it wrote
// 75.95999999999999. Whoever reads the file's text, as an institution may, then finds the amount.
void CopyWithShortNumbers(const QString& from, const QString& to);
