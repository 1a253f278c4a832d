#pragma once

#include "platform/runtime/text.h"

// Whether the program was started with the switch: "/DEBUG", "-DEBUG" or "DEBUG", in any case.
bool HasCommandSwitch(const QString& name);

// The switch "DEBUG", or a debugger at work.
bool IsDebugMode();
// The switch "PROFILER", for all libraries or followed by the file name of this one.
bool IsProfilerSwitch();
// Whether events of the framework are written down at all.
inline bool IsTracing() { return IsDebugMode() || IsProfilerSwitch(); }
