#include "platform/runtime/variant.h"

#include <cmath>

#include "platform/runtime/automation.h"
#include "platform/runtime/exceptions.h"
#include "platform/runtime/rounding.h"

namespace {

const char* TypeName(Variant::Type type) {
    switch (type) {
        case Variant::Type::Empty: return "Empty";
        case Variant::Type::Null: return "Null";
        case Variant::Type::SmallInt: return "SmallInt";
        case Variant::Type::Integer: return "Integer";
        case Variant::Type::Single: return "Single";
        case Variant::Type::Double: return "Double";
        case Variant::Type::Currency: return "Currency";
        case Variant::Type::Date: return "Date";
        case Variant::Type::Text: return "String";
        case Variant::Type::Object: return "Object";
        case Variant::Type::Error: return "Error";
        case Variant::Type::Boolean: return "Boolean";
        case Variant::Type::Byte: return "Byte";
        case Variant::Type::Int64: return "Int64";
        case Variant::Type::Bytes: return "Bytes";
        case Variant::Type::Array: return "Array";
    }
    return "Unknown";
}

[[noreturn]] void RaiseNoConversion(Variant::Type from, const char* to) {
    throw EVariantError(u"Could not convert variant of type (%1) into type (%2)"_s.arg(
        QLatin1StringView(TypeName(from)), QLatin1StringView(to)));
}

}  // namespace

bool Variant::IsNumber() const {
    switch (type_) {
        case Type::SmallInt:
        case Type::Integer:
        case Type::Single:
        case Type::Double:
        case Type::Currency:
        case Type::Boolean:
        case Type::Byte:
        case Type::Int64: return true;
        default: return false;
    }
}

double Variant::ToDouble() const {
    if (const auto* number = std::get_if<double>(&data_)) return *number;
    if (type_ == Type::Boolean) return std::get<qint64>(data_) ? -1 : 0;
    if (const auto* whole = std::get_if<qint64>(&data_)) return double(*whole);
    if (type_ == Type::Empty) return 0;
    if (const auto* text = std::get_if<QString>(&data_))
        if (const auto value = ParseFloat(*text)) return *value;
    RaiseNoConversion(type_, "Double");
}

qint64 Variant::ToInt() const {
    if (type_ == Type::Boolean) return std::get<qint64>(data_) ? -1 : 0;
    if (const auto* whole = std::get_if<qint64>(&data_)) return *whole;
    if (const auto* text = std::get_if<QString>(&data_))
        if (const auto value = ParseInt(*text)) return *value;
    return RoundHalfEven(ToDouble());
}

bool Variant::ToBool() const {
    if (const auto* whole = std::get_if<qint64>(&data_)) return *whole != 0;
    if (const auto* text = std::get_if<QString>(&data_)) {
        if (SameName(*text, u"True")) return true;
        if (SameName(*text, u"False")) return false;
    }
    return ToDouble() != 0;
}

TDateTime Variant::ToDate() const {
    if (const auto* text = std::get_if<QString>(&data_)) {
        if (const auto date = ParseDate(*text)) return *date;
        if (const auto date = IsoToDate(*text)) return *date;
    }
    return ToDouble();
}

QString Variant::ToText() const {
    switch (type_) {
        case Type::Empty:
        case Type::Null: return {};
        case Type::Text: return std::get<QString>(data_);
        case Type::Boolean: return std::get<qint64>(data_) ? u"True"_s : u"False"_s;
        case Type::Date: {
            const double date = std::get<double>(data_);
            const bool hasTime = date != std::trunc(date);
            if (std::trunc(date) == 0 && hasTime) return FormatDateTime(ProcessFormat().longTimeFormat, date);
            const QString day = DateToText(date);
            return hasTime ? day + u' ' + FormatDateTime(ProcessFormat().longTimeFormat, date) : day;
        }
        case Type::Single: return FloatToText(std::get<double>(data_), ProcessFormat(), 7);
        case Type::Double:
        case Type::Currency: return FloatToText(std::get<double>(data_));
        case Type::Bytes: return QString::fromUtf8(std::get<QByteArray>(data_));
        case Type::Object:
        case Type::Array: RaiseNoConversion(type_, "String");
        default: return QString::number(std::get<qint64>(data_));
    }
}

QByteArray Variant::ToBytes() const {
    if (const auto* bytes = std::get_if<QByteArray>(&data_)) return *bytes;
    return ToText().toUtf8();
}

std::shared_ptr<AutomationObject> Variant::ToObject() const {
    if (const auto* object = std::get_if<std::shared_ptr<AutomationObject>>(&data_)) return *object;
    RaiseNoConversion(type_, "Object");
}

std::shared_ptr<VariantArray> Variant::ToArray() const {
    if (const auto* array = std::get_if<std::shared_ptr<VariantArray>>(&data_)) return *array;
    RaiseNoConversion(type_, "Array");
}
