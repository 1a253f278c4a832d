/*
 * Implements what both report books share, on top of one spreadsheet control that a derived book
 * hands over through AdoptControl. Callers count sheets, rows and columns from 1 while the
 * workbook counts from 0, so these methods convert between the two. Access to sheets goes through
 * SpreadSheet(), which refuses to work once the control is gone. Printing, previewing and saving
 * first call PrepareOutput, so that the derived book can bring its page set-up into the workbook.
 * The web exports read the active sheet and therefore depend on which sheet is selected.
 */
#include "framework/reports/sheet_rapor_book.h"

#include <QFileInfo>
#include <QWidget>

#include "framework/reports/rapor_book_dev_x.h"
#include "framework/reports/rapor_book_formula_one.h"
#include "framework/reports/zelvar_spread_sheet.h"
#include "moc_sheet_rapor_book.cpp"
#include "platform/controls/clipboard.h"
#include "platform/controls/form.h"
#include "platform/printing/print_output.h"
#include "platform/printing/printer.h"
#include "platform/runtime/handles.h"
#include "platform/runtime/number_text.h"
#include "platform/services/json.h"
#include "platform/workbook/find_cells_form.h"
#include "platform/workbook/format_cells_form.h"
#include "platform/workbook/number_format.h"
#include "platform/workbook/sheet_pages.h"
#include "platform/workbook/workbook_files.h"

namespace {

// Looks for the dot in the file name alone, so a dot in a folder name doesn't count. Only the last
// suffix is replaced: "rapor.2.xlsx" becomes "rapor.2.vts", and "rapor" becomes "rapor.vts".
QString OwnFormatFileName(const QString& fileName) {
    const QFileInfo file(fileName);
    return (file.fileName().contains(u'.') ? fileName.chopped(file.suffix().size() + 1) : fileName) + u".vts"_s;
}

}  // namespace

IRaporBook* CreateRaporBook(TComponent* owner, bool classic) {
    if (classic) return new TRaporBookFormulaOne(owner);
    return new TRaporBookDevX(owner);
}

TSheetRaporBook::TSheetRaporBook(TComponent* owner) : TWinControl(owner, new QWidget) { LocalizeSpreadSheetTexts(); }

// The control may outlive this object when it has an owner, so the handler that points here is
// removed first. The control is deleted here only if no owner will free it and its destruction
// hasn't already begun.
TSheetRaporBook::~TSheetRaporBook() {
    if (!book_) return;
    book_->OnDblClick.Clear();
    if (!book_->Owner() && !book_->IsDestroying()) delete book_;
}

// Ends the unique ownership: from here on book_ only watches the control, and becomes null when
// somebody else frees it. Must run before anything that calls SpreadSheet().
void TSheetRaporBook::AdoptControl(std::unique_ptr<TZelvarSpreadSheet> control) {
    control->SetName(u"RaporBook"_s);
    book_ = control.release();
    book_->SetInterfacedControl(this);
    book_->SetParentComponent(Owner());
    book_->SetAlign(alClient);
    book_->OnDblClick = TNotifyEvent(this, &TSheetRaporBook::SpreadSheetDblClick);
}

// Turns a call that comes after the control was freed into an error that asks the user to run the
// report again, instead of using a dangling pointer.
TZelvarSpreadSheet& TSheetRaporBook::SpreadSheet() const {
    if (!book_) throw ESpreadSheetError(u"Raporun penceresi kapatılmış. Raporu yeniden alınız."_s);
    return *book_;
}

TdxSpreadSheetTableView& TSheetRaporBook::ActiveSheet() const { return SpreadSheet().ActiveSheet(); }
Worksheet& TSheetRaporBook::Cells() const { return ActiveSheet().Cells(); }
TWinControl* TSheetRaporBook::Control() const { return book_; }
qint32 TSheetRaporBook::Handle() const { return HandleOf(book_); }
// Unlike most queries this one doesn't raise an error for a closed book; it returns 0, so loops up
// to LastRow or LastCol simply do nothing.
int TSheetRaporBook::LineCount(Axis axis) const { return book_ && NumSheets() > 0 ? Cells().Count(axis) : 0; }

void TSheetRaporBook::Refresh() {
    SpreadSheet().ShowChanges();
    SpreadSheet().Refresh();
}

// Numbers below 1 are treated as 1: row 3 and column 2 read the cell {2, 1}, and row 0 reads the
// same row as row 1.
bool TSheetRaporBook::IsNumberRC(int row, int col) const {
    return Cells().Value({std::max(row, 1) - 1, std::max(col, 1) - 1}).IsNumber();
}

