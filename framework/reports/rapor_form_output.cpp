// Finishes a report: saves it to files and prints it.

#include <QFileInfo>
#include <QScopeGuard>
#include <QStandardPaths>

#include "framework/data/conn_transactions.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/folders.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/shell.h"
#include "framework/foundation/text_routines.h"
#include "framework/foundation/thread_session.h"
#include "framework/reports/print_log.h"
#include "framework/reports/rapor_form.h"
#include "framework/reports/report_signature.h"
#include "platform/controls/standard.h"
#include "platform/printing/print_output.h"
#include "platform/printing/printer.h"
#include "platform/workbook/workbook_files.h"

namespace {

using FileType = IRaporBook::FileType;
using enum IRaporBook::FileType;
enum Text {
    NotPrintedText = -1132,
    NothingToPrintText = -1133,
    NotSavedText = -1134,
    TextFileText = -1306,
    SpreadsheetText = -1307,
    OwnFileText = -1308,
    NotOpenedText = -1482,
    NoPdfText = -6196,
};
constexpr quint8 ShowInBrowser = 2;

struct SaveFormat {
    FileType type;
    QString caption;
    QString ending;
};

// The spreadsheet must stay first: AskForFile takes entry 0 for the ending "xls", and
// tbSendToExcelClick takes the front entry. TXT and CSV share one type, so only the ending of the
// file name tells them apart.
std::vector<SaveFormat> SaveFormats(bool classic) {
    std::vector<SaveFormat> formats{{SpreadsheetFile, GetTextById(SpreadsheetText), u"xlsx"_s},
                                    {TextFile, GetTextById(TextFileText), u"txt"_s},
                                    {HtmlFile, u"HTML"_s, u"html"_s}};
    if (classic)
        formats.push_back({OwnFile, GetTextById(OwnFileText), u"vts"_s});
    else
        formats.insert(formats.end(), {{TextFile, u"CSV"_s, u"csv"_s}, {PdfFile, u"PDF"_s, u"pdf"_s}});
    return formats;
}

// Keeps any ending that is already there: "satis" becomes "satis.xlsx", but "satis.v2" stays as it
// is, because "v2" counts as an ending.
QString WithEnding(const QString& name, const QString& ending) {
    return QFileInfo(name).suffix().isEmpty() ? name + u'.' + ending : name;
}

// Asks the user for a file. The format is that of the ending that he typed, or else that of the chosen filter.
std::optional<std::pair<QString, FileType>> AskForFile(const std::vector<SaveFormat>& formats, const QString& title) {
    TSaveDialog dialog;
    QStringList filters;
    for (const SaveFormat& format : formats) filters.append(format.caption + u"|*."_s + format.ending);
    // Each format gives a pair of caption and pattern, in the order of `formats`. The filter index
    // below relies on this order.
    dialog.Filter = filters.join(u'|');
    // A dot in the title would make the text after it look like a typed ending, so "Liste 1.5" is
    // offered as "Liste 1_5".
    dialog.FileName = MakeValidFileName(title.trimmed(), u"_"_s).replace(u'.', u'_');
    dialog.SetOptions(TOpenDialog::ofOverwritePrompt);
    if (!IsWebDesktopStyle()) dialog.InitialDir = QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation);
    if (!dialog.Execute()) return std::nullopt;
    const QString typed = QFileInfo(dialog.FileName).suffix();
    for (const SaveFormat& format : formats)
        if (SameName(typed, format.ending)) return {{dialog.FileName, format.type}};
    // The dialog has asked about overwriting the typed name. The file gets another name, so ask again.
    const bool isOldEnding = SameName(typed, u"xls");
    // FilterIndex counts from 1, so filter 2 is formats[1]. An old "xls" ending overrides the
    // filter and means the spreadsheet format.
    const SaveFormat& format = formats.at(isOldEnding ? 0 : size_t(dialog.FilterIndex - 1));
    const QString name = isOldEnding ? XlsxNameOf(dialog.FileName) : dialog.FileName + u'.' + format.ending;
    if (QFileInfo::exists(name) &&
        ShowMessageBox(name + u" dosyası zaten var. Üzerine yazılsın mı?"_s, ConfirmationMessage) != mrYes)
        return std::nullopt;
    // For "xls" the typed name is returned although the other name was checked. WriteSpreadsheet
    // then sees that the written name differs and tells the user.
    return {{isOldEnding ? dialog.FileName : name, format.type}};
}

}  // namespace

