/*
 * Cuts sheets into printed pages and builds a page on request. A Layout first finds the room for
 * cells on the paper, measures rows and columns in points, and settles on one scale at which they
 * are divided into pages. Building a page then only looks up its lines, places their edges on the
 * paper and adds texts, borders, grid, headings, header and footer. Sizes are kept unscaled and
 * multiplied by the scale when lines are placed. Layouts refer to the workbook's sheets, so
 * SheetPages checks that these still exist before it asks one for a page.
 */
#include "platform/workbook/sheet_pages.h"

#include <numeric>

#include "platform/runtime/clock.h"
#include "platform/runtime/date_time.h"
#include "platform/workbook/cell_look.h"
#include "platform/workbook/cell_metrics.h"
#include "platform/workbook/cell_text.h"
#include "platform/workbook/number_format.h"

namespace {

// There are 96 pixels but 72 points to an inch, so a column of 64 pixels is 48 points wide.
constexpr double PointsPerPixel = 0.75;
constexpr double Padding = CellPadding * PointsPerPixel;
constexpr double SmallestScale = 0.1;
constexpr double HeaderInset = 0.35 * PointsPerInch;  // printers don't reach the edge of the paper
constexpr double HeaderGap = 6;
constexpr double RowHeadingWidth = 36;
constexpr double ColumnHeadingHeight = 13;
// Sums of scaled sizes may miss an exact fit by a tiny fraction. Without this tolerance, in
// points, a line that just fits could move to the next page.
constexpr double RoundingTolerance = 0.01;

// The size is limited before scaling, so the scaled font may well be smaller than one point.
PageFont FontOnPaper(const CellFont& font, double scale = 1) {
    return {font.name, std::clamp(font.size, 1, 409) * scale, font.bold, font.italic, font.underline, font.strikeOut};
}

// The rows or the columns of a sheet, and how they are divided into pages.
struct Division {
    Axis axis;
    std::vector<double> sizes;  // points before scaling; 0 for a line that isn't printed
    PageSetup::Lines titles;
    std::set<int> linesWithOwnTitles;  // pages that start with these lines contain titles already
    std::vector<int> starts;           // the first line of each page

    double Total() const { return std::accumulate(sizes.begin(), sizes.end(), 0.0); }
    double SizeOf(PageSetup::Lines lines) const {
        double size = 0;
        for (int line = lines.first; line <= std::min(lines.last, int(sizes.size()) - 1); ++line)
            size += sizes[size_t(line)];
        return size;
    }
    int PageCount() const { return int(starts.size()); }

    // Titles that would fill more than half of each page aren't repeated. Of title columns, the first ones are still
    // repeated as far as they fit, since they name the rows.
    void DivideIntoPages(double room, const std::set<int>& breaks, PageSetup::Lines wantedTitles) {
        // Titles may be set up for more lines than the sheet has, so the last one is limited to an
        // existing line.
        titles = {wantedTitles.first, std::min(wantedTitles.last, int(sizes.size()) - 1)};
        double repeated = SizeOf(titles);
        // Columns are dropped from the end while at least one remains. With room for 400 points
        // and title columns of 90, 80 and 60, the sum of 230 exceeds 200, so the last is dropped
        // and 170 points are repeated. Title rows are repeated completely or not at all.
        for (; axis == Axis::Columns && repeated > room / 2 && titles.last > titles.first; --titles.last)
            repeated -= sizes[size_t(titles.last)];
        if (repeated > room / 2) titles = {};
        starts.clear();
        double left = 0;
        // This stays set until a printed line is reached. So the first printed line starts a page,
        // and a break at a hidden line takes effect at the next line that is printed.
        bool isBroken = true;
        for (int line = 0; line < int(sizes.size()); ++line) {
            isBroken = isBroken || breaks.contains(line);
            const double size = sizes[size_t(line)];
            if (size == 0) continue;
            // With room for 100 points and three lines of 40, the third no longer fits into the
            // remaining 20 and starts page two. A line larger than the whole room still gets a
            // page, and what remains is then negative, so the next line starts another.
            if (std::exchange(isBroken, false) || size > left + RoundingTolerance) {
                starts.push_back(line);
                left = room - (RepeatsTitles(line) ? repeated : 0);
            }
            left -= size;
        }
    }

