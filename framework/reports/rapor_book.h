#pragma once

#include <nlohmann/json_fwd.hpp>

#include "framework/foundation/session_types.h"
#include "framework/reports/cell_format.h"
#include "platform/controls/keys.h"

class TComponent;
class TWinControl;

using TOnRaporBookDblClick = Event<TObject*, int, int>;             // the book, row, column
using TOnSetCellValue = Event<TObject*, int, int, const QString&>;  // the book, column, row, what was written
// Arguments: the book, whether the columns are for a template, and the array of columns to fill.
using TOnGetNavigatorColumnsInfo = Event<TObject*, bool, nlohmann::ordered_json&>;

// What a report form provides to the book that it owns.
class IRaporBookOwner {
public:
    // Columns count from 1.
    virtual TZDSType GetZDSKolon(int column) = 0;
    virtual QString GetNumberFormat(const QString& numberFormat, TZDSType kind, int column) = 0;
    // Whether the user has the right to edit the report, which he also needs to copy or clear its cells.
    virtual bool DuzeltmeHakki() = 0;

protected:
    ~IRaporBookOwner() = default;
};

// The sheets into which a report writes. Rows, columns and sheets count from 1 unless a book says otherwise. The
// functions work on the current sheet, and those for formats on its selection. An IRaporBook pointer doesn't own the
// book. Use it in the window thread only.
class IRaporBook {
public:
    enum FileType : qint16 { OwnFile = 1, TextFile = 3, SpreadsheetFile = 4, HtmlFile = 9, PdfFile = 10 };
    enum ClearType : qint16 { ClearAll = 1, ClearFormats = 2, ClearValues = 3 };

    virtual bool IsClassic() const = 0;
    virtual TWinControl* Control() const = 0;
    virtual qint32 Handle() const = 0;
    virtual void ResetDefaults() = 0;
    void InitBookDefaults() { ResetDefaults(); }
    qint32 BookHandle() const { return Handle(); }
    virtual void BeginUpdate() = 0;
    virtual void EndUpdate() = 0;
    virtual void Refresh() = 0;
    virtual bool GetRepaint() const = 0;
    virtual void SetRepaint(bool repaints) = 0;
    virtual QString Title() const = 0;
    virtual void SetTitle(const QString& title) = 0;

    // Cells
    virtual QString GetTextRC(int row, int col) = 0;
    virtual void SetTextRC(int row, int col, const QString& text) = 0;
    virtual double GetNumberRC(int row, int col) = 0;
    virtual void SetNumberRC(int row, int col, double number) = 0;
    virtual bool IsNumberRC(int row, int col) const = 0;
    virtual QString GetFormatedTextRC(int row, int col) = 0;
    virtual void SetFormatedTextRC(int row, int col, const QString& text) = 0;
    virtual QString GetFormulaRC(int row, int col) = 0;
    virtual void SetFormulaRC(int row, int col, const QString& formula) = 0;
    virtual QString GetFormulaLocalRC(int row, int col) = 0;
    virtual void SetFormulaLocalRC(int row, int col, const QString& formula) = 0;
    virtual QString GetRowText(int row) const = 0;
    virtual void SetRowText(int row, const QString& text) = 0;
    // The highest column that was written in a row; 1 for none. It only grows.
    virtual int GetLastColOfRow(int row) const = 0;
    virtual void SetLastColOfRow(int row, int col) = 0;
    virtual void ClearRange(int row1, int col1, int row2, int col2, qint16 clearType) = 0;

    // Formats
    virtual QString NumberFormat() const = 0;
    virtual void SetNumberFormat(const QString& code) = 0;
    virtual QString ColNumberFormat(int col) const = 0;
    virtual void SetColNumberFormat(int col, const QString& code) = 0;
    virtual std::unique_ptr<TCellFormat> GetCellFormat() const = 0;  // null if nothing is selected
    virtual void SetCellFormat(const TCellFormat& format) = 0;
    virtual void ResetAllCellFormat() = 0;
    virtual void GetAlignment(qint16& horizontal, bool& wordWrap, qint16& vertical, qint16& orientation) const = 0;
    virtual void SetAlignment(int horizontal, bool wordWrap, qint16 vertical, qint16 orientation) = 0;
    virtual int HAlign() const = 0;
    virtual void SetHAlign(int code) = 0;
    virtual int VAlign() const = 0;
    virtual void SetVAlign(int code) = 0;
    virtual void SetBorder(qint16 outline, qint16 left, qint16 right, qint16 top, qint16 bottom, qint16 shade,
                           TColor outlineColor, TColor leftColor, TColor rightColor, TColor topColor,
                           TColor bottomColor) = 0;
    virtual bool ShowZeroValues() const = 0;
    virtual void SetShowZeroValues(bool show) = 0;

