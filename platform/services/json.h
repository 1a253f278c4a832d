#pragma once

#include <nlohmann/json.hpp>

#include "platform/runtime/text.h"

// Members keep their order. The library's header is a large one: include this in sources only.
using Json = nlohmann::ordered_json;

// Compact, as the suite's programs write it: "/" as "\/", characters above 127 as \u and four digits.
QString JsonText(const Json& value);
// Strict; raises EConvertError.
Json ParseJson(QStringView text);

// A member of an object, or this when it is missing or null.
template <class Value>
Value JsonMember(const Json& object, const char* name, Value missing = {}) {
    const auto member = object.find(name);
    return member == object.end() || member->is_null() ? missing : member->template get<Value>();
}

// The same as a text, whatever kind of value it is.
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
