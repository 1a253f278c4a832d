#pragma once

#include "platform/runtime/text.h"

// The machine, its user and this process.
QString LoginName();
QString ComputerName();
bool IsRemoteSession();  // the desktop is shown on another machine

qint64 ProcessMemory();    // memory that the process occupies, in bytes; raises EOSError
qint64 AllocatedMemory();  // bytes that the program has allocated and not yet freed

qint64 TickCount();           // milliseconds since some start
qint64 PerformanceCounter();  // nanoseconds since the same start

// Call this right after QApplication is created. QApplication sets the user's locale for the whole process, and other
// libraries would follow it, too.
void ResetLocaleOfCLibrary();

bool IsDebuggerAttached();
// Writes a line for somebody who watches the program in a debugger or on its error output.
void WriteDebuggerLine(const QString& line);
