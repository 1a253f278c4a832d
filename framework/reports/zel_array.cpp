/*
 * Keeps values under text keys and converts them to bytes and back. TZelArray finds an array by
 * its number and joins the indices to a key; TZelVarArray does the rest. The values are in
 * records_, and places_ maps each key to its position there, so both change together in Store and
 * Clear. The data is a count followed by key length, key, record length and record for each value,
 * with all numbers in little-endian order.
 */
#include "framework/reports/zel_array.h"

#include <QtEndian>

#include "platform/runtime/code_page.h"
#include "platform/runtime/exceptions.h"

namespace {

// A variant in a record: its type in two bytes, six that are not used, its value in eight.
constexpr int VariantSize = 16;
constexpr int ValueOffset = 8;
// The length of a record is saved in two bytes, so this is the largest that can be written.
constexpr int LargestRecord = 0xFFFF;
constexpr QChar KeyEnd(27);
// How the data of an older version begins. Its format is no longer read.
constexpr QByteArrayView OldVersion(
    "V\0E\0R\0"
    "5\0.\0"
    "0\0.\0"
    "2\0",
    16);

// The type of the argument decides how many bytes are written, so the casts at the calls are part
// of the format.
template <class Number>
void Append(QByteArray& bytes, Number number) {
    char little[sizeof number];
    qToLittleEndian(number, little);
    bytes.append(little, sizeof number);
}

// Takes bytes from the front and moves the view past them. A negative count is refused, so the -1
// that ReadNumber returns at the end of the data stops the reading here too. The result points
// into the caller's data and isn't a copy.
std::optional<QByteArrayView> ReadBytes(QByteArrayView& data, qint64 count) {
    if (count < 0 || count > data.size()) return std::nullopt;
    const QByteArrayView taken = data.first(count);
    data = data.sliced(count);
    return taken;
}

// Returns -1 at the end of the data.
template <class Number>
qint64 ReadNumber(QByteArrayView& data) {
    const auto bytes = ReadBytes(data, sizeof(Number));
    return bytes ? qint64(qFromLittleEndian<Number>(bytes->data())) : -1;
}

}  // namespace

TZelVarArray::TZelVarArray(Variant InitialVal, int StrSize) : initial_(std::move(InitialVal)), strSize_(StrSize) {
    if (initial_.IsText() && strSize_ == NoText) throw Exception(u"String size must be set for string data type"_s);
}

Variant TZelVarArray::GetValue(const QString& key) const {
    const auto place = places_.constFind(key);
    return place == places_.cend() ? initial_ : records_[*place].second;
}

void TZelVarArray::SetValue(const QString& key, const Variant& value) {
    if (DataTypeControl && value.VarType() != initial_.VarType())
        throw Exception(u"OleVariant value must be identical with initial"_s);
    // In an array with a text size, a value of another type is turned into text too, which can
    // happen when DataTypeControl is off.
    Store(key, strSize_ == NoText ? value : Variant(CutToRecordSize(value.ToText())));
}

// A key that exists keeps its position, so setting it again doesn't change the order of the saved
// data.
void TZelVarArray::Store(const QString& key, Variant value) {
    if (const auto place = places_.constFind(key); place != places_.cend()) {
        records_[*place].second = std::move(value);
        return;
    }
    // The size is the position that the new record is about to get, so it must be taken before the
    // record is added.
    places_.insert(key, records_.size());
    records_.emplace_back(key, std::move(value));
}

void TZelVarArray::Clear() {
    records_.clear();
    places_.clear();
}

QString TZelVarArray::CutToRecordSize(const QString& text) const {
    // The last place is for the zero that ends the text: a size of 10 leaves 9 characters.
    return KeepsLongTexts ? text : text.left(strSize_ - 1);
}

QByteArray TZelVarArray::RecordOf(const Variant& value) const {
    if (strSize_ != NoText) {
        const QByteArray text = Encode(value.Text()) + '\0';
        if (text.size() > LargestRecord)
            throw ERangeError(u"Rapor taslağı saklanamadı: girilen metinlerden biri çok uzun. Kısaltınız."_s);
        // Fills up with zeros but never shortens. With a size of 5, "ab" takes 5 bytes, and if
        // long texts are kept, "abcdefg" takes 8.
        return text.leftJustified(strSize_, '\0');
    }
    QByteArray record;
    Append(record, quint16(value.VarType()));
    record.append(ValueOffset - record.size(), '\0');
    switch (value.VarType()) {
        case Variant::Type::Integer: Append(record, qint32(value.Whole())); break;
        // True is written as -1, the usual form in a variant; when reading, any number but zero
        // counts as true.
        case Variant::Type::Boolean: Append(record, qint16(value.Whole() ? -1 : 0)); break;
        case Variant::Type::Double: Append(record, value.Number()); break;
        default:
            throw EVariantError(
                u"Rapor taslağı saklanamadı. Sistem yöneticinize başvurunuz (değer türü uygun değil)."_s);
    }
    return record.leftJustified(VariantSize, '\0');
}

