/*
 * Asks the system about the user, the session, the process and its memory, reads a clock and sets
 * the C library's locale. Clock, computer name, locale and debugger output share one
 * implementation, while the other functions have one for Windows and one for Linux. TickCount is
 * derived from PerformanceCounter, so both count from the same start.
 */
#include "platform/runtime/machine.h"

#include <QDebug>
#include <QFile>
#include <QSysInfo>
#include <chrono>
#include <clocale>

#include "platform/runtime/exceptions.h"

#ifdef Q_OS_WIN
#include <psapi.h>
#include <windows.h>
#else
#include <malloc.h>
#include <pwd.h>
#include <unistd.h>
#endif

// In a Turkish locale, libraries would write an amount into a spreadsheet as 20500,5, and ODBC wouldn't recognise
// "DRIVER" as "Driver". UTF-8 is for ODBC drivers that can only handle 8-bit texts.
void ResetLocaleOfCLibrary() {
    std::setlocale(LC_NUMERIC, "C");
    std::setlocale(LC_CTYPE, "C.UTF-8");
}

QString ComputerName() { return QSysInfo::machineHostName(); }

qint64 TickCount() { return PerformanceCounter() / 1'000'000; }

qint64 PerformanceCounter() {
    // The steady clock doesn't follow changes of the system time, so the difference of two
    // readings is a duration, but a single reading is no time of day.
    return std::chrono::nanoseconds(std::chrono::steady_clock::now().time_since_epoch()).count();
}

void WriteDebuggerLine(const QString& line) { qDebug().noquote() << line; }

#ifdef Q_OS_WIN

QString LoginName() { return qEnvironmentVariable("USERNAME"); }
bool IsRemoteSession() { return GetSystemMetrics(SM_REMOTESESSION) != 0; }
bool IsDebuggerAttached() { return IsDebuggerPresent(); }

qint64 ProcessMemory() {
    PROCESS_MEMORY_COUNTERS counters{};
    if (!GetProcessMemoryInfo(GetCurrentProcess(), &counters, sizeof counters))
        throw EOSError(u"Programın kullandığı bellek okunamadı"_s);
    return qint64(counters.WorkingSetSize);
}

qint64 AllocatedMemory() {
    // HeapSummary needs the structure's size in its first field. Only the default heap of the
    // process is counted, and a failure gives 0 instead of an exception.
    HEAP_SUMMARY heap{sizeof heap};
    return HeapSummary(GetProcessHeap(), 0, &heap) ? qint64(heap.cbAllocated) : 0;
}

#else

namespace {

// A file that can't be opened gives an empty array, which ProcessMemory notices by the missing
// second field.
QByteArray ReadAll(const char* path) {
    QFile file(QString::fromLatin1(path));
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

}  // namespace

QString LoginName() {
    static const QString name = [] {  // read once, because getpwuid returns a buffer that all threads share
        const passwd* user = getpwuid(geteuid());
        return user ? QString::fromLocal8Bit(user->pw_name) : qEnvironmentVariable("USER");
    }();
    return name;
}

bool IsRemoteSession() {
    return qEnvironmentVariableIsSet("SSH_CONNECTION") || qEnvironmentVariableIsSet("XRDP_SESSION");
}

bool IsDebuggerAttached() {
    const QByteArray status = ReadAll("/proc/self/status");
    const qsizetype tracer = status.indexOf("TracerPid:");
    return tracer >= 0 && status.mid(tracer + 10, 12).trimmed().toInt() != 0;
}

qint64 ProcessMemory() {
    const QList<QByteArray> pages = ReadAll("/proc/self/statm").split(' ');
    if (pages.size() < 2) throw EOSError(u"Programın kullandığı bellek okunamadı"_s);
    // The second field of statm is the resident size in pages, hence the factor.
    return pages[1].toLongLong() * sysconf(_SC_PAGESIZE);
}

qint64 AllocatedMemory() {
    const struct mallinfo2 memory = mallinfo2();
    // uordblks leaves out large blocks that malloc maps separately; hblkhd adds them.
    return qint64(memory.uordblks + memory.hblkhd);
}

#endif
