#pragma once

#include "platform/data/dataset.h"

// Records held in memory. They may come in packets while the reader moves on; changes stay in memory.
class TClientDataSet : public TDataSet {
    Q_OBJECT

public:
    // Delivers one record after another; false at the end.
    using Source = std::function<bool(std::vector<Variant>& record)>;

    explicit TClientDataSet(TComponent* owner = nullptr);
    ~TClientDataSet() override;

    std::vector<TFieldDef> FieldDefs;  // set before Open, unless derived classes do
    int PacketRecords = -1;            // records fetched at once; -1 all at open

    void First() override;
    void Last() override;
    void Next() override;
    void Prior() override;
    int MoveBy(int distance) override;
    bool Bof() const override { return bof_; }
    bool Eof() const override { return eof_; }
    bool IsEmpty() const override;
    int RecordCount() const override { return int(records_.size()); }  // held so far
    int RecNo() const override { return current_ + 1; }
    void SetRecNo(int number);

    void Edit() override;
    void Insert() override;
    void Append() override;
    void Post() override;
    void Cancel() override;
    void Delete() override;
    void Refresh() override;

protected:
    using Record = std::vector<Variant>;

    void InternalOpen() override;
    void InternalClose() override;
    Variant GetFieldData(const TField& field) const override;
    void SetFieldData(TField& field, const Variant& value) override;

    // Set by InternalOpen of a derived class; kept until the last record came.
    void SetSource(Source source) { source_ = std::move(source); }

private:
    bool Fetch(int upTo);  // whether the record of that index is there
    void MoveTo(int index);

    std::vector<Record> records_;
    Record edited_;
    Source source_;
    int current_ = -1;
    bool bof_ = true;
    bool eof_ = true;
};
