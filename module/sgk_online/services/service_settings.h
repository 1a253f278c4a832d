#pragma once

#include "platform/web/soap_client.h"

// The addresses of SGK and the population registry are settings of the installation, see SETTINGS.md. If such a setting
// is empty, these functions raise a warning that names it.

QString ServiceOrigin(QStringView hostSetting);  // "https://host"
std::chrono::seconds ServiceTimeLimit();
SoapClient ServiceClient(QStringView hostSetting, QStringView path, QStringView namespaceSetting);
