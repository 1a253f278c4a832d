/*
 * Answers questions about how the program should behave, from the session's properties, its
 * special parameters, the installation's settings or a query. Parameter texts pass through
 * ReadPrgParamFlag first, so a parameter that isn't set gives an empty text, and the caller then
 * chooses its default. Functions that test ThreadSession first can be called without a session and
 * then return false. The others go straight to Session().
 */
#include "framework/foundation/settings.h"

#include <QGuiApplication>

#include "framework/foundation/basis_class.h"
#include "framework/foundation/installation_settings.h"
#include "framework/foundation/session_data.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/sql_text.h"
#include "framework/foundation/thread_session.h"
#include "platform/data/dataset.h"
#include "platform/runtime/exceptions.h"
#include "platform/runtime/number_text.h"
#include "platform/runtime/string_list.h"

std::function<QString()> SsoRestAddress;

// The session may have no parameter object. Every parameter then counts as not set.
bool ReadPrgParamFlag(const QString& group, const QString& key) {
    const auto params = Session().PrgParam();
    return params && params->FindGrpVal(group, key) != 0;
}

QString ReadPrgParamText(const QString& group, const QString& key) {
    return ReadPrgParamFlag(group, key) ? Session().PrgParam()->Get_GrpStrValue(group, key) : QString();
}

// Builds the clause from the product line, the company and, for npProf, the session's default
// columns. The result starts with a space and " WHERE", so it can be appended directly to a
// SELECT.
QString BuildPrgOzelParamWhere(const QString& group, const QString& key) {
    const TBasisClass& session = Session();
    QString where = u" WHERE PAKETNO = "_s + QString::number(session.ZelvarPrg());
    // Other product lines share rows under one fixed company code and have no default columns to
    // compare.
    if (session.ZelvarPrg() != npProf) {
        where += u" AND SIRKET_KODU = "_s + QuotedSQLStr(u"ZELVAR");
    } else {
        // In Oracle a schema belongs to a user, so the user name takes the place of the database
        // name here.
        const bool isOracle = session.DataBaseType() == dtOracle;
        where += u" AND SIRKET_KODU = "_s + QuotedSQLStr(isOracle ? session.DB_UserName() : session.DataBaseName());
        const TStringList& defaults = session.DefaultDBValues();
        for (int i = 0; i < defaults.Count(); ++i) {
            const QString name = defaults.NameAt(i);
            // A row with -1 applies whatever the session's own value is. For a default X=3 this
            // adds " AND (X IN (-1,3))". Name and value go in unquoted, so they must already be
            // valid SQL.
            if (!name.isEmpty()) where += u" AND ("_s + name + u" IN (-1,"_s + defaults.Value(name) + u") )"_s;
        }
    }
    if (!group.isEmpty()) where += u" AND GRUPKOD = "_s + QuotedSQLStr(group);
    if (!key.isEmpty()) where += u" AND ANAHTAR = "_s + QuotedSQLStr(key);
    return where;
}

bool IsWebDesktopStyle() { return ThreadSession && ReadPrgParamFlag(u"INTERNAL_DESKTOP"_s, u"DESKTOP_WEB_STYLE"_s); }

// The web style wins: while it is on, the window parameter isn't read at all.
bool UseAppWindowStyle() {
    return ThreadSession && !IsWebDesktopStyle() && ReadPrgParamFlag(u"INTERNAL_DESKTOP"_s, u"WS_EX_APPWINDOW"_s);
}

bool IsAdminShiftDown() {
    return ThreadSession && ThreadSession->AdminMi() &&
           QGuiApplication::queryKeyboardModifiers().testFlag(Qt::ControlModifier);
}

// An installation without the setting has no development customer, even if the session's customer
// number is empty too.
bool IsDevelopmentCustomer() {
    const QString customer = InstallationSetting(u"GelistirmeMusteriNo");
    return ThreadSession && !customer.isEmpty() && ThreadSession->CustomerId() == customer;
}

// A port that is not set, or that ParseInt can't read, gives the default.
int GetNotificationPort() {
    constexpr int defaultPort = 2024;
    // The group is stored with this misspelling.
    return int(ParseInt(ReadPrgParamText(u"NOTIFICATON"_s, u"PORT"_s)).value_or(defaultPort));
}

