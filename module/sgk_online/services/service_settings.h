#pragma once

#include "platform/web/soap_client.h"

// Where the institution and the population registry are is set by whoever installs the suite: see SETTINGS.md. All
// raise a warning that names a setting which is empty.

QString ServiceOrigin(QStringView hostSetting);  // "https://host"
std::chrono::seconds ServiceTimeLimit();
SoapClient ServiceClient(QStringView hostSetting, QStringView path, QStringView namespaceSetting);
