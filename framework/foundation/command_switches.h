#pragma once

#include "platform/runtime/text.h"

// Whether the program was started with the switch, written as "/DEBUG", "-DEBUG" or "DEBUG". Upper and lower case don't
// matter.
bool HasCommandSwitch(const QString& name);

// Whether the switch "DEBUG" is set or a debugger is attached.
bool IsDebugMode();
// Whether the switch "PROFILER" is set, either for all libraries or followed by the file name of this one.
bool IsProfilerSwitch();
// Whether the framework writes its events to the profiler or the debugger.
inline bool IsTracing() { return IsDebugMode() || IsProfilerSwitch(); }
