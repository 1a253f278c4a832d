#pragma once

#include "framework/reports/sheet_rapor_book.h"
#include "platform/workbook/cell_style.h"

// The classic report book, which reports get by default. Everything counts from 1, and an invalid position raises
// ESpreadSheetError. Reading a cell doesn't create it, and formats also apply to cells that are written later. Widths
// are in 1/256 of a digit of the default font, heights in twips. Each sheet has its own page set-up; a new sheet copies
// that of the current one.
class TRaporBookFormulaOne : public TSheetRaporBook {
    Q_OBJECT

public:
    explicit TRaporBookFormulaOne(TComponent* owner = nullptr);

    // Used by draft printing, the page set-up window and right-to-left reports, which support only this book.
    PageSetup& Setup() const override;
    void SetFontCharSet(int charSet);  // for the selected cells
    void ReverseColumns();             // on the current sheet, with their widths

    bool IsClassic() const override { return true; }
    bool GetRepaint() const override { return repaints_; }
    void SetRepaint(bool repaints) override;
    QString Title() const override { return title_; }
    void SetTitle(const QString& title) override { title_ = title; }

    QString GetTextRC(int row, int col) override;
    void SetTextRC(int row, int col, const QString& text) override;  // stores only the first 254 characters
    double GetNumberRC(int row, int col) override;
    void SetNumberRC(int row, int col, double number) override;
    QString GetFormatedTextRC(int row, int col) override;
    QString GetFormulaRC(int row, int col) override;  // returned without its "="
    void SetFormulaRC(int row, int col, const QString& formula) override;
    QString GetFormulaLocalRC(int row, int col) override { return GetFormulaRC(row, col); }
    void SetFormulaLocalRC(int row, int col, const QString& formula) override;
    QString GetRowText(int row) const override;  // the texts of its cells, separated by tabs
    void SetRowText(int row, const QString& text) override;
    // A first row or column of -1 means all rows or columns, here and in SetSelection.
    void ClearRange(int row1, int col1, int row2, int col2, qint16 clearType) override;
    void EditClear(int clearType) override;

    QString NumberFormat() const override;
    void SetNumberFormat(const QString& code) override;
    std::unique_ptr<TCellFormat> GetCellFormat() const override;
    void SetCellFormat(const TCellFormat& format) override;  // doesn't change the character set
    void ResetAllCellFormat() override;
    void GetAlignment(qint16& horizontal, bool& wordWrap, qint16& vertical, qint16& orientation) const override;
    void SetAlignment(int horizontal, bool wordWrap, qint16 vertical, qint16) override;
    int HAlign() const override { return AlignmentCodeOf(FirstSelectedStyle().horizontal); }
    void SetHAlign(int code) override;
    int VAlign() const override { return AlignmentCodeOf(FirstSelectedStyle().vertical); }
    // The line styles are numbered as in LineStyle; -1 leaves a line unchanged.
    void SetBorder(qint16 outline, qint16 left, qint16 right, qint16 top, qint16 bottom, qint16 shade,
                   TColor outlineColor, TColor leftColor, TColor rightColor, TColor topColor,
                   TColor bottomColor) override;
    bool ShowZeroValues() const override;
    void SetShowZeroValues(bool show) override;

    void GetFont(QString& name, qint16& size, bool& bold, bool& italic, bool& underline, bool& strikeout, TColor& color,
                 bool& outline, bool& shadow) const override;
    void SetFont(const QString& name, qint16 size, bool bold, bool italic, bool underline, bool strikeout, TColor color,
                 bool, bool) override;
    QString FontName() const override { return FirstSelectedStyle().font.name; }
    void SetFontName(const QString& name) override { ChangeFont(&CellFont::name, name); }
    qint16 FontSize() const override { return qint16(FirstSelectedStyle().font.size); }
    void SetFontSize(qint16 size) override { ChangeFont<int>(&CellFont::size, size); }
    bool FontBold() const override { return FirstSelectedStyle().font.bold; }
    void SetFontBold(bool on) override { ChangeFont(&CellFont::bold, on); }
    bool FontItalic() const override { return FirstSelectedStyle().font.italic; }
    void SetFontItalic(bool on) override { ChangeFont(&CellFont::italic, on); }
    bool FontUnderline() const override { return FirstSelectedStyle().font.underline; }
    void SetFontUnderline(bool on) override { ChangeFont(&CellFont::underline, on); }
    bool FontStrikeout() const override { return FirstSelectedStyle().font.strikeOut; }
    void SetFontStrikeout(bool on) override { ChangeFont(&CellFont::strikeOut, on); }
    TColor FontColor() const override { return FirstSelectedStyle().font.color; }
    void SetFontColor(TColor color) override { ChangeFont(&CellFont::color, color); }
    // A new default also changes the cells of all sheets that had the old default.
    QString DefaultFontName() const override { return defaultFont_.name; }
    void SetDefaultFontName(const QString& name) override;
    qint16 DefaultFontSize() const override { return qint16(defaultFont_.size); }
    void SetDefaultFontSize(qint16 size) override;
    int DefaultFontCharSet() const override { return defaultFont_.charSet; }
    void SetDefaultFontCharSet(int charSet) override;

