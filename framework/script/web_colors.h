#pragma once

#include "platform/controls/color.h"

// Shades: the lightness moves by so many of 240 steps.
TColor GetHighLightColor(TColor color, int luminance);
TColor GetShadowColor(TColor color, int luminance);

// "red", or "#FF0102" for a colour without a name.
QString ColorToWebColorName(TColor color);
TColor WebColorNameToColor(const QString& name);  // raises "Invalid Color string", as the next
TColor WebColorStrToColor(const QString& text);   // "FF0102" or "#FF0102"
