#pragma once

#include <QHash>
#include <map>

#include "platform/runtime/variant.h"

// Values under text keys. A key that was never written has the initial value.
class TZelVarArray {
public:
    static constexpr int NoText = -1;

    // For texts, StrSize is the size of a record. A text is cut to one character less, unless KeepsLongTexts is set.
    TZelVarArray(Variant InitialVal, int StrSize);

    Variant GetValue(const QString& key) const;
    void SetValue(const QString& key, const Variant& value);
    void Clear();

    // Convert the array to the format of saved queries and back. That contains only values that differ from the initial
    // one. Incomplete or invalid data is read as far as possible.
    QByteArray GetAllData() const;
    void SetAllData(QByteArrayView data);

    bool DataTypeControl = true;  // a value must have the type of the initial one
    bool KeepsLongTexts = false;  // a text that is too long gets a larger record instead of being cut

private:
    QString CutToRecordSize(const QString& text) const;
    QByteArray RecordOf(const Variant& value) const;
    Variant ValueOf(QByteArrayView record) const;
    void Store(const QString& key, Variant value);

    Variant initial_;
    int strSize_;
    std::vector<std::pair<QString, Variant>> records_;  // in the order in which they were first set
    QHash<QString, size_t> places_;
};

// Arrays of values with one to three indices, each found by its number. An unknown number raises an error. Reading
// changes nothing, so several threads may read at once.
class TZelArray {
public:
    void AddArray(int ArrayId, const Variant& InitialValue, int StrSize = TZelVarArray::NoText);
    bool HasArray(int ArrayId) const { return arrays_.contains(ArrayId); }
    TZelVarArray& FindArray(int ArrayId);
    const TZelVarArray& FindArray(int ArrayId) const;
    void SetDataTypeControl(int ArrayId, bool on) { FindArray(ArrayId).DataTypeControl = on; }

    Variant GetVal1(int id, int i) const { return FindArray(id).GetValue(GetIndexKey({i})); }
    Variant GetVal2(int id, int i, int j) const { return FindArray(id).GetValue(GetIndexKey({i, j})); }
    Variant GetVal3(int id, int i, int j, int k) const { return FindArray(id).GetValue(GetIndexKey({i, j, k})); }
    void SetVal1(int id, int i, const Variant& value) { FindArray(id).SetValue(GetIndexKey({i}), value); }
    void SetVal2(int id, int i, int j, const Variant& value) { FindArray(id).SetValue(GetIndexKey({i, j}), value); }
    void SetVal3(int id, int i, int j, int k, const Variant& value) {
        FindArray(id).SetValue(GetIndexKey({i, j, k}), value);
    }

    void ClearAll() { arrays_.clear(); }
    void ClearData();  // clears the arrays but doesn't remove them
    void ClearArray(int ArrayId) { FindArray(ArrayId).Clear(); }

    QByteArray GetArrayData(int ArrayId) const { return FindArray(ArrayId).GetAllData(); }
    void SetArrayData(int ArrayId, QByteArrayView data) { FindArray(ArrayId).SetAllData(data); }

private:
    static QString GetIndexKey(std::initializer_list<int> indices);

    std::map<int, TZelVarArray> arrays_;
};
