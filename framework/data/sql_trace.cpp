/*
 * Takes memory and time at construction and reports the differences at destruction.
 */
#include "framework/data/sql_trace.h"

#include "framework/foundation/command_switches.h"
#include "framework/foundation/debug_output.h"
#include "platform/runtime/machine.h"
#include "platform/runtime/number_text.h"

SqlTrace::SqlTrace(QString tag, Text statement, Text parameters)
    : tracing_(IsTracing()),
      tag_(std::move(tag)),
      statement_(std::move(statement)),
      parameters_(std::move(parameters)) {
    if (!tracing_) return;
    memory_ = GetProcessMemoryUsage();
    started_ = TickCount();
}

SqlTrace::~SqlTrace() {
    // Uses the answer from construction, because tracing that began later would have no start
    // values.
    if (!tracing_) return;
    const double kilobytes = double(GetProcessMemoryUsage() - memory_) / 1024;
    const double seconds = double(TickCount() - started_) / 1000;
    WriteDebugInfo(
        u"NSQL"_s,
        u"[Mem-KB]"_s + FloatToText(kilobytes) + u" [Dur-s]"_s + FloatToText(seconds) + u"\r\n"_s + tag_ + statement_(),
        parameters_());
}
