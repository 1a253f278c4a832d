#pragma once

#include <QHash>
#include <QPointer>

#include "framework/reports/rapor_book.h"
#include "platform/controls/win_control.h"
#include "platform/workbook/cell_area.h"

class TdxSpreadSheetTableView;
class TZelvarSpreadSheet;
class Worksheet;
struct CellStyle;
enum class Notation;

// The report book on the spreadsheet control, which it puts on its owner as "RaporBook".
//
// The spreadsheet counts from 0 and the book from 1, but not in every operation, and reports and scripts have
// learnt which is which: each keeps the numbers that are noted here. To read a cell creates it, and formats reach
// only the cells that exist.
class TRaporBookDevX : public TWinControl, public IRaporBook {
    Q_OBJECT

public:
    // An owner that is no IRaporBookOwner has no kinds of number: numbers get the book's NumberFormat.
    explicit TRaporBookDevX(TComponent* owner = nullptr);
    ~TRaporBookDevX() override;

    bool IsClassic() const override { return false; }
    TWinControl* Control() const override;
    qint32 Handle() const override;
    void ResetDefaults() override;
    void BeginUpdate() override;
    void EndUpdate() override;
    void Refresh() override;

    // From 1; anything below is 1 as well. The three texts are the value without its format.
    QString GetTextRC(int row, int col) override;
    QString GetFormatedTextRC(int row, int col) override { return GetTextRC(row, col); }
    QString GetFormulaLocalRC(int row, int col) override { return GetTextRC(row, col); }
    void SetTextRC(int row, int col, const QString& text) override;
    double GetNumberRC(int row, int col) override;  // 0 for what is no number
    void SetNumberRC(int row, int col, double number) override;
    // From 0. All three writers take a formula in either notation.
    QString GetFormulaRC(int row, int col) override;
    void SetFormulaRC(int row, int col, const QString& formula) override;
    void SetFormulaLocalRC(int row, int col, const QString& formula) override;
    void SetFormatedTextRC(int row, int col, const QString& text) override { SetFormulaLocalRC(row, col, text); }
    int GetLastColOfRow(int row) const override;
    void SetLastColOfRow(int row, int col) override;
    void ClearRange(int, int, int, int, qint16) override;  // the whole sheet

    QString NumberFormat() const override { return numberFormat_; }
    void SetNumberFormat(const QString& code) override;
    QString ColNumberFormat(int col) const override;  // from 0
    void SetColNumberFormat(int col, const QString& code) override;
    std::unique_ptr<TCellFormat> GetCellFormat() const override;  // without alignment and fill colours
    void SetCellFormat(const TCellFormat& format) override;       // without the name of the font
    void GetAlignment(qint16& horizontal, bool&, qint16& vertical, qint16&) const override;
    void SetAlignment(int horizontal, bool, qint16 vertical, qint16) override;
    int HAlign() const override { return Alignments().first; }
    int VAlign() const override { return Alignments().second; }
    bool ShowZeroValues() const override { return showZeroValues_; }
    void SetShowZeroValues(bool show) override;

    // Of the cell of the last SetActiveCell.
    void GetFont(QString& name, qint16& size, bool& bold, bool& italic, bool& underline, bool& strikeout, TColor& color,
                 bool& outline, bool& shadow) const override;
    void SetFont(const QString& name, qint16 size, bool bold, bool italic, bool underline, bool strikeout, TColor color,
                 bool, bool) override;
    // The control's own font. Styles and the colour go to the selection too, name and size don't.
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

    int LastRow() const override { return LineCount(Axis::Rows); }
    int LastCol() const override { return LineCount(Axis::Columns); }
    int MaxRow() const override { return maxRow_; }
    void SetMaxRow(int row) override { maxRow_ = row; }
    int MaxCol() const override { return maxCol_; }
    void SetMaxCol(int col) override { maxCol_ = col; }
    // From 0. Widths are pixels.
    int GetColWidth(int col) const override;
    void SetColWidth(int col, int width) override;
    void SetRowHidden(int row1, int row2, bool hidden) override;
    void SetColHidden(int col1, int col2, bool hidden) override;
    // From 1.
    void SetColWidth(int col1, int col2, qint16 width, bool) override;
    void SetRowHeight(int row1, int row2, qint16 twips, bool) override;
    void SetColWidthAuto(int, int, int, int, bool) override;  // all columns
    void InsertRow() override { InsertLines(Axis::Rows); }
    void InsertColumn() override { InsertLines(Axis::Columns); }
    void FreezePanel(bool freeze) override;

