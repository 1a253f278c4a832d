/*
 * Turns the values of a column into small whole numbers, once, so that records can then be sorted
 * by counting instead of comparing. The constructor ranks by value or, if the program has a
 * compare handler, by that handler, which starts from the ranks by value. Sort is meant for the
 * ranked records only, since others have rank 0 whatever they contain.
 */
#include "platform/grids/cx_ranks.h"

#include <QHash>
#include <algorithm>
#include <numeric>

#include "platform/grids/cx_grid_table_view.h"

CxRanks::CxRanks(const TcxGridColumn& column, std::span<const int> records)
    : ranks_(size_t(column.View().RecordCount())) {
    if (column.View().OnCompare)
        RankByHandler(column, records);
    else
        RankByValue(column, records);
}

void CxRanks::RankByValue(const TcxGridColumn& column, std::span<const int> records) {
    // The cells 5, empty, 5, "b" and 2 get the ranks 2, 0, 2, 3 and 1, and count_ becomes 4. Empty
    // cells enter none of these lists and keep the 0 of ranks_.
    std::vector<std::pair<double, int>> numbers;  // with their records
    std::vector<std::pair<QString, int>> texts;   // each different text once, with its number
    std::vector<std::pair<int, int>> textOfRecord;
    QHash<QString, int> known;
    const bool isCheckBox = column.Editor() == TcxGridColumn::edCheckBox;
    for (const int record : records) {
        const Variant value = column.View().ValueOf(record, column);
        if (isCheckBox) {
            numbers.emplace_back(TcxGridColumn::IsChecked(value), record);
        } else if (value.VarType() == Variant::Type::Date) {
            if (value.Number() > EmptyDate) numbers.emplace_back(value.Number(), record);
        } else if (value.IsNumber()) {
            numbers.emplace_back(value.ToDouble(), record);
        } else if (QString key = DatabaseKey(value.ToText()); !key.isEmpty()) {
            int& number = known[key];
            // `known` already contains the new key here, so the numbers start at 1, and 0 means a
            // text not seen before.
            if (number == 0) texts.emplace_back(std::move(key), number = int(known.size()));
            textOfRecord.emplace_back(number, record);
        }
    }
    std::ranges::sort(numbers);
    for (size_t i = 0; i < numbers.size(); ++i) {
        if (i == 0 || numbers[i].first != numbers[i - 1].first) ++count_;
        ranks_[size_t(numbers[i].second)] = count_ - 1;
    }
    std::ranges::sort(texts, [](const auto& a, const auto& b) { return a.first < b.first; });
    std::vector<int> rankOfText(texts.size() + 1);
    for (const auto& [key, number] : texts) rankOfText[size_t(number)] = count_++;
    for (const auto& [number, record] : textOfRecord) ranks_[size_t(record)] = rankOfText[size_t(number)];
}

void CxRanks::RankByHandler(const TcxGridColumn& column, std::span<const int> records) {
    RankByValue(column, records);
    const std::vector<int> usual = ranks_;
    const auto compare = [&](int a, int b) {
        // The handler finds the usual order here and may replace it.
        int order = usual[size_t(a)] - usual[size_t(b)];
        column.View().OnCompare(const_cast<TcxGridColumn*>(&column), a, b, order);
        return order;
    };
    std::vector<int> sorted(records.begin(), records.end());
    std::ranges::stable_sort(sorted, [&](int a, int b) { return compare(a, b) < 0; });
    // The handler may place empty cells anywhere, so rank 0 is no longer reserved for them.
    count_ = 0;
    for (size_t i = 0; i < sorted.size(); ++i) {
        if (i == 0 || compare(sorted[i - 1], sorted[i]) != 0) ++count_;
        ranks_[size_t(sorted[i])] = count_ - 1;
    }
}

void CxRanks::Sort(std::vector<int>& records, bool descending) const {
    const auto placeOf = [&](int record) { return size_t(descending ? count_ - 1 - Of(record) : Of(record)); };
    std::vector<int> starts(size_t(count_) + 1);
    // Counting one place further makes starts[p] the number of records before place p once it is
    // summed up. The ranks 1, 0, 1 give 0, 1, 3: rank 0 goes to position 0, rank 1 to 1 and 2.
    for (const int record : records) ++starts[placeOf(record) + 1];
    std::partial_sum(starts.begin(), starts.end(), starts.begin());
    std::vector<int> sorted(records.size());
    for (const int record : records) sorted[size_t(starts[placeOf(record)]++)] = record;
    records = std::move(sorted);
}
