#pragma once

#include <QRect>

#include "platform/controls/win_control.h"

// Cells in columns and rows. The first columns and rows may be fixed as titles. The derived class and OnDrawCell draw
// what a cell shows.
class TCustomGrid : public TWinControl {
    Q_OBJECT

public:
    enum TGridOption {
        goFixedVertLine = 1,
        goFixedHorzLine = 2,
        goVertLine = 4,
        goHorzLine = 8,
        goColSizing = 16,  // the mouse can move the edge between two titles
        goRowSelect = 32,  // the whole row of the current cell is marked
        goEditing = 64,    // F2, Enter or a letter opens an editor in the cell
    };
    Q_DECLARE_FLAGS(TGridOptions, TGridOption)
    Q_FLAG(TGridOptions)
    enum TGridState { gdSelected = 1, gdFocused = 2, gdFixed = 4 };
    Q_DECLARE_FLAGS(TGridStates, TGridState)
    enum TScrollStyle { ssNone, ssHorizontal, ssVertical, ssBoth };
    Q_ENUM(TScrollStyle)
    enum TScrollCode { scLineUp, scLineDown, scPageUp, scPageDown, scPosition, scTop, scBottom };
    using TDrawCellEvent = Event<TObject*, TCanvas&, int, int, const QRect&, TGridStates>;
    using TSelectCellEvent = Event<TObject*, int, int, bool&>;

    int ColCount() const { return int(colWidths_.size()); }
    void SetColCount(int count);
    int RowCount() const { return int(rowHeights_.size()); }
    void SetRowCount(int count);
    int FixedCols() const { return fixedCols_; }
    void SetFixedCols(int count);
    int FixedRows() const { return fixedRows_; }
    void SetFixedRows(int count);
    int DefaultColWidth() const { return defaultColWidth_; }
    void SetDefaultColWidth(int width);  // sets the width of all columns
    int DefaultRowHeight() const { return defaultRowHeight_; }
    void SetDefaultRowHeight(int height);
    int GridLineWidth() const { return lineWidth_; }
    void SetGridLineWidth(int width);
    // -1 hides the column.
    int ColWidths(int col) const;
    void SetColWidths(int col, int width);
    void SetRowHeights(int row, int height);
    TGridOptions Options() const { return options_; }
    void SetOptions(TGridOptions options);
    TScrollStyle ScrollBars() const { return scrollBars_; }
    void SetScrollBars(TScrollStyle bars);

    int Col() const { return col_; }
    void SetCol(int col) { MoveTo(col, row_); }
    int Row() const { return row_; }
    void SetRow(int row) { MoveTo(col_, row); }
    // Makes a cell the current one and scrolls to it, unless SelectCell refuses.
    bool MoveTo(int col, int row);
    int LeftCol() const { return leftCol_; }
    void SetLeftCol(int col);
    int TopRow() const { return topRow_; }
    void SetTopRow(int row);
    int VisibleColCount() const;  // completely visible columns, except the fixed ones
    int VisibleRowCount() const;

    QRect CellRect(int col, int row) const;  // empty if the cell isn't visible
    struct Cell {
        int col, row;
    };
    Cell MouseToCell(int x, int y) const;  // -1 outside all cells

    // Sets the range and position of the vertical scroll bar, for grids that hold only a part of their rows.
    void SetVertScroll(int min, int max, int position);

    TDrawCellEvent OnDrawCell;
    TSelectCellEvent OnSelectCell;
    TNotifyEvent OnTopLeftChanged;
    bool DefaultDrawing = true;  // if true, the grid draws each cell before OnDrawCell does

    std::vector<ListProperty> ListProperties() const override;
    bool SetListProperty(QStringView name, const std::vector<Variant>& values) override;

protected:
    explicit TCustomGrid(TComponent* owner);

    virtual void DrawCell(TCanvas& canvas, int col, int row, const QRect& place, TGridStates state);
    virtual bool SelectCell(int col, int row);
    virtual void TopLeftChanged() { OnTopLeftChanged(this); }
    virtual void ColWidthsChanged() {}
    virtual void SizeChanged() {}
    // Called when the user moves the vertical scroll bar. Returns true if an override has handled that.
    virtual bool VertScroll(TScrollCode, int /*position*/) { return false; }
    // EditedText returns the text with which an editor in a cell opens. SetEditedText stores its text when it closes.
    virtual QString EditedText(int /*col*/, int /*row*/) const { return {}; }
    virtual void SetEditedText(int /*col*/, int /*row*/, const QString&) {}
    void OpenEditor(const QString& text, bool selected);

