#include "platform/printing/pdf_password.h"

#include <QFile>
#include <QSaveFile>
#include <qpdf/QPDF.hh>
#include <qpdf/QPDFWriter.hh>

#include "platform/runtime/exceptions.h"

void ProtectPdf(const QString& fileName, const QString& password) {
    try {
        QPDF document;
        document.processFile(QFile::encodeName(fileName).constData());
        QPDFWriter writer(document);
        writer.setOutputMemory();
        const std::string secret = password.toStdString();
        writer.setR6EncryptionParameters(secret.c_str(), secret.c_str(), true, true, false, false, false, false,
                                         qpdf_r3p_full, true);
        writer.write();
        const std::shared_ptr<Buffer> content = writer.getBufferSharedPointer();
        QSaveFile file(fileName);
        const auto size = qint64(content->getSize());
        if (!file.open(QIODevice::WriteOnly) ||
            file.write(reinterpret_cast<char*>(content->getBuffer()), size) != size || !file.commit())
            throw EStreamError(u"Dosyaya yazılamadı: "_s + fileName);
    } catch (const std::runtime_error& error) {
        throw EStreamError(u"PDF dosyası şifrelenemedi: "_s + fileName + u"\r\n"_s + QString::fromUtf8(error.what()));
    }
}
