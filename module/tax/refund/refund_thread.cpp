/*
 * Drives the refund lists: it opens the selected employees, and for each company writes a heading,
 * lets the derived class write titles and rows, and closes with totals. A list covers one given
 * company or, if none is given, all companies of the selection in turn. The ledger in use is that
 * of the company being listed, so it is replaced whenever the company changes.
 */
#include "module/tax/refund/refund_thread.h"

#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/common/workplace_number.h"
#include "module/payslips/list_reports.h"
#include "module/payslips/report_texts.h"
#include "module/common/row_texts.h"

namespace {

enum Caption {
    Address = 155,
    SskNumber = 244,
    Total = 528,
    Title = 574,
    TaxOffice = 575,
    Period = 576,
    Name = 1099,
    EmployeeNumber = 1125
};

}  // namespace

double RefundEmployee::StampTaxOn(double refund) const {
    const TDataSet& law = payroll.queries.Glob();
    // The rate is per thousand: a rate of 6 on a refund of 500 gives 3. If the parameters switch
    // the tax off, the result is 0.
    return IsYes(law, u"OZIND_DAMGA") ? RoundAmount(Amount(law, u"OZIND_DAMGA_ORAN") * refund / 1000) : 0;
}

// A company's list ends when the next one begins, so the last list is closed after the loop. The
// rows must come grouped by company; otherwise a company would get several headings and totals.
void TRefundThread::BuildReport() {
    TXQuery Master(nullptr);
    if (company_.isEmpty())
        OpenByCompany(Master, u"SELECT * FROM SICILAYOTR"_s);
    else
        OpenSelected(Master, Sql(u"SELECT * FROM SICILAYOTR WHERE ISYERI = %1", company_));
    ResultsOfCompanies payrolls(Master);
    std::optional<RefundLedger> ledger;
    const MonthResults* listed = nullptr;
    bool isInOneMonth = true;
    const auto endList = [this] { AddTotals(isPayroll_ ? 2 : 1, PayrollText(Total)); };
    const auto beginList = [&](const MonthResults& payroll) {
        if (listed) {
            endList();
            PrepareNextCompany(2);
            // Column titles name the months up to the company's current one. They can only be repeated on each page if
            // all companies are in the same month.
            isInOneMonth &= YearMonth(listed->month) == payroll.month;
            if (!isInOneMonth) StopRepeatingRows();
        }
        // Set before the rows are written, because the comparison of addresses in the loop tells
        // by it whether a new company has begun.
        listed = &payroll;
        ledger.emplace(payroll.month);
        WriteCompanyHeading(payroll);
        BeginList(payroll);
    };
    // A single company gets its heading and totals even if no employee is selected; without a
    // given company, an empty selection prints nothing.
    if (!company_.isEmpty()) beginList(payrolls.Of(company_));
    ForEachRow(Master, [&] {
        const MonthResults& payroll = payrolls.Of(company_.isEmpty() ? Text(Master, u"ISYERI") : company_);
        if (&payroll != listed) beginList(payroll);
        ShowStatus(WorkingOnText(NameOf(Master)));
        WriteEmployeeRow({Master, payroll, ledger->Of(Text(Master, u"SICILNO"))});
    });
    if (listed) endList();
}

void TRefundThread::WriteCompanyHeading(const MonthResults& payroll) {
    const TDataSet& company = payroll.Row();
    const std::pair<int, QString> lines[] = {
        {Title, Text(company, u"UNVAN")},
        {Address, AddressOf(company)},
        {SskNumber, isPayroll_ ? WorkplaceNumber(company).TextForBoxes() : Text(company, u"SSK_NO")},
        {TaxOffice, JoinedColumns(company, {u"V_DAIRE", u"V_HESAPNO"}, u"   "_s)},
        {Period, u"%1 / %2"_s.arg(payroll.month.month).arg(payroll.month.year)},
    };
    for (const auto& [label, value] : lines) WriteCaption({PayrollText(label) + u" : "_s + value});
}

// Columns count from 1: for 5, four blank cells precede the title. A col of 0 is not allowed, as
// back() needs an element.
void TRefundThread::WriteTitleAt(int col, const QString& title) {
    Values values(static_cast<size_t>(col));
    values.back() = title;
    WriteCaption(std::move(values));
}

std::vector<ReportColumn> TRefundThread::EmployeeColumns(const QStringList& amounts) {
    std::vector<ReportColumn> columns{{PayrollText(EmployeeNumber)}, {PayrollText(Name)}};
    for (const QString& title : amounts) columns.push_back(AmountColumn(title));
    return columns;
}

QString TRefundThread::LastYearOf(YearMonth month) { return u"01/01/%1-31/12/%1"_s.arg(month.year - 1); }
