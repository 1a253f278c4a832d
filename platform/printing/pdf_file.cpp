/*
 * Extracts single pages from a PDF file and encrypts it, working in memory with the qpdf library.
 * Its C functions don't throw but store an error in the document, so RaiseIfFailed is called after
 * groups of calls to turn it into an exception. Both operations prepare a writer, set its options
 * and let WriteToMemory produce the bytes.
 */
#include "platform/printing/pdf_file.h"

#include <QUuid>

#include "platform/runtime/exceptions.h"

// Keeps the library from printing errors itself; they stay in the document for RaiseIfFailed.
PdfFile::Document::Document() { qpdf_silence_errors(data); }
PdfFile::Document::~Document() { qpdf_cleanup(&data); }

PdfFile::PdfFile(QByteArray content, QString failure) : content_(std::move(content)), failure_(std::move(failure)) {
    // The library reads from this buffer later too, without copying it, so `content_` must stay
    // unchanged as long as the document is used.
    qpdf_read_memory(document_, "PDF", content_.constData(), size_t(content_.size()), nullptr);
    RaiseIfFailed(document_);
}

// Raises the error, if any, that the library has stored in the document.
void PdfFile::RaiseIfFailed(const Document& document) const {
    if (qpdf_has_error(document))
        throw EStreamError(failure_ + u"\r\n"_s +
                           QString::fromUtf8(qpdf_get_error_full_text(document, qpdf_get_error(document))));
}

QByteArray PdfFile::WriteToMemory(const Document& document) const {
    // Finds errors of the preceding calls before writing; the second check finds those of the
    // writing itself.
    RaiseIfFailed(document);
    qpdf_write(document);
    RaiseIfFailed(document);
    // The buffer belongs to the document, so its bytes are copied before the document is deleted.
    return {reinterpret_cast<const char*>(qpdf_get_buffer(document)), qsizetype(qpdf_get_buffer_length(document))};
}

// Counts pages from 0. The new file also gets the title and other details of the original.
QByteArray PdfFile::ExtractPage(int index) {
    const qpdf_oh page = qpdf_get_page_n(document_, size_t(index));
    const qpdf_oh info = qpdf_oh_get_key(document_, qpdf_get_trailer(document_), "/Info");
    RaiseIfFailed(document_);
    const Document single;
    qpdf_empty_pdf(single);
    qpdf_add_page(single, document_, page, false);
    // An object handle is valid only within its own document, so the details must be copied into
    // the new one first.
    qpdf_oh_replace_key(single, qpdf_get_trailer(single), "/Info",
                        qpdf_oh_copy_foreign_object(single, document_, info));
    // Must come before the options below, since they apply to the writer that it creates.
    qpdf_init_write_memory(single);
    qpdf_set_minimum_pdf_version(single, qpdf_get_pdf_version(document_));
    qpdf_set_stream_data_mode(single, qpdf_s_preserve);
    return WriteToMemory(single);
}

QByteArray PdfFile::Encrypt(const QString& password, bool isLocked) {
    qpdf_init_write_memory(document_);
    RaiseIfFailed(document_);
    const QByteArray user = password.toUtf8();
    // The owner's password allows everything, so a locked file gets a random one that nobody knows.
    const QByteArray owner = isLocked ? QUuid::createUuid().toByteArray() : user;
    qpdf_set_r6_encryption_parameters2(document_, user.constData(), owner.constData(), true, !isLocked, isLocked, false,
                                       false, false, isLocked ? qpdf_r3p_none : qpdf_r3p_full, true);
    return WriteToMemory(document_);
}
