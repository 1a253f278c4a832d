/*
 * Fills a workbook in memory through calls that name cells as a user would, and writes it out as a
 * workbook or as separated text. Positions that count from 1, and area names, are turned into
 * positions that count from 0 before they reach the sheet. Most calls work on the current sheet
 * through Sheet(), which raises an error while no workbook is open. Changes to the workbook clear
 * `isSaved_`, and the destructor uses that flag to decide whether to open the saved file or a
 * fresh copy.
 */
#include "framework/reports/excel_writer.h"

#include <QFileInfo>
#include <QUuid>

#include "framework/controls/wait_dialog.h"
#include "framework/foundation/folders.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/shell.h"
#include "framework/reports/spreadsheet_file.h"
#include "platform/components/guarded.h"
#include "platform/runtime/date_time.h"
#include "platform/workbook/cell_metrics.h"
#include "platform/workbook/copy_rows.h"
#include "platform/workbook/number_format.h"
#include "platform/workbook/workbook_files.h"

namespace {

constexpr int NewSheetCount = 3;

CellArea ParseAreaOrRaise(const QString& name) {
    const std::optional<CellArea> area = ParseArea(name);
    if (!area)
        throw ESpreadSheetError(
            u"Excel dosyası hazırlanamadı. Sistem yöneticinize şunu bildiriniz: geçersiz hücre adı "_s + name);
    return *area;
}

CellArea ParseAreaOrRaise(const QString& leftTop, const QString& rightBottom) {
    return ParseAreaOrRaise(leftTop).UnionWith(ParseAreaOrRaise(rightBottom));
}

// Visits whole rows and columns only as far as the sheet has cells.
template <class Visit>
void ForEachPosition(const Worksheet& sheet, CellArea area, Visit visit) {
    // An area such as "B:B" reaches to the last possible row. Cutting it to the used part keeps
    // the loops below from visiting rows that hold nothing.
    for (const Axis axis : {Axis::Rows, Axis::Columns})
        if (area.ReachesEnd(axis)) area.last[axis] = sheet.UsedPartOf(area).last[axis];
    for (int row = area.first.row; row <= area.last.row; ++row)
        for (int column = area.first.column; column <= area.last.column; ++column) visit(CellPosition{row, column});
}

// One pixel is 0.75 points, so 15 points give 20 pixels. Heights outside 0 to 409 are moved to the
// nearer limit.
int PointsToPixels(double points) { return qRound(std::clamp(points, 0.0, 409.0) / 0.75); }
QString NewFileName() { return QUuid::createUuid().toString(QUuid::WithoutBraces).toUpper() + u".xlsx"_s; }

}  // namespace

void ExcelRange::SetFont(const CellFont& font) {
    Format([&](CellStyle& style) { style.font = font; });
}

void ExcelRange::SetHorizontalAlignment(int code) {
    // The place in this list is cast to HorizontalAlignment, so the order must stay that of the
    // enumeration. Both 3 and xlCenter lead to place 2.
    constexpr int codes[] = {xlGeneral, xlLeft, xlCenter, xlRight, xlFill, xlJustify, xlDistributed};
    // Spreadsheet programs also accept the codes 1 to 7.
    const auto place = code >= 1 && code <= int(std::size(codes)) ? code - 1 : std::ranges::find(codes, code) - codes;
    // An unknown code gives a place just past the list, and the alignment stays as it is.
    if (place < int(std::size(codes))) Format([=](CellStyle& style) { style.horizontal = HorizontalAlignment(place); });
}

void ExcelRange::SetVerticalAlignment(int code) {
    constexpr int codes[] = {xlTop, xlCenter, xlBottom, xlJustify, xlDistributed};
    // The codes 1 to 5 count through this list, so 2 means centre here, though the same number
    // means left for the horizontal alignment.
    const auto place = code >= 1 && code <= int(std::size(codes)) ? code - 1 : std::ranges::find(codes, code) - codes;
    if (place < int(std::size(codes))) Format([=](CellStyle& style) { style.vertical = VerticalAlignment(place); });
}

