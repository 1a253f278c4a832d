#pragma once

#include "platform/runtime/text.h"

// Encrypts the PDF file in its place: it opens with the password only. Raises EStreamError, and the file is then as
// it was.
void ProtectPdf(const QString& fileName, const QString& password);
