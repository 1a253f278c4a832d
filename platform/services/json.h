#pragma once

#include <nlohmann/json.hpp>

#include "platform/runtime/text.h"

// Members keep their order. The library's header is a large one: include this in sources only.
using Json = nlohmann::ordered_json;

// Writes compact JSON as the suite's programs do: "/" as "\/", and characters above 127 as \u and four digits.
QString JsonText(const Json& value);
// Accepts only correct JSON; anything else raises EConvertError.
Json ParseJson(QStringView text);

// Returns a member of an object, or `missing` when the object doesn't have it or when it is null.
template <class Value>
Value JsonMember(const Json& object, const char* name, Value missing = {}) {
    const auto member = object.find(name);
    return member == object.end() || member->is_null() ? missing : member->template get<Value>();
}

// Returns a member as text, whatever its type is.
QString JsonMemberText(const Json& object, const char* name);

template <>
struct nlohmann::adl_serializer<QString> {
    template <class Any>
    static void to_json(Any& json, const QString& text) {
        json = text.toStdString();
    }
    template <class Any>
    static void from_json(const Any& json, QString& text) {
        text = QString::fromStdString(json.template get_ref<const std::string&>());
    }
};
