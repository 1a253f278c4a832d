#pragma once

#include "framework/foundation/bridge.h"
#include "framework/foundation/session_types.h"
#include "platform/runtime/event.h"

class RegistryKey;
class TIslemHesKodlari;
class TObject;
class TStringList;
class TZDIPrgObj;
struct TWebActionData;

// The approved version of the database. It is read from the session interface each time.
class TOnayliVer {
public:
    explicit TOnayliVer(const IQvBasisClass& source) : source_(source) {}

    int Major() const { return source_.Get_ApprovedVersion()->Get_Major(); }
    int Minor() const { return source_.Get_ApprovedVersion()->Get_Minor(); }
    int Release() const { return source_.Get_ApprovedVersion()->Get_Release(); }
    void SetMajor(int value) { source_.Get_ApprovedVersion()->Set_Major(quint16(value)); }
    void SetMinor(int value) { source_.Get_ApprovedVersion()->Set_Minor(quint16(value)); }
    void SetRelease(int value) { source_.Get_ApprovedVersion()->Set_Release(quint16(value)); }
    void CopyFrom(const TOnayliVer& other);
    bool IsAtLeast(int major, int minor, int release) const;

private:
    const IQvBasisClass& source_;
};

// The number and the lengths of the levels in the company's account codes.
class TMuhRec {
public:
    explicit TMuhRec(const IQvBasisClass& source) : source_(source) {}

    QChar Hes_Sev_Sab() const { return source_.Get_AccountRecord()->Get_FixAccCodeLevel() ? u'E' : u'H'; }
    void SetHes_Sev_Sab(QChar value) { source_.Get_AccountRecord()->Set_FixAccCodeLevel(value == u'E' ? -1 : 0); }
    int Hs_Sev() const { return source_.Get_AccountRecord()->Get_AccCodeLevelCount(); }
    void SetHs_Sev(int value) { source_.Get_AccountRecord()->Set_AccCodeLevelCount(qint8(value)); }
    int Get_Seviyeler(int level) const { return source_.Get_AccountRecord()->Get_Levels(level); }
    void Set_Seviyeler(int level, int length) { source_.Get_AccountRecord()->Set_Levels(level, qint8(length)); }

private:
    const IQvBasisClass& source_;
};

// Convert a value between the session and its interface. The interface has -1 and 0 where the session has true and
// false, or the letters "E" (yes) and "H" (no).
template <class T, class Shared>
T FromBridge(Shared value) {
    if constexpr (std::is_same_v<T, QChar>)
        return value ? u'E' : u'H';
    else if constexpr (std::is_same_v<T, bool>)
        return value != 0;
    else
        return T(std::move(value));
}
template <class T>
auto ToBridge(T value) {
    if constexpr (std::is_same_v<T, QChar>)
        return qint16(value == u'E' ? -1 : 0);
    else if constexpr (std::is_same_v<T, bool>)
        return qint16(value ? -1 : 0);
    else if constexpr (std::is_enum_v<T>)
        return int(value);
    else
        return value;
}

