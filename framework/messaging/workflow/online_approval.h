#pragma once

#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <vector>

#include "framework/messaging/service_dates.h"

// The suite's approval service creates two links for a user, to approve or reject a record from a mail, and writes his
// answer into our database.

enum TApprovalType { KVKK_approval, Commincation_Approval, WorkFlow_Approval };
enum class TApprovalStatus { Waiting, Red, Approve };

// The place in the database where the service writes the answer.
struct TErpFilter {
    QString TableName;
    QString ColumnName;
    QString WhereStr;

    nlohmann::ordered_json ToJson() const;
    QString Serialize() const;
    static TErpFilter Deserialize(const QString& text);
};

struct TOnlineApproval;

// Connection errors are raised, and so are refusals of Generate and UpdateLink. An answer that is no JSON gives
// nothing.
class TOnlineApprovalController {
public:
    TOnlineApprovalController(QString host, int port) : fhost(std::move(host)), Fport(port) {}

    std::optional<std::vector<TOnlineApproval>> GetAll() const;
    std::optional<TOnlineApproval> Generate(const TOnlineApproval& approval) const;
    std::optional<TOnlineApproval> UpdateLink(const TOnlineApproval& approval) const;

private:
    QString Address(const QString& operation) const;
    std::optional<TOnlineApproval> Post(const QString& operation, const TOnlineApproval& approval) const;

    QString fhost;
    int Fport;
};

struct TOnlineApproval {
    TOnlineApproval();  // for the session's company and branch

    int ID = -1;
    QString COMPANY;
    int BRANCHCODE = 0;
    TApprovalType ISLEM_TIPI = WorkFlow_Approval;
    TApprovalStatus DURUM = TApprovalStatus::Waiting;
    TDateTime KAYITTARIHI = NoServiceDate;
    TDateTime CEVAPTARIHI = NoServiceDate;
    QString CEVAP_IP;
    int PARENT_ID = 0;
    QString HostUri;
    QString RedLink;
    QString ApproveLink;
    TErpFilter ERPFilter;
    TOnlineApprovalController OnlineApprovalController;
    int USERID = -1;  // the user whose links these are

    static bool isEnabled();
    // Both return the approval as the service answers it, with its number and links.
    std::optional<TOnlineApproval> GenerateLink() const { return OnlineApprovalController.Generate(*this); }
    std::optional<TOnlineApproval> UpdateLink() const { return OnlineApprovalController.UpdateLink(*this); }

    nlohmann::ordered_json ToJson() const;
    QString Serialize() const;
    static TOnlineApproval Deserialize(const QString& text);
};

struct TOnlineApprovalResponse {
    bool IsSuccess = false;
    QString ErrorDescription;
    QString ErrorCode;
    QString Data;  // JSON

    static TOnlineApprovalResponse Deserialize(const QString& text);
};

struct TOnlineApprovalGlobalSettings {
    bool Acitve = false;
    QString PublicUrl;

    static TOnlineApprovalGlobalSettings Instance();  // read again only for another database
};
