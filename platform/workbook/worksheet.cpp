/*
 * Keeps a sheet as rows of ordered cells, holding only those that were created. Writes to a single
 * cell go through FindOrCreate, values by way of CellToWrite, so that a new cell gets the blank
 * style of its place and its row and column count as existing. MarkAsRead records what
 * calculations have read, and CellToWrite drops the book's results only when it hits that area.
 * Insert and Delete check the limits and leave the work to MoveLines, which moves cells, merged
 * areas, notes and breaks and then adjusts the formulas of all sheets.
 */
#include "platform/workbook/worksheet.h"

#include "platform/workbook/calculation.h"
#include "platform/workbook/workbook.h"

namespace {

// Rules for the names of sheets in spreadsheet files.
constexpr qsizetype LongestName = 31;
constexpr QStringView NotInNames = u":\\/?*[]";

// Finds the first cell at `column` or to the right of it, or the row's end. The binary search
// relies on the cells being ordered by column, so code that adds or moves cells must keep that
// order.
template <class Cells>
auto FirstCellFrom(Cells& row, int column) {
    return std::ranges::lower_bound(row, column, {}, [](const SheetCell& cell) { return int(cell.column); });
}

// Inserts `count` empty items at `first`, or removes items there if `count` is negative.
template <class Item>
void Shift(std::vector<Item>& items, int first, int count) {
    const int size = int(items.size());
    if (first >= size) return;
    if (count < 0) {
        items.erase(items.begin() + first, items.begin() + std::min(first - count, size));
    } else {
        // The empty items are added at the end and then rotated to `first`: inserting 2 at 1 into
        // a b c gives a b c _ _, then a _ _ b c.
        items.resize(size_t(size + count));
        std::rotate(items.begin() + first, items.begin() + size, items.end());
    }
}

[[noreturn]] void RaiseBeyondSheet() {
    throw ESpreadSheetError(u"Sayfaya sığmıyor: satır ya da kolon sınırı aşıldı"_s);
}

}  // namespace

bool IsLinkAddress(const QString& address) {
    constexpr qsizetype longest = 255;  // the longest address that every file can store
    return address.size() <= longest &&
           std::ranges::any_of(std::array{u"http://", u"https://", u"mailto:"}, [&](QStringView scheme) {
               return address.startsWith(scheme) && address.size() > scheme.size();
           });
}

void Worksheet::SetName(const QString& name) {
    if (name.trimmed().isEmpty() || name.size() > LongestName ||
        std::ranges::any_of(name, [](QChar c) { return NotInNames.contains(c); }))
        throw ESpreadSheetError(
            u"Sayfa adı boş olamaz, %1 harfi geçemez ve şunları içeremez: %2"_s.arg(LongestName).arg(NotInNames));
    if (name.startsWith(u'\'') || name.endsWith(u'\''))  // spreadsheet files don't allow this
        throw ESpreadSheetError(u"Sayfa adı kesme işaretiyle başlayamaz ve bitemez."_s);
    if (const Worksheet* const other = book_->FindSheet(name); other && other != this)
        throw ESpreadSheetError(u"'%1' adında bir sayfa zaten var"_s.arg(name));
    name_ = name;
    book_->NotifyChange();
}

// The span points into the row's own memory, so it is valid only until a cell is created in that
// row or removed from it.
std::span<const SheetCell> Worksheet::CellsOfRow(int row, int firstColumn, int lastColumn) const {
    if (row < 0 || row >= int(cells_.size())) return {};
    const std::vector<SheetCell>& cells = cells_[size_t(row)];
    const auto first = FirstCellFrom(cells, firstColumn);
    return {first, std::find_if(first, cells.end(), [=](const SheetCell& cell) { return cell.column > lastColumn; })};
}

const SheetCell* Worksheet::Find(CellPosition at) const {
    const auto cells = CellsOfRow(at.row, at.column, at.column);
    return cells.empty() ? nullptr : &cells.front();
}

SheetCell& Worksheet::FindOrCreate(CellPosition at) {
    if (!at.IsOnSheet()) RaiseBeyondSheet();
    if (at.row >= int(cells_.size())) cells_.resize(size_t(at.row) + 1);
    std::vector<SheetCell>& row = cells_[size_t(at.row)];
    // The rows of a report usually have the same number of cells.
    if (row.empty() && at.row > 0) row.reserve(cells_[size_t(at.row) - 1].size());
    // A cell to the right of all others goes to the end without a search, which keeps filling a
    // row from left to right cheap.
    const auto place = row.empty() || row.back().column < at.column ? row.end() : FirstCellFrom(row, at.column);
    if (place != row.end() && place->column == at.column) return *place;
    CreateLine(Axis::Rows, at.row);
    CreateLine(Axis::Columns, at.column);
    book_->NotifyChange();
    return *row.emplace(place, at.column, blanks_.At(at));
}

