/*
 * Finds and replaces text in the active sheet from a modal window that stays open between clicks.
 * A search brings the sought text and each cell's text into the same comparable form, selects the
 * first visible match and reports its address. Replacing uses the same comparison, but edits only
 * constants. The click handlers rely on the sheets pointer, which Ask sets before it shows the
 * window, and do nothing while it is null.
 */
#include "platform/workbook/find_cells_form.h"

#include "platform/controls/standard.h"
#include "platform/workbook/cell_text.h"
#include "platform/workbook/find_cells_form.form.inc"

void TFindCellsForm::Ask(TdxSpreadSheet& sheets, bool replaces) {
    const std::unique_ptr<TFindCellsForm> form(CreateComponent<TFindCellsForm>(nullptr));
    form->sheets_ = &sheets;
    replaces = replaces && sheets.ActiveSheet().IsEditable();
    if (replaces) form->SetCaption(u"Bul ve Değiştir"_s);
    for (TControl* control :
         std::initializer_list<TControl*>{form->Replacement_L, form->Replacement, form->ReplaceOne, form->ReplaceAll})
        control->SetVisible(replaces);
    form->ShowModal();
}

// Replace uses places found in this result as places in the original text, so the conversion has
// to keep the text's length.
QString TFindCellsForm::ToComparable(const QString& text) const {
    return MatchCase->Checked() ? text : UpperTurkish(text);
}

bool TFindCellsForm::Matches(QString text) const {
    const QString sought = ToComparable(Sought->Text());
    // An empty search text matches nothing. Replace depends on this, because its loop would find
    // an empty text again and again.
    return !sought.isEmpty() &&
           (WholeCell->Checked() ? ToComparable(text) == sought : ToComparable(text).contains(sought));
}

// An amount is found both as it is displayed and as a user would type it.
bool TFindCellsForm::Matches(CellPosition at) const {
    const Worksheet& cells = sheets_->ActiveSheet().Cells();
    const CellValue value = cells.Value(at);
    return Matches(ReadableText(value, cells.Style(at))) || (value.IsNumber() && Matches(value.AsText()));
}

void TFindCellsForm::FindNextClick(TObject*) {
    if (!sheets_) return;
    TdxSpreadSheetTableView& view = sheets_->ActiveSheet();
    const Worksheet& cells = view.Cells();
    // Without a focused cell, column -1 lets the search begin at column 0 of the first row.
    const CellPosition from = view.FocusedCell().value_or(CellPosition{0, -1});
    // Including the focused row keeps the divisor below at least 1, even if the sheet has no rows
    // in use.
    const int rows = std::max(cells.Count(Axis::Rows), from.row + 1);
    // The last step returns to the first row searched, now from column 0. With 10 rows and the
    // focus in row 7, the order is 7, 8, 9, 0 to 6, and 7 again.
    for (int step = 0; step <= rows; ++step) {
        const int row = (from.row + step) % rows;
        for (const SheetCell& cell : cells.CellsOfRow(row, step == 0 ? from.column + 1 : 0)) {
            const CellPosition at{row, cell.column};
            if (cells.Line(Axis::Rows, row).hidden || cells.Line(Axis::Columns, at.column).hidden || !Matches(at))
                continue;
            view.Select(CellArea::Of(at));
            sheets_->ScrollTo(at);
            return Outcome->SetCaption(u"%1%2 hücresinde bulundu."_s.arg(ColumnLetters(at.column)).arg(row + 1));
        }
    }
    Outcome->SetCaption(u"Aranan değer bulunamadı."_s);
}

// A text remains a text, even if it looks like a number afterwards. Formulas aren't changed.
bool TFindCellsForm::Replace(CellPosition at) {
    Worksheet& cells = sheets_->ActiveSheet().Cells();
    const SheetCell* const cell = cells.Find(at);
    if (!cell || cell->Formula()) return false;
    const bool isText = cell->Constant().IsText();
    QString text = isText ? ReadableText(cell->Constant(), cells.Style(at)) : EntryText(cells, at);
    if (!Matches(text)) return false;
    const QString sought = ToComparable(Sought->Text());
    // Going on behind the inserted text keeps it from being searched itself: replacing "a" with
    // "aa" turns "a-a" into "aa-aa" and ends.
    for (qsizetype place = 0; (place = ToComparable(text).indexOf(sought, place)) >= 0;
         place += Replacement->Text().size())
        text.replace(place, sought.size(), Replacement->Text());
    isText ? cells.SetValue(at, text) : EnterTextLeniently(cells, at, text);
    return true;
}

void TFindCellsForm::ReplaceOneClick(TObject* Sender) {
    if (sheets_ && sheets_->ActiveSheet().FocusedCell()) Replace(*sheets_->ActiveSheet().FocusedCell());
    FindNextClick(Sender);
}

void TFindCellsForm::ReplaceAllClick(TObject*) {
    if (!sheets_) return;
    int count = 0;
    sheets_->ActiveSheet().Cells().ForEachCell(WholeSheet,
                                               [&](CellPosition at, const SheetCell&) { count += Replace(at); });
    Outcome->SetCaption(u"%1 hücre değiştirildi."_s.arg(count));
}
