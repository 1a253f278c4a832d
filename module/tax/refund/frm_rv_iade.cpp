/*
 * Lists the refunds of current employees or leavers month by month, up to the current month of the
 * company. The form packs its check boxes into a RefundPayrollOrder and starts the thread, whose
 * base class calls BeginList at each new company and WriteEmployeeRow for the rows after it.
 * Before 2008 the list also has four columns about receipts; from 2008 these stay as blank
 * columns. Titles and rows decide on the optional columns separately, so their conditions must
 * agree.
 */
#include "module/tax/refund/frm_rv_iade.h"

#include "framework/controls/zel_bit_button.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/payslips/list_reports.h"
#include "module/selection/leavers.h"
#include "module/tax/refund/refund_thread.h"
#include "module/common/parameter_row.h"
#include "platform/controls/standard.h"

#include "module/tax/refund/frm_rv_iade.form.inc"

namespace {

const ProgramForm<TfrmRVIade> registration;

constexpr int LeaversProgram = 165, NameWidth = 25, AllowanceYear = 2008;

// RaporBtn1Click fills the members by position, so their order here must match the order of the
// values there.
struct RefundPayrollOrder {
    bool listsLeavers = false;
    bool showsPaidAmounts = false, showsTitle = false, showsDuty = false;
};

class TVIadeBordrosu : public TRefundThread {
public:
    // The empty company makes the base class list the selected employees of all companies, one
    // company after the other.
    TVIadeBordrosu(TRaporForm& form, RefundPayrollOrder order) : TRefundThread(form, {}), order_(order) {
        isPayroll_ = true;
    }

private:
    static bool HasReceipts(const MonthResults& payroll) { return !IsYearAtLeast(payroll.Row(), AllowanceYear); }
    // Leavers have no such column, because their remainder stands in the column of a month.
    bool HasRemainder(const MonthResults& payroll) const {
        return !order_.listsLeavers && payroll.month.year < AllowanceYear;
    }

    void BeginList(const MonthResults& payroll) override {
        // The row numbers start at 1 again for each company.
        Sira = 0;
        WriteTitleAt(5, PayrollText(order_.listsLeavers ? 1526 : 1525));
        std::vector<ReportColumn> columns{{PayrollText(172)}, {PayrollText(284)}};
        if (order_.showsTitle) columns.push_back({PayrollText(235)});
        if (order_.showsDuty) columns.push_back({PayrollText(274)});
        if (HasReceipts(payroll)) {
            // Puts as many blank cells in front as there are columns so far, so the texts start
            // above the first amount. This works only while the amount columns are not yet added:
            // with both title and duty shown, four cells stay blank.
            const auto writeAbove = [&](std::initializer_list<int> texts) {
                Values titles(columns.size());
                for (const int text : texts) titles.push_back(PayrollText(text));
                WriteUpperTitles(std::move(titles));
            };
            writeAbove({1527, 1529, 1529, 1531, 1535});
            writeAbove({1528, 1534, 1530, 1532});
            for (const QString& title :
                 {LastYearOf(payroll.month), PayrollText(491), PayrollText(1533), PayrollText(1105)})
                columns.push_back(AmountColumn(title));
        } else {
            Skip(3);
            // Four untitled columns take the place of those about receipts, so the months begin at
            // the same column in any year. WriteEmployeeRow leaves the same four cells blank.
            columns.resize(columns.size() + 4);
        }
        for (int month = 1; month <= payroll.month.month; ++month) columns.push_back(AmountColumn(GetMonthName(month)));
        if (HasRemainder(payroll)) columns.push_back(AmountColumn(PayrollText(1079)));
        WriteTitles(std::move(columns));
        Skip(1);
    }

    void WriteEmployeeRow(const RefundEmployee& employee) override {
        const RefundReceipts& receipts = employee.account.receipts;
        if (!(order_.listsLeavers ? employee.HasLeft() : employee.IsEmployed())) return;
        // Receipts are a condition only before 2008; from then on nobody is left out for lack of
        // them.
        if (employee.payroll.month.year < AllowanceYear && receipts.FaturaTutari == 0) return;
        Values values{QString::number(++Sira), NameOf(employee.row).left(NameWidth)};
        if (order_.showsTitle) values.push_back(Text(employee.row, u"UNVAN"));
        if (order_.showsDuty) values.push_back(Text(employee.row, u"GOREVI"));
        double refund = 0;
        if (HasReceipts(employee.payroll)) {
            refund = employee.Refund();
            values.insert(values.end(), {receipts.OzelIndirimMatrahi, receipts.FaturaTutari,
                                         std::min(receipts.FaturaTutari, receipts.OzelIndirimMatrahi), refund});
        } else {
            values.resize(values.size() + 4);
        }
        if (order_.showsPaidAmounts) AddPaidAmounts(values, employee, refund);
        AddRow(std::move(values));
    }

    // A leaver gets the whole remaining refund in his last month.
    void AddPaidAmounts(Values& values, const RefundEmployee& employee, double refund) const {
        const RefundAccount& account = employee.account;
        const CompanyMonth& current = employee.payroll.month;
        // True for a leaver whose exit date is no later than the first day of the current month;
        // his last refund then belongs to an earlier column.
        const bool leftBefore = order_.listsLeavers && employee.Exit() <= current.FirstDay();
        double offset = 0;
        for (int month = 1; month < current.month; ++month) {
            const double paid = account.refundsByMonth[size_t(month)];
            // The month before the current one takes all that the earlier months left open. In
            // April, with a refund of 600 and 100 and 150 offset in January and February, March
            // shows 350, whatever was stored for it.
            values.push_back(leftBefore && month == current.month - 1 ? refund - offset : paid);
            offset += RoundAmount(paid);
        }
        // Fills the current month's column. No cell for a remainder has to follow, since only
        // leavers come here.
        if (leftBefore) return values.push_back(0.0);
        const double ofMonth = employee.Calculate().vi_mat + account.refundOfParts;
        // For a current employee with a refund of 600, 300 settled before and 90 this month, the
        // last two cells are 90 and 210.
        const double remainder = refund - account.SettledBeforeMonth() - ofMonth;
        values.push_back(order_.listsLeavers ? remainder : ofMonth);
        if (HasRemainder(employee.payroll)) values.push_back(remainder);
    }

    const RefundPayrollOrder order_;
    int Sira = 0;
};

}  // namespace

void TfrmRVIade::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk::FormCreate(Sender);
    sirkum->Hide();
    LandScape->SetItemIndex(1);
    const bool listsLeavers = ZelPrgNo() == LeaversProgram;
    SetCaption(PayrollText(listsLeavers ? 1526 : 1525));
    if (listsLeavers) IncludeLeaversSinceLastYear(*this, CikisTarIndex, CompanyMonth::Current());
}

void TfrmRVIade::RaporBtn1Click(TObject* Sender) {
    TZuvuOnSorguFormEk::RaporBtn1Click(Sender);
    // The check boxes are read here, so the thread works with a fixed copy of the choices.
    const RefundPayrollOrder order{ZelPrgNo() == LeaversProgram, C_Odm->Checked(), CB_Unv->Checked(),
                                   CB_Gov->Checked()};
    if (order.listsLeavers) IncludeLeavers(*this);
    TRaporThread::Run<TVIadeBordrosu>(CreateReportWindow(*this), order);
}

#include "moc_frm_rv_iade.cpp"