SheetCell& Worksheet::CellToWrite(CellPosition at) {
    SheetCell& cell = FindOrCreate(at);
    // Only a write into cells that were read in the present revision can make results outdated.
    // The area is one rectangle around all reads, so after reads of A1 and C3 a write to B2 counts
    // as well.
    if (readInRevision_ == book_->Revision() && areaRead_.Contains(at)) book_->InvalidateResults();
    book_->NotifyChange();
    return cell;
}

void Worksheet::MarkAsRead(const CellArea& area) const {
    // The area belongs to one revision: the first read in a newer revision replaces it, and later
    // reads widen it.
    areaRead_ = readInRevision_ == book_->Revision() ? areaRead_.UnionWith(area) : area;
    readInRevision_ = book_->Revision();
}

CellValue Worksheet::Value(CellPosition at) const {
    const SheetCell* const cell = Find(at);
    return cell ? ValueOf(*cell) : CellValue();
}

CellValue Worksheet::ValueOf(const SheetCell& cell) const {
    return cell.Formula() ? Calculate(*this, *cell.Formula()) : cell.Constant();
}

void Worksheet::SetValue(CellPosition at, const CellValue& value) { CellToWrite(at).Set(value); }
void Worksheet::SetFormula(CellPosition at, CellFormula formula) {
    formula.begunInRevision = formula.calculatedInRevision = 0;
    CellToWrite(at).Set(std::move(formula));
}

void Worksheet::SetNumber(CellPosition at, double number, const QString& numberFormat) {
    SheetCell& cell = CellToWrite(at);
    cell.Set(number);
    cell.style = book_->Styles().WithNumberFormat(cell.style, numberFormat);
}

const CellStyle& Worksheet::StyleOf(const SheetCell& cell) const { return book_->Styles()[cell.style]; }

const CellStyle& Worksheet::Style(CellPosition at) const {
    const SheetCell* const cell = Find(at);
    return book_->Styles()[cell ? cell->style : blanks_.At(at)];
}

void Worksheet::SetStyle(CellPosition at, const CellStyle& style) { SetStyle(at, book_->Styles().IdOf(style)); }

void Worksheet::SetStyle(CellPosition at, StyleId style) {
    // This uses FindOrCreate instead of CellToWrite, so a change of style alone keeps the
    // calculated results.
    FindOrCreate(at).style = style;
    book_->NotifyChange();
}

template <class Change>
void Worksheet::ChangeCells(const CellArea& area, Change change) {
    // The cast is allowed because the cells themselves aren't const, only the access through
    // ForEachCell is. `change` must not create or remove cells, since the loop walks the memory of
    // the rows.
    ForEachCell(area, [&](CellPosition, const SheetCell& cell) { change(const_cast<SheetCell&>(cell)); });
    book_->NotifyChange();
}

// Applies `change` only once to each style, and reuses the result for other cells with that style.
std::function<StyleId(StyleId)> Worksheet::CachedStyleChange(const StyleChange& change) const {
    // The returned function holds `change` by reference, so it must not outlive the caller's
    // `change`.
    return [&styles = book_->Styles(), &change, changed = std::unordered_map<StyleId, StyleId>()](StyleId id) mutable {
        const auto [entry, isNew] = changed.try_emplace(id);
        if (isNew) {
            CellStyle style = styles[id];
            change(style);
            entry->second = styles.IdOf(style);
        }
        return entry->second;
    };
}

void Worksheet::ChangeStyle(const CellArea& area, const StyleChange& change) {
    const auto restyled = CachedStyleChange(change);
    ChangeCells(area, [&](SheetCell& cell) { cell.style = restyled(cell.style); });
}

void Worksheet::Format(const CellArea& area, const StyleChange& change) {
    const auto restyled = CachedStyleChange(change);
    // Counts the cells of the area that don't exist. With 3 rows, 2 columns and 4 existing cells,
    // 6 - 4 = 2 are missing, so the blank styles change too. If none is missing, they stay as they
    // are.
    qint64 missing = qint64(area.Count(Axis::Rows)) * area.Count(Axis::Columns);
    ChangeCells(area, [&](SheetCell& cell) {
        cell.style = restyled(cell.style);
        --missing;
    });
    if (missing > 0) blanks_.Change(area, restyled);
}

