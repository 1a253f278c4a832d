#include "platform/data/record_store.h"

#include <bit>

#include "platform/data/one_letter.h"

namespace {

constexpr quint8 OtherType = 255;
constexpr int LengthBits = 24;
constexpr quint64 MaxTextLength = (quint64(1) << LengthBits) - 1;

}  // namespace

void RecordStore::Reset(int columns) {
    *this = RecordStore();
    columns_ = columns;
}

void RecordStore::Insert(int index, std::span<const Variant> record) {
    const size_t slot = columns_ > 0 ? types_.size() / size_t(columns_) : slots_.size();
    types_.resize(types_.size() + size_t(columns_), quint8(Variant::Type::Null));
    bits_.resize(types_.size());
    const size_t known = std::min(record.size(), size_t(columns_));
    for (size_t column = 0; column < known; ++column) StoreValue(slot * size_t(columns_) + column, record[column]);
    slots_.insert(slots_.begin() + index, quint32(slot));
}

void RecordStore::SetValue(int index, int column, const Variant& value) { StoreValue(FindPlace(index, column), value); }

void RecordStore::StoreValue(size_t place, const Variant& value) {
    using enum Variant::Type;
    const Variant::Type type = value.VarType();
    types_[place] = quint8(type);
    switch (type) {
        case Empty:
        case Null: return;
        case Single:
        case Double:
        case Currency:
        case Date: bits_[place] = std::bit_cast<quint64>(value.Number()); return;
        case Boolean:
        case SmallInt:
        case Integer:
        case Byte:
        case Int64: bits_[place] = quint64(value.Whole()); return;
        case Text: {
            const QString& text = value.Text();
            if (quint64(text.size()) > MaxTextLength) break;
            bits_[place] = quint64(letters_.size()) << LengthBits | quint64(text.size());
            letters_.append(reinterpret_cast<const char16_t*>(text.utf16()), size_t(text.size()));
            return;
        }
        default: break;
    }
    types_[place] = OtherType;
    bits_[place] = others_.size();
    others_.push_back(value);
}

Variant RecordStore::Value(int index, int column) const {
    using enum Variant::Type;
    const size_t place = FindPlace(index, column);
    const quint64 bits = bits_[place];
    if (types_[place] == OtherType) return others_[bits];
    switch (Variant::Type(types_[place])) {
        case Text:
            if ((bits & MaxTextLength) == 1) return OneLetter(letters_[bits >> LengthBits]);
            return QString(reinterpret_cast<const QChar*>(letters_.data()) + (bits >> LengthBits),
                           qsizetype(bits & MaxTextLength));
        case Integer: return int(bits);
        case Int64: return qint64(bits);
        case SmallInt: return Variant::SmallInt(qint16(bits));
        case Byte: return Variant::Byte(quint8(bits));
        case Boolean: return bits != 0;
        case Double: return std::bit_cast<double>(bits);
        case Single: return Variant::Single(float(std::bit_cast<double>(bits)));
        case Currency: return Variant::Currency(std::bit_cast<double>(bits));
        case Date: return Variant::Date(std::bit_cast<double>(bits));
        case Empty: return Variant();
        default: return Variant::Null();
    }
}
