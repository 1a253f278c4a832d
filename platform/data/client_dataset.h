#pragma once

#include <limits>

#include "platform/data/dataset.h"
#include "platform/data/record_store.h"

// Records held in memory. They come all at once or in packets while the reader moves on; changes stay in
// memory. On its own, with FieldDefs set before Open, it is a table to be filled.
class TClientDataSet : public TDataSet {
    Q_OBJECT

public:
    using TDataSet::TDataSet;

    int PacketRecords = -1;  // records fetched at once; -1 all at open
    bool ReadOnly = false;

    void First() override;
    void Last() override;
    void Next() override { MoveBy(1); }
    void Prior() override { MoveBy(-1); }
    int MoveBy(int distance) override;
    bool Bof() const override { return bof_; }
    bool Eof() const override { return eof_; }
    bool IsEmpty() const override { return current_ < 0 && State() != TDataSetState::Insert; }
    int RecordCount() const override { return records_.Count(); }  // held so far
    int RecNo() const override { return current_ + 1; }

    bool CanModify() const override { return !ReadOnly; }
    void Insert() override { StartInsert(std::max(current_, 0)); }
    void Append() override;
    void Post() override;
    void Cancel() override;
    void Delete() override;

protected:
    void InternalOpen() override;
    void InternalClose() override;
    Variant GetFieldData(const TField& field) const override;
    void SetFieldData(TField& field, const Variant& value) override;

    // The next record of the source, in the order of the fields; false after the last.
    virtual bool FetchRecord(std::vector<Variant>& /*record*/) { return false; }
    void FetchAll() { FetchUpTo(std::numeric_limits<int>::max()); }

private:
    bool FetchUpTo(int index);  // whether there is such a record
    void MoveTo(int index);
    void StartInsert(int at);

    RecordStore records_;
    std::vector<Variant> edited_;  // the record being edited or inserted
    int insertIndex_ = 0;
    bool mayHaveMoreRecords_ = false;
    int current_ = -1;
    bool bof_ = true;
    bool eof_ = true;
};
