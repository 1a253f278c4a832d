/*
 * Recalculates the income tax of each month before the current one and lists it beside the tax
 * stored on the cards. The form starts a thread, which reads the cards by company, employee and
 * month and writes one wide row for each employee, with three columns for each month. The column
 * sums of that list then fill a second, short table with one row for each month. Both tables share
 * the base class's running totals, so the sums of the first are copied before the second begins.
 */
#include "module/tax/reports/gv_fark_rapor_form.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/reports/rapor_form.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/common/bordro_global_queries.h"
#include "module/common/payroll_text.h"
#include "module/engine/calculation/puantaj_hesap.h"
#include "module/payslips/list_reports.h"
#include "module/selection/leavers.h"
#include "module/tax/tax_report_thread.h"
#include "platform/controls/standard.h"
#include "platform/runtime/string_list.h"

#include "module/tax/reports/gv_fark_rapor_form.form.inc"

namespace {

const ProgramForm<TGVFarkRaporForm> registration;

enum Caption { Month = -4260, Difference = 1276, OldTax = 1913, NewTax = 1914, OldSum = 1915, NewSum = 1916 };
// Five columns that name the employee and three for each of twelve months give 41 columns.
// January's columns start at index 5, and December's at 5 + 3 * 11 = 38.
constexpr size_t NameColumns = 5, Columns = NameColumns + 3 * 12;

// Returns the column, counted from 0, for the old tax of a month. The columns for the new tax and the difference follow
// it.
constexpr size_t FirstColumnOfMonth(int month) { return NameColumns + 3 * size_t(month - 1); }

class TGVGarkRaporThread : public TTaxReportThread {
public:
    TGVGarkRaporThread(TRaporForm& form, YearMonth current, bool withLeavers)
        : TTaxReportThread(form), current_(current), fIstenCikanlarDahil(withLeavers) {
        // One row here gathers up to eleven KARTX records, one for each month before the current
        // one.
        DisableSubtotals();
    }

private:
    void BuildReport() override {
        TXQuery cards(nullptr);
        // Months from January up to, but not including, the current one are read, so a report for
        // January finds no cards. The inner query fetches the exemption from the month's SICILAY
        // record with AYICI = 0.
        cards.SQL()->SetText(Sql(
            u"SELECT KARTX.ISYERI, KARTX.SICILNO, KARTX.AY, KARTX.GV, KARTX.KUMGVMAT, KARTX.AYGVMAT, "
            "KARTX.ASGKUMGVMAT, KARTX.ASGUCRGV_MAT, SICILAYOTR.ADI, SICILAYOTR.SOYADI, SICILAYOTR.TCKIMLIK, (SELECT "
            "M.ASGGV_IND FROM SICILAY M WHERE %4) BASKAISTISNA FROM KARTX, %1 SICILAYOTR WHERE "
            "KARTX.ISYERI = SICILAYOTR.ISYERI AND KARTX.SICILNO = SICILAYOTR.SICILNO AND KARTX.YIL = %2 AND "
            "KARTX.AY >= 1 AND KARTX.AY < %3",
            Raw(fIstenCikanlarDahil ? u"SICILAYOTR"_s : u"SICILAYOTRBORDRO"_s), current_.year, current_.month,
            Raw(u"M.ISYERI = KARTX.ISYERI AND M.SICILNO = KARTX.SICILNO AND M.YIL = KARTX.YIL AND M.AY = KARTX.AY AND "
                "M.AYICI = 0"_s)));
        RapFrm->SetWhereClause(cards);
        // WriteEmployee stops at the first card with another company or number. Without this order
        // an employee's cards would be spread over several rows.
        cards.SQL()->Add(u"ORDER BY KARTX.ISYERI, KARTX.SICILNO, KARTX.AY"_s);
        cards.Open();
        Skip(1);
        // Without cards these zeros stay, and the second table still shows all twelve months.
        std::vector<double> Toplam(Columns);
        if (!cards.IsEmpty()) {
            namingColumns_ = 4;
            WriteHeadings();
            std::map<QString, TBordroGlobalQueries> parameters;
            // The tax parameters are loaded once for each company: try_emplace builds the queries
            // only if the map doesn't have the company yet. The loop has no Next, because
            // WriteEmployee moves the cards on itself.
            while (!cards.Eof() && !Terminated()) {
                const CompanyMonth month{current_, Text(cards, u"ISYERI")};
                WriteEmployee(cards, parameters.try_emplace(month.company, month).first->second.Gelir());
            }
            AddTotals(1, {});
            // This copy must be made before the next WriteTitles, which sets the totals to zero
            // for the new table.
            Toplam = Totals();
        }
        WriteTitles({{GetTextById(Month)},
                     AmountColumn(PayrollText(OldSum)),
                     AmountColumn(PayrollText(NewSum)),
                     AmountColumn(PayrollText(Difference))});
        for (int month = 1; month <= 12; ++month) {
            const size_t col = FirstColumnOfMonth(month);
            AddRow({GetMonthName(month), Toplam[col], Toplam[col + 1], Toplam[col + 2]});
        }
        AddTotals(1, {});
    }

