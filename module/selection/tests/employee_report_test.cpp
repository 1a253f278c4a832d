/*
 * Runs a small wage list from the employee selection form and compares its printed rows. TWageList
 * reads the selected employees, and the test hangs it on the report button, so that each run
 * passes through the form's own restrictions first.
 */
#include <gmock/gmock.h>

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/xquery.h"
#include "framework/reports/list_report_thread.h"
#include "module/selection/zuvu_on_sorgu_form_ek.h"
#include "platform/controls/standard.h"
#include "tests/support/payroll_desktop.h"
#include "tests/support/report_user.h"

using testing::ElementsAre;

namespace {

class TWageList : public TListReportThread {
    using TListReportThread::TListReportThread;

    void BuildReport() override {
        TXQuery rows(nullptr);
        OpenSelected(rows, u"SELECT * FROM SICILAYOTR"_s);
        WriteHeader({{u"Sicil"_s}, {u"Giriş"_s}, AmountColumn(u"Ücreti"_s)});
        ForEachRow(rows, [&] { WriteRow(ValuesOf(rows, {u"SICILNO", u"GIRISTARIHI", u"UCRETI"})); });
        WriteTotals(u"TOPLAM"_s);
    }
};

class EmployeeReport : public testing::Test, protected PayrollDesktop {
protected:
    EmployeeReport() : PayrollDesktop([](SqlDriver& driver) { CreateTestCompany(driver, 2024, 2); }) {}
};

TEST_F(EmployeeReport, AppliesTheUsersOwnRestrictionsToOneRunOnly) {
    Change(u"UPDATE TBLSICIL SET GIRISTAR = '2020-01-15'"_s);
    auto& form = Open<TZuvuOnSorguFormEk>();
    // The form's own click handling comes before the report, as the list reads what the form has
    // selected.
    form.RaporBtn1->OnClick = [&](TObject* sender) {
        form.RaporBtn1Click(sender);
        form.RunReport<TWageList>();
    };
    const auto nobody = ElementsAre(u"Sicil|Giriş|Ücreti"_s, u"TOPLAM||0,00"_s);
    const auto everybody = ElementsAre(u"Sicil|Giriş|Ücreti"_s, u"1001|15.01.2020|30.000,00"_s, u"TOPLAM||30.000,00"_s);
    // The entry date equals the bound, and "greater" leaves the bound out, so the first run finds
    // nobody. The second run finds the employee again without any change to the form, so the
    // restriction was dropped after the first.
    Restrict(form, {u"Giriş Tarihi"_s, IsGreater, {u"15.01.2020"_s}});
    KeepPicture(form, "employee_restrictions");
    EXPECT_THAT(RowsOf(RunReport(form)), nobody);
    EXPECT_THAT(RowsOf(RunReport(form)), everybody);
    // The company is in February 2024, so he left one day before the month began.
    Change(u"UPDATE TBLSICIL SET CIKISTAR = '2024-01-31'"_s);
    EXPECT_THAT(RowsOf(RunReport(form)), nobody) << "he left before the month";
}

}  // namespace
