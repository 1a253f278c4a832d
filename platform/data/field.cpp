/*
 * Converts values to the types of data set columns and implements TField, the description of one
 * column. A field holds no value itself: reading asks the data set, and writing converts the value
 * first and then hands it to the data set. A field without a data set reads as null and refuses to
 * be written. ValueKindOf sorts the types into a few kinds, and conversions, error messages and
 * permitted characters all depend on that kind, so a new type needs its place there.
 */
#include "platform/data/field.h"

#include <cmath>
#include <limits>

#include "platform/data/dataset.h"
#include "platform/runtime/exceptions.h"

namespace {

const ClassRegistration<TField> registration;

enum class ValueKind { Text, Whole, Real, Date, Boolean, Other };

ValueKind ValueKindOf(TFieldType type) {
    switch (type) {
        case ftString:
        case ftFixedChar:
        case ftWideString:
        case ftMemo:
        case ftWideMemo:
        case ftGuid: return ValueKind::Text;
        case ftSmallint:
        case ftInteger:
        case ftWord:
        case ftAutoInc:
        case ftLargeint: return ValueKind::Whole;
        case ftFloat:
        case ftCurrency:
        case ftBCD:
        case ftFMTBcd: return ValueKind::Real;
        case ftDate:
        case ftTime:
        case ftDateTime:
        case ftTimeStamp: return ValueKind::Date;
        case ftBoolean: return ValueKind::Boolean;
        // Values of these types pass through ConvertToType unchanged.
        default: return ValueKind::Other;
    }
}

Variant ConvertToWholeNumber(const Variant& value, TFieldType type) {
    const qint64 whole = value.ToInt();
    // The 32-bit range holds for the types without a line of their own below, which are ftInteger
    // and ftAutoInc.
    qint64 least = std::numeric_limits<qint32>::min();
    qint64 most = std::numeric_limits<qint32>::max();
    if (type == ftLargeint) return whole;
    if (type == ftSmallint) least = std::numeric_limits<qint16>::min(), most = std::numeric_limits<qint16>::max();
    if (type == ftWord) least = 0, most = std::numeric_limits<quint16>::max();
    if (whole < least || whole > most)
        throw EConvertError(
            u"%1 sayısı buraya girilemez: %2 ile %3 arasında bir sayı giriniz"_s.arg(whole).arg(least).arg(most));
    // The range check above makes these casts lossless. Without it, 70000 would end up as 4464 in
    // a ftSmallint.
    return type == ftSmallint ? Variant::SmallInt(qint16(whole)) : Variant(int(whole));
}

Variant ToDate(const Variant& value, TFieldType type) {
    const double date = value.ToDate();
    if (type == ftDate) return Variant::Date(std::trunc(date));
    // The fraction of a TDateTime counts forward from midnight even when the number is negative:
    // -1.25 is 6:00 on 29 December 1899. Its time is therefore 0.25, which truncating and dropping
    // the sign gives.
    if (type == ftTime) return Variant::Date(std::fabs(date - std::trunc(date)));
    return Variant::Date(date);
}

bool IsBlank(const Variant& value) {
    return value.IsNothing() || (value.IsText() && QStringView(value.Text()).trimmed().isEmpty());
}

QString InvalidValueMessage(const Variant& value, ValueKind valueKind) {
    // A value that isn't text appears as "…" in the message.
    const QString text = value.IsText() ? value.Text() : u"…"_s;
    switch (valueKind) {
        case ValueKind::Date: return u"'%1' geçerli bir tarih değil"_s.arg(text);
        case ValueKind::Boolean: return u"'%1' True ya da False değil"_s.arg(text);
        default: return u"'%1' geçerli bir sayı değil"_s.arg(text);
    }
}

[[noreturn]] void RaiseFieldError(const TField& field, const QString& message) {
    throw EDatabaseError(u"%1: %2"_s.arg(field.DisplayLabel(), message));
}

// The conversion is passed as a pointer to a member of Variant, so the typed getters share one
// treatment of blanks and errors. A blank value gives 0 or false, and a failed conversion names
// the field. RaiseFieldError doesn't return, so no value is needed after it.
template <class T>
T ReadConverted(const TField& field, T (Variant::*conversion)() const, ValueKind valueKind) {
    const Variant value = field.Value();
    if (IsBlank(value)) return T();
    try {
        return (value.*conversion)();
    } catch (const EVariantError&) {
        RaiseFieldError(field, InvalidValueMessage(value, valueKind));
    }
}

}  // namespace

bool IsTextType(TFieldType type) { return ValueKindOf(type) == ValueKind::Text; }
bool IsNumberType(TFieldType type) {
    return ValueKindOf(type) == ValueKind::Whole || ValueKindOf(type) == ValueKind::Real;
}

// Memo types are texts and blobs at once, while ftBlob and ftGraphic are not texts.
bool IsBlobType(TFieldType type) { return type == ftBlob || type == ftMemo || type == ftWideMemo || type == ftGraphic; }

