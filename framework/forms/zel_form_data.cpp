/*
 * Finds form values by their upper-cased name, as SetData stores them; an unknown name raises an
 * error.
 */
#include "framework/forms/zel_form_data.h"

#include "platform/runtime/exceptions.h"

const Variant& TZelFormData::GetData(const QString& name) const {
    const auto found = values_.find(UpperAscii(name));
    if (found == values_.end()) throw Exception(name + u" value is not in form data list"_s);
    return found->second;
}