void Worksheet::Erase(const CellArea& area) {
    for (int row = area.first.row; row <= area.last.row && row < int(cells_.size()); ++row) {
        std::vector<SheetCell>& cells = cells_[size_t(row)];
        cells.erase(FirstCellFrom(cells, area.first.column), FirstCellFrom(cells, area.last.column + 1));
    }
    // An erased cell may have been the last of its row or column, so the existence of the lines is
    // worked out afresh from the remaining cells. Sizes, hiding and groups stay.
    for (Lines* lines : {&rows_, &columns_}) {
        lines->used = 0;
        for (SheetLine& line : lines->all) line.exists = false;
    }
    for (int row = 0; row < int(cells_.size()); ++row) {
        if (!cells_[size_t(row)].empty()) CreateLine(Axis::Rows, row);
        for (const SheetCell& cell : cells_[size_t(row)]) CreateLine(Axis::Columns, cell.column);
    }
    // The union equals the area only if the merged area lies wholly inside it. Erasing A1:C3
    // removes the merged B2:C3 but keeps C3:D4.
    std::erase_if(merged_, [&](const CellArea& merged) { return area.UnionWith(merged) == area; });
    std::erase_if(notes_, [&](const auto& note) { return area.Contains(note.first); });
    book_->InvalidateResults();
    NotifyLayoutChange();
}

CellNote Worksheet::Note(CellPosition at) const {
    const auto found = notes_.find(at);
    return found == notes_.end() ? CellNote() : found->second;
}

void Worksheet::SetNote(CellPosition at, const CellNote& note) {
    // An empty note is removed instead of stored. Any other gets a cell, and ReverseColumns relies
    // on notes lying within the existing columns.
    if (note == CellNote()) {
        notes_.erase(at);
    } else {
        Create(at);
        notes_[at] = note;
    }
    book_->NotifyChange();
}

void Worksheet::Unmerge(const CellArea& area) {
    if (std::erase_if(merged_, [&](const CellArea& merged) { return merged.Overlaps(area); })) NotifyLayoutChange();
}

void Worksheet::Merge(const CellArea& area) {
    Unmerge(area);
    AddMergedArea(area);
}

void Worksheet::AddMergedArea(const CellArea& area) {
    if (area.first != area.last) merged_.push_back(area);
    NotifyLayoutChange();
}

void Worksheet::ClearValues(const CellArea& area) {
    book_->InvalidateResults();
    ChangeCells(area, [](SheetCell& cell) { cell.Set(CellValue()); });
}

CellArea Worksheet::UsedPartOf(CellArea area) const {
    // Count - 1 is the last existing line, or -1 on an empty sheet. With 10 rows, an area of rows
    // 2 to 99 ends at 9, and one that begins at 20 ends at 20. std::clamp needs an area whose
    // first line isn't behind its last.
    for (const Axis axis : {Axis::Rows, Axis::Columns})
        area.last[axis] = std::clamp(Count(axis) - 1, area.first[axis], area.last[axis]);
    return area;
}

SheetLine Worksheet::Line(Axis axis, int index) const {
    const std::vector<SheetLine>& lines = LinesOf(axis).all;
    return index >= 0 && index < int(lines.size()) ? lines[size_t(index)] : SheetLine();
}

// Stores all lines up to `index`, but that alone doesn't make them exist. The reference is valid
// until the list grows again.
SheetLine& Worksheet::LineToChange(Axis axis, int index) {
    if (index < 0 || index >= LineLimit(axis)) RaiseBeyondSheet();
    std::vector<SheetLine>& lines = LinesOf(axis).all;
    if (index >= int(lines.size())) lines.resize(size_t(index) + 1);
    return lines[size_t(index)];
}

void Worksheet::CreateLine(Axis axis, int index) {
    LineToChange(axis, index).exists = true;
    LinesOf(axis).used = std::max(Count(axis), index + 1);
}

int Worksheet::SizeOf(Axis axis, int index) const {
    const int size = Line(axis, index).size;
    return size == SheetLine::UsualSize ? UsualSize(axis) : size;
}

void Worksheet::SetSize(Axis axis, int index, int pixels, int requestedSize) {
    SheetLine& line = LineToChange(axis, index);
    line.size = qint16(std::clamp(pixels, 0, LargestSize(axis)));
    line.requestedSize = requestedSize;
    NotifyLayoutChange();
}

void Worksheet::ResetSize(Axis axis, int index) {
    if (Line(axis, index).size == SheetLine::UsualSize) return;
    SheetLine& line = LineToChange(axis, index);
    line.size = line.requestedSize = SheetLine::UsualSize;
    NotifyLayoutChange();
}

void Worksheet::SetOutlineLevel(Axis axis, int index, int level) {
    constexpr int deepest = 7;
    LineToChange(axis, index).outlineLevel = quint8(std::clamp(level, 0, deepest));
}

