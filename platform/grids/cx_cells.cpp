/*
 * Measures, paints and edits the cells of the grid as its Qt delegate. Painting maps the row and
 * section to a record or group footer and a column, then combines style, selection and the custom
 * draw event. Editing runs in the order createEditor, setEditorData, setModelData, and each step
 * finds the record and column again from the index. Values and texts come from the view and its
 * columns, so measuring and painting use the same texts and fonts.
 */
#include "platform/grids/cx_cells.h"

#include <QComboBox>
#include <QLineEdit>
#include <QPainter>
#include <QSpinBox>
#include <climits>

#include "platform/components/guarded.h"
#include "platform/components/messages.h"
#include "platform/controls/canvas.h"
#include "platform/controls/look.h"
#include "platform/grids/cx_grid_table_view.h"
#include "platform/grids/cx_grid_widget.h"
#include "platform/grids/cx_signs.h"
#include "platform/runtime/exceptions.h"

namespace {

// Upper limit in pixels for a fitted column, padding included.
constexpr int MaxFittingWidth = 420;
constexpr size_t MaxMeasuredRecords = 200;

// Font must inherit from the usual font before Drawn() is asked for the result. Bold only adds
// weight: when it is false, a font that is already bold stays bold.
QFont FontOf(const TcxStyle& style, const QFont& usual) {
    if (style.Font) style.Font->InheritFrom(usual);
    QFont font = style.Font ? style.Font->Drawn() : usual;
    if (style.Bold) font.setBold(true);
    return font;
}

QFont MakeBold(const QFont& font) { return FontOf({.Bold = true}, font); }
// clNone means that the style sets no color.
QColor ColorOrDefault(TColor color, const QColor& usual) { return color == clNone ? usual : QColor(ColorToRgb(color)); }

// Measuring texts takes long, so only the records with the longest values are measured.
std::vector<int> LongestRecords(const TcxGridColumn& column) {
    // Holds negative lengths, because nth_element moves the smallest entries to the front. Texts
    // of 3, 12 and 7 letters become -3, -12 and -7, and with a limit of two the front would hold
    // -12 and -7.
    std::vector<std::pair<double, int>> lengths;
    for (const int record : column.View().ShownRows().Records()) {
        const Variant value = column.View().ValueOf(record, column);
        // For numbers the magnitude stands in for the length, so 10008.5 ranks before 12. Other
        // values count as 1, or as 0 if there is nothing.
        const double length = value.IsText()     ? double(value.Text().size())
                              : value.IsNumber() ? std::abs(value.ToDouble())
                                                 : !value.IsNothing();
        lengths.emplace_back(-length, record);
    }
    // With fewer records than the limit, end is the end of the list, nth_element changes nothing
    // and all records are returned. The result is in no particular order.
    const auto end = lengths.begin() + std::ptrdiff_t(std::min(lengths.size(), MaxMeasuredRecords));
    std::nth_element(lengths.begin(), end, lengths.end());
    std::vector<int> records;
    for (auto longest = lengths.begin(); longest != end; ++longest) records.push_back(longest->second);
    return records;
}

void DrawCheckBox(QPainter& painter, const QStyleOptionViewItem& cell, bool checked) {
    QStyleOptionButton box;
    box.rect = cell.rect.adjusted(0, 0, -1, -1);
    box.state = (cell.state & QStyle::State_Enabled) | (checked ? QStyle::State_On : QStyle::State_Off);
    cell.widget->style()->drawPrimitive(QStyle::PE_IndicatorCheckBox, &box, &painter, cell.widget);
}

void DrawButton(QPainter& painter, const QStyleOptionViewItem& cell, const QString& caption) {
    QStyleOptionButton button;
    button.rect = cell.rect.adjusted(1, 1, -2, -2);
    button.state = cell.state & QStyle::State_Enabled;
    cell.widget->style()->drawPrimitive(QStyle::PE_PanelButtonCommand, &button, &painter, cell.widget);
    painter.setPen(cell.palette.color(QPalette::ButtonText));
    DrawCellText(painter, cell.rect, caption, TControl::taCenter);
}

// Draws the content of a cell with the painter's font and pen.
void DrawContent(QPainter& painter, const QStyleOptionViewItem& cell, int record, const TcxGridColumn& column) {
    const TcxGridTableView& view = column.View();
    // Decided before the display text is built, as a check box needs only the value.
    if (column.Editor() == TcxGridColumn::edCheckBox)
        return DrawCheckBox(painter, cell, TcxGridColumn::IsChecked(view.ValueOf(record, column)));
    const QString text = view.DisplayText(record, column);
    // Without a caption of its own, the button shows the cell's text.
    if (column.Editor() == TcxGridColumn::edButton)
        return DrawButton(painter, cell, column.ButtonCaption.isEmpty() ? text : column.ButtonCaption);
    (view.CellAutoHeight() ? DrawCellParagraph : DrawCellText)(painter, cell.rect, text, column.Alignment());
}

// Returns the text with which a cell's editor opens. Numbers have no thousand separators and all decimals, so that
// opening and leaving a cell doesn't change its value.
QString TextForEditor(const Variant& value, const TcxGridColumn& column) {
    return column.Editor() == TcxGridColumn::edTime ? column.TextOf(value) : value.ToText();
}

}  // namespace

