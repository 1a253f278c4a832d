/*
 * Catches what a call throws and hands it to the reporter in the window thread, or to the log if
 * there is none. A failure while reporting ends in the log, so nothing leaves these noexcept
 * functions.
 */
#include "platform/components/guarded.h"

#include <QDebug>

#include "platform/components/messages.h"
#include "platform/runtime/exceptions.h"

namespace {

std::function<void(const Exception&)>& Reporter() {
    static std::function<void(const Exception&)> reporter;
    return reporter;
}

void Report(const Exception& error) {
    if (dynamic_cast<const EAbort*>(&error)) return;
    Synchronize([&] {
        // Works on a copy, so the reporter may be replaced while it runs.
        if (const auto reporter = Reporter())
            reporter(error);
        else
            qCritical().noquote() << error.ClassName() + u": "_s + error.Message();
    });
}

void ReportCurrentException() {
    try {
        // Rethrows to learn the type, which needs an exception being handled; otherwise the
        // program terminates. Other types pass on to ReportException.
        throw;
    } catch (const Exception& error) {
        Report(error);
    } catch (const std::exception& error) {
        Report(Exception(QString::fromUtf8(error.what())));
    }
}

}  // namespace

void Guarded(const std::function<void()>& call) noexcept {
    try {
        call();
    } catch (...) {
        ReportException();
    }
}

void ReportException() noexcept {
    try {
        ReportCurrentException();
    } catch (const std::exception& error) {
        qCritical() << "An exception could not be shown:" << error.what();
    } catch (...) {
        qCritical() << "An exception of an unknown kind could not be shown";
    }
}

void SetExceptionReporter(std::function<void(const Exception&)> reporter) { Reporter() = std::move(reporter); }
