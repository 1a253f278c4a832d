#pragma once

#include <functional>

#include "framework/foundation/workflow.h"

class TXQuery;

// Call these functions before and after the post of a row that may need an approval. The first opens a transaction,
// starts the approval and marks the row; the second commits. If the post between them fails, the caller rolls back.
void DoWorkPlaceBeforePost(TXQuery& query, const QString& Description, int ModuleNo, int ProgramNo);
void DoWorkPlaceAfterPost(TXQuery& query);

// Add or remove the row-level security by which Oracle hides the rows of a table that wait for approval.
void AddWorkplacePolicy(const QString& TableName);
void DropWorkplacePolicy(const QString& TableName);

struct ApprovalRequest {
    QString path;
    int approvalNumber = 0;  // 0 unless the row was approved before
    int module = 0;
    int program = 0;
    TWFDBOpType change = wfOpInsert;
    QString description;
    QString table;
};

// The workflow's functions. The workflow registers them here at start, because this folder may not include it.
struct WorkflowEntries {
    using Policy = std::function<void(const QString& table, TXQuery& query, const QString& header)>;
    std::function<int(const ApprovalRequest&)> start;  // returns the number of the first step
    Policy addPolicy;
    Policy dropPolicy;
};
WorkflowEntries& Workflow();
