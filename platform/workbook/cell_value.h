#pragma once

#include <optional>

#include "platform/runtime/text.h"

// Why a formula has no result.
enum class CellError { DivisionByZero, WrongValue, LostReference, BadNumber, Cycle };

// The value of a cell or the result of a formula. A date is a number in a cell with a date format.
class CellValue {
public:
    enum class Kind : quint8 { Blank, Number, Text, Boolean, Error };

    CellValue() = default;
    CellValue(double number);  // infinity and NaN become an error
    CellValue(QString text) : kind_(Kind::Text), text_(std::move(text)) {}
    CellValue(CellError error) : kind_(Kind::Error), number_(int(error)) {}
    static CellValue Boolean(bool truth);
    // Finds a Boolean or an error by its Turkish or English name, such as DOĞRU or #REF!.
    static std::optional<CellValue> FromName(QStringView name);

    Kind GetKind() const { return kind_; }
    bool IsBlank() const { return kind_ == Kind::Blank; }
    bool IsNumber() const { return kind_ == Kind::Number; }
    bool IsText() const { return kind_ == Kind::Text; }
    bool IsError() const { return kind_ == Kind::Error; }
    CellError Error() const { return CellError(int(number_)); }

    // Returns nothing for an error, or for a text that isn't a number.
    std::optional<double> AsNumber() const;
    // Writes numbers without a format: with up to 15 digits and the session's decimal separator.
    QString AsText() const;
    // Call this only for a Boolean or an error.
    QString EnglishName() const;

    friend bool operator==(const CellValue&, const CellValue&) = default;

private:
    Kind kind_ = Kind::Blank;
    double number_ = 0;
    QString text_;
};
