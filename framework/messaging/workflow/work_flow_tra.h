#pragma once

#include "framework/messaging/workflow/online_approval.h"
#include "framework/messaging/workflow/work_path.h"

class TXQuery;

// One step of a record on its way to approval: a row of TBLWORKFLOWTRA, and what moves the record on from there.
//
// A step is born waiting. When its user acts, all waiting steps of the record are closed and those of the next order
// are made; when no order is left, the record is approved.
class TWorkFlowTra {
public:
    TWorkFlowTra();  // a step of the session's user, entered now

    QString PATHKODU;
    int ONAYNUMARASI = 0;  // the first step's number, which all steps of one change share
    int MODULNO = 0;
    int PROGRAMNO = 0;
    int INCKEYNO = 0;
    TWFDurum DURUMU = wfDNone;
    TDateTime GIRISZAMANI;
    TDateTime CIKISZAMANI = 0;
    QString ACIKLAMA;
    int KULLANICINO;  // the user who must act, or acts
    int KAPKULLANICINO = 0;
    TWFDBOpType DBOPTYPE = wfOpNone;
    QString ILKACIKLAMA;     // describes the record
    int ONCEKIINCKEYNO = 0;  // key of the step that created this one
    QString WFONTABLES;      // the record's tables, separated by commas
    TWFProcessType WFPROCESSTYPE = wfProNone;
    QString S_YEDEK1;
    QString S_YEDEK2;
    bool RISKONAY = false;
    bool FromZelOpenX = false;                       // the automation server runs this
    std::optional<TOperationalBehavior> OpBehavior;  // if empty, the stored settings are used

    QString FDURUMU() const { return WFDurumLetter(DURUMU); }
    QString FDBOPTYPE() const { return WFDBOpTypeLetter(DBOPTYPE); }
    QString GetUpdInsValue() const;

    // Carries out WFPROCESSTYPE, completely or not at all. Mails a first step unless `mailedAs` is wfProNone. Returns
    // true when the record is approved, and raises a warning when it isn't this user's turn.
    bool ExecMainProcess(TWFProcessType mailedAs);

    // Creates links for the waiting steps, if the approval service is used.
    std::optional<TOnlineApproval> DoOnlineApprovalSystemOperations() const;
    // The same, but gives nothing when the service fails, so that the mail is sent without links.
    std::optional<TOnlineApproval> CreateLinksForMail() const;
    bool WantsMail() const;
    void ZelOpenxMailGonderimi();

    // Renews or removes the row-level security by which Oracle hides records that aren't approved yet.
    static void PolicyProcess(TWFPLCProcessType kind);
    static void AddPolicy(const QString& table, TXQuery& query, const QString& header);
    static void DropPolicy(const QString& table, TXQuery& query, const QString& header);

    // Both change the waiting steps of one record, or of the records whose numbers the select returns.
    static void DeleteCondition(int approvalNumber, const QString& numberSelect = {});
    static void UpdateCondition(int approvalNumber, const QString& assignments, const QString& numberSelect = {});

private:
    void InsertStep();
    void MailFirstStep(TWFProcessType mailedAs);
    void SendApprovalMail(TWFProcessType process) const;
    bool Advance();
    void CloseWaitingSteps(TXQuery& query);
    std::vector<int> NextUsers() const;
    void AssignTo(int user) const;
    void MarkSourceRecords() const;
    void SendInvoiceModuleMail() const;
};