void Worksheet::SetHidden(Axis axis, int index, bool hidden) {
    LineToChange(axis, index).hidden = hidden;
    NotifyLayoutChange();
}

void Worksheet::Insert(Axis axis, int first, int count) {
    // An insertion may not push an existing line off the sheet. The count is compared with the
    // room that is left, since adding it to a position could overflow.
    if (first < 0 || count > LineLimit(axis) - std::max(Count(axis), first)) RaiseBeyondSheet();
    if (count > 0) MoveLines(axis, first, count);
}

void Worksheet::Delete(Axis axis, int first, int count) {
    if (first < 0 || count > LineLimit(axis) - first) RaiseBeyondSheet();
    if (count > 0) MoveLines(axis, first, -count);
}

void Worksheet::MoveLines(Axis axis, int first, int count) {
    ShiftCells(axis, first, count);
    blanks_.Shift(axis, first, count);
    std::vector<CellArea> merged;
    for (CellArea area : merged_)
        if (area.AdjustToLineChange(axis, first, count) && area.first != area.last) merged.push_back(area);
    merged_ = std::move(merged);
    // The map is emptied first, so that a moved note can't overwrite one that is still to be
    // moved.
    for (const auto& [at, note] : std::exchange(notes_, {}))
        if (CellArea place = CellArea::Of(at); place.AdjustToLineChange(axis, first, count)) notes_[place.first] = note;
    // Breaks in deleted rows move to the row that takes their place. Deleting 3 rows at 5 turns
    // break 6 into max(3, 5) = 5 and break 9 into 6.
    if (axis == Axis::Rows)
        for (const int row : std::exchange(RowBreaks, {}))
            RowBreaks.insert(row < first ? row : std::max(row + count, first));
    Lines& lines = LinesOf(axis);
    Shift(lines.all, first, count);
    // Insert looks only at existing lines, so lines that merely have settings may now lie beyond
    // the limit. They are dropped.
    lines.all.resize(std::min(lines.all.size(), size_t(LineLimit(axis))));
    // Searches backwards for the last existing line. Its distance to rend() is its index plus 1,
    // or 0 if there is none.
    lines.used =
        int(lines.all.rend() - std::find_if(lines.all.rbegin(), lines.all.rend(), std::mem_fn(&SheetLine::exists)));

    for (int i = 0; i < book_->SheetCount(); ++i) {
        Worksheet& sheet = book_->Sheet(i);
        sheet.ChangeCells(WholeSheet, [&](SheetCell& cell) {
            if (cell.Formula()) cell.Formula()->AdjustToLineChange(sheet, *this, axis, first, count);
        });
    }
    book_->InvalidateResults();
    NotifyLayoutChange();
}

void Worksheet::ShiftCells(Axis axis, int first, int count) {
    if (axis == Axis::Rows) return Shift(cells_, first, count);
    for (std::vector<SheetCell>& row : cells_) {
        // Deleting 2 columns at 3 removes the cells in 3 and 4, and a cell in 5 moves to 3. Later
        // cells move by the same number, so the row stays ordered.
        if (count < 0) row.erase(FirstCellFrom(row, first), FirstCellFrom(row, first - count));
        for (auto cell = FirstCellFrom(row, first); cell != row.end(); ++cell)
            cell->column = quint16(cell->column + count);
    }
}

void Worksheet::ReverseColumns() {
    const int last = Count(Axis::Columns) - 1;
    for (std::vector<SheetCell>& row : cells_) {
        for (SheetCell& cell : row) {
            // Formulas become results before any cell moves, since a formula may read cells of
            // other rows and would find the wrong ones in a half reversed sheet.
            if (cell.Formula()) cell.Set(CellValue(ValueOf(cell)));
        }
    }
    for (std::vector<SheetCell>& row : cells_) {
        // The cells are reversed as well as renumbered, so that the row stays ordered. With 4
        // columns, column 0 becomes 3 and column 1 becomes 2.
        std::ranges::reverse(row);
        for (SheetCell& cell : row) cell.column = quint16(last - cell.column);
    }
    std::reverse(columns_.all.begin(), columns_.all.begin() + last + 1);
    // The former first column, which is now the last, may not have existed. Creating it keeps the
    // rule that the count ends at an existing column.
    if (last >= 0) CreateLine(Axis::Columns, last);
    for (CellArea& area : merged_)
        area = CellArea::Between({area.first.row, last - area.first.column}, {area.last.row, last - area.last.column});
    for (const auto& [at, note] : std::exchange(notes_, {})) notes_[{at.row, last - at.column}] = note;
    book_->InvalidateResults();
    NotifyLayoutChange();
}

void Worksheet::NotifyLayoutChange() {
    ++layoutRevision_;
    book_->NotifyChange();
}