// --- Finishing ---

void TRaporForm::RapFormat() {
    Finish([this] {
        if (Taslak && RaporBook->IsClassic())
            RapFormat_Draft(0, 1, 0, RaporBook->LastCol());
        else
            FitColumns();
    });
}

void TRaporForm::RapFormat_Duzenlemesiz() {
    Finish([] {});
}

// Unlike RapFormat, this leaves Bitti unset, so the report can go on. Records that follow open
// their groups anew, because the closing totals empty the list of levels.
void TRaporForm::RapFormat_Kisitli(int bas_sut, int bas_sat, int bit_sut, int bit_sat) {
    if (Kapaniyor) return;
    WriteClosingTotals();
    if (Taslak) return RapFormat_Draft(bas_sat, bas_sut, bit_sat, bit_sut);
    if (bit_sut < 1) return;
    // This narrows the columns on purpose before fitting. Widths that earlier tables needed are
    // lost here and come back from tableWidths_ below.
    RaporBook->SetColWidth(bas_sut, bit_sut, 2, false);
    ForEachSheet([&] {
        ZelSetColWidth(bas_sat, bas_sut, bit_sat, bit_sut);
        if (!RaporBook->IsClassic()) return;  // the other book always fits to all rows
        const bool isTable = HasNumbers(bas_sat, bas_sut, bit_sat, bit_sut);
        for (int col = bas_sut; col <= bit_sut; ++col) {
            // A column seen for the first time starts at 0. If an earlier table needed 12 and this
            // rectangle fits to 8, the column goes back to 12; if this is a table that fits to 15,
            // then 15 is remembered. A rectangle without numbers can widen a column but isn't
            // remembered.
            int& needed = tableWidths_[{RaporBook->Sheet(), col}];
            if (RaporBook->GetColWidth(col) < needed) RaporBook->SetColWidth(col, needed);
            if (isTable) needed = RaporBook->GetColWidth(col);
        }
    });
}

// A `row2` of 0 or less means down to the last row, and a larger one is cut there: with 40 rows
// used, 500 becomes 40. A `row1` below 1 starts at row 1.
bool TRaporForm::HasNumbers(int row1, int col1, int row2, int col2) const {
    const int last = RaporBook->LastRow();
    for (int row = std::max(row1, 1); row <= (row2 > 0 ? std::min(row2, last) : last); ++row)
        for (int col = col1; col <= col2; ++col)
            if (RaporBook->IsNumberRC(row, col)) return true;
    return false;
}

// The order matters: the totals are written before `layOut`, so that the column widths take them
// into account, and files are saved before printing, because a successful print closes the window.
void TRaporForm::Finish(const std::function<void()>& layOut) {
    if (Kapaniyor) return;
    WriteClosingTotals();
    SetBitti(true);
    layOut();
    RaporBook->SetSheet(1);
    RaporBook->SetSelection(1, 1, 1, 1);
    RaporBook->Refresh();
    // After a failure the window stays open with what was written, but nothing is saved or
    // printed.
    if (Failed) return;
    // Unless the report is printed or downloaded, its window is shown again, so that the report isn't lost.
    auto stay = qScopeGuard([this] {
        // This runs on every way out from here, exceptions included, until it is dismissed just
        // before closing.
        if (WindowState() == wsMinimized) SetWindowState(wsNormal);
    });
    DigerDosyalariSakla();
    // In web desktop style printing and downloading take the same path, and printing only adds the
    // wish for a preview. Otherwise the window closes only if a print was asked for and succeeded;
    // a cancelled print leaves it open and flashing.
    if (IsWebDesktopStyle() && (Yazici() || isDownload()))
        DownloadReportFile(Yazici());
    else if (!Yazici() || !YaziciyaGonder())
        return Flash();
    stay.dismiss();
    Close();
}

