/*
 * Splits the codes of a page header or footer into left, center and right lines and places them on
 * a page. The constructor reads the codes once, replaces fields such as the page number with the
 * given values and stores each line with its font. Height and AddTo then work from these lines,
 * using the line height of each font.
 */
#include "platform/workbook/header_sections.h"

namespace {

// The values index the sections, widths, positions and alignments, and must match the order of the
// letters L, C and R in the constructor.
enum Section { Left, Center, Right };

constexpr int LargestSize = 99;

// If the code at `place` changes the font, applies it, moves `place` to the code's last character and returns true.
bool ApplyFontCode(QStringView codes, qsizetype& place, PageFont& font) {
    switch (codes[place].toUpper().unicode()) {
        case u'B': font.bold = !font.bold; return true;
        case u'I': font.italic = !font.italic; return true;
        case u'U': font.underline = !font.underline; return true;
        case u'S': font.strikeOut = !font.strikeOut; return true;
        case u'"': {
            const qsizetype end = codes.indexOf(u'"', place + 1);
            if (end < 0) return false;
            // Only the part before the comma is the font's name. What follows it is skipped.
            font.name = codes.sliced(place + 1, end - place - 1).split(u',').front().toString();
            place = end;
            return true;
        }
    }
    if (!codes[place].isDigit()) return false;
    int size = codes[place].digitValue();
    // A size has at most two digits, so &123 sets size 12 and leaves the 3 as text.
    if (place + 1 < codes.size() && codes[place + 1].isDigit()) size = size * 10 + codes[++place].digitValue();
    font.size = std::clamp(size, 1, LargestSize);
    return true;
}

QString ValueOf(QChar code, const HeaderSections::Values& values) {
    switch (code.toUpper().unicode()) {
        case u'P': return QString::number(values.page);
        case u'N': return QString::number(values.pages);
        case u'D': return values.date;
        case u'T': return values.time;
        case u'F': return values.title;
        case u'A': return values.sheet;
        case u'&': return u"&"_s;
        default: return u"&"_s + code;
    }
}

}  // namespace

HeaderSections::HeaderSections(QStringView codes, const Values& values) {
    // Text before the first section code belongs to the center.
    Section section = Center;
    Line line;
    // The font stays for the next line of the section, while the text starts empty. A line has one
    // font, so the last code within it applies to all of its text.
    const auto endLine = [&] { sections_[section].push_back({std::exchange(line.text, {}).trimmed(), line.font}); };
    for (qsizetype i = 0; i < codes.size(); ++i) {
        if (codes[i] == u'\n') {
            endLine();
        } else if (codes[i] != u'&' || i + 1 == codes.size()) {
            line.text += codes[i];
        } else if (const qsizetype next = QStringView(u"LCR").indexOf(codes[++i].toUpper()); next >= 0) {
            // Text still pending belongs to the old section and must be stored before the switch.
            // The new section then starts with the default font.
            if (!line.text.trimmed().isEmpty()) endLine();
            section = Section(next);
            line = {};
        } else if (!ApplyFontCode(codes, i, line.font)) {
            // Here `i` is already at the character after the &. An unknown code is kept as it was
            // written.
            line.text += ValueOf(codes[i], values);
        }
    }
    endLine();
    // Blank lines at the end would only add height, while those above a text keep their place.
    for (std::vector<Line>& lines : sections_)
        while (!lines.empty() && lines.back().text.isEmpty()) lines.pop_back();
}

double HeaderSections::Height() const {
    double highest = 0;
    for (const std::vector<Line>& lines : sections_) {
        double height = 0;
        for (const Line& line : lines) height += line.font.LineHeight();
        highest = std::max(highest, height);
    }
    return highest;
}

// The three sections of a line share its width, so a long company name and a long title don't overlap.
void HeaderSections::AddTo(Page& page, const QRectF& place) const {
    constexpr double gap = 8;
    constexpr int alignments[] = {Qt::AlignLeft, Qt::AlignHCenter, Qt::AlignRight};
    // Each section has its own top, because lines in different fonts differ in height.
    std::array<double, 3> tops = {place.top(), place.top(), place.top()};
    for (size_t row = 0; row < std::ranges::max(sections_, {}, &std::vector<Line>::size).size(); ++row) {
        std::array<double, 3> widths = {};
        for (const Section section : {Left, Center, Right})
            if (const auto& lines = sections_[section]; row < lines.size() && !lines[row].text.isEmpty())
                widths[section] = TextWidth(lines[row].text, lines[row].font) + gap;
        // If the texts need 300, 100 and 100 in a place 400 wide, the factor is 0.8 and they get
        // 240, 80 and 80. The lower bound `gap` avoids a division by zero when the row has no
        // text.
        const double shrink =
            std::min(place.width() / std::max(widths[Left] + widths[Center] + widths[Right], gap), 1.0);
        for (double& width : widths) width *= shrink;
        // The center moves left if it would reach into the right section, and below it moves right
        // if the left section needs the room.
        const double middle =
            std::min((place.width() - widths[Center]) / 2, place.width() - widths[Right] - widths[Center]);
        const std::array<double, 3> lefts = {0, std::max(middle, widths[Left]), place.width() - widths[Right]};
        for (const Section section : {Left, Center, Right}) {
            if (row >= sections_[section].size()) continue;
            const Line& line = sections_[section][row];
            QRectF room(place.left() + lefts[section], tops[section], widths[section], line.font.LineHeight());
            tops[section] = room.bottom();
            if (line.text.isEmpty()) continue;
            // Half a gap is taken off each side that faces another section, so neighboring texts
            // stay a whole, possibly shrunken gap apart.
            room.adjust(section == Left ? 0 : gap * shrink / 2, 0, section == Right ? 0 : -gap * shrink / 2, 0);
            page.texts.push_back({room, line.text, line.font, alignments[section] | Qt::AlignVCenter});
        }
    }
}
