#include "platform/printing/pdf_password.h"

#include <gtest/gtest.h>

#include <QPainter>
#include <QPdfWriter>
#include <QTemporaryDir>
#include <qpdf/QPDF.hh>

#include "platform/runtime/exceptions.h"

TEST(PdfPassword, OpensTheFileAndNothingElseDoes) {
    const QTemporaryDir folder;
    const QString fileName = folder.filePath(u"Bordro Şubat.pdf"_s);
    {
        QPdfWriter writer(fileName);
        QPainter painter(&writer);
        painter.drawText(100, 100, u"Net ücret"_s);
    }
    ProtectPdf(fileName, u"12345678901"_s);

    const QByteArray path = QFile::encodeName(fileName);
    EXPECT_THROW(QPDF().processFile(path.constData()), std::exception);
    EXPECT_THROW(QPDF().processFile(path.constData(), "yanlış"), std::exception);
    QPDF document;
    document.processFile(path.constData(), "12345678901");
    EXPECT_EQ(document.getAllPages().size(), 1u);

    EXPECT_THROW(ProtectPdf(folder.filePath(u"yok.pdf"_s), u"x"_s), EStreamError);
}
