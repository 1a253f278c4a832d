#include <gtest/gtest.h>

#include "framework/data/sql.h"
#include "tests/support/payroll_month.h"

namespace {

TEST(PastMonth, KeepsItsOwnExemptionWhenTheFlagHasChangedOrTheEmployeeHasLeft) {
    PayrollMonth month;
    month.Set(u"GLOB"_s, u"ASGUCRGV_MUAF"_s, u"E"_s);
    month.Set(u"SICILAY"_s, u"S_YEDEK2"_s, u"E"_s);
    const puantaj_record paid = month.Calculate();
    ASSERT_GT(paid.ASGUCRGV_IND, 0);
    month.Close();

    month.Set(u"SICILAY"_s, u"S_YEDEK2"_s, u"H"_s);
    EXPECT_EQ(month.Calculate({.Yil = 2023, .Ay = 1}).net_ucret, paid.net_ucret);

    ExecuteSql(u"DELETE FROM TBLSICILAY WHERE AY = 2"_s);
    EXPECT_EQ(month.Calculate({.Yil = 2023, .Ay = 1}).net_ucret, paid.net_ucret);
}

}  // namespace
