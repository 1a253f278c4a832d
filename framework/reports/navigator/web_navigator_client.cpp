/*
 * Calls the web API of the report server for logins, folders and reports. Request builds a call
 * and SendRequest sends it, unpacks the JSON envelope and hands its "data" to a handler; ReadPages
 * repeats this for long lists. Login has to succeed first, because it stores the token that the
 * later calls carry. Functions that go through SendRequest report failure by returning false or an
 * empty result and leave the reason in lastError_.
 */
#include "framework/reports/navigator/web_navigator_client.h"

#include <QUrl>
#include <set>

#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/secrets.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/shell.h"
#include "framework/foundation/thread_session.h"
#include "platform/data/client_dataset.h"
#include "platform/services/json.h"

namespace {

constexpr int Ok = 200;
const QString UnknownError = u"Bilinmeyen Bir Hata Oluştu"_s;

// Builds the message, an empty line and a numbered list: the errors "a" and "b" become "1: a" and
// "2: b". An error that is not a text is shown as JSON.
QString ErrorTextOf(const Json& envelope) {
    QString text = JsonMemberText(envelope, "message") + u"\r\r"_s;
    for (int number = 1; const Json& error : JsonMember<Json>(envelope, "errors"))
        text += u"%1: %2\r"_s.arg(number++).arg(error.is_string() ? error.get<QString>() : JsonText(error));
    // Trimming serves only the test, since the text is never empty: it contains at least the two
    // line breaks.
    return text.trimmed().isEmpty() ? UnknownError : text;
}

const Json& ItemsOf(const Json& page) {
    const Json& items = page.at("items");
    // A page without a list counts as an error, so that it is not mistaken for an empty page.
    if (!items.is_array()) throw EConvertError(UnknownError);
    return items;
}

void OpenEmptyTable(TClientDataSet& table, TApiQueryInfo info) {
    TWebNavigatorClient::InitDataSet(table, TWebNavigatorClient::ApiFields(info));
}

void AddRow(TClientDataSet& table, const Json& item) {
    table.Append();
    for (TField* field : table.Fields()) {
        // The field names of the table are also the member names in the JSON, so a renamed field
        // would no longer find its value.
        const QString text = JsonMemberText(item, field->FieldName.toLatin1().constData());
        if (field->DataType == ftBoolean)
            field->SetAsBoolean(text == u"true");
        else if (field->DataType != ftDateTime)
            field->SetAsString(text);
        else if (const auto time = ReadNavigatorTime(text))
            field->SetAsDateTime(*time);
    }
    table.Post();
}

QString PathOfReport(int id) { return u"/api/WebReports/%1"_s.arg(id); }
QString PathOfReports(int folderId) { return u"/api/WebFolders/%1/Reports"_s.arg(folderId); }

}  // namespace

QString GetReportServerAddress() { return ReadPrgParamText(u"RAPOR"_s, u"WEBNAVIGATORURL"_s); }

TWebConnectionInfo GetWebConnectionInfo() {
    const TBasisClass& session = Session();
    return {.baseUrl = GetReportServerAddress(),
            .username = session.Zelvar_User_Name(),
            .language = session.Zelvar_Dil() != 0 ? u"ENUS"_s : u"TRTR"_s,
            .currentDbName = session.DataBaseName(),
            .HeaderStr = QString::number(GetUserSsoId()) + (session.AdminMi() ? u":true"_s : u":false"_s)};
}

std::unique_ptr<TWebNavigatorClient> TWebNavigatorClient::GetNewClient() {
    return std::make_unique<TWebNavigatorClient>(GetWebConnectionInfo());
}

// --- Requests ---

