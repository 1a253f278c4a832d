#pragma once

#include "platform/controls/bitmap.h"

// What the desktop shows for files of this kind. The file need not exist.
TBitmap IconOfFile(const QString& fileName, int size);
