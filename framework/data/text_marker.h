#pragma once

#include "platform/runtime/text.h"

// Texts of the database may stand for texts by number: "__@@##__23,15" is text 15 of all modules, "__@@##__4,15" that
// of module 4 and "__@@##__15" that of the running one. All others are themselves. Raises when there is no such module.
QString ResolveTextMarker(const QString& stored);
bool IsTextMarker(QStringView stored);
