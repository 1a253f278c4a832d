/*
 * Turns collected form pages into an XML request for the graphic report library and, if wanted,
 * into a filled spreadsheet template. Reports hold pages and pages hold params; the XML keeps this
 * nesting, while the spreadsheet export joins the pages of all reports into one list. There each
 * page takes a block of equally many rows, and a value's row is the rows above its block plus its
 * template row. The XML carries names and values without cells, the spreadsheet cells and values
 * without names.
 */
#include "framework/reports/rave_producer.h"

#include "framework/foundation/thread_session.h"
#include "framework/reports/excel_writer.h"
#include "framework/reports/graphic_report_library.h"
#include "moc_rave_producer.cpp"
#include "platform/controls/work_progress.h"
#include "platform/services/xml.h"

namespace {

const ClassRegistration<TZelRaveProducer> registration;

// Copies the layout for all pages before any value is written. Otherwise values of one person could be copied to the
// next page.
int CopyLayout(TExcelWriter& writer, int rows, int copyCount) {
    // The caller's number can enlarge a block but not cut off used rows. With 40 requested and 52
    // used, a block has 52 rows, and the copies start at rows 53 and 105. Callers must place
    // values by the returned number, not by the one they passed.
    rows = std::max({rows, writer.Sheet().Count(Axis::Rows), 1});
    for (int block = 1; block < copyCount; ++block) {
        WorkProgress::Step(u"Excel dosyasına eklenen sayfa"_s, block + 1, copyCount);
        writer.InsertPageBreak(block * rows + 1);
        writer.CopyRowsFromTo(1, rows, block * rows + 1);
    }
    return rows;
}

void WriteValues(TExcelWriter& writer, TRavePage& page, bool isFirst, int rowsAbove) {
    for (int i = 0; i < page.Params()->Count(); ++i) {
        const TReportParam& param = *page.Params()->Item(i);
        // Row 0 means that the value has no cell on this kind of page. With 52 rows in a block,
        // row 3 of the third block is row 104 + 3 = 107.
        const int row = isFirst ? param.FirstPageRow : param.OtherPageRow;
        if (row > 0)
            writer.WriteToCell(rowsAbove + row, isFirst ? param.FirstPageColumn : param.OtherPageColumn, param.Value);
    }
}

}  // namespace

void TReportParam::Assign(TPersistent* source) {
    const auto* const other = qobject_cast<TReportParam*>(source);
    if (!other) return TCollectionItem::Assign(source);
    Name = other->Name;
    Value = other->Value;
}

// Cells left at their default have row 0, so the value goes into the XML but not into the
// spreadsheet.
void TReportParams::AddParam(const QString& name, const QString& value, TemplateCell firstPage,
                             TemplateCell otherPages) {
    TReportParam& param = *Add();
    param.Name = name;
    param.Value = value;
    param.FirstPageRow = firstPage.row;
    param.FirstPageColumn = firstPage.column;
    param.OtherPageRow = otherPages.row;
    param.OtherPageColumn = otherPages.column;
}

void TRavePage::Assign(TPersistent* source) {
    auto* const other = qobject_cast<TRavePage*>(source);
    if (!other) return TCollectionItem::Assign(source);
    Name = other->Name;
    IsCloneTemp = other->IsCloneTemp;
    CloneRef = other->CloneRef;
    params_.Assign(other->Params());
}

void TRaveReport::Assign(TPersistent* source) {
    auto* const other = qobject_cast<TRaveReport*>(source);
    other ? SetReportPages(other->ReportPages()) : TCollectionItem::Assign(source);
}

