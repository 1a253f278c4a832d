#include "module/common/months.h"

#include <gtest/gtest.h>

#include "framework/database/sample_company.h"
#include "module/common/bordro_global_queries.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "tests/support/company_session.h"
#include "tests/support/printers.h"

TEST(Months, ShiftingCrossesTheYearsEnd) {
    const std::pair<int, YearMonth> cases[] = {
        {0, {2024, 1}}, {-1, {2023, 12}}, {11, {2024, 12}}, {12, {2025, 1}}, {-25, {2021, 12}}};
    for (const auto& [months, expected] : cases) EXPECT_EQ((YearMonth{2024, 1}.Shifted(months)), expected) << months;
    EXPECT_EQ((YearMonth{2024, 2}.LastDay()), EncodeDate(2024, 2, 29));
}

TEST(Months, ReadingParametersOfAnotherMonthChangesNothing) {
    CompanySession<TPG_VClass> session([](SqlDriver& driver) { CreateTestCompany(driver, 2023, 1); });
    session.Database.LogIn(u"01"_s);
    session->SetIsYeri(u"01"_s);
    const CompanyMonth current = CompanyMonth::Current();
    EXPECT_EQ(current.Shifted(-1).Employee(u"A%1'2"_s).Part(2).Condition(u"P").text,
              u"P.ISYERI = '01' AND P.SICILNO = 'A%1''2' AND P.YIL = 2022 AND P.AY = 12 AND P.AYICI = 2");
    EXPECT_EQ(Amount(TBordroGlobalQueries(current).Glob(), u"ASG_UCRET"), 10008);

    const auto before = session.Database.Rows(u"SELECT ISYERI, YIL FROM TBLGELIR"_s);
    EXPECT_TRUE(TBordroGlobalQueries(current.Shifted(120)).Gelir().IsEmpty());
    EXPECT_EQ(session.Database.Rows(u"SELECT ISYERI, YIL FROM TBLGELIR"_s), before);
    {
        const InCompany other(u"02"_s);
        EXPECT_EQ(BuildWorkplaceFilter(), u"(ISYERI = '02')");
        EXPECT_EQ(session->IsYeri(), u"01");
    }
    EXPECT_EQ(CurrentCompany(), u"01");
}
