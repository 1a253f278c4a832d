#include <algorithm>

#include "platform/grids/cx_grid_table_view.h"
#include "platform/grids/cx_grid_widget.h"
#include "platform/services/json.h"

namespace {

// Columns are known by their field, which stays when their place changes.
QString NameOf(const TcxGridColumn& column) {
    return column.FieldName().isEmpty() ? column.Name() : UpperAscii(column.FieldName());
}

}  // namespace

QString TcxGridTableView::StoreLayout() const {
    Json columns = Json::array();
    for (const TcxGridColumn* column : columns_) {
        const auto sortPlace = std::ranges::find(sorted_, column) - sorted_.begin();
        columns.push_back({{"name", NameOf(*column)},
                           {"width", column->Width()},
                           {"visible", column->Visible()},
                           {"group", column->GroupIndex()},
                           {"sort", int(column->SortOrder())},
                           {"sortPlace", int(sortPlace)},
                           {"filter", column->FilterText()}});
    }
    return JsonText({{"columns", columns}});
}

bool TcxGridTableView::RestoreLayout(const QString& text) {
    Json columns;
    try {
        columns = ParseJson(text).at("columns");
    } catch (const std::exception&) {
        return false;  // no layout
    }
    if (int(columns.size()) != ColumnCount()) return false;

    BeginUpdate();
    std::vector<std::pair<int, TcxGridColumn*>> sorted;
    std::vector<std::pair<int, TcxGridColumn*>> grouped;
    sorted_.clear();
    grouped_.clear();
    int place = 0;
    for (const Json& stored : columns) {
        const QString name = JsonMember<QString>(stored, "name");
        const auto found = std::ranges::find_if(columns_, [&](const TcxGridColumn* c) { return NameOf(*c) == name; });
        if (found == columns_.end()) continue;
        TcxGridColumn& column = **found;
        column.SetIndex(place++);
        column.SetVisible(JsonMember<bool>(stored, "visible", true));
        column.SetWidth(JsonMember<int>(stored, "width"));
        column.sortOrder_ = TcxGridColumn::TSortOrder(JsonMember<int>(stored, "sort"));
        column.filterText_ = JsonMember<QString>(stored, "filter");
        if (column.sortOrder_ != TcxGridColumn::soNone)
            sorted.emplace_back(JsonMember<int>(stored, "sortPlace"), &column);
        if (const int group = JsonMember<int>(stored, "group", -1); group >= 0) grouped.emplace_back(group, &column);
    }
    std::ranges::sort(sorted);
    std::ranges::sort(grouped);
    for (const auto& [order, column] : sorted) sorted_.push_back(column);
    for (const auto& [order, column] : grouped) SetGroupIndexOf(*column, int(grouped_.size()));
    changed_ = true;
    EndUpdate();
    widget_.ShowSorting();
    widget_.ShowFilters();
    return true;
}
