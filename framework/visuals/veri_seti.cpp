/*
 * Holds the definition of a data set and fetches its rows. Load reads the definition from a
 * database row and prepares the chosen source: the company database, an external SQL server, a
 * REST service or a web page. Refresh then runs that source and copies the rows that pass the
 * filters into Dataset, so Load has to come first. The rights methods decide by user, branch and
 * the names in the query, while Refresh itself relies on YetkiVar.
 */
#include "framework/visuals/veri_seti.h"

#include <QRegularExpression>

#include "framework/data/connection_helpers.h"
#include "framework/data/session_branch.h"
#include "framework/data/sql.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/scramblers.h"
#include "framework/foundation/secrets.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/thread_session.h"
#include "framework/visuals/row_filter.h"
#include "framework/visuals/stored_query.h"
#include "platform/runtime/clock.h"

namespace {

// Returns all words that could be the name of a view. A base table also counts as the view that is based on it.
QStringList FindPossibleViewNames(const QString& query) {
    // Keywords and words inside strings are taken too. Extra names can only lead to a refusal,
    // since a match in TBLVIEWHAK forbids the query.
    static const QRegularExpression word(u"\\w+"_s, QRegularExpression::UseUnicodePropertiesOption);
    QStringList names;
    for (const QRegularExpressionMatch& match : word.globalMatch(query)) {
        const QString name = UpperAscii(match.captured());
        names.append(name);
        // "from [tblsicil]" gives TBLSICIL and SICIL, so a ban on the view SICIL also covers its
        // table.
        if (name.startsWith(u"TBL")) names.append(name.sliced(3));
    }
    names.removeDuplicates();
    return names;
}

}  // namespace

// Changes the text in place, in the direction given by scramble. A key other than 0 is refused.
void ScrambleDataSetPassword(QString& text, bool scramble, int key) {
    if (key != 0) RaiseWarning(u"Zelvar Güvenlik Hatası!"_s);
    text = ScrambleTextDir(text, scramble, key);
}

QString BuildSqlOleDbConnectionString(const QString& database, const QString& password, const QString& user,
                                      const QString& server) {
    // Without a server name, the connection would open a file of the embedded database.
    if (server.isEmpty()) RaiseWarning(u"Veri setinin sunucu adresi girilmemiş. Sistem yöneticinize başvurunuz."_s);
    // The connection object only serves to build the string; it is not opened here.
    TADOConnection connection;
    ConfigureDBXConnection(
        u"{DONTCONVERT}"_s, false, connection,
        {.DBType = dtMsSQL, .DBName = database, .DBHostName = server, .DBUserName = user, .DBPassWord = password});
    return connection.ConnectionString;
}

// Expects "name||value--" for each header. The piece after the last "--" is dropped, so of
// "A||1--B||2--C||3" only A and B are added. An empty text still splits into one piece, so
// removeLast has something to remove.
void AddRestHeaders(const QString& headers, TYRClient& client) {
    QStringList pairs = headers.split(u"--"_s);
    pairs.removeLast();
    // The value is everything after the first "||" and may contain that separator itself.
    for (const QString& pair : pairs) client.AddToHeader(pair.section(u"||"_s, 0, 0), pair.section(u"||"_s, 1));
}

void TVeriSeti::Load(int id, const TDataSet& row) {
    INCKEYNO = id;
    const auto text = [&](QStringView column) { return row.FieldByName(column)->AsString(); };
    KOD = text(u"VERIKOD");
    ACK = text(u"ACIKLAMA");
    // Keeps a stored number outside the known sources within the range of the enumeration.
    VERIKAYNAGI = TVeriKaynagi(std::clamp<qint64>(row.FieldByName(u"VERIKAYNAGI")->AsInteger(), vkZelvar, vkWebPage));
    switch (VERIKAYNAGI) {
        case vkZelvar: SQLConn.Sorgu = text(u"VTSORGU"); break;
        case vkMSSQL:
            // The values are assigned by position: server, user, password, database, query.
            SQLConn = {text(u"VTSUNUCUADRESI"), text(u"VTKULADI"), text(u"VTSUNUCUSIFRE"), text(u"VTADI"),
                       text(u"VTSORGU")};
            // The password is stored scrambled. It has to be turned back before HideInTraces,
            // which needs the text as it is really used.
            ScrambleDataSetPassword(SQLConn.Passw, false);
            HideInTraces(SQLConn.Passw);
            break;
        case vkREST: LoadRestClient(row); break;
        case vkWebPage: WebAddress = text(u"RCURL"); break;
    }
}

