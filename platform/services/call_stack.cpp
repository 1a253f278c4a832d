#include "platform/services/call_stack.h"

#ifdef Q_OS_WIN
#include <windows.h>
#else
#include <execinfo.h>
#endif

#include <memory>

QString CallStackText() {
    constexpr int deepest = 62;
    void* frames[deepest];
    QStringList lines;
#ifdef Q_OS_WIN
    for (int i = 0, count = CaptureStackBackTrace(1, deepest, frames, nullptr); i < count; ++i)
        lines.append(QString::number(quintptr(frames[i]), 16));
#else
    const int count = backtrace(frames, deepest);
    const std::unique_ptr<char*[], decltype(&free)> names(backtrace_symbols(frames, count), &free);
    for (int i = 1; names && i < count; ++i) lines.append(QString::fromLocal8Bit(names[size_t(i)]));
#endif
    return lines.join(u'\n');
}
