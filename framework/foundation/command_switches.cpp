#include "framework/foundation/command_switches.h"

#include <QFileInfo>

#include "framework/foundation/versions.h"
#include "platform/services/command_line.h"
#include "platform/runtime/machine.h"

namespace {

bool IsSwitch(const QString& parameter, const QString& name) {
    QStringView text = QStringView(parameter).trimmed();
    if (text.startsWith(u'/') || text.startsWith(u'-')) text = text.sliced(1);
    return SameName(text, name);
}

}  // namespace

bool HasCommandSwitch(const QString& name) {
    for (const QString& parameter : CommandLineParameters())
        if (IsSwitch(parameter, name.trimmed())) return true;
    return false;
}

bool IsDebugMode() { return HasCommandSwitch(u"DEBUG"_s) || IsDebuggerAttached(); }

bool IsProfilerSwitch() {
    const QStringList parameters = CommandLineParameters();
    const QString ownName = QFileInfo(GetLibraryFileName()).fileName();
    for (qsizetype i = 0; i < parameters.size(); ++i)
        if (IsSwitch(parameters[i], u"PROFILER"_s) &&
            (i + 1 == parameters.size() || SameName(parameters[i + 1], ownName)))
            return true;
    return false;
}
