/*
 * Splits an amount over the rows of kupur from the largest value down, as 380 into 200, 100, 50,
 * 20 and 10 when these exist.
 */
#include "module/common/denominations.h"

#include "framework/data/xquery.h"
#include "module/common/parameter_row.h"
#include "platform/runtime/rounding.h"

void CountDenominations(std::array<int, 21>& counts, double amount) {
    counts.fill(0);
    TXQuery denominations(nullptr);
    if (!denominations.RecSQL(u"select * from kupur order by deger desc"_s)) return;
    // The index advances for skipped rows too, so the place of a count is the row's place in the
    // descending order.
    for (size_t i = 0; !denominations.Eof(); denominations.Next(), ++i) {
        const double value = Amount(denominations, u"DEGER");
        if (value <= 0 || value > amount) continue;
        // Rounded first, since as a binary number 0.3 / 0.1 is a little less than 3.
        const double count = double(Truncate(RoundHalfAway(amount / value, 6)));
        if (i < counts.size()) counts[i] = int(count);
        // 0.3 - 0.2 gives slightly less than 0.1, and without the rounding a coin of 0.1 would
        // then be passed over.
        amount = RoundHalfAway(amount - count * value, 6);
    }
}
