/*
 * Routes a debug event to one of two outputs: the profiler callback when the profiler switch is
 * set, or else the debugger in debug mode. Messages about libraries are dropped on the profiler
 * route only, while the text passes through WithoutSecrets on both. SendToProfiler has to be
 * assigned before events can arrive there; until then they are discarded and don't fall back to
 * the debugger.
 */
#include "framework/foundation/debug_output.h"

#include "framework/foundation/command_switches.h"
#include "framework/foundation/secrets.h"
#include "platform/runtime/clock.h"
#include "platform/runtime/machine.h"

std::function<void(const DebugRecord&)> SendToProfiler;

namespace {

// Messages about loading and releasing libraries are hidden, because they are many and tell little.
bool IsHiddenFromProfiler(QStringView category) {
    category = category.trimmed();
    for (const QStringView name : {u"DataGlobalManager", u"GenelDLL", u"Zelvar.Core.DllHandle", u"Zelvar_DLL"})
        if (SameName(category, name)) return true;
    // Matches a name followed by a number in the range: "DilDLL 78" is hidden, "DilDLL 79" is not.
    // The minimum keeps first() valid for a category shorter than the name.
    const auto isNumbered = [&](QStringView name, int from, int to) {
        if (!SameName(category.first(std::min(name.size(), category.size())), name)) return false;
        bool ok = false;
        const int number = category.sliced(name.size()).toInt(&ok);
        return ok && number >= from && number <= to;
    };
    return isNumbered(u"DilDLL ", 1, 78) || isNumbered(u"GenelDLL ", 0, 10);
}

DebugRecord::Type TypeOf(const QString& category) {
    // Tested first, so a category that also contains NSQL or EXEC still counts as Framework.
    if (category.contains(u"ZELPROFILER"_s)) return DebugRecord::Framework;
    return category.contains(u"NSQL"_s) || category.contains(u"EXEC"_s) ? DebugRecord::Sql : DebugRecord::Info;
}

}  // namespace

void WriteDebugInfo(const QString& category, const QString& text, const QString& parameters) {
    if (IsProfilerSwitch()) {
        if (SendToProfiler && !IsHiddenFromProfiler(category))
            SendToProfiler({u"DebugInfo [ %1 ]"_s.arg(category), TypeOf(category), WithoutSecrets(text),
                            WithoutSecrets(parameters)});
    } else if (IsDebugMode()) {
        const QString time = FormatDateTime(ProcessFormat().longTimeFormat, Now());
        WriteDebuggerLine(u"[ZDI] "_s + time + u' ' + category + u" : "_s + WithoutSecrets(text) + u"\r\n"_s);
    }
}
