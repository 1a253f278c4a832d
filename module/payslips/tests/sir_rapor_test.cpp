/*
 * Runs the company list report on the sample companies and compares its rows, column titles
 * included, with the expected text.
 */
#include <gmock/gmock.h>

#include "framework/controls/zel_bit_button.h"
#include "framework/database/sample_company.h"
#include "module/payslips/sir_rapor_sorgu_form.h"
#include "platform/controls/standard.h"
#include "tests/support/payroll_desktop.h"
#include "tests/support/report_user.h"

using testing::ElementsAre;

namespace {

class CompanyList : public testing::Test, protected PayrollDesktop {
protected:
    CompanyList() : PayrollDesktop(CreateSampleCompany) { Company.Database.LogIn(u"01"_s, true); }
};

TEST_F(CompanyList, HasEachCompanyOnceWithItsTitle) {
    // The leading equals sign checks that a title which looks like a formula still reaches the
    // cell as plain text.
    Company.Database.Driver().Execute(u"UPDATE TBLSIRKET SET UNVAN = '=ŞİRKET ' + ISYERI"_s);
    auto& form = Open<TSirRaporSorguForm>(183);
    EXPECT_EQ(form.OnSorguPCont->ActivePage(), form.PrintTabSheet);
    EXPECT_THAT(RowsOf(RunReport(form)),
                ElementsAre(u"Şirket Kodu|Şirket Ünvanı"_s, u"01|=ŞİRKET 01"_s, u"02|=ŞİRKET 02"_s));
}

}  // namespace
