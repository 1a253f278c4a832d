#include "host/sign_on.h"

#include <map>

#include "framework/data/record_writer.h"
#include "framework/data/sql.h"
#include "framework/forms/user_session.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/sso_ctrl.h"
#include "framework/foundation/thread_session.h"
#include "host/office_database.h"

SignOn::SignOn(std::function<const Account*()> current) : client_(ZelClnt::Library.toString()) {
    client_.Export<ZelClnt::CheckExport>("CheckUserSession", [current](QString, QString, int user, int) {
        const Account* account = current();
        return account && account->user == user &&
               HasRow(
                   Sql(u"SELECT ISYERI FROM TBLKULLANP WHERE KULLANICI_NO=%1 AND ISYERI=%2", user, account->company));
    });
    SsoCheckUserSession = ZelClnt::SsoCheckUserSession;
}

SignOn::~SignOn() { SsoCheckUserSession = nullptr; }

void GiveSignOnNumbers() {
    if (!Session().DB_HostName().isEmpty()) return;
    // The users who lack a sign-on number in some company, by number and stored name. The value is the sign-on number
    // that they have in another company.
    std::map<std::pair<int, QString>, int> users;
    for (const TXQuery& row :
         Rows(u"SELECT KULLANICI_NO,KULLANICI_ISIM,MAX(SSOUSERID) FROM TBLKULLANP WHERE KULLANICI_NO>0 "
              "GROUP BY KULLANICI_NO,KULLANICI_ISIM HAVING MIN(ISNULL(SSOUSERID,0))<=0"_s))
        users[{int(row.Field(0)->AsInteger()), row.Field(1)->AsString()}] = int(row.Field(2)->AsInteger());
    for (auto [user, number] : users) {
        if (number <= 0)
            number = RecordWriter(GetCrossDBTableName(u"ZELVAR"_s, u"TBLSSONUMARA"_s), u"TBLSSONUMARA_SEQ"_s)
                         .Insert({{u"KULLANICI_NO"_s, user.first}});
        ExecuteSql(
            Sql(u"UPDATE TBLKULLANP SET SSOUSERID=%1 WHERE KULLANICI_NO=%2 AND KULLANICI_ISIM=%3 AND "
                "ISNULL(SSOUSERID,0)<=0",
                number, user.first, user.second));
    }
}
