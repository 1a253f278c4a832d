/*
 * Creates cell values and converts them to and from numbers and names. Booleans and errors share
 * one table of names, which FromName searches by name and NameOf by value.
 */
#include "platform/workbook/cell_value.h"

#include <cmath>

#include "platform/runtime/number_text.h"

namespace {

struct ValueName {
    CellValue value;
    QString turkish;
    QString english;
};

const std::vector<ValueName>& ValueNames() {
    // NameOf relies on finding its value here, so a new CellError needs its own row.
    static const std::vector<ValueName> names = {
        {CellValue::Boolean(true), u"DOĞRU"_s, u"TRUE"_s},        {CellValue::Boolean(false), u"YANLIŞ"_s, u"FALSE"_s},
        {CellError::DivisionByZero, u"#SAYI/0!"_s, u"#DIV/0!"_s}, {CellError::WrongValue, u"#DEĞER!"_s, u"#VALUE!"_s},
        {CellError::LostReference, u"#BAŞV!"_s, u"#REF!"_s},      {CellError::BadNumber, u"#SAYI!"_s, u"#NUM!"_s},
        {CellError::Cycle, u"#DÖNGÜ!"_s, u"#CYCLE!"_s},
    };
    return names;
}

const ValueName& NameOf(const CellValue& value) { return *std::ranges::find(ValueNames(), value, &ValueName::value); }

}  // namespace

CellValue::CellValue(double number) : kind_(Kind::Number), number_(number) {
    // The assignment replaces the kind as well, so an infinite result is shown as #SAYI!.
    if (!std::isfinite(number)) *this = CellError::BadNumber;
}

CellValue CellValue::Boolean(bool truth) {
    // The number stays 1 or 0 for calculations, but the changed kind keeps TRUE unequal to the
    // number 1.
    CellValue value(truth ? 1.0 : 0.0);
    value.kind_ = Kind::Boolean;
    return value;
}

std::optional<CellValue> CellValue::FromName(QStringView name) {
    const QString turkish = UpperTurkish(name);
    for (const ValueName& known : ValueNames())
        if (known.turkish == turkish || SameName(known.english, name)) return known.value;
    return std::nullopt;
}

std::optional<double> CellValue::AsNumber() const {
    // The number of an error is its CellError code and must not enter a calculation.
    if (IsError()) return std::nullopt;
    // A blank yields 0, the default of `number_`.
    return IsText() ? ParseFloat(text_) : number_;
}

QString CellValue::AsText() const {
    if (IsNumber()) return FloatToText(number_);
    return IsText() || IsBlank() ? text_ : NameOf(*this).turkish;
}

QString CellValue::EnglishName() const { return NameOf(*this).english; }
