/*
 * Stores a cell's content in a union whose valid member is named by holds_. Texts and formulas are
 * on the heap and belong to the cell, so both Set methods call Clear before they store anything
 * new.
 */
#include "platform/workbook/sheet_cell.h"

// The old content is swapped into the other cell, whose destructor frees it.
SheetCell& SheetCell::operator=(SheetCell&& other) noexcept {
    std::swap(content_, other.content_);
    std::swap(holds_, other.holds_);
    column = other.column;
    style = other.style;
    return *this;
}

void SheetCell::Clear() {
    if (holds_ == Holds::Text) delete content_.text;
    if (holds_ == Holds::Formula) delete content_.formula;
    holds_ = Holds::Nothing;
}

CellValue SheetCell::Constant() const {
    switch (holds_) {
        case Holds::Number: return content_.number;
        case Holds::Boolean: return CellValue::Boolean(content_.number != 0);
        case Holds::Error: return content_.error;
        case Holds::Text: return *content_.text;
        case Holds::Nothing:
        case Holds::Formula: break;
    }
    return {};
}

void SheetCell::Set(const CellValue& value) {
    Clear();
    if (value.IsText()) {
        content_.text = new QString(value.AsText());
        holds_ = Holds::Text;
    } else if (value.IsError()) {
        content_.error = value.Error();
        holds_ = Holds::Error;
    } else if (!value.IsBlank()) {
        // Booleans are stored as numbers too, which is why Constant compares content_.number with
        // 0.
        content_.number = *value.AsNumber();
        holds_ = value.IsNumber() ? Holds::Number : Holds::Boolean;
    }
}

void SheetCell::Set(CellFormula formula) {
    Clear();
    content_.formula = new CellFormula(std::move(formula));
    holds_ = Holds::Formula;
}
