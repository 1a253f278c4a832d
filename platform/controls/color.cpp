/*
 * Converts colours between their number, the RGB value on the screen and the text used in form
 * resources. Numbers below zero stand for colours of the program's look and are looked up in the
 * palette at each call, so results can change with it. One table of names serves both directions
 * of the text conversion, and a static object registers these for TColor at program start.
 */
#include "platform/controls/color.h"

#include <QApplication>
#include <QPalette>

#include "platform/components/form_reader.h"

namespace {

struct NamedColor {
    QStringView name;
    TColor color;
};
#define NAMED(color) \
    { u## #color, color }
constexpr NamedColor Names[] = {
    NAMED(clBlack),      NAMED(clMaroon),    NAMED(clGreen),         NAMED(clOlive),         NAMED(clNavy),
    NAMED(clPurple),     NAMED(clTeal),      NAMED(clGray),          NAMED(clSilver),        NAMED(clRed),
    NAMED(clLime),       NAMED(clYellow),    NAMED(clBlue),          NAMED(clFuchsia),       NAMED(clAqua),
    NAMED(clWhite),      NAMED(clNone),      NAMED(clDefault),       NAMED(clActiveCaption), NAMED(clWindow),
    NAMED(clWindowText), NAMED(clHighlight), NAMED(clHighlightText), NAMED(clBtnFace),       NAMED(clBtnShadow),
    NAMED(clGrayText),   NAMED(clBtnText),   NAMED(clInfoText),      NAMED(clInfoBk),
};
#undef NAMED

QColor FindLookColor(TColor color) {
    const QPalette palette = QApplication::palette();
    switch (color) {
        case clActiveCaption:
        case clHighlight: return palette.color(QPalette::Highlight);
        case clWindow: return palette.color(QPalette::Base);
        case clHighlightText: return palette.color(QPalette::HighlightedText);
        case clBtnFace: return palette.color(QPalette::Window);
        case clBtnShadow: return palette.color(QPalette::Mid);
        case clGrayText: return palette.color(QPalette::Disabled, QPalette::Text);
        case clInfoText: return palette.color(QPalette::ToolTipText);
        case clInfoBk: return palette.color(QPalette::ToolTipBase);
        // Covers clWindowText and clBtnText, and also negative numbers without a name.
        default: return palette.color(QPalette::WindowText);
    }
}

// Lets form resources use the names of colours.
const struct ColorNames {
    ColorNames() {
        SetNumberNames(u"TColor"_s, {.find = [](QStringView name) { return TextToColor(name); },
                                     .nameOf = [](qint64 color) { return ColorToText(TColor(color)); }});
    }
} colorNames;

}  // namespace

// The look's colours have 0xFF as top byte, which makes them negative. Otherwise the lowest byte
// is red: clMaroon, 0x000080, gives red 128. The top byte is ignored, so clNone comes out white
// and clDefault black.
unsigned ColorToRgb(TColor color) {
    if (color < 0) return FindLookColor(color).rgb();
    return qRgb(color & 0xFF, color >> 8 & 0xFF, color >> 16 & 0xFF);
}

TColor RgbToColor(unsigned rgb) { return qRed(rgb) | qGreen(rgb) << 8 | qBlue(rgb) << 16; }

QString ColorToText(TColor color) {
    for (const NamedColor& named : Names)
        if (named.color == color) return named.name.toString();
    // Unsigned, so that a negative number gives eight hex digits instead of a minus sign.
    return u'$' + QString::number(unsigned(color), 16).toUpper().rightJustified(8, u'0');
}

std::optional<TColor> TextToColor(QStringView text) {
    for (const NamedColor& named : Names)
        if (SameName(named.name, text)) return named.color;
    if (!text.startsWith(u'$')) return std::nullopt;
    bool valid = false;
    // Read as unsigned because "$FF000005" exceeds the range of int; the conversion then gives the
    // negative clWindow. A lone "$" or a number over 32 bits is invalid.
    const uint number = text.mid(1).toUInt(&valid, 16);
    return valid ? std::optional<TColor>(int(number)) : std::nullopt;
}
