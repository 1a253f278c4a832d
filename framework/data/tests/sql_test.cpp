/*
 * Checks that Sql fills its numbered places with literals that fit the type of each value, and
 * that the reading functions return the rows of such statements from the session's database.
 */
#include "framework/data/sql.h"

#include <gtest/gtest.h>

#include "platform/runtime/exceptions.h"
#include "tests/support/company_session.h"
#include "tests/support/printers.h"

namespace {

class SqlTexts : public testing::Test {
    CompanySession<> session_;
};

TEST_F(SqlTexts, ValuesBecomeLiteralsOfTheirType) {
    // A filled-in value isn't searched again, so the %2 inside the first one stays. A negative
    // number gets a space in front, since two minus signs would begin an SQL comment. An empty
    // list becomes NULL, so IN matches nothing, and %10 is the tenth value, not the first followed
    // by 0.
    const std::pair<QString, QString> cases[] = {
        {Sql(u"A = %1 AND B = %2", u"A%2'1"_s, 2025), u"A = 'A%2''1' AND B = 2025"_s},
        {Sql(u"%2 %1 %2", Raw(u"%2"_s), 'E'), u"'E' %2 'E'"_s},
        {Sql(u"%1, %2", 26005.5, 3.0), u"26005.5, 3.0"_s},
        {Sql(u"TUTAR-%1", -5), u"TUTAR- -5"_s},
        {Sql(u"IN (%1) IN (%2)", QStringList{u"a'"_s, u""_s}, QStringList()), u"IN ('a''','') IN (NULL)"_s},
        {Sql(u"LIKE 'A%' OR LIKE '%%1' OR %1", SqlDate(0)), u"LIKE 'A%' OR LIKE '%1' OR ''"_s},
        {Sql(u"%10 %1", 1, 2, 3, 4, 5, 6, 7, 8, 9, 10), u"10 1"_s},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(text, expected);
    // A place without a value and a number without an SQL form raise errors instead of reaching
    // the database.
    EXPECT_THROW(Sql(u"%1 %2", 1), EConvertError);
    EXPECT_THROW(Sql(u"%1", std::nan("")), EConvertError);
}

TEST_F(SqlTexts, ReadOneValueOrAllRows) {
    for (const int number : {1, 2})
        ExecuteSql(
            Sql(u"INSERT INTO PERKOD1 (GRUP_KOD, GRUP_ISIM) VALUES (%1, %2)", u"%'"_s + QString::number(number), u"Ş"));
    const QString ours = u" FROM PERKOD1 WHERE GRUP_ISIM = 'Ş'"_s;
    QStringList codes;
    for (const TXQuery& row : Rows(u"SELECT GRUP_KOD"_s + ours + u" ORDER BY GRUP_KOD"_s))
        codes.append(row.Field(0)->AsString());
    EXPECT_EQ(codes, (QStringList{u"%'1"_s, u"%'2"_s}));
    EXPECT_EQ(ReadNumber(u"SELECT COUNT(*)"_s + ours), 2);

    const QString none = u"SELECT GRUP_KOD"_s + ours + u" AND 1 = 2"_s;
    EXPECT_FALSE(HasRow(none));
    EXPECT_FALSE(ReadText(none));
    for (const TXQuery& row : Rows(none)) ADD_FAILURE() << row.RecordCount();
}

}  // namespace
