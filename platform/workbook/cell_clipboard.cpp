/*
 * Copies cells to the system clipboard and pastes them or plain text into a sheet. CopyCells
 * stores a snapshot together with a tab-separated text. PasteCells prefers the snapshot and
 * otherwise splits the text into rows and fields. Both ways first ask FindPasteArea for the
 * target, which raises an error before a cell has changed, and then write through PasteInto, which
 * deals with merged areas once the new values are in place.
 */
#include "platform/workbook/cell_clipboard.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>

#include "platform/controls/clipboard.h"
#include "platform/workbook/cell_text.h"
#include "platform/workbook/workbook.h"

namespace {

// A copy that is independent of its workbook, which may be closed before the cells are pasted.
struct CopiedCells {
    struct Cell {
        // The position on the source sheet; PasteCell shifts it to the new place.
        CellPosition at;
        CellValue value;
        // Empty for a constant. It is kept as text because PasteCell must parse it against the
        // book that it pastes into.
        QString formula;
        StyleId style;
    };
    CellArea area;
    // Decides whether PasteCell moves references with the area or shifts them like those of a
    // copy.
    bool isCut;
    std::vector<Cell> cells;
    // The style ids in `cells` are looked up here, not in the book that receives them.
    CellStyles styles;
    // One width for each column of `area`, from left to right.
    std::vector<int> columnWidths;
};

// The clipboard returns this very object until something else is copied, so the cells needn't be converted.
class CellsData : public QMimeData {
public:
    explicit CellsData(std::shared_ptr<const CopiedCells> copied) : cells(std::move(copied)) {}
    const std::shared_ptr<const CopiedCells> cells;
};

std::shared_ptr<const CopiedCells> CellsOnClipboard() {
    // The cast gives null if another program, or another part of this one, has filled the
    // clipboard.
    const auto* const data = dynamic_cast<const CellsData*>(QGuiApplication::clipboard()->mimeData());
    return data ? data->cells : nullptr;
}

void PutOnClipboard(std::shared_ptr<const CopiedCells> cells, const QString& text) {
    auto* const data = new CellsData(std::move(cells));
    data->setText(text);
    // The clipboard takes ownership of `data`, so it isn't deleted here.
    QGuiApplication::clipboard()->setMimeData(data);
}

bool EndsField(QChar c) { return c == u'\t' || c == u'\r' || c == u'\n'; }

QString QuoteIfNeeded(QString text) {
    // A quote inside the text needs no quoting, since ReadField looks for quotes only at a field's
    // start: a"b stays as it is, but "a becomes """a".
    if (!text.startsWith(u'"') && std::ranges::none_of(text, EndsField)) return text;
    return u'"' + text.replace(u'"', u"\"\""_s) + u'"';
}

QString TextOf(const Worksheet& sheet, const CellArea& area) {
    QString text;
    for (int row = area.first.row; row <= area.last.row; ++row) {
        int column = area.first.column;
        for (const SheetCell& cell : sheet.CellsOfRow(row, area.first.column, area.last.column)) {
            // Writes one tab for each column since the previous cell, so skipped columns become
            // empty fields. With cells in columns 0 and 2 of an area of columns 0 to 3, two tabs
            // precede the second cell and one follows it.
            text += QString(cell.column - column, u'\t') +
                    QuoteIfNeeded(ReadableText(sheet.ValueOf(cell), sheet.StyleOf(cell)));
            column = cell.column;
        }
        text += QString(area.last.column - column, u'\t') + u"\r\n"_s;
    }
    return text;
}

// Quotes enclose a field only if the closing quote is followed by the field's end. Otherwise they belong to its text.
QString ReadField(QStringView& rest) {
    // A doubled quote stands for one quote of the text, so the search goes on behind it. In "a""b"
    // it passes the pair at 2 and 3 and stops at 5, and the field is read as a"b.
    qsizetype closing = rest.startsWith(u'"') ? rest.indexOf(u'"', 1) : -1;
    while (closing >= 0 && rest.mid(closing + 1, 1) == u"\"") closing = rest.indexOf(u'"', closing + 2);
    const bool isQuoted = closing >= 0 && (closing + 1 == rest.size() || EndsField(rest[closing + 1]));
    // The field is cut off with its quotes but without the tab or line end, which SplitIntoRows
    // needs to tell whether the row goes on.
    const QStringView field = rest.first(isQuoted ? closing + 1 : std::ranges::find_if(rest, EndsField) - rest.begin());
    rest = rest.sliced(field.size());
    return isQuoted ? field.sliced(1).chopped(1).toString().replace(u"\"\""_s, u"\""_s) : field.toString();
}

std::vector<QStringList> SplitIntoRows(QStringView rest) {
    std::vector<QStringList> rows(1);
    for (;;) {
        rows.back() += ReadField(rest);
        const bool endsRow = !rest.startsWith(u'\t');
        rest = rest.mid(rest.startsWith(u"\r\n") ? 2 : 1);
        // A line end at the very end of the text adds no further row: "a", tab, "b", CR LF gives
        // one row of two fields. A tab at the end does add an empty field, since the loop then
        // reads once more.
        if (endsRow && rest.isEmpty()) return rows;
        if (endsRow) rows.emplace_back();
    }
}

// Returns the area to paste into. If a single copied cell fills whole rows or columns, only their used part is filled.
CellArea FindPasteArea(const Worksheet& sheet, CellArea selected, qsizetype rows, qsizetype columns) {
    if (rows == 1 && columns == 1) {
        for (const Axis axis : {Axis::Rows, Axis::Columns})
            if (selected.ReachesEnd(axis)) selected.last[axis] = sheet.UsedPartOf(selected).last[axis];
        return selected;
    }
    const CellPosition first = selected.first;
    // Compared before the counts are narrowed to int. From row 1,048,570 on, for example, 6 rows
    // still fit.
    if (rows > LineLimit(Axis::Rows) - first.row || columns > LineLimit(Axis::Columns) - first.column)
        throw ESpreadSheetError(u"Yapıştırılacak hücreler sayfaya sığmıyor"_s);
    return {first, {first.row + int(rows) - 1, first.column + int(columns) - 1}};
}

// Sums would also count values that a merged area hides. If a single cell was pasted over the area's first cell, the
// hidden values are deleted; otherwise an area that hides values is unmerged.
void AvoidHiddenValues(Worksheet& sheet, const CellArea& place, bool isSingle) {
    // Loops over a copy of the list, because Unmerge changes the sheet's own one.
    for (const CellArea& merged : std::vector(sheet.MergedAreas())) {
        if (!merged.Overlaps(place)) continue;
        // Positions are gathered first, so that no value is changed while ForEachCell is still
        // walking through the cells.
        std::vector<CellPosition> hidden;
        sheet.ForEachCell(merged, [&](CellPosition at, const SheetCell& cell) {
            if (at != merged.first && place.Contains(at) && !cell.IsBlank()) hidden.push_back(at);
        });
        if (isSingle && place.Contains(merged.first))
            for (const CellPosition at : hidden) sheet.SetValue(at, {});
        else if (!hidden.empty())
            sheet.Unmerge(merged);
    }
}

// Calls `paste` for the first cell of `place`, or for each of its cells if only a single cell was copied.
template <class Paste>
void PasteInto(Worksheet& sheet, const CellArea& place, bool isSingle, Paste paste) {
    // For several copied cells both ends are the same, so `paste` runs once, with the upper left
    // corner.
    const CellPosition last = isSingle ? place.last : place.first;
    for (int row = place.first.row; row <= last.row; ++row)
        for (int column = place.first.column; column <= last.column; ++column) paste(CellPosition{row, column});
    AvoidHiddenValues(sheet, place, isSingle);
}

void PasteCell(Worksheet& sheet, const CopiedCells& copied, const CopiedCells::Cell& cell, CellPosition corner,
               const PasteOptions& options) {
    // If B2:C3 was copied and the corner is D5, the distance is 3 rows and 2 columns, so C3 goes
    // to E6.
    const int rows = corner.row - copied.area.first.row;
    const int columns = corner.column - copied.area.first.column;
    const CellPosition at{cell.at.row + rows, cell.at.column + columns};
    const CellStyle& source = copied.styles[cell.style];
    // Unless all formats are wanted, the style of the target cell is the base, and at most its
    // number format is replaced.
    CellStyle style = options.formats == PasteOptions::AllFormats ? source : sheet.Style(at);
    if (options.formats == PasteOptions::NumberFormats) style.numberFormat = source.numberFormat;
    sheet.SetStyle(at, style);
    // Stored even if a formula follows, because this is what remains when formulas aren't wanted
    // or Parse raises an error.
    sheet.SetValue(at, cell.value);
    if (cell.formula.isEmpty() || !options.formulas) return;
    try {
        CellFormula formula = CellFormula::Parse(cell.formula, Notation::Standard, sheet.Book());
        if (copied.isCut)
            formula.MoveWithArea(copied.area, rows, columns);
        else
            formula.MoveBy(rows, columns);
        sheet.SetFormula(at, std::move(formula));
    } catch (const EInvalidFormula&) {
        // The formula reads a sheet that this book doesn't have, so the cell keeps the copied result.
    }
}

CellArea Paste(Worksheet& sheet, const CellArea& selected, const CopiedCells& copied, const PasteOptions& options) {
    const CellArea place =
        FindPasteArea(sheet, selected, copied.area.Count(Axis::Rows), copied.area.Count(Axis::Columns));
    // Old values would otherwise remain wherever the copy brings no cell. FindPasteArea must have
    // succeeded before this.
    sheet.ClearValues(place);
    PasteInto(sheet, place, copied.area.first == copied.area.last, [&](CellPosition corner) {
        for (const CopiedCells::Cell& cell : copied.cells) PasteCell(sheet, copied, cell, corner, options);
    });
    // The remainder repeats the width of a single copied column over all columns that it fills.
    for (int i = 0; options.columnWidths && i < place.Count(Axis::Columns); ++i)
        sheet.SetSize(Axis::Columns, place.first.column + i,
                      copied.columnWidths[size_t(i) % copied.columnWidths.size()]);
    return place;
}

CellArea Paste(Worksheet& sheet, const CellArea& selected, const std::vector<QStringList>& rows) {
    // The widest row sets the width of the place. Cells to the right of a shorter row keep their
    // values, since nothing is cleared here. `rows` must not be empty, and SplitIntoRows returns
    // at least one row.
    const qsizetype columns = std::ranges::max(rows, {}, &QStringList::size).size();
    const CellArea place = FindPasteArea(sheet, selected, qsizetype(rows.size()), columns);
    PasteInto(sheet, place, rows.size() == 1 && columns == 1, [&](CellPosition corner) {
        for (int row = 0; row < int(rows.size()); ++row)
            for (int column = 0; column < rows[size_t(row)].size(); ++column)
                EnterTextLeniently(sheet, {corner.row + row, corner.column + column}, rows[size_t(row)][column]);
    });
    return place;
}

}  // namespace

