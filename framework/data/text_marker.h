#pragma once

#include "platform/runtime/text.h"

// A text in the database may refer to a numbered text: "__@@##__23,15" is text 15 of all modules, "__@@##__4,15" that
// of module 4 and "__@@##__15" that of the running module. Returns any other text unchanged. Raises an error when there
// is no such module.
QString ResolveTextMarker(const QString& stored);
bool IsTextMarker(QStringView stored);