    // A page that starts within or before the titles shows them as ordinary lines, so repeating
    // them would print them twice.
    bool RepeatsTitles(int start) const {
        return !titles.IsEmpty() && start > titles.last && !linesWithOwnTitles.contains(start);
    }

    // The result is in ascending order, because titles are only added in front of a later start.
    // PlacedLines::EdgesAround needs this order for its binary search.
    std::vector<int> LinesOfPage(int page) const {
        std::vector<int> lines;
        const auto add = [&](int first, int end) {
            for (int line = first; line < end; ++line)
                if (sizes[size_t(line)] > 0) lines.push_back(line);
        };
        const int start = starts[size_t(page)];
        if (RepeatsTitles(start)) add(titles.first, titles.last + 1);
        add(start, page + 1 < PageCount() ? starts[size_t(page) + 1] : int(sizes.size()));
        return lines;
    }
};

// The lines of one page, and the positions of their edges on the paper.
struct PlacedLines {
    std::vector<int> lines;
    std::vector<double> edges;  // one more than there are lines

    // Sizes of 20 and 30 points at a scale of 0.5 give the edges 0, 10 and 25. They start at zero
    // until MoveBy shifts them to their place on the paper.
    PlacedLines(const Division& division, int page, double scale) : lines(division.LinesOfPage(page)), edges{0} {
        for (const int line : lines) edges.push_back(edges.back() + division.sizes[size_t(line)] * scale);
    }
    void MoveBy(double distance) {
        for (double& edge : edges) edge += distance;
    }
    // The outer edges of those lines from `first` to `last` that are on the page.
    std::pair<double, double> EdgesAround(int first, int last) const {
        return {edges[size_t(std::ranges::lower_bound(lines, first) - lines.begin())],
                edges[size_t(std::ranges::upper_bound(lines, last) - lines.begin())]};
    }
};

}  // namespace

// The measured and divided form of one sheet. It keeps a reference to the sheet and reads the
// cells again for each page, so it must not be asked for a page after the sheet is gone.
class SheetPages::Layout {
public:
    Layout(const Worksheet& sheet, bool showsZeros)
        : sheet_(sheet),
          setup_(sheet.Setup),
          showsZeros_(showsZeros),
          paper_(setup_.landscape ? A4Portrait.transposed() : A4Portrait) {
        // The order matters: dividing needs the room in body_, the measured sizes and the lines
        // with their own titles, which decide how much room repeated titles take.
        PlaceBody();
        MeasureLines();
        FindOwnTitles();
        DivideIntoPages();
    }

    // If no row or no column is printed, the product is zero and the sheet has no pages.
    int PageCount() const { return rows_.PageCount() * columns_.PageCount(); }

