#include "framework/foundation/basis_class.h"

#include <QDir>
#include <QFileInfo>
#include <QScopedValueRollback>
#include <cmath>

#include "framework/foundation/custom_prm.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/query_info.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/tv_qv_global.h"
#include "framework/foundation/variant_routines.h"
#include "framework/foundation/versions.h"
#include "framework/foundation/zdi_programs.h"
#include "platform/runtime/clock.h"
#include "platform/runtime/exceptions.h"
#include "platform/runtime/handles.h"
#include "platform/runtime/string_list.h"

namespace {

const QString EntryDateKey = u"{$INTERNALENTKEY}"_s;
const QString DynamicProgramsKey = u"TZDIPRGOBJ"_s;
const QString OperationCodesKey = u"TISLEMHESKODLARI"_s;
const QString InternalObjectsGroup = TOzelPrgParam::InternalObjectsGroup.toString();

// The tables that all companies share, in the suite's shared database.
constexpr QStringView SharedTables[] = {
    u"DOVIZ",      u"KUR",         u"MODUL",        u"TABLO",          u"ZELTBLS",    u"ZELFLDS",
    u"ZELYAPI",    u"RAPSVDIR",    u"OZELREHBER",   u"FATALAN",        u"TAKVIMMAS",  u"TAKVIMTRA",
    u"ZELVARJOB",  u"ZELSQLMAKRO", u"EMAILBASLIK",  u"ULKESABIT",      u"SEHIRSABIT", u"ILCESABIT",
    u"PRGOZELPRM", u"YTLDOVIZ",    u"ZDINESNELERI", u"ZELVARREGISTRY", u"SSOUSER",    u"TBLRESTSERVICEPORTS"};

QString DaysUntilToday(TDateTime date) { return QString::number(qint64(Today()) - qint64(std::floor(date))); }

}  // namespace

void TOnayliVer::CopyFrom(const TOnayliVer& other) {
    SetMajor(other.Major());
    SetMinor(other.Minor());
    SetRelease(other.Release());
}

bool TOnayliVer::IsAtLeast(int major, int minor, int release) const {
    return std::tuple(Major(), Minor(), Release()) >= std::tuple(major, minor, release);
}

TBasisClass::TBasisClass() = default;

TBasisClass::~TBasisClass() {
    if (interface_ && !hostInterface_) SetTblWhrFNValue(Variant());
    if (ThreadSession == this) ThreadSession = nullptr;
}

void TBasisClass::Init(TZelvarProgram line, std::shared_ptr<IQvBasisClass> hostInterface) {
    hostInterface_ = hostInterface != nullptr;
    SetQvBasisClass(hostInterface_ ? std::move(hostInterface) : CreateQvGlobal());
    line_ = line;
    approvedVersion_ = std::make_unique<TOnayliVer>(*interface_);
    accountRecord_ = std::make_unique<TMuhRec>(*interface_);
    defaultDBValues_ = std::make_unique<TStringList>();
    zelvarTableNames_ = std::make_unique<TStringList>();
    if (!hostInterface_) {
        SetZelvarCulture(ncTurkey);
        SetZelvarAppEnv(naeWindows);
        SetScriptSystemEnabled(false);
    }
    SetZelvarApplicationType(natDefaultApp);
    ThreadSession = this;
    FillZelvarTableNames();
    ReadRegistrySettings();
    if (!hostInterface_) SetTblWhrFNValue(Variant());
    ReadMachineNames();
    ReadDBKeyFile();
    if (RightToLeft()) DoRightToLeft();
    DoAfterInit();
    if (hostInterface_) DoAfterHostCreate();
}

std::shared_ptr<IQvBasisClass> TBasisClass::CreateQvGlobal() { return std::make_shared<TTvQvGlobal>(); }

void TBasisClass::SetQvBasisClass(std::shared_ptr<IQvBasisClass> interface) {
    interface_ = std::move(interface);
    integration_ = dynamic_cast<IIntegration5_0_2*>(interface_.get());
}

void TBasisClass::FillZelvarTableNames() {
    for (const QStringView table : SharedTables) zelvarTableNames_->Add(table.toString());
    DoAddTableNames();
}

void TBasisClass::SetDataBaseName(const QString& value) {
    if (DataBaseType() != dtOracle) return interface_->Set_DataBaseName(value);
    SetDB_UserName(value);
    SetDB_PassWord(CalcDBPassword(dtOracle, value, value));
}

QString TBasisClass::FormatDate() const {
    if (!FFormatDate.isEmpty()) return FFormatDate;
    if (DataBaseType() == dtOracle) return u"dd/mm/yyyy"_s;
    // Without a host name it is the embedded database. A database server reads a date the same way in every language
    // only when the date has no separators.
    return DB_HostName().isEmpty() ? u"yyyy-mm-dd"_s : u"yyyymmdd"_s;
}

constinit thread_local RunningProgram* ThreadProgram = nullptr;

void TBasisClass::SetZelvar_Modul(int value) {
    if (!CurrentProgram().isLocked) MutableCurrentProgram().module = value;
}

void TBasisClass::SetZelvar_Program(int value) {
    if (!CurrentProgram().isLocked) MutableCurrentProgram().program = value;
}

void TBasisClass::SetMuhEnteg(bool value) {
    if (integration_) integration_->Set_AccountIntegration(value ? -1 : 0);
}

void TBasisClass::SetMuhCevrimIci(bool value) {
    if (integration_) integration_->Set_AccountOnline(value ? -1 : 0);
}

void TBasisClass::SetMuhTersKayit(bool value) {
    if (integration_) integration_->Set_AccountReverseRecord(value ? -1 : 0);
}

