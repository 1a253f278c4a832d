#pragma once

#include "platform/controls/bitmap.h"

// Returns the desktop's icon for files of this kind. The file need not exist.
TBitmap IconOfFile(const QString& fileName, int size);
