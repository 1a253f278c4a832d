#pragma once

#include <functional>
#include <map>
#include <set>
#include <span>

#include "platform/workbook/blank_styles.h"
#include "platform/workbook/page_setup.h"
#include "platform/workbook/sheet_cell.h"

// A row or a column. It exists as soon as it has a cell, but may be given a size before that.
struct SheetLine {
    static constexpr int UsualSize = -1;

    qint16 size = UsualSize;  // pixels
    bool exists = false;
    bool hidden = false;
    quint8 outlineLevel = 0;  // how many groups it is in
    int requestedSize = -1;   // in the unit of the code that set it, which can then read back the exact size
};

struct CellNote {
    QString comment;
    QString link;  // see IsLinkAddress

    friend bool operator==(const CellNote&, const CellNote&) = default;
};
// Allows only web and mail addresses, since a sheet may come from anybody, and a link to a file could start a program.
bool IsLinkAddress(const QString& address);

// The cells of a sheet. Only cells that were created need memory. Functions that write to a cell create it, and raise
// ESpreadSheetError for a position beyond the sheet.
class Worksheet {
public:
    using StyleChange = std::function<void(CellStyle&)>;

    Worksheet(Workbook& book, QString name) : book_(&book), name_(std::move(name)) {}

    Workbook& Book() const { return *book_; }
    const QString& Name() const { return name_; }
    void SetName(const QString& name);  // raises ESpreadSheetError for an invalid name, or one of another sheet

    const SheetCell* Find(CellPosition at) const;
    void Create(CellPosition at) { FindOrCreate(at); }
    std::span<const SheetCell> CellsOfRow(int row, int firstColumn = 0,
                                          int lastColumn = LineLimit(Axis::Columns) - 1) const;
    // Visits the cells that exist, row by row.
    template <class Visit>
    void ForEachCell(const CellArea& area, Visit visit) const {
        for (int row = area.first.row; row <= std::min(area.last.row, Count(Axis::Rows) - 1); ++row)
            for (const SheetCell& cell : CellsOfRow(row, area.first.column, area.last.column))
                visit(CellPosition{row, cell.column}, cell);
    }

    // The value of a formula is its result.
    CellValue Value(CellPosition at) const;
    CellValue ValueOf(const SheetCell& cell) const;
    void SetValue(CellPosition at, const CellValue& value);
    void SetNumber(CellPosition at, double number, const QString& numberFormat);
    void SetFormula(CellPosition at, CellFormula formula);

    const CellStyle& Style(CellPosition at) const;
    const CellStyle& StyleOf(const SheetCell& cell) const;
    void SetStyle(CellPosition at, const CellStyle& style);
    void SetStyle(CellPosition at, StyleId style);
    // These two change only cells that exist.
    void ChangeStyle(const CellArea& area, const StyleChange& change);
    void ClearValues(const CellArea& area);
    // Changes the style of existing cells and of those that will be created later. It creates none itself.
    void Format(const CellArea& area, const StyleChange& change);
    const BlankStyles& Blanks() const { return blanks_; }
    // Removes the cells. Cells that are written there later begin with the style that blank cells have at that place.
    void Erase(const CellArea& area);

    // In a merged area, the first cell fills the place of all its cells.
    const std::vector<CellArea>& MergedAreas() const { return merged_; }
    void Merge(const CellArea& area);  // unmerges areas that overlap this one
    void Unmerge(const CellArea& area);
    // Merges an area that is known to overlap no other. This saves the search for others, since a file may have
    // thousands.
    void AddMergedArea(const CellArea& area);

    const std::map<CellPosition, CellNote>& Notes() const { return notes_; }
    CellNote Note(CellPosition at) const;
    void SetNote(CellPosition at, const CellNote& note);

    // While this has a value, even an empty text, the user can't change the sheet. That prevents mistakes, but is no
    // protection against an attacker.
    std::optional<QString> ProtectionPassword;
    PageSetup Setup;
    std::set<int> RowBreaks;  // the rows that begin a page
    CellPosition FrozenAt;    // the rows above this cell and the columns before it don't scroll

    // The number of lines up to the last one that exists.
    int Count(Axis axis) const { return LinesOf(axis).used; }
    // The area without what lies behind the last existing row and column. Its first cell is always included.
    CellArea UsedPartOf(CellArea area) const;
    SheetLine Line(Axis axis, int index) const;
    int SizeOf(Axis axis, int index) const;
    static constexpr int UsualSize(Axis axis) { return axis == Axis::Rows ? 20 : 85; }
    static constexpr int LargestSize(Axis axis) { return axis == Axis::Rows ? 545 : 1790; }
    void SetSize(Axis axis, int index, int pixels, int requestedSize = -1);
    void ResetSize(Axis axis, int index);  // a row is then as high as its texts need
    void SetOutlineLevel(Axis axis, int index, int level);
    // The number of lines up to the last one that exists, has a size of its own, is hidden or is grouped.
    int StoredLineCount(Axis axis) const { return int(LinesOf(axis).all.size()); }
    void SetHidden(Axis axis, int index, bool hidden);
    // Formulas are adjusted, so that they still read the same cells.
    void Insert(Axis axis, int first, int count);
    void Delete(Axis axis, int first, int count);
    // Reverses the order of the columns, for people who read from right to left. Formulas are replaced by their
    // results.
    void ReverseColumns();
    // Changes whenever rows or columns get another size or position.
    quint64 LayoutRevision() const { return layoutRevision_; }

    // Called when a calculation reads these cells, so that a change of one of them makes the results outdated.
    void MarkAsRead(const CellArea& area) const;

private:
    friend class Workbook;

    struct Lines {
        std::vector<SheetLine> all;
        int used = 0;
    };

    const Lines& LinesOf(Axis axis) const { return axis == Axis::Rows ? rows_ : columns_; }
    Lines& LinesOf(Axis axis) { return axis == Axis::Rows ? rows_ : columns_; }
    SheetLine& LineToChange(Axis axis, int index);
    void CreateLine(Axis axis, int index);
    SheetCell& FindOrCreate(CellPosition at);
    SheetCell& CellToWrite(CellPosition at);
    template <class Change>
    void ChangeCells(const CellArea& area, Change change);
    std::function<StyleId(StyleId)> CachedStyleChange(const StyleChange& change) const;
    void ShiftCells(Axis axis, int first, int count);
    void MoveLines(Axis axis, int first, int count);
    void NotifyLayoutChange();

    Workbook* book_;
    QString name_;
    std::vector<std::vector<SheetCell>> cells_;  // by row; the cells of a row are ordered by column
    BlankStyles blanks_;
    std::vector<CellArea> merged_;
    std::map<CellPosition, CellNote> notes_;
    Lines rows_;
    Lines columns_;
    quint64 layoutRevision_ = 0;
    mutable CellArea areaRead_;  // covers all cells that calculations read in the revision readInRevision_
    mutable quint64 readInRevision_ = 0;
};