    Page PageAt(int index, HeaderSections::Values values) const {
        // With 2 pages across and 3 down, index 3 is the second page across and the second down if
        // pages run from left to right. Otherwise it is the second across and the first down. The
        // index must be less than PageCount().
        const int across = setup_.leftToRight ? index % columns_.PageCount() : index / rows_.PageCount();
        const int down = setup_.leftToRight ? index / columns_.PageCount() : index % rows_.PageCount();
        PlacedLines columns(columns_, across, scale_);
        PlacedLines rows(rows_, down, scale_);
        // Lines that are larger than the room give no negative offset, so they begin at the edge
        // of the body.
        const auto spare = [](bool centers, double room, const PlacedLines& used) {
            return centers ? std::max(room - used.edges.back(), 0.0) / 2 : 0;
        };
        columns.MoveBy(body_.left() + spare(setup_.centersHorizontally, body_.width(), columns));
        rows.MoveBy(body_.top() + spare(setup_.centersVertically, body_.height(), rows));

        Page page{.size = paper_};
        // The grid needs the cell texts to know where to pause, but must not see the headings, so
        // it is added between them. Colors are removed before the header and footer are added, so
        // these are left as they are.
        AddCells(page, rows, columns);
        if (setup_.gridLines) AddGrid(page, rows, columns);
        AddHeadings(page, rows, columns);
        if (setup_.noColor) RemoveColors(page);
        values.sheet = sheet_.Name();
        const HeaderSections header(setup_.header, values), footer(setup_.footer, values);
        header.AddTo(page, {frame_.left(), HeaderInset, frame_.width(), header.Height()});
        footer.AddTo(page,
                     {frame_.left(), paper_.height() - HeaderInset - footer.Height(), frame_.width(), footer.Height()});
        return page;
    }

private:
    // However large margins and headers are, a fifth of the paper's width and height is left for the cells.
    void PlaceBody() {
        // The wider of the set margin and the room for the header text counts. A margin of 0.5
        // inches is 36 points, but a header 20 points high needs 25.2 + 20 + 6 = 51.2. Negative
        // margins count as zero. Two opposite margins of at most 40% leave the promised fifth.
        const auto margin = [](double inches, double side, const QString& codes = {}) {
            const double text = HeaderSections(codes, {}).Height();
            const double points = std::max(inches * PointsPerInch, text > 0 ? HeaderInset + text + HeaderGap : 0);
            return points > 0 ? std::min(points, side * 0.4) : 0;
        };
        frame_ = QRectF({}, paper_)
                     .adjusted(margin(setup_.leftMargin, paper_.width()),
                               margin(setup_.topMargin, paper_.height(), setup_.header),
                               -margin(setup_.rightMargin, paper_.width()),
                               -margin(setup_.bottomMargin, paper_.height(), setup_.footer));
        body_ = frame_.adjusted(setup_.rowHeadings ? RowHeadingWidth : 0,
                                setup_.columnHeadings ? ColumnHeadingHeight : 0, 0, 0);
    }

    // Columns are measured before rows, because the height of a row with wrapped text depends on
    // the column widths.
    void MeasureLines() {
        constexpr int narrowest = 2;  // in pixels; reports hide a column by making it even narrower
        for (int column = 0; column < sheet_.Count(Axis::Columns); ++column) {
            const int pixels = sheet_.Line(Axis::Columns, column).hidden ? 0 : sheet_.SizeOf(Axis::Columns, column);
            columns_.sizes.push_back(pixels < narrowest ? 0 : pixels * PointsPerPixel);
        }
        for (int row = 0; row < sheet_.Count(Axis::Rows); ++row) {
            const SheetLine line = sheet_.Line(Axis::Rows, row);
            // Only rows without a height of their own are measured by their contents. A set height
            // of 20 pixels becomes 15 points, even if the text needs more.
            rows_.sizes.push_back(line.hidden                         ? 0
                                  : line.size == SheetLine::UsualSize ? NeededHeight(row)
                                                                      : line.size * PointsPerPixel);
        }
    }

    // Takes the largest of the font heights and the wrapped text heights in the row, before
    // scaling.
    double NeededHeight(int row) const {
        double height = 0;
        for (const SheetCell& cell : sheet_.CellsOfRow(row)) {
            const CellStyle& style = sheet_.StyleOf(cell);
            height = std::max(height, PageFont::LineHeightOf(std::clamp(style.font.size, 1, 409)));
            // This is negative for a column that isn't printed, and its wrapped text is then left
            // out, or it would make the row very tall.
            const double width = columns_.sizes[cell.column] - 2 * Padding;
            if (const CellValue value = Wraps(style) ? sheet_.ValueOf(cell) : CellValue(); value.IsText() && width > 0)
                height = std::max(height, WrappedHeight(ReadableText(value, style), FontOnPaper(style.font), width));
        }
        // A row without cells is as high as a line in the font of its first column's style.
        return height > 0 ? height : FontOnPaper(sheet_.Style({row, 0}).font).LineHeight();
    }

