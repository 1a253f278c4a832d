/*
 * Writes one row for each company, with the number of its employees and the sums of their tax
 * remission. TKHK687Thread finds the employees and calls the three overrides in turn: the first
 * writes the titles and clears the sums, the second adds one employee, and the last writes the row
 * and its totals.
 */
#include "module/tax/reports/khk687_terkin_tutari_rap_form.h"

#include "framework/controls/zel_bit_button.h"
#include "module/common/payroll_text.h"
#include "module/payslips/list_reports.h"
#include "module/tax/reports/khk687_thread.h"
#include "platform/controls/standard.h"

#include "module/tax/reports/khk687_terkin_tutari_rap_form.form.inc"

namespace {

const ProgramForm<TKHK687TerkinTutariRapForm> registration;

class TKHK687TerkinTutariRapFormRapThread : public TKHK687Thread {
public:
    TKHK687TerkinTutariRapFormRapThread(TRaporForm& form, YearMonth period) : TKHK687Thread(form, period) {
        DisableSubtotals();
    }

private:
    void BeginCompany() override {
        Skip(1);
        std::vector<ReportColumn> columns{{PayrollText(14437)}};
        for (const int text : {14446, 14447}) columns.push_back({PayrollText(text), zdstNone, true});
        // These six titles belong to the six amounts of a Remission, in the same order.
        for (int text = 14448; text <= 14453; ++text) columns.push_back(AmountColumn(PayrollText(text)));
        WriteTitles(std::move(columns));
        sum_ = {};
        tesKapSigSay = 0;
    }

    void AddEmployee(const TXQuery&, const Remission& remission) override {
        // The amounts arrive already rounded, so a company's row is the exact sum of its
        // employees' rounded figures. The days aren't added, as this list has no column for them.
        std::ranges::transform(sum_.amounts, remission.amounts, sum_.amounts.begin(), std::plus());
        ++tesKapSigSay;
    }

    void EndCompany(const QString& company) override {
        // The first count covers the insured employees in the selection, the second only those
        // passed to AddEmployee.
        Values values{MonthText(), CountInsuredEmployees(company), tesKapSigSay};
        values.insert(values.end(), sum_.amounts.begin(), sum_.amounts.end());
        AddRow(std::move(values));
        AddTotals(1, PayrollText(14445));
    }

    Remission sum_;
    int tesKapSigSay = 0;
};

}  // namespace

void TKHK687TerkinTutariRapForm::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk::FormCreate(Sender);
    sirkum->Hide();
}

void TKHK687TerkinTutariRapForm::RaporBtn1Click(TObject* Sender) {
    TZuvuOnSorguFormEk::RaporBtn1Click(Sender);
    RunReport<TKHK687TerkinTutariRapFormRapThread>(CompanyMonth::Current());
}

#include "moc_khk687_terkin_tutari_rap_form.cpp"