HttpRequest TWebNavigatorClient::Request(const QString& method, const QString& path, bool withToken) const {
    QString base = connection_.baseUrl.trimmed();
    // The paths begin with a slash, so one at the end of the base address would be doubled.
    if (base.endsWith(u'/')) base.chop(1);
    HttpRequest request{.Method = method, .Address = base + path};
    request.Headers = {u"Accept: application/json"_s, u"Content-Type: application/json"_s};
    // The login and the health check go without this header, as they need no token.
    if (withToken) request.Headers += u"Authorization: Bearer "_s + token_;
    request.TimeLimit = TimeLimit;
    return request;
}

bool TWebNavigatorClient::SendRequest(const HttpRequest& request, const DataHandler& handleData) {
    // Set in advance, so that each failure below without a text of its own leaves this one. It is
    // cleared only after the handler has finished.
    lastError_ = UnknownError;
    if (connection_.baseUrl.trimmed().isEmpty()) {
        lastError_ =
            u"Rapor sunucusunun adresi tanımlı değil. Sistem yöneticinize başvurunuz (özel parametre RAPOR, "
            "WEBNAVIGATORURL)."_s;
        return false;
    }
    try {
        const HttpResponse response = SendHttp(request);
        const Json envelope = Json::parse(response.Body.begin(), response.Body.end());
        // Checked before the status, because a refusal with an error status may still carry
        // messages that are worth showing.
        if (!JsonMember<bool>(envelope, "succeeded")) {
            lastError_ = ErrorTextOf(envelope);
            return false;
        }
        if (response.Status != Ok) return false;
        // "data" is required only if there is a handler, so calls such as a deletion succeed
        // without it.
        if (handleData) handleData(envelope.at("data"));
    } catch (const std::exception&) {
        // Covers the transfer, the parsing, missing members and the handler itself. What the
        // handler did before the exception, such as adding rows, is not undone.
        return false;
    }
    lastError_.clear();
    return true;
}

bool TWebNavigatorClient::Post(const QString& path, const QString& body, const DataHandler& handleData) {
    HttpRequest request = Request(u"POST"_s, path);
    request.Body = body.toUtf8();
    return SendRequest(request, handleData);
}

// Fetches page after page until the server reports the last one. The query is appended directly,
// so `path` has to end with "?" or "&". Sorting by id gives the pages a fixed order, so that
// records do not move between them.
bool TWebNavigatorClient::ReadPages(const QString& path, const DataHandler& handlePage) {
    constexpr int mostPages = 1000;  // in case the server never reports a last page
    bool hasNext = true;
    for (int page = 1; hasNext && page <= mostPages; ++page) {
        const auto handleData = [&](const Json& data) {
            handlePage(data);
            hasNext = JsonMember<bool>(data, "hasNextPage");
        };
        if (!SendRequest(Request(u"GET"_s, path + u"sort=id&page=%1&pageSize=1000"_s.arg(page)), handleData))
            return false;
    }
    // Stopping at the limit while more pages remain is a failure, even though each request
    // succeeded; otherwise a cut list would pass for a complete one.
    if (hasNext) lastError_ = UnknownError;
    return !hasNext;
}

// --- The login ---

bool TWebNavigatorClient::Login() {
    // Sent without a token, because this call is the one that obtains it.
    HttpRequest request = Request(u"POST"_s, u"/api/Auth/Token"_s, false);
    if (!connection_.HeaderStr.isEmpty()) request.Headers += u"X-ZELVAR-USER: "_s + connection_.HeaderStr;
    request.Body = JsonText({{"username", connection_.username},
                             {"password", connection_.password},
                             {"language", connection_.language},
                             {"companies", Json::array({connection_.currentDbName})}})
                       .toUtf8();
    return SendRequest(request, [this](const Json& data) {
        // An answer without this member throws here, and SendRequest then reports the login as
        // failed.
        token_ = data.at("accessToken").get<QString>();
        expiresIn_ = JsonMemberText(data, "expiresIn");
        HideInTraces(token_);
    });
}

