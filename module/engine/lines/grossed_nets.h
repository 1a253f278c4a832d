#pragma once

#include <vector>

#include "module/engine/lines/item_lines.h"

// What was given anew: the line's value, its amount or what that follows from, or the item itself.
enum class LineChange { Value, Amount, Item };

struct RecalculatedLine {
    LineAmounts amounts;
    bool lacksGross = false;  // it pays nothing until that is found
};

// What becomes of a line that held `before`. `made` is what its item makes of it now, with a net only where the item
// itself gives one. As long as the same is paid, a net stays, and so does the gross that was found for it.
RecalculatedLine KeepNetIfUnchanged(const TDataSet& HesapDet, const LineAmounts& before, const LineAmounts& made,
                                    LineChange what);

// The lines of an employee's month that are calculated anew.
class GrossedNets {
public:
    explicit GrossedNets(const EmployeeMonth& month) : month_(month) {}

    // SicilAy has his card, too. Where the value stands in the line already, its amount was renewed.
    void SetValue(const TDataSet& SicilAy, const TDataSet& Sirket, ItemKey item, double value,
                  LineChange what = LineChange::Value) {
        Calculate(SicilAy, Sirket, item, ReadLine(month_, item), value, what);
    }
    void Calculate(const TDataSet& SicilAy, const TDataSet& Sirket, ItemKey item, const LineAmounts& before,
                   double value, LineChange what);
    void Write(ItemKey item, const RecalculatedLine& line);
    void AddLineWithoutGross(ItemKey item) { withoutGross_.push_back(item); }
    // Last of all, since each net comes on top of all other lines.
    void GrossUp(const TDataSet& SicilAy);

private:
    const EmployeeMonth month_;
    std::vector<ItemKey> withoutGross_;
};