    void WriteHeadings() {
        // A month's name stands above the first of its three columns. The last name is at index
        // 38, so the row needs 39 cells.
        Values months(FirstColumnOfMonth(12) + 1);
        std::vector<ReportColumn> columns;
        for (const int text : {579, 154, 164, 280, 1477}) columns.push_back({PayrollText(text)});
        for (int month = 1; month <= 12; ++month) {
            months[FirstColumnOfMonth(month)] = GetMonthName(month);
            for (const int text : {OldTax, NewTax, Difference}) columns.push_back(AmountColumn(PayrollText(text)));
        }
        WriteUpperTitles(std::move(months));
        // The colour is set after the queued row of month names has been written, so that row is
        // SatirNo - 1 by then. Adding 1 turns the indexes from 0 into the sheet's columns, which
        // count from 1.
        RunLater([this] {
            RapFrm->RenkAyari(SatirNo - 1, FirstColumnOfMonth(1) + 1, SatirNo - 1, FirstColumnOfMonth(12) + 1, clBlue);
        });
        WriteTitles(std::move(columns));
    }

    // Writes the row of one employee, and moves `cards` on to the next employee.
    void WriteEmployee(TXQuery& cards, const TDataSet& Gelir) {
        const QString company = Text(cards, u"ISYERI"), number = Text(cards, u"SICILNO");
        const TNormalPuantajHesap hesap(current_.year, current_.month);
        Values values = ValuesOf(cards, {u"ISYERI", u"SICILNO", u"ADI", u"SOYADI", u"TCKIMLIK"});
        // Months without a card stay at a numeric zero, so each row has all 41 values.
        values.resize(Columns, 0.0);
        for (; !cards.Eof() && Text(cards, u"ISYERI") == company && Text(cards, u"SICILNO") == number; cards.Next()) {
            const auto taxOn = [&](QStringView base, QStringView cumulativeBase) {
                const double ofMonth = Amount(cards, base);
                // The calculation gets the base of the earlier months and that of this month
                // separately. With a cumulative base of 30,000 and 10,000 for the month, it gets
                // 20,000 and 10,000. A month without a positive base has no tax.
                return ofMonth > 0 ? hesap.GelirVergisiHesapla(Amount(cards, cumulativeBase) - ofMonth, ofMonth, Gelir)
                                   : 0;
            };
            // The card has the tax that was withheld after the minimum wage's exemption, so the exemption is subtracted
            // here, too. Before that the tax isn't rounded, as in the payroll; otherwise a cent could appear as a
            // difference.
            const double exempt =
                ZeroIfNegative(taxOn(u"ASGUCRGV_MAT", u"ASGKUMGVMAT") - Amount(cards, u"BASKAISTISNA"));
            // An exemption above the tax gives zero, not a negative tax: 1,500 less 1,600 becomes
            // 0.
            const double due = RoundAmount(ZeroIfNegative(taxOn(u"AYGVMAT", u"KUMGVMAT") - exempt));
            const double withheld = RoundAmount(Amount(cards, u"GV"));
            const size_t col = FirstColumnOfMonth(Count(cards, u"AY"));
            values[col] = withheld;
            values[col + 1] = due;
            // A positive difference means that more was withheld than is due: 320 withheld and 300
            // due give 20.
            values[col + 2] = withheld - due;
        }
        AddRow(std::move(values));
    }

    const YearMonth current_;
    const bool fIstenCikanlarDahil;
};

}  // namespace

void TGVFarkRaporForm::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk::FormCreate(Sender);
    LandScape->SetItemIndex(1);
}

void TGVFarkRaporForm::RaporBtn1Click(TObject* Sender) {
    TZuvuOnSorguFormEk::RaporBtn1Click(Sender);
    const YearMonth current = CompanyMonth::Current();
    // The box acts in two places: here on the form's selection, and in the thread, where it
    // chooses SICILAYOTR instead of SICILAYOTRBORDRO.
    if (cbIstenCikanlarDahil->Checked()) {
        FarkYilAyKisitAyar(current.year, 1);
        IncludeLeavers(*this);
    }
    RunReport<TGVGarkRaporThread>(current, cbIstenCikanlarDahil->Checked());
}

#include "moc_gv_fark_rapor_form.cpp"
