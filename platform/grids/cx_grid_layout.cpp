/*
 * Stores the arrangement of a grid view's columns as JSON text and applies such a text again.
 * StoreLayout writes one object for each column, in column order, and leaves out settings that say
 * nothing special. RestoreLayout reads the whole text into StoredColumn records, matches them with
 * the view's columns and only then changes the view. It sets most fields of the columns directly
 * and refreshes the view once at the end.
 */
#include <algorithm>

#include "platform/grids/cx_grid_table_view.h"
#include "platform/grids/cx_grid_widget.h"
#include "platform/runtime/exceptions.h"
#include "platform/services/json.h"

namespace {

// A larger stored width is cut to this when it is read, so 50000 becomes 10000.
constexpr int MaxColumnWidth = 10000;

// Identifies a column by its field, which stays the same when the column is moved.
QString NameOf(const TcxGridColumn& column) {
    // Upper case makes Price and PRICE the same column. A column without a field is known by its
    // own name.
    return column.FieldName().isEmpty() ? column.Name() : UpperAscii(column.FieldName());
}

struct StoredColumn {
    QString name;
    int section = 0;  // distinguishes columns with the same name
    int width = 0;
    bool visible = true;
    int group = -1;
    TcxGridColumn::TSortOrder sort = TcxGridColumn::soNone;
    // Position among the sorted columns; it has a meaning only when sort isn't soNone.
    int sortPlace = 0;
    TcxColumnFilter filter;
    TcxGridColumn::TSummaryKind summary = TcxGridColumn::skNone;
    // Null until FindColumns finds the column. Entries that stay null are erased there, so
    // RestoreLayout uses the pointer without a test.
    TcxGridColumn* column = nullptr;
};

template <class Enum>
Enum EnumMember(const Json& object, const char* name, Enum last) {
    // The caller passes the highest member as last. When a member is added behind it, the call has
    // to name the new one, or layouts that use it are refused.
    const int value = JsonMember<int>(object, name);
    if (value < 0 || value > last) throw EConvertError(QString::fromLatin1(name));
    return Enum(value);
}

Json JsonOf(const TcxColumnFilter& filter) {
    Json conditions = Json::array();
    for (const TcxCondition& condition : filter.Conditions)
        conditions.push_back({{"operator", int(condition.Operator)}, {"text", condition.Text}});
    return {{"text", filter.Text},
            {"values", std::vector(filter.Values.begin(), filter.Values.end())},
            {"conditions", conditions},
            {"any", filter.AnyCondition}};
}

// The counterpart of JsonOf: both must use the same member names.
TcxColumnFilter FilterOf(const Json& stored) {
    TcxColumnFilter filter{.Text = JsonMember<QString>(stored, "text"),
                           .AnyCondition = JsonMember<bool>(stored, "any")};
    for (const QString& value : JsonMember<std::vector<QString>>(stored, "values")) filter.Values.append(value);
    for (const Json& condition : JsonMember<Json>(stored, "conditions"))
        filter.Conditions.push_back(
            {EnumMember(condition, "operator", TcxCondition::NotBlank), JsonMember<QString>(condition, "text")});
    return filter;
}

// Reads the whole layout before anything is applied, so that a damaged text doesn't change the view.
std::optional<std::vector<StoredColumn>> ReadColumns(const QString& text) {
    try {
        // The members read with at are required, and a missing one raises an error that makes the
        // whole text invalid.
        const Json layout = ParseJson(text);
        std::vector<StoredColumn> columns;
        for (const Json& stored : layout.at("columns"))
            columns.push_back({.name = stored.at("name").get<QString>(),
                               .section = JsonMember<int>(stored, "section"),
                               .width = std::min(JsonMember<int>(stored, "width"), MaxColumnWidth),
                               .visible = JsonMember<bool>(stored, "visible", true),
                               .group = JsonMember<int>(stored, "group", -1),
                               .sort = EnumMember(stored, "sort", TcxGridColumn::soDescending),
                               .sortPlace = JsonMember<int>(stored, "sortPlace"),
                               .filter = FilterOf(JsonMember<Json>(stored, "filter")),
                               .summary = EnumMember(stored, "summary", TcxGridColumn::skAverage)});
        return columns;
    } catch (const std::exception&) {
        return std::nullopt;
    }
}

// Finds the view's column for each stored one. Stored columns that the view no longer has are dropped.
void FindColumns(std::vector<StoredColumn>& layout, const std::vector<TcxGridColumn*>& sections) {
    std::vector<TcxGridColumn*> unusedColumns = sections;
    // The first pass takes only columns with the same name and section, so that two columns of one
    // field keep their own settings. The second accepts the name alone, for columns whose section
    // has changed: if two PRICE columns moved from sections 2 and 5 to 3 and 6, the first stored
    // one gets section 3 and the other 6.
    for (const bool needsSameSection : {true, false})
        for (StoredColumn& stored : layout)
            for (int section = 0; section < int(unusedColumns.size()) && !stored.column; ++section) {
                // A column that is taken leaves null in its place. Erasing it would shift the
                // sections behind it, and leaving it would let a second entry take it again.
                TcxGridColumn*& column = unusedColumns[size_t(section)];
                if (column && NameOf(*column) == stored.name && (!needsSameSection || section == stored.section))
                    stored.column = std::exchange(column, nullptr);
            }
    std::erase_if(layout, [](const StoredColumn& stored) { return !stored.column; });
}

}  // namespace

