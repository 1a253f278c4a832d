#include "platform/grids/cx_rows.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numeric>

#include "platform/grids/cx_grid_table_view.h"

namespace {

// The values of a column, by record, in a form that compares quickly.
class SortKeys {
public:
    SortKeys(const TcxGridTableView& view, const TcxGridColumn& column, const std::vector<int>& records)
        : descending_(column.SortOrder() == TcxGridColumn::soDescending) {
        const size_t count = size_t(view.RecordCount());
        numbers_.resize(count);
        for (const int record : records) {
            const Variant value = view.ValueOf(record, column);
            if (value.IsText() && texts_.empty()) texts_.resize(count);
            if (value.IsText())
                texts_[size_t(record)] = value.Text();
            else
                numbers_[size_t(record)] = NumberOf(value);
        }
    }
    int Compare(int a, int b) const {
        int order = 0;
        if (!texts_.empty()) order = CompareAsDatabase(texts_[size_t(a)], texts_[size_t(b)]);
        if (order == 0)
            order = (numbers_[size_t(a)] > numbers_[size_t(b)]) - (numbers_[size_t(a)] < numbers_[size_t(b)]);
        return descending_ ? -order : order;
    }

private:
    static double NumberOf(const Variant& value) {
        if (value.VarType() == Variant::Type::Date) return value.Number();
        return value.IsNumber() ? value.ToDouble() : std::numeric_limits<double>::lowest();
    }

    std::vector<QString> texts_;
    std::vector<double> numbers_;
    bool descending_;
};

std::vector<int> Filtered(const TcxGridTableView& view) {
    std::vector<std::pair<const TcxGridColumn*, QString>> filters;
    for (const TcxGridColumn* column : view.Columns())
        if (!column->FilterText().isEmpty()) filters.emplace_back(column, LowerTurkish(column->FilterText()));
    std::vector<int> records;
    records.reserve(size_t(view.RecordCount()));
    for (int record = 0; record < view.RecordCount(); ++record) {
        const bool passes = std::ranges::all_of(filters, [&](const auto& filter) {
            return LowerTurkish(view.DataText(record, *filter.first)).contains(filter.second);
        });
        if (passes) records.push_back(record);
    }
    return records;
}

}  // namespace

void CxRows::Build(const TcxGridTableView& view, bool opensAll) {
    std::vector<int> records = Filtered(view);
    std::vector<SortKeys> keys;
    for (const TcxGridColumn* column : view.GroupColumns()) keys.emplace_back(view, *column, records);
    for (const TcxGridColumn* column : view.SortColumns())
        if (column->GroupIndex() < 0) keys.emplace_back(view, *column, records);
    if (!keys.empty())
        std::ranges::stable_sort(records, [&](int a, int b) {
            for (const SortKeys& key : keys)
                if (const int order = key.Compare(a, b)) return order < 0;
            return false;
        });
    groups_.clear();
    if (view.GroupColumns().empty())
        rows_ = std::move(records);
    else
        AddGroups(view, records, opensAll);
}

void CxRows::AddGroups(const TcxGridTableView& view, const std::vector<int>& records, bool opensAll) {
    rows_.clear();
    const std::vector<TcxGridColumn*>& columns = view.GroupColumns();
    std::vector<int> open(columns.size(), -1);  // the groups that hold the present record
    for (const int record : records) {
        QString key;
        bool hidden = false;
        bool isNew = false;
        for (size_t level = 0; level < columns.size(); ++level) {
            const QString value = view.DataText(record, *columns[level]);
            key += value + QChar(27);
            isNew = isNew || open[level] < 0 || groups_[size_t(open[level])].key != key;
            if (isNew) {
                open[level] = int(groups_.size());
                groups_.push_back({columns[level]->Caption() + u": "_s + value, key, int(level), record});
                if (!hidden) rows_.push_back(-1 - open[level]);
            }
            ++groups_[size_t(open[level])].count;
            hidden = hidden || (!opensAll && closed_.contains(key));
        }
        if (!hidden) rows_.push_back(record);
    }
}

int CxRows::RowOf(int record) const {
    if (record < 0) return -1;
    // Unsorted, it is where it was put.
    if (record < Count() && rows_[size_t(record)] == record) return record;
    const auto found = std::ranges::find(rows_, record);
    return found == rows_.end() ? -1 : int(found - rows_.begin());
}

void CxRows::Toggle(const Group& group) {
    if (!closed_.erase(group.key)) closed_.insert(group.key);
}

void CxRows::CloseAll() {
    for (const Group& group : groups_) closed_.insert(group.key);
}

void CxRows::Append(int firstRecord, int count) {
    rows_.resize(rows_.size() + size_t(count));
    std::iota(rows_.end() - count, rows_.end(), firstRecord);
}

void CxRows::Insert(int record) {
    for (int& row : rows_)
        if (row >= record) ++row;
    rows_.insert(rows_.begin(), record);
}

void CxRows::Remove(int record) {
    std::erase(rows_, record);
    for (int& row : rows_)
        if (row > record) --row;
}