void ExcelRange::SetInteriorColorIndex(int index) {
    constexpr TColor palette[] = {clNone,   clBlack, clWhite, clRed,   clLime,   clBlue, clYellow, clFuchsia, clAqua,
                                  clMaroon, clGreen, clNavy,  clOlive, clPurple, clTeal, clSilver, clGray};
    // Of the later colours in the palette only light yellow, tan, gold and orange are supported.
    static const std::map<int, TColor> tints = {{36, 0x99FFFF}, {40, 0x99CCFF}, {44, 0x00CCFF}, {46, 0x0066FF}};
    const TColor tint = tints.contains(index) ? tints.at(index) : clNone;
    Format([&](CellStyle& style) {
        // A negative index becomes a huge size_t and so takes `tint` as well, which is clNone for
        // an index in neither list.
        style.background = size_t(index) < std::size(palette) ? palette[index] : tint;
        style.pattern = 0;
    });
}

void ExcelRange::SetNumberFormat(const QString& code) {
    QString english = code;
    // Only a code that looks Turkish has its points and commas swapped: "#.##0,00" becomes
    // "#,##0.00", while an English "#,##0.00" matches none of the three tests and stays.
    if (code.contains(u"#.##") || code.endsWith(u"0,00") || code.endsWith(u"0,0"))
        for (QChar& c : english) c = c == u'.' ? QChar(u',') : c == u',' ? QChar(u'.') : c;
    Format([&](CellStyle& style) { style.numberFormat = english; });
}

quint32 FormatOfFile(const QString& path, quint32 chosen) {
    const QString ending = LowerAscii(QFileInfo(path).suffix());
    return ending == u"txt" ? xlTextWindows : ending == u"xls" || ending == u"xlsx" ? xlOpenXMLWorkbook : chosen;
}

TExcelWriter::TExcelWriter(bool applicationVisible) : SaveFormat(xlOpenXMLWorkbook), isVisible_(applicationVisible) {
    if (IsWebDesktopStyle()) {
        waitDialog_ = TWaitDialog::ShowWaitDialog(u"Lütfen Bekleyiniz .. "_s, u"Excel Dosya Hazırlanıyor "_s, false);
        // Keeps the destructor from opening the file; on a web desktop SaveAs does that.
        isVisible_ = false;
    }
    while (SheetsCount() < NewSheetCount) book_.AddSheet(u"Sheet"_s);
    // Needs the sheets added above, since SheetAt raises an error for a workbook without any.
    ChangeActiveSheet(1);
}

std::unique_ptr<TExcelWriter> TExcelWriter::OpenByPath(bool applicationVisible, const QString& fullPath) {
    // This constructor adds no sheets, so the file's own sheets are the only ones.
    std::unique_ptr<TExcelWriter> writer(new TExcelWriter(WithoutBook(), applicationVisible));
    ReadWorkbook(fullPath, writer->book_);
    writer->ChangeActiveSheet(1);
    writer->savedPath_ = fullPath;
    // Comes last, so that reading the file doesn't count as a change. If nothing is changed
    // afterwards, the destructor opens the file itself and not a copy.
    writer->MarkSaved();
    return writer;
}

std::unique_ptr<TExcelWriter> TExcelWriter::OpenByKeyName(bool applicationVisible, const QString& keyName,
                                                          const QString& resourceDLLName) {
    std::unique_ptr<TExcelWriter> writer(new TExcelWriter(WithoutBook(), applicationVisible));
    const LibraryHandle library = LoadDll(CommonLibraryPath(resourceDLLName));
    // `sheet_` is still null here, which is what makes later use raise an error. If the library is
    // there but leaves the workbook without sheets, ChangeActiveSheet below raises the error at
    // once.
    if (!library) return writer;
    const auto unload = qScopeGuard([=] { UnloadOutsideLibrary(library); });
    if (const auto fill = FindExport<TemplateExport>(library, TemplateExportName)) fill(keyName, writer->book_);
    writer->ChangeActiveSheet(1);
    return writer;
}

TExcelWriter::~TExcelWriter() {
    // From here on, changes to the workbook, such as the row heights that Save sets, no longer
    // reach `isSaved_`.
    book_.OnChange = nullptr;
    delete waitDialog_;
    // Nothing is opened after ExitApplication, which clears `sheet_`, or while an error is passing
    // through. Guarded is there because an exception must not leave a destructor.
    if (isVisible_ && sheet_ && std::uncaught_exceptions() == 0) Guarded([this] { ShowToUser(); });
}

