/*
 * Joins the code page conversion to the whole-file functions, whose EStreamError passes through
 * unchanged.
 */
#include "platform/services/text_file.h"

#include "platform/services/whole_file.h"

void WriteTextFile(const QString& path, QStringView text, CodePage page) { WriteWholeFile(path, Encode(text, page)); }

QString ReadTextFile(const QString& path, CodePage page) { return Decode(ReadWholeFile(path), page); }