// Takes the widest of the button caption, the measured records and the total in the footer. If the
// widest text has 500 pixels, the result is the limit of 420.
int CxCells::FittingWidth(const TcxGridColumn& column, const QFont& font) {
    const TcxGridTableView& view = column.View();
    int widest = QFontMetrics(font).horizontalAdvance(column.ButtonCaption);
    for (const int record : LongestRecords(column)) {
        // Check boxes have no text to measure, so the loop ends at once and only the caption and
        // the summary count.
        if (column.Editor() == TcxGridColumn::edCheckBox) break;
        // The style can differ from record to record, so each text is measured in its own font.
        const QFontMetrics metrics(FontOf(view.StyleOf(record, column), font));
        widest = std::max(widest, metrics.horizontalAdvance(view.DisplayText(record, column)));
    }
    // Measured in bold, because the footers draw their summaries in bold.
    const QString summary = column.TextOfSummary(view.ShownRows().Summary(column, nullptr));
    widest = std::max(widest, QFontMetrics(MakeBold(font)).horizontalAdvance(summary));
    return std::min(widest + Look::FieldPadding, MaxFittingWidth);
}

int CxCells::TextHeight(const TcxGridColumn& column, int record, int width, const QFont& font) {
    const TcxGridTableView& view = column.View();
    // These cells never draw a wrapped paragraph, so they ask for no height of their own.
    if (column.Editor() == TcxGridColumn::edCheckBox || column.Editor() == TcxGridColumn::edButton) return 0;
    return ParagraphHeight(FontOf(view.StyleOf(record, column), font), width, view.DisplayText(record, column));
}

// --- Painting ---

void CxCells::paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const {
    const CxRows& rows = grid_.View()->ShownRows();
    TcxGridColumn* const column = grid_.View()->ColumnOfSection(index.column());
    // A section without a column is left unpainted.
    if (!column) return;
    painter->save();
    Guarded([&] {
        // A row that is neither a record nor a footer gets only the cell lines below.
        if (rows.RecordAt(index.row()) >= 0) PaintRecord(*painter, option, index.row(), *column);
        if (rows.IsFooter(index.row())) PaintFooter(*painter, option, index.row(), *column);
    });
    // Stands outside the guarded part, so the painter's state is restored even after an exception
    // in a style or draw handler. The lines are then drawn without a leftover font, pen or brush.
    painter->restore();
    DrawCellLines(*painter, option.rect, option.palette.color(QPalette::Mid));
}

// Colors are settled in steps, and a later step overrides an earlier one: palette, style,
// selection, then the custom draw handler. The handler therefore sees the colors the cell would
// have without it.
void CxCells::PaintRecord(QPainter& painter, const QStyleOptionViewItem& option, int row, TcxGridColumn& column) const {
    TcxGridTableView& view = *grid_.View();
    const int record = view.ShownRows().RecordAt(row);
    const TcxStyle style = view.StyleOf(record, column);
    const QPalette& palette = option.palette;
    const bool isLink = column.Editor() == TcxGridColumn::edHyperLink;
    // Even rows take the base color and odd rows the alternate one, unless the style sets its own.
    QColor ground = ColorOrDefault(style.Color, palette.color(row % 2 ? QPalette::AlternateBase : QPalette::Base));
    QColor ink = ColorOrDefault(style.TextColor, palette.color(isLink ? QPalette::Link : QPalette::Text));
    // Both conditions are needed: Qt must report the cell as selected, and the grid must want the
    // row highlighted.
    if (option.state & QStyle::State_Selected && grid_.IsHighlighted(row)) {
        ground = palette.color(QPalette::Highlight);
        ink = palette.color(QPalette::HighlightedText);
    }
    QFont font = FontOf(style, option.font);
    if (isLink) font.setUnderline(true);
    painter.setFont(font);
    if (view.OnCustomDrawCell) {
        // The canvas starts with the colors chosen so far. A handler can change just one of them
        // and leave the drawing to the code below.
        TCanvas canvas(painter);
        canvas.Brush()->Color = RgbToColor(ground.rgb());
        canvas.Font()->SetColor(RgbToColor(ink.rgb()));
        bool done = false;
        view.OnCustomDrawCell(&view, canvas, option.rect, record, &column, done);
        // The handler has painted the whole cell, so the background, the content and the focus
        // frame are all skipped.
        if (done) return;
        // Read back from the canvas, since the handler may have changed the brush or the font.
        ground = ColorToRgb(canvas.Brush()->Color);
        ink = ColorToRgb(canvas.Font()->Color());
        painter.setFont(canvas.Font()->Drawn());
    }
    painter.fillRect(option.rect, ground);
    painter.setPen(ink);
    DrawContent(painter, option, record, column);
    if (!(option.state & QStyle::State_HasFocus)) return;
    painter.setPen(QPen(ink, 1, Qt::DotLine));
    painter.setBrush(Qt::NoBrush);
    // With a pen of one pixel, drawRect covers one pixel more than the rectangle's size. A cell of
    // 100 by 20 is reduced to 98 by 18, the frame covers 99 by 19, and the last pixel column and
    // row stay free.
    painter.drawRect(option.rect.adjusted(0, 0, -2, -2));
}

