/*
 * Writes a numbered list of the employees whose income tax is remitted, with its own titles and
 * totals for each company. TKHK687Thread selects the employees, calculates the amounts and calls
 * the overrides here, which only lay out the result.
 */
#include "module/tax/reports/khk687_ucret_tesvik_tutar_hes_rap_form.h"

#include "framework/controls/zel_bit_button.h"
#include "module/common/payroll_text.h"
#include "module/payslips/list_reports.h"
#include "module/tax/reports/khk687_thread.h"
#include "module/common/parameter_row.h"
#include "platform/controls/standard.h"

#include "module/tax/reports/khk687_ucret_tesvik_tutar_hes_rap_form.form.inc"

namespace {

const ProgramForm<TKHK687UcretTesvikTutarHesRapForm> registration;

class TKHK687UcretTesvikTutarHesRapThread : public TKHK687Thread {
    using TKHK687Thread::TKHK687Thread;

    void BeginCompany() override {
        WriteCaption({PayrollText(14436)});
        Skip(1);
        // Six columns for the employee and the days come first, then six for the amounts, twelve
        // in all. AddEmployee must fill them in the same order, because values and titles are
        // matched only by position.
        std::vector<ReportColumn> columns;
        for (const int text : {172, 284, 14454, 14437, 14438}) columns.push_back({PayrollText(text)});
        columns.push_back({PayrollText(14439), zdstMiktar, true});
        for (const int text : {14440, 621, 14441, 14442, 14443, 14444})
            columns.push_back(AmountColumn(PayrollText(text)));
        WriteTitles(std::move(columns));
        // The numbering starts again at 1 for each company.
        siraNo = 0;
    }

    void AddEmployee(const TXQuery& employee, const Remission& remission) override {
        // The number is written as text, so AddRow can't take it for a figure to be summed.
        Values values{QString::number(++siraNo),
                      NameOf(employee),
                      Text(employee, u"TCKIMLIK"),
                      MonthText(),
                      Variant::Date(employee.FieldByName(u"GIRISTARIHI")->AsDateTime()),
                      remission.sgkGun};
        // The amounts were rounded by the base class and are appended unchanged, from the wage to
        // what is remitted.
        values.insert(values.end(), remission.amounts.begin(), remission.amounts.end());
        AddRow(std::move(values));
    }

    void EndCompany(const QString&) override { AddTotals(6, PayrollText(14445)); }

    int siraNo = 0;
};

}  // namespace

void TKHK687UcretTesvikTutarHesRapForm::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk::FormCreate(Sender);
    sirkum->Hide();
    LandScape->SetItemIndex(1);
}

void TKHK687UcretTesvikTutarHesRapForm::RaporBtn1Click(TObject* Sender) {
    TZuvuOnSorguFormEk::RaporBtn1Click(Sender);
    RunReport<TKHK687UcretTesvikTutarHesRapThread>(CompanyMonth::Current());
}

#include "moc_khk687_ucret_tesvik_tutar_hes_rap_form.cpp"
