/*
 * Runs Execute in a worker thread, then the closing steps in order: OnTerminate, the finished
 * flag, the queued deletion. WaitFor watches that flag before it joins, so the handler has run by
 * then.
 */
#include "platform/components/thread.h"

#include "platform/components/guarded.h"
#include "platform/components/messages.h"

// Waits for the thread here and not in the destructor: the derived object must still exist while Execute runs.
void TThread::operator delete(TThread* thread, std::destroying_delete_t) {
    thread->Terminate();
    thread->WaitFor();
    // Fetched before the destructor, because dynamic_cast needs a live object to find its start.
    void* const memory = dynamic_cast<void*>(thread);
    thread->~TThread();
    ::operator delete(memory);
}

void TThread::Start() {
    if (std::exchange(started_, true)) return;
    thread_ = std::thread([this] { Run(); });
}

void TThread::Run() {
    Guarded([this] {
        if (!Terminated()) Execute();
    });
    Guarded([this] { DoTerminate(); });
    const bool frees = FreeOnTerminate;
    finished_ = true;
    // Deleting joins this thread, which can't join itself, so the deletion is queued.
    if (frees) Queue([this] { delete this; });
}

void TThread::DoTerminate() {
    if (OnTerminate) Synchronize([this] { OnTerminate(this); });
}

void TThread::WaitFor() {
    if (!thread_.joinable()) return;
    WaitUntil([this] { return Finished(); });
    thread_.join();
}

#include "moc_thread.cpp"
