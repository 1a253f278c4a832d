#pragma once

#include "platform/runtime/text.h"

// Registers a password or key that must not appear in logs and traces. Those of the session are hidden without this.
void HideInTraces(const QString& secret);
// Returns the text with "***" in place of each password and key.
QString WithoutSecrets(QString text);
