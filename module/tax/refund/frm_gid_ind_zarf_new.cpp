/*
 * Prints one page of fixed-width text for each selected employee who has receipts, with the
 * company, his number and name, and his refund. The thread walks through the selection, takes the
 * payroll results and the refund ledger of the employee's company, and lets EnvelopeOf compose the
 * lines. Employees of several companies may be mixed, as both are looked up by company for each
 * row.
 */
#include "module/tax/refund/frm_gid_ind_zarf_new.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/reports/rapor_form.h"
#include "module/common/file_text.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/payslips/list_reports.h"
#include "module/payslips/text_report_thread.h"
#include "module/engine/results/month_results.h"
#include "module/tax/refund/refund_ledger.h"
#include "module/common/parameter_row.h"
#include "platform/controls/standard.h"

#include "module/tax/refund/frm_gid_ind_zarf_new.form.inc"

namespace {

const ProgramForm<TfrmGidIndZarfNew> registration;

constexpr int Margin = 10, TitleWidth = 70, LineWidth = 79, LabelWidth = 43, AmountWidth = 15;

// The label is padded to 43 characters and the amount field takes 15, so the amounts stand below
// each other as long as no label is longer.
QString AmountLine(const QString& label, double amount) {
    return PadRightBlanks(label, LabelWidth) + FormatAmountField(AmountWidth, AmountDecimals(), true, amount);
}

QStringList EnvelopeOf(const TDataSet& employee, const MonthResults& payroll, const RefundReceipts& receipts) {
    const QString margin(Margin, u' ');
    const QString number = Text(employee, u"SICILNO");
    QStringList lines{PadRightBlanks(margin + Text(payroll.Row(), u"UNVAN"), TitleWidth),
                      PadRightBlanks(PayrollText(1479) + number, LineWidth),
                      PadRightBlanks(PayrollText(1480) + NameOf(employee), LineWidth)};
    // Before 2008 the envelope also shows how the refund came about: the base, the tax and the
    // receipts. Base and tax are labelled with the year before the one in OZIND_MAHSUP_YIL.
    if (!IsYearAtLeast(payroll.Row(), 2008)) {
        const QString lastYear = margin + QString::number(Count(payroll.queries.Glob(), u"OZIND_MAHSUP_YIL") - 1);
        lines << AmountLine(lastYear + PayrollText(1481), receipts.OzelIndirimMatrahi)
              << AmountLine(lastYear + PayrollText(1482), receipts.OzelIndirimGV)
              << AmountLine(PayrollText(1483), receipts.FaturaTutari);
    }
    return lines << AmountLine(PayrollText(1484), payroll.RefundOf(number, receipts));
}

class TGIndZarfi : public TTextReportThread {
    using TTextReportThread::TTextReportThread;

    void BuildReport() override {
        TXQuery StQuery(nullptr);
        StQuery.SQL()->SetText(u"SELECT * FROM SICILAYOTR"_s);
        RapFrm->SetWhereClause(StQuery);
        RapFrm->SetOrderByClause(StQuery);
        StQuery.Open();
        // Made from the open query, so the clauses of the user's selection must be in place and
        // the query opened before this.
        ResultsOfCompanies payrolls(StQuery);
        std::map<QString, RefundLedger> ledgers;
        for (; !StQuery.Eof() && !Terminated(); StQuery.Next()) {
            const MonthResults& payroll = payrolls.Of(Text(StQuery, u"ISYERI"));
            const CompanyMonth& month = payroll.month;
            // The ledger is read from the database only when a company first occurs; later
            // employees of that company find it in the map.
            const RefundLedger& ledger = ledgers.try_emplace(month.company, month).first->second;
            const RefundReceipts receipts = ledger.Of(Text(StQuery, u"SICILNO")).receipts;
            // Skips the page break too, so that no blank page comes out for an employee without
            // receipts.
            if (receipts.FaturaTutari == 0) continue;
            WriteLines(EnvelopeOf(StQuery, payroll, receipts));
            BreakPage();
        }
    }
};

}  // namespace

void TfrmGidIndZarfNew::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk::FormCreate(Sender);
    Perfore->SetText(u"33"_s);
    sirkum->Hide();
}

void TfrmGidIndZarfNew::RaporBtn1Click(TObject* Sender) {
    TZuvuOnSorguFormEk::RaporBtn1Click(Sender);
    // The report window is made here, before the thread starts that writes into it.
    TRaporForm& report = CreateTextFormReport(*this);
    TRaporThread::Run<TGIndZarfi>(report);
}

#include "moc_frm_gid_ind_zarf_new.cpp"
