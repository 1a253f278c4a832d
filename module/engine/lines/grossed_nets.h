#pragma once

#include <vector>

#include "module/engine/lines/item_lines.h"

// What has changed: the line's value, its amount (or what the amount depends on), or the definition of its item.
enum class LineChange { Value, Amount, Item };

struct RecalculatedLine {
    LineAmounts amounts;
    bool lacksGross = false;  // the amount is 0 until GrossUp finds the gross
};

// Returns what a line that held `before` contains after a change. `made` is what its item gives now, with a net only
// where the item itself defines one. As long as the same is paid, the line keeps its net and the gross that was found
// for it.
RecalculatedLine KeepNetIfUnchanged(const TDataSet& HesapDet, const LineAmounts& before, const LineAmounts& made,
                                    LineChange what);

// Recalculates lines of an employee's month, and finds the gross of their nets.
class GrossedNets {
public:
    explicit GrossedNets(const EmployeeMonth& month) : month_(month) {}

    // Writes `value` into a line and recalculates it. `SicilAy` must also have the columns of the employee's card. If
    // the line already holds the new value, pass LineChange::Amount.
    void SetValue(const TDataSet& SicilAy, const TDataSet& Sirket, ItemKey item, double value,
                  LineChange what = LineChange::Value) {
        Calculate(SicilAy, Sirket, item, ReadLine(month_, item), value, what);
    }
    void Calculate(const TDataSet& SicilAy, const TDataSet& Sirket, ItemKey item, const LineAmounts& before,
                   double value, LineChange what);
    void Write(ItemKey item, const RecalculatedLine& line);
    void AddLineWithoutGross(ItemKey item) { withoutGross_.push_back(item); }
    // Finds the missing grosses. Call it last, since each net is paid on top of all other lines.
    void GrossUp(const TDataSet& SicilAy);

private:
    const EmployeeMonth month_;
    std::vector<ItemKey> withoutGross_;
};
