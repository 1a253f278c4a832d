#pragma once

#include "platform/data/field_type.h"
#include "platform/runtime/variant.h"

struct TParameter {
    QString Name;
    TFieldType DataType = ftUnknown;
    Variant Value;
};

// A statement whose :NAMES have been replaced by `?`, and the names in the same order. The name is empty for a `?` that
// was already in the statement.
struct BoundStatement {
    QString text;
    std::vector<QString> names;
};
// Leaves :NAMES in quotes, brackets and comments unchanged.
BoundStatement BindNames(QStringView statement);

// The values for a statement's :NAMES. Names ignore case. A name that occurs several times has one value.
class TParameters {
public:
    int Count() const { return int(items_.size()); }
    // References stay valid until a parameter is added.
    TParameter& operator[](int index) { return items_[size_t(index)]; }
    const TParameter& operator[](int index) const { return items_[size_t(index)]; }
    TParameter& ParamByName(QStringView name);  // raises EDatabaseError "Parameter '%s' not found"
    TParameter* FindParam(QStringView name);
    TParameter& CreateParameter(const QString& name, TFieldType type, const Variant& value);
    void Clear() { items_.clear(); }
    // Replaces the parameters by those of a statement. A name that was already there keeps its value.
    void ParseSQL(QStringView statement);

    // Returns the values for a statement's `?` in order, with numbers and dates converted to their DataType. A `?`
    // without a name gets the parameter with the same position.
    std::vector<Variant> ValuesFor(const std::vector<QString>& names);
    std::vector<Variant> Values() const;  // all values, in the order of the parameters

private:
    std::vector<TParameter> items_;
};
