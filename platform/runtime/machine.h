#pragma once

#include "platform/runtime/text.h"

// The machine, its user and this process.
QString LoginName();
QString ComputerName();
bool IsRemoteSession();       // the desktop is shown on another machine
bool IsDebuggerAttached();
qint64 ProcessMemory();       // bytes that the process holds; raises EOSError
qint64 TickCount();           // milliseconds since some start
