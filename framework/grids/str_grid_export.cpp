/*
 * Copies a string grid's visible columns into a temporary table view and sends that view to a
 * workbook or an HTML page. A first pass creates the target columns and notes which hold numbers
 * or dates. The cell texts are then collected as typed values, and the view is filled from them in
 * one go. The kind matters just for the final choice of sender.
 */
#include "framework/grids/str_grid_export.h"

#include "framework/data/zel_com_query.h"
#include "framework/foundation/number_formats.h"
#include "framework/grids/grid_services.h"
#include "framework/grids/str_grid.h"
#include "framework/grids/zelvar_grid.h"
#include "platform/grids/cx_grid.h"
#include "platform/runtime/date_time.h"
#include "platform/runtime/number_text.h"

namespace {

// Counting on from 1 gives WordProcessor 2, Calculator 3 and Writer 4. These are menu tags, so
// their order must not change.
enum Kind { Spreadsheet = 1, WordProcessor, Calculator, Writer };

struct Column {
    int place = 0;
    bool hasNumbers = false;
    bool hasDates = false;
};

// Only columns of numbers and dates are converted, so a code keeps its zeros. A name in a number column stays a name.
Variant CellValue(const QString& text, const Column& column) {
    if (column.hasDates) {
        const std::optional<TDateTime> date = ParseDate(text);
        // Dates win over numbers; text that is no date is kept, trimmed.
        return date ? Variant::Date(*date) : Variant(text.trimmed());
    }
    if (column.hasNumbers)
        if (const auto number = ParseFloat(text.trimmed().remove(ProcessFormat().thousandSeparator))) return *number;
    return text;
}

}  // namespace

void SendStringGrid(TStrGrid& grid, int kind) {
    if (!MaySendGridToExcel()) return;
    const TcxGrid copy;
    TcxGridTableView& view = *copy.View();
    auto* const list = dynamic_cast<TZelvarGrid*>(&grid);
    std::vector<Column> shown;
    for (int col = grid.FixedCols(); col < grid.ColCount(); ++col) {
        if (grid.ColWidths(col) <= 0) continue;
        // Column definitions are counted from the first column that isn't fixed: with one fixed
        // column, grid column 3 uses definition 2. Columns beyond the definitions get null.
        const int defined = col - grid.FixedCols();
        const TStrColumn* const column =
            defined < grid.StrColumns()->Count() ? grid.StrColumns()->Item(defined) : nullptr;
        const TField* const field =
            list && list->Active() && column ? list->GridCQuery()->Query().FindField(column->DataField) : nullptr;
        const bool isAmount = column && column->ZDSType != zdstNone;
        const bool hasDates = field && (field->DataType == ftDate || field->DataType == ftDateTime);
        shown.push_back({col, isAmount || (field && field->IsNumber()), hasDates});
        TcxGridColumn& target = *view.CreateColumn();
        target.SetCaption(column ? column->Title() : grid.FixedRows() > 0 ? grid.Cells(col, 0) : QString());
        target.SetWidth(grid.ColWidths(col));
        if (isAmount) target.DisplayFormat = GetNumberFormatMask(column->ZDSType);
    }
    std::vector<std::vector<Variant>> records;
    const auto addRecord = [&](int row) {
        std::vector<Variant>& record = records.emplace_back();
        for (const Column& column : shown) record.push_back(CellValue(grid.Cells(column.place, row), column));
        return true;
    };
    if (list && list->Active())
        list->ForEachRecord(addRecord);  // the grid itself holds only the rows that fit into it
    else
        for (int row = grid.FixedRows(); row < grid.RowCount(); ++row) addRecord(row);
    // The iterator moves on by one row per call and empties that row, so the callback must not run
    // more often than the count passed.
    view.AppendRecords(int(records.size()), [&, next = records.begin()](std::vector<Variant>& record) mutable {
        record = std::move(*next++);
        return true;
    });
    kind == WordProcessor || kind == Writer ? SendGridToHtml(view) : SendGridToExcel(view);
}