void TExcelWriter::ShowToUser() {
    // The temporary file gets the ending ".xlsx", so a text format chosen earlier must not decide
    // its content.
    if (!isSaved_) SaveFormat = xlOpenXMLWorkbook;
    OpenDocument({}, isSaved_ ? savedPath_ : Save(GetAppTempFolder() + NewFileName()));
}

// Call it after Save and not before, because Save may itself change row heights, and that would
// clear the flag again.
void TExcelWriter::MarkSaved() {
    isSaved_ = true;
    book_.OnChange = [this] { isSaved_ = false; };
}

void TExcelWriter::ExitApplication() {
    // Both `sheet_` and the keys of `rowsHeight_` point to sheets of the workbook, so they have to
    // go before it is cleared. Later calls that need a sheet raise an error.
    sheet_ = nullptr;
    rowsHeight_.clear();
    book_.Clear();
    // The QPointer becomes null with this, so the destructor can delete it again without harm.
    delete waitDialog_;
}

QString TExcelWriter::Save(QString path) {
    // The common height is applied only now, so that it also reaches rows that were added after
    // SetRowsHeight. Rows with a size of their own keep it.
    for (const auto& [sheet, pixels] : rowsHeight_)
        for (int row = 0; row < sheet->Count(Axis::Rows); ++row)
            if (sheet->Line(Axis::Rows, row).size == SheetLine::UsualSize) sheet->SetSize(Axis::Rows, row, pixels);
    const Worksheet& current = Sheet();
    if (SaveFormat == xlTextWindows || SaveFormat == xlCSV) {
        WriteSeparatedText(current, path, SaveFormat == xlCSV ? u',' : u'\t');
    } else {
        // The returned path can differ from the given one: "list" becomes "list.xlsx". SaveAs
        // compares the two to know whether to tell the user.
        path = QFileInfo(path).suffix().isEmpty() ? path + u".xlsx"_s : XlsxNameOf(path);
        WriteSpreadsheetFile(book_, path);
    }
    return path;
}

bool TExcelWriter::SaveAs(const QString& filePath) {
    const bool isWeb = IsWebDesktopStyle();
    // With the backslashes replaced, "C:\out\list.xls" gives the name "list.xls" on every
    // platform.
    const QString name = QFileInfo(QString(filePath).replace(u'\\', u'/')).fileName();
    if (name.isEmpty() && !isWeb) return false;
    try {
        // On a web desktop only the file name of `filePath` counts, and an empty one is replaced
        // by a generated name.
        savedPath_ = Save(isWeb ? GetWebTempFolder() + (name.isEmpty() ? NewFileName() : name) : filePath);
    } catch (const Exception&) {
        return false;
    }
    MarkSaved();
    if (isWeb) {
        // `savedPath_` survives this, but the writer has no workbook afterwards and can't be
        // written to any more.
        ExitApplication();
        OpenWebAction(TWebActionData::OpenFile, savedPath_);
    } else if (savedPath_ != filePath) {
        ShowMessageBox(u"Dosya şu adla kaydedildi: "_s + QFileInfo(savedPath_).fileName(), NoticeMessage);
    }
    return true;
}

Worksheet& TExcelWriter::Sheet() const {
    if (!sheet_)
        throw ESpreadSheetError(
            u"Excel dosyası hazırlanamadı: içine yazılacak dosya açılmamış. Sistem yöneticinize başvurunuz."_s);
    return *sheet_;
}

Worksheet& TExcelWriter::SheetAt(int sheetIndex) const {
    // Without sheets `sheet_` is null, so this call raises the error that no file is open.
    if (SheetsCount() == 0) return Sheet();
    // Zero and all negative numbers become -1, with no overflow even for the smallest int.
    return book_.Sheet(std::max(sheetIndex, 0) - 1);
}