bool TWebNavigatorClient::LogOut() try {
    // Without a token there is nothing to revoke.
    if (token_.isEmpty()) return true;
    const HttpRequest request = Request(u"POST"_s, u"/api/Auth/Token/Revoke"_s);
    // The request was built first because it carries the token. The token is dropped before
    // sending, so it is gone even if the server cannot be reached.
    token_.clear();
    return SendHttp(request).Status == Ok;
} catch (const EWebError&) {
    return false;
}

// Checks only the status, because this answer may not be in the usual JSON format.
bool TWebNavigatorClient::isServiceOk() {
    try {
        lastError_.clear();
        if (SendHttp(Request(u"GET"_s, u"/api/Health"_s, false)).Status == Ok) return true;
    } catch (const EWebError&) {
    }
    // Reached after a wrong status as well as after an exception.
    lastError_ = UnknownError;
    return false;
}

// --- Folders ---

bool TWebNavigatorClient::ReadFolders(const DataHandler& handleData) {
    // Holds the folders accepted so far, over all pages, starting with the root -1.
    std::set<int> known = {-1};
    return ReadPages(u"/api/WebFolders?showEmptyFolders=true&"_s, [&](const Json& page) {
        for (const Json& folder : ItemsOf(page)) {
            const int id = folder.at("id");
            // Skips a folder whose parent has not been accepted. If 7 is missing, folder 9 below
            // it is left out, and so is everything below 9. Parents therefore come before their
            // subfolders, as TfrmNavigatorFolder::ShowFolders needs it.
            if (id != -1 && !known.contains(JsonMember<int>(folder, "parentId"))) continue;
            known.insert(id);
            handleData(folder);
        }
    });
}

bool TWebNavigatorClient::GetWebFolders(TClientDataSet& table) {
    // The table is emptied first, so after a failure it holds no old rows, but perhaps a part of
    // the new ones.
    OpenEmptyTable(table, tWebFolder);
    return ReadFolders([&table](const Json& folder) { AddRow(table, folder); });
}

bool TWebNavigatorClient::GetWebFolders(std::vector<int>& ids) {
    ids.clear();
    return ReadFolders([&ids](const Json& folder) { ids.push_back(folder["id"]); });
}

bool TWebNavigatorClient::AddWebFolder(int parentId, const QString& name) {
    return Post(u"/api/WebFolders"_s, JsonText({{"parentId", parentId}, {"name", name}}));
}

TWebFields TWebNavigatorClient::ApiFields(TApiQueryInfo info) {
    if (info == tWebFolder)
        return {{"id", ftInteger, "#id"},
                {"parentId", ftInteger, "#parentId"},
                {"name", ftString, "Klasör", 255, 160},
                {"reportCount", ftInteger, "#reportCount"}};
    return {{"id", ftInteger, "#id"},
            {"folderId", ftInteger, "#folderId"},
            {"folderParentId", ftInteger, "#folderParentId"},
            {"name", ftString, "Web Rapor Adı", 100, 140},
            {"folderName", ftString, "Klasör", 255, 160},
            {"syncDate", ftDateTime, "Senkronizasyon Tarihi", 0, 100},
            {"lastUpdDate", ftDateTime, "Son Güncelleme Tarihi", 0, 100},
            {"reportType", ftString, "Rapor Türü", 100, 90},
            {"favorite", ftBoolean, "#favorite"},
            {"createdBy", ftString, "Oluşturan", 255, 100}};
}

void TWebNavigatorClient::InitDataSet(TClientDataSet& table, const TWebFields& fields) {
    // The definitions can be replaced only while the table is closed. Labels and widths follow
    // after Open, when the fields exist.
    table.Close();
    table.FieldDefs.clear();
    for (const TWebFieldInfo& field : fields) table.FieldDefs.push_back({field.fieldName, field.fieldType, field.size});
    table.Open();
    for (const TWebFieldInfo& field : fields) {
        table.FieldByName(field.fieldName)->SetDisplayLabel(field.displayName);
        // A width of 0 keeps the default width.
        if (field.displayWidth > 0) table.FieldByName(field.fieldName)->SetDisplayWidth(field.displayWidth);
    }
}

