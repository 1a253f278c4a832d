#pragma once

#include <functional>

#include "framework/foundation/workflow.h"

class TXQuery;

// Around the post of a row that may have to be approved before it counts. The first opens a transaction, makes the
// first step and marks the row; the second commits. When the post between them fails, the caller rolls back.
void DoWorkPlaceBeforePost(TXQuery& query, const QString& Description, int ModuleNo, int ProgramNo);
void DoWorkPlaceAfterPost(TXQuery& query);

// The row-level security by which Oracle hides the rows of a table that wait.
void AddWorkplacePolicy(const QString& TableName);
void DropWorkplacePolicy(const QString& TableName);

struct ApprovalRequest {
    QString path;
    int approvalNumber = 0;  // of a row that was approved before
    int module = 0;
    int program = 0;
    TWFDBOpType change = wfOpInsert;
    QString description;
    QString table;
};

// The workflow stands on this folder, and enters itself here at start.
struct WorkflowEntries {
    using Policy = std::function<void(const QString& table, TXQuery& query, const QString& header)>;
    std::function<int(const ApprovalRequest&)> start;  // answers with the number of the first step
    Policy addPolicy;
    Policy dropPolicy;
};
WorkflowEntries& Workflow();
