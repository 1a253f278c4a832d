#pragma once

#include <functional>
#include <memory>
#include <nlohmann/json_fwd.hpp>

#include "framework/reports/navigator/web_navigator_report_object.h"
#include "platform/data/field_type.h"
#include "platform/web/http_client.h"

class TClientDataSet;

struct TWebConnectionInfo {
    QString baseUrl, username, password, language, currentDbName;
    QString HeaderStr;  // the user's number on the server and whether he is an administrator: "17:false"
};
TWebConnectionInfo GetWebConnectionInfo();
QString GetReportServerAddress();

struct TWebFieldInfo {
    QString fieldName;
    TFieldType fieldType;
    QString displayName;  // caption; "#" and the name for a field without one
    int size = 0;
    int displayWidth = 0;
};
using TWebFields = std::vector<TWebFieldInfo>;
enum TApiQueryInfo { tWebFolder, tWebReport };

// The connection to the report server. Requests don't raise errors: if one fails, it returns false and LastError has
// the reason. An answer with status 200 can contain a failure, too.
class TWebNavigatorClient {
public:
    explicit TWebNavigatorClient(TWebConnectionInfo connection) : connection_(std::move(connection)) {}
    static std::unique_ptr<TWebNavigatorClient> GetNewClient();  // for the session's user
    ~TWebNavigatorClient() { LogOut(); }
    TWebNavigatorClient(const TWebNavigatorClient&) = delete;

    static inline std::chrono::milliseconds TimeLimit = HttpRequest().TimeLimit;
    const QString& Token() const { return token_; }
    const QString& LastError() const { return lastError_; }

    bool Login();
    bool LogOut();
    bool isServiceOk();

    // These fill the tables anew, with the fields of ApiFields. A folder whose parent is unknown is left out.
    bool GetWebFolders(TClientDataSet& table);
    bool GetWebFolders(std::vector<int>& ids);
    bool AddWebFolder(int parentId, const QString& name);
    bool GetWebReports(TClientDataSet& table);
    bool GetWebReports(int folderId, TClientDataSet& table);
    static TWebFields ApiFields(TApiQueryInfo info);
    static void InitDataSet(TClientDataSet& table, const TWebFields& fields);

    bool GetWebReportInfo(int id, nlohmann::ordered_json& report);
    bool CreateWebReport(const TWebNavigatorReportObject& report, int& createdId);
    int GetLastCreatedReportId(int folderId, const QString& creator, const QString& name);  // 0 for none
    bool SendWebReportData(int id, const nlohmann::ordered_json& data);
    bool DeleteWebReport(int id);
    void OpenWebReport(int id) const;  // opens it in the browser; raises a warning for an invalid web address

private:
    using DataHandler = std::function<void(const nlohmann::ordered_json&)>;

    HttpRequest Request(const QString& method, const QString& path, bool withToken = true) const;
    // Passes the data of the answer to `handleData`. If a member is missing in the data, the request has failed.
    bool SendRequest(const HttpRequest& request, const DataHandler& handleData = {});
    bool Post(const QString& path, const QString& body, const DataHandler& handleData = {});
    bool ReadPages(const QString& path, const DataHandler& handlePage);
    bool ReadFolders(const DataHandler& handleData);
    bool ReadReports(int folderId, const DataHandler& handleData);

    TWebConnectionInfo connection_;
    QString token_, expiresIn_, lastError_;
};
