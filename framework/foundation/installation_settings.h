#pragma once

#include "platform/runtime/text.h"

// Returns a setting that holds for the whole machine, such as a key or the address of a service. It is stored under
// SuiteRegistryKey. `defaultValue` replaces a missing or empty setting.
QString InstallationSetting(QStringView name, const QString& defaultValue = {});
