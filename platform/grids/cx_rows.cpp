/*
 * Works out which records a view shows and in which order, and translates between records, rows
 * and groups. Build filters and sorts the records, cuts them into groups and lays out the rows;
 * opening or closing a group needs only the last step. Groups refer to positions in the sorted
 * records, and rows refer to records and groups by number, so adding or deleting a record means
 * adjusting these numbers. The rows of records and the summaries are cached until a change makes
 * them invalid.
 */
#include "platform/grids/cx_rows.h"

#include <algorithm>
#include <numeric>

#include "platform/grids/cx_grid_table_view.h"
#include "platform/grids/cx_ranks.h"
#include "platform/runtime/number_text.h"

namespace {

// Keeps the outer and the inner key apart when they are joined, so that "ab" with "c" differs from
// "a" with "bc".
constexpr QChar KeySeparator(27);

// Group 0 has the title -1 and the footer -2, group 1 has -3 and -4. Numbers from 0 up are
// records.
int TitleRow(size_t group) { return -1 - 2 * int(group); }
int FooterRow(size_t group) { return TitleRow(group) - 1; }

std::vector<int> FilterRecords(const TcxGridTableView& view) {
    std::vector<int> records = view.RecordsOfMaster();
    std::vector<CxColumnTest> finders;
    for (const TcxGridColumn* column : view.Columns()) {
        // The search text needs to pass in just one visible column, so its tests are collected and
        // run together at the end. The column filters must all pass, also those of hidden columns.
        if (!view.FindText().isEmpty() && column->Visible())
            finders.emplace_back(*column, TcxColumnFilter{.Text = view.FindText()});
        if (column->Filter().IsEmpty()) continue;
        const CxColumnTest test(*column, column->Filter());
        std::erase_if(records, [&](int record) { return !test.Passes(record); });
    }
    if (!finders.empty())
        std::erase_if(records, [&](int record) {
            return std::ranges::none_of(finders, [=](const CxColumnTest& test) { return test.Passes(record); });
        });
    return records;
}

bool IsDescending(const TcxGridColumn& column) { return column.SortOrder() == TcxGridColumn::soDescending; }

Variant FindExtreme(const TcxGridColumn& column, std::span<const int> records, bool greatest) {
    const auto isBelow = [](const Variant& a, const Variant& b) {
        if (a.IsText() || b.IsText()) return CompareAsDatabase(a.ToText(), b.ToText()) < 0;
        return a.ToDouble() < b.ToDouble();
    };
    Variant found = Variant::Null();
    for (const int record : records) {
        const Variant value = column.View().ValueOf(record, column);
        const bool counts = value.IsText()                           ? !value.Text().isEmpty()
                            : value.VarType() == Variant::Type::Date ? value.Number() > EmptyDate
                                                                     : value.IsNumber();
        // An empty text or date doesn't count. Of equal values the first one stays.
        if (counts && (found.IsNull() || (greatest ? isBelow(found, value) : isBelow(value, found)))) found = value;
    }
    return found;
}

// A cell that holds a text counts as the number that the text shows.
Variant CalculateTotal(const TcxGridColumn& column, std::span<const int> records, bool asAverage) {
    long double sum = 0;  // so that the sum of a hundred thousand amounts is exact to the cent
    int count = 0;
    for (const int record : records) {
        const Variant value = column.View().ValueOf(record, column);
        std::optional<double> number;
        if (value.IsText()) number = ParseFloat(QString(value.Text()).remove(ProcessFormat().thousandSeparator));
        if (value.IsNumber())
            number = value.VarType() == Variant::Type::Boolean ? double(value.ToBool()) : value.ToDouble();
        // Cells without a number don't count for the average either: 10, 20 and such a cell give
        // 30 / 2 = 15.
        if (!number) continue;
        sum += *number;
        ++count;
    }
    return count == 0 ? Variant::Null() : Variant(double(asAverage ? sum / count : sum));
}

Variant Summarize(const TcxGridColumn& column, std::span<const int> records) {
    switch (column.SummaryKind()) {
        case TcxGridColumn::skSum: return CalculateTotal(column, records, false);
        case TcxGridColumn::skAverage: return CalculateTotal(column, records, true);
        case TcxGridColumn::skMin: return FindExtreme(column, records, false);
        case TcxGridColumn::skMax: return FindExtreme(column, records, true);
        case TcxGridColumn::skCount: return int(records.size());
        default: return Variant::Null();
    }
}

}  // namespace

