#pragma once

#include <functional>

#include "platform/components/component.h"

// Messages by handle, for senders that know no more of the receiver. One whose receiver is gone is lost, and
// answers 0. Sent from a worker, a message is answered in the window thread while the worker waits.
qint64 SendTo(qint32 handle, int message, qint64 wParam = 0, qint64 lParam = 0);
void PostTo(qint32 handle, int message, qint64 wParam = 0, qint64 lParam = 0);

// The ways into the window thread, for workers and for the thread itself.
bool InWindowThread();
// Runs the function there and waits for it. What it raises reaches the caller.
void Synchronize(const std::function<void()>& function);
// Runs it there later, in order with the posted messages.
void Queue(std::function<void()> function);

// How to wait for a worker: while the window thread waits, it serves the calls above, so that a worker that
// needs it comes to its end. `Everything` serves the user's events, timers and posted messages as well.
enum class Serving { CallsOnly, Everything };
void WaitUntil(const std::function<bool()>& done, Serving serving = Serving::CallsOnly);