// The position counts from 0 and everything passed on counts from 1; the event takes the column
// before the row. A text at {4, 2} records column 3 for row 5, then raises the event with 3, 5.
// The column is recorded first, so a handler already sees the new value.
void TSheetRaporBook::HandleWrittenText(CellPosition at, const QString& text) {
    SetLastColOfRow(at.row + 1, at.column + 1);
    if (onSetCellValue_) onSetCellValue_(this, at.column + 1, at.row + 1, text);
}

// Formats the number only if a handler will receive the text, which spares the conversion for each
// cell when a large report is filled.
void TSheetRaporBook::HandleWrittenNumber(CellPosition at, double number) {
    HandleWrittenText(at, onSetCellValue_ ? FloatToText(number) : QString());
}

// Returns 1 for a row without a record. A negative row becomes a huge size_t and so also fails the
// range check.
int TSheetRaporBook::GetLastColOfRow(int row) const {
    const auto sheet = size_t(Sheet());
    return sheet < lastColOfRow_.size() && size_t(row) < lastColOfRow_[sheet].size() ? lastColOfRow_[sheet][size_t(row)]
                                                                                     : 1;
}

// The record belongs to the active sheet and only grows: after column 5, a call with column 2
// leaves 5. Both vectors are indexed directly by the numbers that count from 1, so slot 0 is just
// padding, and skipped rows are filled with 1.
void TSheetRaporBook::SetLastColOfRow(int row, int col) {
    if (row < 0 || row > LineLimit(Axis::Rows)) return;
    const auto sheet = size_t(Sheet());
    if (sheet >= lastColOfRow_.size()) lastColOfRow_.resize(sheet + 1);
    std::vector<int>& rows = lastColOfRow_[sheet];
    if (size_t(row) >= rows.size()) rows.resize(size_t(row) + 1, 1);
    rows[size_t(row)] = std::max(rows[size_t(row)], col);
}

int TSheetRaporBook::NumSheets() const { return SpreadSheet().SheetCount(); }
int TSheetRaporBook::Sheet() const { return SpreadSheet().ActiveSheetIndex() + 1; }

QString TSheetRaporBook::GetSheetName(int sheet) const {
    return SpreadSheet().Sheet(std::max(sheet, 0) - 1).Cells().Name();
}

// One sheet is always selected, so deselecting the current sheet selects its neighbour.
void TSheetRaporBook::SetSheetSelected(int sheet, bool selected) {
    // With three sheets, deselecting the current sheet 3 selects 2, and deselecting the current
    // sheet 1 selects 2. Deselecting a sheet that isn't current, or the only one, changes nothing.
    if (sheet < 1 || sheet > NumSheets()) return;
    if (selected)
        SetSheet(sheet);
    else if (sheet == Sheet() && NumSheets() > 1)
        SetSheet(sheet < NumSheets() ? sheet + 1 : sheet - 1);
}

qint16 TSheetRaporBook::ViewScale() const { return qint16(ActiveSheet().ZoomFactor()); }
void TSheetRaporBook::SetViewScale(qint16 percent) { ActiveSheet().SetZoomFactor(percent); }
// Without a focused cell the substitute -1 plus 1 gives 0, which no real row or column has.
int TSheetRaporBook::Row() const { return ActiveSheet().FocusedCell().value_or(CellPosition{-1, -1}).row + 1; }
int TSheetRaporBook::Col() const { return ActiveSheet().FocusedCell().value_or(CellPosition{-1, -1}).column + 1; }

void TSheetRaporBook::EditCut() { ActiveSheet().CutToClipboard(); }
void TSheetRaporBook::EditCopy() { ActiveSheet().CopyToClipboard(); }
void TSheetRaporBook::EditPaste() { ActiveSheet().PasteFromClipboard(); }
void TSheetRaporBook::ClearClipboard() { Clipboard().Clear(); }
void TSheetRaporBook::FormatCellsDlg(qint32) { TFormatCellsForm::Ask(ActiveSheet()); }

void TSheetRaporBook::FindDlg() {
    SpreadSheet().SetFocus();
    TFindCellsForm::Ask(SpreadSheet(), false);
}

void TSheetRaporBook::ReplaceDlg() {
    SpreadSheet().SetFocus();
    TFindCellsForm::Ask(SpreadSheet(), true);
}

