/*
 * Checks in one table when a recalculated payroll line keeps the net amount it had and when the
 * new calculation replaces it. For each row, ItemOf builds the item that decides how the line is
 * treated, and KeepNetIfUnchanged gets the amounts before and after the calculation and what was
 * renewed. The result is compared as text, along with the flag for a line that still needs a
 * gross.
 */
#include "module/engine/lines/grossed_nets.h"

#include <gtest/gtest.h>

#include "platform/data/client_dataset.h"

namespace {

struct Kind {
    int tip;
    QStringView carpan;
};
constexpr Kind Pieces{1, u"M"}, Formula{2, u"X"}, Hours{1, u"S"}, Children{2, u"C"}, Marriage{2, u"V"},
    Premium{3, u"M"};

// The row is never posted, so its values are read while it is still being inserted, and SIRA_NO
// stays null.
std::unique_ptr<TDataSet> ItemOf(const Kind& kind) {
    auto item = std::make_unique<TClientDataSet>();
    item->FieldDefs = {{u"TIP"_s, ftInteger}, {u"SIRA_NO"_s, ftInteger}, {u"CARPAN"_s, ftString, 1}};
    item->Open();
    item->Insert();
    item->FieldByName(u"TIP")->SetAsInteger(kind.tip);
    item->FieldByName(u"CARPAN")->SetAsString(kind.carpan.toString());
    return item;
}

// By default arg keeps six significant digits: 5595.11 shows its cents, but 12345.67 would become
// 12345.7 and hide a small difference.
std::string TextOf(const LineAmounts& line) {
    return u"%1|%2|%3"_s.arg(line.deger).arg(line.tutar).arg(line.neti).toStdString();
}

}  // namespace

// The worker keeps 0.71491 of each gross lira, so 4,000 net need 5,595.11 gross, and 4,500 net need 6,294.50.
TEST(GrossedNets, NetAmountStaysWhileTheSameIsPaid) {
    using enum LineChange;
    // A calculated amount without a third number has a net of 0, that is, it isn't agreed as net.
    // Where the net is agreed and changes, the old gross no longer fits: tutar becomes 0 and
    // lacksGross is set. If tutar equalled neti before, as in {30, 4500, 4500}, there was no gross
    // to replace and the calculated 3,000 stays.
    const struct {
        const char* what;
        Kind kind;
        LineChange renewed;
        LineAmounts before, calculated, after;
        bool lacksGross = false;
    } cases[] = {
        {"the same value", Pieces, Value, {25, 5595.11, 4000}, {25, 3750}, {25, 5595.11, 4000}},
        {"the same before it has a gross", Pieces, Value, {25, 3750, 4000}, {25, 3750}, {25, 3750, 4000}},
        {"another value", Pieces, Value, {25, 5595.11, 4000}, {20, 3000}, {20, 3000, 0}},
        {"another one of a gross line", Pieces, Value, {25, 3750, 0}, {20, 3000}, {20, 3000, 0}},
        {"another one, agreed as net", Pieces, Value, {30, 6294.5, 4500}, {20, 3000, 3000}, {20, 0, 3000}, true},
        {"agreed, without a gross yet", Pieces, Value, {30, 4500, 4500}, {20, 3000, 3000}, {20, 3000, 3000}},
        {"the same amount", Pieces, Amount, {30, 6294.5, 4500}, {30, 4500, 4500}, {30, 6294.5, 4500}},
        {"what isn't due", Pieces, Value, {1, 6294.5, 4500}, {0, 6294.5, 6294.5}, {0, 6294.5, 4500}},
        {"a formula that gives the same", Formula, Value, {30, 5595.11, 4000}, {25, 4000}, {25, 5595.11, 4000}},
        {"a formula that doesn't", Formula, Value, {30, 5595.11, 4000}, {30, 4100}, {30, 4100, 0}},
        {"no longer agreed as net", Pieces, Item, {30, 4500, 4500}, {30, 4500}, {30, 4500, 0}},
        {"hours of a net wage", Hours, Value, {30, 8972, 6000}, {20, 3467, 4000}, {20, 0, 4000}, true},
        {"a card without a child more", Children, Value, {2, 979.14, 700}, {2, 500}, {2, 979.14, 700}},
        {"a marriage that has ended", Marriage, Value, {0, 699.39, 500}, {0, 0}, {0, 0, 0}},
        {"the exempt part of a premium", Premium, Value, {1, 300, 250}, {1, 400}, {1, 400, 250}},
    };
    for (const auto& c : cases) {
        const RecalculatedLine line = KeepNetIfUnchanged(*ItemOf(c.kind), c.before, c.calculated, c.renewed);
        EXPECT_EQ(TextOf(line.amounts), TextOf(c.after)) << c.what;
        EXPECT_EQ(line.lacksGross, c.lacksGross) << c.what;
    }
}
