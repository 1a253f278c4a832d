#pragma once

#include "framework/foundation/basis_class.h"
#include "framework/foundation/thread_session.h"

class TADOConnection;
class TDataSet;
class TPG_VClass;
class TXQuery;

// The payroll session of the calling thread: the same object as ThreadSession.
extern constinit thread_local TPG_VClass* ThreadPGVSession;
// An error in a thread that has none.
TPG_VClass& PayrollSession();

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

    // Reads the company's settings; false until then, and after a failure.
    void ParamDoldur(TXQuery& Param_Q);
    bool ParamLoaded() const { return paramLoaded_; }
    // Tells the database on which company this process works, or that it has stopped. The plain table names follow.
    // With the second flag the company's accounting database is told as well. Raises EZelvarWarning when the company
    // could not be registered: whoever wanted to work on it must stop, or he writes into another one.
    void ZelSessionAyarla(bool Guncelle, bool TicariAyar = false);
    // Tells the company's other clerks that this one works there, or no longer.
    void personelLoginInsert(bool Guncelle, TXQuery& FQ);
    bool WorksAlone();
    void FillZDIPrograms() override;

    const TZDSVal* GetZDSValPtr() const override { return &ZDSVal; }
    QString GetSGProviderClassName() const override { return u"TPGVSGProvider"_s; }
    SessionInstructions GetSessInitPckInstructionSet() const override;
    // Whether the company may have programs of its own; on demand also whether there are any.
    bool CheckZDI(bool withPrograms = false) const override;

protected:
    QString GetClassTblWhrFN() const override { return u"ISYERI"_s; }

private:
    void ReadCompany(TXQuery& query);
    void ReadSettings(TXQuery& query);
    void SetCurrencyNames();
    void ReadLogSettings(TXQuery& query);
    void RegisterInAccounting(bool update, const QString& userName);
    bool IsOnSqlServer() const;
    void LockCompany();
    void FreeCompany();

    QString isYeri_;
    bool paramLoaded_ = false;
    std::unique_ptr<TADOConnection> companyLock_;
};

// The session's row in the database. The user's name comes scrambled.
void UpdateDbSessionRow(const QString& userName, const TPG_VClass& session, TXQuery& query, bool headOffice,
                        bool clearReserve);
void DeleteDbSessionRows(TXQuery& query);

// The company's block at the head of reports, made from its PERGENEL row. Empty until it has been built.
extern QString CompanyHeaderText;
void BuildCompanyHeaderText(const TDataSet& company);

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