    // Finds the pages on which the report itself writes the heading again, as at the beginning of the next company's
    // list. Titles aren't repeated there.
    void FindOwnTitles() {
        constexpr int linesAbove = 10;
        const int heading = setup_.TitleLines(Axis::Rows).last;
        // Only the last title row is compared, with the texts of all its columns.
        const QStringList titles = TextsOf(heading);
        // An empty heading would match any blank row, so pages after a break would wrongly lose
        // their titles.
        if (titles.join(QString()).isEmpty()) return;
        // The heading may follow up to ten rows below the break, for instance after a company's
        // name. Starting behind the heading row keeps it from matching itself. The break's row is
        // remembered, since RepeatsTitles asks for the line that starts a page.
        for (const int start : sheet_.RowBreaks)
            for (int row = std::max(start, heading + 1); row <= start + linesAbove; ++row)
                if (TextsOf(row) == titles) rows_.linesWithOwnTitles.insert(start);
    }

    // A negative row gives an empty list, which FindOwnTitles treats as having no titles.
    QStringList TextsOf(int row) const {
        QStringList texts;
        for (int column = 0; row >= 0 && column < sheet_.Count(Axis::Columns); ++column)
            texts += sheet_.Value({row, column}).AsText();
        return texts;
    }

    void DivideIntoPages() {
        // A setup scale of 85 becomes 0.85. Fitting to pages starts at 1, so it can only shrink a
        // sheet.
        scale_ = setup_.fitsToPages ? 1 : std::clamp(setup_.scale / 100.0, SmallestScale, 4.0);
        // This comes before the totals are used, because it may change column widths as well as
        // the scale.
        FitWideColumns();
        // Zero means that the number of pages in this direction isn't limited.
        const int wide = setup_.fitsToPages ? std::max(setup_.pagesWide, 0) : 0;
        // The report's own page breaks are kept, even if that gives more pages than pagesTall.
        const int tall = setup_.fitsToPages && setup_.pagesTall > 0
                             ? std::max(setup_.pagesTall, int(sheet_.RowBreaks.size()) + 1)
                             : 0;
        // This is a first estimate: 1,000 points of columns on one page with room for 500 give
        // 0.5. It ignores repeated titles and the space lost where a line doesn't fit, so the loop
        // below may have to shrink further.
        if (wide > 0 && columns_.Total() > 0) scale_ = std::min(scale_, wide * body_.width() / columns_.Total());
        if (tall > 0 && rows_.Total() > 0) scale_ = std::min(scale_, tall * body_.height() / rows_.Total());
        // If slightly smaller letters make all title columns fit into half a page, the scale is reduced, so that later
        // pages repeat all of them.
        constexpr double littleSmaller = 0.85;
        // With room for 500 points and title columns of 300, this is 0.83. A scale of 0.95 is then
        // lowered to 0.83, since 0.95 * 0.85 is less, while a scale of 1 stays. The lower limit of
        // 1 point avoids a division by zero without titles.
        const double roomForTitles =
            body_.width() / 2 / std::max(columns_.SizeOf(setup_.TitleLines(Axis::Columns)), 1.0);
        if (wide > 1 && roomForTitles > scale_ * littleSmaller) scale_ = std::min(scale_, roomForTitles);
        // Shrinks by 3% until the pages fit. Without limits the first pass is enough. At the
        // smallest scale the loop ends even if there are too many pages.
        for (constexpr double step = 0.97;; scale_ *= step) {
            scale_ = std::max(scale_, SmallestScale);
            // The sizes are unscaled, so the room is enlarged instead: 500 points at a scale of
            // 0.5 hold 1,000 points of columns.
            columns_.DivideIntoPages(body_.width() / scale_, {}, setup_.TitleLines(Axis::Columns));
            rows_.DivideIntoPages(body_.height() / scale_, sheet_.RowBreaks, setup_.TitleLines(Axis::Rows));
            const bool fits = (wide == 0 || columns_.PageCount() <= wide) && (tall == 0 || rows_.PageCount() <= tall);
            if (fits || scale_ == SmallestScale) break;
        }
        // A row higher than the page is cut to the page's height, which is known only with the
        // final scale. The starts stay valid, as no row after it shares its page.
        for (double& height : rows_.sizes) height = std::min(height, body_.height() / scale_);
    }