// The reference points into allows_, so it must be assigned before the options are rebuilt from
// all the permissions. Editing also governs inserting, and the sheet stays protected until the
// designer is allowed. The permissions for headers and formulas are only stored here and don't
// affect these options.
void TSheetRaporBook::Allow(bool& permission, bool allows) {
    permission = allows;
    SpreadSheet().OptionsBehavior = {.Editing = allows_.editing,
                                     .Inserting = allows_.editing,
                                     .Deleting = allows_.deleting,
                                     .Protected = !allows_.designer};
}

TMouseMoveEvent TSheetRaporBook::OnMouseMoveEvent() const { return SpreadSheet().OnMouseMove; }
void TSheetRaporBook::SetOnMouseMoveEvent(TMouseMoveEvent handler) { SpreadSheet().OnMouseMove = std::move(handler); }
void TSheetRaporBook::SpreadSheetDblClick(TObject*) { onDblClick_(this, Row(), Col()); }

// The print properties keep no copy of their own: each reads or writes the page set-up that the
// derived book returns from Setup().
QString TSheetRaporBook::PrintFooter() const { return Setup().footer; }
void TSheetRaporBook::SetPrintFooter(const QString& codes) { Setup().footer = codes; }
bool TSheetRaporBook::PrintGridLines() const { return Setup().gridLines; }
void TSheetRaporBook::SetPrintGridLines(bool prints) { Setup().gridLines = prints; }
bool TSheetRaporBook::PrintLandscape() const { return Setup().landscape; }
void TSheetRaporBook::SetPrintLandscape(bool landscape) { Setup().landscape = landscape; }
double TSheetRaporBook::PrintLeftMargin() const { return Setup().leftMargin; }
void TSheetRaporBook::SetPrintLeftMargin(double inches) { Setup().leftMargin = inches; }
bool TSheetRaporBook::PrintScaleFitToPage() const { return Setup().fitsToPages; }
void TSheetRaporBook::SetPrintScaleFitToPage(bool fits) { Setup().fitsToPages = fits; }
int TSheetRaporBook::PrintScaleFitHPages() const { return Setup().pagesWide; }
void TSheetRaporBook::SetPrintScaleFitHPages(int pages) { Setup().pagesWide = pages; }
int TSheetRaporBook::PrintScaleFitVPages() const { return Setup().pagesTall; }
void TSheetRaporBook::SetPrintScaleFitVPages(int pages) { Setup().pagesTall = pages; }
QString TSheetRaporBook::PrintTitles() const { return Setup().titles; }
void TSheetRaporBook::SetPrintTitles(const QString& range) { Setup().titles = range; }

// A title of the book's own wins. The caption is used only if the title is empty and the owner is
// a form; otherwise the result is empty.
QString TSheetRaporBook::OutputTitle() const {
    const auto* const form = dynamic_cast<const TForm*>(Owner());
    return Title().isEmpty() && form ? form->Caption() : Title();
}

// PrepareOutput has to come first, because the pages are made from the workbook as it stands then.
// No sheet index means all sheets; otherwise the index counts from 0, so current sheet 3 is passed
// as 2.
std::unique_ptr<SheetPages> TSheetRaporBook::Pages(bool wholeBook) {
    PrepareOutput();
    auto pages = std::make_unique<SheetPages>(
        SpreadSheet().Book(), SheetPages::Options{OutputTitle(), SpreadSheet().ShowZeroValues(),
                                                  wholeBook ? std::nullopt : std::optional(Sheet() - 1)});
    pages->PdfPassword = pdfPassword_;
    return pages;
}

// Counts the pages of the current sheet only, whereas the preview covers the whole book.
int TSheetRaporBook::PageCount() { return Pages(false)->PageCount(); }
void TSheetRaporBook::FilePrintPreview(bool) { Preview(*Pages(true)); }

bool TSheetRaporBook::FilePrintEx(bool showsDialog, bool wholeBook) {
    // Only the classic book can print a single sheet; the other prints the whole book whatever the
    // caller asks.
    return Print(*Pages(wholeBook || !IsClassic()), {.asksUser = showsDialog});
}

void TSheetRaporBook::FilePrintSetupDlg() {
    // The report can be destroyed while the dialog is open, so this pointer is checked before the
    // members are touched again.
    const QPointer<TSheetRaporBook> alive(this);
    // The dialog starts with the report's orientation, and only the orientation is copied back.
    // Cancelling leaves the report's set-up as it was.
    Printer().Orientation = PrintLandscape() ? poLandscape : poPortrait;
    if (TPrinterSetupDialog().Execute() && alive) SetPrintLandscape(Printer().Orientation == poLandscape);
}

