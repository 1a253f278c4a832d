#pragma once

#include "framework/foundation/basis_class.h"
#include "framework/foundation/thread_session.h"

class TADOConnection;
class TDataSet;
class TPG_VClass;
class TXQuery;

// The payroll session of the calling thread: the same object as ThreadSession.
extern constinit thread_local TPG_VClass* ThreadPGVSession;
// The same session as a reference. Raises an error in a thread that has none.
TPG_VClass& PayrollSession();

// The session of the payroll: the company that is worked on, and how its amounts are written. The host creates it.
class TPG_VClass : public TBasisClass {
public:
    ~TPG_VClass() override;

    // The company code, up to 8 characters; the key of nearly every payroll table. The views with plain names (SICIL
    // for TBLSICIL) are filtered by it.
    const QString& IsYeri() const { return isYeri_; }
    void SetIsYeri(const QString& value);

    int Isletme_Kodu = 0;
    QString DBEncSifre;     // password for the encrypted columns of an Oracle database
    bool MerkezMi = false;  // head office
    QChar Mh_Hes_Ent;
    TZDSVal ZDSVal{};

    // Sets the decimals and the company's year for its current month. `ayFlag` 100 stands for the new lira.
    void InitZDSVals(int simdikiYil, int ayFlag);

    // Reads the company's settings. ParamLoaded is false until then, and after a failure.
    void ParamDoldur(TXQuery& Param_Q);
    bool ParamLoaded() const { return paramLoaded_; }
    // Registers in the database which company this process works on, or (`Guncelle` false) that it has stopped. The
    // views with plain names (SICIL for TBLSICIL) are filtered accordingly. `TicariAyar` also registers it in the
    // company's accounting database. Raises EZelvarWarning when this fails; the caller must stop then, or he would
    // write into another company.
    void ZelSessionAyarla(bool Guncelle, bool TicariAyar = false);
    // Registers for the company's other clerks that this one works there, or (`Guncelle` false) has stopped.
    void personelLoginInsert(bool Guncelle, TXQuery& FQ);
    bool WorksAlone();
    void FillZDIPrograms() override;

    const TZDSVal* GetZDSValPtr() const override { return &ZDSVal; }
    QString GetSGProviderClassName() const override { return u"TPGVSGProvider"_s; }
    SessionInstructions GetSessInitPckInstructionSet() const override;
    // Whether the company may have programs of its own. `withPrograms` also demands that there are any.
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

// Writes the session's row in the database. `userName` must be scrambled.
void UpdateDbSessionRow(const QString& userName, const TPG_VClass& session, TXQuery& query, bool headOffice,
                        bool clearReserve);
void DeleteDbSessionRows(TXQuery& query);

// The company's name, address and numbers at the head of reports, from its PERGENEL row. Empty until the first call of
// BuildCompanyHeaderText.
extern QString CompanyHeaderText;
void BuildCompanyHeaderText(const TDataSet& company);

// Makes the payroll session available in another thread.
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

// These describe the calling thread's payroll session, or the given one, for another thread or library.
std::shared_ptr<IDataGlobal> CreateDataGlobal();
std::shared_ptr<IDataGlobal> CreateDataGlobalFor(TPG_VClass* session, TRightsTree* rights, quintptr mainWindow);
std::shared_ptr<IStackGlobal> CreatePayrollStackGlobal();
