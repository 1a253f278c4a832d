/*
 * Draws the group bar, footer and filter bar around a grid and turns clicks on them into changes
 * of its view. The bars store nothing but a reference to the grid: columns, sort orders, summaries
 * and filters are read from the view at each paint or click. Painting and hit testing use the same
 * rectangles, so a click meets what the user sees.
 */
#include "platform/grids/cx_bars.h"

#include <QMouseEvent>
#include <QPainter>

#include "platform/components/guarded.h"
#include "platform/controls/look.h"
#include "platform/grids/cx_grid_table_view.h"
#include "platform/grids/cx_grid_widget.h"
#include "platform/grids/cx_header.h"
#include "platform/grids/cx_signs.h"
#include "platform/grids/cx_texts.h"

namespace {

constexpr int CornerRadius = 3;

// QRect::right() is the last pixel inside. For a title at 0 with width 100 it is 99, so the cross
// ends at pixel 95 and leaves a margin at the rounded corner.
QRect RemoveButtonRect(const QRect& title) {
    return QRect(title.right() - CxSignWidth - CornerRadius, title.top(), CxSignWidth, title.height());
}

bool IsDescending(const TcxGridColumn& column) { return column.SortOrder() == TcxGridColumn::soDescending; }

}  // namespace

// --- Group bar ---

CxGroupBar::CxGroupBar(CxGridWidget& grid) : grid_(grid) { setFixedHeight(Look::FieldHeight + 2 * Look::NeighbourGap); }

// Places the titles from left to right in the order of GroupColumns, so index i here is also the
// index of the column. Each width has room for the caption and two signs, the sort arrow and the
// cross. Needs a view.
std::vector<QRect> CxGroupBar::TitleRects() const {
    std::vector<QRect> places;
    int left = Look::NeighbourGap;
    for (const TcxGridColumn* column : grid_.View()->GroupColumns()) {
        const int text = fontMetrics().horizontalAdvance(column->Caption().trimmed());
        places.emplace_back(left, Look::NeighbourGap, text + Look::FieldPadding + 2 * CxSignWidth, Look::FieldHeight);
        left = places.back().right() + Look::CaptionGap;
    }
    return places;
}

void CxGroupBar::paintEvent(QPaintEvent*) {
    if (!grid_.View()) return;
    QPainter painter(this);
    const QColor pale = palette().color(QPalette::PlaceholderText);
    const std::vector<QRect> places = TitleRects();
    painter.setPen(pale);
    if (places.empty())
        DrawCellText(painter, rect(), CxText(u"Drag a column header here to group by that column"_s),
                     TControl::taLeftJustify);
    for (size_t i = 0; i < places.size(); ++i) {
        const TcxGridColumn& column = *grid_.View()->GroupColumns()[i];
        painter.setPen(palette().color(QPalette::Mid));
        painter.setBrush(palette().base());
        painter.drawRoundedRect(places[i], CornerRadius, CornerRadius);
        painter.setPen(palette().color(QPalette::Text));
        DrawCellText(painter, places[i], column.Caption().trimmed(), TControl::taLeftJustify);
        // The arrow stands one sign width to the left of the cross.
        DrawSign(painter, RemoveButtonRect(places[i]).translated(-CxSignWidth, 0),
                 IsDescending(column) ? CxSign::Down : CxSign::Up, pale);
        DrawSign(painter, RemoveButtonRect(places[i]), CxSign::Cross, pale);
    }
}

void CxGroupBar::mousePressEvent(QMouseEvent* event) {
    const std::vector<QRect> places = TitleRects();
    // The button is part of the loop condition, so other buttons do nothing.
    for (size_t i = 0; i < places.size() && event->button() == Qt::LeftButton; ++i) {
        if (!places[i].contains(event->pos())) continue;
        TcxGridColumn& column = *grid_.View()->GroupColumns()[i];
        // Returns after the first hit, because the change can regroup the view and the rectangles
        // in places would no longer fit.
        return Guarded([&] {
            if (RemoveButtonRect(places[i]).contains(event->pos()))
                column.SetGroupIndex(-1);
            else
                column.SetSortOrder(IsDescending(column) ? TcxGridColumn::soAscending : TcxGridColumn::soDescending);
        });
    }
}

// --- Footer ---

CxFooter::CxFooter(CxGridWidget& grid) : grid_(grid) { setFixedHeight(Look::FieldHeight); }

void CxFooter::paintEvent(QPaintEvent*) {
    const TcxGridTableView* const view = grid_.View();
    if (!view) return;
    QPainter painter(this);
    QFont bold = font();
    bold.setBold(true);
    painter.setFont(bold);
    const CxHeader& header = grid_.Header();
    // The header's viewport and the footer have different origins. Going through global
    // coordinates gives the viewport's left edge as the footer sees it, for example 20 if the
    // viewport starts 20 pixels further right.
    const int left = mapFromGlobal(header.viewport()->mapToGlobal(QPoint())).x();
    // Scrolled columns can start left of the viewport. With left at 20 and a section at -30, the
    // cell begins at -10, and the clip hides what lies before 20.
    painter.setClipRect(left, 0, header.viewport()->width(), height());
    for (int section = 0; section < view->ColumnCount(); ++section) {
        const TcxGridColumn& column = *view->ColumnOfSection(section);
        if (header.isSectionHidden(section) || column.SummaryKind() == TcxGridColumn::skNone) continue;
        const QRect cell(left + header.sectionViewportPosition(section), 0, header.sectionSize(section), height());
        // Guarded for each cell, so that an exception in one summary doesn't keep the other
        // columns from being drawn.
        Guarded([&] {
            // Null asks for the summary over all groups. CxCells::PaintFooter passes the group of
            // its row instead.
            const QString text = column.TextOfSummary(view->ShownRows().Summary(column, nullptr));
            DrawCellText(painter, cell, text, column.Alignment());
        });
    }
}

// --- Filter bar ---

CxFilterBar::CxFilterBar(CxGridWidget& grid) : grid_(grid) { setFixedHeight(Look::FieldHeight); }

// Two filtered columns give a text like "(A: x) and (B: y)", and no filter gives "". Both
// arguments go into one arg() call, so a "%2" inside a caption isn't replaced.
QString CxFilterBar::Text() const {
    QStringList filters;
    for (const TcxGridColumn* column : grid_.View()->Columns())
        if (!column->Filter().IsEmpty())
            filters.append(u"(%1: %2)"_s.arg(column->Caption().trimmed(), column->Filter().Description()));
    return filters.join(u" %1 "_s.arg(CxText(u"and"_s)));
}

void CxFilterBar::paintEvent(QPaintEvent*) {
    if (!grid_.View()) return;
    QPainter painter(this);
    const QColor ink = palette().color(QPalette::Highlight);
    DrawSign(painter, Cross(), CxSign::Cross, ink);
    painter.setPen(ink);
    // The text starts where the square of the cross ends.
    DrawCellText(painter, rect().adjusted(Cross().width(), 0, 0, 0), Text(), TControl::taLeftJustify);
}

void CxFilterBar::mousePressEvent(QMouseEvent* event) {
    if (event->button() == Qt::LeftButton && Cross().contains(event->pos()))
        Guarded([this] { grid_.View()->ClearFilter(); });
}
