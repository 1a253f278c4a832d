#pragma once

#include <functional>

#include "platform/runtime/machine.h"

// What the profiler application is told of an event.
struct DebugRecord {
    enum Type { Info = 0, Sql = 1, Framework = 2, Exception = 3 };
    QString description;
    Type type = Info;
    QString text;
    QString parameters;
};
// Where the records go when the program was started with the profiler switch.
extern std::function<void(const DebugRecord&)> SendToProfiler;

// Tells the profiler, or the debugger in debug mode; otherwise nothing happens. Passwords and keys of the session are
// made unreadable.
void WriteDebugInfo(const QString& category, const QString& text, const QString& parameters = {});

inline qint64 GetProcessMemoryUsage() { return ProcessMemory(); }
