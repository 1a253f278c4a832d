#pragma once

#include "platform/printing/page.h"
#include "platform/runtime/exceptions.h"

// Functions that save, print or preview a document. All raise ENothingToPrint if it has no pages.

class ENothingToPrint : public Exception {
public:
    ENothingToPrint() : Exception(u"Yazdırılacak bilgi yok!"_s) {}
    QString ClassName() const override { return u"ENothingToPrint"_s; }
};

// Saves the document as a PDF, encrypted if it has a PdfPassword. If that fails, no incomplete file is left. Raises
// EStreamError.
void WritePdf(const PrintDocument& document, const QString& fileName);
// Saves each page as a PDF of its own: the first page as `fileNames[0]`, and so on. This is much faster than one
// document for each page, since fonts are prepared only once, but all pages are in memory meanwhile.
void WritePagesAsPdfs(const PrintDocument& document, const QStringList& fileNames);
// Asks for a file name first. Returns false when the user cancels that dialog or the saving.
bool SaveAsPdf(const PrintDocument& document);

struct PrintOptions {
    bool asksUser = false;  // to choose the printer, the pages and the number of copies
    int copies = 1;
};
// Prints the document as one job on the current printer. Without any printer it calls SaveAsPdf instead. Returns false
// when the user cancels.
bool Print(const PrintDocument& document, PrintOptions options = {});

// Shows a modal preview, from which the user can also print and save.
void Preview(const PrintDocument& document);
