#include <gmock/gmock.h>

#include "framework/reports/rapor_book.h"
#include "framework/visuals/chart_window.h"
#include "framework/visuals/form_bazinda_gorsel.h"
#include "module/period/month_transfer.h"
#include "platform/charts/chart_view.h"
#include "platform/charts/dashboard_card.h"
#include "platform/charts/dashboard_page.h"
#include "platform/components/messages.h"
#include "platform/controls/page_control.h"
#include "platform/workbook/spread_sheet.h"
#include "tests/support/payroll_desktop.h"
#include "tests/support/report_user.h"

namespace {

class SampleVisuals : public testing::Test, protected PayrollDesktop {};

TEST_F(SampleVisuals, EachVisualShowsClosedMonths) {
    BatchRun run(MonthTransferJob());
    for (int month = 0; month < 3; ++month)
        ASSERT_TRUE(SirketDevret(run, CompanyMonth::Current(u"01"_s), NewLines::ThirtyDays, GirisCikisAyri()));
    constexpr int first = 101, monthlyGross = 105, last = 110;
    VisualRestrictions all;
    for (int id = first; id <= last; ++id) all[id];
    const std::unique_ptr<TfrmFormBazindaGorsel> window(CreateComponent<TfrmFormBazindaGorsel>(nullptr, all));
    window->Show();

    for (int id = first; id <= last; ++id) {
        const int tab = (id - first) / 4;
        window->pgMain->SetActivePageIndex(tab);
        Settle();
        WaitUntil([&] { return !window->IsLoading(); }, Serving::Everything);
        const TDashboardCard& card = *window->CurrentBrowser()->Card(id);
        EXPECT_TRUE(!card.View->Shown().IsEmpty() || card.TableRowCount() > 0) << id;
        if ((id - first) % 4 == 0) KeepPicture(*window, ("dashboard_" + std::to_string(tab + 1)).c_str());
        if (id != monthlyGross) continue;
        EXPECT_THAT(card.View->Shown().labels, testing::ElementsAre(u"1/2025"_s, u"2/2025"_s, u"3/2025"_s));
        EXPECT_NEAR(card.View->Shown().series.at(0).values.at(1),
                    Company.Database.Value(u"SELECT SUM(TBRUT) FROM TBLPUAN WHERE ISYERI='01' AND AY=2"_s).ToDouble(),
                    0.005);
    }
}

TEST_F(SampleVisuals, ReportChartShowsSelectedCells) {
    TRaporForm& report = RunReport(Open<TOnSorguForm>(140));
    dynamic_cast<TdxSpreadSheet&>(*report.RaporBook->Control()).ActiveSheet().Select(WholeSheet);
    User.Form([](TForm& window) {
        EXPECT_FALSE(dynamic_cast<TChartWindow&>(window).View->Shown().IsEmpty());
        KeepPicture(window, "report_chart");
    });
    report.tbPrepGraphClick(nullptr);
}

}  // namespace
