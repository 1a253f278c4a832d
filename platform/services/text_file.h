#pragma once

#include "platform/runtime/code_page.h"

// Whole text files in an 8-bit code page, as banks and offices take them. Both raise EStreamError that names the file.
// A file that cannot be written completely stays as it was.
void WriteTextFile(const QString& path, QStringView text, CodePage page = CodePage::Windows1254);
QString ReadTextFile(const QString& path, CodePage page = CodePage::Windows1254);
