#pragma once

#include "platform/runtime/text.h"

// Passwords and keys that must not be read in a log or a trace. Those of the session are known anyhow.
void HideInTraces(const QString& secret);
// The text with "***" in the place of each.
QString WithoutSecrets(QString text);
