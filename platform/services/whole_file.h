#pragma once

#include <QIODevice>
#include <functional>
#include <QByteArray>

#include "platform/runtime/text.h"

// Both raise EStreamError that names the file. What is written takes the file's name only when all of it is on the
// disk: until then, and after a failure, a file of that name stays as it was.
void WriteWholeFile(const QString& path, QByteArrayView bytes);
QByteArray ReadWholeFile(const QString& path);
// For what is too large to be put together in memory first. The writer need not look for failed writes.
void StreamWholeFile(const QString& path, const std::function<void(QIODevice&)>& write);

// The file below the folder whose path differs from this one in case at most, as installations that were made on
// Windows have them. Empty when there is none.
QString FindFileBelow(const QString& folder, const QString& path);
