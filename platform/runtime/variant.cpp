#include "platform/runtime/variant.h"

#include <algorithm>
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
    throw EVariantError(
        u"Beklenmeyen bir değer yüzünden işlem yapılamadı. Sistem yöneticinize başvurunuz (%1 değeri %2 olamaz)."_s.arg(
            QLatin1StringView(TypeName(from)), QLatin1StringView(to)));
}

}  // namespace

// The target must hold a plain value, because construct_at writes into the union without
// destroying what is there. The type is set last, so that it never names an alternative that has
// not been built.
void Variant::CopyNonPlain(const Variant& other) {
    switch (other.type_) {
        case Type::Text: std::construct_at(&text_, other.text_); break;
        case Type::Bytes: std::construct_at(&bytes_, other.bytes_); break;
        case Type::Object: std::construct_at(&object_, other.object_); break;
        default: std::construct_at(&array_, other.array_); break;
    }
    type_ = other.type_;
}

// Moving leaves a live but hollow object in `other`. Destroy ends it, so the source becomes Empty;
// a plain source, in contrast, keeps its value after a move.
void Variant::MoveNonPlain(Variant& other) noexcept {
    switch (other.type_) {
        case Type::Text: std::construct_at(&text_, std::move(other.text_)); break;
        case Type::Bytes: std::construct_at(&bytes_, std::move(other.bytes_)); break;
        case Type::Object: std::construct_at(&object_, std::move(other.object_)); break;
        default: std::construct_at(&array_, std::move(other.array_)); break;
    }
    type_ = other.type_;
    other.Destroy();
}

// Call this only for a value that is not plain, because the default case takes the rest for
// arrays.
void Variant::Destroy() noexcept {
    switch (type_) {
        case Type::Text: std::destroy_at(&text_); break;
        case Type::Bytes: std::destroy_at(&bytes_); break;
        case Type::Object: std::destroy_at(&object_); break;
        default: std::destroy_at(&array_); break;
    }
    // Makes whole_ the active member again, so that the variant is a valid Empty that can be
    // assigned or destroyed.
    type_ = Type::Empty;
    whole_ = 0;
}

// Copies on write: when two variants share an array, this one gets its own copy and the other
// keeps the old items. A pointer from ToArray counts as a sharer too, so its holder does not see
// the change. Nested arrays stay shared until they are changed in turn.
VariantArray& Variant::UnsharedArray() {
    if (array_.use_count() > 1) array_ = std::make_shared<VariantArray>(*array_);
    return *array_;
}

// Nothing is converted: Integer 1 differs from Double 1 and from Int64 1. Objects and arrays are
// compared by pointer, so two separate arrays with equal items are not equal.
bool Variant::operator==(const Variant& other) const {
    if (type_ != other.type_) return false;
    switch (type_) {
        case Type::Single:
        case Type::Double:
        case Type::Currency:
        case Type::Date: return number_ == other.number_;
        case Type::Text: return text_ == other.text_;
        case Type::Bytes: return bytes_ == other.bytes_;
        case Type::Object: return object_ == other.object_;
        case Type::Array: return array_ == other.array_;
        default: return whole_ == other.whole_;
    }
}

// The outermost call on a thread owns the queue, and calls made while it destroys values only add
// to it. When an item is the last holder of an array, the array's destructor comes back here with
// the inner items, finds `waiting` set and returns at once. A chain of 100000 nested arrays is
// thus undone level by level in the loop instead of in 100000 nested calls.
void ReleaseValues(std::vector<Variant> values) noexcept {
    thread_local std::vector<std::vector<Variant>>* waiting = nullptr;
    const bool holdsContainers = std::any_of(values.begin(), values.end(),
                                             [](const Variant& item) { return item.IsArray() || item.IsObject(); });
    if (!holdsContainers) return;
    if (waiting) return waiting->push_back(std::move(values));

    std::vector<std::vector<Variant>> queue;
    waiting = &queue;
    queue.push_back(std::move(values));
    while (!queue.empty()) {
        // The list is moved out before pop_back and dies at the end of this pass, because
        // destroying its items may push to the queue.
        const std::vector<Variant> next = std::move(queue.back());
        queue.pop_back();
    }
    waiting = nullptr;
}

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

