#pragma once

#include "platform/runtime/code_page.h"

// Write and read whole text files in an 8-bit code page, as banks and authorities expect them. Both raise EStreamError
// that names the file. A file that can't be written completely stays as it was.
void WriteTextFile(const QString& path, QStringView text, CodePage page = CodePage::Windows1254);
QString ReadTextFile(const QString& path, CodePage page = CodePage::Windows1254);
