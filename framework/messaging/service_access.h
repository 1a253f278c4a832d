#pragma once

#include "platform/runtime/text.h"

// How the suite's notification and approval services are reached. ServiceAddress and TrustedKeyHeader raise a warning
// that names a missing setting.

// Returns "https://host:2025", for instance. The services' web interface uses the port above the notification port.
QString ServiceAddress(const QString& host, int port);
int ServicePort();
// The header line by which the services recognise a caller of this installation.
QString TrustedKeyHeader();

// Whether the address is http or https. Others must not be opened or put into a mail when they come from outside.
bool IsWebAddress(const QString& address);