void TVeriSeti::LoadRestClient(const TDataSet& row) {
    const auto text = [&](QStringView column) { return row.FieldByName(column)->AsString(); };
    RESTCLIENT = std::make_unique<TYRClient>();
    TYRClient& client = *RESTCLIENT;
    client.RequestMethod = TRESTRequestMethod(row.FieldByName(u"RCMETHOD")->AsInteger());
    client.BaseUrl = text(u"RCURL");
    int number = 0;
    // The order of this list gives the column number, from RCSTRPRM1 to RCSTRPRM6.
    for (QString* const parameter : {&client.StrParam1, &client.StrParam2, &client.StrParam3, &client.StrParam4,
                                     &client.StrParam5, &client.StrParam6})
        *parameter = text(QString(u"RCSTRPRM"_s + QString::number(++number)));
    client.SetAuthorizationMethod(TAuthorizationMethod(row.FieldByName(u"RCAUTHMETHOD")->AsInteger()));
    client.RootElement = text(u"RCROOT");
    AddRestHeaders(text(u"RCHEADER"), client);
}

// --- Rights ---

bool TVeriSeti::CustomWidgetHakKontrol() const {
    // An administrator skips both checks. For others the report right comes first, so the table of
    // views is not queried without it.
    return Session().AdminMi() || (CustomWidgetSerbestRaporHakKontrol() &&
                                   CustomWidgetViewHakKontrol(SessionBranch::Read().Code, GetUserSsoId(),
                                                              FindPossibleViewNames(SQLConn.Sorgu)));
}

// The table lists what is forbidden: one matching row for this branch and user refuses the query,
// and no row allows it.
bool TVeriSeti::CustomWidgetViewHakKontrol(int branch, int ssoUser, const QStringList& views) {
    return ReadNumber(Sql(u"SELECT COUNT(VIEWNAME) KONTROL FROM TBLVIEWHAK WHERE SUBE_KODU=%1 AND KULLANICI_NO=%2 "
                          "AND VIEWNAME IN (%3)",
                          branch, ssoUser, views)) <= 0;
}

bool TVeriSeti::CustomWidgetSerbestRaporHakKontrol() {
    constexpr int reports = 14, freeReports = 108;
    // One of the three rights is enough.
    return std::ranges::any_of(std::array{ViewOperation, InsertOperation, EditOperation}, [](UserOperation operation) {
        return CheckUserRight(reports, freeReports, operation, Today(), false, false, {});
    });
}

// --- Rows ---

void TVeriSeti::Refresh(const QStringList& filters) {
    // The old rows and filter text go first, so a refusal or a failing source does not leave
    // earlier data on display.
    Dataset.Close();
    Filter.clear();
    if (!YetkiVar) RaiseWarning(u"Bu veri setini görme yetkiniz yok: "_s + (ACK.isEmpty() ? KOD : ACK));
    switch (VERIKAYNAGI) {
        case vkZelvar: return FillDataset(StoredQuery(SQLConn.Sorgu).Result(), filters);
        case vkMSSQL: {
            const QString login =
                BuildSqlOleDbConnectionString(SQLConn.DBName, SQLConn.Passw, SQLConn.UName, SQLConn.VTSunucu);
            // The temporary query object lives until the end of this statement, so its result
            // stays usable while FillDataset copies it.
            return FillDataset(StoredQuery(SQLConn.Sorgu, login).Result(), filters);
        }
        case vkREST:
            RESTCLIENT->SendRequest();
            // If the answer gave no table, Dataset simply stays closed.
            if (RESTCLIENT->ClientDataset->Active()) FillDataset(*RESTCLIENT->ClientDataset, filters);
            return;
        case vkWebPage: return;
    }
}

void TVeriSeti::FillDataset(TDataSet& source, const QStringList& filters) {
    // The filter is bound to source and judges the row on which source stands, so Accepts must be
    // called before moving on.
    const RowFilter filter(source, filters);
    Filter = filter.Text();
    Dataset.FieldDefs = source.FieldDefs;
    for (TFieldDef& definition : Dataset.FieldDefs) {
        // The copy must accept empty values and take over numbers that the source generated
        // itself, so both settings are relaxed before Dataset is opened.
        definition.Required = false;
        if (definition.DataType == ftAutoInc) definition.DataType = ftInteger;
    }
    Dataset.Open();
    for (source.First(); !source.Eof(); source.Next()) {
        if (!filter.Accepts()) continue;
        Dataset.Append();
        for (int i = 0; i < source.FieldCount(); ++i) Dataset.Field(i)->SetValue(source.Field(i)->Value());
        Dataset.Post();
    }
    // Appending leaves the cursor on the last row; readers start from the first.
    Dataset.First();
}
