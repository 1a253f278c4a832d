#pragma once

#include <functional>

class Exception;

// Runs code that Qt calls, such as an event, a timer or a posted message, because no exception may pass through Qt. An
// exception goes to the application's exception event; a silent abort is ignored.
void Guarded(const std::function<void()>& call) noexcept;

// Reports the current exception as Guarded does. Call this in a catch block, in any thread.
void ReportException() noexcept;

// Sets the function that shows exceptions, which runs in the window thread. The application sets one; without it,
// exceptions are logged.
void SetExceptionReporter(std::function<void(const Exception&)> reporter);