    bool ReportsClicksItself() const override { return true; }
    void Paint(TCanvas& canvas) override;
    void KeyDown(quint16& key, TShiftState shift) override;
    void KeyPress(QChar& key) override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void MouseMove(TShiftState shift, int x, int y) override;
    void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
    void DblClick() override;
    bool HandleWidgetEvent(QEvent& event) override;
    QSize PreferredSize() const override;
    bool WantsKey(quint16 key) const override;

private:
    struct Span {
        int index, start, size;
    };
    std::vector<Span> Columns() const;  // the visible columns, from left to right
    std::vector<Span> Rows() const;
    std::vector<Span> VisibleSpans(const std::vector<int>& sizes, int fixed, int first, int room) const;
    int FirstColumnFor(int col) const;
    int FirstRowFor(int row) const;
    int ColumnEdgeAt(int x) const;
    void UpdateScrollBars();
    void CloseEditor();

    int defaultColWidth_ = 64;
    int defaultRowHeight_ = 24;
    std::vector<int> colWidths_ = std::vector<int>(5, defaultColWidth_);
    std::vector<int> rowHeights_ = std::vector<int>(5, defaultRowHeight_);
    int fixedCols_ = 1;
    int fixedRows_ = 1;
    int lineWidth_ = 1;
    int col_ = 1;
    int row_ = 1;
    int leftCol_ = 1;
    int topRow_ = 1;
    int resizedCol_ = -1;  // the column that the mouse is resizing, or -1
    TGridOptions options_ = TGridOptions(goFixedVertLine | goFixedHorzLine | goVertLine | goHorzLine | goColSizing);
    TScrollStyle scrollBars_ = ssBoth;
    bool ownVertScroll_ = false;
    bool scrolling_ = false;
    QWidget* editor_ = nullptr;
};
Q_DECLARE_OPERATORS_FOR_FLAGS(TCustomGrid::TGridOptions)
Q_DECLARE_OPERATORS_FOR_FLAGS(TCustomGrid::TGridStates)

// Keeps a text for each cell.
class TStringGrid : public TCustomGrid {
    Q_OBJECT
    Q_PROPERTY(int ColCount READ ColCount WRITE SetColCount)
    Q_PROPERTY(int RowCount READ RowCount WRITE SetRowCount)
    Q_PROPERTY(int FixedCols READ FixedCols WRITE SetFixedCols)
    Q_PROPERTY(int FixedRows READ FixedRows WRITE SetFixedRows)
    Q_PROPERTY(int DefaultColWidth READ DefaultColWidth WRITE SetDefaultColWidth)
    Q_PROPERTY(int DefaultRowHeight READ DefaultRowHeight WRITE SetDefaultRowHeight)
    Q_PROPERTY(int GridLineWidth READ GridLineWidth WRITE SetGridLineWidth)
    Q_PROPERTY(TGridOptions Options READ Options WRITE SetOptions)
    Q_PROPERTY(TScrollStyle ScrollBars READ ScrollBars WRITE SetScrollBars)
    Q_PROPERTY(bool DefaultDrawing MEMBER DefaultDrawing)
    Q_PROPERTY(TDrawCellEvent OnDrawCell MEMBER OnDrawCell)
    Q_PROPERTY(TSelectCellEvent OnSelectCell MEMBER OnSelectCell)
    Q_PROPERTY(TNotifyEvent OnTopLeftChanged MEMBER OnTopLeftChanged)

public:
    explicit TStringGrid(TComponent* owner = nullptr) : TCustomGrid(owner) {}

    // Returns an empty text for a cell that was never written or lies outside the grid.
    QString Cells(int col, int row) const;
    void SetCells(int col, int row, const QString& text);
    void ClearRow(int row);
    void CopyRow(int from, int to);

protected:
    void DrawCell(TCanvas& canvas, int col, int row, const QRect& place, TGridStates state) override;
    QString EditedText(int col, int row) const override { return Cells(col, row); }
    void SetEditedText(int col, int row, const QString& text) override { SetCells(col, row, text); }

private:
    QString& CellAt(int col, int row);

    std::vector<QStringList> rows_;  // only the rows and cells that were written
};
