/*
 * Keeps fetched rows in a record store, with a cursor and a separate buffer for the record being
 * edited or inserted. Moving forward pulls more rows through FetchRecord when the store runs
 * short. Edits go to the buffer first; Post writes them to the store, and Cancel just drops them.
 * An empty or closed set has current_ at -1 and both bof_ and eof_ true.
 */
#include "platform/data/client_dataset.h"

#include "platform/runtime/exceptions.h"

namespace {
const ClassRegistration<TClientDataSet> registration;
}

void TClientDataSet::InternalOpen() {
    CreateFields();
    records_.Reset(FieldCount());
    mayHaveMoreRecords_ = true;
    // Even with packets, the first one is read now, because the cursor and eof_ depend on whether
    // there is a first record.
    PacketRecords < 0 ? FetchAll() : void(FetchUpTo(0));
    current_ = records_.Count() > 0 ? 0 : -1;
    bof_ = true;
    eof_ = current_ < 0;
}

void TClientDataSet::InternalClose() {
    records_.Reset(0);
    edited_.clear();
    mayHaveMoreRecords_ = false;
    current_ = -1;
    bof_ = eof_ = true;
}

// Reads whole packets until the record exists or the source ends. With 10 records loaded and
// PacketRecords 10, index 10 loads up to 10 more. A PacketRecords of 0 or less reads everything in
// one pass.
bool TClientDataSet::FetchUpTo(int index) {
    std::vector<Variant> record;
    while (mayHaveMoreRecords_ && records_.Count() <= index) {
        for (int i = 0; mayHaveMoreRecords_ && (i < PacketRecords || PacketRecords <= 0); ++i) {
            mayHaveMoreRecords_ = FetchRecord(record);
            if (mayHaveMoreRecords_) records_.Append(record);
        }
    }
    return index < records_.Count();
}

void TClientDataSet::MoveTo(int index) {
    current_ = index;
    Notify(DataEvent::DataSetChange);
}

void TClientDataSet::First() {
    CheckBrowseMode();
    bof_ = true;
    eof_ = records_.Count() == 0;
    MoveTo(eof_ ? -1 : 0);
}

void TClientDataSet::Last() {
    CheckBrowseMode();
    FetchAll();
    eof_ = true;
    bof_ = records_.Count() == 0;
    MoveTo(records_.Count() - 1);
}

// Returns the distance really moved. From index 2 of 5 records, a distance of 10 stops at index 4,
// sets eof_ and returns 2. Stepping on from the last record returns 0 and only sets eof_.
int TClientDataSet::MoveBy(int distance) {
    CheckBrowseMode();
    if (distance == 0 || (distance > 0 ? eof_ : bof_)) return 0;
    const int before = current_;
    int target = before + distance;
    bof_ = target < 0;
    eof_ = distance > 0 && !FetchUpTo(target);
    if (bof_) target = 0;
    if (eof_) target = records_.Count() - 1;
    MoveTo(target);
    return target - before;
}

void TClientDataSet::StartInsert(int at) {
    CheckBrowseMode();
    if (!Active() || !CanModify()) throw EDatabaseError(u"Cannot modify a closed or read-only dataset"_s);
    BeforeInsert(this);
    // Filled before the state changes, so whoever reads the fields on that event gets nulls and
    // not the current record.
    edited_.assign(size_t(FieldCount()), Variant::Null());
    insertIndex_ = at;
    SetModified(false);
    SetState(TDataSetState::Insert);
    Notify(DataEvent::DataSetChange);
    AfterInsert(this);
}

void TClientDataSet::Append() {
    CheckBrowseMode();
    // Rows fetched later are added at the end of the store, so they would otherwise land behind
    // the new record.
    FetchAll();
    StartInsert(records_.Count());
}

void TClientDataSet::Post() {
    if (State() != TDataSetState::Edit && State() != TDataSetState::Insert) return;
    UpdateRecord();
    BeforePost(this);
    if (State() == TDataSetState::Insert) {
        records_.Insert(insertIndex_, edited_);
        current_ = insertIndex_;
        bof_ = eof_ = false;
    } else {
        // If no field was set during the edit, edited_ is empty and nothing is written.
        for (size_t column = 0; column < edited_.size(); ++column)
            records_.SetValue(current_, int(column), edited_[column]);
    }
    edited_.clear();
    SetModified(false);
    SetState(TDataSetState::Browse);
    Notify(DataEvent::DataSetChange);
    AfterPost(this);
}

void TClientDataSet::Cancel() {
    if (State() != TDataSetState::Edit && State() != TDataSetState::Insert) return;
    BeforeCancel(this);
    edited_.clear();
    SetModified(false);
    SetState(TDataSetState::Browse);
    Notify(DataEvent::DataSetChange);
    AfterCancel(this);
}

void TClientDataSet::Delete() {
    if (State() == TDataSetState::Insert) return Cancel();
    if (!CanModify() || current_ < 0) throw EDatabaseError(u"There is no record to delete"_s);
    BeforeDelete(this);
    edited_.clear();
    records_.Remove(current_);
    // The index now belongs to the following record, which may still have to be fetched. If there
    // is none, the cursor steps back: deleting index 4 of 5 gives 3, and deleting the only record
    // gives -1.
    if (!FetchUpTo(current_)) current_ = records_.Count() - 1;
    bof_ = eof_ = current_ < 0;
    SetModified(false);
    SetState(TDataSetState::Browse);
    Notify(DataEvent::DataSetChange);
    AfterDelete(this);
}

Variant TClientDataSet::GetFieldData(const TField& field) const {
    if (!edited_.empty()) return edited_[size_t(field.Index())];
    return current_ < 0 ? Variant::Null() : records_.Value(current_, field.Index());
}

void TClientDataSet::SetFieldData(TField& field, const Variant& value) {
    if (State() != TDataSetState::Edit && State() != TDataSetState::Insert)
        throw EDatabaseError(u"Dataset not in edit or insert mode"_s);
    if (field.ReadOnly) throw EDatabaseError(u"Field '%1' cannot be modified"_s.arg(field.DisplayLabel()));
    // The first change copies the whole record, because GetFieldData and Post then take every
    // column from the buffer. For an insert, StartInsert has already filled it.
    if (edited_.empty())
        for (int column = 0; column < FieldCount(); ++column) edited_.push_back(records_.Value(current_, column));
    edited_[size_t(field.Index())] = value;
    Notify(DataEvent::FieldChange, &field);
}

#include "moc_client_dataset.cpp"
