/*
 * Encrypts a small PDF on disk and reopens it with qpdf to see which passwords work. It also
 * checks that a missing file raises an error.
 */
#include "platform/printing/pdf_password.h"

#include <gtest/gtest.h>

#include <QPainter>
#include <QPdfWriter>
#include <QTemporaryDir>
#include <qpdf/qpdf-c.h>

#include "platform/runtime/exceptions.h"

TEST(PdfPassword, ProtectedFileOpensOnlyWithPassword) {
    const QTemporaryDir folder;
    const QString fileName = folder.filePath(u"Bordro Şubat.pdf"_s);
    {
        // The painter and then the writer are destroyed at the end of this block, which completes
        // the file before it is encrypted.
        QPdfWriter writer(fileName);
        QPainter painter(&writer);
        painter.drawText(100, 100, u"Net ücret"_s);
    }
    ProtectPdf(fileName, u"12345678901"_s);

    // Returns 0 when the password doesn't open the file, so 1 proves that its single page can be
    // read.
    const auto pagesWith = [&fileName](const char* password) {
        qpdf_data document = qpdf_init();
        qpdf_silence_errors(document);
        const bool opens = !(qpdf_read(document, QFile::encodeName(fileName).constData(), password) & QPDF_ERRORS);
        const int pages = opens ? qpdf_get_num_pages(document) : 0;
        qpdf_get_error(document);
        qpdf_cleanup(&document);
        return pages;
    };
    EXPECT_EQ(pagesWith(nullptr), 0);
    EXPECT_EQ(pagesWith("yanlış"), 0);
    EXPECT_EQ(pagesWith("12345678901"), 1);

    EXPECT_THROW(ProtectPdf(folder.filePath(u"yok.pdf"_s), u"x"_s), EStreamError);
}