    // A page of a text report is a single column, which may be wider than the paper. All its lines must shrink equally,
    // or the parts of a frame would no longer meet.
    void FitWideColumns() {
        for (int column = 0; column < int(columns_.sizes.size()); ++column) {
            double& width = columns_.sizes[size_t(column)];
            // The scale may already have been lowered for an earlier column, so a later one is
            // compared at the reduced size.
            if (width * scale_ <= body_.width()) continue;
            double needed = 0;
            sheet_.ForEachCell(
                CellArea::OfLines(Axis::Columns, column, column), [&](CellPosition, const SheetCell& cell) {
                    const CellStyle& style = sheet_.StyleOf(cell);
                    // Wrapped texts adapt to the column, so they don't demand any width.
                    if (!Wraps(style))
                        needed = std::max(
                            needed, TextWidth(ReadableText(sheet_.ValueOf(cell), style), FontOnPaper(style.font)));
                });
            constexpr double widerOnPaper = 1.05;  // the screen rounds letter sizes, so texts may be wider on paper
            // Unused width is given up before anything shrinks. With room for 500 points at scale
            // 1, a column of 800 whose text needs 400 becomes 500 wide and the scale stays. If 600
            // are needed, it becomes 600 and the scale 0.83. The limits are in order because the
            // column is known to be wider than the room.
            width = std::clamp(needed + 3 * Padding, body_.width() / scale_, width * widerOnPaper);
            scale_ = std::min(scale_, body_.width() / width);
        }
    }

    // The grid is drawn below the borders, and doesn't cross a text that continues into the next cells.
    void AddGrid(Page& page, const PlacedLines& rows, const PlacedLines& columns) const {
        constexpr double width = 0.25;
        std::vector<PageLine> grid;
        for (const double y : rows.edges)
            grid.push_back({{columns.edges.front(), y, columns.edges.back(), y}, width, clGray});
        // AddCells adds texts row by row, so their upper edges ascend. The loop below relies on
        // this as it moves down along a vertical line.
        std::vector<QRectF> written;
        for (const PageText& text : page.texts) written.push_back(PrintedPartOf(text));
        for (const double x : columns.edges) {
            double top = rows.edges.front();
            for (const QRectF& text : written) {
                if (x <= text.left() || x >= text.right()) continue;
                // A line from 0 to 100 that meets a text from 40 to 55 is drawn from 0 to 40 and
                // from 55 to 100. The maximum below keeps the position from moving back up when
                // texts overlap in height.
                if (text.top() > top + RoundingTolerance) grid.push_back({{x, top, x, text.top()}, width, clGray});
                top = std::max(top, text.bottom());
            }
            if (top + RoundingTolerance < rows.edges.back())
                grid.push_back({{x, top, x, rows.edges.back()}, width, clGray});
        }
        page.lines.insert(page.lines.begin(), grid.begin(), grid.end());
    }

    static QRectF PrintedPartOf(const PageText& text) {
        // In a place 100 points wide, a text of 60 covers 40 to 100 if aligned right, 20 to 80 if
        // centered and otherwise 0 to 60. A text wider than its place counts as filling it.
        const double spare = std::max(text.place.width() - TextWidth(text.text, text.font), 0.0);
        const double before = text.alignment & Qt::AlignRight     ? spare
                              : text.alignment & Qt::AlignHCenter ? spare / 2
                                                                  : 0;
        return text.place.adjusted(before, 0, before - spare, 0);
    }

