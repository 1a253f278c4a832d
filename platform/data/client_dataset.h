#pragma once

#include <limits>

#include "platform/data/dataset.h"
#include "platform/data/record_store.h"

// Records held in memory. They are fetched all at once, or in packets while the caller moves on. Changes stay in
// memory. To use the class on its own, set FieldDefs, open the empty table and add records.
class TClientDataSet : public TDataSet {
    Q_OBJECT

public:
    using TDataSet::TDataSet;

    int PacketRecords = -1;  // number of records fetched at a time; -1 to fetch all when opening
    bool ReadOnly = false;

    void First() override;
    void Last() override;
    void Next() override { MoveBy(1); }
    void Prior() override { MoveBy(-1); }
    int MoveBy(int distance) override;
    bool Bof() const override { return bof_; }
    bool Eof() const override { return eof_; }
    bool IsEmpty() const override { return current_ < 0 && State() != TDataSetState::Insert; }
    int RecordCount() const override { return records_.Count(); }  // records fetched so far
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

    // Reads the next record from the source, with its values in the order of the fields. Returns false after the last
    // one.
    virtual bool FetchRecord(std::vector<Variant>& /*record*/) { return false; }
    void FetchAll() { FetchUpTo(std::numeric_limits<int>::max()); }

private:
    bool FetchUpTo(int index);  // returns whether that record exists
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
