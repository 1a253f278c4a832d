#include "platform/runtime/machine.h"

#include <QFile>
#include <QSysInfo>
#include <chrono>

#include "platform/runtime/exceptions.h"

#ifdef Q_OS_WIN
#include <windows.h>
#include <psapi.h>
#else
#include <pwd.h>
#include <unistd.h>
#endif

QString ComputerName() { return QSysInfo::machineHostName(); }

qint64 TickCount() {
    using namespace std::chrono;
    return duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count();
}

#ifdef Q_OS_WIN

QString LoginName() { return qEnvironmentVariable("USERNAME"); }
bool IsRemoteSession() { return GetSystemMetrics(SM_REMOTESESSION) != 0; }
bool IsDebuggerAttached() { return IsDebuggerPresent(); }

qint64 ProcessMemory() {
    PROCESS_MEMORY_COUNTERS counters{};
    if (!GetProcessMemoryInfo(GetCurrentProcess(), &counters, sizeof counters))
        throw EOSError(u"Cannot read the memory of the process"_s);
    return qint64(counters.WorkingSetSize);
}

#else

namespace {

QByteArray ReadAll(const char* path) {
    QFile file(QString::fromLatin1(path));
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

}  // namespace

QString LoginName() {
    const passwd* user = getpwuid(geteuid());
    return user ? QString::fromLocal8Bit(user->pw_name) : qEnvironmentVariable("USER");
}

bool IsRemoteSession() { return qEnvironmentVariableIsSet("SSH_CONNECTION") || qEnvironmentVariableIsSet("XRDP_SESSION"); }

bool IsDebuggerAttached() {
    const QByteArray status = ReadAll("/proc/self/status");
    const qsizetype tracer = status.indexOf("TracerPid:");
    return tracer >= 0 && status.mid(tracer + 10, 12).trimmed().toInt() != 0;
}

qint64 ProcessMemory() {
    const QList<QByteArray> pages = ReadAll("/proc/self/statm").split(' ');
    if (pages.size() < 2) throw EOSError(u"Cannot read the memory of the process"_s);
    return pages[1].toLongLong() * sysconf(_SC_PAGESIZE);
}

#endif
