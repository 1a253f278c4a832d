#pragma once

#include "platform/data/field_type.h"
#include "platform/runtime/variant.h"

struct TParameter {
    QString Name;
    TFieldType DataType = ftUnknown;
    Variant Value;
};

// A statement with its :NAMES replaced by `?`, and the names in that order. A `?` that stood there has none.
struct BoundStatement {
    QString text;
    std::vector<QString> names;
};
// Names in quotes, brackets and comments are left alone.
BoundStatement BindNames(QStringView statement);

// The values for a statement's :NAMES. Names ignore case, and one that stands several times has one value.
class TParameters {
public:
    int Count() const { return int(items_.size()); }
    // References hold until a parameter is added.
    TParameter& operator[](int index) { return items_[size_t(index)]; }
    const TParameter& operator[](int index) const { return items_[size_t(index)]; }
    TParameter& ParamByName(QStringView name);  // raises EDatabaseError "Parameter '%s' not found"
    TParameter* FindParam(QStringView name);
    TParameter& CreateParameter(const QString& name, TFieldType type, const Variant& value);
    void Clear() { items_.clear(); }
    // Takes over the names of a statement; those that stay keep their values.
    void ParseSQL(QStringView statement);

    // In the order of a statement's places, numbers and dates converted to their DataType. A place without a
    // name takes the parameter of the same position.
    std::vector<Variant> ValuesFor(const std::vector<QString>& names);
    std::vector<Variant> Values() const;  // all, in their own order

private:
    std::vector<TParameter> items_;
};
