/*
 * Translates the texts of a header into spreadsheet codes such as "&P" or "&B". HeaderOptions
 * pairs localized names with codes, TranslatePlaceholders replaces names in braces within a
 * running text, and GridToHeaderCode assembles the cells of a grid.
 */
#include "framework/reports/header_grid.h"

#include "framework/foundation/messages.h"

namespace {

constexpr int FirstOptionText = 137;
constexpr int FirstFontCodeText = 143;
constexpr qsizetype MaxFontCodeNameLength = 15;

// Courier in size 10 and bold becomes &"Courier"&10&B.
QString FontCodes(const PageFont& font) {
    QString codes = u"&\"%1\"&%2"_s.arg(font.name, QString::number(font.size));
    if (font.bold) codes += u"&B"_s;
    if (font.italic) codes += u"&I"_s;
    if (font.underline) codes += u"&U"_s;
    if (font.strikeOut) codes += u"&S"_s;
    return codes;
}

}  // namespace

HeaderOptions::HeaderOptions() {
    // The text number follows from the position, from 137 for "P" to 142 for "A", so the order of
    // the letters must match that of the texts.
    for (const QChar letter : QStringView(u"PNDTFA"))
        All.push_back({GetIdText(-(FirstOptionText + int(All.size()))), u"&"_s + letter});
}

const HeaderOptions::Option* HeaderOptions::Find(const QString& name) const {
    const auto found = std::ranges::find(All, name, &Option::name);
    return found == All.end() ? nullptr : &*found;
}

std::optional<QString> HeaderOptions::FindCode(const QString& placeholder) const {
    // Takes off the braces, so `placeholder` must include both.
    const QString inner = placeholder.sliced(1).chopped(1);
    // The position among the placeholders serves as the index into All, so both must be in the
    // same order.
    if (const auto* button = std::ranges::find(Placeholders, placeholder); button != std::end(Placeholders))
        return All[size_t(button - Placeholders)].code;
    for (const QString& name : {placeholder, inner})
        if (const Option* const option = Find(name)) return option->code;
    constexpr QStringView styles = u"BIUS";
    const auto nameOf = [](qsizetype code) {
        // Names are compared after being cut to this length, so a longer text matches only in its
        // shortened form.
        return GetIdText(-(FirstFontCodeText + int(code))).left(MaxFontCodeNameLength);
    };
    for (qsizetype code = 0; code < styles.size(); ++code)
        if (inner == nameOf(code)) return u"&"_s + styles[code];
    // These two carry a value after the name. If the text for the size were "Size", "{Size 12}"
    // would give "&12".
    for (const QString& name : {nameOf(styles.size()), nameOf(styles.size() + 1)})  // font size, font name
        if (inner.startsWith(name)) return u'&' + inner.sliced(name.size()).trimmed();
    return std::nullopt;
}

QString HeaderOptions::TranslatePlaceholders(QString text,
                                             const std::function<bool(const QString&)>& keepsUnknown) const {
    for (qsizetype start = 0; (start = text.indexOf(u'{', start)) >= 0;) {
        const qsizetype end = text.indexOf(u'}', start);
        if (end < 0) break;
        const QString placeholder = text.sliced(start, end - start + 1);
        std::optional<QString> code = FindCode(placeholder);
        // An unknown placeholder either loses just its braces or disappears entirely.
        if (!code) code = keepsUnknown(placeholder) ? placeholder.sliced(1).chopped(1) : QString();
        text.replace(start, placeholder.size(), *code);
        // Skips the inserted code, so that braces in it aren't translated again.
        start += code->size();
    }
    return text;
}

QString GridToHeaderCode(const HeaderGrid& grid, const HeaderOptions& options) {
    constexpr QStringView positions[] = {u" &L ", u" &C ", u" &R "};
    QString codes;
    for (const auto& row : grid.cells) {
        for (size_t column = 0; column < row.size(); ++column) {
            if (row[column].isEmpty()) continue;
            const HeaderOptions::Option* const option = options.Find(row[column]);
            // The column selects left, centre or right, and also the font, which all rows of that
            // column share. A text that isn't the name of an option is taken literally.
            codes += positions[column].toString() + (option ? option->code : row[column]) +
                     FontCodes(grid.fonts[column]) + u"\r\n"_s;
        }
    }
    return codes;
}
