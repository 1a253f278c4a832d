/*
 * Calls the DBO functions from within SQL statements, the way a query uses them, and checks the
 * amounts they return. Each test first prepares the rows that its function reads in a
 * PayrollMonth: items and lines, a severance item, or travel allowance brackets. The employee's
 * wage there is 30000 a month.
 */
#include <gtest/gtest.h>

#include "framework/data/sql.h"
#include "tests/support/payroll_month.h"
#include "tests/support/printers.h"

TEST(SuiteFunctions, UpdateStatementCalculatesLineAmounts) {
    PayrollMonth month;
    month.SetItem(1, 2, u"CARPAN"_s, u"G"_s);
    month.SetItem(1, 2, u"ISCI"_s, 1.5);
    month.SetLine(1, 2, u"DEGER"_s, 2);
    month.SetItem(2, 1, u"ISCI"_s, 250);  // a fixed amount
    TXQuery query(nullptr);
    query.Execute(
        u"UPDATE PUANTAJ SET TUTAR = DBO.TUTARHESAPLA(ISYERI,SICILNO,YIL,AY,AYICI,TIP,SIRA_NO,0,1,DEGER,'H',2,'E')"_s);
    // The second line pays 2 days at 1.5 times the daily wage: 30000 / 30 * 2 * 1.5 = 3000. The
    // fixed amount ignores the wage.
    EXPECT_EQ(month.Session.Database.Rows(u"SELECT TIP, SIRA_NO, TUTAR FROM TBLPUANTAJ ORDER BY TIP, SIRA_NO"_s),
              QStringList({u"1|1|30000"_s, u"1|2|3000"_s, u"2|1|250"_s}));

    // A raise for a month that has already been paid.
    month.Set(u"SICILAY"_s, u"UCRETI"_s, 33000);
    ASSERT_TRUE(query.RecSQL(u"SELECT DBO.TUTARHESAPLA('01','1001',2023,1,0,1,1,0,1,30,'E',2,'H') FROM SICIL"_s));
    // Only the difference is due for the 30 days: 33000 - 30000.
    EXPECT_EQ(query.Field(0)->AsFloat(), 3000);
}

TEST(SuiteFunctions, GiveTheYearlyAmountOfASeveranceItem) {
    PayrollMonth month;
    month.Session.Database.Driver().Execute(
        u"INSERT INTO KIDEMDET (ISYERI, HESAPKODU, TIP, SIRA_NO, CARPAN, ISCI, YARDIMAYI) VALUES ('01', 'AYLIK', 2, 1, 'M', 100, 12)"_s);
    TXQuery query(nullptr);
    // The text of an item, such as 2,1, fills two arguments of the call: kind and number.
    const auto amount = [&](const QString& item) {
        query.RecSQL(u"SELECT DBO.KIDTUTARHESAPLA('01','1001',2023,5,0,%1,2) FROM SICIL"_s.arg(item));
        return query.Field(0)->AsFloat();
    };
    // 100 in each of 12 months. An item without a row, as in the next line, gives 0.
    EXPECT_EQ(amount(u"2,1"_s), 1200);
    EXPECT_EQ(amount(u"2,9"_s), 0);
}

TEST(SuiteFunctions, FindTheTaxFreeTravelAllowance) {
    PayrollMonth month;
    month.Session.Database.Driver().Execute(
        u"INSERT INTO HARCIRAH (ISYERI, YIL, AY, ULKE, DILIM1, DEGER1, DILIM2, DEGER2) VALUES ('01', 2023, 1, 'D', 20000, 80, 40000, 100), ('01', 2023, 1, 'TR', NULL, 60, NULL, NULL)"_s);
    const auto freeIn = [](const QString& country) {
        return ReadNumber(u"SELECT DBO.HARCMUAFBUL('01','1001',2023,1,'%1') FROM SICIL"_s.arg(country));
    };
    // The wage of 30000 is above the first limit, 20000, and within the second, 40000, so the
    // second amount applies.
    EXPECT_EQ(freeIn(u"D"_s), 100);
    EXPECT_EQ(freeIn(u"TR"_s), 60) << "one amount for every wage";
    EXPECT_EQ(freeIn(u"X"_s), 0);
}