void TExcelWriter::AddNewSheet(const QString& sheetName) {
    // Going through Sheet() and not `book_` raises an error if no workbook is open.
    Worksheet& added = Sheet().Book().AddSheet(u"Sheet"_s);
    if (!sheetName.isEmpty()) added.SetName(sheetName);
}

// The event handler may switch to another sheet; the value still goes into the cell for which the event was raised.
void TExcelWriter::Write(int row, int column, const std::function<void(Worksheet&, CellPosition)>& store) {
    if (row < 1 || column < 1) return;
    Worksheet& sheet = Sheet();
    const CellPosition at{row - 1, column - 1};
    // The cell is created before the event, so a handler can already format it.
    sheet.Create(at);
    ExcelRange cell(sheet, CellArea::Of(at));
    OnWritingToCell(row, column, cell);
    store(sheet, at);
}

void TExcelWriter::WriteToCell(int row, int column, const QString& value) {
    Write(row, column,
          [&](Worksheet& sheet, CellPosition at) { sheet.SetValue(at, value.isEmpty() ? CellValue() : value); });
}

void TExcelWriter::WriteToCellAsNumber(int row, int column, const QString& value) {
    // The text is converted inside the callback, after the event. An invalid number therefore
    // raises its error when the handler has already run.
    Write(row, column, [&](Worksheet& sheet, CellPosition at) { sheet.SetValue(at, TextToFloatStrict(value)); });
}

void TExcelWriter::WriteToCellAsDate(int row, int column, const QString& value) {
    Write(row, column, [&](Worksheet& sheet, CellPosition at) {
        const TDateTime date = TextToDate(value);
        // Read after the event, so a date format that the handler has just set is kept. A format
        // that wouldn't show the value as a date is replaced by the short date format.
        const QString code = sheet.Style(at).numberFormat;
        sheet.SetNumber(at, date, NumberFormat(code).IsDate(date) ? code : ProcessFormat().shortDateFormat);
    });
}

void TExcelWriter::MergeCells(const QString& leftTop, const QString& rightBottom) {
    Sheet().Merge(ParseAreaOrRaise(leftTop, rightBottom));
}

void TExcelWriter::SetCellAlignment(const QString& leftTop, const QString& rightBottom, int horizontal, int vertical) {
    ExcelRange range(Sheet(), ParseAreaOrRaise(leftTop, rightBottom));
    range.SetHorizontalAlignment(horizontal);
    range.SetVerticalAlignment(vertical);
    range.Format([](CellStyle& style) { style.wordWrap = true; });
}

void TExcelWriter::SetCellDataType(const QString& leftTop, const QString& rightBottom, const QString& dataType) {
    ExcelRange(Sheet(), ParseAreaOrRaise(leftTop, rightBottom)).SetNumberFormat(dataType);
}

void TExcelWriter::SetColumnAlignment(const QString& columnName, int horizontal, int vertical) {
    // A column name already stands for a whole area, so it serves as both corners.
    SetCellAlignment(columnName, columnName, horizontal, vertical);
}

void TExcelWriter::SetColumnDataType(const QString& columnName, const QString& dataType) {
    SetCellDataType(columnName, columnName, dataType);
}

void TExcelWriter::SetFormulaR1C1(const QString& leftTop, const QString& rightBottom, const QString& formula) {
    const CellArea area = ParseAreaOrRaise(leftTop, rightBottom);
    // The formula is meant for the top left cell and is shifted for the others. With "=A2+B2" for
    // C2 to C4, the cell C4 gets "=A4+B4".
    const CellFormula first = CellFormula::Parse(formula, Notation::Standard, book_);
    ForEachPosition(Sheet(), area, [&](CellPosition at) {
        CellFormula moved = first;
        moved.MoveBy(at.row - area.first.row, at.column - area.first.column);
        Sheet().SetFormula(at, std::move(moved));
    });
}

void TExcelWriter::DrawBorder(const QString& leftTop, const QString& rightBottom) {
    const CellArea area = ParseAreaOrRaise(leftTop, rightBottom);
    // For whole rows or columns, cells are created only within the used part, while the borders
    // below are set for all of `area`.
    ForEachPosition(Sheet(), area, [this](CellPosition at) { Sheet().Create(at); });
    ExcelRange range(Sheet(), area);
    range.Format([](CellStyle& style) { style.borders.fill({LineStyle::Thin}); });
    OnDrawingBorder(leftTop, rightBottom, range);
}

