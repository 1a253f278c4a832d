/*
 * Exchanges approvals with the approval service as JSON. An approval passes itself to its own
 * controller, whose Post serializes it, sends it, unwraps the response and reads the returned
 * approval from the response's data. The address comes from the settings of the current database
 * or, if they hold no public URL, from the server the session had when the approval was created.
 * Post does not ask isEnabled, so that check is left to the callers.
 */
#include "framework/messaging/workflow/online_approval.h"

#include <mutex>

#include "framework/data/sql.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/session_data.h"
#include "framework/foundation/thread_session.h"
#include "framework/messaging/rest/y_rest_client.h"
#include "framework/messaging/service_access.h"
#include "framework/messaging/workflow/work_path.h"

namespace {

constexpr int GeneralParameters = 17;

int NumberOf(const Json& object, const char* name) { return JsonMemberText(object, name).toInt(); }

}  // namespace

Json TErpFilter::ToJson() const {
    return {{"TableName", TableName}, {"ColumnName", ColumnName}, {"WhereStr", WhereStr}};
}

QString TErpFilter::Serialize() const { return JsonText(ToJson()); }

TErpFilter TErpFilter::Deserialize(const QString& text) {
    const Json json = ParseJson(text);
    // The values are assigned by position, so they must follow the field order of the struct. As
    // all three are strings, the compiler would not notice a swap.
    return {JsonMemberText(json, "TableName"), JsonMemberText(json, "ColumnName"), JsonMemberText(json, "WhereStr")};
}

// Company, branch and server are taken from the session at this moment and don't follow later
// changes. Deserialize starts from here too, which gives a returned approval a working controller
// although the JSON holds none.
TOnlineApproval::TOnlineApproval()
    : COMPANY(Session().DataBaseName()),
      BRANCHCODE(WorkflowBranch()),
      OnlineApprovalController(Session().ServerName(), ServicePort()) {}

bool TOnlineApproval::isEnabled() {
    // Both switches must be on: the setting of the database and the parameter of the suite.
    // Missing parameters count as off.
    if (!TOnlineApprovalGlobalSettings::Instance().Acitve) return false;
    const TDataSet* parameters = CachedParameters(GeneralParameters);
    return parameters && parameters->FieldByName(u"ONLINE_ONAY_SISTEMI")->AsString() == u"E";
}

Json TOnlineApproval::ToJson() const {
    // The enums are sent as numbers, for example 2 for WorkFlow_Approval, so their order in the
    // declaration is part of the format.
    Json json = {{"ID", ID},
                 {"COMPANY", COMPANY},
                 {"BRANCHCODE", BRANCHCODE},
                 {"CEVAP_IP", CEVAP_IP},
                 {"HostUri", HostUri},
                 {"RedLink", RedLink},
                 {"ApproveLink", ApproveLink},
                 {"PARENT_ID", PARENT_ID},
                 {"USERID", USERID},
                 {"ISLEM_TIPI", int(ISLEM_TIPI)},
                 {"DURUM", int(DURUM)}};
    // A date that was not set is left out altogether, so the service does not receive
    // NoServiceDate as if it were a real moment.
    if (KAYITTARIHI > NoServiceDate) json["KAYITTARIHI"] = FormatServiceMoment(KAYITTARIHI);
    if (CEVAPTARIHI > NoServiceDate) json["CEVAPTARIHI"] = FormatServiceMoment(CEVAPTARIHI);
    json["ERPFilter"] = ERPFilter.ToJson();
    return json;
}

QString TOnlineApproval::Serialize() const { return JsonText(ToJson()); }

TOnlineApproval TOnlineApproval::Deserialize(const QString& text) {
    const Json json = ParseJson(text);
    // Valid JSON can also be an array, a plain value or null. These are refused so that they don't
    // pass for an approval full of defaults.
    if (!json.is_object())
        throw EConvertError(
            u"Onay bilgisi alınamadı: onay servisinin yanıtı anlaşılamadı. Sistem yöneticinize başvurunuz."_s);
    TOnlineApproval approval;
    approval.ID = NumberOf(json, "ID");
    approval.COMPANY = JsonMemberText(json, "COMPANY");
    approval.BRANCHCODE = NumberOf(json, "BRANCHCODE");
    approval.CEVAP_IP = JsonMemberText(json, "CEVAP_IP");
    approval.HostUri = JsonMemberText(json, "HostUri");
    approval.RedLink = JsonMemberText(json, "RedLink");
    approval.ApproveLink = JsonMemberText(json, "ApproveLink");
    // Limits the number to the declared values before the cast: 7 becomes 2 and -1 becomes 0.
    approval.ISLEM_TIPI =
        TApprovalType(std::clamp<int>(NumberOf(json, "ISLEM_TIPI"), KVKK_approval, WorkFlow_Approval));
    approval.PARENT_ID = NumberOf(json, "PARENT_ID");
    approval.KAYITTARIHI = ParseServiceMoment(JsonMemberText(json, "KAYITTARIHI"));
    approval.CEVAPTARIHI = ParseServiceMoment(JsonMemberText(json, "CEVAPTARIHI"));
    // The filter is nested as an object, so it is turned back into text for TErpFilter, which
    // parses text.
    approval.ERPFilter = TErpFilter::Deserialize(JsonText(JsonMember<Json>(json, "ERPFilter")));
    approval.USERID = NumberOf(json, "USERID");
    return approval;
}

