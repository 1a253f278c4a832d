#include "host/host_session.h"

#include "framework/data/connection_helpers.h"
#include "framework/data/xquery.h"
#include "framework/database/sample_company.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/scramblers.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/versions.h"
#include "platform/components/guarded.h"

namespace {

constexpr int PayrollClerk = 2;
const QString FirstCompany = u"01"_s;

bool FindUser(TXQuery& query, int user, const QString& company) {
    return query.RecSQL(
        u"SELECT K.*,S.ISLETME_KODU FROM TBLKULLANP K INNER JOIN TBLSIRKET S ON S.ISYERI=K.ISYERI "
        "WHERE K.KULLANICI_NO=%1 AND K.ISYERI="_s.arg(user) +
        QuotedSQLStr(company));
}

}  // namespace

HostSession::HostSession() : session_(CreateSession<TPG_VClass>(npMirvalen)) {
    if (session_->DataBaseName().isEmpty()) session_->SetDataBaseName(u"Ornek"_s);
    const FileVersion version = GetFileVersionParts();
    session_->OnayliVer().SetMajor(version[0]);
    session_->OnayliVer().SetMinor(version[1]);
    session_->OnayliVer().SetRelease(version[2]);
    AttachHostSession(*Global());
    OpenDatabase();
    LogIn(PayrollClerk, FirstCompany);
}

HostSession::~HostSession() {
    Guarded([this] { LogOut(); });
    ActivateDataGlobal(*MakeDataGlobal(nullptr, nullptr, 0, nullptr));
}

DataGlobal HostSession::Global() {
    return MakeDataGlobal(session_.get(), &rights_, quintptr(session_->MainFormHandle()), nullptr);
}

void HostSession::OpenDatabase() {
    const auto connection = CreateDBXConnection(false, ConnParamFromSession());
    connection->Open();
    const auto query = CreateADOQuery(connection.get());
    if (!RecADOSQL(*query, u"SELECT ISYERI FROM TBLSIRKET"_s)) CreateSampleCompany(connection->Driver());
}

bool HostSession::WorksFor(const QString& company) const {
    TXQuery query(nullptr);
    return FindUser(query, session_->Zelvar_User(), company);
}

void HostSession::ChangeCompany(const QString& company) {
    const QString before = session_->IsYeri();
    LogOut();
    try {
        LogIn(session_->Zelvar_User(), company);
    } catch (const Exception&) {
        LogIn(session_->Zelvar_User(), before);
        throw;
    }
}

void HostSession::LogOut() {
    TXQuery query(nullptr);
    session_->personelLoginInsert(false, query);
    session_->ZelSessionAyarla(false);
}

void HostSession::LogIn(int user, const QString& company) {
    TXQuery query(nullptr);
    if (!FindUser(query, user, company))
        RaiseWarning(u"%1 işyerinde %2 numaralı kullanıcı yok."_s.arg(company.trimmed()).arg(user));
    session_->SetZelvar_User(user);
    session_->SetZelvar_User_Name(PlainUserName(query.FieldByName(u"KULLANICI_ISIM")->AsString()));
    session_->SetZelvar_UserGrp(int(query.FieldByName(u"GRUPKODU")->AsInteger()));
    session_->SetAdminMi(query.FieldByName(u"ADMINMI")->AsString() == u"E");
    session_->SetZelUser_tKilit_Bas(query.FieldByName(u"TRH_KILIT_BAS")->AsDateTime());
    session_->SetZelUser_TKilit_Bit(query.FieldByName(u"TRH_KILIT_BIT")->AsDateTime());
    session_->Isletme_Kodu = int(query.FieldByName(u"ISLETME_KODU")->AsInteger());
    session_->SetIsYeri(company);
    session_->ParamDoldur(query);
    session_->ZelSessionAyarla(true);
    session_->personelLoginInsert(true, query);
    ReadRights();
}

// A user has what is given to him or to his group.
void HostSession::ReadRights() {
    rights_.Clear();
    TXQuery query(nullptr);
    const QString users = u"(%1,%2)"_s.arg(session_->Zelvar_User()).arg(session_->Zelvar_UserGrp());
    bool more = query.RecSQL(
        u"SELECT MODUL_NO,PROGRAM_NO,SORGU,KAYIT,DUZELTME,SILME,YEDEK5,YEDEK6 FROM TBLKULLANPROGP "
        "WHERE ISYERI=%1 AND KULLANICI_NO IN %2"_s.arg(QuotedSQLStr(session_->IsYeri()), users));
    const auto add = [&](char16_t& right, QStringView column) {
        if (query.FieldByName(column)->AsString() == u"E") right = u'E';
    };
    for (; more; more = !query.Eof()) {
        const QString key = MakeRightKey(int(query.FieldByName(u"MODUL_NO")->AsInteger()),
                                         int(query.FieldByName(u"PROGRAM_NO")->AsInteger()));
        if (!rights_.FindRecord(key)) {
            rights_.AddRecord(key, {.from = query.FieldByName(u"YEDEK5")->AsDateTime(),
                                    .to = query.FieldByName(u"YEDEK6")->AsDateTime()});
            rights_.FindRecord(key);
        }
        TUserRightRecord& record = rights_.CurrentRecord();
        add(record.view, u"SORGU");
        add(record.insert, u"KAYIT");
        add(record.edit, u"DUZELTME");
        add(record.remove, u"SILME");
        query.Next();
    }
}
