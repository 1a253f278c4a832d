#pragma once

#include "framework/messaging/workflow/work_flow_tra.h"

struct ApprovalMailOptions {
    TWFProcessType process = wfProNone;  // what happened to the step
    TWFMailType type = wfmailFirst;      // who gets the mail
    int receiver = -1;                   // order of the recipients on the path, for wfmailDefine
    bool isCompleted = false;
    QString attachment;                       // if empty, the record's PDF is attached when the path has a design
    std::optional<TOnlineApproval> approval;  // if set, each waiting user gets buttons of his own
};

// Mails the users of a path what happened to a step. The user who closed it gets no mail.
void ApprovalMail(const TWorkFlowTra& step, const ApprovalMailOptions& options);

// Prints the record as a PDF and returns the file's path. Empty when the work path has no design or the invoice module
// is missing.
QString RecordPdfPath(const TWorkFlowTra& step);
