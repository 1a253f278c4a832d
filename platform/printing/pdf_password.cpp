/*
 * Encrypts PDFs through PdfFile, either a file that is read whole and then overwritten, or bytes
 * that come back as a locked copy.
 */
#include "platform/printing/pdf_password.h"

#include "platform/printing/pdf_file.h"
#include "platform/services/whole_file.h"

void ProtectPdf(const QString& fileName, const QString& password) {
    PdfFile file(ReadWholeFile(fileName), u"PDF dosyası şifrelenemedi: "_s + fileName);
    WriteWholeFile(fileName, file.Encrypt(password, false));
}

QByteArray LockedPdf(const QByteArray& pdf, const QString& password) {
    return PdfFile(pdf, u"PDF dosyası şifrelenemedi."_s).Encrypt(password, true);
}