// The parameter comes first, then the single-sign-on address if its function is set, and last the
// name of the database's server. An Exception from the second step leads to the third.
QString GetNotificationHost() {
    if (ReadPrgParamFlag(u"NOTIFICATION"_s, u"HOST"_s)) return ReadPrgParamText(u"NOTIFICATION"_s, u"HOST"_s);
    try {
        if (SsoRestAddress) return SsoRestAddress().section(u':', 0, 0).remove(u"//"_s).toUpper();
    } catch (const Exception&) {
        // Without the single-sign-on service, the notifications come from the database's server.
    }
    return Session().ServerName();
}

bool IsMuhEnteg() { return Session().MuhEnteg(); }
bool IsMuhCevrimIci() { return Session().MuhCevrimIci(); }
bool IsMuhTersKayit() { return Session().MuhTersKayit(); }
bool IsProductId(int id) { return Session().ZelvarPrgId() == id; }

// Restoring must be allowed in general by the cached parameter table before the database is asked
// about the module. If that table can't be read, the answer is no.
bool CanRestoreDeleted(int moduleNo, int programNo) {
    constexpr int deletedRecordParameters = 51;
    const TDataSet* parameters = CachedParameters(deletedRecordParameters);
    if (!parameters || parameters->FieldByName(u"GERI_ALINABILSIN")->AsString() != u"E") return false;

    const TDataBaseType kind = Session().DataBaseType();
    QString sql = u"SELECT\r\n"_s;
    // One row is enough. SQL Server limits the rows at the start of the statement, Oracle with a
    // condition at its end, so the text is put together in this order.
    if (kind == dtMsSQL) sql += u"TOP 1\r\n"_s;
    sql +=
        Sql(u"PROGRAM_NO FROM SILINENKAYITLARPARAM\r\n LEFT JOIN SILINENKAYITLAR_BELGETIPI ON (MODUL_NO = %1) "
            "\r\nWHERE AKTIF=%2",
            moduleNo, u"E");
    // A negative number adds no condition, so a row of any program will do.
    if (programNo >= 0) sql += u" AND PROGRAM_NO="_s + QString::number(programNo);
    if (kind == dtOracle) sql += u" AND ROWNUM=1"_s;
    const auto row = SelectRows(sql);
    return !row->IsEmpty() && row->FieldByName(u"PROGRAM_NO")->AsInteger() > 0;
}

QString GetDefaultKasaCode() {
    const QString none = u"00"_s;
    if (Session().ZelvarPrg() != npProf) return none;
    const QString branch = QString::number(Session().TblWhrFNValue().ToInt());
    // Oracle numbers the rows before it sorts them. The sort therefore has to be in the inner
    // SELECT, or ROWNUM would pick an arbitrary cash box instead of the one with the lowest code.
    const auto row =
        SelectRows(Session().DataBaseType() == dtMsSQL
                       ? u"select top(1) ksmas_kod From KasaMas \r\nwhere sube_kodu = "_s + branch +
                             u"\r\n order by ksmas_kod asc "_s
                       : u"SELECT * FROM (select ksmas_kod from kasamas \r\n where sube_kodu = "_s + branch +
                             u"\r\n ORDER BY ksmas_kod) kasamas2 \r\n WHERE rownum <= 1 ORDER BY rownum"_s);
    return row->IsEmpty() ? none : row->FieldByName(u"ksmas_kod")->AsString();
}

int GetUserSsoId() {
    // In the payroll, another company may have the same user number for somebody else. So the row of the session's own
    // company comes first.
    const QString ownFirst = Session().TblWhrFN() == u"ISYERI"
                                 ? u" ORDER BY CASE WHEN"_s + Session().WhereXValue() + u"THEN 0 ELSE 1 END"_s
                                 : QString();
    const auto row = SelectRows(u"select SSOUSERID from REHKULLANP where  KULLANICI_NO="_s +
                                QuotedSQLStr(QString::number(Session().Zelvar_User())) + ownFirst);
    return row->IsEmpty() ? -1 : int(row->FieldByName(u"SSOUSERID")->AsInteger());
}
