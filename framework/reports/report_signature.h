#pragma once

#include "platform/services/file_signer.h"

// With the key that the installation's settings name: the PKCS #12 file "ImzaDosyasi", and "ImzaSifresi", which is
// scrambled. Both raise a warning.
std::unique_ptr<FileSigner> CreateSignKernel();
void SignReportFile(const FileSigner& Kernel, const QString& Caption, const QString& FileName);
