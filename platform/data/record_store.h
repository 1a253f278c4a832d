#pragma once

#include <span>
#include <string>

#include "platform/runtime/variant.h"

// Records of equal width, packed: nine bytes a value and the letters of texts, where a Variant takes forty
// and a block of its own. A year of payroll lines with all their columns fits.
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
    std::vector<quint32> slots_;  // where each record lies, in order
    std::vector<quint8> types_;
    std::vector<quint64> bits_;  // a number, where a text's letters are, or which of the others it is
    std::u16string letters_;
    std::vector<Variant> others_;
};
