/*
 * Fixes by example how FitColumnWidths shares out the available width; a column of width -1 takes
 * no part and stays -1.
 */
#include "framework/grids/column_fit.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

TEST(ColumnFit, WidthGoesToNumbersThenToCutTextsThenToAll) {
    const std::vector<ColumnToFit> columns = {{100, 160, false}, {-1, 50, false}, {60, 80, true}};
    EXPECT_THAT(FitColumnWidths(columns, 150, 1000), ElementsAre(100, -1, 80));
    EXPECT_THAT(FitColumnWidths(columns, 200, 1000), ElementsAre(120, -1, 80));
    // The needs of 160 and 80 leave 60 over, split 2 to 1 like the needs: 160 + 40 and 80 + 20.
    EXPECT_THAT(FitColumnWidths(columns, 300, 1000), ElementsAre(200, -1, 100));
    EXPECT_THAT(FitColumnWidths(columns, 2000, 1000), ElementsAre(320, -1, 160));
    EXPECT_THAT(FitColumnWidths(columns, 2000, 250), ElementsAre(250, -1, 160));
    EXPECT_THAT(FitColumnWidths({{100, 40, false}, {60, 80, true}}, 150, 1000), ElementsAre(70, 80));
    EXPECT_THAT(FitColumnWidths({{100, 40, false}, {60, 80, false}}, 165, 1000), ElementsAre(85, 80));
    EXPECT_THAT(FitColumnWidths({{100, 90, false}, {60, 80, false}}, 165, 1000), ElementsAre(90, 75));
}