    // Fonts
    virtual void GetFont(QString& name, qint16& size, bool& bold, bool& italic, bool& underline, bool& strikeout,
                         TColor& color, bool& outline, bool& shadow) const = 0;
    virtual void SetFont(const QString& name, qint16 size, bool bold, bool italic, bool underline, bool strikeout,
                         TColor color, bool outline, bool shadow) = 0;
    virtual QString FontName() const = 0;
    virtual void SetFontName(const QString& name) = 0;
    virtual qint16 FontSize() const = 0;
    virtual void SetFontSize(qint16 size) = 0;
    virtual bool FontBold() const = 0;
    virtual void SetFontBold(bool on) = 0;
    virtual bool FontItalic() const = 0;
    virtual void SetFontItalic(bool on) = 0;
    virtual bool FontUnderline() const = 0;
    virtual void SetFontUnderline(bool on) = 0;
    virtual bool FontStrikeout() const = 0;
    virtual void SetFontStrikeout(bool on) = 0;
    virtual TColor FontColor() const = 0;
    virtual void SetFontColor(TColor color) = 0;
    virtual QString DefaultFontName() const = 0;
    virtual void SetDefaultFontName(const QString& name) = 0;
    virtual qint16 DefaultFontSize() const = 0;
    virtual void SetDefaultFontSize(qint16 size) = 0;
    virtual int DefaultFontCharSet() const = 0;
    virtual void SetDefaultFontCharSet(int charSet) = 0;

    // Columns and rows
    virtual int LastRow() const = 0;
    virtual int LastCol() const = 0;
    // Limits for the report form; the book itself doesn't enforce them.
    virtual int MaxRow() const = 0;
    virtual void SetMaxRow(int row) = 0;
    virtual int MaxCol() const = 0;
    virtual void SetMaxCol(int col) = 0;
    virtual int GetColWidth(int col) const = 0;
    virtual void SetColWidth(int col, int width) = 0;
    virtual void SetColWidth(int col1, int col2, qint16 width, bool isDefault) = 0;
    virtual void SetColWidthAuto(int row1, int col1, int row2, int col2, bool setsDefaults) = 0;
    virtual void SetRowHeight(int row1, int row2, qint16 twips, bool isDefault) = 0;
    virtual void SetRowHeightAuto(int row1, int col1, int row2, int col2, bool setsDefaults) = 0;
    virtual void SetRowHidden(int row1, int row2, bool hidden) = 0;
    virtual void SetColHidden(int col1, int col2, bool hidden) = 0;
    virtual void InsertRow() = 0;
    virtual void InsertColumn() = 0;
    virtual void FreezePanel(bool freeze) = 0;
    virtual int FixedRow() const = 0;
    virtual void SetFixedRow(int row) = 0;
    virtual int FixedRows() const = 0;
    virtual void SetFixedRows(int count) = 0;
    virtual int FixedCol() const = 0;
    virtual void SetFixedCol(int col) = 0;
    virtual int FixedCols() const = 0;
    virtual void SetFixedCols(int count) = 0;

    // Sheets
    virtual int NumSheets() const = 0;
    virtual void SetNumSheets(int count) = 0;
    virtual int Sheet() const = 0;
    virtual void SetSheet(int sheet) = 0;
    virtual void AddSheet() = 0;
    virtual QString GetSheetName(int sheet) const = 0;
    virtual void SetSheetName(int sheet, const QString& name) = 0;
    virtual bool GetSheetSelected(int sheet) const = 0;
    virtual void SetSheetSelected(int sheet, bool selected) = 0;
    virtual qint16 ViewScale() const = 0;  // percent
    virtual void SetViewScale(qint16 percent) = 0;

    // Selection and position
    virtual void SetSelection(int row1, int col1, int row2, int col2) = 0;
    virtual void GetSelection(qint16 selection, int& row1, int& col1, int& row2, int& col2) const = 0;
    virtual void SetActiveCell(int row, int col) = 0;
    virtual int Row() const = 0;
    virtual int Col() const = 0;
    virtual int TopRow() const = 0;
    virtual void SetTopRow(int row) = 0;
    virtual void TwipsToRC(int x, int y, int& row, int& col) const = 0;

    // Clipboard
    virtual void EditCut() = 0;
    virtual void EditCopy() = 0;
    virtual void EditPaste() = 0;
    virtual void EditClear(int clearType) = 0;
    virtual void ClearClipboard() = 0;

    // Dialogs
    virtual void FindDlg() = 0;
    virtual void ReplaceDlg() = 0;
    virtual void FormatCellsDlg(qint32 handle) = 0;
    virtual void FilePrintSetupDlg() = 0;

