#pragma once

#include "framework/messaging/workflow/work_flow_tra.h"

struct ApprovalMailOptions {
    TWFProcessType process = wfProNone;  // what happened
    TWFMailType type = wfmailFirst;      // who hears of it
    int receiver = -1;                   // their order, for wfmailDefine
    bool isCompleted = false;
    QString attachment;                       // without one, the record as a PDF where the path has a design
    std::optional<TOnlineApproval> approval;  // with one, each waiting user gets buttons of his own
};

// Tells the users of a path what became of a step. He who closed it is never written to.
void ApprovalMail(const TWorkFlowTra& step, const ApprovalMailOptions& options);

// Empty where the path has no design, or the invoice module isn't there.
QString RecordPdfPath(const TWorkFlowTra& step);
