/*
 * Lists researchers with 36 columns that split days, bases, premiums and taxes into research,
 * other work and the whole. The form starts a report thread, which adds the open part of the month
 * to the closed parts for each employee and makes a row if there is research work. Titles, rows
 * and colour groups depend on the same column order, so a change in one must be made in all three.
 */
#include "module/tax/reports/arge_rapor_form.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/reports/rapor_form.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/payslips/list_reports.h"
#include "module/payslips/report_texts.h"
#include "module/engine/results/month_results.h"
#include "module/tax/reports/research_shares.h"
#include "module/tax/tax_report_thread.h"
#include "platform/controls/standard.h"

#include "module/tax/reports/arge_rapor_form.form.inc"

namespace {

const ProgramForm<TArgeRaporForm> registration;

constexpr int IdentityText = -2579;

class TArgeRaporThread : public TTaxReportThread {
    using TTaxReportThread::TTaxReportThread;

    void BuildReport() override {
        namingColumns_ = 3;
        TXQuery xqSicilayotr(nullptr);
        // The subquery takes YEDEK2_TERKIN from the SICILAY row with AYICI = 0 for the same
        // employee and month. RowOf needs it to decide about the insurance share.
        OpenSelected(xqSicilayotr,
                     Sql(u"SELECT SICILAYOTR.*, (SELECT YEDEK2_TERKIN FROM SICILAY M WHERE M.ISYERI = "
                         "SICILAYOTR.ISYERI AND M.SICILNO = SICILAYOTR.SICILNO AND M.YIL = SICILAYOTR.YIL AND M.AY = "
                         "SICILAYOTR.AY AND M.AYICI = 0) YEDEK2_TERKIN FROM SICILAYOTR WHERE ISYERI = %1",
                         company_));
        Skip(1);
        WriteTitles(Columns());
        // Colours apply to the last row written, so this follows the titles here and the totals
        // below.
        ColourGroups();
        ResultsOfCompanies payrolls(xqSicilayotr);
        ForEachRow(xqSicilayotr, [&] {
            const QString number = Text(xqSicilayotr, u"SICILNO");
            ShowStatus(WorkingOnText(number));
            const MonthResults& payroll = payrolls.Of(company_);
            const puantaj_record closed = ClosedPartsWithResearch(payroll, number);
            puantaj_record pj = closed;
            AddInWholeCents(pj, payroll.OpenPart(number));
            if (pj.Arge) AddRow(RowOf(xqSicilayotr, pj, closed, payroll));
        });
        AddTotals(1, {});
        ColourGroups();
    }

    // Four identity columns, three for days and 29 for amounts match the 36 values of RowOf one by
    // one.
    static std::vector<ReportColumn> Columns() {
        std::vector<ReportColumn> columns{
            {PayrollText(1952)}, {PayrollText(164)}, {PayrollText(280)}, {GetTextById(IdentityText)}};
        for (const int text : {1995, 1996, 1997}) columns.push_back({PayrollText(text), zdstMiktar, true});
        for (const int text :
             {1998, 1999, 2000, 2001, 2002, 2003, 2004, 2005, 2006,  1895,  2007,  2008,  2009,  2010, 2011,
              2012, 2013, 2014, 2015, 2016, 2017, 2018, 2019, 14479, 14480, 14481, 14482, 14483, 14484})
            columns.push_back(AmountColumn(PayrollText(text)));
        return columns;
    }