    // Page set-up. The classic book takes its header as one text with the codes of HeaderSections, the other one as
    // three plain texts.
    virtual QString PrintHeader() const = 0;
    virtual void SetPrintHeader(const QString& codes) = 0;
    virtual QString PrintHeaderLeft() const = 0;
    virtual void SetPrintHeaderLeft(const QString& text) = 0;
    virtual QString PrintHeaderCenter() const = 0;
    virtual void SetPrintHeaderCenter(const QString& text) = 0;
    virtual QString PrintHeaderRight() const = 0;
    virtual void SetPrintHeaderRight(const QString& text) = 0;
    virtual QString PrintFooter() const = 0;
    virtual void SetPrintFooter(const QString& codes) = 0;
    virtual QString PrintTitles() const = 0;
    virtual void SetPrintTitles(const QString& range) = 0;
    virtual bool PrintGridLines() const = 0;
    virtual void SetPrintGridLines(bool prints) = 0;
    virtual bool PrintLandscape() const = 0;
    virtual void SetPrintLandscape(bool landscape) = 0;
    virtual double PrintLeftMargin() const = 0;
    virtual void SetPrintLeftMargin(double inches) = 0;
    virtual double PrintRightMargin() const = 0;
    virtual void SetPrintRightMargin(double inches) = 0;
    virtual double PrintTopMargin() const = 0;
    virtual void SetPrintTopMargin(double inches) = 0;
    virtual qint16 PrintScale() const = 0;
    virtual void SetPrintScale(qint16 percent) = 0;
    virtual bool PrintScaleFitToPage() const = 0;
    virtual void SetPrintScaleFitToPage(bool fits) = 0;
    virtual int PrintScaleFitHPages() const = 0;
    virtual void SetPrintScaleFitHPages(int pages) = 0;
    virtual int PrintScaleFitVPages() const = 0;
    virtual void SetPrintScaleFitVPages(int pages) = 0;
    virtual void AddRowPageBreak(int row) = 0;  // before the row
    virtual int NextRowPageBreak(int row) = 0;
    virtual void RemoveRowPageBreak(int row) = 0;

    // Printing. An empty book raises ENothingToPrint. Without a printer the user is asked for the name of a PDF file.
    virtual int PageCount() = 0;                                     // of the current sheet
    virtual bool FilePrintEx(bool showsDialog, bool wholeBook) = 0;  // one copy; false when the user cancels
    virtual void FilePrintPreview(bool modal) = 0;

    // Files. Write returns the name of the written file, since a workbook with the ending ".xls" is saved as ".xlsx".
    virtual QString Write(const QString& fileName, qint16 fileType) = 0;
    virtual void ExportToPDF(const QString& fileName) = 0;  // asks the user for a name if it is empty
    virtual QString PdfPassWord() const = 0;
    virtual void SetPdfPassWord(const QString& password) = 0;
    virtual QString GetSaveDialogFilter() const = 0;
    // Both replace the ending of `fileName` by ".vts".
    virtual void SaveToFile(const QString& fileName) = 0;
    virtual void LoadFromFile(const QString& fileName) = 0;
    // Whether every sheet begins with the headings.
    virtual bool BaslikBas() const = 0;
    virtual void SetBaslikBas(bool repeats) = 0;
    virtual QString ExportToWebNavigatorData() = 0;
    virtual QString ExportToWebNavigatorTemplate() = 0;

    // What the user may do
    virtual bool AllowDelete() const = 0;
    virtual void SetAllowDelete(bool allows) = 0;
    virtual bool AllowDesigner() const = 0;
    virtual void SetAllowDesigner(bool allows) = 0;
    virtual bool AllowEditHeaders() const = 0;
    virtual void SetAllowEditHeaders(bool allows) = 0;
    virtual bool AllowFormulas() const = 0;
    virtual void SetAllowFormulas(bool allows) = 0;
    virtual bool AllowInCellEditing() const = 0;
    virtual void SetAllowInCellEditing(bool allows) = 0;

    // Events
    virtual TOnRaporBookDblClick OnRaporBookDblClick() const = 0;
    virtual void SetOnRaporBookDblClick(TOnRaporBookDblClick handler) = 0;
    // Raised after each SetTextRC and SetNumberRC.
    virtual TOnSetCellValue OnSetCellValue() const = 0;
    virtual void SetOnSetCellValue(TOnSetCellValue handler) = 0;
    virtual TOnGetNavigatorColumnsInfo OnGetNavigatorColumnsInfo() const = 0;
    virtual void SetOnGetNavigatorColumnsInfo(TOnGetNavigatorColumnsInfo handler) = 0;
    virtual TMouseMoveEvent OnMouseMoveEvent() const = 0;
    virtual void SetOnMouseMoveEvent(TMouseMoveEvent handler) = 0;

protected:
    ~IRaporBook() = default;
};

// Creates a book and its control. `owner` frees both, and the control fills the owner's area.
IRaporBook* CreateRaporBook(TComponent* owner, bool classic);
