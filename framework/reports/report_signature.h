#pragma once

#include "platform/services/file_signer.h"

// Signs files with the key from the installation's settings: "ImzaDosyasi" is the PKCS #12 file, "ImzaSifresi" its
// scrambled password. Both functions raise a warning on failure.
std::unique_ptr<FileSigner> CreateSignKernel();
void SignReportFile(const FileSigner& Kernel, const QString& Caption, const QString& FileName);