WriteOptions TSheetRaporBook::PrepareFileOptions() {
    PrepareOutput();
    return {.showsZeros = SpreadSheet().ShowZeroValues()};
}

// The content is what WriteXlsx produces, despite the suffix .vts that SaveToFile gives the file.
void TSheetRaporBook::WriteOwnFormat(const QString& fileName) {
    WriteOptions options = PrepareFileOptions();
    options.keepsOemTexts = true;
    WriteXlsx(SpreadSheet().Book(), fileName, options);
}

void TSheetRaporBook::SaveToFile(const QString& fileName) { WriteOwnFormat(OwnFormatFileName(fileName)); }

void TSheetRaporBook::LoadFromFile(const QString& fileName) {
    // Reads into a separate workbook, so a file that raises an error while being read leaves the
    // shown sheets untouched. The name is converted as in SaveToFile, so both accept the same
    // argument.
    Workbook read;
    ReadWorkbook(OwnFormatFileName(fileName), read);
    SpreadSheet().MoveSheetsFrom<TZelvarSpreadSheetTableView>(read);
    HandleLoadedSheets();
}

// The classic book declares all columns as texts. The other book takes the type of a column from the cell of its
// heading.
Json TSheetRaporBook::NavigatorColumns(bool isTemplate) {
    Json columns = Json::array();
    // A handler replaces the detection below completely; its columns are returned unchanged.
    if (onGetColumns_) {
        onGetColumns_(this, isTemplate, columns);
        return columns;
    }
    for (CellPosition at; at.column < LastCol(); ++at.column) {
        const CellValue heading = Cells().Value(at);
        // A number computed by a formula counts as text. The tests must stay in this order,
        // because the cell is looked up only after its value has proved to be a number.
        const bool isNumber = !IsClassic() && heading.IsNumber() && !Cells().Find(at)->Formula();
        const bool isDate = isNumber && ::NumberFormat(Cells().Style(at).numberFormat).IsDate(*heading.AsNumber());
        // A plain 12 as heading gives "Double", and a number shown in a date format gives
        // "DateTime". Other headings are called "String" in a template but "Text" in data.
        const std::string type = isDate ? "DateTime" : isNumber ? "Double" : isTemplate ? "String" : "Text";
        const QString name = heading.AsText();
        columns +=
            isTemplate
                ? Json{{"Caption", name}, {"Index", at.column}, {"FieldType", "System." + type}, {"FieldName", name}}
                : Json{{"name", name}, {"type", type}};
    }
    return columns;
}

// The classic book exports all sheets and then shows the last one. The other book exports only the current sheet.
QString TSheetRaporBook::ExportToWebNavigatorData() {
    const int first = IsClassic() ? 1 : Sheet(), last = IsClassic() ? NumSheets() : Sheet();
    // The columns and headings are read from the active sheet, so the first exported sheet must be
    // selected before them.
    SetSheet(first);
    Json columns = NavigatorColumns(false), data = Json::array();
    std::vector<std::string> headings;
    for (int column = 0; column < LastCol(); ++column)
        headings.push_back(Cells().Value({0, column}).AsText().toStdString());
    for (int sheet = first; sheet <= last; ++sheet) {
        SetSheet(sheet);
        // The first row of the first sheet holds the headings. Later sheets skip theirs only if
        // baslikBas_ says that headings are repeated: two sheets of 10 rows give 18 records with
        // it and 19 without.
        for (int row = sheet == first || baslikBas_ ? 1 : 0; row < LastRow(); ++row) {
            Json& values = data.emplace_back(Json::object());
            // Values are matched to the first sheet's headings by position and written as texts,
            // even in number columns. If two columns share a heading, the right one's value
            // remains.
            for (size_t k = 0; k < headings.size(); ++k) values[headings[k]] = Cells().Value({row, int(k)}).AsText();
        }
    }
    Json whole = Json::object();
    // The JSON object keeps the order of insertion, so this reserves the first place and the later
    // assignment fills it.
    if (IsClassic()) whole["data"] = nullptr;  // the classic export begins with "data"
    whole["columns"] = std::move(columns);
    whole["data"] = std::move(data);
    return JsonText(whole);
}

// Describes the columns of the current sheet in both kinds of book, and doesn't change the
// selection.
QString TSheetRaporBook::ExportToWebNavigatorTemplate() {
    const Json whole{{"Columns", NavigatorColumns(true)}, {"Version", 1}, {"WebSupportType", 0}, {"ObjectType", 0}};
    return QString::fromStdString(whole.dump());
}
