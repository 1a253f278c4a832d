#pragma once

#include <optional>

#include "platform/runtime/text.h"

// A colour as 0x00BBGGRR (blue, green, red), or the number of a colour that the program's look defines, such as
// clWindow.
using TColor = int;

constexpr TColor clBlack = 0x000000;
constexpr TColor clMaroon = 0x000080;
constexpr TColor clGreen = 0x008000;
constexpr TColor clOlive = 0x008080;
constexpr TColor clNavy = 0x800000;
constexpr TColor clPurple = 0x800080;
constexpr TColor clTeal = 0x808000;
constexpr TColor clGray = 0x808080;
constexpr TColor clSilver = 0xC0C0C0;
constexpr TColor clRed = 0x0000FF;
constexpr TColor clLime = 0x00FF00;
constexpr TColor clYellow = 0x00FFFF;
constexpr TColor clBlue = 0xFF0000;
constexpr TColor clFuchsia = 0xFF00FF;
constexpr TColor clAqua = 0xFFFF00;
constexpr TColor clWhite = 0xFFFFFF;
constexpr TColor clNone = 0x1FFFFFFF;
constexpr TColor clDefault = 0x20000000;

constexpr TColor clActiveCaption = int(0xFF000002);
constexpr TColor clWindow = int(0xFF000005);
constexpr TColor clWindowText = int(0xFF000008);
constexpr TColor clHighlight = int(0xFF00000D);
constexpr TColor clHighlightText = int(0xFF00000E);
constexpr TColor clBtnFace = int(0xFF00000F);
constexpr TColor clBtnShadow = int(0xFF000010);
constexpr TColor clGrayText = int(0xFF000011);
constexpr TColor clBtnText = int(0xFF000012);
constexpr TColor clInfoText = int(0xFF000017);
constexpr TColor clInfoBk = int(0xFF000018);

// Returns the colour as it is shown at the moment, as 0xFFRRGGBB.
unsigned ColorToRgb(TColor color);
TColor RgbToColor(unsigned rgb);

// "clBtnFace", or "$00BBGGRR" for a colour without a name.
QString ColorToText(TColor color);
std::optional<TColor> TextToColor(QStringView text);
