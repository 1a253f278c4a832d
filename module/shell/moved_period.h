#pragma once

#include <functional>

#include "module/common/running_rights.h"

class TForm;

// The module keeps its company's month open, and its windows show and save that one. Another clerk may close it, or a
// part of it, meanwhile.

bool HasPeriodMoved();
// Raises a warning that tells him what to do. Enough for who only reads.
void RefuseMovedPeriod();
// For who is about to store something: waits for what others are running in the company, and inside a transaction keeps
// it from them until that ends.
void DemandUnmovedPeriod();
// One transaction, which begins with that.
void StoreInUnmovedPeriod(const std::function<void()>& work);
void StoreInUnmovedPeriod(NeededRight needed, const std::function<void()>& work);
// For who moves the period: one that stayed open would go on showing the old one, and save that into the old or the
// new, or select who was employed in the old one. Each asks about its unsaved input. Reports that are shown stay. False
// when another one does: a modal window closes then, which would block it.
bool CloseEntryWindows(const TForm* except = nullptr);
