#pragma once

#include <variant>
#include <vector>

#include "platform/runtime/exceptions.h"
#include "platform/workbook/cell_area.h"
#include "platform/workbook/cell_value.h"

class Workbook;
class Worksheet;
struct FormulaFunction;

EXCEPTION_CLASS(ESpreadSheetError, Exception);
EXCEPTION_CLASS(EInvalidFormula, ESpreadSheetError);

enum class Notation {
    Standard,  // =ROUND(A1*0.15,2)
    Local,     // =YUVARLA(A1*0,15;2), where the session has a decimal comma
};

// Cells that a formula reads.
struct CellReference {
    const Worksheet* sheet = nullptr;  // none: that of the formula
    CellArea area;
    // The coordinates with a "$", which stay when the formula is copied.
    struct Anchors {
        bool row = false;
        bool column = false;
    } firstAnchors, lastAnchors;
};

// A formula as the steps of a stack machine: however long it is, nothing recurses over it.
class CellFormula {
public:
    struct Call {
        const FormulaFunction* function;
        int arguments;
    };
    using Step = std::variant<CellValue, CellReference, Call>;

    // With or without its "=". "MAX(1,5)" is right in both notations and means something else in each: it is read
    // in the one that is named, and a text that is wrong there in the other. Raises EInvalidFormula.
    static CellFormula Parse(QStringView text, Notation notation, const Workbook& book);

    QString Text(Notation notation) const;
    const std::vector<Step>& Steps() const { return steps_; }

    // What it becomes when it is copied so far.
    void MoveBy(int rows, int columns);
    // The cells of the area move so far, and it goes with them.
    void MoveWithArea(const CellArea& area, int rows, int columns);
    // Lines of a sheet came, or went when the count is below zero. `ownSheet` is where the formula stands.
    void AdjustToLineChange(const Worksheet& ownSheet, const Worksheet& changed, Axis axis, int first, int count);
    void DropReferencesTo(const Worksheet& gone);

    // The last calculation; see calculation.h.
    mutable CellValue result;
    mutable quint64 begunInRevision = 0;
    mutable quint64 calculatedInRevision = 0;

private:
    explicit CellFormula(std::vector<Step> steps) : steps_(std::move(steps)) {}

    std::vector<Step> steps_;
};

QChar DecimalSeparatorOf(Notation notation);
QChar ListSeparatorOf(Notation notation);
