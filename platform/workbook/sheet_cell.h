#pragma once

#include "platform/workbook/cell_formula.h"
#include "platform/workbook/cell_style.h"

// A cell as a sheet stores it. There are millions of cells, and most hold a number, which needs no memory beyond these
// 16 bytes.
class SheetCell {
public:
    explicit SheetCell(int column, StyleId cellStyle) : column(quint16(column)), style(cellStyle) {}
    SheetCell(SheetCell&& other) noexcept { *this = std::move(other); }
    SheetCell& operator=(SheetCell&& other) noexcept;
    ~SheetCell() { Clear(); }

    bool IsBlank() const { return holds_ == Holds::Nothing; }
    CellValue Constant() const;  // blank for a formula
    const CellFormula* Formula() const { return holds_ == Holds::Formula ? content_.formula : nullptr; }
    CellFormula* Formula() { return holds_ == Holds::Formula ? content_.formula : nullptr; }

    void Set(const CellValue& value);
    void Set(CellFormula formula);

private:
    enum class Holds : quint8 { Nothing, Number, Boolean, Error, Text, Formula };
    union Content {
        double number;
        CellError error;
        QString* text;
        CellFormula* formula;
    };

    void Clear();

    Content content_ = {};
    Holds holds_ = Holds::Nothing;

public:
    quint16 column = 0;
    StyleId style = PlainStyle;
};
static_assert(sizeof(SheetCell) == 16);