QString TcxGridTableView::StoreLayout() const {
    Json columns = Json::array();
    // The place of a column isn't stored as a number; it is the position of its object in the
    // array.
    for (const TcxGridColumn* column : columns_) {
        Json stored = {{"name", NameOf(*column)}, {"section", column->section_}, {"width", column->Width()}};
        if (!column->Visible()) stored["visible"] = false;
        if (column->GroupIndex() >= 0) stored["group"] = column->GroupIndex();
        if (column->SortOrder() != TcxGridColumn::soNone) {
            // Enums are stored as numbers, so giving their members a new order would change the
            // meaning of layouts already stored.
            stored["sort"] = int(column->SortOrder());
            stored["sortPlace"] = int(std::ranges::find(sortedColumns_, column) - sortedColumns_.begin());
        }
        if (!column->Filter().IsEmpty()) stored["filter"] = JsonOf(column->Filter());
        if (column->SummaryKind() != TcxGridColumn::skNone) stored["summary"] = int(column->SummaryKind());
        columns.push_back(std::move(stored));
    }
    return JsonText({{"columns", columns}});
}

bool TcxGridTableView::RestoreLayout(const QString& text) {
    auto layout = ReadColumns(text);
    // Up to the last return of false nothing in the view has changed. A layout with another number
    // of columns is refused as a whole, but with the right number it is enough that one column is
    // found.
    if (!layout || int(layout->size()) != ColumnCount()) return false;
    FindColumns(*layout, columnsBySection_);
    if (layout->empty()) return false;

    // Remembered before the changes, since a filter or sorting that disappears must be announced
    // just like a new one.
    const bool wasFiltered = IsFiltered();
    const bool wasSorted = !sortedColumns_.empty();
    sortedColumns_.clear();
    groupedColumns_.clear();
    for (TcxGridColumn* column : columns_) column->sortOrder_ = TcxGridColumn::soNone;
    // This needs the layout in its stored order, so it comes before the sorts below. Columns
    // hidden from the user still get their place and width.
    for (int place = 0; const StoredColumn& stored : *layout) {
        stored.column->SetIndex(place++);
        stored.column->SetWidth(stored.width);
    }
    // A layout must not show columns that the program hides from the user, not even as group titles.
    std::erase_if(*layout, [](const StoredColumn& stored) { return !stored.column->VisibleForCustomization; });
    // Unsorted columns have place 0 and may stand between the others, but only sorted ones are
    // added below. With B at place 1 and C at place 0, sortedColumns_ becomes C, B.
    std::ranges::stable_sort(*layout, {}, &StoredColumn::sortPlace);
    for (const StoredColumn& stored : *layout) {
        TcxGridColumn& column = *stored.column;
        column.visible_ = stored.visible;
        column.sortOrder_ = stored.sort;
        column.filter_ = stored.filter;
        column.summaryKind_ = stored.summary;
        if (stored.sort != TcxGridColumn::soNone) sortedColumns_.push_back(&column);
    }
    // Columns without a group have -1, so they come first and are passed over.
    std::ranges::stable_sort(*layout, {}, &StoredColumn::group);
    for (const StoredColumn& stored : *layout)
        if (stored.group >= 0) groupedColumns_.push_back(stored.column);

    for (const TcxGridColumn* column : columns_) ColumnChanged(*column);
    if (!groupedColumns_.empty()) SetGroupByBox(true);  // in that bar the user can remove the groups
    if (wasFiltered || IsFiltered())
        FilterChanged();
    else
        Rebuild();
    if (wasSorted || !sortedColumns_.empty()) OnSortingChanged(this);
    return true;
}
