/*
 * Writes formulas as text and adapts their references when cells, lines or sheets change. Text
 * goes through the steps as a calculation would, but with strings on the stack, until one string
 * is left. The other methods change references where they stand. One that has lost its cells is
 * replaced by an error value, which also counts as a single operand, so the steps around it remain
 * valid.
 */
#include "platform/workbook/cell_formula.h"

#include "platform/runtime/number_text.h"
#include "platform/workbook/formula_functions.h"
#include "platform/workbook/worksheet.h"

namespace {

const FormatSettings& FormatOf(Notation notation) {
    return notation == Notation::Local ? ProcessFormat() : FormatSettings::Invariant();
}

// Quotes within the text are doubled, so the sheet name it's becomes 'it''s'.
QString Quote(QString text, QChar quote) { return quote + text.replace(quote, QString(2, quote)) + quote; }

QString TextOf(const CellValue& value, Notation notation) {
    if (value.IsText()) return Quote(value.AsText(), u'"');
    if (value.IsNumber()) return FloatToText(*value.AsNumber(), FormatOf(notation));
    return notation == Notation::Local ? value.AsText() : value.EnglishName();
}

QString SheetPrefix(const Worksheet* sheet) {
    if (!sheet) return {};
    const QString& name = sheet->Name();
    // Q1 is written bare, while a name with a space such as Year 2 gets quotes. front() requires
    // that the name isn't empty.
    const bool isWord =
        name.front().isLetter() && std::ranges::all_of(name, [](QChar c) { return c.isLetterOrNumber(); });
    return (isWord ? name : Quote(name, u'\'')) + u'!';
}

QString TextOf(const CellReference& reference) {
    const CellArea& area = reference.area;
    const auto corner = [&](CellPosition cell, CellReference::Anchors anchors) {
        const QString column = (anchors.column ? u"$"_s : QString()) + ColumnLetters(cell.column);
        // Whole columns are written as B:D, without rows. Whole rows have no such short form here:
        // 2:4 becomes A2:XFD4.
        if (area.CoversAll(Axis::Rows)) return column;
        return column + (anchors.row ? u"$"_s : QString()) + QString::number(cell.row + 1);
    };
    const QString text = SheetPrefix(reference.sheet) + corner(area.first, reference.firstAnchors);
    return area.first == area.last ? text : text + u':' + corner(area.last, reference.lastAnchors);
}

QString TextOf(const FormulaFunction& function, const QStringList& arguments, Notation notation) {
    const QString name = (notation == Notation::Local ? function.turkishName : function.name).toString();
    switch (function.form) {
        case FormulaFunction::Form::Prefix: return name + arguments[0];
        case FormulaFunction::Form::Infix: return arguments[0] + name + arguments[1];
        case FormulaFunction::Form::Postfix: return arguments[0] + name;
        case FormulaFunction::Form::Call: break;
    }
    return name + u'(' + arguments.join(ListSeparatorOf(notation)) + u')';
}

}  // namespace

QChar DecimalSeparatorOf(Notation notation) { return FormatOf(notation).decimalSeparator; }
// With a decimal comma, a comma between arguments could be taken for part of a number.
QChar ListSeparatorOf(Notation notation) { return DecimalSeparatorOf(notation) == u',' ? u';' : u','; }

QString CellFormula::Text(Notation notation) const {
    QStringList stack;
    for (const Step& step : steps_) {
        if (const auto* value = std::get_if<CellValue>(&step)) {
            stack += TextOf(*value, notation);
        } else if (const auto* reference = std::get_if<CellReference>(&step)) {
            stack += TextOf(*reference);
        } else {
            const auto [function, count] = std::get<Call>(step);
            // The last `count` strings are the arguments in their written order. For
            // ROUND(A1*0.15,2), A1 and 0.15 are joined to A1*0.15, which then becomes the first
            // argument beside 2.
            const QString text = TextOf(*function, stack.last(count), notation);
            stack.resize(stack.size() - count);
            stack += text;
        }
    }
    return u'=' + stack.back();
}

void CellFormula::MoveBy(int rows, int columns) {
    const auto moved = [&](CellPosition cell, CellReference::Anchors anchors) {
        return CellPosition{cell.row + (anchors.row ? 0 : rows), cell.column + (anchors.column ? 0 : columns)};
    };
    for (Step& step : steps_) {
        auto* const reference = std::get_if<CellReference>(&step);
        if (!reference) continue;
        const CellPosition first = moved(reference->area.first, reference->firstAnchors);
        const CellPosition last = moved(reference->area.last, reference->lastAnchors);
        // Checked before Between is called, which would clamp the corner to the sheet's edge and
        // so let the formula read wrong cells.
        if (!first.IsOnSheet() || !last.IsOnSheet()) {
            step = CellValue(CellError::LostReference);
            continue;
        }
        // Between sorts rows and columns separately, so each "$" must change corners with its
        // coordinate. A1:A$5 moved down by 6 rows has the rows 7 and $5, and becomes A$5:A7.
        if (first.row > last.row) std::swap(reference->firstAnchors.row, reference->lastAnchors.row);
        if (first.column > last.column) std::swap(reference->firstAnchors.column, reference->lastAnchors.column);
        reference->area = CellArea::Between(first, last);
    }
}

void CellFormula::MoveWithArea(const CellArea& area, int rows, int columns) {
    for (Step& step : steps_) {
        auto* const reference = std::get_if<CellReference>(&step);
        // The union equals `area` only if the reference lies entirely within it. With A1:C3 moved,
        // a reference to B2:D2 gives the union A1:D3 and stays unchanged, as do references that
        // name a sheet.
        if (!reference || reference->sheet || area.UnionWith(reference->area) != area) continue;
        const auto [first, last] = reference->area;
        // Needs no check against the sheet's edges: the reference lies within the moved cells, so
        // it fits wherever they fit.
        reference->area = {{first.row + rows, first.column + columns}, {last.row + rows, last.column + columns}};
    }
}

void CellFormula::AdjustToLineChange(const Worksheet& ownSheet, const Worksheet& changed, Axis axis, int first,
                                     int count) {
    for (Step& step : steps_) {
        auto* const reference = std::get_if<CellReference>(&step);
        // A null sheet means the formula's own one, so it must be resolved before the comparison.
        if (!reference || (reference->sheet ? reference->sheet : &ownSheet) != &changed) continue;
        if (!reference->area.AdjustToLineChange(axis, first, count)) step = CellValue(CellError::LostReference);
    }
}

// References without a sheet name hold null and are therefore never affected.
void CellFormula::DropReferencesTo(const Worksheet& gone) {
    for (Step& step : steps_)
        if (const auto* reference = std::get_if<CellReference>(&step); reference && reference->sheet == &gone)
            step = CellValue(CellError::LostReference);
}
