#include <gtest/gtest.h>

#include "module/office/tests/office.h"

TEST(Year, AllOutputsAgreeToTheCentEachMonth) { Office().PassYear(); }

TEST(Year, TheMinimumWageOf2026IsPaidAfterDecemberIsClosed) {
    Office office({2025, 12}, {2025, 12});
    office.SetUpCompany();
    office.Hire(u"1"_s, {}, u"UCRETI=26005,50"_s);
    EXPECT_EQ(office.FinishMonth()[u"1"_s][u"net"_s], 22'104'67);
    office.Do({206, u"sicil_no=1; UCRETI=33030; F5"_s});
    const Figures paid = office.FinishMonth()[u"1"_s];
    EXPECT_EQ(paid[u"net"_s], 28'075'50);
    EXPECT_EQ(paid[u"employer"_s], 7'844'63);  // 21.75 per cent, and 2 for unemployment
}
