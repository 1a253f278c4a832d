#pragma once

class TXQuery;

// Whether the current record has changes that are not saved. A new record that has only its initial values has none.
bool HasUnsavedInput(TXQuery& query);

// Asks the user whether to discard the unsaved input.
bool ConfirmDiscardingInput();

// A form implements this if moving one of its queries to another record also replaces the records of its other queries.
// LoseInputWith returns whether unsaved input in these would be lost, so that the user is asked first.
class FollowingRecords {
public:
    virtual ~FollowingRecords() = default;
    virtual bool LoseInputWith(const TXQuery& moved) = 0;
};

// Call this before another record replaces the current one. False when the user wants to keep unsaved input.
inline bool MayLeaveRecord(TXQuery& query) { return !HasUnsavedInput(query) || ConfirmDiscardingInput(); }
