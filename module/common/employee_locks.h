#pragma once

#include "framework/data/user_rights.h"

class BatchRun;

// A query checks the lock of a card by itself. These functions are for programs that use SQL statements of their own to
// change or delete cards, or the wages shown on them.

// Raises a warning that names the employee when his card is locked.
void DemandUnlockedCard(const QString& company, const QString& number, UserOperation operation = EditOperation);
// Whether the run must leave the employee out because his card is locked. If so, adds a note to its closing message.
bool IsLeftOutAsLocked(BatchRun& run, const QString& company, const QString& number,
                       UserOperation operation = EditOperation);
// Call this when a card is deleted, so that the next employee with this number isn't locked.
void RemoveCardLock(const QString& company, const QString& number);
