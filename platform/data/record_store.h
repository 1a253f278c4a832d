#pragma once

#include <span>
#include <string>

#include "platform/runtime/variant.h"

// Stores records of equal width in little memory: nine bytes for each value and the letters of its text, where a
// Variant needs forty bytes and a memory block of its own. So a year of payroll lines fits with all its columns.
class RecordStore {
public:
    void Reset(int columns);
    int Count() const { return int(slots_.size()); }
    int Columns() const { return columns_; }

    void Append(std::span<const Variant> record) { Insert(Count(), record); }
    void Insert(int index, std::span<const Variant> record);
    void Remove(int index) { slots_.erase(slots_.begin() + index); }
    Variant Value(int index, int column) const;
    void SetValue(int index, int column, const Variant& value);

private:
    size_t FindPlace(int index, int column) const {
        return size_t(slots_[size_t(index)]) * size_t(columns_) + size_t(column);
    }
    void StoreValue(size_t place, const Variant& value);

    int columns_ = 0;
    std::vector<quint32> slots_;  // for each record in order, the position of its data
    std::vector<quint8> types_;
    std::vector<quint64> bits_;  // a number, a text's position in `letters_` and its length, or an index in `others_`
    std::u16string letters_;
    std::vector<Variant> others_;
};
