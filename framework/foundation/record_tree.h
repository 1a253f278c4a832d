#pragma once

#include <memory>

#include "framework/foundation/binary_tree.h"

// Records with text keys. The tree stores its own copy of each record.
template <class Record>
class TRecordTree : public TBinaryTree {
public:
    // Returns whether there is a record with that key, and makes it the current one.
    bool FindRecord(const QString& key) {
        lastPosition_ = 0;
        return FindIndex(key, lastPosition_) >= 0;
    }
    // Call this right after FindRecord has not found the same key.
    void AddRecord(const QString& key, Record record) {
        Add(key, QString(), lastPosition_);
        records_.push_back(std::make_unique<Record>(std::move(record)));
    }

    Record& CurrentRecord() { return Records(lastPosition_); }
    const QString& CurrentKey() const { return GetNode(lastPosition_).Key; }
    Record& Records(int index) const {
        GetNode(index);
        return *records_[size_t(index)];
    }

    std::function<void(const QString& key, Record& record)> RecordTreeProc;

    void Clear() override {
        records_.clear();
        lastPosition_ = -1;
        TBinaryTree::Clear();
    }
    void NilItem(int index) override {
        TBinaryTree::NilItem(index);
        *records_[size_t(index)] = Record();
    }

protected:
    void Visit(int index) const override {
        if (RecordTreeProc) RecordTreeProc(GetNode(index).Key, *records_[size_t(index)]);
    }

private:
    using TBinaryTree::Add;

    std::vector<std::unique_ptr<Record>> records_;
    int lastPosition_ = -1;
};
