#pragma once

#include <span>

#include "platform/workbook/cell_area.h"
#include "platform/workbook/cell_value.h"

class Worksheet;

// A value, or cells whose formulas have been calculated. An error is a value, too, so IF can get both of its results
// calculated before it chooses one.
struct FormulaOperand {
    CellValue value;
    const Worksheet* sheet = nullptr;
    CellArea area;

    // Returns an error if the operand is an area of several cells.
    CellValue SingleValue() const;
};

// A function or an operator. Parentheses are a function with an empty name.
struct FormulaFunction {
    enum class Form { Call, Prefix, Infix, Postfix };
    using Arguments = std::span<const FormulaOperand>;

    QStringView name;
    QStringView turkishName;
    int leastArguments;
    int mostArguments;
    FormulaOperand (*calculate)(Arguments arguments);
    Form form = Form::Call;
};

// Finds a function by its English or Turkish name. Returns null if there is none.
const FormulaFunction* FindFormulaFunction(QStringView name, FormulaFunction::Form form);