    void AddHeadings(Page& page, const PlacedLines& rows, const PlacedLines& columns) const {
        // Heading letters shrink with the sheet but don't grow with it, since the strips for
        // headings have a fixed size.
        const PageFont font{.size = 8 * std::min(scale_, 1.0)};
        const auto add = [&](const QRectF& place, const QString& text) {
            page.texts.push_back({place, text, font, Qt::AlignCenter});
            page.AddFrame(place, 0.25);
        };
        // Only printed lines are numbered, so the numbers skip hidden rows and match those of the
        // sheet, counted from one.
        for (size_t i = 0; setup_.rowHeadings && i < rows.lines.size(); ++i)
            add({columns.edges.front() - RowHeadingWidth, rows.edges[i], RowHeadingWidth,
                 rows.edges[i + 1] - rows.edges[i]},
                QString::number(rows.lines[i] + 1));
        for (size_t i = 0; setup_.columnHeadings && i < columns.lines.size(); ++i)
            add({columns.edges[i], rows.edges.front() - ColumnHeadingHeight, columns.edges[i + 1] - columns.edges[i],
                 ColumnHeadingHeight},
                ColumnLetters(columns.lines[i]));
    }

    static QRectF PlaceOf(const CellArea& area, const PlacedLines& rows, const PlacedLines& columns) {
        const auto [top, bottom] = rows.EdgesAround(area.first.row, area.last.row);
        const auto [left, right] = columns.EdgesAround(area.first.column, area.last.column);
        return {left, top, right - left, bottom - top};
    }

    void AddCells(Page& page, const PlacedLines& rows, const PlacedLines& columns) const {
        std::vector<CellArea> merged;
        // Only areas with some extent on this page are kept, so the search for each cell stays
        // short.
        for (const CellArea& area : sheet_.MergedAreas())
            if (!PlaceOf(area, rows, columns).isEmpty()) merged.push_back(area);
        const auto mergedAt = [&](CellPosition at) {
            const auto found = std::ranges::find_if(merged, [&](const CellArea& area) { return area.Contains(at); });
            return found == merged.end() ? nullptr : &*found;
        };
        for (const int row : rows.lines) {
            // This is indexed by the position on the page, not by the column number, as
            // FreeRoomAround expects. Cells of merged areas count as occupied even if empty, so no
            // neighbor's text runs into them.
            std::vector<bool> isOccupied;
            for (const int column : columns.lines)
                isOccupied.push_back(mergedAt({row, column}) || !IsEmpty({row, column}));
            for (size_t i = 0; i < columns.lines.size(); ++i) {
                const CellPosition at{row, columns.lines[i]};
                const CellArea* const area = mergedAt(at);
                // A merged area is drawn once, from its first cell; the others would only draw
                // over it.
                if (area && area->first != at) continue;
                const QRectF place = PlaceOf(area ? *area : CellArea::Of(at), rows, columns);
                const CellStyle& style = sheet_.Style(at);
                if (style.ShowsWhenEmpty()) {
                    std::ranges::copy(BackgroundOf(style, place), std::back_inserter(page.boxes));
                    std::ranges::copy(BordersOf(style, place), std::back_inserter(page.lines));
                }
                // Text in a merged area keeps to that area, while other text may use empty cells
                // beside it.
                if (!IsEmpty(at))
                    AddText(page, at, place, area ? place : FreeRoomAround(place, columns, isOccupied, i));
            }
        }
    }

    // A hidden zero counts as empty, so a neighbor's text may continue across it.
    bool IsEmpty(CellPosition at) const {
        const CellValue value = sheet_.Value(at);
        return value.IsBlank() || value == CellValue(QString()) || (!showsZeros_ && value == CellValue(0.0));
    }

    QRectF FreeRoomAround(QRectF place, const PlacedLines& columns, const std::vector<bool>& isOccupied,
                          size_t own) const {
        size_t first = own, end = own + 1;
        while (first > 0 && !isOccupied[first - 1]) --first;
        while (end < isOccupied.size() && !isOccupied[end]) ++end;
        place.setLeft(columns.edges[first]);
        // If no occupied cell follows on the page, text may run beyond the last column up to the
        // right end of the body.
        place.setRight(end == isOccupied.size() ? std::max(body_.right(), columns.edges[end]) : columns.edges[end]);
        return place;
    }

