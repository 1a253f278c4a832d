#pragma once

#include "framework/foundation/bridge.h"
#include "framework/foundation/record_tree.h"

class TObject;

// The special program parameters of the session: each value has a group and a key.
class TOzelPrgParam {
public:
    TOzelPrgParam() = default;
    ~TOzelPrgParam();
    TOzelPrgParam(const TOzelPrgParam&) = delete;
    TOzelPrgParam& operator=(const TOzelPrgParam&) = delete;

    bool FindGrpVal(const QString& group, const QString& key) const { return FindValue(GroupKey(group, key)); }
    bool FindValue(const QString& recKey) const { return Find(recKey) != nullptr; }

    // Positions follow the order in which the entries were added.
    int Count() const { return items_.Count(); }
    QString GetGroups(int index) const { return items_.Records(index).group; }
    QString GetKeys(int index) const { return items_.Records(index).key; }
    QString GetValues(int index) const { return items_.Records(index).value; }

    QString GetGrpValue(const QString& group, const QString& key) const { return GetValue(GroupKey(group, key)); }
    // These raise EConvertError when the value is missing or has another type.
    int GetGrpIntVal(const QString& group, const QString& key) const;
    double GetGrpDblVal(const QString& group, const QString& key) const;
    TDateTime GetGrpDateVal(const QString& group, const QString& key) const;

    QString GetValue(const QString& recKey) const;
    void SetValue(const QString& recKey, const QString& value);
    void AddPrgItem(const QString& group, const QString& key, const QString& value);

    // Reads the parameters of the session's product line and company again. There are none when the database lacks the
    // table.
    void LoadPrgItems();
    void ClearItems();

    // Values in this group are handles of objects, which are deleted together with the parameters.
    static constexpr QStringView InternalObjectsGroup = u"INTERNALOBJ";
    static QString GroupKey(const QString& group, const QString& key) { return group + QChar(27) + key; }

private:
    struct Item {
        QString group;
        QString key;
        QString value;
    };
    const Item* Find(const QString& recKey) const;

    mutable TRecordTree<Item> items_;
};

// Offers the special program parameters through the session interface.
class TCustomPrm : public ICustomPrm {
public:
    qint16 FindGrpVal(const QString& group, const QString& key) const override {
        return params_.FindGrpVal(group, key) ? -1 : 0;
    }
    int Get_Count() const override { return params_.Count(); }
    QString Get_Groups(int position) const override { return params_.GetGroups(position); }
    QString Get_Keys(int position) const override { return params_.GetKeys(position); }
    QString Get_Values(int position) const override { return params_.GetValues(position); }
    QString Get_GrpStrValue(const QString& group, const QString& key) const override {
        return params_.GetGrpValue(group, key);
    }
    int Get_GrpIntVal(const QString& group, const QString& key) const override {
        return params_.GetGrpIntVal(group, key);
    }
    double Get_GrpDblVal(const QString& group, const QString& key) const override {
        return params_.GetGrpDblVal(group, key);
    }
    TDateTime Get_GrpDateVal(const QString& group, const QString& key) const override {
        return params_.GetGrpDateVal(group, key);
    }
    void LoadPrgItems() override { params_.LoadPrgItems(); }
    void AddPrgItem(const QString& group, const QString& key, const QString& value) override {
        params_.AddPrgItem(group, key, value);
    }
    QString Get_Value(const QString& fullKey) const override { return params_.GetValue(fullKey); }
    void Set_Value(const QString& fullKey, const QString& value) override { params_.SetValue(fullKey, value); }

private:
    TOzelPrgParam params_;
};
