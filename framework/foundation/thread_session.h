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

// What the calling thread works with. The host owns the session and the rights; a thread only points at them, so
// what one thread writes into the session, all others that share it see.
extern constinit thread_local TBasisClass* ThreadSession;
extern constinit thread_local TRightsTree* ThreadRightsTree;
extern thread_local std::shared_ptr<IQvGlobal> ThreadBridgeGlobal;

[[noreturn]] void RaiseNoSession();
// The thread's session; an error in a thread that has none.
inline TBasisClass& Session() {
    if (!ThreadSession) RaiseNoSession();
    return *ThreadSession;
}

// Whether a host's services answer this thread.
inline bool IsBridgeActive() { return ThreadBridgeGlobal != nullptr; }

// How a host hands its session over, and how outside libraries and workers receive it. All parts may be absent.
class IDataGlobal {
public:
    virtual ~IDataGlobal() = default;
    virtual TBasisClass* GetBasisClass() const = 0;
    virtual TRightsTree* GetModulRights() const = 0;
    virtual quintptr GetModulHandle() const = 0;  // of the host's main window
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

// Carries a session into other threads. One worker at a time enters; Enter and Leave nest.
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

// Product lines with a session class of their own derive from this, and set their thread variable as well.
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

// Makes the stack globals of a product line. A session names its provider; the class is found by that name.
class TBasisSGProvider : public TPersistent {
    Q_OBJECT

public:
    // Over the session that the calling thread has.
    virtual std::shared_ptr<IStackGlobal> GetCurrentStackGlobal() const;
    virtual std::shared_ptr<IStackGlobal> GetStackGlobal(const IDataGlobal& dataGlobal) const;
};

// Installs the host's session in the calling thread. Comes first in every call with which the host starts work.
void AttachHostSession(const IDataGlobal& host);

// The calling thread's session, rights, main window and bridge, for libraries and workers.
std::shared_ptr<IDataGlobal> GetDataGlobal();
std::shared_ptr<IDataGlobal> MakeDataGlobal(TBasisClass* session, TRightsTree* rights, quintptr mainWindow,
                                            std::shared_ptr<IQvGlobal> bridgeGlobal);
void ActivateDataGlobal(const IDataGlobal& dataGlobal);

std::shared_ptr<IStackGlobal> GetThreadStackGlobal();
// The stack global of the session's own product line.
std::shared_ptr<IStackGlobal> ActivateByClassName(const TBasisClass& session);

// While one exists the thread works inside the stack global's block.
class StackGlobalBlock {
public:
    explicit StackGlobalBlock(IStackGlobal& stackGlobal) : stackGlobal_(stackGlobal) { stackGlobal_.EnterIPSBlock(); }
    ~StackGlobalBlock() { stackGlobal_.LeaveIPSBlock(); }
    StackGlobalBlock(const StackGlobalBlock&) = delete;
    StackGlobalBlock& operator=(const StackGlobalBlock&) = delete;

private:
    IStackGlobal& stackGlobal_;
};

// Does the work with the stack global's session. The thread is left as it was, also when the work raises.
template <class Work>
decltype(auto) RunInStackGlobal(IStackGlobal& stackGlobal, Work&& work) {
    const StackGlobalBlock block(stackGlobal);
    return std::forward<Work>(work)();
}
