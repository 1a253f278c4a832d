/*
 * Keeps formula results in step with the workbook's revision, using a vector of waiting formulas
 * in place of recursion. Calculate looks at the last entry of that path: if FindNextNeeded names a
 * formula that must come first, it is pushed, and otherwise Evaluate runs the steps on an operand
 * stack and the entry is removed. Two stamps on the formula steer this, one set when work on it
 * begins and one when its result is stored. CalculatedValue compares the second stamp with the
 * revision.
 */
#include "platform/workbook/calculation.h"

#include "platform/workbook/formula_functions.h"
#include "platform/workbook/workbook.h"

namespace {

// A formula that waits for the cells it reads, and how far these have been searched for uncalculated formulas.
struct WaitingFormula {
    const Worksheet* sheet;
    const CellFormula* formula;
    size_t step = 0;
    int row = 0;
};

// Finds the next formula that `waiting` reads and whose calculation hasn't begun in this revision.
std::optional<WaitingFormula> FindNextNeeded(WaitingFormula& waiting, quint64 revision) {
    const auto& steps = waiting.formula->Steps();
    for (; waiting.step < steps.size(); ++waiting.step, waiting.row = 0) {
        const auto* const reference = std::get_if<CellReference>(&steps[waiting.step]);
        if (!reference) continue;
        const Worksheet& sheet = reference->sheet ? *reference->sheet : *waiting.sheet;
        const CellArea& area = reference->area;
        sheet.MarkAsRead(area);
        const int lastRow = std::min(area.last.row, sheet.Count(Axis::Rows) - 1);
        // Resumes at the stored row, so rows searched earlier aren't searched again. The row that
        // held the last needed formula is repeated, but that formula now counts as begun.
        for (waiting.row = std::max(waiting.row, area.first.row); waiting.row <= lastRow; ++waiting.row)
            for (const SheetCell& cell : sheet.CellsOfRow(waiting.row, area.first.column, area.last.column))
                if (cell.Formula() && cell.Formula()->begunInRevision != revision)
                    return WaitingFormula{&sheet, cell.Formula()};
    }
    return std::nullopt;
}

CellValue Evaluate(const Worksheet& sheet, const CellFormula& formula, std::vector<FormulaOperand>& stack) {
    stack.clear();
    for (const CellFormula::Step& step : formula.Steps()) {
        if (const auto* value = std::get_if<CellValue>(&step)) {
            stack.push_back({*value});
        } else if (const auto* reference = std::get_if<CellReference>(&step)) {
            stack.push_back({{}, reference->sheet ? reference->sheet : &sheet, reference->area});
        } else {
            const auto [function, count] = std::get<CellFormula::Call>(step);
            // The function reads its operands through a span into the stack, so they may be
            // removed only afterwards.
            FormulaOperand result = function->calculate(std::span(stack).last(size_t(count)));
            stack.resize(stack.size() - size_t(count));
            stack.push_back(std::move(result));
        }
    }
    const CellValue result = stack.back().SingleValue();
    // A formula that reads just an empty cell, such as =A1, results in 0.
    return result.IsBlank() ? CellValue(0.0) : result;
}

}  // namespace

const CellValue& Calculate(const Worksheet& sheet, const CellFormula& formula) {
    const quint64 revision = sheet.Book().Revision();
    if (formula.calculatedInRevision == revision) return formula.result;
    std::vector<WaitingFormula> path = {{&sheet, &formula}};
    std::vector<FormulaOperand> stack;
    while (!path.empty()) {
        // This reference is valid only until push_back, which may move the entries; `continue`
        // leads to a fresh one.
        WaitingFormula& waiting = path.back();
        // Must come before the search: if A1 reads itself, it is then not pushed again, and the
        // loop ends.
        waiting.formula->begunInRevision = revision;
        if (const std::optional<WaitingFormula> needed = FindNextNeeded(waiting, revision)) {
            path.push_back(*needed);
            continue;
        }
        waiting.formula->result = Evaluate(*waiting.sheet, *waiting.formula, stack);
        waiting.formula->calculatedInRevision = revision;
        path.pop_back();
    }
    return formula.result;
}

CellValue CalculatedValue(const Worksheet& sheet, const SheetCell& cell) {
    const CellFormula* const formula = cell.Formula();
    if (!formula) return cell.Constant();
    return formula->calculatedInRevision == sheet.Book().Revision() ? formula->result : CellValue(CellError::Cycle);
}
