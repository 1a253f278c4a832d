#include "framework/grids/str_grid_export.h"

#include "framework/grids/grid_services.h"
#include "framework/grids/str_grid.h"
#include "framework/grids/zelvar_grid.h"
#include "platform/grids/cx_grid.h"
#include "platform/runtime/number_text.h"

namespace {

enum Kind { Spreadsheet = 1, WordProcessor, Calculator, Writer };

// Only amounts become numbers: a code keeps its zeros.
Variant CellValue(const QString& text, const TStrColumn* column) {
    if (!column || column->ZDSType == zdstNone) return text;
    const std::optional<double> number = ParseFloat(text.trimmed().remove(ProcessFormat().thousandSeparator));
    return number ? Variant(*number) : Variant(text);
}

}  // namespace

void SendStringGrid(TStrGrid& grid, int kind) {
    if (!MaySendGridToExcel()) return;
    const TcxGrid copy;
    TcxGridTableView& view = *copy.View();
    std::vector<std::pair<int, const TStrColumn*>> shown;
    for (int col = grid.FixedCols(); col < grid.ColCount(); ++col) {
        if (grid.ColWidths(col) <= 0) continue;
        const int defined = col - grid.FixedCols();
        const TStrColumn* const column =
            defined < grid.StrColumns()->Count() ? grid.StrColumns()->Item(defined) : nullptr;
        shown.emplace_back(col, column);
        TcxGridColumn& target = *view.CreateColumn();
        target.SetCaption(column ? column->Title() : grid.FixedRows() > 0 ? grid.Cells(col, 0) : QString());
        target.SetWidth(grid.ColWidths(col));
    }
    std::vector<std::vector<Variant>> records;
    const auto take = [&](int row) {
        std::vector<Variant>& record = records.emplace_back();
        for (const auto& [col, column] : shown) record.push_back(CellValue(grid.Cells(col, row), column));
    };
    if (auto* const list = dynamic_cast<TZelvarGrid*>(&grid); list && list->Active())
        list->ForEachRecord(take);  // it holds only what fits into its window
    else
        for (int row = grid.FixedRows(); row < grid.RowCount(); ++row) take(row);
    view.AppendRecords(int(records.size()), [&, next = records.begin()](std::vector<Variant>& record) mutable {
        record = std::move(*next++);
        return true;
    });
    kind == WordProcessor || kind == Writer ? SendGridToHtml(view) : SendGridToExcel(view);
}