QString TBasisClass::ZelvarKey() const {
    static constexpr QStringView subKeys[] = {u"Ticari",  u"Demirbas",         u"Mirvalen",
                                              u"Isletme", u"MuhasebeciPaketi", u"ZelFile"};
    return line_ <= npZDI ? u"Software\\Zelvar\\9.0\\"_s + subKeys[line_].toString() : QString();
}

QString TBasisClass::FormInfoKey() const { return ZelvarKey() + u"\\FormInfo"_s; }

QChar TBasisClass::IleriGuvenlikSistemi() const {
    const int level = interface_->Get_AdvancedSecuritySystem();
    return level == -1 ? QChar(u'H') : QString::number(level)[0];
}

void TBasisClass::SetIleriGuvenlikSistemi(QChar value) {
    const bool isOff = value < u' ' || value == u'H' || value == u'h';
    interface_->Set_AdvancedSecuritySystem(isOff ? qint16(-1) : qint16(TextToIntStrict(QString(value))));
}

bool TBasisClass::SatBazGuvenlik() const {
    const QChar level = IleriGuvenlikSistemi();
    return level == u'1' || level == u'3';
}

bool TBasisClass::KolBazGuenlik() const {
    const QChar level = IleriGuvenlikSistemi();
    return level == u'2' || level == u'3';
}

QString TBasisClass::TblWhrFN() const {
    const QString own = GetClassTblWhrFN();
    return own.trimmed().isEmpty() ? interface_->Get_TblWhrFN() : own;
}

QString TBasisClass::GetValue() const { return BranchValueToText(TblWhrFNValue()); }
QString TBasisClass::GetValueState() const { return VariantToSQLText(TblWhrFNValue()); }
QString TBasisClass::WhereXValue() const { return u" ("_s + TblWhrFN() + u" = "_s + GetValueState() + u") "_s; }

TDateTime TBasisClass::Ent_Kayit_Tar() {
    if (OnAutoEntTarDegis && !isInEntryDateHandler_) {
        const QScopedValueRollback guard(isInEntryDateHandler_,
                                         true);  // prevents a loop when the handler reads the date
        const auto params = PrgParam();
        const QString stored = params ? params->Get_Value(EntryDateKey) : QString();
        const QString current = DaysUntilToday(FInternal_Ent_Kayit_Tar);
        if (!stored.isEmpty() && stored != current) OnAutoEntTarDegis(stored.toInt() - current.toInt());
    }
    return FInternal_Ent_Kayit_Tar;
}

void TBasisClass::SetEnt_Kayit_Tar(TDateTime value) {
    FInternal_Ent_Kayit_Tar = value;
    if (const auto params = PrgParam()) params->Set_Value(EntryDateKey, DaysUntilToday(value));
}

QString TBasisClass::OrtakProgDir() const { return FRootProgDir + u"Ortak"_s + QDir::separator(); }
QString TBasisClass::YardimProgDir() const { return FRootProgDir + u"Yardim"_s + QDir::separator(); }
QString TBasisClass::DilProgDir() const { return FRootProgDir + u"Diller"_s + QDir::separator(); }
QString TBasisClass::RuzoTarnivelDir() const { return FRootProgDir + u"Tarnivel"_s + QDir::separator(); }
QString TBasisClass::DBGuvenlikDir() const { return FRootProgDir + u"VTGuvenlik"_s + QDir::separator(); }

TObject* TBasisClass::GetInternalObject(const QString& name) const {
    const auto params = PrgParam();
    return params ? ObjectOf(params->Get_GrpStrValue(InternalObjectsGroup, name).toInt()) : nullptr;
}

void TBasisClass::SetInternalObject(const QString& name, std::unique_ptr<TObject> object) {
    const auto params = PrgParam();
    if (!params) throw Exception(u"Oturumun parametre deposu yok: %1"_s.arg(name));
    delete GetInternalObject(name);
    const QString handle = QString::number(HandleOf(object.release()));
    if (params->FindGrpVal(InternalObjectsGroup, name))
        params->Set_Value(TOzelPrgParam::GroupKey(InternalObjectsGroup, name), handle);
    else
        params->AddPrgItem(InternalObjectsGroup, name, handle);
}

void TBasisClass::FillZDIPrograms() {
    if (!ZDIProgramObj()) SetInternalObject(DynamicProgramsKey, std::make_unique<TZDIPrgObj>(GetZDIPaketNo()));
}

TZDIPrgObj* TBasisClass::ZDIProgramObj() const {
    return dynamic_cast<TZDIPrgObj*>(GetInternalObject(DynamicProgramsKey));
}

void TBasisClass::FillIslemHesKodlari() {
    if (!IslemHesapKodlari()) SetInternalObject(OperationCodesKey, std::make_unique<TIslemHesKodlari>());
}

TIslemHesKodlari* TBasisClass::IslemHesapKodlari() const {
    return dynamic_cast<TIslemHesKodlari*>(GetInternalObject(OperationCodesKey));
}

void TBasisClass::PrepareReportList() {
    if (!ReportList())
        SetInternalObject(u"TREPORTLIST"_s, std::unique_ptr<TObject>(ClassRegistry::Create(u"TReportList", nullptr)));
}

void TBasisClass::DoRightToLeft() { SetRightToLeftMode(); }

QString TBasisClass::GetExecutedSQLInfo(bool logged) const {
    return QueryInfoText(
        *this, {Zelvar_Modul(), Zelvar_Program(), QFileInfo(GetLibraryFileName()).fileName(), Zelvar_Menu_Baslik()},
        logged);
}
