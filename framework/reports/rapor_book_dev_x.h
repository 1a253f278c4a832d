#pragma once

#include "framework/reports/sheet_rapor_book.h"
#include "platform/workbook/page_setup.h"

// The report book that uses the spreadsheet control, which it adds to its owner under the name "RaporBook". Some
// functions count from 0 and some from 1, as noted at each of them. Reports and scripts rely on that, so don't change
// it. Reading a cell creates it, and formats apply only to cells that exist. The permissions read as false at first,
// but the user may do everything until one of them is set. All sheets share one page set-up. Margins are stored but not
// applied.
class TRaporBookDevX : public TSheetRaporBook {
    Q_OBJECT

public:
    // If `owner` isn't an IRaporBookOwner, all numbers get the NumberFormat of the book.
    explicit TRaporBookDevX(TComponent* owner = nullptr);

    bool IsClassic() const override { return false; }
    void ResetDefaults() override;
    void BeginUpdate() override;
    void EndUpdate() override;

    // These count from 1, and a smaller number means 1. All three texts are the value without its format.
    QString GetTextRC(int row, int col) override;
    QString GetFormatedTextRC(int row, int col) override { return GetTextRC(row, col); }
    QString GetFormulaLocalRC(int row, int col) override { return GetTextRC(row, col); }
    void SetTextRC(int row, int col, const QString& text) override;
    double GetNumberRC(int row, int col) override;  // 0 if the value is no number
    void SetNumberRC(int row, int col, double number) override;
    // These count from 0. All three setters accept a formula in English or local notation.
    QString GetFormulaRC(int row, int col) override;
    void SetFormulaRC(int row, int col, const QString& formula) override;
    void SetFormulaLocalRC(int row, int col, const QString& formula) override;
    void SetFormatedTextRC(int row, int col, const QString& text) override { SetFormulaLocalRC(row, col, text); }
    void ClearRange(int, int, int, int, qint16) override;  // clears the whole sheet

    QString NumberFormat() const override { return numberFormat_; }
    void SetNumberFormat(const QString& code) override;
    QString ColNumberFormat(int col) const override;  // counts from 0
    void SetColNumberFormat(int col, const QString& code) override;
    std::unique_ptr<TCellFormat> GetCellFormat() const override;  // without alignment and fill colours
    void SetCellFormat(const TCellFormat& format) override;       // doesn't change the name of the font
    void GetAlignment(qint16& horizontal, bool&, qint16& vertical, qint16&) const override;
    void SetAlignment(int horizontal, bool, qint16 vertical, qint16) override;
    int HAlign() const override { return Alignments().first; }
    int VAlign() const override { return Alignments().second; }
    bool ShowZeroValues() const override { return showZeroValues_; }
    void SetShowZeroValues(bool show) override;

    // Returns the font of the cell that was last passed to SetActiveCell.
    void GetFont(QString& name, qint16& size, bool& bold, bool& italic, bool& underline, bool& strikeout, TColor& color,
                 bool& outline, bool& shadow) const override;
    void SetFont(const QString& name, qint16 size, bool bold, bool italic, bool underline, bool strikeout, TColor color,
                 bool, bool) override;
    // These read and change the control's own font. The setters for styles and colour also change the selected cells;
    // those for name and size don't.
    QString FontName() const override;
    void SetFontName(const QString& name) override;
    qint16 FontSize() const override;
    void SetFontSize(qint16 size) override;
    bool FontBold() const override;
    void SetFontBold(bool on) override;
    bool FontItalic() const override;
    void SetFontItalic(bool on) override;
    bool FontUnderline() const override;
    void SetFontUnderline(bool on) override;
    bool FontStrikeout() const override;
    void SetFontStrikeout(bool on) override;
    TColor FontColor() const override;
    void SetFontColor(TColor color) override;
    QString DefaultFontName() const override { return defaultFontName_; }
    void SetDefaultFontName(const QString& name) override;
    qint16 DefaultFontSize() const override { return defaultFontSize_; }
    void SetDefaultFontSize(qint16 size) override { defaultFontSize_ = size; }

    // These count from 0. Widths are in pixels.
    int GetColWidth(int col) const override;
    void SetColWidth(int col, int width) override;
    void SetRowHidden(int row1, int row2, bool hidden) override;
    void SetColHidden(int col1, int col2, bool hidden) override;
    // These count from 1.
    void SetColWidth(int col1, int col2, qint16 width, bool) override;
    void SetRowHeight(int row1, int row2, qint16 twips, bool) override;
    void SetColWidthAuto(int, int, int, int, bool) override;  // fits all columns
    void InsertRow() override { InsertLines(Axis::Rows); }
    void InsertColumn() override { InsertLines(Axis::Columns); }
    void FreezePanel(bool freeze) override;