double Variant::ToDouble(const char* wantedType) const {
    switch (type_) {
        case Type::Single:
        case Type::Double:
        case Type::Currency:
        case Type::Date: return number_;
        // True is stored as 1 but counts as -1 in arithmetic.
        case Type::Boolean: return whole_ ? -1 : 0;
        case Type::SmallInt:
        case Type::Integer:
        case Type::Byte:
        case Type::Int64:
        case Type::Error: return double(whole_);
        case Type::Empty: return 0;
        case Type::Text:
            if (const auto value = ParseFloat(text_)) return *value;
            break;
        default: break;
    }
    RaiseNoConversion(type_, wantedType);
}

qint64 Variant::ToInt() const {
    switch (type_) {
        case Type::Boolean: return whole_ ? -1 : 0;
        case Type::SmallInt:
        case Type::Integer:
        case Type::Byte:
        case Type::Int64:
        case Type::Error: return whole_;
        case Type::Text:
            if (const auto value = ParseInt(text_)) return *value;
            break;
        default: break;
    }
    return RoundHalfEven(ToDouble("Integer"));
}

bool Variant::ToBool() const {
    if (type_ == Type::Boolean) return whole_ != 0;
    if (type_ == Type::Text) {
        if (SameName(text_, u"True")) return true;
        if (SameName(text_, u"False")) return false;
    }
    // Other texts must be numbers, or the conversion raises; a number other than 0 is true.
    return ToDouble("Boolean") != 0;
}

TDateTime Variant::ToDate() const {
    if (type_ == Type::Text) {
        // The order decides about texts that more than one parser accepts: a date in the process
        // format, then an ISO date, then a time alone. What is left must be a number and counts as
        // days.
        if (const auto date = ParseDate(text_)) return *date;
        if (const auto date = IsoToDate(text_)) return *date;
        if (const auto time = ParseTime(text_)) return *time;
    }
    return ToDouble("Date");
}

QString Variant::ToText() const {
    switch (type_) {
        case Type::Empty:
        case Type::Null: return {};
        case Type::Text: return text_;
        case Type::Boolean: return whole_ ? u"True"_s : u"False"_s;
        case Type::Date: {
            const bool hasTime = number_ != std::trunc(number_);
            // Day 0 with a fraction is a time alone, so 0.5 shows no date, while exactly 0 shows
            // the date of day 0.
            if (std::trunc(number_) == 0 && hasTime) return FormatDateTime(ProcessFormat().longTimeFormat, number_);
            const QString day = DateToText(number_);
            return hasTime ? day + u' ' + FormatDateTime(ProcessFormat().longTimeFormat, number_) : day;
        }
        // A Single is stored widened to a double, where 0.1 becomes 0.10000000149; the limit of 7
        // hides those digits.
        case Type::Single: return FloatToText(number_, ProcessFormat(), 7);
        case Type::Double:
        case Type::Currency: return FloatToText(number_);
        case Type::Bytes: return QString::fromUtf8(bytes_);
        case Type::Object:
        case Type::Array: RaiseNoConversion(type_, "String");
        default: return QString::number(whole_);
    }
}

// Other types go through their text, so an object or array raises an error that names String as
// the wanted type.
QByteArray Variant::ToBytes() const { return type_ == Type::Bytes ? bytes_ : ToText().toUtf8(); }

std::shared_ptr<AutomationObject> Variant::ToObject() const {
    if (type_ == Type::Object) return object_;
    RaiseNoConversion(type_, "Object");
}

std::shared_ptr<VariantArray> Variant::ToArray() const {
    if (type_ == Type::Array) return array_;
    RaiseNoConversion(type_, "Array");
}
