#pragma once

#include <QPointer>

#include "platform/runtime/event.h"
#include "platform/workbook/workbook.h"

class TWaitDialog;

// Alignment codes as spreadsheet programs number them.
enum ExcelAlignment {
    xlGeneral = 1,
    xlFill = 5,
    xlLeft = -4131,
    xlCenter = -4108,
    xlRight = -4152,
    xlJustify = -4130,
    xlDistributed = -4117,
    xlTop = -4160,
    xlBottom = -4107
};
enum ExcelFileFormat { xlCSV = 6, xlTextWindows = 20, xlOpenXMLWorkbook = 51 };
// Returns the format for the ending of `path` (.txt, .xls or .xlsx), or `chosen` for any other ending.
quint32 FormatOfFile(const QString& path, quint32 chosen);

// Cells to format. The events of TExcelWriter pass them to their handlers.
class ExcelRange {
public:
    ExcelRange(Worksheet& sheet, const CellArea& area) : sheet_(sheet), area_(area) {}

    void Format(const Worksheet::StyleChange& change) { sheet_.Format(area_, change); }
    void SetFont(const CellFont& font);
    void SetHorizontalAlignment(int code);
    void SetVerticalAlignment(int code);
    void SetInteriorColorIndex(int index);  // 1 black, 2 white, 3 red, 6 yellow, 15 light grey, 16 grey
    // Accepts English codes and Turkish ones such as "#.##0,00".
    void SetNumberFormat(const QString& code);

private:
    Worksheet& sheet_;
    CellArea area_;
};

// A function that a resource library exports. It fills an empty workbook with the template `keyName`, or raises an
// error.
using TemplateExport = void(QString keyName, Workbook& book);
constexpr const char* TemplateExportName = "XLS";

// Builds a spreadsheet file cell by cell. Rows, columns and sheets count from 1; areas are also given by names such as
// "B7". An invalid name or sheet number raises an error. If `applicationVisible` is set, the file is opened for the
// user when the writer is destroyed: the saved file, or else a copy in the temporary folder.
class TExcelWriter {
public:
    explicit TExcelWriter(bool applicationVisible);  // creates a workbook with three empty sheets
    static std::unique_ptr<TExcelWriter> OpenByPath(bool applicationVisible, const QString& fullPath);
    // If the library is missing, the writer has no workbook and raises an error when it is used.
    static std::unique_ptr<TExcelWriter> OpenByKeyName(bool applicationVisible, const QString& keyName,
                                                       const QString& resourceDLLName);
    ~TExcelWriter();
    TExcelWriter(const TExcelWriter&) = delete;
    TExcelWriter& operator=(const TExcelWriter&) = delete;

    // Returns false on failure. A text format saves only the current sheet. A workbook with the ending ".xls" is saved
    // as ".xlsx", and the user is told. On a web desktop the file is saved in the temporary folder and opened from
    // there.
    bool SaveAs(const QString& filePath);
    const QString& SavedPath() const { return savedPath_; }
    void ExitApplication();  // closes the workbook without saving it
    quint32 SaveFormat = 0;  // an ExcelFileFormat; all but xlCSV and xlTextWindows save a workbook

    int SheetsCount() const { return book_.SheetCount(); }
    void ChangeActiveSheet(int sheetIndex) { sheet_ = &SheetAt(sheetIndex); }
    void ChangeSheetName(int sheetIndex, const QString& sheetName) { SheetAt(sheetIndex).SetName(sheetName); }
    void AddNewSheet(const QString& sheetName);  // doesn't change the current sheet
    Worksheet& Sheet() const;

    // These three do nothing if `row` or `column` is below 1.
    void WriteToCell(int row, int column, const QString& value);
    void WriteToCellAsNumber(int row, int column, const QString& value);  // these two raise EConvertError if invalid
    void WriteToCellAsDate(int row, int column, const QString& value);

    void MergeCells(const QString& leftTop, const QString& rightBottom);
    void SetCellAlignment(const QString& leftTop, const QString& rightBottom, int horizontal,
                          int vertical);  // also wraps the text
    void SetCellDataType(const QString& leftTop, const QString& rightBottom, const QString& dataType);
    void SetFormulaR1C1(const QString& leftTop, const QString& rightBottom, const QString& formula);  // like "=A1+B1"
    void DrawBorder(const QString& cell) { DrawBorder(cell, cell); }
    void DrawBorder(const QString& leftTop, const QString& rightBottom);  // around every cell
    void AutoFit(const QString& leftTop, const QString& rightBottom);
    void Group(const QString& leftTop, const QString& rightBottom, bool basedRows);
    void SetShowLevel(int level);
    void InsertPageBreak(int row);

    void SetColumnWidth(int column, double letters);
    void SetRowHeight(int row, double points);
    void SetRowsHeight(double points);
    void SetColumnAlignment(const QString& columnName, int horizontal, int vertical);  // `columnName` is "B" or "B:D"
    void SetColumnDataType(const QString& columnName, const QString& dataType);
    void SetColumnAutoFit(int column);
    void CopyRowsFromTo(int firstSourceRow, int lastSourceRow, int firstDestinationRow);
    void CopyRowsFromTo(int sourceSheetIndex, int firstSourceRow, int lastSourceRow, int destinationSheetIndex,
                        int firstDestinationRow);

    using TWritingToCell = Event<int /*row*/, int /*column*/, ExcelRange&>;
    using TDrawingBorder = Event<const QString& /*leftTop*/, const QString& /*rightBottom*/, ExcelRange&>;
    TWritingToCell OnWritingToCell;  // before the value is stored
    TDrawingBorder OnDrawingBorder;  // after the lines are drawn

private:
    struct WithoutBook {};
    TExcelWriter(WithoutBook, bool applicationVisible) : isVisible_(applicationVisible) {}

    Worksheet& SheetAt(int sheetIndex) const;
    void Write(int row, int column, const std::function<void(Worksheet&, CellPosition)>& store);
    void MarkSaved();
    void FitColumns(const CellArea& area);
    QString Save(QString path);
    void ShowToUser();

    Workbook book_;
    Worksheet* sheet_ = nullptr;
    std::map<Worksheet*, int> rowsHeight_;  // in pixels, for the rows without a height of their own
    QPointer<TWaitDialog> waitDialog_;
    QString savedPath_;
    bool isSaved_ = false;  // and not changed since
    bool isVisible_;
};
