/*
 * Turns the style tables of an XLSX style sheet into ids of a CellStyles. ReadXlsxStyles first
 * gathers the number formats, fonts, fills and borders, then walks the xf entries of cellXfs,
 * which refer to those parts by number. The helpers translate one part each and fall back to a
 * default where a node, an attribute or a known word is missing, so an incomplete entry still
 * gives a style. The position of an id in the result is the number that cells use for it.
 */
#include "platform/workbook/xlsx_styles.h"

#include <map>

#include "platform/runtime/number_text.h"

namespace {

constexpr size_t MostStyles = 65'536;  // limit of the file format
constexpr qsizetype LongestCode = 255;

QString TextOf(pugi::xml_attribute attribute) { return QString::fromUtf8(attribute.value()).left(LongestCode); }
// An element without `val` counts as on: a bare `b` means bold, `val="0"` turns it off, and a
// missing element is off.
bool IsOn(pugi::xml_node flag) { return flag && flag.attribute("val").as_bool(true); }

// Colours of a theme or a palette aren't looked up: for them it returns `otherwise`.
TColor ColorOf(pugi::xml_node color, TColor otherwise) {
    bool isGiven = false;
    const unsigned rgb = TextOf(color.attribute("rgb")).toUInt(&isGiven, 16);
    return isGiven ? RgbToColor(rgb) : otherwise;
}

// The position of the word in `names` becomes the value, so a list must keep the order of the
// enumerators or pattern numbers: "center" is third in the horizontal list and gives 2. A missing
// attribute reads as an empty text and gives `otherwise`.
template <class Value>
Value ParseChoice(pugi::xml_attribute attribute, std::initializer_list<std::string_view> names, Value otherwise) {
    const auto found = std::ranges::find(names, std::string_view(attribute.value()));
    return found == names.end() ? otherwise : Value(found - names.begin());
}

// Also takes the empty node that an unknown font number gives: name, size and charset then keep
// the defaults of CellFont, the flags are off and the colour is black.
CellFont FontOf(pugi::xml_node node) {
    CellFont font;
    if (const QString name = TextOf(node.child("name").attribute("val")); !name.isEmpty()) font.name = name;
    // Sizes are whole numbers here, so 10.5 becomes 11. A size outside the range leaves the
    // default.
    if (const double size = node.child("sz").attribute("val").as_double(); size >= 1 && size <= 409)
        font.size = qRound(size);
    font.bold = IsOn(node.child("b"));
    font.italic = IsOn(node.child("i"));
    font.strikeOut = IsOn(node.child("strike"));
    // A `u` without `val` is an underline too, and double or other kinds end up as the same flag.
    font.underline = node.child("u") && TextOf(node.child("u").attribute("val")) != u"none";
    font.color = ColorOf(node.child("color"), clBlack);
    font.charSet = node.child("charset").attribute("val").as_int(font.charSet);
    return font;
}

void ReadFill(CellStyle& style, pugi::xml_node fill) {
    const pugi::xml_node pattern = fill.child("patternFill");
    style.pattern =
        ParseChoice(pattern.attribute("patternType"),
                    {"none", "solid", "mediumGray", "darkGray", "lightGray", "darkHorizontal", "darkVertical",
                     "darkDown", "darkUp", "darkGrid", "darkTrellis", "lightHorizontal", "lightVertical", "lightDown",
                     "lightUp", "lightGrid", "lightTrellis", "gray125", "gray0625"},
                    0);
    // In a solid fill, pattern 1, the foreground is the colour that shows, so the background is
    // read only from pattern 2 on.
    if (style.pattern > 0) style.patternColor = ColorOf(pattern.child("fgColor"), clNone);
    if (style.pattern > 1) style.background = ColorOf(pattern.child("bgColor"), clNone);
}

void ReadBorders(CellStyle& style, pugi::xml_node border) {
    // `side` is the index into this list, so the order must match CellSide. A line style missing
    // from the list below, such as "dashDot", becomes a thin line instead of disappearing.
    constexpr const char* names[] = {"left", "right", "top", "bottom"};
    for (const CellSide side : CellSides)
        if (const pugi::xml_node line = border.child(names[side]); line.attribute("style"))
            style.borders[side] = {
                ParseChoice(line.attribute("style"),
                            {"none", "thin", "medium", "dashed", "dotted", "thick", "double", "hair"}, LineStyle::Thin),
                ColorOf(line.child("color"), clBlack)};
}

// The number formats that a file refers to by their number, without containing their codes.
std::map<int, QString> BuiltInFormats() {
    const QString date = ProcessFormat().shortDateFormat;
    return {{1, u"0"_s},
            {2, u"0.00"_s},
            {3, u"#,##0"_s},
            {4, u"#,##0.00"_s},
            {9, u"0%"_s},
            {10, u"0.00%"_s},
            {14, date},
            {15, u"d-mmm-yy"_s},
            {16, u"d-mmm"_s},
            {17, u"mmm-yy"_s},
            {18, u"h:mm"_s},
            {19, u"h:mm:ss"_s},
            {20, u"h:mm"_s},
            {21, u"h:mm:ss"_s},
            {22, date + u" h:mm"_s},
            {37, u"#,##0;(#,##0)"_s},
            {38, u"#,##0;[Red](#,##0)"_s},
            {39, u"#,##0.00;(#,##0.00)"_s},
            {40, u"#,##0.00;[Red](#,##0.00)"_s},
            {49, u"@"_s}};
}

// Finds nodes by their number. An unknown number gives an empty node.
class NumberedNodes {
public:
    NumberedNodes(pugi::xml_node list, const char* name) {
        for (const pugi::xml_node node : list.children(name)) nodes_.push_back(node);
    }
    pugi::xml_node operator[](pugi::xml_attribute number) const {
        // A missing attribute counts as 0 and gives the first node.
        return number.as_uint() < nodes_.size() ? nodes_[number.as_uint()] : pugi::xml_node();
    }

private:
    std::vector<pugi::xml_node> nodes_;
};

}  // namespace

