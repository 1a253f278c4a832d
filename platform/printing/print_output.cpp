/*
 * Turns a document into PDF bytes and sends them to a file, to separate files per page or to the
 * spooler. PaintPdf draws the pages for each of these outputs, and reports each page to the
 * progress display. SaveAsPdf and Print run that work inside RunWithProgress, which turns a
 * cancellation into the result false. WritePdf and WritePagesAsPdfs called directly let EAbort
 * pass to their caller.
 */
#include "platform/printing/print_output.h"

#include <QStandardPaths>
#include <QBuffer>
#include <QPainter>
#include <QPdfWriter>

#include "platform/controls/work_progress.h"
#include "platform/printing/pdf_file.h"
#include "platform/printing/pdf_password.h"
#include "platform/printing/preview_form.h"
#include "platform/printing/printer.h"
#include "platform/printing/spooler.h"
#include "platform/services/whole_file.h"

namespace {

void RequirePages(const PrintDocument& document) {
    if (document.PageCount() == 0) throw ENothingToPrint();
}

// The paper is described upright and the orientation separately. A page of 842 x 595 points
// becomes paper of 595 x 842 points with Landscape.
QPageLayout LayoutOf(const Page& page) {
    const bool isLandscape = page.size.width() > page.size.height();
    const QPageSize paper(isLandscape ? page.size.transposed() : page.size, QPageSize::Point);
    return {paper, isLandscape ? QPageLayout::Landscape : QPageLayout::Portrait, QMarginsF()};
}

// Paints the pages from `first` to `last`, both included and counted from 0.
void PaintPdf(QIODevice& device, const PrintDocument& document, int first, int last) {
    QPdfWriter writer(&device);
    writer.setTitle(document.Title);
    // With this resolution one unit of the painter is one point, the unit in which LayoutOf reads
    // the page size.
    writer.setResolution(int(PointsPerInch));
    QPainter painter;
    for (int index = first; index <= last; ++index) {
        WorkProgress::Step(u"Yazılan sayfa"_s, index - first + 1, last - first + 1);
        const Page page = document.PageAt(index);
        // The layout must be set before the page begins, because QPdfWriter applies it to the page
        // that begin or newPage starts.
        writer.setPageLayout(LayoutOf(page));
        if (!(index == first ? painter.begin(&writer) : writer.newPage())) throw EStreamError(u"PDF oluşturulamadı."_s);
        PaintPage(painter, page);
    }
    painter.end();
}

QByteArray PdfOf(const PrintDocument& document, int first, int last) {
    QBuffer buffer;
    buffer.open(QIODevice::WriteOnly);
    PaintPdf(buffer, document, first, last);
    return buffer.data();
}

// Makes a title usable as a file name: "Bordro 01/2024" becomes "Bordro 01_2024", and a blank
// title becomes "Rapor".
QString AsFileName(QString title) {
    for (QChar& c : title)
        if (c < u' ' || QStringView(u"\\/:*?\"<>|").contains(c)) c = u'_';
    return title.trimmed().isEmpty() ? u"Rapor"_s : title.trimmed();
}

// Returns false when the user cancelled `work`, which then has neither printed nor saved anything.
bool RunWithProgress(const PrintDocument& document, const std::function<void()>& work) {
    try {
        const WorkProgress progress(document.Title);
        work();
        return true;
    } catch (const EAbort&) {
        return false;
    }
}

}  // namespace

void WritePdf(const PrintDocument& document, const QString& fileName) {
    RequirePages(document);
    const int last = document.PageCount() - 1;
    // Without a password the pages are streamed to the file. Encryption needs the finished PDF, so
    // that way holds it in memory.
    if (document.PdfPassword.isEmpty())
        StreamWholeFile(fileName, [&](QIODevice& file) { PaintPdf(file, document, 0, last); });
    else
        WriteWholeFile(fileName, LockedPdf(PdfOf(document, 0, last), document.PdfPassword));
}

void WritePagesAsPdfs(const PrintDocument& document, const QStringList& fileNames) {
    RequirePages(document);
    PdfFile all(PdfOf(document, 0, document.PageCount() - 1), u"PDF oluşturulamadı."_s);
    // The index advances with the names, so there may be fewer names than pages but not more.
    for (int index = 0; const QString& fileName : fileNames) {
        const QByteArray pdf = all.ExtractPage(index++);
        WriteWholeFile(fileName, document.PdfPassword.isEmpty() ? pdf : LockedPdf(pdf, document.PdfPassword));
    }
}

bool SaveAsPdf(const PrintDocument& document) {
    RequirePages(document);
    TSaveDialog dialog;
    dialog.Title = u"PDF olarak kaydet"_s;
    dialog.Filter = u"PDF belgesi (*.pdf)|*.pdf"_s;
    dialog.DefaultExt = u"pdf"_s;
    dialog.InitialDir = QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation);
    dialog.FileName = AsFileName(document.Title) + u".pdf"_s;
    dialog.SetOptions(TOpenDialog::ofOverwritePrompt);
    if (!dialog.Execute()) return false;
    return RunWithProgress(document, [&] { WritePdf(document, dialog.FileName); });
}

bool Print(const PrintDocument& document, PrintOptions options) {
    RequirePages(document);
    if (Printer().Printers().isEmpty()) return SaveAsPdf(document);
    TPrintDialog job;
    // FromPage keeps its default of 1, so without the dialog the whole document is printed.
    job.MaxPage = job.ToPage = document.PageCount();
    job.Copies = std::max(options.copies, 1);
    if (options.asksUser && !job.Execute()) return false;
    QByteArray content;
    // The PDF is complete before anything is submitted, so cancelling here leaves no job behind.
    // The dialog counts pages from 1, PdfOf from 0.
    if (!RunWithProgress(document, [&] { content = PdfOf(document, job.FromPage - 1, job.ToPage - 1); })) return false;
    Spooler::Current().Submit(
        {.queue = Printer().Name(), .title = document.Title, .content = content, .copies = job.Copies});
    return true;
}

void Preview(const PrintDocument& document) {
    RequirePages(document);
    const std::unique_ptr<TPreviewForm> form(CreateComponent<TPreviewForm>(nullptr));
    form->SetDocument(document);
    form->ShowModal();
}
