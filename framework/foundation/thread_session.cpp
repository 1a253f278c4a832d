#include "framework/foundation/thread_session.h"

#include "framework/foundation/basis_class.h"
#include "framework/foundation/command_switches.h"
#include "framework/foundation/debug_output.h"
#include "platform/runtime/exceptions.h"

constinit thread_local TBasisClass* ThreadSession = nullptr;
constinit thread_local TRightsTree* ThreadRightsTree = nullptr;
thread_local std::shared_ptr<IQvGlobal> ThreadBridgeGlobal;

namespace {

const ClassRegistration<TBasisSGProvider> registration;

std::unique_ptr<TBasisSGProvider> ProviderOf(const TBasisClass& session) {
    const QString name = session.GetSGProviderClassName();
    std::unique_ptr<TObject> object(ClassRegistry::Create(name, nullptr));
    auto* provider = dynamic_cast<TBasisSGProvider*>(object.get());
    if (!provider) throw EClassNotFound(u"Class %1 not found"_s.arg(name));
    object.release();
    return std::unique_ptr<TBasisSGProvider>(provider);
}

}  // namespace

void RaiseNoSession() { throw Exception(u"Programa giriş yapılmadan bu işlem yapılamaz. Yeniden giriş yapınız."_s); }

TBasisStackGlobal::TBasisStackGlobal(const IDataGlobal& dataGlobal)
    : session_(dataGlobal.GetBasisClass()),
      rights_(dataGlobal.GetModulRights()),
      bridgeGlobal_(dataGlobal.GetQvBridgeGlobal()) {}

TBasisStackGlobal::~TBasisStackGlobal() {
    if (IsTracing()) WriteDebugInfo(u"DataGlobalManager"_s, u"Aktif kayıt sayısı %1"_s.arg(saved_.size()));
}

void TBasisStackGlobal::Activate() {
    ThreadSession = session_;
    ThreadRightsTree = rights_;
    ThreadBridgeGlobal = bridgeGlobal_;
}

void TBasisStackGlobal::ActivateFrom(const IDataGlobal& dataGlobal) {
    ThreadSession = dataGlobal.GetBasisClass();
    ThreadRightsTree = dataGlobal.GetModulRights();
    ThreadBridgeGlobal = dataGlobal.GetQvBridgeGlobal();
}

void TBasisStackGlobal::PushThreadDataGlobal() {
    auto state = MakeDataGlobal(ThreadSession, ThreadRightsTree, 0, ThreadBridgeGlobal);
    const std::lock_guard lock(mutex_);
    saved_.push_back(std::move(state));
}

void TBasisStackGlobal::RestoreThreadState() {
    std::shared_ptr<IDataGlobal> state;
    {
        const std::lock_guard lock(mutex_);
        if (saved_.empty()) throw EListError(u"List index out of bounds (-1)"_s);
        state = std::move(saved_.back());
        saved_.pop_back();
    }
    ActivateFrom(*state);
}

void TBasisStackGlobal::EnterIPSBlock() {
    SaveThreadState();
    Activate();
}

std::shared_ptr<IStackGlobal> TBasisSGProvider::GetCurrentStackGlobal() const { return GetThreadStackGlobal(); }

std::shared_ptr<IStackGlobal> TBasisSGProvider::GetStackGlobal(const IDataGlobal& dataGlobal) const {
    return std::make_shared<TBasisStackGlobal>(dataGlobal);
}

void AttachHostSession(const IDataGlobal& host) {
    const TBasisClass* session = host.GetBasisClass();
    if (!session) RaiseNoSession();
    ProviderOf(*session)->GetStackGlobal(host)->ActivateIPSBlock();
}

std::shared_ptr<IDataGlobal> GetDataGlobal() {
    const quintptr mainWindow = ThreadSession ? quintptr(ThreadSession->MainFormHandle()) : 0;
    return MakeDataGlobal(ThreadSession, ThreadRightsTree, mainWindow, ThreadBridgeGlobal);
}

std::shared_ptr<IDataGlobal> MakeDataGlobal(TBasisClass* session, TRightsTree* rights, quintptr mainWindow,
                                            std::shared_ptr<IQvGlobal> bridgeGlobal) {
    return std::make_shared<TBasisDataGlobal>(session, std::move(bridgeGlobal), mainWindow, rights);
}

void ActivateDataGlobal(const IDataGlobal& dataGlobal) { TBasisStackGlobal(dataGlobal).ActivateIPSBlock(); }

std::shared_ptr<IStackGlobal> GetThreadStackGlobal() { return std::make_shared<TBasisStackGlobal>(*GetDataGlobal()); }

std::shared_ptr<IStackGlobal> ActivateByClassName(const TBasisClass& session) {
    return ProviderOf(session)->GetCurrentStackGlobal();
}

#include "moc_thread_session.cpp"
