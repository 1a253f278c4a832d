#pragma once

#include "platform/printing/page.h"
#include "platform/runtime/exceptions.h"

// The ways out for a document. All raise ENothingToPrint for one without pages.

class ENothingToPrint : public Exception {
public:
    ENothingToPrint() : Exception(u"Yazdırılacak bilgi yok!"_s) {}
    QString ClassName() const override { return u"ENothingToPrint"_s; }
};

// The file appears whole or not at all, and never without its password. Raises EStreamError.
void WritePdf(const PrintDocument& document, const QString& fileName);
// The same for each page by itself, under the name at its place. Much faster than one by one: the fonts are prepared
// once. All pages are in memory meanwhile.
void WritePagesAsPdfs(const PrintDocument& document, const QStringList& fileNames);
// Asks for the name first; false when the user gives none, or gives up waiting.
bool SaveAsPdf(const PrintDocument& document);

struct PrintOptions {
    bool asksUser = false;  // for the printer, the pages and the copies
    int copies = 1;
};
// As one job on the current printer; on a machine without any it is SaveAsPdf. False when the user cancels.
bool Print(const PrintDocument& document, PrintOptions options = {});

// Modal. The user may print and save from there.
void Preview(const PrintDocument& document);
