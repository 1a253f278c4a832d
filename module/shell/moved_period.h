#pragma once

#include <functional>

#include "module/common/running_rights.h"

class TForm;

// The module keeps the parameters of its company's month in memory, and its windows show and save that month. Another
// clerk may close the month, or a part of it, in the meantime: the period has then moved.

bool HasPeriodMoved();
// If the period has moved, raises a warning that tells the user what to do. This is enough for code that only reads.
void RefuseMovedPeriod();
// Does the same for code that is about to store something. First it waits for what other clerks are running in the
// company, and inside a transaction it makes them wait until that ends.
void DemandUnmovedPeriod();
// Calls DemandUnmovedPeriod and then `work`, in one transaction.
void StoreInUnmovedPeriod(const std::function<void()>& work);
void StoreInUnmovedPeriod(NeededRight needed, const std::function<void()>& work);
// Closes the entry and selection windows, except `except`, when the period moves, since they would go on showing and
// saving the old one. Each window asks about its unsaved input. Reports that are shown stay open. Returns false when a
// window has refused to close: a modal caller must then close itself, since it would block that window.
bool CloseEntryWindows(const TForm* except = nullptr);
