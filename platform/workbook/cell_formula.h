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
    Local,     // =YUVARLA(A1*0,15;2), in a session with a decimal comma
};

// Cells that a formula reads.
struct CellReference {
    const Worksheet* sheet = nullptr;  // null for the formula's own sheet
    CellArea area;
    // Which coordinates are written with a "$". They stay the same when the formula is copied.
    struct Anchors {
        bool row = false;
        bool column = false;
    } firstAnchors, lastAnchors;
};

// A formula as the steps of a stack machine, so that even a very long one needs no recursion to be calculated.
class CellFormula {
public:
    struct Call {
        const FormulaFunction* function;
        int arguments;
    };
    using Step = std::variant<CellValue, CellReference, Call>;

    // The leading "=" is optional. A text such as "MAX(1,5)" is valid in both notations, with different meanings, so
    // `notation` is tried first, and the other one only if that fails. Raises EInvalidFormula.
    static CellFormula Parse(QStringView text, Notation notation, const Workbook& book);

    QString Text(Notation notation) const;
    const std::vector<Step>& Steps() const { return steps_; }

    // Adjusts the references of a copy that is placed so many rows and columns away from the original.
    void MoveBy(int rows, int columns);
    // Adjusts the references to cells of `area` after these cells were moved together with the formula.
    void MoveWithArea(const CellArea& area, int rows, int columns);
    // Adjusts the references after `count` lines were inserted at line `first` of the sheet `changed`, or deleted if
    // `count` is negative. `ownSheet` is the sheet that contains the formula.
    void AdjustToLineChange(const Worksheet& ownSheet, const Worksheet& changed, Axis axis, int first, int count);
    void DropReferencesTo(const Worksheet& gone);

    // The last result, and the workbook's revisions in which its calculation began and ended; see calculation.h.
    mutable CellValue result;
    mutable quint64 begunInRevision = 0;
    mutable quint64 calculatedInRevision = 0;

private:
    explicit CellFormula(std::vector<Step> steps) : steps_(std::move(steps)) {}

    std::vector<Step> steps_;
};

QChar DecimalSeparatorOf(Notation notation);
QChar ListSeparatorOf(Notation notation);
