#pragma once

#include "platform/runtime/text.h"

// How the suite's notification and approval services are reached. Both raise a warning that names the missing setting.

// "https://host:2025": their web interface lies one port above the notification port.
QString ServiceAddress(const QString& host, int port);
int ServicePort();
// The header line by which they know a caller of this installation.
QString TrustedKeyHeader();

// Of what others hand us to open or to put into a mail: http or https.
bool IsWebAddress(const QString& address);
