/*
 * Shows a sheet in a table view and keeps the sizes, spans and heading fonts of the view in step
 * with the sheet and its zoom. Changes of size made by the code are marked by a flag, so only the
 * user's own are reported through the callbacks. A frozen pane is a second view of the same model
 * that shares the grid's selection and copies its scroll position. The model must have its view
 * before layout or headings are applied, and ApplyLayout comes before ShowHeadings, which reads
 * the row heights.
 */
#include "platform/workbook/sheet_pane.h"

#include <QCoreApplication>
#include <QHeaderView>
#include <QPainter>
#include <QScopedValueRollback>
#include <QScrollBar>
#include <QWheelEvent>

#include "platform/components/guarded.h"
#include "platform/controls/look.h"
#include "platform/workbook/cell_painter.h"

SheetPane::SheetPane(QWidget* parent, SheetModel& model) : QTableView(parent), model_(model) {
    setModel(&model);
    setItemDelegate(new CellPainter(model, *this));
    setFrameShape(NoFrame);
    setShowGrid(false);
    setEditTriggers(NoEditTriggers);
    setHorizontalScrollMode(ScrollPerPixel);
    setVerticalScrollMode(ScrollPerPixel);
    setMouseTracking(true);
    for (const Axis axis : {Axis::Rows, Axis::Columns}) {
        QHeaderView& header = Header(axis);
        // Sheets may contain lines of just a few pixels, which the toolkit's usual minimum would
        // widen.
        header.setMinimumSectionSize(0);
        header.setHighlightSections(false);
        connect(&header, &QHeaderView::sectionResized, this, [this, axis](int line, int, int pixels) {
            // The signal is also sent when code resizes a line, and isSizing_ tells the two apart.
            if (!isSizing_ && model_.View()) Guarded([=, this] { OnLineDragged(axis, line, pixels); });
        });
        // The toolkit would fit the size only to the visible cells.
        disconnect(&header, SIGNAL(sectionHandleDoubleClicked(int)), this, nullptr);
    }
    // This must follow the loop, whose disconnect removes any connection of this signal to the
    // view, including this one.
    connect(horizontalHeader(), &QHeaderView::sectionHandleDoubleClicked, this, [this](int column) {
        if (model_.View()) Guarded([=, this] { OnFitColumn(column); });
    });
}

QHeaderView& SheetPane::Header(Axis axis) const {
    return *(axis == Axis::Rows ? verticalHeader() : horizontalHeader());
}

QScrollBar& SheetPane::ScrollBar(Axis axis) const {
    return *(axis == Axis::Rows ? verticalScrollBar() : horizontalScrollBar());
}

int SheetPane::ToZoomedPixels(int pixels) const {
    // Rounds up, so that a line of one pixel doesn't vanish when zoomed out. If NaturalZoom is
    // 100, 17 pixels at a zoom of 125 become 22.
    return (pixels * model_.View()->ZoomFactor() + NaturalZoom - 1) / NaturalZoom;
}

void SheetPane::SetLineSize(Axis axis, int line, int pixels) {
    // The old value is restored at the end rather than false, so a call from ApplyLayout leaves
    // the flag set for the remaining lines.
    const QScopedValueRollback sizing(isSizing_, true);
    if (Header(axis).sectionSize(line) != pixels) Header(axis).resizeSection(line, pixels);
}

void SheetPane::ApplyLayout() {
    const QScopedValueRollback sizing(isSizing_, true);
    const Worksheet& sheet = model_.View()->Cells();
    // While headings are updated on the screen, each change of one line recalculates the positions of all.
    setUpdatesEnabled(false);
    for (const Axis axis : {Axis::Rows, Axis::Columns}) {
        QHeaderView& header = Header(axis);
        const int usual = ToZoomedPixels(Worksheet::UsualSize(axis));
        // The usual size is set before single lines, because changing it may also resize existing
        // ones.
        if (header.defaultSectionSize() != usual) header.setDefaultSectionSize(usual);
        for (int line = 0; line < model_.Count(axis); ++line) {
            const bool hidden = sheet.Line(axis, line).hidden;
            if (header.isSectionHidden(line) != hidden) header.setSectionHidden(line, hidden);
            if (!hidden) SetLineSize(axis, line, ToZoomedPixels(sheet.SizeOf(axis, line)));
        }
    }
    // The more spans there are, the longer the toolkit needs for each, so only the first 2,000 merged areas are shown
    // as such.
    constexpr size_t mostSpans = 2000;
    clearSpans();
    for (const CellArea& area : std::span(sheet.MergedAreas()).first(std::min(sheet.MergedAreas().size(), mostSpans))) {
        // Spans cover only the used part of an area, as a merged area may reach far beyond the
        // cells. A part of a single cell needs no span.
        const CellArea used = sheet.UsedPartOf(area);
        if (used.first != used.last)
            setSpan(used.first.row, used.first.column, used.Count(Axis::Rows), used.Count(Axis::Columns));
    }
    setUpdatesEnabled(true);
}

