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
    TWorkFlowTra();  // of the session's user, entered now

    QString PATHKODU;
    int ONAYNUMARASI = 0;  // of all steps of one change: the number of the first
    int MODULNO = 0;
    int PROGRAMNO = 0;
    int INCKEYNO = 0;
    TWFDurum DURUMU = wfDNone;
    TDateTime GIRISZAMANI;
    TDateTime CIKISZAMANI = 0;
    QString ACIKLAMA;
    int KULLANICINO;  // who must act, or acts
    int KAPKULLANICINO = 0;
    TWFDBOpType DBOPTYPE = wfOpNone;
    QString ILKACIKLAMA;     // says which record it is
    int ONCEKIINCKEYNO = 0;  // the step that made this one
    QString WFONTABLES;      // the record's tables, parted by commas
    TWFProcessType WFPROCESSTYPE = wfProNone;
    QString S_YEDEK1;
    QString S_YEDEK2;
    bool RISKONAY = false;
    bool FromZelOpenX = false;                       // the automation server acts
    std::optional<TOperationalBehavior> OpBehavior;  // the stored one unless it is given

    QString FDURUMU() const { return WFDurumLetter(DURUMU); }
    QString FDBOPTYPE() const { return WFDBOpTypeLetter(DBOPTYPE); }
    QString GetUpdInsValue() const;

    // Does what WFPROCESSTYPE says, whole or not at all; a first step is mailed unless `mailedAs` is wfProNone. True
    // when the record is approved. Raises a warning when it isn't this user's turn.
    bool ExecMainProcess(TWFProcessType mailedAs);

    // Links for the waiting steps, where the approval service is used.
    std::optional<TOnlineApproval> DoOnlineApprovalSystemOperations() const;
    // The same; a mail is sent without them when the service fails.
    std::optional<TOnlineApproval> CreateLinksForMail() const;
    bool WantsMail() const;
    void ZelOpenxMailGonderimi();

    // The row-level security by which Oracle hides what isn't approved yet.
    static void PolicyProcess(TWFPLCProcessType kind);
    static void AddPolicy(const QString& table, TXQuery& query, const QString& header);
    static void DropPolicy(const QString& table, TXQuery& query, const QString& header);

    // For the waiting steps of one record, or of those whose numbers the select gives.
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