// --- Files ---

void TRaporForm::DigerDosyalariSakla() {
    // One signer serves all files of the report. It is null if signing is off, and then the files
    // are only written.
    const std::unique_ptr<FileSigner> signer = SignFiles ? CreateSignKernel() : nullptr;
    const std::tuple<QString, FileType, QString> files[] = {{ExcelFileName, SpreadsheetFile, u"xlsx"_s},
                                                            {TextFileName, TextFile, u"TXT"_s},
                                                            {HTMLFileName, HtmlFile, u"HTM"_s},
                                                            {PdfFileName, PdfFile, u"PDF"_s}};
    for (const auto& [name, type, ending] : files) {
        if (name.trimmed().isEmpty()) continue;
        if (type == PdfFile && RaporBook->IsClassic()) {
            ShowMessageBox(GetTextById(NoPdfText), InformationMessage);
            continue;
        }
        // The try block is inside the loop, so that a file that can't be written is reported and
        // the next ones are still saved.
        try {
            // A text report can give several files, one for each sheet, and each of them is
            // signed.
            for (const QString& written : WriteFile(WithEnding(name.trimmed(), ending), type))
                if (signer) SignReportFile(*signer, u"Rapor dosyası"_s, written);
        } catch (const Exception& error) {
            ShowMessageBox(GetTextById(NotSavedText) + u"\r\n"_s + name + u"\r\n"_s + error.Message(), ErrorMessage);
        }
    }
}

QStringList TRaporForm::WriteFile(const QString& fileName, FileType type) {
    const BusyCursor busy;
    if (type == SpreadsheetFile) return {WriteSpreadsheet(fileName)};
    if (type == TextFile) return txtKaydet(fileName);
    // The password is kept in the book, so it must be set before the file is written. The same is
    // done before printing and previewing.
    RaporBook->SetPdfPassWord(PdfPassWord);
    return {RaporBook->Write(fileName, type)};
}

// The book may choose another name than the one asked for. Callers must go on with the returned
// name, since the file may not exist under the first one.
QString TRaporForm::WriteSpreadsheet(const QString& fileName) {
    const QString name = RaporBook->Write(fileName, SpreadsheetFile);
    if (name != fileName) ShowMessageBox(u"Rapor şu adla kaydedildi:\r\n"_s + name, InformationMessage);
    return name;
}

// Each sheet goes to a file of its own. A single sheet keeps the given name; with more sheets the
// sheet number is appended, and the result lists the names in sheet order.
QStringList TRaporForm::txtKaydet(const QString& fileName) {
    QStringList names;
    ForEachSheet([&] {
        names.append(RaporBook->NumSheets() == 1 ? fileName
                                                 : fileName + u'_' + QString::number(RaporBook->Sheet()) + u".txt"_s);
        RaporBook->Write(names.last(), TextFile);
    });
    return names;
}

void TRaporForm::mnKaydetClick(TObject*) {
    // An unfinished report and a cancelled dialog both give no file, so nothing is written.
    const auto file = Bitti ? AskForFile(SaveFormats(RaporBook->IsClassic()), Caption()) : std::nullopt;
    if (!file) return;
    for (const QString& written : WriteFile(file->first, file->second))
        if (IsWebDesktopStyle()) OpenWebAction(TWebActionData::OpenFile, written);
}

void TRaporForm::tbSendToExcelClick(TObject*) {
    const auto file = AskForFile({SaveFormats(true).front()}, Caption());
    if (!file) return;
    const QString written = WriteSpreadsheet(file->first);
    try {
        OpenDocument(u"open"_s, written);
    } catch (const EZelvarWarning&) {
        ShowMessageBox(GetTextById(NotOpenedText), ErrorMessage);
    }
}

