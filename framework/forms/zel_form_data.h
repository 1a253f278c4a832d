#pragma once

#include <unordered_map>

#include "platform/runtime/variant.h"

// The named values of a form. Upper and lower case in a name are the same.
class TZelFormData {
public:
    const Variant& GetData(const QString& name) const;  // raises an error when there is none of that name
    void SetData(const QString& name, const Variant& value) { values_.insert_or_assign(UpperAscii(name), value); }
    void Clear() { values_.clear(); }

private:
    std::unordered_map<QString, Variant> values_;
};