void TExcelWriter::FitColumns(const CellArea& area) {
    // The rows of `area` play no part: fitting B2 to C5 measures the whole columns B and C.
    const std::vector<int> widths =
        NeededWidths(Sheet(), CellArea::OfLines(Axis::Columns, area.first.column, area.last.column));
    // The index in `widths` is the sheet's own column number, counted from 0. A column with the
    // width 0 keeps its size.
    for (int column = 0; column < int(widths.size()); ++column)
        if (widths[size_t(column)] > 0) Sheet().SetSize(Axis::Columns, column, widths[size_t(column)]);
}

void TExcelWriter::AutoFit(const QString& leftTop, const QString& rightBottom) {
    FitColumns(ParseAreaOrRaise(leftTop, rightBottom));
}

void TExcelWriter::SetColumnAutoFit(int column) {
    // Column 2 becomes the name "B", which stands for the whole column.
    const CellArea area = ParseAreaOrRaise(ColumnLetters(std::max(column, 0) - 1));
    FitColumns(area);
    Sheet().Format(area, [](CellStyle& style) { style.wordWrap = true; });
}

void TExcelWriter::Group(const QString& leftTop, const QString& rightBottom, bool basedRows) {
    const Axis axis = basedRows ? Axis::Rows : Axis::Columns;
    const CellArea area = ParseAreaOrRaise(leftTop, rightBottom);
    // Groups nest by adding to the level. After grouping rows 2 to 9 and then 4 to 6, rows 4 to 6
    // have level 2 and the others level 1.
    for (int line = area.first[axis]; line <= area.last[axis]; ++line)
        Sheet().SetOutlineLevel(axis, line, Sheet().Line(axis, line).outlineLevel + 1);
}

void TExcelWriter::SetShowLevel(int level) {
    // Level 1 hides all grouped rows; level 2 shows those of level 1 and hides the deeper ones.
    // Rows outside any group aren't touched, and a level below 1 changes nothing.
    for (int row = 0; level > 0 && row < Sheet().StoredLineCount(Axis::Rows); ++row)
        if (const int own = Sheet().Line(Axis::Rows, row).outlineLevel; own > 0)
            Sheet().SetHidden(Axis::Rows, row, own >= level);
}

void TExcelWriter::InsertPageBreak(int row) {
    // The row number is parsed as an area name, so an invalid one raises an error. Row 5 is stored
    // as 4.
    Sheet().RowBreaks.insert(ParseAreaOrRaise(QString::number(row)).first.row);
    // The set of breaks is changed directly, so the workbook must be told, or a saved file would
    // still pass for unchanged.
    book_.NotifyChange();
}

void TExcelWriter::SetColumnWidth(int column, double letters) {
    Sheet().SetSize(Axis::Columns, column - 1, LettersToPixels(letters));
}
void TExcelWriter::SetRowHeight(int row, double points) {
    Sheet().SetSize(Axis::Rows, row - 1, PointsToPixels(points));
}

void TExcelWriter::SetRowsHeight(double points) {
    // Drops the heights set so far, so that all rows follow the new one. A SetRowHeight after this
    // call still wins.
    for (int row = 0; row < Sheet().StoredLineCount(Axis::Rows); ++row) Sheet().ResetSize(Axis::Rows, row);
    rowsHeight_[&Sheet()] = PointsToPixels(points);
    book_.NotifyChange();
}

void TExcelWriter::CopyRowsFromTo(int firstSourceRow, int lastSourceRow, int firstDestinationRow) {
    CopyRows(Sheet(), firstSourceRow - 1, lastSourceRow - 1, Sheet(), firstDestinationRow - 1);
}

void TExcelWriter::CopyRowsFromTo(int sourceSheetIndex, int firstSourceRow, int lastSourceRow,
                                  int destinationSheetIndex, int firstDestinationRow) {
    CopyRows(SheetAt(sourceSheetIndex), firstSourceRow - 1, lastSourceRow - 1, SheetAt(destinationSheetIndex),
             firstDestinationRow - 1);
}