void TRaporForm::DownloadReportFile(bool AshowPreview) {
    const QString title = MakeValidFileName(DownloadReportFileName.trimmed(), u"_"_s);
    // A blank title is replaced by a new GUID, so that the file still has a name.
    const QString name = GetWebTempFolder() + (title.isEmpty() ? NewGuidText() : title);
    // The classic book isn't written as PDF, here as in DigerDosyalariSakla, so it is delivered as
    // a spreadsheet even if a preview was wanted.
    if (AshowPreview && !RaporBook->IsClassic())
        OpenWebAction(ShowInBrowser, WriteFile(name + u".pdf"_s, PdfFile).first());
    else
        OpenWebAction(TWebActionData::OpenFile, WriteSpreadsheet(name + u".xlsx"_s));
}

// --- Paper ---

int TRaporForm::PageCount() {
    // The classic book counts the pages of its current sheet, so the sheets are added up: 2, 1 and
    // 4 pages give 7. The other book gives the number for the whole report at once.
    if (!RaporBook->IsClassic()) return RaporBook->PageCount();
    int pages = 0;
    ForEachSheet([&] { pages += RaporBook->PageCount(); });
    return pages;
}

void TRaporForm::LogPrint(const QString& printer) {
    if (IsPrintLogOn()) WriteBasimLog({.printer = printer, .pages = PageCount()});
}

bool TRaporForm::YaziciyaGonder() {
    // No copies counts as success, so Finish closes the window although nothing was printed.
    if (KopyaSayisi < 1) return true;
    int pages = 0;
    try {
        if (Taslak && RaporBook->IsClassic()) {
            // If one copy isn't printed, the remaining ones are dropped and the caller keeps the
            // window.
            for (int copy = 0; copy < KopyaSayisi; ++copy)
                if (!DraftYaz(pages)) return false;
        } else if (KacSayfaGoster()) {
            // Only counts, without printing: 12 pages in 3 copies are shown as 36.
            pages = PageCount() * KopyaSayisi;
        } else {
            RaporBook->SetPdfPassWord(PdfPassWord);
            const bool asks = !ReadPrgParamFlag(u"RAPOR"_s, u"YAZICIAYARLARISORULMASIN"_s);
            // Without a printer the report becomes a PDF file, so one copy is enough.
            const int copies = Printer().Name().isEmpty() ? 1 : KopyaSayisi;
            // The settings are asked for at most once, before the first copy; the later copies
            // follow without asking. Each printed copy gets its own log entry, and a cancelled one
            // gets none.
            for (int copy = 0; copy < copies; ++copy) {
                if (!RaporBook->FilePrintEx(asks && copy == 0, true)) return false;
                LogPrint(Printer().Name());
            }
        }
    } catch (const ENothingToPrint&) {
        // An empty report is caught apart from other failures, so that it appears as information
        // and not as an error.
        ShowMessageBox(GetTextById(NothingToPrintText) + u"\r\nNothing to print"_s, InformationMessage);
        return false;
    } catch (const Exception& error) {
        ShowMessageBox(GetTextById(NotPrintedText) + u"\r\n"_s + error.Message(), ErrorMessage);
        return false;
    }
    if (KacSayfaGoster()) ShowMessageBox(u"Toplam sayfa sayısı: %1"_s.arg(pages), InformationMessage);
    if (Session().RapLogYazilsin()) WriteInternalLog(u"RAPOR-YAZICI"_s, Caption());
    return true;
}

void TRaporForm::mnYazClick(TObject*) {
    if (IsWebDesktopStyle()) return DownloadReportFile(true);
    if (KacSayfaGoster()) YaziciIslemi = yiYazMa;
    YaziciyaGonder();
}

void TRaporForm::mnOnIzleClick(TObject*) {
    RaporBook->SetPdfPassWord(PdfPassWord);
    try {
        RaporBook->FilePrintPreview(true);
    } catch (const ENothingToPrint&) {
        ShowMessageBox(GetTextById(NothingToPrintText), InformationMessage);
        return;
    }
    // Reached only after a preview that worked. The entry has a fixed text where a real print
    // names its printer.
    LogPrint(u"RAPOR-YAZICI"_s);
}
