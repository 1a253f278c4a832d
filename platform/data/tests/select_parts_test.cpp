#include "platform/data/dialect/select_parts.h"

#include <gtest/gtest.h>

#include "platform/runtime/text.h"
#include "tests/support/printers.h"

TEST(SelectParts, StandAsTheyDoInTheStatement) {
    const auto parts = TakeSelectApart(
        uR"(select distinct A, (select MAX(B) from X where X.A=T.A) "FROM" from T left join (select * from Y where 1=1) Y on Y.A=T.A
 where T.A in (select A from T) order by T.A)"_s);
    ASSERT_TRUE(parts);
    EXPECT_EQ(parts->columns, uR"(distinct A, (select MAX(B) from X where X.A=T.A) "FROM")"_s);
    EXPECT_EQ(parts->tables, u"T left join (select * from Y where 1=1) Y on Y.A=T.A"_s);
    EXPECT_EQ(parts->rest, u"\n where T.A in (select A from T) order by T.A"_s);
    EXPECT_FALSE(parts->isListOfRows);
    EXPECT_TRUE(TakeSelectApart(u"SELECT * FROM T WHERE A='ORDER BY'"_s)->isListOfRows);
    EXPECT_EQ(TakeSelectApart(u"SELECT * FROM T"_s)->rest, u""_s);
    EXPECT_FALSE(TakeSelectApart(u"SELECT 1"_s));
    EXPECT_FALSE(TakeSelectApart(u"DELETE FROM T"_s));
}
