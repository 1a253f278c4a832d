#pragma once

#include <QIODevice>
#include <functional>
#include <QByteArray>

#include "platform/runtime/text.h"

// Both raise EStreamError that names the file. WriteWholeFile replaces an existing file only when all bytes are on the
// disk. Until then, and after a failure, the old file stays as it was.
void WriteWholeFile(const QString& path, QByteArrayView bytes);
QByteArray ReadWholeFile(const QString& path);
// Writes a file whose content is too large to be built in memory. `write` needn't check whether its writes succeed.
void StreamWholeFile(const QString& path, const std::function<void(QIODevice&)>& write);

// Finds a file below the folder even if its path is written in another case, as it may be in installations that were
// made on Windows. Returns an empty text when there is no such file.
QString FindFileBelow(const QString& folder, const QString& path);
