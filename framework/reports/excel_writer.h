#pragma once

#include <QPointer>

#include "platform/runtime/event.h"
#include "platform/workbook/workbook.h"

class TWaitDialog;

// As spreadsheet programs number them.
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

// Cells that an event is about, for its handler to format.
class ExcelRange {
public:
    ExcelRange(Worksheet& sheet, const CellArea& area) : sheet_(sheet), area_(area) {}

    void Format(const Worksheet::StyleChange& change) { sheet_.Format(area_, change); }
    void SetFont(const CellFont& font);
    void SetHorizontalAlignment(int code);
    void SetVerticalAlignment(int code);
    void SetInteriorColorIndex(int index);  // 1 black, 2 white, 3 red, 6 yellow, 15 light grey, 16 grey
    // In English notation, or in Turkish as "#.##0,00".
    void SetNumberFormat(const QString& code);

private:
    Worksheet& sheet_;
    CellArea area_;
};

// The export of a resource library that fills an empty book with the template of that name, or raises.
using TemplateExport = void(QString keyName, Workbook& book);
constexpr const char* TemplateExportName = "XLS";

// Builds a spreadsheet file cell by cell. Rows, columns and sheets count from 1; cells are also named as "B7". A name
// or a sheet that is none raises.
//
// A visible one is opened for the user when the writer ends: as it was saved, or from the temporary folder.
class TExcelWriter {
public:
    explicit TExcelWriter(bool applicationVisible);  // with three empty sheets
    static std::unique_ptr<TExcelWriter> OpenByPath(bool applicationVisible, const QString& fullPath);
    // It has no workbook when the library is missing, and every use of it raises.
    static std::unique_ptr<TExcelWriter> OpenByKeyName(bool applicationVisible, const QString& keyName,
                                                       const QString& resourceDLLName);
    ~TExcelWriter();
    TExcelWriter(const TExcelWriter&) = delete;
    TExcelWriter& operator=(const TExcelWriter&) = delete;

    // False when it fails. Only the current sheet goes to a text format. A workbook that was to be ".xls" is ".xlsx",
    // and the user is told so. On a web desktop the file goes to its temporary folder and is opened from there.
    bool SaveAs(const QString& filePath);
    const QString& SavedPath() const { return savedPath_; }
    void ExitApplication();  // drops the workbook
    quint32 SaveFormat = 0;  // any but the two text formats is the workbook's

    int SheetsCount() const { return book_.SheetCount(); }
    void ChangeActiveSheet(int sheetIndex) { sheet_ = &SheetAt(sheetIndex); }
    void ChangeSheetName(int sheetIndex, const QString& sheetName) { SheetAt(sheetIndex).SetName(sheetName); }
    void AddNewSheet(const QString& sheetName);  // the current one stays
    Worksheet& Sheet() const;

    // Nothing happens for a row or column below 1.
    void WriteToCell(int row, int column, const QString& value);
    void WriteToCellAsNumber(int row, int column, const QString& value);  // both raise EConvertError
    void WriteToCellAsDate(int row, int column, const QString& value);

    void MergeCells(const QString& leftTop, const QString& rightBottom);
    void SetCellAlignment(const QString& leftTop, const QString& rightBottom, int horizontal,
                          int vertical);  // and wraps
    void SetCellDataType(const QString& leftTop, const QString& rightBottom, const QString& dataType);
    void SetFormulaR1C1(const QString& leftTop, const QString& rightBottom, const QString& formula);  // as "=A1+B1"
    void DrawBorder(const QString& cell) { DrawBorder(cell, cell); }
    void DrawBorder(const QString& leftTop, const QString& rightBottom);  // around every cell
    void AutoFit(const QString& leftTop, const QString& rightBottom);
    void Group(const QString& leftTop, const QString& rightBottom, bool basedRows);
    void SetShowLevel(int level);
    void InsertPageBreak(int row);

    void SetColumnWidth(int column, double letters);
    void SetRowHeight(int row, double points);
    void SetRowsHeight(double points);
    void SetColumnAlignment(const QString& columnName, int horizontal, int vertical);  // "B" or "B:D"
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
    std::map<Worksheet*, int> rowsHeight_;  // pixels, for the rows that get none of their own
    QPointer<TWaitDialog> waitDialog_;
    QString savedPath_;
    bool isSaved_ = false;  // and not changed since
    bool isVisible_;
};
