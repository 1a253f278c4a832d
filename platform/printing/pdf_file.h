#pragma once

// The library's C interface, since the C++ headers of Debian's version don't compile as C++20.
#include <qpdf/qpdf-c.h>

#include <QByteArray>

#include "platform/runtime/text.h"

// A finished PDF in memory, from which a page can be extracted or an encrypted copy made. Errors are raised as
// EStreamError with a text that begins with `failure`.
class PdfFile {
public:
    PdfFile(QByteArray content, QString failure);

    // Returns a PDF of the page with this index (from 0), with the document's title and only the fonts of that page.
    QByteArray ExtractPage(int index);
    // Call this only once for an object. Readers of a locked PDF can't print, copy or change it, but may reorder its
    // pages.
    QByteArray Encrypt(const QString& password, bool isLocked);

private:
    struct Document {
        Document();
        ~Document();
        Document(const Document&) = delete;
        operator qpdf_data() const { return data; }
        qpdf_data data = qpdf_init();
    };
    void RaiseIfFailed(const Document& document) const;
    QByteArray WriteToMemory(const Document& document) const;

    const QByteArray content_;  // document_ reads from this as long as it exists
    const QString failure_;
    const Document document_;
};
