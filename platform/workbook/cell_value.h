#pragma once

#include <optional>

#include "platform/runtime/text.h"

// Why a formula has no result.
enum class CellError { DivisionByZero, WrongValue, LostReference, BadNumber, Cycle };

// What a cell holds or a formula gives. A date is a number with the format of a date.
class CellValue {
public:
    enum class Kind : quint8 { Blank, Number, Text, Boolean, Error };

    CellValue() = default;
    CellValue(double number);  // one that isn't finite is an error
    CellValue(QString text) : kind_(Kind::Text), text_(std::move(text)) {}
    CellValue(CellError error) : kind_(Kind::Error), number_(int(error)) {}
    static CellValue Boolean(bool truth);
    // A truth or an error by its name, in Turkish or English.
    static std::optional<CellValue> FromName(QStringView name);

    Kind GetKind() const { return kind_; }
    bool IsBlank() const { return kind_ == Kind::Blank; }
    bool IsNumber() const { return kind_ == Kind::Number; }
    bool IsText() const { return kind_ == Kind::Text; }
    bool IsError() const { return kind_ == Kind::Error; }
    CellError Error() const { return CellError(int(number_)); }

    // Nothing for an error, or a text that is no number.
    std::optional<double> AsNumber() const;
    // Without a format: all digits, and the session's decimal separator.
    QString AsText() const;
    // Of a truth or an error.
    QString EnglishName() const;

    friend bool operator==(const CellValue&, const CellValue&) = default;

private:
    Kind kind_ = Kind::Blank;
    double number_ = 0;
    QString text_;
};
