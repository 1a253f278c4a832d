/*
 * Builds a wide payroll list of the refunds that employees earn with their receipts, for one
 * company. The form reads its program number to choose between current employees and leavers, and
 * hands that choice and the check box to a report thread. The thread's base class calls BeginList
 * for the titles and WriteEmployeeRow for the rows. The two build their cells separately, so a
 * column added to one must be added at the same place in the other, for both values of both flags.
 */
#include "module/tax/refund/f_gen_ind_bord.h"

#include "framework/controls/zel_bit_button.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/payslips/list_reports.h"
#include "module/selection/leavers.h"
#include "module/tax/refund/refund_thread.h"
#include "module/common/parameter_row.h"
#include "platform/controls/standard.h"

#include "module/tax/refund/f_gen_ind_bord.form.inc"

namespace {

const ProgramForm<TF_GenIndBord> registration;

constexpr int LeaversProgram = 165, ExitDateField = 14, NameWidth = 25;

class TGenIndBordrosu : public TRefundThread {
public:
    TGenIndBordrosu(TRaporForm& form, bool listsLeavers, bool showsPaidAmounts)
        : TRefundThread(form, CurrentCompany()), listsLeavers_(listsLeavers), showsPaidAmounts_(showsPaidAmounts) {
        // Set in the body because the flag belongs to the base class; it must be set before the
        // thread writes the heading and the totals.
        isPayroll_ = true;
    }

private:
    void BeginList(const MonthResults& payroll) override {
        WriteTitleAt(5, PayrollText(listsLeavers_ ? 1115 : 1066));
        Skip(1);
        Values upper(2), middle{PayrollText(1081), PayrollText(1082)};
        std::vector<ReportColumn> columns{{PayrollText(1098)}, {PayrollText(1099)}};
        // Adds one amount column with its three lines of title, so that these stay aligned. A text
        // number of 0 leaves the top line blank.
        const auto add = [&](int first, int second, const QString& third) {
            upper.push_back(first ? PayrollText(first) : QString());
            middle.push_back(PayrollText(second));
            columns.push_back(AmountColumn(third));
        };
        // The texts are numbered in column order: column 1 takes 1068, 1084 and 1101. Column 0
        // shows last year's dates instead of text 1100.
        for (int i = 0; i < 8; ++i) add(1067 + i, 1083 + i, i == 0 ? LastYearOf(payroll.month) : PayrollText(1100 + i));
        if (showsPaidAmounts_) {
            add(1075, 1091, PayrollText(1108));
            add(1076, 1092, PayrollText(1109));
            add(1077, 1093, GetMonthName(payroll.month.month));
            add(0, 1094, PayrollText(1111));
            add(1078, 1095, PayrollText(1112));
            if (!listsLeavers_) add(1079, 1096, PayrollText(1113));
        } else {
            add(1080, 1097, PayrollText(1114));
        }
        WriteUpperTitles(std::move(upper));
        WriteUpperTitles(std::move(middle));
        WriteTitles(std::move(columns));
        Skip(1);
    }

    void WriteEmployeeRow(const RefundEmployee& employee) override {
        // The binding goes by the order of the members in RefundReceipts, which the ledger also
        // relies on when it fills them.
        const auto [invoices, base, tax] = employee.account.receipts;
        // Someone who leaves during the month passes both tests, and so appears in both programs.
        if (invoices == 0 || !(listsLeavers_ ? employee.HasLeft() : employee.IsEmployed())) return;
        const double share = base * Amount(employee.payroll.queries.Glob(), u"OZELINDORAN") / 100;
        // The deduction is a third of the receipts, up to a percentage of the base. With receipts
        // of 3000, a base of 4000 and 35 percent, it is min(1000, 1400) = 1000.
        const double deducted = std::min(invoices / 3, share);
        const double refund = employee.Refund();
        Values values{QString::number(++Sira), NameOf(employee.row).left(NameWidth)};
        values.insert(values.end(),
                      {base, tax, invoices, invoices / 3, share, deducted, base - deducted, tax - refund, refund});
        if (showsPaidAmounts_) AddPaidAmounts(values, employee, refund);
        AddRow(std::move(values));
    }

    // For a refund of 500, with 250 settled before the month and 90 in it, 160 remains. A leaver's
    // row shows 340 and 160, then the stamp tax on the 160 and the net; a current employee's shows
    // 250, 90, the stamp tax on the 90, the net and 160.
    void AddPaidAmounts(Values& values, const RefundEmployee& employee, double refund) const {
        const puantaj_record pj = employee.Calculate();
        const double settled = employee.account.SettledBeforeMonth();
        const double ofMonth = pj.vi_mat + employee.account.refundOfParts;
        const double remainder = refund - settled - ofMonth;
        if (listsLeavers_) {
            const double stamp = employee.StampTaxOn(remainder);
            values.insert(values.end(), {settled + ofMonth, remainder, stamp, remainder - stamp});
        } else {
            const double stamp = pj.vidvtut + employee.account.stampTaxOfParts;
            values.insert(values.end(), {settled, ofMonth, stamp, ofMonth - stamp, remainder});
        }
    }

    const bool listsLeavers_, showsPaidAmounts_;
    int Sira = 0;
};

}  // namespace

void TF_GenIndBord::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk2::FormCreate(Sender);
    LandScape->SetItemIndex(1);
    const bool listsLeavers = ZelPrgNo() == LeaversProgram;
    SetCaption(PayrollText(listsLeavers ? 1117 : 1116));
    if (listsLeavers) IncludeLeaversSinceLastYear(*this, ExitDateField, CompanyMonth::Current());
}

void TF_GenIndBord::RaporBtn1Click(TObject* Sender) {
    TZuvuOnSorguFormEk2::RaporBtn1Click(Sender);
    const bool listsLeavers = ZelPrgNo() == LeaversProgram;
    if (listsLeavers) IncludeLeavers(*this);
    TRaporThread::Run<TGenIndBordrosu>(CreateReportWindow(*this), listsLeavers, C_Odm->Checked());
}

#include "moc_f_gen_ind_bord.cpp"
