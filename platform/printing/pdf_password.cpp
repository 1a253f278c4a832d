#include "platform/printing/pdf_password.h"

// Its C interface: the C++ headers of Debian's version don't compile as C++20.
#include <qpdf/qpdf-c.h>

#include <QScopeGuard>
#include <QUuid>

#include "platform/runtime/exceptions.h"
#include "platform/services/whole_file.h"

namespace {

QByteArray Encrypted(const QByteArray& pdf, const QString& password, bool isLocked, const QString& failure) {
    qpdf_data document = qpdf_init();
    const auto cleanUp = qScopeGuard([&document] { qpdf_cleanup(&document); });
    qpdf_silence_errors(document);
    const auto check = [&](QPDF_ERROR_CODE result) {
        if (result & QPDF_ERRORS)
            throw EStreamError(failure + u"\r\n"_s +
                               QString::fromUtf8(qpdf_get_error_full_text(document, qpdf_get_error(document))));
    };
    check(qpdf_read_memory(document, "PDF", pdf.constData(), size_t(pdf.size()), nullptr));
    check(qpdf_init_write_memory(document));
    const QByteArray user = password.toUtf8();
    // Whoever has the owner's password may do everything, so nobody gets that of a locked one.
    const QByteArray owner = isLocked ? QUuid::createUuid().toByteArray() : user;
    qpdf_set_r6_encryption_parameters2(document, user.constData(), owner.constData(), true, !isLocked, isLocked, false,
                                       false, false, isLocked ? qpdf_r3p_none : qpdf_r3p_full, true);
    check(qpdf_write(document));
    const auto* content = reinterpret_cast<const char*>(qpdf_get_buffer(document));
    return {content, qsizetype(qpdf_get_buffer_length(document))};
}

}  // namespace

void ProtectPdf(const QString& fileName, const QString& password) {
    const QString failure = u"PDF dosyası şifrelenemedi: "_s + fileName;
    WriteWholeFile(fileName, Encrypted(ReadWholeFile(fileName), password, false, failure));
}

QByteArray LockedPdf(const QByteArray& pdf, const QString& password) {
    return Encrypted(pdf, password, true, u"PDF dosyası şifrelenemedi."_s);
}
