#include "framework/foundation/installation_settings.h"

#include "framework/foundation/folders.h"
#include "platform/services/settings_registry.h"

QString InstallationSetting(QStringView name, const QString& defaultValue) {
    const auto suite = RegistryKey::Open(RegistryRoot::Machine, SuiteRegistryKey.toString());
    const QString own = suite ? suite->ReadText(name) : QString();
    return own.isEmpty() ? defaultValue : own;
}
