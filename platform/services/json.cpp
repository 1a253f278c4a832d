#include "platform/services/json.h"

#include "platform/runtime/exceptions.h"

QString JsonText(const Json& value) {
    // In JSON, a slash can only be part of a text, so each one can be replaced.
    return QString::fromStdString(value.dump(-1, ' ', true)).replace(u'/', u"\\/"_s);
}

Json ParseJson(QStringView text) {
    try {
        return Json::parse(text.toUtf8().toStdString());
    } catch (const Json::parse_error& error) {
        throw EConvertError(QString::fromUtf8(error.what()));
    }
}

QString JsonMemberText(const Json& object, const char* name) {
    const Json value = JsonMember<Json>(object, name);
    return value.is_string() ? value.get<QString>() : value.is_null() ? QString() : JsonText(value);
}