// Null stays null for every type. The kinds differ for blank text: a text field keeps it, but a
// number, date or boolean becomes null.
Variant ConvertToType(const Variant& value, TFieldType type, int size) {
    if (value.IsNothing()) return Variant::Null();
    const ValueKind valueKind = ValueKindOf(type);
    if (valueKind == ValueKind::Other) return value;
    if (valueKind == ValueKind::Text) {
        const QString text = value.ToText();
        // Too long a text is cut without an error: "ABCDE" becomes "ABC" at size 3. Memos aren't
        // cut, and size 0 means no limit.
        return size > 0 && text.size() > size && !IsBlobType(type) ? text.first(size) : text;
    }
    if (IsBlank(value)) return Variant::Null();
    try {
        switch (valueKind) {
            case ValueKind::Whole: return ConvertToWholeNumber(value, type);
            case ValueKind::Date: return ToDate(value, type);
            case ValueKind::Boolean: return value.ToBool();
            default: return value.ToDouble();
        }
    } catch (const EVariantError&) {
        // EConvertError is the type that SetValue catches in order to add the name of the field.
        throw EConvertError(InvalidValueMessage(value, valueKind));
    }
}

TField::TField(TComponent* owner, const TFieldDef& definition)
    : TComponent(owner),
      FieldName(definition.Name),
      DataType(definition.DataType),
      FieldKind(definition.InternalCalcField ? TFieldKind::InternalCalc : TFieldKind::Data),
      Size(definition.Size),
      Precision(definition.Precision) {}

// Prepares an existing field for another column. Settings made on it since its creation are
// dropped, and it belongs to no data set until it is attached again.
void TField::Reset(const TFieldDef& definition) {
    // Two strings with the same buffer have the same text. Skipping the assignment then saves
    // changing the reference count.
    if (FieldName.constData() != definition.Name.constData()) FieldName = definition.Name;
    DataType = definition.DataType;
    FieldKind = definition.InternalCalcField ? TFieldKind::InternalCalc : TFieldKind::Data;
    Size = definition.Size;
    Precision = definition.Precision;
    ReadOnly = false;
    EditMask.clear();
    Tag = 0;
    dataSet_ = nullptr;
    displayLabel_.clear();
    displayWidth_ = 0;
}

int TField::DataSize() const {
    switch (DataType) {
        case ftString:
        case ftFixedChar: return Size + 1;
        // Two bytes for each character and for one more: size 10 needs 22 bytes.
        case ftWideString: return (Size + 1) * 2;
        case ftSmallint:
        case ftWord:
        case ftBoolean: return 2;
        case ftInteger:
        case ftAutoInc:
        case ftDate:
        case ftTime: return 4;
        case ftFloat:
        case ftCurrency:
        case ftDateTime:
        case ftLargeint: return 8;
        case ftTimeStamp: return 16;
        case ftBCD:
        case ftFMTBcd: return 34;
        case ftGuid: return 39;
        case ftBytes: return Size;
        case ftVarBytes: return Size + 2;
        // Memos, blobs and other types without a fixed size report 0.
        default: return 0;
    }
}

int TField::DisplayWidth() const {
    // A width set for the field goes before one derived from its type.
    if (displayWidth_ > 0) return displayWidth_;
    // Memos are excluded and get the general width at the end.
    if (IsText() && !IsBlob() && Size > 0) return Size;
    if (DataType == ftBoolean) return 5;
    if (DataType == ftDateTime || DataType == ftTimeStamp) return 18;
    return 10;
}

bool TField::CanModify() const { return !ReadOnly && dataSet_ && dataSet_->CanModify(); }

Variant TField::Value() const { return dataSet_ ? dataSet_->GetFieldData(*this) : Variant::Null(); }

void TField::SetValue(const Variant& value) {
    if (!dataSet_) RaiseFieldError(*this, u"the field belongs to no data set"_s);
    Variant converted;
    try {
        // The conversion comes first, so a value that doesn't fit raises an error before the data
        // set is touched.
        converted = ConvertToType(value, DataType, Size);
    } catch (const EConvertError& error) {
        RaiseFieldError(*this, error.Message());
    }
    dataSet_->SetFieldData(*this, converted);
}

// Null needs no special case here as in the typed getters below, which return 0 or false for
// blanks.
QString TField::AsString() const { return Value().ToText(); }
qint64 TField::AsInteger() const { return ReadConverted(*this, &Variant::ToInt, ValueKind::Whole); }
double TField::AsFloat() const { return ReadConverted(*this, &Variant::ToDouble, ValueKind::Real); }
TDateTime TField::AsDateTime() const { return ReadConverted(*this, &Variant::ToDate, ValueKind::Date); }
bool TField::AsBoolean() const { return ReadConverted(*this, &Variant::ToBool, ValueKind::Boolean); }

QString TField::DisplayText() const {
    const Variant value = Value();
    // An empty date is shown as nothing instead of as a date around 1899. Bytes have no readable
    // form and are left out too.
    const bool isNoDate = value.VarType() == Variant::Type::Date && value.Number() <= EmptyDate;
    return isNoDate || value.VarType() == Variant::Type::Bytes ? QString() : value.ToText();
}

// Checks a single typed character and not the whole text. "1-+" passes here and is refused by the
// conversion in SetValue.
bool TField::IsValidChar(QChar c) const {
    const auto isDigitOr = [c](QStringView signs) { return (c >= u'0' && c <= u'9') || signs.contains(c); };
    switch (ValueKindOf(DataType)) {
        // A whole number gets no decimal separator.
        case ValueKind::Whole: return isDigitOr(u"+-");
        // The letter of an exponent is not allowed: somebody who hits the "e" beside the 3 would enter another amount.
        case ValueKind::Real: return isDigitOr(u"+-") || c == ProcessFormat().decimalSeparator;
        case ValueKind::Date:
            // The fixed signs are accepted beside the user's own separators, so a date can also be
            // typed in another common form.
            return isDigitOr(u"./-:") || c == ProcessFormat().dateSeparator || c == ProcessFormat().timeSeparator;
        default: return true;
    }
}

#include "moc_field.cpp"
