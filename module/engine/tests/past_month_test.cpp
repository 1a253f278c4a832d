/*
 * Checks that a closed month can be calculated again with the same result, and that a difference
 * paid for it later gets only the exemptions it has left.
 */
#include <gtest/gtest.h>

#include "framework/data/sql.h"
#include "tests/support/payroll_month.h"

namespace {

TEST(PastMonth, KeepsItsExemptionWhenTheMarkChangesOrTheEmployeeLeaves) {
    PayrollMonth month;
    month.Set(u"GLOB"_s, u"ASGUCRGV_MUAF"_s, u"E"_s);
    month.Set(u"SICILAY"_s, u"S_YEDEK2"_s, u"E"_s);
    const puantaj_record paid = month.Calculate();
    ASSERT_GT(paid.ASGUCRGV_IND, 0);
    month.Close();

    month.Set(u"SICILAY"_s, u"S_YEDEK2"_s, u"H"_s);
    EXPECT_EQ(month.Calculate({.Yil = 2023, .Ay = 1}).net_ucret, paid.net_ucret);

    // With the row of the open month gone, January can only be calculated from what was kept for
    // January itself.
    ExecuteSql(u"DELETE FROM TBLSICILAY WHERE AY = 2"_s);
    EXPECT_EQ(month.Calculate({.Yil = 2023, .Ay = 1}).net_ucret, paid.net_ucret);
}

// Of each of 22 meals, 110 are free of tax and 100.08 are free of premiums. The month has already paid 2,200 for 20 of
// them.
TEST(PastMonth, OwedMealGetsTheExemptionThatIsLeft) {
    PayrollMonth month;
    const std::pair<QString, Variant> meal[] = {{u"CARPAN"_s, u"M"_s},  {u"SSK_GUN"_s, u"H"_s}, {u"GV_MUAF"_s, 110},
                                                {u"CYEDEK4"_s, u"E"_s}, {u"CYEDEK1"_s, u"G"_s}, {u"FYEDEK1"_s, 30}};
    for (const auto& [column, value] : meal) month.SetItem(2, 1, column, value);
    month.SetLine(2, 1, u"DEGER"_s, 20);
    month.SetLine(2, 1, u"TUTAR"_s, 2200);
    month.Close();
    // This must come before the update, which only changes difference lines that already exist.
    month.CalculateDifference({2023, 1});
    ExecuteSql(u"UPDATE TBLFPUANTAJ SET DEGER = 2, TUTAR = 220 WHERE TIP = 2 AND SIRA_NO = 1"_s);
    const puantaj_record owed = month.Calculate({.Fark = true, .FarkYil = 2023, .FarkAy = 1});
    EXPECT_NEAR(owed.top_gv_muaf, 220, 0.001);
    // The premium exemption for 22 meals is 22 * 100.08 = 2,201.76. The 2,200 already paid leave
    // 1.76, so 220 - 1.76 = 218.24 bears premiums.
    EXPECT_NEAR(owed.ssk_isci_mat_hes, 218.24, 0.001);
}

}  // namespace
