#pragma once

class TXQuery;

// Whether the current record has changes that are not saved. A new record that has only its initial values has none.
bool HasUnsavedInput(TXQuery& query);

// Asks the user whether to discard the unsaved input.
bool ConfirmDiscardingInput();

// Call this before another record replaces the current one. False when the user wants to keep unsaved input.
inline bool MayLeaveRecord(TXQuery& query) { return !HasUnsavedInput(query) || ConfirmDiscardingInput(); }