TOnlineApprovalResponse TOnlineApprovalResponse::Deserialize(const QString& text) {
    const Json json = ParseJson(text);
    // Only a JSON true counts as success; the number 1 or the text "true" does not. Data stays
    // text because Post expects one object in it and GetAll an array.
    return {JsonMember<Json>(json, "IsSuccessful") == true, JsonMemberText(json, "ErrorDesc"),
            JsonMemberText(json, "ErrorCode"), JsonText(JsonMember<Json>(json, "Data"))};
}

// Returns a copy made under the lock, so a caller's settings don't change when another thread
// switches the database.
TOnlineApprovalGlobalSettings TOnlineApprovalGlobalSettings::Instance() {
    static std::mutex mutex;
    static std::optional<QString> database;
    static TOnlineApprovalGlobalSettings settings;
    const std::lock_guard lock(mutex);
    // The empty optional differs from every name, so the first call reads the table. A row changed
    // later is noticed only after the session's database has changed.
    if (database != Session().DataBaseName()) {
        TXQuery row(nullptr);
        // Cleared first, so a database without a row counts as inactive and does not inherit the
        // values of the previous one.
        settings = {};
        if (row.RecSQL(u"SELECT * FROM TBLONLINEONAYSETTING"_s))
            settings = {row.FieldByName(u"ACTIVE")->AsInteger() > 0, row.FieldByName(u"ONLINEURL")->AsString()};
        database = Session().DataBaseName();
    }
    return settings;
}

// The service expects the two slashes.
QString TOnlineApprovalController::Address(const QString& operation) const {
    const QString publicUrl = TOnlineApprovalGlobalSettings::Instance().PublicUrl;
    return (publicUrl.isEmpty() ? ServiceAddress(fhost, Fport) : publicUrl) + u"/api/Approval//"_s + operation;
}

std::optional<TOnlineApproval> TOnlineApprovalController::Post(const QString& operation,
                                                               const TOnlineApproval& approval) const {
    const YRestClient::Answer answer =
        YRestClient().POST2JSON(Address(operation), approval.Serialize(), TrustedKeyHeader());
    if (!answer) return std::nullopt;
    const auto response = TOnlineApprovalResponse::Deserialize(JsonText(*answer));
    // A refusal carries the service's own text to the caller, whereas the empty result above only
    // says that no usable answer came.
    if (!response.IsSuccess) throw Exception(u"Error : "_s + response.ErrorDescription);
    return TOnlineApproval::Deserialize(response.Data);
}

std::optional<TOnlineApproval> TOnlineApprovalController::Generate(const TOnlineApproval& approval) const {
    return Post(u"Generate"_s, approval);
}

std::optional<TOnlineApproval> TOnlineApprovalController::UpdateLink(const TOnlineApproval& approval) const {
    return Post(u"UpdateLink"_s, approval);
}

std::optional<std::vector<TOnlineApproval>> TOnlineApprovalController::GetAll() const {
    const YRestClient::Answer answer = YRestClient().GET2JSON(Address(u"All"_s), TrustedKeyHeader());
    if (!answer) return std::nullopt;
    const auto response = TOnlineApprovalResponse::Deserialize(JsonText(*answer));
    const Json data = ParseJson(response.Data);
    // A refusal gives nothing here instead of an exception. One element that is no object discards
    // the whole list, since Deserialize would throw on it; an empty array is valid and gives an
    // empty list.
    if (!response.IsSuccess || !data.is_array() || !std::ranges::all_of(data, &Json::is_object)) return std::nullopt;
    std::vector<TOnlineApproval> approvals;
    for (const Json& approval : data) approvals.push_back(TOnlineApproval::Deserialize(JsonText(approval)));
    return approvals;
}