    int GetColWidth(int col) const override;
    void SetColWidth(int col, int width) override;
    void SetColWidth(int col1, int col2, qint16 width, bool isDefault) override;
    void SetColWidthAuto(int row1, int col1, int row2, int col2, bool setsDefaults) override;
    void SetRowHeight(int row1, int row2, qint16 twips, bool isDefault) override;
    void SetRowHeightAuto(int row1, int col1, int row2, int col2, bool) override;
    void SetRowHidden(int row1, int row2, bool hidden) override { Hide(Axis::Rows, row1, row2, hidden); }
    void SetColHidden(int col1, int col2, bool hidden) override { Hide(Axis::Columns, col1, col2, hidden); }
    void InsertRow() override { InsertLines(Axis::Rows); }
    void InsertColumn() override { InsertLines(Axis::Columns); }
    // Frozen rows and columns always begin with the first one.
    int FixedRow() const override { return 1; }
    void SetFixedRow(int) override {}
    int FixedRows() const override;
    void SetFixedRows(int count) override { FreezeLines(Axis::Rows, count); }
    int FixedCol() const override { return 1; }
    void SetFixedCol(int) override {}
    int FixedCols() const override;
    void SetFixedCols(int count) override { FreezeLines(Axis::Columns, count); }

    void SetNumSheets(int count) override;
    void SetSheet(int sheet) override;
    void SetSheetName(int sheet, const QString& name) override;

    void SetSelection(int row1, int col1, int row2, int col2) override;
    void GetSelection(qint16 selection, int& row1, int& col1, int& row2, int& col2) const override;
    void SetActiveCell(int row, int col) override;
    int TopRow() const override;
    void SetTopRow(int row) override;
    void TwipsToRC(int x, int y, int& row, int& col) const override;  // 0 outside the cells

    QString PrintHeader() const override;
    void SetPrintHeader(const QString& codes) override;
    double PrintRightMargin() const override;
    void SetPrintRightMargin(double inches) override;
    double PrintTopMargin() const override;
    void SetPrintTopMargin(double inches) override;
    qint16 PrintScale() const override;
    void SetPrintScale(qint16 percent) override;
    void AddRowPageBreak(int row) override;
    int NextRowPageBreak(int row) override;  // the next page break at or after the row; 0 for none
    void RemoveRowPageBreak(int row) override;
    QString Write(const QString& fileName, qint16 fileType) override;

    // Functions that only the other book has. Reports call them on either book, so they exist here but do nothing.
    void ResetDefaults() override {}
    void BeginUpdate() override {}
    void EndUpdate() override {}
    void SetFormatedTextRC(int, int, const QString&) override {}
    QString ColNumberFormat(int) const override { return {}; }
    void SetColNumberFormat(int, const QString&) override {}
    void SetVAlign(int) override {}
    void AddSheet() override {}
    void FreezePanel(bool) override {}
    QString PrintHeaderLeft() const override { return {}; }
    void SetPrintHeaderLeft(const QString&) override {}
    QString PrintHeaderCenter() const override { return {}; }
    void SetPrintHeaderCenter(const QString&) override {}
    QString PrintHeaderRight() const override { return {}; }
    void SetPrintHeaderRight(const QString&) override {}
    void ExportToPDF(const QString&) override {}
    QString GetSaveDialogFilter() const override { return {}; }

private:
    void HandleLoadedSheets() override;
    void PrepareSheet(TdxSpreadSheetTableView& view);
    const CellStyle& FirstSelectedStyle() const;
    void ChangeSelectedCells(const std::function<void(CellStyle&)>& change);
    template <class Value>
    void ChangeFont(Value CellFont::*field, const Value& value) {
        ChangeSelectedCells([&](CellStyle& style) { style.font.*field = value; });
    }
    template <class Value>
    void ChangeDefaultFont(Value CellFont::*field, const Value& value);
    void SetFormula(int row, int col, const QString& formula, Notation notation);
    void Clear(const CellArea& area, int clearType);
    void SetColumnWidth(Worksheet& sheet, int column, int width) const;
    CellArea LinesToChange(Axis axis, int first, int last) const;
    void Hide(Axis axis, int first, int last, bool hidden);
    void InsertLines(Axis axis);
    void FreezeLines(Axis axis, int count);

    CellFont defaultFont_;
    QString title_;
    bool repaints_ = true;
};