void CxCells::PaintFooter(QPainter& painter, const QStyleOptionViewItem& option, int row, TcxGridColumn& column) const {
    const CxRows& rows = grid_.View()->ShownRows();
    painter.fillRect(option.rect, option.palette.toolTipBase());
    painter.setFont(MakeBold(option.font));
    painter.setPen(option.palette.color(QPalette::Text));
    // GroupAt limits the summary to the records of this footer's group.
    DrawCellText(painter, option.rect, column.TextOfSummary(rows.Summary(column, rows.GroupAt(row))),
                 column.Alignment());
}

// --- Editing ---

QWidget* CxCells::createEditor(QWidget* parent, const QStyleOptionViewItem&, const QModelIndex& index) const {
    TcxGridTableView& view = *grid_.View();
    TcxGridColumn* const column = view.ColumnOfSection(index.column());
    // Null tells Qt to open no editor.
    if (!column || column->Editor() == TcxGridColumn::edCheckBox || column->Editor() == TcxGridColumn::edButton)
        return nullptr;
    // Stays false if MayEdit throws, so an error also keeps the cell closed.
    bool may = false;
    Guarded([&] { may = view.MayEdit(view.ShownRows().RecordAt(index.row()), *column); });
    if (!may) return nullptr;
    if (column->Editor() == TcxGridColumn::edComboBox) {
        auto* const box = new QComboBox(parent);
        // The entries keep the order of Items, because setModelData uses the chosen index as a
        // position in Items.
        for (const TcxGridColumn::TItem& item : column->Items) box->addItem(item.Description);
        return box;
    }
    if (column->Editor() != TcxGridColumn::edSpin) return new QLineEdit(parent);
    auto* const spin = new QSpinBox(parent);
    // QSpinBox allows only 0 to 99 by default and would clamp other values.
    spin->setRange(INT_MIN, INT_MAX);
    return spin;
}

void CxCells::setEditorData(QWidget* editor, const QModelIndex& index) const {
    const TcxGridTableView& view = *grid_.View();
    const TcxGridColumn& column = *view.ColumnOfSection(index.column());
    const Variant value = view.ValueOf(view.ShownRows().RecordAt(index.row()), column);
    // findText gives -1 for a value that matches no item. The box then opens without a choice, and
    // setModelData writes nothing unless the user picks one.
    if (auto* const box = qobject_cast<QComboBox*>(editor)) box->setCurrentIndex(box->findText(column.TextOf(value)));
    if (auto* const spin = qobject_cast<QSpinBox*>(editor)) spin->setValue(value.ToText().toInt());
    if (auto* const line = qobject_cast<QLineEdit*>(editor)) line->setText(TextForEditor(value, column));
}

// Errors are shown after the editor has closed, because a message box would take the focus from the editor again.
void CxCells::setModelData(QWidget* editor, QAbstractItemModel*, const QModelIndex& index) const {
    TcxGridTableView* const view = grid_.View();
    // The grid may have lost its view by the time the editor closes.
    if (!view) return;
    const int record = view->ShownRows().RecordAt(index.row());
    TcxGridColumn& column = *view->ColumnOfSection(index.column());
    try {
        if (auto* const box = qobject_cast<QComboBox*>(editor); box && box->currentIndex() >= 0)
            view->SetEditValue(record, column, column.Items.at(size_t(box->currentIndex())).Value);
        if (auto* const spin = qobject_cast<QSpinBox*>(editor)) view->SetEditValue(record, column, spin->value());
        // Compares with the text that setEditorData put in, so leaving the cell without a change
        // writes nothing. Both must build that text with TextForEditor, or an untouched cell would
        // count as changed.
        if (auto* const line = qobject_cast<QLineEdit*>(editor);
            line && line->text() != TextForEditor(view->ValueOf(record, column), column))
            view->SetEditValue(record, column, column.ValueOfText(line->text()));
    } catch (...) {
        // The exception is captured here, while it is still being handled. The queued function
        // runs later, when a plain rethrow would have nothing to throw, and Guarded then deals
        // with it like any other error.
        Queue([error = std::current_exception()] { Guarded([&] { std::rethrow_exception(error); }); });
    }
}

void CxCells::updateEditorGeometry(QWidget* editor, const QStyleOptionViewItem& option, const QModelIndex&) const {
    editor->setGeometry(option.rect);
}
