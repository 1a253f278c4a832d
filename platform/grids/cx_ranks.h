#pragma once

#include <span>
#include <vector>

class TcxGridColumn;

// The ranks of records in the ascending order of a column: empty cells first, then numbers and dates, then texts as the
// database sorts them. Equal values have the same rank. With ranks, sorting needs no more comparisons of values.
class CxRanks {
public:
    CxRanks(const TcxGridColumn& column, std::span<const int> records);

    int Of(int record) const { return ranks_[size_t(record)]; }
    // Records of equal values keep their order.
    void Sort(std::vector<int>& records, bool descending) const;

private:
    void RankByValue(const TcxGridColumn& column, std::span<const int> records);
    void RankByHandler(const TcxGridColumn& column, std::span<const int> records);

    std::vector<int> ranks_;  // by record
    int count_ = 1;           // rank 0 is that of empty cells
};
