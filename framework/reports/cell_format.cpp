/*
 * Builds the default cell format: general and bottom alignment, Arial 10 with the Turkish
 * character set, white background, locked. Fields not set here keep their class defaults, such as
 * black text.
 */
#include "framework/reports/cell_format.h"

#include "moc_cell_format.cpp"

std::unique_ptr<TCellFormat> TCellFormat::DefaultCellFormat() {
    constexpr int general = 1;
    constexpr int bottom = 3;
    constexpr int turkish = 162;
    auto format = std::make_unique<TCellFormat>();
    format->AlignHorizontal = general;
    format->AlignVertical = bottom;
    format->FontName = u"Arial"_s;
    format->FontCharSet = turkish;
    format->FontSize = 10;
    format->PatternBG = clWhite;
    format->ProtectionLocked = true;
    return format;
}