// --- Reports ---

bool TWebNavigatorClient::ReadReports(int folderId, const DataHandler& handleData) {
    return ReadPages(PathOfReports(folderId) + u'?', [&handleData](const Json& page) {
        // Here the items lie one level deeper than those of the folders, under "reports".
        for (const Json& report : ItemsOf(page.at("reports"))) handleData(report);
    });
}

bool TWebNavigatorClient::GetWebReports(int folderId, TClientDataSet& table) {
    OpenEmptyTable(table, tWebReport);
    return ReadReports(folderId, [&table](const Json& report) { AddRow(table, report); });
}

bool TWebNavigatorClient::GetWebReports(TClientDataSet& table) {
    OpenEmptyTable(table, tWebReport);
    std::vector<int> folders;
    std::set<int> listed;
    const auto handleData = [&](const Json& report) {
        // A report that the server returns for two folders gets one row, because insert refuses
        // its number the second time.
        if (listed.insert(report.at("id").get<int>()).second) AddRow(table, report);
    };
    // Reads the folder numbers first, then the reports of each folder. The first failure ends the
    // search, and the rows read until then stay in the table.
    return GetWebFolders(folders) &&
           std::ranges::all_of(folders, [&](int folder) { return ReadReports(folder, handleData); });
}

bool TWebNavigatorClient::GetWebReportInfo(int id, Json& report) {
    return SendRequest(Request(u"GET"_s, PathOfReport(id)), [&report](const Json& data) { report = data; });
}

bool TWebNavigatorClient::CreateWebReport(const TWebNavigatorReportObject& report, int& createdId) {
    createdId = 0;
    return Post(u"/api/WebReports"_s, report.Serialize(), [&createdId](const Json& data) {
        // The server's number is accepted as a text or as a number: "17" and 17 both give 17.
        // Until then createdId stays 0.
        createdId = data.is_string() ? int(TextToIntStrict(data.get<QString>())) : data.get<int>();
    });
}

int TWebNavigatorClient::GetLastCreatedReportId(int folderId, const QString& creator, const QString& name) {
    const auto equal = [](const char* field, const QString& value) {
        return Json{{"Field", field}, {"Operand", "Equal"}, {"Value", value}};
    };
    const QByteArray filters =
        QUrl::toPercentEncoding(JsonText(Json::array({equal("createdBy", creator), equal("name", name)})));
    int id = 0;
    // Sorted by descending id, so the first item is the newest match. The result is 0 both if
    // nothing matches and if the request fails; lastError_ tells the two apart.
    SendRequest(Request(u"GET"_s, PathOfReports(folderId) + u"?sort=-id&filters="_s + QString::fromLatin1(filters)),
                [&id](const Json& data) {
                    if (const Json& items = ItemsOf(data.at("reports")); !items.empty()) id = items[0].at("id");
                });
    return id;
}

bool TWebNavigatorClient::SendWebReportData(int id, const Json& data) {
    return Post(PathOfReport(id) + u"/Data"_s, JsonText(data));
}

// No handler is given, so the answer needs no "data".
bool TWebNavigatorClient::DeleteWebReport(int id) { return SendRequest(Request(u"DELETE"_s, PathOfReport(id))); }

void TWebNavigatorClient::OpenWebReport(int id) const {
    const QString address = connection_.baseUrl + u"reports/view/"_s + QString::number(id);
    // The address is built from a setting and goes to the shell, which also opens things other
    // than web pages. An empty setting is refused here too, because the address then has no
    // scheme.
    if (const QString scheme = QUrl(address).scheme(); scheme != u"http" && scheme != u"https")
        RaiseWarning(u"Rapor açılamadı: rapor sunucusunun adresi geçersiz. Sistem yöneticinize başvurunuz."_s);
    OpenDocument(u"OPEN"_s, address);
}
