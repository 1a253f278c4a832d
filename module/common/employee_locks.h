#pragma once

#include "framework/data/user_rights.h"

class BatchRun;

// A query asks for the lock of a card by itself. These are for the programs that change or delete cards, or the wages
// shown on them, with statements of their own.

// Raises a warning that names him.
void DemandUnlockedCard(const QString& company, const QString& number, UserOperation operation = EditOperation);
// True, with a note for the run's closing message, when the run must leave him as he is.
bool IsLeftOutAsLocked(BatchRun& run, const QString& company, const QString& number,
                       UserOperation operation = EditOperation);
// With the card that is deleted: whoever gets his number must not find it locked.
void RemoveCardLock(const QString& company, const QString& number);
