/*
 * Lists each employee's refund with a column for each allowance month from January to the current
 * one. BeginList chooses the months and writes the titles, and WriteEmployeeRow goes through the
 * same months_, so values and titles match only if BeginList has run first.
 */
#include "module/tax/refund/f_ay_mah.h"

#include "framework/controls/zel_bit_button.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/engine/calculation/premium_steps.h"
#include "module/payslips/list_reports.h"
#include "module/payslips/report_texts.h"
#include "module/tax/refund/refund_thread.h"
#include "module/common/parameter_row.h"
#include "platform/controls/standard.h"

#include "module/tax/refund/f_ay_mah.form.inc"

namespace {

const ProgramForm<TF_AyMah> registration;

class TAyMahIcm : public TRefundThread {
    using TRefundThread::TRefundThread;

    void BeginList(const MonthResults& payroll) override {
        QStringList titles{PayrollText(1120)};
        for (YearMonth month{payroll.month.year, 1}; month <= payroll.month; ++month.month) {
            // A month outside the allowance period gets neither a title nor a value.
            if (!IsAllowancePeriod(month.year, month.month, payroll.queries.Glob())) continue;
            months_.push_back(month);
            titles.append(GetMonthName(month.month));
        }
        Skip(1);
        WriteTitleAt(4, PayrollText(1127));
        Skip(1);
        WriteTitles(EmployeeColumns(titles << PayrollText(1121) << PayrollText(1122)));
    }

    // In the month of his exit, an employee gets the whole remaining refund.
    void WriteEmployeeRow(const RefundEmployee& employee) override {
        const RefundAccount& account = employee.account;
        if (account.receipts.FaturaTutari <= 0) return;
        const double refund = employee.Refund();
        const double ofPeriod = employee.Calculate().vi_mat;
        const YearMonth current = employee.payroll.month;
        const YearMonth exit = YearMonth::Of(employee.Exit());
        Values values{TrimLeadingBlanks(employee.Number()), NameOf(employee.row), refund};
        double offset = 0;
        for (const YearMonth month : months_) {
            // The current month is made up of its closed parts and the open part calculated above;
            // other months come from the account.
            const double paid =
                month == current ? ofPeriod + account.refundOfParts : account.refundsByMonth[size_t(month.month)];
            // With a refund of 300 and 50 in each of January and February, an exit in March shows
            // 200 there.
            values.push_back(month == exit ? refund - offset : paid);
            if (month != exit) offset += paid;
        }
        // An employee who stays beyond the current month has settled KalanInd and this period.
        // Otherwise the whole refund counts as settled, and the last column is 0.
        const double settled = exit > current ? account.KalanInd + ofPeriod : refund;
        values.insert(values.end(), {settled, refund - settled});
        AddRow(std::move(values));
    }

    std::vector<YearMonth> months_;
};

}  // namespace

void TF_AyMah::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk2::FormCreate(Sender);
    LandScape->SetItemIndex(1);
}

void TF_AyMah::RaporBtn1Click(TObject* Sender) {
    TZuvuOnSorguFormEk2::RaporBtn1Click(Sender);
    TRaporThread::Run<TAyMahIcm>(CreateReportWindow(*this), CurrentCompany());
}

#include "moc_f_ay_mah.cpp"
