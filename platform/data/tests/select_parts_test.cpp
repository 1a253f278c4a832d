/*
 * Checks the splitting of a SELECT into columns, tables and the rest, and the test that decides
 * whether a text may stand in brackets as an expression. Both have to tell the statement's own
 * words and brackets from those in subqueries, quoted names, literals and comments.
 */
#include "platform/data/dialect/select_parts.h"

#include <gtest/gtest.h>

#include "platform/runtime/text.h"
#include "tests/support/printers.h"

TEST(SelectParts, KeepTheTextOfTheStatement) {
    // The split belongs at the FROM before T. Those in the subqueries and the quoted name "FROM"
    // come earlier or later and must be passed over.
    const auto parts = SplitSelect(
        uR"(select distinct A, (select MAX(B) from X where X.A=T.A) "FROM" from T left join (select * from Y where 1=1) Y on Y.A=T.A
 where T.A in (select A from T) order by T.A)"_s);
    ASSERT_TRUE(parts);
    EXPECT_EQ(parts->columns, uR"(distinct A, (select MAX(B) from X where X.A=T.A) "FROM")"_s);
    EXPECT_EQ(parts->tables, u"T left join (select * from Y where 1=1) Y on Y.A=T.A"_s);
    EXPECT_EQ(parts->rest, u"\n where T.A in (select A from T) order by T.A"_s);
    EXPECT_FALSE(parts->isListOfRows);
    EXPECT_TRUE(SplitSelect(u"SELECT * FROM T WHERE A='ORDER BY'"_s)->isListOfRows);
    EXPECT_EQ(SplitSelect(u"SELECT * FROM T"_s)->rest, u""_s);
    // The comments are cut off, because anything put after "A -- ad" on the same line would become
    // part of the comment.
    const auto commented = SplitSelect(u"SELECT A -- ad\nFROM T -- tablo\nGROUP BY A"_s);
    EXPECT_EQ(commented->columns + u'|' + commented->tables, u"A|T"_s);
    EXPECT_TRUE(commented->isGrouped);
    EXPECT_FALSE(SplitSelect(u"SELECT 1"_s));
    EXPECT_FALSE(SplitSelect(u"DELETE FROM T"_s));
}

// A text is closed if brackets around it enclose all of it. "1) A, (2" has as many opening as
// closing brackets but ends the outer one early, and "1 --" would hide the closing one. Texts that
// can write, run a procedure or need a parameter are refused as well.
TEST(SelectParts, ClosedExpressionStaysInBracketsAndOnlyReads) {
    // Brackets, semicolons and comment signs inside a literal or a quoted name are plain text and
    // must not count.
    for (const char* text : {"A + 1", "SELECT MAX(B) FROM X\r\nWHERE X.A = T.A", "'a;b) -- /* INTO ''x'''",
                             "N'Şube' + [Kolon Adı]", "1 - -1", "SELECT 1 [Net (TL)] UNION ALL SELECT (SELECT 2)",
                             "SELECT TOP 1 A FROM (SELECT 1 A UNION SELECT 2) U"})
        EXPECT_TRUE(IsClosedExpression(QString::fromUtf8(text))) << text;
    // clang-format off
    for (const char* text : {
             "", " ", "1)", "(1", "1) A, (2", "1; DELETE FROM T", "1) A FROM T UNION SELECT (2",
             "1 --", "1 /* ( */ )", "1 /*", "1 -#0- (\r\n) FROM T WHERE (1=1)",
             "'a", "[a", "q'a'a') A FROM T WHERE ('a", "[a'] + ') A FROM T --'", "\"a'\" + '$0'", "`a`",
             "SELECT 1 INTO X", "select 1 into x", "EXEC P", "{call p}", "SELECT A FROM T FOR UPDATE",
             "SELECT A FROM OPENQUERY(S, 'DELETE FROM T')", "@a = 1", "?", ":a",
             "SELECT 1 SELECT 2", "SELECT 1 waitfor delay '23:00'", "SELECT 1 DENY SELECT ON T TO U"})
        EXPECT_FALSE(IsClosedExpression(QString::fromUtf8(text))) << text;
    // clang-format on
}
