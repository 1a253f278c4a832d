#pragma once

#include "platform/runtime/text.h"

// Encrypts the PDF file in place, so that it opens only with the password. On failure it raises EStreamError and leaves
// the file unchanged.
void ProtectPdf(const QString& fileName, const QString& password);

// Returns the PDF encrypted with the password. Its readers can't print, copy or change it, but may reorder its pages.
// Raises EStreamError.
QByteArray LockedPdf(const QByteArray& pdf, const QString& password);
