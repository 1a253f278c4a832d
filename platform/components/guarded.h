#pragma once

#include <functional>

class Exception;

// No exception may pass through Qt: whatever runs for it (an event, a timer, a posted message) runs in here.
// What escapes goes to the application's exception event; a silent abort goes nowhere.
void Guarded(const std::function<void()>& call) noexcept;

// To be called in a catch block, in any thread: does with the exception what Guarded does.
void ReportException() noexcept;

// Shows what was reported, in the window thread. Set by the application; without one it goes to the log.
void SetExceptionReporter(std::function<void(const Exception&)> reporter);
