/*
 * Checks that comma text ticks the items it names and that the ticks read back as bits.
 */
#include "framework/forms/check_list_values.h"

#include <gtest/gtest.h>

#include "platform/controls/list_box.h"

TEST(CheckListValues, CommaTextTicksTheItemsThatItNames) {
    TCheckListBox list;
    list.Items()->Append({u"Merkez"_s, u"Şube"_s, u"Depo, \"Ana\""_s});
    list.SetItemEnabled(1, false);
    // Item n counts as bit n, so items 0 and 2 give 1 + 4 = 5. The cases share one list: empty
    // text keeps the 2 before it, and one unknown name leaves nothing ticked.
    const std::pair<QString, int> cases[] = {
        {u"Şube"_s, 2}, {{}, 2}, {uR"(MERKEZ,"Depo, ""Ana""")"_s, 5}, {u"şube,yok"_s, 0}, {u"Şube merkez"_s, 3},
    };
    for (const auto& [text, bits] : cases) {
        SetCheckListByCommaText(list, text);
        EXPECT_EQ(GetCheckListBits(list), bits) << text.toStdString();
    }
}