void CopyCells(const Worksheet& sheet, const CellArea& area, bool isCut) {
    const auto copied = std::make_shared<CopiedCells>(
        CopiedCells{.area = sheet.UsedPartOf(area), .isCut = isCut, .styles = sheet.Book().Styles()});
    sheet.ForEachCell(area, [&](CellPosition at, const SheetCell& cell) {
        // The standard notation doesn't depend on the session's format, and PasteCell parses with
        // the same one.
        const QString formula = cell.Formula() ? cell.Formula()->Text(Notation::Standard) : QString();
        copied->cells.push_back({at, sheet.ValueOf(cell), formula, cell.style});
    });
    for (int column = copied->area.first.column; column <= copied->area.last.column; ++column)
        copied->columnWidths.push_back(sheet.SizeOf(Axis::Columns, column));
    PutOnClipboard(copied, TextOf(sheet, copied->area));
}

bool HasCopiedCells() { return CellsOnClipboard() != nullptr; }

std::optional<CellArea> PasteCells(Worksheet& sheet, const CellArea& area, const PasteOptions& options) {
    if (const auto copied = CellsOnClipboard()) return Paste(sheet, area, *copied, options);
    if (!Clipboard().HasText()) return std::nullopt;
    return Paste(sheet, area, SplitIntoRows(Clipboard().AsText()));
}

// If no cells were copied, the new data holds a null pointer, so HasCopiedCells stays false and
// PasteCells reads the text.
void ReplaceClipboardText(const QString& text) { PutOnClipboard(CellsOnClipboard(), text); }