    void AddText(Page& page, CellPosition at, QRectF place, const QRectF& free) const {
        const CellValue value = sheet_.Value(at);
        const CellStyle& style = sheet_.Style(at);
        PageText text{.text = ReadableText(value, style),
                      .font = FontOnPaper(style.font, scale_),
                      .alignment = AlignmentOf(style, value),
                      .color = style.font.color,
                      .wraps = value.IsText() && Wraps(style)};
        // Numbers aren't given the free room beside them. A color from the number format takes
        // precedence over that of the font.
        if (value.IsNumber()) {
            text.color = NumberFormat(style.numberFormat).ColorOf(*value.AsNumber()).value_or(text.color);
        } else if (style.horizontal == HorizontalAlignment::Fill) {
            // As many whole copies as fit are written, but at least one: a text 30 points wide is
            // repeated three times in a cell of 100. The limit of 1 point avoids a division by
            // zero.
            text.text =
                text.text.repeated(std::max(int(place.width() / std::max(TextWidth(text.text, text.font), 1.0)), 1));
        } else if (text.alignment & Qt::AlignHCenter && !text.wraps) {
            // Both sides grow by the smaller free room, so the text stays centered on its own
            // cell. With 30 points free on the left and 50 on the right, each side gets 30.
            // Wrapped text isn't widened.
            const double more = std::min(place.left() - free.left(), free.right() - place.right());
            place.adjust(-more, 0, more, 0);
        } else if (!text.wraps) {
            text.alignment& Qt::AlignRight ? place.setLeft(free.left()) : place.setRight(free.right());
        }
        // Padding takes at most a quarter of the width on each side, so even a very narrow cell
        // keeps half for its text.
        const double padding = std::min(Padding * scale_, place.width() / 4);
        text.place = place.adjusted(padding, 0, -padding, 0);
        page.texts.push_back(std::move(text));
    }

    static void RemoveColors(Page& page) {
        // Backgrounds are dropped altogether, as black text might be unreadable on them.
        page.boxes.clear();
        for (PageLine& line : page.lines) line.color = clBlack;
        for (PageText& text : page.texts) text.color = clBlack;
    }

    const Worksheet& sheet_;
    PageSetup setup_;
    bool showsZeros_;
    QSizeF paper_;
    QRectF frame_;  // the paper without its margins
    QRectF body_;   // frame_ without row and column headings
    double scale_ = 1;
    Division rows_{Axis::Rows}, columns_{Axis::Columns};
};

SheetPages::SheetPages(const Workbook& book, Options options) : life_(book.SheetsLifetime()) {
    Title = options.title;
    // Without onlySheet, value_or(i) equals i, so every sheet is included. All are laid out here,
    // because headers may need the total number of pages.
    for (int i = 0; i < book.SheetCount(); ++i)
        if (options.onlySheet.value_or(i) == i)
            pageCount_ += sheets_.emplace_back(book.Sheet(i), options.showsZeros).PageCount();
    // The time is taken once, so pages that are built later still show the same date and time.
    const TDateTime now = Now();
    values_ = {.pages = pageCount_,
               .date = FormatDateTime(ProcessFormat().shortDateFormat, now),
               .time = FormatDateTime(u"hh:nn"_s, now),
               .title = Title};
}

// Defined here because the vector can only destroy its elements where Layout is complete.
SheetPages::~SheetPages() = default;

// Page numbers run on through the sheets. If these have 3 and 5 pages, index 4 is printed as page
// 5 and becomes index 1 within the second sheet. An index behind the last page gives a blank page.
Page SheetPages::PageAt(int index) const {
    HeaderSections::Values values = values_;
    values.page = index + 1;
    for (const Layout& sheet : sheets_) {
        if (life_.expired()) break;
        if (index < sheet.PageCount()) return sheet.PageAt(index, values);
        index -= sheet.PageCount();
    }
    return {};
}
