#pragma once

#include <QByteArray>
#include <concepts>
#include <memory>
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

    Variant() noexcept : whole_(0) {}
    template <std::same_as<bool> Flag>  // only bool itself, because every pointer converts to bool
    Variant(Flag value) noexcept : type_(Type::Boolean), whole_(value) {}
    Variant(int value) noexcept : type_(Type::Integer), whole_(value) {}
    Variant(qint64 value) noexcept : type_(Type::Int64), whole_(value) {}
    Variant(double value) noexcept : type_(Type::Double), number_(value) {}
    Variant(QString value) noexcept : type_(Type::Text), text_(std::move(value)) {}
    Variant(const char* value) : Variant(QString::fromUtf8(value)) {}
    Variant(QByteArray value) noexcept : type_(Type::Bytes), bytes_(std::move(value)) {}
    Variant(std::shared_ptr<AutomationObject> value) noexcept : type_(Type::Object), object_(std::move(value)) {}
    Variant(std::shared_ptr<VariantArray> value) noexcept : type_(Type::Array), array_(std::move(value)) {}

    Variant(const Variant& other) : whole_(0) { CopyFrom(other); }
    Variant(Variant&& other) noexcept : whole_(0) { MoveFrom(other); }
    Variant& operator=(const Variant& other) {
        if (IsPlain() && other.IsPlain())
            SetPlain(other);
        else if (this != &other)
            *this = Variant(other);
        return *this;
    }
    Variant& operator=(Variant&& other) noexcept {
        if (IsPlain() && other.IsPlain()) {
            SetPlain(other);
        } else if (this != &other) {
            // The old value is destroyed last, because its destruction may reach this variable again.
            const Variant before = std::move(*this);
            MoveFrom(other);
        }
        return *this;
    }
    ~Variant() {
        if (!IsPlain()) Destroy();
    }

    static Variant Null() { return Variant(Type::Null, qint64(0)); }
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
    qint64 ToInt() const;  // rounds halves to the even number
    double ToDouble() const { return ToDouble("Double"); }
    TDateTime ToDate() const;
    QString ToText() const;
    QByteArray ToBytes() const;
    std::shared_ptr<AutomationObject> ToObject() const;
    std::shared_ptr<VariantArray> ToArray() const;

    // Return the stored value without a conversion, so call only the one that fits the type. Whole() is for whole
    // numbers, Booleans (0 or 1) and errors, Number() for floats, currency and dates.
    qint64 Whole() const { return whole_; }
    double Number() const { return number_; }
    const QString& Text() const { return text_; }
    AutomationObject* Object() const { return object_.get(); }
    const VariantArray& Array() const { return *array_; }
    // Returns the array for changing it. If another variant shares the array, it is copied first.
    VariantArray& UnsharedArray();

    // Whether type and value are the same.
    bool operator==(const Variant& other) const;

private:
    Variant(Type type, qint64 value) noexcept : type_(type), whole_(value) {}
    Variant(Type type, double value) noexcept : type_(type), number_(value) {}
    double ToDouble(const char* wantedType) const;

    // A plain value is 8 bytes that can be copied directly. Nearly all values in a calculation are plain.
    bool IsPlain() const {
        return type_ != Type::Text && type_ != Type::Object && type_ != Type::Array && type_ != Type::Bytes;
    }
    void SetPlain(const Variant& other) {
        type_ = other.type_;
        whole_ = other.whole_;
    }
    void CopyFrom(const Variant& other) {
        if (other.IsPlain())
            SetPlain(other);
        else
            CopyNonPlain(other);
    }
    void MoveFrom(Variant& other) noexcept {
        if (other.IsPlain())
            SetPlain(other);
        else
            MoveNonPlain(other);
    }
    void CopyNonPlain(const Variant& other);
    void MoveNonPlain(Variant& other) noexcept;
    void Destroy() noexcept;

    Type type_ = Type::Empty;
    union {
        qint64 whole_;
        double number_;
        QString text_;
        QByteArray bytes_;
        std::shared_ptr<AutomationObject> object_;
        std::shared_ptr<VariantArray> array_;
    };
};

// Destroys values one after another, not recursively, because a long chain of containers would exhaust the stack. Each
// class that stores values chosen by scripts calls this in its destructor.
void ReleaseValues(std::vector<Variant> values) noexcept;

// The items are stored with the last index changing fastest. Bounds are inclusive. Variants may share an array; see
// UnsharedArray.
struct VariantArray {
    struct Bound {
        int lower = 0;
        int upper = -1;
    };
    std::vector<Bound> bounds;
    std::vector<Variant> items;
    bool isFixed = false;  // declared with bounds, which a script may not change

    ~VariantArray() { ReleaseValues(std::move(items)); }
};