// --- Building ---

// Sorts by the least important column first, since each sorting keeps the order of equal records. The new rows are
// built separately: if a handler raises an error, the old ones stay.
void CxRows::Build(const TcxGridTableView& view) {
    CxRows built;
    built.records_ = FilterRecords(view);
    // Grouped columns are left out here, because they are sorted afterwards and have to outweigh
    // these columns.
    for (auto column = view.SortColumns().rbegin(); column != view.SortColumns().rend(); ++column)
        if ((*column)->GroupIndex() < 0) CxRanks(**column, built.records_).Sort(built.records_, IsDescending(**column));
    const std::vector<TcxGridColumn*>& grouped = view.GroupColumns();
    std::vector<CxRanks> ranks;
    for (const TcxGridColumn* column : grouped) ranks.emplace_back(*column, built.records_);
    // The outermost level is sorted last and so has the greatest weight.
    for (size_t level = grouped.size(); level-- > 0;) ranks[level].Sort(built.records_, IsDescending(*grouped[level]));
    built.AddGroups(view, ranks);
    // Groups are recognized by their keys, so closed ones stay closed after a rebuild.
    built.closedGroups_ = closedGroups_;
    built.showsAllInOrder_ = false;
    built.LayOut(view.ShowsGroupFooters());
    *this = std::move(built);
}

void CxRows::BuildAllInOrder(int records) {
    records_.clear();
    rows_.clear();
    groups_.clear();
    showsAllInOrder_ = true;
    Append(0, records);
}

void CxRows::AddGroups(const TcxGridTableView& view, const std::vector<CxRanks>& ranks) {
    std::vector<size_t> currentGroups(ranks.size());  // the group of the current record at each level
    for (size_t place = 0; place < records_.size() && !ranks.empty(); ++place) {
        const int record = records_[place];
        // The first record begins a group at every level, and records_[place - 1] isn't read for
        // it.
        bool isNew = place == 0;
        for (size_t level = 0; level < ranks.size(); ++level) {
            // When an outer group changes, the inner ones begin anew even if their value is the
            // same. With the ranks (1, 2) and then (2, 2), both levels get a new group.
            isNew = isNew || ranks[level].Of(record) != ranks[level].Of(records_[place - 1]);
            if (isNew) {
                const TcxGridColumn& column = *view.GroupColumns()[level];
                const QString text = column.Caption().trimmed() + u": "_s + view.DataText(record, column);
                const QString outer = level > 0 ? groups_[currentGroups[level - 1]].key + KeySeparator : QString();
                currentGroups[level] = groups_.size();
                groups_.push_back({text, outer + DatabaseKey(text), int(level), int(place)});
            }
            groups_[currentGroups[level]].end = int(place) + 1;
        }
    }
}

void CxRows::LayOut(bool withFooters) {
    rows_.clear();
    if (groups_.empty()) rows_ = records_;
    for (size_t index = 0; index < groups_.size();) index = LayOutGroup(index, withFooters);
    // Summaries stay valid here, since they depend on records and groups but not on rows.
    rowOfRecord_.clear();
}

// Adds the rows of a group and of the groups inside it. Returns the index of the next group after these.
size_t CxRows::LayOutGroup(size_t index, bool withFooters) {
    const Group& group = groups_[index];
    const auto isInside = [&](size_t other) { return other < groups_.size() && groups_[other].level > group.level; };
    const bool isOpen = IsOpen(group);
    rows_.push_back(TitleRow(index));
    // For groups with the levels 0, 1, 1, 0, a closed first group adds just its title and returns
    // 3.
    size_t next = index + 1;
    // Only the innermost groups add records; an outer one would repeat those of the groups inside
    // it.
    if (isOpen && !isInside(next))
        rows_.insert(rows_.end(), records_.begin() + group.begin, records_.begin() + group.end);
    while (isInside(next)) next = isOpen ? LayOutGroup(next, withFooters) : next + 1;
    if (isOpen && withFooters) rows_.push_back(FooterRow(index));
    return next;
}

// --- Finding rows, records and groups ---