    void SetSheet(int sheet) override;  // adds missing sheets
    void AddSheet() override;
    void SetSheetName(int sheet, const QString& name) override;

    void SetSelection(int row1, int col1, int row2, int col2) override;
    void SetActiveCell(int row, int col) override;
    int TopRow() const override { return topRow_; }
    void SetTopRow(int row) override { topRow_ = row; }  // does not scroll
    // These two return positions that count from 0. But if the first cell of the selection doesn't exist, its row and
    // column are 1; if the last one is missing, the number of rows or columns is returned.
    void GetSelection(qint16, int& row1, int& col1, int& row2, int& col2) const override;
    void TwipsToRC(int x, int y, int& row, int& col) const override;  // `x`, `y` in pixels; -1 outside the cells

    QString PrintHeader() const override { return headerLeft_ + headerCenter_ + headerRight_; }
    QString PrintHeaderLeft() const override { return headerLeft_; }
    void SetPrintHeaderLeft(const QString& text) override { headerLeft_ = text; }
    QString PrintHeaderCenter() const override { return headerCenter_; }
    void SetPrintHeaderCenter(const QString& text) override { headerCenter_ = text; }
    QString PrintHeaderRight() const override { return headerRight_; }
    void SetPrintHeaderRight(const QString& text) override { headerRight_ = text; }
    void AddRowPageBreak(int row) override;
    int NextRowPageBreak(int row) override;  // adds a page break after the row
    // The ending of the name decides the format, unless the type is PdfFile.
    QString Write(const QString& fileName, qint16 fileType) override;
    void ExportToPDF(const QString& fileName) override;
    QString GetSaveDialogFilter() const override;

    // Functions that only the classic book has. Reports call them on either book, so they exist here but do nothing.
    bool GetRepaint() const override { return true; }
    void SetRepaint(bool) override {}
    QString Title() const override { return {}; }
    void SetTitle(const QString&) override {}
    QString GetRowText(int) const override { return {}; }
    void SetRowText(int, const QString&) override {}
    void ResetAllCellFormat() override {}
    void SetHAlign(int) override {}
    void SetVAlign(int) override {}
    void SetBorder(qint16, qint16, qint16, qint16, qint16, qint16, TColor, TColor, TColor, TColor, TColor) override {}
    int DefaultFontCharSet() const override { return 0; }
    void SetDefaultFontCharSet(int) override {}
    void SetRowHeightAuto(int, int, int, int, bool) override {}
    int FixedRow() const override { return 0; }
    void SetFixedRow(int) override {}
    int FixedRows() const override { return 0; }
    void SetFixedRows(int) override {}
    int FixedCol() const override { return 0; }
    void SetFixedCol(int) override {}
    int FixedCols() const override { return 0; }
    void SetFixedCols(int) override {}
    void SetNumSheets(int) override {}
    void EditClear(int) override {}
    void SetPrintHeader(const QString&) override {}
    double PrintRightMargin() const override { return 0; }
    void SetPrintRightMargin(double) override {}
    double PrintTopMargin() const override { return 0; }
    void SetPrintTopMargin(double) override {}
    qint16 PrintScale() const override { return 0; }
    void SetPrintScale(qint16) override {}
    void RemoveRowPageBreak(int) override {}

private:
    PageSetup& Setup() const override { return setup_; }
    void PrepareOutput() override;
    // Creates the cell when it is missing.
    CellPosition GetSpreadSheetCell(int row, int col) const;
    CellPosition GetCellAtOneBased(int row, int col) const;
    void SetFormula(int row, int col, const QString& formula, Notation notation);

    void ChangeSelectedCells(const std::function<void(CellStyle&)>& change);
    std::pair<qint16, qint16> Alignments() const;
    template <class Value>
    void ChangeFormat(Value TCellFormat::*field, Value value);

    void ForEachExistingLine(Axis axis, qint64 first, qint64 last, const std::function<void(int)>& change);
    void InsertLines(Axis axis);

    QPointer<TdxSpreadSheetTableView> activeCellSheet_;
    CellPosition activeCell_;
    mutable PageSetup setup_;
    QString headerLeft_, headerCenter_, headerRight_;
    QString numberFormat_;
    QString defaultFontName_;
    qint16 defaultFontSize_;
    int topRow_ = 0;
    bool showZeroValues_ = false;
};
