#pragma once

#include <functional>
#include <map>
#include <set>
#include <span>

#include "platform/workbook/blank_styles.h"
#include "platform/workbook/page_setup.h"
#include "platform/workbook/sheet_cell.h"

// A row or a column. It exists from its first cell on, but may be given a size before that.
struct SheetLine {
    static constexpr int UsualSize = -1;

    qint16 size = UsualSize;  // pixels
    bool exists = false;
    bool hidden = false;
    quint8 outlineLevel = 0;  // how many groups it is in
    int requestedSize = -1;   // in the unit of the one who set the size, for him to read back exactly
};

// What hangs on a cell beside its value.
struct CellNote {
    QString comment;
    QString link;  // see IsLinkAddress

    friend bool operator==(const CellNote&, const CellNote&) = default;
};
// Web pages and mail only: a sheet may be anybody's, and a link to a file could start a program.
bool IsLinkAddress(const QString& address);

// The cells of a sheet. Only those that were created take room; what writes to a cell creates it, and raises
// ESpreadSheetError for a place beyond the sheet.
class Worksheet {
public:
    using StyleChange = std::function<void(CellStyle&)>;

    Worksheet(Workbook& book, QString name) : book_(&book), name_(std::move(name)) {}

    Workbook& Book() const { return *book_; }
    const QString& Name() const { return name_; }
    void SetName(const QString& name);  // raises for one that a sheet can't have, or that another has

    const SheetCell* Find(CellPosition at) const;
    void Create(CellPosition at) { FindOrCreate(at); }
    std::span<const SheetCell> CellsOfRow(int row, int firstColumn = 0,
                                          int lastColumn = LineLimit(Axis::Columns) - 1) const;
    // The cells that exist, row by row.
    template <class Visit>
    void ForEachCell(const CellArea& area, Visit visit) const {
        for (int row = area.first.row; row <= std::min(area.last.row, Count(Axis::Rows) - 1); ++row)
            for (const SheetCell& cell : CellsOfRow(row, area.first.column, area.last.column))
                visit(CellPosition{row, cell.column}, cell);
    }

    // That of a formula is its result.
    CellValue Value(CellPosition at) const;
    CellValue ValueOf(const SheetCell& cell) const;
    void SetValue(CellPosition at, const CellValue& value);
    void SetNumber(CellPosition at, double number, const QString& numberFormat);
    void SetFormula(CellPosition at, CellFormula formula);

    const CellStyle& Style(CellPosition at) const;
    const CellStyle& StyleOf(const SheetCell& cell) const;
    void SetStyle(CellPosition at, const CellStyle& style);
    void SetStyle(CellPosition at, StyleId style);
    // These leave out the cells that don't exist.
    void ChangeStyle(const CellArea& area, const StyleChange& change);
    void ClearValues(const CellArea& area);
    // For the cells that it has and those to come; it creates none.
    void Format(const CellArea& area, const StyleChange& change);
    const BlankStyles& Blanks() const { return blanks_; }
    // The cells exist no longer; those written there later begin with the blank style of their place.
    void Erase(const CellArea& area);

    // The first cell of such an area takes the room of all.
    const std::vector<CellArea>& MergedAreas() const { return merged_; }
    void Merge(const CellArea& area);  // those that it touches are parted
    void Unmerge(const CellArea& area);
    // For areas that are known to touch no other: a file has thousands.
    void AddMergedArea(const CellArea& area);

    const std::map<CellPosition, CellNote>& Notes() const { return notes_; }
    CellNote Note(CellPosition at) const;
    void SetNote(CellPosition at, const CellNote& note);

    // While it has one, even an empty one, the user changes nothing on the sheet. It keeps slips away, not people.
    std::optional<QString> ProtectionPassword;
    PageSetup Setup;
    std::set<int> RowBreaks;  // the rows that begin a page
    CellPosition FrozenAt;    // the rows above this cell and the columns before it don't scroll

    // Up to the last one that exists.
    int Count(Axis axis) const { return LinesOf(axis).used; }
    // The area without what lies behind the last row and column; its first cell always stays.
    CellArea UsedPartOf(CellArea area) const;
    SheetLine Line(Axis axis, int index) const;
    int SizeOf(Axis axis, int index) const;
    static constexpr int UsualSize(Axis axis) { return axis == Axis::Rows ? 20 : 85; }
    static constexpr int LargestSize(Axis axis) { return axis == Axis::Rows ? 545 : 1790; }
    void SetSize(Axis axis, int index, int pixels, int requestedSize = -1);
    void ResetSize(Axis axis, int index);  // a row is then as high as its texts need
    void SetOutlineLevel(Axis axis, int index, int level);
    // Up to the last one that exists or has a size, is hidden or grouped.
    int StoredLineCount(Axis axis) const { return int(LinesOf(axis).all.size()); }
    void SetHidden(Axis axis, int index, bool hidden);
    // Formulas go on reading the cells that they read before.
    void Insert(Axis axis, int first, int count);
    void Delete(Axis axis, int first, int count);
    // For those who read from the right. Formulas give way to their results.
    void ReverseColumns();
    // Changes whenever lines get another size or place.
    quint64 LayoutRevision() const { return layoutRevision_; }

    // A calculation reads these cells: when one of them changes, the results are out of date.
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
    std::vector<std::vector<SheetCell>> cells_;  // by row, each in the order of its columns
    BlankStyles blanks_;
    std::vector<CellArea> merged_;
    std::map<CellPosition, CellNote> notes_;
    Lines rows_;
    Lines columns_;
    quint64 layoutRevision_ = 0;
    mutable CellArea areaRead_;  // around all that calculations have read in the edition readInRevision_
    mutable quint64 readInRevision_ = 0;
};
