#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <vector>

#include "framework/foundation/record_tree.h"
#include "platform/runtime/object.h"

class IQvGlobal;
class TBasisClass;
struct TUserRightRecord;
using TRightsTree = TRecordTree<TUserRightRecord>;

// The session, rights and host services of the calling thread. The host owns the session and the rights, and a thread
// only points to them. So a change to the session is seen by all threads that share it.
extern constinit thread_local TBasisClass* ThreadSession;
extern constinit thread_local TRightsTree* ThreadRightsTree;
extern thread_local std::shared_ptr<IQvGlobal> ThreadBridgeGlobal;

[[noreturn]] void RaiseNoSession();
// Returns the thread's session, or raises an error when the thread has none.
inline TBasisClass& Session() {
    if (!ThreadSession) RaiseNoSession();
    return *ThreadSession;
}

// Whether this thread uses the services of a host.
inline bool IsBridgeActive() { return ThreadBridgeGlobal != nullptr; }

// Passes a session from its host to modules, outside libraries and worker threads. Each part may be missing.
class IDataGlobal {
public:
    virtual ~IDataGlobal() = default;
    virtual TBasisClass* GetBasisClass() const = 0;
    virtual TRightsTree* GetModulRights() const = 0;
    virtual quintptr GetModulHandle() const = 0;  // handle of the host's main window
    virtual std::shared_ptr<IQvGlobal> GetQvBridgeGlobal() const = 0;
};

class TBasisDataGlobal : public IDataGlobal {
public:
    TBasisDataGlobal(TBasisClass* session, std::shared_ptr<IQvGlobal> bridgeGlobal, quintptr mainWindow,
                     TRightsTree* rights)
        : session_(session), bridgeGlobal_(std::move(bridgeGlobal)), mainWindow_(mainWindow), rights_(rights) {}

    TBasisClass* GetBasisClass() const override { return session_; }
    TRightsTree* GetModulRights() const override { return rights_; }
    quintptr GetModulHandle() const override { return mainWindow_; }
    std::shared_ptr<IQvGlobal> GetQvBridgeGlobal() const override { return bridgeGlobal_; }

private:
    TBasisClass* session_;
    std::shared_ptr<IQvGlobal> bridgeGlobal_;
    quintptr mainWindow_;
    TRightsTree* rights_;
};

// Carries a session into other threads. Only one worker may use it at a time. Its Enter and Leave calls can be nested.
class IStackGlobal {
public:
    virtual ~IStackGlobal() = default;
    virtual void SaveThreadState() = 0;
    virtual void RestoreThreadState() = 0;
    virtual void Activate() = 0;
    virtual void ActivateIPSBlock() = 0;
    virtual void EnterIPSBlock() = 0;
    virtual void LeaveIPSBlock() = 0;
};

// A product line with its own session class derives from this class, and also sets its own thread variable.
class TBasisStackGlobal : public IStackGlobal {
public:
    explicit TBasisStackGlobal(const IDataGlobal& dataGlobal);
    ~TBasisStackGlobal() override;

    void SaveThreadState() override { PushThreadDataGlobal(); }
    void RestoreThreadState() override;
    void Activate() override;
    void ActivateIPSBlock() override { Activate(); }
    void EnterIPSBlock() override;
    void LeaveIPSBlock() override { RestoreThreadState(); }

protected:
    virtual void ActivateFrom(const IDataGlobal& dataGlobal);
    virtual void PushThreadDataGlobal();

private:
    TBasisClass* session_;
    TRightsTree* rights_;
    std::shared_ptr<IQvGlobal> bridgeGlobal_;

    std::mutex mutex_;
    std::vector<std::shared_ptr<IDataGlobal>> saved_;
};

// Creates the objects that carry a product line's session into other threads. Each session names its provider class,
// which is then found by that name.
class TBasisSGProvider : public TPersistent {
    Q_OBJECT

public:
    // Uses the session of the calling thread.
    virtual std::shared_ptr<IStackGlobal> GetCurrentStackGlobal() const;
    virtual std::shared_ptr<IStackGlobal> GetStackGlobal(const IDataGlobal& dataGlobal) const;
};

// Makes the host's session that of the calling thread. Every call with which the host starts work must do this first.
void AttachHostSession(const IDataGlobal& host);

// Returns the calling thread's session, rights, main window and host services, to pass them to libraries and workers.
std::shared_ptr<IDataGlobal> GetDataGlobal();
std::shared_ptr<IDataGlobal> MakeDataGlobal(TBasisClass* session, TRightsTree* rights, quintptr mainWindow,
                                            std::shared_ptr<IQvGlobal> bridgeGlobal);
void ActivateDataGlobal(const IDataGlobal& dataGlobal);

std::shared_ptr<IStackGlobal> GetThreadStackGlobal();
// Returns an object that carries the calling thread's session into other threads. Its class depends on the product line
// of `session`.
std::shared_ptr<IStackGlobal> ActivateByClassName(const TBasisClass& session);

// As long as an object of this class exists, its thread works with the stack global's session.
class StackGlobalBlock {
public:
    explicit StackGlobalBlock(IStackGlobal& stackGlobal) : stackGlobal_(stackGlobal) { stackGlobal_.EnterIPSBlock(); }
    ~StackGlobalBlock() { stackGlobal_.LeaveIPSBlock(); }
    StackGlobalBlock(const StackGlobalBlock&) = delete;
    StackGlobalBlock& operator=(const StackGlobalBlock&) = delete;

private:
    IStackGlobal& stackGlobal_;
};

// Does the work with the stack global's session. Afterwards the thread has its own session again, even after an
// exception.
template <class Work>
decltype(auto) RunInStackGlobal(IStackGlobal& stackGlobal, Work&& work) {
    const StackGlobalBlock block(stackGlobal);
    return std::forward<Work>(work)();
}
