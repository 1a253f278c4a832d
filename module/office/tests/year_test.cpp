/*
 * Takes a test office through whole payroll months and compares the outcome with fixed amounts in
 * hundredths, so 22'104'67 stands for 22,104.67.
 */
#include <gtest/gtest.h>

#include "module/office/tests/office.h"

TEST(Year, AllOutputsAgreeToTheCentEachMonth) { Office().PassYear(); }

TEST(Year, TheMinimumWageOf2026IsPaidAfterDecemberIsClosed) {
    Office office({2025, 12}, {2025, 12});
    office.SetUpCompany();
    office.Hire(u"1"_s, {}, u"UCRETI=26005,50"_s);
    EXPECT_EQ(office.FinishMonth()[u"1"_s][u"net"_s], 22'104'67);
    // Entered after the first FinishMonth, so December keeps 26,005.50 and the next month is paid
    // from 33,030.
    office.Do({206, u"sicil_no=1; UCRETI=33030; F5"_s});
    const Figures paid = office.FinishMonth()[u"1"_s];
    // 33,030 less 15 % (4,954.50).
    EXPECT_EQ(paid[u"net"_s], 28'075'50);
    EXPECT_EQ(paid[u"employer"_s], 7'844'63);  // 21.75 %, and 2 % for unemployment
}

// For each of two children 2 % of the minimum wage are exempt from premiums, and 10 % for the family.
TEST(Year, DefaultAllowancesHavePremiumExemptions) {
    Office office({2026, 1}, {2026, 1});
    office.SetUpCompany();
    office.Do({21, u"HesapKodu=AYLIK; YarSiraNo=3; YarIsci=1000; F5"_s});
    office.Do({21, u"HesapKodu=AYLIK; YarSiraNo=4; YarIsci=4000; F5"_s});
    office.Hire(u"1"_s, u"cocuk_adedi=2; medeni_hali_rg__2=0; ES_SSK"_s, u"UCRETI=40000"_s);
    const Figures paid = office.FinishMonth()[u"1"_s];
    // 40,000 wage, 2 × 1,000 for the children and 4,000 for the family.
    EXPECT_EQ(paid[u"gross"_s], 46'000'00);
    EXPECT_EQ(paid[u"premium base"_s], 46'000'00 - 2 * 660'60 - 3'303'00);
}