std::vector<StyleId> ReadXlsxStyles(pugi::xml_node styleSheet, CellStyles& styles) {
    // The file's own codes are laid over the built-in ones and win where both use a number.
    std::map<int, QString> formats = BuiltInFormats();
    for (const pugi::xml_node format : styleSheet.child("numFmts").children("numFmt"))
        formats[format.attribute("numFmtId").as_int()] = TextOf(format.attribute("formatCode"));
    const NumberedNodes fonts(styleSheet.child("fonts"), "font"), fills(styleSheet.child("fills"), "fill"),
        borders(styleSheet.child("borders"), "border");

    std::vector<StyleId> ids;
    for (const pugi::xml_node node : styleSheet.child("cellXfs").children("xf")) {
        if (ids.size() == MostStyles) break;
        // For an unknown format number operator[] adds an empty code, which is also how General is
        // stored.
        CellStyle style{.font = FontOf(fonts[node.attribute("fontId")]),
                        .numberFormat = formats[node.attribute("numFmtId").as_int()]};
        if (SameName(style.numberFormat, u"General")) style.numberFormat.clear();
        ReadFill(style, fills[node.attribute("fillId")]);
        ReadBorders(style, borders[node.attribute("borderId")]);
        const pugi::xml_node alignment = node.child("alignment");
        style.horizontal =
            ParseChoice(alignment.attribute("horizontal"),
                        {"general", "left", "center", "right", "fill", "justify", "distributed"}, style.horizontal);
        style.vertical = ParseChoice(alignment.attribute("vertical"),
                                     {"top", "center", "bottom", "justify", "distributed"}, style.vertical);
        style.wordWrap = alignment.attribute("wrapText").as_bool();
        style.shrinksToFit = alignment.attribute("shrinkToFit").as_bool();
        // Without a protection entry a cell is locked and its formula visible.
        style.locked = node.child("protection").attribute("locked").as_bool(true);
        style.formulaHidden = node.child("protection").attribute("hidden").as_bool();
        // Add exactly one id for each xf, or the later positions would no longer match the cells'
        // numbers.
        ids.push_back(styles.IdOf(style));
    }
    if (ids.empty()) ids.push_back(PlainStyle);
    return ids;
}