    int NumSheets() const override;
    int Sheet() const override;
    void SetSheet(int sheet) override;  // adds those that are missing
    void AddSheet() override;
    QString GetSheetName(int sheet) const override;
    void SetSheetName(int sheet, const QString& name) override;
    bool GetSheetSelected(int sheet) const override { return sheet == Sheet(); }
    void SetSheetSelected(int sheet, bool selected) override;
    qint16 ViewScale() const override;
    void SetViewScale(qint16 percent) override;

    void SetSelection(int row1, int col1, int row2, int col2) override;
    void SetActiveCell(int row, int col) override;
    int Row() const override;  // 0 for none
    int Col() const override;
    int TopRow() const override { return topRow_; }
    void SetTopRow(int row) override { topRow_ = row; }  // does not scroll
    // These answer from 0. Where a corner's cell doesn't exist, the first is 1 and the last the number of lines.
    void GetSelection(qint16, int& row1, int& col1, int& row2, int& col2) const override;
    void TwipsToRC(int x, int y, int& row, int& col) const override;  // takes pixels; -1 beside the cells

    void EditCut() override;
    void EditCopy() override;
    void EditPaste() override;
    void ClearClipboard() override;

    // All read as false at first, though the user may do everything until one of them is written.
    bool AllowDelete() const override { return allowDelete_; }
    void SetAllowDelete(bool allows) override { Allow(allowDelete_, allows); }
    bool AllowDesigner() const override { return allowDesigner_; }
    void SetAllowDesigner(bool allows) override { Allow(allowDesigner_, allows); }
    bool AllowEditHeaders() const override { return allowEditHeaders_; }
    void SetAllowEditHeaders(bool allows) override { Allow(allowEditHeaders_, allows); }
    bool AllowFormulas() const override { return allowFormulas_; }
    void SetAllowFormulas(bool allows) override { Allow(allowFormulas_, allows); }
    bool AllowInCellEditing() const override { return allowInCellEditing_; }
    void SetAllowInCellEditing(bool allows) override { Allow(allowInCellEditing_, allows); }

    TOnRaporBookDblClick OnRaporBookDblClick() const override { return onDblClick_; }
    void SetOnRaporBookDblClick(TOnRaporBookDblClick handler) override { onDblClick_ = std::move(handler); }
    TOnSetCellValue OnSetCellValue() const override { return onSetCellValue_; }
    void SetOnSetCellValue(TOnSetCellValue handler) override { onSetCellValue_ = std::move(handler); }
    TMouseMoveEvent OnMouseMoveEvent() const override;
    void SetOnMouseMoveEvent(TMouseMoveEvent handler) override;

    // The classic book's. Reports call them on whichever book they have, and this one goes without.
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

private:
    TZelvarSpreadSheet& SpreadSheet() const;
    TdxSpreadSheetTableView& ActiveSheet() const;
    Worksheet& Cells() const;
    // Creates the cell when it is missing.
    CellPosition GetSpreadSheetCell(int row, int col) const;
    CellPosition CellFromOne(int row, int col) const;
    void SetFormula(int row, int col, const QString& formula, Notation notation);

    void ChangeSelection(const std::function<void(CellStyle&)>& change);
    std::pair<qint16, qint16> Alignments() const;
    template <class Value>
    void ChangeFormat(Value TCellFormat::*field, Value value);

    int LineCount(Axis axis) const;
    void ForExistingLines(Axis axis, qint64 first, qint64 last, const std::function<void(int)>& change);
    void InsertLines(Axis axis);
    void Allow(bool& permission, bool allows);
    void SpreadSheetDblClick(TObject*);

    QPointer<TZelvarSpreadSheet> book_;  // belongs to the owner, and may go first
    QPointer<TdxSpreadSheetTableView> activeCellSheet_;
    CellPosition activeCell_;
    QHash<std::pair<int, int>, int> lastColOfRow_;  // by sheet and row
    QString numberFormat_;
    QString defaultFontName_;
    qint16 defaultFontSize_;
    int maxRow_ = 0;
    int maxCol_ = 0;
    int topRow_ = 0;
    bool showZeroValues_ = false;
    bool allowDelete_ = false;
    bool allowDesigner_ = false;
    bool allowEditHeaders_ = false;
    bool allowFormulas_ = false;
    bool allowInCellEditing_ = false;
    TOnRaporBookDblClick onDblClick_;
    TOnSetCellValue onSetCellValue_;
};
