#pragma once

#include <QByteArray>
#include <memory>
#include <variant>
#include <vector>

#include "platform/runtime/date_time.h"

class AutomationObject;
struct VariantArray;

// A value whose type is known only at run time: a field, a property, a script's variable.
class Variant {
public:
    // The numbers are those that scripts see in VarType.
    enum class Type : int {
        Empty = 0,
        Null = 1,
        SmallInt = 2,
        Integer = 3,
        Single = 4,
        Double = 5,
        Currency = 6,
        Date = 7,
        Text = 8,
        Object = 9,
        Error = 10,
        Boolean = 11,
        Byte = 17,
        Int64 = 20,
        Bytes = 8209,
        Array = 8204,
    };

    Variant() = default;
    Variant(bool value) : type_(Type::Boolean), data_(qint64(value)) {}
    Variant(int value) : type_(Type::Integer), data_(qint64(value)) {}
    Variant(qint64 value) : type_(Type::Int64), data_(value) {}
    Variant(double value) : type_(Type::Double), data_(value) {}
    Variant(QString value) : type_(Type::Text), data_(std::move(value)) {}
    Variant(const char* value) : Variant(QString::fromUtf8(value)) {}
    Variant(QByteArray value) : type_(Type::Bytes), data_(std::move(value)) {}
    Variant(std::shared_ptr<AutomationObject> value) : type_(Type::Object), data_(std::move(value)) {}
    Variant(std::shared_ptr<VariantArray> value) : type_(Type::Array), data_(std::move(value)) {}

    static Variant Null() { return Variant(Type::Null, std::monostate()); }
    static Variant Date(TDateTime value) { return Variant(Type::Date, value); }
    static Variant Currency(double value) { return Variant(Type::Currency, value); }
    static Variant Single(float value) { return Variant(Type::Single, double(value)); }
    static Variant SmallInt(qint16 value) { return Variant(Type::SmallInt, qint64(value)); }
    static Variant Byte(quint8 value) { return Variant(Type::Byte, qint64(value)); }
    static Variant Error(int code) { return Variant(Type::Error, qint64(code)); }

    Type VarType() const { return type_; }
    bool IsEmpty() const { return type_ == Type::Empty; }
    bool IsNull() const { return type_ == Type::Null; }
    bool IsNothing() const { return type_ <= Type::Null; }  // empty or null
    bool IsText() const { return type_ == Type::Text; }
    bool IsObject() const { return type_ == Type::Object; }
    bool IsArray() const { return type_ == Type::Array; }
    bool IsNumber() const;  // an integer, a float, currency, or a Boolean; not a date

    // Conversions follow the process format and raise EVariantError when there is no sensible value.
    // Empty reads as 0, "" and false; Null raises, except in ToText, which gives "".
    bool ToBool() const;
    qint64 ToInt() const;  // halves to even
    double ToDouble() const;
    TDateTime ToDate() const;
    QString ToText() const;
    QByteArray ToBytes() const;
    std::shared_ptr<AutomationObject> ToObject() const;
    std::shared_ptr<VariantArray> ToArray() const;

    // Same type and same value.
    bool operator==(const Variant& other) const { return type_ == other.type_ && data_ == other.data_; }

private:
    using Data = std::variant<std::monostate, qint64, double, QString, QByteArray, std::shared_ptr<AutomationObject>,
                              std::shared_ptr<VariantArray>>;
    Variant(Type type, Data data) : type_(type), data_(std::move(data)) {}

    Type type_ = Type::Empty;
    Data data_;
};

// Row-major in the first index last; bounds are inclusive and start at `lower`.
struct VariantArray {
    struct Bound {
        int lower = 0;
        int upper = -1;
    };
    std::vector<Bound> bounds;
    std::vector<Variant> items;
};