int CxRows::RecordAt(int row) const { return row >= 0 && row < Count() ? std::max(rows_[size_t(row)], -1) : -1; }

const CxRows::Group* CxRows::GroupAt(int row) const {
    if (row < 0 || row >= Count() || rows_[size_t(row)] >= 0) return nullptr;
    // The division drops the difference between title and footer: -3 and -4 both give group 1.
    return &groups_[size_t(-1 - rows_[size_t(row)]) / 2];
}

int CxRows::RowOf(int record) const {
    if (record < 0) return -1;
    if (RecordAt(record) == record) return record;  // if nothing is sorted or filtered, the row has the record's number
    if (rowOfRecord_.empty() && !records_.empty()) {
        // The list reaches up to the greatest record that passes the filter. Records in closed
        // groups keep -1, since they have no row.
        rowOfRecord_.assign(size_t(std::ranges::max(records_)) + 1, -1);
        for (int row = 0; row < Count(); ++row)
            if (RecordAt(row) >= 0) rowOfRecord_[size_t(RecordAt(row))] = row;
    }
    return size_t(record) < rowOfRecord_.size() ? rowOfRecord_[size_t(record)] : -1;
}

int CxRows::RowOfGroup(const QString& key) const {
    // An unknown key leads to the end of the list, whose title number is in no row, so the result
    // is -1. A group inside a closed one has no row either and also gives -1.
    const auto group = std::ranges::find(groups_, key, &Group::key);
    const auto row = std::ranges::find(rows_, TitleRow(size_t(group - groups_.begin())));
    return row == rows_.end() ? -1 : int(row - rows_.begin());
}

Variant CxRows::Summary(const TcxGridColumn& column, const Group* group) const {
    // The address of the group is part of the key, so `group` must point into groups_, and the
    // cache has to be emptied when groups_ changes. Changed cell values need ClearSummaries.
    if (const auto known = summaries_.find({&column, group}); known != summaries_.end()) return known->second;
    const std::span<const int> all(records_);
    return summaries_[{&column, group}] =
               Summarize(column, group ? all.subspan(size_t(group->begin), size_t(group->Count())) : all);
}

// --- Groups ---

void CxRows::Toggle(const Group& group) {
    // remove() tells whether the key was there, that is, whether the group was closed. The rows
    // change only with the next LayOut.
    if (!closedGroups_.remove(group.key)) closedGroups_.insert(group.key);
}

void CxRows::CloseAll() {
    for (const Group& group : groups_) closedGroups_.insert(group.key);
}

bool CxRows::OpenGroupsOf(int record) {
    // A record that isn't listed gets the position after the last one, which lies in no group.
    const auto place = std::ranges::find(records_, record) - records_.begin();
    bool opened = false;
    // remove() stands before `opened`, since || would otherwise skip it after the first opened
    // group.
    for (const Group& group : groups_)
        if (group.begin <= place && place < group.end) opened = closedGroups_.remove(group.key) || opened;
    return opened;
}

// --- Added and removed records ---

void CxRows::ClearCaches() {
    rowOfRecord_.clear();
    summaries_.clear();
}

void CxRows::Append(int firstRecord, int count) {
    for (std::vector<int>* list : {&records_, &rows_}) {
        list->resize(list->size() + size_t(count));
        std::iota(list->end() - count, list->end(), firstRecord);
    }
    ClearCaches();
}

void CxRows::AddRecordWithoutRow(int record) {
    // Records from the new number on move up by one: when record 2 is added, 1, 2, 3 become 1, 3,
    // 4. Titles and footers are negative and stay as they are.
    for (std::vector<int>* list : {&records_, &rows_})
        for (int& other : *list) other += other >= record;
    showsAllInOrder_ = false;
    ClearCaches();
}

void CxRows::Remove(int record) {
    const auto place = std::ranges::find(records_, record) - records_.begin();
    // Deleting at position 2 turns the groups 0 to 3 and 3 to 5 into 0 to 2 and 2 to 4. A record
    // that was filtered out changes no group, but greater record numbers still go down by one.
    for (Group& group : groups_) {
        group.begin -= group.begin > place;
        group.end -= group.end > place;
    }
    for (std::vector<int>* list : {&records_, &rows_}) {
        std::erase(*list, record);
        for (int& other : *list) other -= other > record;
    }
    ClearCaches();
}
