/*
 * Measures the room that cell texts need and builds the fonts for measuring and drawing. For
 * widths, NeededWidths passes over the cells once and feeds each to a collector for its column and
 * style; the largest result of a column's collectors is its width. NeededHeight works on one row
 * and wraps texts at the present column widths, so set the widths before asking for heights.
 */
#include "platform/workbook/cell_metrics.h"

#include <QFontMetricsF>
#include <cmath>

#include "platform/workbook/cell_text.h"
#include "platform/workbook/number_format.h"

namespace {

constexpr int Slack = 2;  // extra width, since letters don't grow evenly with the zoom

// Finds the width of the longest text. A report has millions, and each exact measurement takes microseconds, so this
// adds up the widths of letters. Where possible, it formats only the lowest and the highest number.
class WidestText {
public:
    explicit WidestText(const CellStyle& style)
        : style_(style),
          metrics_(FontOf(style.font)),
          format_(style.numberFormat),
          growsWithNumber_(format_.GrowsWithNumber()) {}

    void Add(const CellValue& value) {
        if (!value.IsNumber()) return Add(ReadableText(value, style_));
        const double number = *value.AsNumber();
        if (!growsWithNumber_) return Add(format_.Write(number));
        // The first number becomes both the lowest and the highest.
        lowest_ = std::min(lowest_.value_or(number), number);
        highest_ = std::max(highest_.value_or(number), number);
    }

    // Call this after the last Add, because the two extreme numbers are formatted only here. Both
    // are needed: of -1000 and 5, the lowest has the longer text.
    int Width() {
        for (const auto& number : {lowest_, highest_})
            if (number) Add(format_.Write(*number));
        if (widest_.isEmpty()) return 0;
        // The sum of letter widths can differ from the width of the whole text, so the larger of
        // the two counts. A width of 40.2 becomes 41 + 6 + 2 = 49.
        return int(std::ceil(std::max(width_, metrics_.horizontalAdvance(widest_)))) + 2 * CellPadding + Slack;
    }

private:
    void Add(const QString& text) {
        double width = 0;
        for (const QChar letter : text) width += WidthOf(letter);
        // The first text is taken even if its width is 0, so that it still gets its padding.
        if (width <= width_ && !widest_.isEmpty()) return;
        width_ = width;
        widest_ = text;
    }

    double WidthOf(QChar letter) {
        // A new letter is inserted with width 0 and measured at once; later ones come from the
        // map.
        const auto [entry, isNew] = letters_.try_emplace(letter.unicode());
        if (isNew) entry->second = metrics_.horizontalAdvance(letter);
        return entry->second;
    }

    // Only a reference, so the style must outlive this object.
    const CellStyle& style_;
    QFontMetricsF metrics_;
    NumberFormat format_;
    bool growsWithNumber_;
    std::unordered_map<char16_t, double> letters_;
    std::optional<double> lowest_, highest_;
    QString widest_;
    double width_ = 0;
};

}  // namespace

QFont FontOf(const CellFont& font, int zoom) {
    constexpr int largest = 409;
    QFont drawn(font.name);
    // The size is limited before the zoom is applied, and fractions are kept: 10 points at zoom 75
    // give 7.5.
    drawn.setPointSizeF(std::clamp(font.size, 1, largest) * zoom / double(NaturalZoom));
    drawn.setBold(font.bold);
    drawn.setItalic(font.italic);
    drawn.setUnderline(font.underline);
    drawn.setStrikeOut(font.strikeOut);
    return drawn;
}

double LetterWidth(const CellFont& font) { return std::max(QFontMetricsF(FontOf(font)).horizontalAdvance(u'0'), 1.0); }

bool Wraps(const CellStyle& style) {
    return style.wordWrap || style.horizontal == HorizontalAlignment::Justify ||
           style.horizontal == HorizontalAlignment::Distributed;
}

std::vector<int> NeededWidths(const Worksheet& sheet, const CellArea& area) {
    // Styles are kept apart because a collector works with one font and one number format.
    std::vector<std::map<StyleId, WidestText>> columns(size_t(sheet.Count(Axis::Columns)));
    sheet.ForEachCell(area, [&](CellPosition, const SheetCell& cell) {
        columns[cell.column].try_emplace(cell.style, sheet.StyleOf(cell)).first->second.Add(sheet.ValueOf(cell));
    });
    std::vector<int> widths;
    for (auto& column : columns) {
        widths.push_back(0);
        for (auto& [style, widest] : column) widths.back() = std::max(widths.back(), widest.Width());
    }
    return widths;
}

int NeededHeight(const Worksheet& sheet, int row) {
    const int usualSize = CellFont().size;
    int height = Worksheet::UsualSize(Axis::Rows);
    for (const SheetCell& cell : sheet.CellsOfRow(row)) {
        const CellStyle& style = sheet.StyleOf(cell);
        // Small letters on a single line fit into the usual height, so these cells are skipped
        // before a font is built.
        if (cell.IsBlank() || (style.font.size <= usualSize && !Wraps(style))) continue;
        const QFontMetrics metrics(FontOf(style.font));
        // The height of 0 is no limit, since boundingRect extends downwards as far as the wrapped
        // text needs. A column of 80 pixels leaves 74 for the text, and a very narrow one at least
        // 1.
        const QRect room(0, 0, std::max(sheet.SizeOf(Axis::Columns, cell.column) - 2 * CellPadding, 1), 0);
        // Without wrapping the value stays blank, which selects the height of a single line below.
        const CellValue value = Wraps(style) ? sheet.ValueOf(cell) : CellValue();
        const int text =
            value.IsText() ? metrics.boundingRect(room, Qt::TextWordWrap, value.AsText()).height() : metrics.height();
        height = std::max(height, text + CellPadding);
    }
    return std::min(height, Worksheet::LargestSize(Axis::Rows));
}
