/*
 * Fills the pages of a graphic form with the employees' allowances, 20 to a page, with a base,
 * this month's amount and a column for each month. FillAllowanceList passes the employees to
 * AllowanceList one by one; Add starts pages as needed, and each page gets its totals when the
 * next one begins or the list ends. Amounts of earlier months come from stored results, while the
 * open part of the current month is calculated.
 */
#include "module/tax/reports/allowance_list.h"

#include "framework/data/sql.h"
#include "module/common/employments.h"
#include "module/common/payroll_settings.h"
#include "module/engine/calculation/puantaj_hesap.h"
#include "module/payslips/report_texts.h"
#include "module/selection/graphic_form.h"
#include "module/engine/results/month_results.h"
#include "module/common/parameter_row.h"

namespace {

// Employees stand in rows 7 to 26 and the totals in row 27.
constexpr int RowsOfPage = 20, RowAboveList = 6, TotalsRow = RowAboveList + RowsOfPage + 1;
// A month's number is added to AmountColumn: January stands in column 7 and December in 18.
constexpr int BaseColumn = 4, AmountColumn = 6;  // columns for the months follow

QString AmountText(double amount) {
    return FloatToFixedText(amount, AmountDecimals(), false, FormatSettings::Invariant());
}

struct CompanyAllowances {
    explicit CompanyAllowances(const CompanyMonth& current)
        : yearlyWage(12 * GetFirstMinimumWageOfYear(current.company, current.year, current.month)),
          hesap(current.year, current.month) {
        // Earlier months are summed over all their parts, the current one only over closed parts.
        // In May, April is complete here, while the open part of May is left to Add.
        for (const TXQuery& row : Rows(Sql(u"SELECT SICILNO, AY, SUM(TVI_MAT) TVI_MAT FROM PUAN WHERE ISYERI = %1 AND "
                                           "YIL = %2 AND AY >= 1 AND (AY < %3 OR (AY = %3 AND AYICI <> 0)) "
                                           "GROUP BY SICILNO, AY",
                                           current.company, current.year, current.month)))
            storedAllowances[Text(row, u"SICILNO")][Count(row, u"AY")] = Amount(row, u"TVI_MAT");
    }

    const double yearlyWage;
    TNormalPuantajHesap hesap;
    std::map<QString, std::map<int, double>>
        storedAllowances;  // by employee and month; of the current month only closed parts
};

class AllowanceList {
public:
    AllowanceList(GraphicForm& form, TXQuery& employees, const AllowanceListOptions& options)
        : form_(form), options_(options), payrolls_(employees) {}

    void Add(const TXQuery& employee) {
        const QString code = Text(employee, u"ISYERI");
        const MonthResults& payroll = payrolls_.Of(code);
        CompanyAllowances& company = companies_.try_emplace(code, payroll.month).first->second;
        // Compares addresses, which works because a std::map never moves its elements.
        const bool isOtherCompany = std::exchange(lastCompany_, &company) != &company;
        // A page begins for the first employee, after 20 rows, and at a change of company unless
        // the companies are cumulated.
        if (!page_ || row_ == RowsOfPage || (isOtherCompany && !options_.isCumulated)) BeginPage(company);

        const QString number = Text(employee, u"SICILNO");
        const int current = payroll.month.month;
        // A copy, so that changing the current month below leaves the stored values alone.
        std::map<int, double> months = company.storedAllowances[number];
        // Must be read before the next line overwrites the current month.
        const double ofParts = options_.includesClosedParts ? months[current] : 0;
        // For someone who doesn't work in this month the amount is 0, even if closed parts have
        // one.
        months[current] = WorksIn(payroll.month.Employee(number)) ? payroll.OpenPart(number).vi_mat + ofParts : 0;
        const double rate = company.hesap.AsgariGecimIndirimOraniBul(number, payroll.Row());

        const QString i = QString::number(++row_);
        const int row = RowAboveList + row_;
        // Rounds before printing and adding, so that the totals match the printed amounts: with
        // two decimals, 10.004 twice gives 20.00, not 20.01. The row number ends the field's name,
        // as in Matrah3.
        const auto addAmount = [&](const QString& name, double amount, int column, double& total) {
            page_->Add(name + i, AmountText(RoundAmount(amount)), {row, column});
            total += RoundAmount(amount);
        };
        // This number runs on through all pages, while row_ starts again on each.
        page_->Add(u"Sira"_s + i, QString::number(++listed_));
        page_->Add(u"AdiSoyadi"_s + i, NameOf(employee), {row, 2});
        page_->Add(u"Oran"_s + i, FloatToText(rate, FormatSettings::Invariant()), {row, 3});
        // With a minimum wage of 1000 the yearly wage is 12000, and a rate of 50 gives a base of
        // 6000.
        addAmount(u"Matrah"_s, rate / 100 * company.yearlyWage, BaseColumn, totals_.base);
        addAmount(u"Tutar"_s, months[current], AmountColumn, totals_.amount);
        // Months without a stored amount get no field in the employee's row, but EndPage prints a
        // total for all twelve.
        for (const auto& [month, amount] : months)
            addAmount(u"A%1_"_s.arg(month), amount, AmountColumn + month, totals_.months.at(size_t(month)));
    }

    void EndPage() {
        if (!page_) return;
        page_->Add(u"MatrahToplam"_s, AmountText(totals_.base), {TotalsRow, BaseColumn});
        page_->Add(u"TutarToplam"_s, AmountText(totals_.amount), {TotalsRow, AmountColumn});
        for (int month = 1; month <= 12; ++month)
            page_->Add(u"A%1_Toplam"_s.arg(month), AmountText(totals_.months[size_t(month)]),
                       {TotalsRow, AmountColumn + month});
        // With running totals, a page shows the sum of all pages up to it.
        if (!options_.hasRunningTotals) totals_ = {};
    }

private:
    void BeginPage(const CompanyAllowances& company) {
        // Comes before page_ is replaced, because the totals belong on the old page.
        EndPage();
        page_ = page_ ? form_.AddPage() : form_.AddPage(u"Page1"_s, true);
        row_ = 0;
        page_->Add(u"YillilkBrut"_s, AmountText(company.yearlyWage), {3, BaseColumn});
        page_->Add(u"Yili"_s, QString::number(options_.year), {3, 17});
    }

    struct Totals {
        double base = 0, amount = 0;
        std::array<double, 13> months{};
    };

    GraphicForm& form_;
    const AllowanceListOptions options_;
    ResultsOfCompanies payrolls_;
    std::map<QString, CompanyAllowances> companies_;
    const CompanyAllowances* lastCompany_ = nullptr;
    std::optional<FormPage> page_;
    int row_ = 0, listed_ = 0;
    Totals totals_;
};

}  // namespace

void FillAllowanceList(GraphicForm& form, TXQuery& employees, const AllowanceListOptions& options,
                       const BatchRun::Progress& show) {
    AllowanceList list(form, employees, options);
    for (const TXQuery& employee : Rows(employees)) {
        show(WorkingOnText(Text(employee, u"SICILNO")));
        list.Add(employee);
    }
    // No further page begins after the last employee, so its totals are written here. Without
    // employees there is no page and nothing happens.
    list.EndPage();
}
