#pragma once

#include "platform/runtime/text.h"

// What whoever installs the suite sets for the whole machine, under SuiteRegistryKey: its keys, and where its services
// are. The usual value stands for a missing or empty one.
QString InstallationSetting(QStringView name, const QString& defaultValue = {});
