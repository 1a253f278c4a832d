#pragma once

#include "framework/foundation/basis_class.h"
#include "framework/foundation/thread_session.h"

class TPG_VClass;

// The payroll session of the calling thread: the same object as ThreadSession.
extern constinit thread_local TPG_VClass* ThreadPGVSession;

// The session of the payroll: which company is worked on and how its numbers are written. Made by the host.
class TPG_VClass : public TBasisClass {
public:
    ~TPG_VClass() override;

    // The company code, 8 characters; the key of nearly every payroll table. It also filters the plain table names.
    const QString& IsYeri() const { return isYeri_; }
    void SetIsYeri(const QString& value);

    int Isletme_Kodu = 0;
    QString DBEncSifre;     // opens the encrypted columns of an Oracle database
    bool MerkezMi = false;  // head office
    QChar Mh_Hes_Ent;
    TZDSVal ZDSVal{};

    // Decimals and company year for the company's current month; a flag of 100 is the new lira's.
    void InitZDSVals(int simdikiYil, int ayFlag);

    const TZDSVal* GetZDSValPtr() const override { return &ZDSVal; }
    QString GetSGProviderClassName() const override { return u"TPGVSGProvider"_s; }
    SessionInstructions GetSessInitPckInstructionSet() const override;
    // Whether the company may have programs of its own; on demand also whether there are any.
    bool CheckZDI(bool withPrograms = false) const override;

protected:
    QString GetClassTblWhrFN() const override { return u"ISYERI"_s; }

private:
    QString isYeri_;
};

// Carries the payroll session into a thread.
class TPGVStackGlobal : public TBasisStackGlobal {
public:
    explicit TPGVStackGlobal(const IDataGlobal& dataGlobal);
    void Activate() override;

protected:
    void ActivateFrom(const IDataGlobal& dataGlobal) override;

private:
    TPG_VClass* session_;
};

class TPGVSGProvider : public TBasisSGProvider {
    Q_OBJECT

public:
    std::shared_ptr<IStackGlobal> GetCurrentStackGlobal() const override;
    std::shared_ptr<IStackGlobal> GetStackGlobal(const IDataGlobal& dataGlobal) const override;
};

// Of the thread's payroll session.
std::shared_ptr<IDataGlobal> CreateDataGlobal();
std::shared_ptr<IDataGlobal> CreateDataGlobalFor(TPG_VClass* session, TRightsTree* rights, quintptr mainWindow);
std::shared_ptr<IStackGlobal> CreatePayrollStackGlobal();
