/*
 * Lists, for one company, what each employee's refund amounts to, what was settled before this
 * month, what was then open, what this month pays and what is left. The form only starts the
 * thread; the base class reads the employees and adds up the columns.
 */
#include "module/tax/refund/f_top_kalid.h"

#include "framework/controls/zel_bit_button.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/payslips/list_reports.h"
#include "module/payslips/report_texts.h"
#include "module/tax/refund/refund_thread.h"
#include "module/common/parameter_row.h"

#include "module/tax/refund/f_top_kalid.form.inc"

namespace {

const ProgramForm<TF_TopKalid> registration;

class TTopKaliade : public TRefundThread {
    using TRefundThread::TRefundThread;

    void BeginList(const MonthResults& payroll) override {
        Skip(1);
        WriteTitleAt(3, PayrollText(1119));
        Skip(1);
        WriteTitles(EmployeeColumns({PayrollText(1120), PayrollText(1121), PayrollText(1122),
                                     GetMonthName(payroll.month.month) + u' ' + PayrollText(1123), PayrollText(1124)}));
    }

    void WriteEmployeeRow(const RefundEmployee& employee) override {
        const RefundAccount& account = employee.account;
        // Without a record for the current month, the account holds at most the values of the
        // employee's card, and he is left out.
        if (!account.hasMonth) return;
        const double refund = employee.Refund();
        const double open = refund - account.KalanInd;
        // A leaver is paid all that is open. With a refund of 500 and 300 settled, 50 of it in
        // closed parts, he gets 200 + 50 and 0 remains.
        const double paid = employee.HasLeft() ? open : employee.Calculate().vi_mat;
        AddRow({TrimLeadingBlanks(employee.Number()), NameOf(employee.row), refund, account.SettledBeforeMonth(),
                refund - account.SettledBeforeMonth(), paid + account.refundOfParts, open - paid});
    }
};

}  // namespace

void TF_TopKalid::RaporBtn1Click(TObject* Sender) {
    TZuvuOnSorguFormEk2::RaporBtn1Click(Sender);
    TRaporThread::Run<TTopKaliade>(CreateReportWindow(*this), CurrentCompany());
}

#include "moc_f_top_kalid.cpp"