    // The month's results are passed by value, because the first step may clear some of them for
    // this row.
    static Values RowOf(const TXQuery& employee, puantaj_record pj, const puantaj_record& closed,
                        const MonthResults& payroll) {
        // With a YEDEK2_TERKIN of 0, the whole insurance base is shown as other work. This must
        // come before the premium shares are taken from pj.
        if (Amount(employee, u"YEDEK2_TERKIN") == 0) pj.arge_ssk_mat = pj.arge_ssk_isci = pj.arge_ssk_isvr = 0;
        Values values = ValuesOf(employee, {u"SICILNO", u"ADI", u"SOYADI", u"TCKIMLIK"});
        const auto add = [&](std::initializer_list<double> figures) {
            values.insert(values.end(), figures.begin(), figures.end());
        };
        // Adds three columns: a research part of 12 in a whole of 30 gives 12, 18 and 30.
        const auto addParts = [&](double research, double whole) { add({research, whole - research, whole}); };

        addParts(pj.IsFullTimeArge ? pj.toplam_gun : pj.maden_gun, pj.toplam_gun);
        addParts(pj.arge_ssk_mat, pj.ssk_isvr_mat_hes);
        // Worker and employer get seven columns each: three for unemployment, three for insurance
        // and one for the premium.
        for (const PremiumShares& side : {PremiumShares::OfWorker(pj), PremiumShares::OfEmployer(pj)}) {
            addParts(side.ResearchUnemployment(), side.unemployment);
            addParts(side.ResearchInsurance(), side.Insurance());
            add({side.premium});
        }
        // For research on the company's own site, the tax is withheld and then waived. In a technology zone, the wage
        // for research isn't part of the tax base.
        if (Count(employee, u"YERINDE_ARGE") == 1) {
            // The research base is capped at the whole base, so other work can't become negative:
            // 5,000 of research in a base of 4,000 gives 4,000, 0 and 4,000.
            addParts(std::min(pj.arge_gv_mat_hes, pj.gv_mat_hes), pj.gv_mat_hes);
            add({pj.gv_tut, pj.gv_tut - pj.arge_gv_terkin_tutar, pj.arge_gv_terkin_tutar});
        } else {
            addParts(pj.arge_gv_mat_hes, pj.arge_gv_mat_hes + pj.gv_mat_hes);
            const double untilNow = Amount(employee, u"GV_MAT") + Amount(employee, u"ARGE_GV_MAT");
            // The year's sums include the closed parts, and so does pj. Without the subtraction,
            // the tax would be counted from too high a sum.
            const double gvTut = payroll.TaxOn(untilNow - closed.gv_mat_hes - closed.arge_gv_mat_hes,
                                               pj.gv_mat_hes + pj.arge_gv_mat_hes);
            // As in the other branch, the columns are the full tax, the tax that remains and the
            // difference between them.
            add({gvTut, pj.gv_tut, gvTut - pj.gv_tut});
        }
        addParts(pj.arge_dv_mat_hes, pj.dv_mat_hes);
        add({pj.dv_tut, pj.dv_tut - pj.arge_dv_terkin, pj.arge_dv_terkin});
        return values;
    }

    // Colours the groups of columns in the row that was written last.
    void ColourGroups() {
        // SatirNo is read when the queued function runs, not when ColourGroups is called.
        RunLater([this] {
            int first = 1;
            bool isRed = true;
            // These are the last columns of the groups. The exchange below yields the first column
            // and moves it on, which gives 1 to 4, 5 to 7, 8 to 10 and so on.
            for (const int last : {4, 7, 10, 17, 24, 27, 30, 33, 36}) {
                RapFrm->RenkAyari(SatirNo - 1, std::exchange(first, last + 1), SatirNo - 1, last,
                                  isRed ? clRed : clBlue);
                isRed = !isRed;
            }
        });
    }

    // Set once when the thread object is made, so that the query and the payroll results concern
    // the same company throughout.
    const QString company_ = CurrentCompany();
};

}  // namespace

void TArgeRaporForm::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk::FormCreate(Sender);
    sirkum->Hide();
    LandScape->SetItemIndex(1);
}

void TArgeRaporForm::RaporBtn1Click(TObject* Sender) {
    TZuvuOnSorguFormEk::RaporBtn1Click(Sender);
    RunReport<TArgeRaporThread>();
}

#include "moc_arge_rapor_form.cpp"
