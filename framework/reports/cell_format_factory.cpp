/*
 * Turns a cell format into a JSON object with one entry for each field of TCellFormat. Colours and
 * alignments are written as their plain numbers.
 */
#include "framework/reports/cell_format_factory.h"

#include "framework/reports/cell_format.h"
#include "platform/services/json.h"

Json TCellFormatFactory::ToJson(const TCellFormat& format) {
    // The object keeps the order of this list, so moving a line changes the output. A field added
    // to TCellFormat has to be added here by hand.
    return {{"fAlignHorizontal", format.AlignHorizontal},
            {"fWordWrap", format.WordWrap},
            {"fAlignVertical", format.AlignVertical},
            {"fFontName", format.FontName},
            {"fFontCharSet", format.FontCharSet},
            {"fFontSize", format.FontSize},
            {"fFontBold", format.FontBold},
            {"fFontItalic", format.FontItalic},
            {"fFontUnderline", format.FontUnderline},
            {"fFontStrikeout", format.FontStrikeout},
            {"fFontColor", format.FontColor},
            {"fPatternStyle", format.PatternStyle},
            {"fPatternFG", format.PatternFG},
            {"fPatternBG", format.PatternBG},
            {"fProtectionLocked", format.ProtectionLocked},
            {"fProtectionHidden", format.ProtectionHidden},
            {"fValidationText", format.ValidationText}};
}