QString TZelRaveProducer::GetXMLData() const {
    const WorkProgress progress(Title);
    const auto request =
        XmlDocument::Parse(uR"(<?xml version="1.0" encoding="windows-1254"?><ZelvarGraphicReport/>)"_s);
    const XmlElement information = request.Root().Add(u"ReportInformation");
    // Sent as a number, so the order of the enum is part of the format: preview is 0 and print is
    // 1. New options must not shift the existing ones.
    information.Add(u"PrintOption", QString::number(PrintOption));
    information.Add(u"ResourceName", ResourceName);
    information.Add(u"Title", Title);
    information.Add(u"ResourceDLL", ResourceDLL);
    information.Add(u"NumberOfCopy", QString::number(NumberOfCopy));
    information.Add(u"InternalResName", InternalResName);
    information.Add(u"PrinterSetup", PrinterSetup ? u"E" : u"H");
    const XmlElement reports = request.Root().Add(u"Reports");
    for (int r = 0; r < reports_.Count(); ++r) {
        const XmlElement report = reports.Add(u"Report");
        const TRavePages& pages = *reports_.Item(r)->ReportPages();
        for (int p = 0; p < pages.Count(); ++p) {
            // The count starts again at 1 for each report.
            WorkProgress::Step(u"Baskıya hazırlanan sayfa"_s, p + 1, pages.Count());
            TRavePage& page = *pages.Item(p);
            const XmlElement element = report.Add(u"Page");
            element.Add(u"Name", page.Name);
            element.Add(u"IsCloneTemp", page.IsCloneTemp);
            element.Add(u"CloneRef", page.CloneRef);
            for (int i = 0; i < page.Params()->Count(); ++i) {
                const XmlElement param = element.Add(u"Param");
                param.Add(u"Name", page.Params()->Item(i)->Name);
                param.Add(u"Value", page.Params()->Item(i)->Value);
            }
        }
    }
    return request.ToText();
}

// Returns without a message if the library or its export is missing. RunReportAndExportXls then
// still writes its file.
void TZelRaveProducer::RunReport() {
    const LibraryHandle library = LoadDll(CommonLibraryPath(GraphicReportLibraryName.toString()));
    if (!library) return;
    // Also unloads the library if building the request throws.
    const auto unload = qScopeGuard([=] { FreeModuleDll(library); });
    const auto run = FindExport<RunGraphicReport>(library, "RaporCalistir");
    if (!run) return;
    const QString request = GetXMLData();  // before the call: if the user cancels, that is no error of the library
    // The shifts are passed as arguments, because the request doesn't contain them.
    CallLibrary(library, [&] { run(GetDataGlobal(), request, UserDeltaX, UserDeltaY); });
}

void TZelRaveProducer::RunReportAndExportXls(const QString& keyName, const QString& exportFullPath,
                                             const QString& resourceDLLName, int noOfRowsPerPageToCopy,
                                             int noOfRowsPerOtherPageToCopy) {
    RunReport();
    // These pointers belong to the collections, so no page may be added or removed until the
    // export is done.
    std::vector<TRavePage*> pages;  // the pages of all reports in their order
    for (int r = 0; r < reports_.Count(); ++r)
        for (int p = 0; p < reports_.Item(r)->ReportPages()->Count(); ++p)
            pages.push_back(reports_.Item(r)->ReportPages()->Item(p));

    const auto writer = TExcelWriter::OpenByKeyName(false, keyName, resourceDLLName);
    const WorkProgress progress(Title);
    const int count = int(pages.size());
    // With three pages, a template of two sheets takes one page on the first sheet and two on the
    // second; any other template takes all three on the first.
    const int onFirstSheet = writer->SheetsCount() == 2 ? std::min(count, 1) : count;
    // Writes the pages from first up to, but not including, end. The sheet must be activated
    // before CopyLayout, which measures and copies the rows of the writer's current sheet.
    const auto fill = [&](int sheet, int first, int end, int rows) {
        writer->ChangeActiveSheet(sheet);
        rows = CopyLayout(*writer, rows, end - first);
        for (int p = first; p < end; ++p) {
            WorkProgress::Step(u"Excel dosyasına yazılan sayfa"_s, p + 1, count);
            // The first-page cells are used just once in the whole export: the first page of a
            // second report counts as another page. The rows above are counted from the first page
            // on this sheet, so page index 2 on a sheet that starts with index 1 has one block
            // above it.
            WriteValues(*writer, *pages[size_t(p)], p == 0, (p - first) * rows);
        }
    };
    // Runs even without pages; the template is then saved without values.
    fill(1, 0, onFirstSheet, noOfRowsPerPageToCopy);
    if (count > onFirstSheet) fill(2, onFirstSheet, count, noOfRowsPerOtherPageToCopy);
    writer->SaveFormat = xlOpenXMLWorkbook;
    if (!writer->SaveAs(exportFullPath)) throw EStreamError(u"Dosyaya yazılamadı: "_s + exportFullPath);
}