Variant TZelVarArray::ValueOf(QByteArrayView record) const {
    // The text ends at the first zero, or with the record if there is none. It is cut again
    // because the record may be larger than this array allows.
    if (strSize_ != NoText)
        return CutToRecordSize(Decode(QByteArrayView(record.begin(), std::ranges::find(record, '\0'))));
    // Brings the record to exactly 16 bytes, so that the reads at fixed offsets below stay inside
    // it even if it was shorter.
    const QByteArray whole = record.toByteArray().leftJustified(VariantSize, '\0', true);
    const auto type = Variant::Type(qFromLittleEndian<quint16>(whole.data()));
    if (DataTypeControl && type != initial_.VarType()) return initial_;
    const char* value = whole.data() + ValueOffset;
    switch (type) {
        case Variant::Type::Integer: return int(qFromLittleEndian<qint32>(value));
        case Variant::Type::Boolean: return qFromLittleEndian<qint16>(value) != 0;
        case Variant::Type::Double: return qFromLittleEndian<double>(value);
        default: return initial_;
    }
}

// An integer under the key of index 3 takes 28 bytes: 4 for the count, 4 for the key's length, 2
// for the key, 2 for the record's length and 16 for the record.
QByteArray TZelVarArray::GetAllData() const {
    QByteArray data;
    // Also counts the values skipped below because they were set back to the initial one. The
    // count can thus be too high, and SetAllData then stops at the end of the data.
    Append(data, qint32(records_.size()));
    for (const auto& [key, value] : records_) {
        if (value == initial_) continue;
        const QByteArray record = RecordOf(value);
        // The length is in characters but the reader takes it as bytes, so Encode must give one
        // byte for each. Keys from GetIndexKey meet this, as they hold only digits, minus signs
        // and the end character.
        Append(data, qint32(key.size()));
        data += Encode(key);
        Append(data, quint16(record.size()));
        data += record;
    }
    return data;
}

void TZelVarArray::SetAllData(QByteArrayView data) {
    Clear();
    if (data.startsWith(OldVersion)) return;
    for (qint64 left = ReadNumber<qint32>(data); left > 0; --left) {
        const auto key = ReadBytes(data, ReadNumber<qint32>(data));
        const auto record = key ? ReadBytes(data, ReadNumber<quint16>(data)) : std::nullopt;
        // What was read up to here stays in the array.
        if (!record) return;
        // If a key occurs twice, the first record wins. Store is used instead of SetValue because
        // ValueOf has already replaced a wrong type by the initial value, so nothing is raised.
        if (!record->isEmpty() && !places_.contains(Decode(*key))) Store(Decode(*key), ValueOf(*record));
    }
}

void TZelArray::AddArray(int ArrayId, const Variant& InitialValue, int StrSize) {
    if (HasArray(ArrayId)) throw Exception(u"This array id already added"_s);
    arrays_.emplace(ArrayId, TZelVarArray(InitialValue, StrSize));
}

// The map doesn't move its elements, so a reference stays valid when other arrays are added, until
// ClearAll.
const TZelVarArray& TZelArray::FindArray(int ArrayId) const {
    const auto found = arrays_.find(ArrayId);
    if (found == arrays_.end()) throw Exception(u"No array found"_s);
    return found->second;
}

TZelVarArray& TZelArray::FindArray(int ArrayId) {
    return const_cast<TZelVarArray&>(std::as_const(*this).FindArray(ArrayId));
}

void TZelArray::ClearData() {
    for (auto& [id, array] : arrays_) array.Clear();
}

// The end character after each index keeps keys apart: without it, {1, 23} and {12, 3} would both
// be "123".
QString TZelArray::GetIndexKey(std::initializer_list<int> indices) {
    QString key;
    for (const int index : indices) key += QString::number(index) + KeyEnd;
    return key;
}
