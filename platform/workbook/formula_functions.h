#pragma once

#include <span>

#include "platform/workbook/cell_area.h"
#include "platform/workbook/cell_value.h"

class Worksheet;

// A value, or cells whose formulas have been calculated. An error is a value too, so both ways of a choice can be
// reckoned before one is taken.
struct FormulaOperand {
    CellValue value;
    const Worksheet* sheet = nullptr;
    CellArea area;

    // Several cells have no single value.
    CellValue SingleValue() const;
};

// A function or an operator. Parentheses are the function without a name.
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

// By either of its names; null when there is none.
const FormulaFunction* FindFormulaFunction(QStringView name, FormulaFunction::Form form);
