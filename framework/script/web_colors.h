#pragma once

#include "platform/controls/color.h"

// Return a lighter or darker shade. `luminance` is the change of lightness, in steps of 1/240.
TColor GetHighLightColor(TColor color, int luminance);
TColor GetShadowColor(TColor color, int luminance);

// Returns a name such as "red", or "#FF0102" for a colour without a name.
QString ColorToWebColorName(TColor color);
TColor WebColorNameToColor(const QString& name);  // both raise "Invalid Color string"
TColor WebColorStrToColor(const QString& text);   // accepts "FF0102" or "#FF0102"