// A property that the session shares with the host: NAME reads it and SetNAME writes it, each time through the session
// interface.
#define SHARED_PROPERTY(Type, Name, Source)                                    \
    Type Name() const { return FromBridge<Type>(interface_->Get_##Source()); } \
    void Set##Name(Type value) { interface_->Set_##Source(ToBridge(std::move(value))); }

// A property that the session keeps itself.
#define OWN_PROPERTY(Type, Name)                 \
    const Type& Name() const { return F##Name; } \
    void Set##Name(Type value) { F##Name = std::move(value); }
#define OWN_VALUE(Type, Name) \
    const Type& Name() const { return F##Name; }

// The program in which the user works. It changes with the active window.
struct RunningProgram {
    int module = 0;
    int program = 0;
    QString title;
    bool isLocked = false;
};
// A worker thread's own copy, if it has one. The worker then keeps the rights and decimals of its program when the user
// switches to another window.
extern constinit thread_local RunningProgram* ThreadProgram;

// The session: user, database, company, running program and settings. The host creates it, and all code finds it
// through ThreadSession. Product lines derive their own classes.
// A session is complete after Init, which CreateSession calls.
class TBasisClass {
public:
    TBasisClass();
    virtual ~TBasisClass();
    TBasisClass(const TBasisClass&) = delete;
    TBasisClass& operator=(const TBasisClass&) = delete;

    // Uses the host's session interface, or creates one when there is no host.
    void Init(TZelvarProgram line, std::shared_ptr<IQvBasisClass> hostInterface = nullptr);

    // The running program and its user
    const RunningProgram& CurrentProgram() const { return ThreadProgram ? *ThreadProgram : running_; }
    int Zelvar_Modul() const { return CurrentProgram().module; }
    void SetZelvar_Modul(int value);
    int Zelvar_Program() const { return CurrentProgram().program; }
    void SetZelvar_Program(int value);
    // While locked, SetZelvar_Modul and SetZelvar_Program change nothing.
    void LockModProgNumbers() { MutableCurrentProgram().isLocked = true; }
    void UnLockModProgNumbers() { MutableCurrentProgram().isLocked = false; }
    const QString& Zelvar_Menu_Baslik() const { return CurrentProgram().title; }
    void SetZelvar_Menu_Baslik(QString value) { MutableCurrentProgram().title = std::move(value); }
    SHARED_PROPERTY(int, Zelvar_User, ZelvarUser)
    SHARED_PROPERTY(QString, Zelvar_User_Name, ZelvarUserName)
    SHARED_PROPERTY(int, Zelvar_UserGrp, ZelvarUserGroupId)
    SHARED_PROPERTY(TDateTime, ZelUser_tKilit_Bas, ZelvarUserTKilitBas)
    SHARED_PROPERTY(TDateTime, ZelUser_TKilit_Bit, ZelvarUserTKilitBit)
    SHARED_PROPERTY(bool, AdminMi, AdminMi)
    SHARED_PROPERTY(QChar, LimitsizUser, InternetAdminUser)
    SHARED_PROPERTY(QChar, KulHakDevir, UserRightTrans)
    SHARED_PROPERTY(QChar, YetkiTalepSistemi, RightReqSys)
    SHARED_PROPERTY(QString, YetkiTalepKullanici, RightReqUser)
    SHARED_PROPERTY(int, Zelvar_Dil, ZelvarDil)
    SHARED_PROPERTY(TZelvarCulture, ZelvarCulture, ZelvarCulture)
    OWN_VALUE(QString, LoginName)
    OWN_VALUE(QString, ClientName)

    // Database
    SHARED_PROPERTY(TDataBaseType, DataBaseType, DataBaseType)
    QString DataBaseName() const { return interface_->Get_DataBaseName(); }
    void SetDataBaseName(const QString& value);  // on Oracle it sets user and password instead
    SHARED_PROPERTY(QString, DB_UserName, DBUserName)
    SHARED_PROPERTY(QString, DB_PassWord, DBPassword)
    SHARED_PROPERTY(QString, DB_HostName, DBHostName)
    SHARED_PROPERTY(QString, ServerName, ServerName)
    SHARED_PROPERTY(QString, DBSecurityKey, DBSecurityKey)
    SHARED_PROPERTY(QString, DBZelSecurityKey, DBZelvarSecurityKey)
    SHARED_PROPERTY(bool, AutoTranslateChar, DBCharConversion)
    OWN_PROPERTY(bool, DBReadOnly)
    QString FormatDate() const;
    OWN_VALUE(QChar, FormatFloat)
    OWN_VALUE(TZelDBKeys, ZelDBKeys)
    // Returns the password with which a user logs in to the database. Where the installation has keys, it is derived
    // from them.
    QString CalcDBPassword(TDataBaseType kind, const QString& userName, const QString& password) const {
        return CalcNPDBPassWord(kind, line_, password, userName);
    }
    QString CalcNPDBPassWord(TDataBaseType kind, TZelvarProgram line, const QString& password,
                             const QString& userName) const;
    TStringList& DefaultDBValues() const { return *defaultDBValues_; }    // lines of the form name=value
    TStringList& ZelvarTableNames() const { return *zelvarTableNames_; }  // tables of the shared database

    // Company, accounting and product
    SHARED_PROPERTY(QString, Sirk_Adi, CompanyName)
    SHARED_PROPERTY(int, SirketYili, FiscalYear)
    bool YTLSirket() const { return SirketYili() > 2004; }
    SHARED_PROPERTY(QString, TamSayiParaBr, Currency)
    SHARED_PROPERTY(QString, OndalikParaBr, DecimalCurrency)
    QChar Dovizli_Muhasebe() const { return QChar(uchar(interface_->Get_FXAccountingSupport())); }
    void SetDovizli_Muhasebe(QChar value) { interface_->Set_FXAccountingSupport(qint8(value.toLatin1())); }
    SHARED_PROPERTY(QChar, KurFarkiIsle, FXRatioProcessing)
    SHARED_PROPERTY(QChar, OzelMaliyet, PrivateCosting)
    SHARED_PROPERTY(QChar, Otomatik_Islem_Tipi, AutoOpTypeSupport)
    SHARED_PROPERTY(QChar, Proje_Uygulamasi, ProjectSupport)
    SHARED_PROPERTY(bool, IslTipBazHesKodDegisim, ChangeAccCodePerOpType)
    TMuhRec& Muh_Ozel() const { return *accountRecord_; }
    // A session interface may lack the switches of the accounting integration. They then count as off.
    bool Supports502Integration() const { return integration_ != nullptr; }
    bool MuhEnteg() const { return integration_ && integration_->Get_AccountIntegration() != 0; }
    void SetMuhEnteg(bool value);
    bool MuhCevrimIci() const { return integration_ && integration_->Get_AccountOnline() != 0; }
    void SetMuhCevrimIci(bool value);
    bool MuhTersKayit() const { return integration_ && integration_->Get_AccountReverseRecord() != 0; }
    void SetMuhTersKayit(bool value);
    TZelvarProgram ZelvarPrg() const { return line_; }
    SHARED_PROPERTY(int, ZelvarPrgId, ZelvarPrgId)
    SHARED_PROPERTY(int, ZelvarSubPrg, ZelvarSubPrgType)
    QString ZelvarKey() const;    // registry key of the product line's settings
    QString FormInfoKey() const;  // registry key of saved form layouts
    TOnayliVer& OnayliVer() const { return *approvedVersion_; }
    bool Ver302() const { return OnayliVer().IsAtLeast(3, 0, 2); }

    // Logging and security
    SHARED_PROPERTY(QChar, Log_Tutulacak, LogActive)
    SHARED_PROPERTY(QChar, OldLogRec, LoggingOldRecord)
    SHARED_PROPERTY(bool, RapLogYazilsin, ReportLoggingActive)
    QChar IleriGuvenlikSistemi() const;  // "H" when it is off, otherwise its level as a digit
    void SetIleriGuvenlikSistemi(QChar value);
    bool SatBazGuvenlik() const;  // whether rights restrict rows
    bool KolBazGuenlik() const;   // whether rights restrict columns
    SHARED_PROPERTY(bool, ZFDVarMi, ZFDSystem)
    SHARED_PROPERTY(bool, WorkPlaceVarMi, WorkPlaceSystem)
    QString TblWhrFN() const;  // the column that tells to which branch a row belongs
    SHARED_PROPERTY(Variant, TblWhrFNValue, TblWhrFNValue)
    QString GetValue() const;       // the session's branch as text
    QString GetValueState() const;  // the session's branch as an SQL value
    QString WhereXValue() const;    // the condition " (COLUMN = branch) "
    SHARED_PROPERTY(QString, CustomerId, CustomerId)

    // Features and environment
    SHARED_PROPERTY(bool, ScriptSystemEnabled, ScriptingSystem)
    bool ScriptDesignSystem() const { return AdminMi() && ScriptSystemEnabled(); }
    SHARED_PROPERTY(bool, ZelvarSMSAcik, SMSSystem)
    SHARED_PROPERTY(QChar, EPosta_Uygulamasi, EMailSupport)
    SHARED_PROPERTY(QString, SMTPServerName, SMTPServerName)
    SHARED_PROPERTY(QString, SMTPUserName, SMTPUserName)
    SHARED_PROPERTY(QString, SMTPUserPassword, SMTPUserPassword)
    SHARED_PROPERTY(int, DokumanSistemi, DocumentationSystem)
    SHARED_PROPERTY(bool, ZDIVarMi, ZDIExist)
    SHARED_PROPERTY(TZelvarAppEnv, ZelvarAppEnv, ApplicationEnv)
    SHARED_PROPERTY(TZelvarApplicationType, ZelvarApplicationType, ZelvarApplicationType)
    QString QvAppName() const { return interface_->Get_QvAppName(); }
    std::shared_ptr<ICustomPrm> PrgParam() const { return interface_->Get_CustomParams(); }
    OWN_VALUE(bool, ZelvarDebug)
    TOperatingSystem OperatingSystem() const { return osWindows; }
    OWN_VALUE(bool, IsTerminalServer)
    OWN_PROPERTY(bool, SingleMachine)
    OWN_PROPERTY(QString, ServiceID)
    OWN_PROPERTY(bool, PrivateProg)
    OWN_PROPERTY(bool, GVZSesSistemiAcik)
    OWN_PROPERTY(bool, GeocodeSystem)
    bool QvGlobalActive() const { return hostInterface_; }

    // User interface
    OWN_PROPERTY(int, MainFormHandle)
    OWN_PROPERTY(QString, ApplicationHandle)
    OWN_PROPERTY(quint32, ApplicationInstance)
    OWN_PROPERTY(bool, RightToLeft)
    OWN_PROPERTY(int, FocusColor)
    OWN_PROPERTY(int, FormColor)
    QChar EnterSupport() const { return enterSupport_ ? u'E' : u'H'; }
    void SetEnterSupport(QChar value) { enterSupport_ = value == u'E'; }
    OWN_PROPERTY(bool, MessageBeep)
    OWN_PROPERTY(TLookUpType, LookUpType)
    // The date for new postings. Reading it calls OnAutoEntTarDegis when it was set on another day than today.
    TDateTime Ent_Kayit_Tar();
    void SetEnt_Kayit_Tar(TDateTime value);
    OWN_PROPERTY(TDateTime, Internal_Ent_Kayit_Tar)
    Event<int /*program*/, QString& /*name*/, bool& /*handled*/> OnProgName;
    Event<int /*days*/> OnAutoEntTarDegis;
    Event<const TWebActionData&> OnWebAction;  // asks the host to open a file or an address
    TZPMInternal ZPM;

    // Folders of the installation, each ending with a separator
    OWN_VALUE(QString, RootProgDir)
    OWN_VALUE(QString, Prog_Dir)
    QString OrtakProgDir() const;
    QString Ortak64ProgDir() const { return OrtakProgDir(); }
    QString YardimProgDir() const;
    QString DilProgDir() const;
    QString RuzoTarnivelDir() const;
    QString DBGuvenlikDir() const;

    // Returns a statement's origin (program, user and machine), which the database writes into its logs.
    QString GetExecutedSQLInfo(bool logged) const;

    // Lists of dynamic programs and of account codes by operation. Each is null until its Fill function has been
    // called.
    virtual void FillZDIPrograms();
    TZDIPrgObj* ZDIProgramObj() const;
    virtual bool CheckZDI(bool withPrograms = false) const;
    int GetZDIPaketNo() const { return 5000 + line_; }
    virtual void FillIslemHesKodlari();
    TIslemHesKodlari* IslemHesapKodlari() const;
    void PrepareReportList();
    TObject* ReportList() const { return GetInternalObject(u"TREPORTLIST"_s); }

    void DoRightToLeft();

    // Named objects that host and modules share. They are stored among the session's special parameters and deleted
    // with them.
    TObject* GetInternalObject(const QString& name) const;
    void SetInternalObject(const QString& name, std::unique_ptr<TObject> object);

    virtual QString GetSGProviderClassName() const { return u"TBasisSGProvider"_s; }
    // Returns the session's own decimals for the nine kinds of number, or null when it has none.
    virtual const TZDSVal* GetZDSValPtr() const { return nullptr; }
    // Statements that a new connection must run first.
    virtual SessionInstructions GetSessInitPckInstructionSet() const { return {}; }
    virtual void ChangeLookUpDefinition(TObject*) {}
    virtual void InternalOpenMasterCard(const QString&) {}

protected:
    virtual std::shared_ptr<IQvBasisClass> CreateQvGlobal();
    virtual void SetQvBasisClass(std::shared_ptr<IQvBasisClass> interface);
    virtual void DoAddTableNames() {}
    virtual void DoAfterInit() {}
    virtual void DoAfterHostCreate() {}
    virtual QString GetClassTblWhrFN() const { return {}; }

private:
    void FillZelvarTableNames();
    void ReadRegistrySettings();
    void ReadProductKeySettings(const RegistryKey& key);
    void ReadCommandLineParams();
    void ReadMachineNames();
    void ReadDBKeyFile();
    RunningProgram& MutableCurrentProgram() { return ThreadProgram ? *ThreadProgram : running_; }

    std::shared_ptr<IQvBasisClass> interface_;
    IIntegration5_0_2* integration_ = nullptr;  // the same object as interface_; null when unsupported
    bool hostInterface_ = false;
    TZelvarProgram line_ = npProf;
    std::unique_ptr<TOnayliVer> approvedVersion_;
    std::unique_ptr<TMuhRec> accountRecord_;
    std::unique_ptr<TStringList> defaultDBValues_;
    std::unique_ptr<TStringList> zelvarTableNames_;
    RunningProgram running_;
    bool isInEntryDateHandler_ = false;
    bool enterSupport_ = false;

    QString FLoginName;
    QString FClientName;
    TZelDBKeys FZelDBKeys;
    bool FDBReadOnly = false;
    QString FFormatDate;  // empty: depends on the database
    QChar FFormatFloat = u'.';
    bool FZelvarDebug = false;
    bool FIsTerminalServer = false;
    bool FSingleMachine = false;
    QString FServiceID;
    bool FPrivateProg = false;
    bool FGVZSesSistemiAcik = false;
    bool FGeocodeSystem = false;
    int FMainFormHandle = 0;
    QString FApplicationHandle = u"0"_s;
    quint32 FApplicationInstance = 0;
    bool FRightToLeft = false;
    int FFocusColor = int(0xFF000002);  // the system's colour of active captions
    int FFormColor = int(0xFF00000F);   // the system's colour of buttons
    bool FMessageBeep = false;
    TLookUpType FLookUpType = lutDefault;
    TDateTime FInternal_Ent_Kayit_Tar = 0;
    QString FRootProgDir;
    QString FProg_Dir;
};

#undef SHARED_PROPERTY
#undef OWN_PROPERTY
#undef OWN_VALUE

// Creates and initialises a session. Without `hostInterface`, its settings come from this machine's registry and from
// the command line.
template <class Session = TBasisClass>
std::unique_ptr<Session> CreateSession(TZelvarProgram line, std::shared_ptr<IQvBasisClass> hostInterface = nullptr) {
    auto session = std::make_unique<Session>();
    session->Init(line, std::move(hostInterface));
    return session;
}
