#include "platform/printing/pdf_password.h"

// Its C interface: the C++ headers of Debian's version don't compile as C++20.
#include <qpdf/qpdf-c.h>

#include <QFile>
#include <QSaveFile>
#include <QScopeGuard>

#include "platform/runtime/exceptions.h"

void ProtectPdf(const QString& fileName, const QString& password) {
    qpdf_data document = qpdf_init();
    const auto cleanUp = qScopeGuard([&document] { qpdf_cleanup(&document); });
    qpdf_silence_errors(document);
    const auto check = [&](QPDF_ERROR_CODE result) {
        if (result & QPDF_ERRORS)
            throw EStreamError(u"PDF dosyası şifrelenemedi: "_s + fileName + u"\r\n"_s +
                               QString::fromUtf8(qpdf_get_error_full_text(document, qpdf_get_error(document))));
    };
    check(qpdf_read(document, QFile::encodeName(fileName).constData(), nullptr));
    check(qpdf_init_write_memory(document));
    const std::string secret = password.toStdString();
    qpdf_set_r6_encryption_parameters2(document, secret.c_str(), secret.c_str(), true, true, false, false, false, false,
                                       qpdf_r3p_full, true);
    check(qpdf_write(document));

    QSaveFile file(fileName);
    const auto* content = reinterpret_cast<const char*>(qpdf_get_buffer(document));
    if (!file.open(QIODevice::WriteOnly) || file.write(content, qint64(qpdf_get_buffer_length(document))) < 0 ||
        !file.commit())
        throw EStreamError(u"Dosyaya yazılamadı: "_s + fileName);
}
