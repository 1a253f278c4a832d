/*
 * Lists a refund for each employee, its stamp tax and the difference. The same form and thread
 * serve two programs: under LeaversProgram, listsLeavers_ limits the rows to those who left in the
 * payroll month and changes the title and the amounts. RaporBtn1Click decides this from the
 * program number and passes it to the thread.
 */
#include "module/tax/refund/f_cal_odm.h"

#include "framework/controls/zel_bit_button.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/payslips/list_reports.h"
#include "module/selection/leavers.h"
#include "module/tax/refund/refund_thread.h"
#include "module/common/parameter_row.h"
#include "platform/controls/standard.h"

#include "module/tax/refund/f_cal_odm.form.inc"

namespace {

const ProgramForm<TF_CalOdm> registration;

constexpr int LeaversProgram = 169, ExitDateField = 14;

class TCalOdem : public TRefundThread {
public:
    TCalOdem(TRaporForm& form, bool listsLeavers)
        : TRefundThread(form, CurrentCompany()), listsLeavers_(listsLeavers) {}

private:
    void BeginList(const MonthResults& payroll) override {
        Skip(1);
        WriteTitleAt(2, GetMonthName(payroll.month.month) + u' ' + PayrollText(listsLeavers_ ? 1135 : 1132));
        Skip(1);
        WriteTitles(EmployeeColumns({PayrollText(1129), PayrollText(1130), PayrollText(1131)}));
    }

    void WriteEmployeeRow(const RefundEmployee& employee) override {
        if (listsLeavers_ && !employee.payroll.month.Contains(employee.Exit())) return;
        const RefundAccount& account = employee.account;
        const puantaj_record pj = employee.Calculate();
        double refund = pj.vi_mat, stamp = pj.vidvtut;
        if (!listsLeavers_) {
            refund += account.refundOfParts;
            stamp += account.stampTaxOfParts;
        } else if (account.hasMonth) {
            // A leaver is listed with what is left of his refund: with 500 in all, 60 in this
            // period and a KalanInd of 300, that is 140. The stamp tax is worked out anew, as
            // pj.vidvtut belongs to pj.vi_mat.
            refund = employee.Refund() - pj.vi_mat - account.KalanInd;
            stamp = employee.StampTaxOn(refund);
        }
        // Only the test is rounded, so a refund of 0.004 gives no row, while a listed one keeps
        // its decimals.
        if (RoundAmount(refund) != 0) AddRow({employee.Number(), NameOf(employee.row), refund, stamp, refund - stamp});
    }

    const bool listsLeavers_;
};

}  // namespace

void TF_CalOdm::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk2::FormCreate(Sender);
    const bool listsLeavers = ZelPrgNo() == LeaversProgram;
    SetCaption(PayrollText(listsLeavers ? 1134 : 1133));
    if (listsLeavers) IncludeLeaversSinceLastYear(*this, ExitDateField, CompanyMonth::Current());
}

void TF_CalOdm::RaporBtn1Click(TObject* Sender) {
    TZuvuOnSorguFormEk2::RaporBtn1Click(Sender);
    TRaporThread::Run<TCalOdem>(CreateReportWindow(*this), ZelPrgNo() == LeaversProgram);
}

#include "moc_f_cal_odm.cpp"
