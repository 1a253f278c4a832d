#pragma once

#include <functional>

#include "platform/components/component.h"

// SendTo and PostTo send a message to the component that has this handle. If the component no longer exists, the
// message is dropped and the result is 0. A message that a worker sends is answered in the window thread, while the
// worker waits.
qint64 SendTo(qint32 handle, int message, qint64 wParam = 0, qint64 lParam = 0);
void PostTo(qint32 handle, int message, qint64 wParam = 0, qint64 lParam = 0);

// Functions for running code in the window thread. Workers may call them, and so may the window thread itself.
bool InWindowThread();
// Runs `function` in the window thread and waits for it. An exception that it raises reaches the caller.
void Synchronize(const std::function<void()>& function);
// Runs `function` in the window thread later, in order with the posted messages.
void Queue(std::function<void()> function);

// WaitUntil waits until `done` returns true. In the window thread it meanwhile runs the calls that workers make by
// Synchronize, so a worker that needs the window thread can finish. `Everything` also handles the user's events, timers
// and posted messages.
enum class Serving { CallsOnly, Everything };
void WaitUntil(const std::function<bool()>& done, Serving serving = Serving::CallsOnly);
