#pragma once

#include "platform/runtime/text.h"

// The machine, its user and this process.
QString LoginName();
QString ComputerName();
bool IsRemoteSession();  // the desktop is shown on another machine

qint64 ProcessMemory();    // bytes that the process holds; raises EOSError
qint64 AllocatedMemory();  // bytes that the program has asked for and not given back

qint64 TickCount();           // milliseconds since some start
qint64 PerformanceCounter();  // the same in nanoseconds

// Right after QApplication is made, which has taken over the user's locale: the other libraries go by it, too.
void ResetLocaleOfCLibrary();

bool IsDebuggerAttached();
// A line for whoever watches the program from outside.
void WriteDebuggerLine(const QString& line);
