/*
 * Keeps the calling thread's payroll session in a thread-local pointer and carries it to other
 * threads. Activating a stack global sets that pointer, and PayrollSession then hands it out or
 * raises an error. The session also keeps the company filter in step with the company code and
 * extends the instructions that start a database session.
 */
#include "module/common/payroll_session.h"

#include "framework/data/xquery.h"
#include "framework/foundation/zdi_programs.h"

constinit thread_local TPG_VClass* ThreadPGVSession = nullptr;

namespace {

const ClassRegistration<TPGVSGProvider> registration;

constexpr int NewLiraFlag = 100;
constexpr int LastYearOfOldLira = 2004;

TPG_VClass* PayrollSessionOf(const IDataGlobal& dataGlobal) {
    // Null if the basis class is no payroll session. The thread then has none, and PayrollSession
    // raises its error there.
    return dynamic_cast<TPG_VClass*>(dataGlobal.GetBasisClass());
}

}  // namespace

TPG_VClass& PayrollSession() {
    if (!ThreadPGVSession) RaiseNoSession();
    return *ThreadPGVSession;
}

TPG_VClass::~TPG_VClass() {
    // This clears the pointer of the destroying thread only. Other threads that were given the
    // session must have stopped using it before.
    if (ThreadPGVSession == this) ThreadPGVSession = nullptr;
}

void TPG_VClass::SetIsYeri(const QString& value) {
    constexpr int longest = 8;
    if (value == isYeri_) return;
    isYeri_ = value.left(longest);
    SetTblWhrFNValue(isYeri_);
}

void TPG_VClass::InitZDSVals(int simdikiYil, int ayFlag) {
    const bool isNewLira = ayFlag == NewLiraFlag;
    ZDSVal = DefaultDecimals;
    // Old lira amounts have no decimals: (2003, 12) sets both to 0, while (2004, 100) keeps the
    // defaults.
    if (simdikiYil <= LastYearOfOldLira && !isNewLira) ZDSVal[zdstTutar] = ZDSVal[zdstFiyat] = 0;
    SetSirketYili(isNewLira ? simdikiYil : LastYearOfOldLira);
}

SessionInstructions TPG_VClass::GetSessInitPckInstructionSet() const {
    SessionInstructions instructions = TBasisClass::GetSessInitPckInstructionSet();
    if (DataBaseType() != dtOracle || DBEncSifre.isEmpty()) return instructions;
    // A database without encryption has no procedure setsifre, so that error is ignored.
    instructions.text +=
        u"\r\nBegin\r\n  setsifre(:X);\r\nEXCEPTION\r\n  WHEN OTHERS THEN\r\n    if SQLCODE='-6550' then\r\n"
        u"      Null;\r\n    End if;\r\nEnd;"_s;
    // Passed as a parameter, so the password doesn't appear in the statement's text.
    instructions.parameters = {{u":X"_s, DBEncSifre}};
    return instructions;
}

bool TPG_VClass::CheckZDI(bool withPrograms) const {
    // ZDIVarMi is set by ReadSettings, so ask only after ParamDoldur.
    if (!TBasisClass::CheckZDI() || !ZDIVarMi() || !OnayliVer().IsAtLeast(3, 0, 10) || ZelvarPrgId() == 3) return false;
    return !withPrograms || (ZDIProgramObj() && ZDIProgramObj()->Count() > 0);
}

TPGVStackGlobal::TPGVStackGlobal(const IDataGlobal& dataGlobal)
    : TBasisStackGlobal(dataGlobal), session_(PayrollSessionOf(dataGlobal)) {}

void TPGVStackGlobal::Activate() {
    TBasisStackGlobal::Activate();
    ThreadPGVSession = session_;
}

void TPGVStackGlobal::ActivateFrom(const IDataGlobal& dataGlobal) {
    TBasisStackGlobal::ActivateFrom(dataGlobal);
    ThreadPGVSession = PayrollSessionOf(dataGlobal);
}

std::shared_ptr<IStackGlobal> TPGVSGProvider::GetCurrentStackGlobal() const { return CreatePayrollStackGlobal(); }

std::shared_ptr<IStackGlobal> TPGVSGProvider::GetStackGlobal(const IDataGlobal& dataGlobal) const {
    return std::make_shared<TPGVStackGlobal>(dataGlobal);
}

std::shared_ptr<IDataGlobal> CreateDataGlobalFor(TPG_VClass* session, TRightsTree* rights, quintptr mainWindow) {
    return MakeDataGlobal(session, rights, mainWindow, ThreadBridgeGlobal);
}

std::shared_ptr<IDataGlobal> CreateDataGlobal() {
    const quintptr mainWindow = ThreadPGVSession ? quintptr(ThreadPGVSession->MainFormHandle()) : 0;
    return CreateDataGlobalFor(ThreadPGVSession, ThreadRightsTree, mainWindow);
}

std::shared_ptr<IStackGlobal> CreatePayrollStackGlobal() {
    // The data global is a temporary, but session_ keeps the plain pointer taken from it, so the
    // session must outlive the stack global.
    return std::make_shared<TPGVStackGlobal>(*CreateDataGlobal());
}

#include "moc_payroll_session.cpp"
