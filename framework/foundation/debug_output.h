#pragma once

#include <functional>

#include "platform/runtime/machine.h"

// An event as it is sent to the profiler application.
struct DebugRecord {
    enum Type { Info = 0, Sql = 1, Framework = 2, Exception = 3 };
    QString description;
    Type type = Info;
    QString text;
    QString parameters;
};
// Receives the records when the program was started with the switch PROFILER.
extern std::function<void(const DebugRecord&)> SendToProfiler;

// Sends an event to the profiler, or in debug mode to the debugger. Otherwise it does nothing. Passwords and keys of
// the session are made unreadable.
void WriteDebugInfo(const QString& category, const QString& text, const QString& parameters = {});

inline qint64 GetProcessMemoryUsage() { return ProcessMemory(); }
