#pragma once

#include "platform/runtime/text.h"

// Encrypts the PDF file in its place: it opens with the password only. Raises EStreamError, and the file is then as
// it was.
void ProtectPdf(const QString& fileName, const QString& password);

// The same for a PDF in memory, which besides may only be read and have its pages put in order. Raises EStreamError.
QByteArray LockedPdf(const QByteArray& pdf, const QString& password);
