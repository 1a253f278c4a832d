#pragma once

// Its C interface: the C++ headers of Debian's version don't compile as C++20.
#include <qpdf/qpdf-c.h>

#include <QByteArray>

#include "platform/runtime/text.h"

// A finished PDF in memory, to be written again in another form. Whatever fails raises EStreamError that begins with
// `failure`.
class PdfFile {
public:
    PdfFile(QByteArray content, QString failure);

    // A PDF of that page (from 0) alone: it has the document's title and the fonts of the page, and nothing else.
    QByteArray ExtractPage(int index);
    // Once only. Who opens a locked one may only read it and put its pages in order.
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

    const QByteArray content_;  // read from while the document lives
    const QString failure_;
    const Document document_;
};
