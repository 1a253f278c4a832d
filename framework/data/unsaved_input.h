#pragma once

class TXQuery;

// Whether the current record holds something that would be lost with it. A new record that has only the values with
// which it began holds nothing.
bool HasUnsavedInput(TXQuery& query);

// Asks the user whether his unsaved input may go.
bool ConfirmDiscardingInput();

// Before another record takes the place of this one.
inline bool MayLeaveRecord(TXQuery& query) { return !HasUnsavedInput(query) || ConfirmDiscardingInput(); }
