/*
 * Gives equal styles of a workbook one shared id, so that a cell can refer to its look by a
 * number.
 */
#include "platform/workbook/cell_style.h"

// Not all fields are hashed. Styles that differ only in others, such as borders, get the same hash
// and are told apart by operator==.
size_t qHash(const CellStyle& style, size_t seed) {
    const CellFont& font = style.font;
    return qHashMulti(seed, font.name, font.size, font.bold, font.color, style.numberFormat, int(style.horizontal),
                      style.background, style.patternColor);
}

StyleId CellStyles::IdOf(const CellStyle& style) {
    if (const auto found = ids_.constFind(style); found != ids_.cend()) return *found;
    styles_.push_back(style);
    // The id is the position in `styles_`, so styles must not be removed or reordered.
    return *ids_.insert(style, StyleId(styles_.size() - 1));
}

StyleId CellStyles::WithNumberFormat(StyleId id, const QString& code) {
    const std::pair key(id, code);
    if (const auto found = withFormat_.constFind(key); found != withFormat_.cend()) return *found;
    CellStyle style = styles_[id];
    style.numberFormat = code;
    return *withFormat_.insert(key, IdOf(style));
}
