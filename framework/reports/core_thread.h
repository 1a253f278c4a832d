#pragma once

#include "framework/foundation/basis_class.h"
#include "framework/foundation/thread_session.h"
#include "platform/components/thread.h"

// A worker thread that uses the session of the thread that created it, and keeps the number of the program that was
// running there.
class TCoreThread : public TThread {
public:
    TCoreThread() : stackGlobal_(ActivateByClassName(Session())) {}
    // A thread that needs only the framework's own session passes GetThreadStackGlobal() here.
    explicit TCoreThread(std::shared_ptr<IStackGlobal> stackGlobal) : stackGlobal_(std::move(stackGlobal)) {}

protected:
    virtual void InternalIPSExecute() {}
    void Execute() final {
        ThreadProgram = &program_;
        RunInStackGlobal(*stackGlobal_, [this] { InternalIPSExecute(); });
    }

private:
    std::shared_ptr<IStackGlobal> stackGlobal_;
    RunningProgram program_ = ThreadSession ? ThreadSession->CurrentProgram() : RunningProgram();
};
