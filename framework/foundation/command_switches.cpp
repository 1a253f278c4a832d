#include "framework/foundation/command_switches.h"

#include <QFileInfo>
#include <atomic>

#include "framework/foundation/versions.h"
#include "platform/runtime/machine.h"
#include "platform/services/command_line.h"

namespace {

bool IsSwitch(const QString& parameter, const QString& name) {
    QStringView text = QStringView(parameter).trimmed();
    if (text.startsWith(u'/') || text.startsWith(u'-')) text = text.sliced(1);
    return SameName(text, name);
}

// Keeps the answer for a second, because every SQL statement needs it and the system is slow to answer.
bool IsDebuggerThere() {
    constexpr qint64 validTime = 1000;  // milliseconds
    static std::atomic<qint64> lastCheckTime = -validTime;
    static std::atomic<bool> isThere = false;
    const qint64 now = TickCount();
    if (now - lastCheckTime >= validTime) {
        isThere = IsDebuggerAttached();
        lastCheckTime = now;
    }
    return isThere;
}

}  // namespace

bool HasCommandSwitch(const QString& name) {
    for (const QString& parameter : CommandLineParameters())
        if (IsSwitch(parameter, name.trimmed())) return true;
    return false;
}

bool IsDebugMode() { return HasCommandSwitch(u"DEBUG"_s) || IsDebuggerThere(); }

bool IsProfilerSwitch() {
    const QStringList parameters = CommandLineParameters();
    const auto isOwnLibrary = [](const QString& name) {
        return SameName(name, QFileInfo(GetLibraryFileName()).fileName());
    };
    for (qsizetype i = 0; i < parameters.size(); ++i)
        if (IsSwitch(parameters[i], u"PROFILER"_s) && (i + 1 == parameters.size() || isOwnLibrary(parameters[i + 1])))
            return true;
    return false;
}