void SheetPane::ShowHeadings(const QFont& font) {
    QFont zoomed = font;
    // A font whose size is set in pixels reports no positive point size, so it isn't zoomed here.
    if (font.pointSizeF() > 0) zoomed.setPointSizeF(font.pointSizeF() * model_.View()->ZoomFactor() / NaturalZoom);
    // Lines of a printed text are lower than usual rows, so their row numbers need a smaller font to fit.
    constexpr int linesLookedAt = 20;
    int tallest = 0;
    // Hidden or missing rows have a size of 0 and don't count.
    for (int row = 0; row < linesLookedAt; ++row) tallest = std::max(tallest, verticalHeader()->sectionSize(row));
    // If the tallest row has 12 pixels and the font needs 16, a size of 9 points becomes 6.75.
    if (const int height = QFontMetrics(zoomed).height(); tallest > 0 && tallest < height)
        zoomed.setPointSizeF(zoomed.pointSizeF() * tallest / height);
    for (const Axis axis : {Axis::Rows, Axis::Columns})
        if (Header(axis).font() != zoomed) Header(axis).setFont(zoomed);
    const QFontMetrics metrics(zoomed);
    // The highest row number decides the width: 1,200 rows need room for four digits.
    const int digits = int(QString::number(model_.Count(Axis::Rows)).size());
    verticalHeader()->setFixedWidth(metrics.horizontalAdvance(u'0') * digits + Look::FieldPadding);
    horizontalHeader()->setFixedHeight(metrics.height() + Look::RowGap);
    updateGeometries();
}

FrozenPane::FrozenPane(SheetPane& grid, SheetModel& model, bool freezesRows, bool freezesColumns)
    : SheetPane(&grid, model), grid_(grid), freezesRows_(freezesRows), freezesColumns_(freezesColumns) {
    // Replaces the pane's own selection model, so a cell selected in the grid or the pane is
    // selected in both.
    setSelectionModel(grid.selectionModel());
    setFocusPolicy(Qt::NoFocus);
    setAutoScroll(false);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    hide();
    for (const Axis axis : {Axis::Rows, Axis::Columns}) {
        connect(&grid.ScrollBar(axis), &QScrollBar::valueChanged, this, [this] { FollowScrolling(); });
        // A scroll bar limits its value to its current range. If the pane's range grows after the
        // grid has scrolled, the position must be copied again.
        connect(&ScrollBar(axis), &QScrollBar::rangeChanged, this, [this] { FollowScrolling(); });
    }
}

void FrozenPane::FollowScrolling() {
    for (const Axis axis : {Axis::Rows, Axis::Columns})
        ScrollBar(axis).setValue(Freezes(axis) ? 0 : grid_.ScrollBar(axis).value());
}

// The grid scrolls instead, and its scroll bars then move this pane through FollowScrolling.
void FrozenPane::wheelEvent(QWheelEvent* event) { QCoreApplication::sendEvent(grid_.viewport(), event); }

void FrozenPane::paintEvent(QPaintEvent* event) {
    // The cells are painted first, or they would cover the line that marks the edge of the frozen
    // part.
    SheetPane::paintEvent(event);
    QPainter painter(viewport());
    const QRect edge = viewport()->rect();
    painter.setPen(QColor(ColorToRgb(clGrayText)));
    if (freezesRows_) painter.drawLine(edge.bottomLeft(), edge.bottomRight());
    if (freezesColumns_) painter.drawLine(edge.topRight(), edge.bottomRight());
}
