#include "framework/foundation/basis_class.h"
#include "framework/foundation/type_library.h"
#include "framework/script/core_call.h"
#include "framework/script/zel_root_object.h"

// The members in the table below are functions of the session itself.
template <>
struct AutomationSelf<TBasisClass> {
    static TBasisClass& Of(AutomationObject& object) { return static_cast<ZelvarCoreSession&>(object).BasisClass(); }
};

namespace {

constexpr QStringView SessionId = u"{0B0173A0-CDB4-460A-80DB-3AE97DE1F9DA}";
const TypeLibraryEntry entry(ComponentLibraryId, SessionId);

template <auto Getter>
bool IsYes(TBasisClass& session) {
    return std::invoke(Getter, session) == u'E';
}
template <auto Getter>
Variant ReadDate(TBasisClass& session) {
    return Variant::Date(std::invoke(Getter, session));
}

int ApprovedVersion(TBasisClass& session, int part) {
    const TOnayliVer& version = session.OnayliVer();
    switch (part) {
        case 0: return version.Major();
        case 1: return version.Minor();
        case 2: return version.Release();
        default: return 0;
    }
}

// A reference to a session that scripts can only pass on. It has no members.
class SessionReference final : public AutomationObject {
public:
    explicit SessionReference(std::shared_ptr<IDataGlobal> data) : Data(std::move(data)) {}

    QString TypeName() const override { return u"IDataGlobal"_s; }
    int FindMember(QStringView) const override { return NoMember; }
    Variant Invoke(int, Access, std::span<Variant>) override { RaiseFault(ScriptFault::MemberNotSupported); }

    const std::shared_ptr<IDataGlobal> Data;
};

}  // namespace

ZelvarCoreSession::ZelvarCoreSession(std::shared_ptr<IStackGlobal> BSG)
    : CoreObject(std::move(BSG), SessionId), FBasisClass(RunInStackGlobal(*StackGlobal(), [] { return &Session(); })) {}

const AutomationMembers& ZelvarCoreSession::Members() const {
    using S = TBasisClass;
    static const AutomationMembers members =
        MembersOf<S>(u"ICoreSession"_s)
            .Property(u"TerminalServer"_s, &S::IsTerminalServer)
            .Property(u"TekMakine"_s, &S::SingleMachine)
            .Property(u"ZelvarUrunTipi"_s, &S::ZelvarPrg)
            .Property(u"ZelvarUrunNumarasi"_s, &S::ZelvarPrgId)
            .Property(u"ApplicationId"_s, &S::ApplicationHandle)
            .Property(u"ApplicationMainFormId"_s, &S::MainFormHandle)
            .Property(u"ApplicationInstance"_s, &S::ApplicationInstance)
            .Property(u"DBType"_s, &S::DataBaseType)
            .Property(u"DBUser"_s, &S::DB_UserName)
            .Property(u"LogicalSegmentName"_s, &S::TblWhrFN)
            .Property(u"LogicalSegmentValue"_s, &S::TblWhrFNValue)
            .Property(u"ZelvarUserId"_s, &S::Zelvar_User)
            .Property(u"ZelvarUserName"_s, &S::Zelvar_User_Name)
            .Property(u"KilitBaslangicTarih"_s, ReadDate<&S::ZelUser_tKilit_Bas>)
            .Property(u"KilitBitisTarih"_s, ReadDate<&S::ZelUser_TKilit_Bit>)
            .Property(u"AktifMenuBaslik"_s, &S::Zelvar_Menu_Baslik)
            .Property(u"AktifZelvarDilNo"_s, &S::Zelvar_Dil)
            .Property(u"NTLoginName"_s, &S::LoginName)
            .Property(u"LogSystemActive"_s, IsYes<&S::Log_Tutulacak>)
            .Property(u"PathForRoot"_s, &S::RootProgDir)
            .Property(u"PathForProg"_s, &S::Prog_Dir)
            .Property(u"SirketAdi"_s, &S::Sirk_Adi)
            .Property(u"ProjeUygulamasiVar"_s, IsYes<&S::Proje_Uygulamasi>)
            .Property(u"DovizliMuhasebeVar"_s, IsYes<&S::Dovizli_Muhasebe>)
            .Property(u"EPostaSistemiVar"_s, IsYes<&S::EPosta_Uygulamasi>)
            .Property(u"EnterTusDestegiVar"_s, IsYes<&S::EnterSupport>)
            .Property(u"ZelvarSeslendirmeVar"_s, &S::GVZSesSistemiAcik)
            .Property(u"ZelvarSunucuAdi"_s, &S::ServerName)
            .Property(u"NTClientName"_s, &S::ClientName)
            .Property(u"RaporlarLogaYazilsin"_s, &S::RapLogYazilsin)
            .Property(u"AdminKullanici"_s, &S::AdminMi)
            .Property(u"ZelvarGroupId"_s, &S::Zelvar_UserGrp)
            .Item(u"OnayliSurum"_s, ApprovedVersion)
            .Property(u"SirketYili"_s, &S::SirketYili)
            .Property(u"TamParaBr"_s, &S::TamSayiParaBr)
            .Property(u"OndalikliParaBr"_s, &S::OndalikParaBr)
            .Property(u"DBHostName"_s, &S::DB_HostName)
            .Property(u"ZelvarScriptSystemActive"_s, &S::ScriptSystemEnabled)
            .Property(u"AktifModulNo"_s, &S::Zelvar_Modul)
            .Property(u"AktifProgramNo"_s, &S::Zelvar_Program)
            .Includes(MembersOf<ZelvarCoreSession>(QString()).Method(
                u"GetBasisStackGlobalInterface"_s,
                CallInSession(+[] { return std::make_shared<SessionReference>(GetDataGlobal()); })))
            .Property(u"EntegrasyonTarihi"_s, ReadDate<&S::Ent_Kayit_Tar>);
    return members;
}
