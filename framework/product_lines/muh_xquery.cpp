#include "framework/product_lines/muh_xquery.h"

#include "framework/data/database_place.h"
#include "framework/data/zsp_call.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/secrets.h"
#include "framework/foundation/sql_text.h"
#include "framework/foundation/thread_session.h"
#include "framework/product_lines/zel_open_x.h"

namespace {

class RecordSet : public IZelRS {
public:
    explicit RecordSet(const PConnect_Rec& login) : query_(login) {}

    bool Open(const QString& select) override { return query_.Find(select); }
    bool Eof() const override { return query_.Eof(); }
    void Next() override { query_.Next(); }
    void Close() override { query_.Close(); }
    Variant FieldByName(QStringView name) const override { return query_.FieldByName(name)->Value(); }

private:
    TMuhXQuery query_;
};

}  // namespace

std::unique_ptr<IZelRS> CreateRecordSet(const PConnect_Rec& login) { return std::make_unique<RecordSet>(login); }

bool IsSessionsDatabase(const PConnect_Rec& login) {
    if (!login) return true;
    const TBasisClass& session = Session();
    if (login->Db_Type == dtOracle) return SameName(login->Db_UserName, session.DB_UserName());
    if (!session.DB_HostName().isEmpty()) return SameName(login->Db_Name, session.DataBaseName());
    return EmbeddedDatabaseFile(login->Db_Name) == EmbeddedDatabaseFile(session.DataBaseName());
}

void SetCallLogin(TZSPCall& call, const PConnect_Rec& login) {
    if (IsSessionsDatabase(login)) return;
    call.DefaultDataBase = false;
    call.ZelvarProgram = npProf;
    call.DataBaseType = login->Db_Type;
    call.DatabaseName = login->Db_Name;
    call.UserName = login->Db_UserName;
    call.PassWord = login->Db_Password;
}

TMuhXQuery::TMuhXQuery(const PConnect_Rec& ConnectInfo) : TXQuery(nullptr) {
    if (IsSessionsDatabase(ConnectInfo)) return;
    HideInTraces(ConnectInfo->Db_Password);
    SwitchMultiLogin(npProf, ConnectInfo->Db_Type, ConnectInfo->Db_Name, ConnectInfo->Db_UserName,
                     ConnectInfo->Db_Password);
}

QChar TMuhXQuery::LetterOf(QStringView column) const {
    const QString text = TextOf(column);
    return text.isEmpty() ? QChar() : text.front();
}

QString RefKeyComparison(const QString& key) { return Sql(key.startsWith(u"ZPP") ? u"= %1" : u"LIKE %1", key); }
