/*
 * Calculates how much withheld income tax is waived for each workplace and month of the order,
 * shows it on two sheets and stores it. RaporBtn1Click reads the order and the two choices on the
 * form and hands them to a thread. There BuildReport turns each workplace month into a Line, and
 * both sheets and the stored rows are made from that one list. The list must therefore be complete
 * before WriteSheet or StoreLines runs.
 */
#include "module/tax/declaration/muhtasar_gv_stopaj_sorgu_form.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/data/sql.h"
#include "framework/reports/rapor_form.h"
#include "module/common/employments.h"
#include "module/common/payroll_settings.h"
#include "module/common/whole_cents.h"
#include "module/payslips/list_reports.h"
#include "module/payslips/report_texts.h"
#include "module/engine/results/month_results.h"
#include "module/tax/declaration/annex_thread.h"
#include "module/tax/declaration/write_off.h"
#include "platform/controls/standard.h"

#include "module/tax/declaration/muhtasar_gv_stopaj_sorgu_form.form.inc"

namespace {

const ProgramForm<TMuhtasarGVStopajSorguForm> registration;

class TMuhtasarGVStopajSorguFormThread : public TAnnexThread {
public:
    TMuhtasarGVStopajSorguFormThread(TRaporForm& form, AnnexOrder order, int tebligTipi, int isverenTipi)
        : TAnnexThread(form, std::move(order)), tebligTipi(tebligTipi), isverenTipi(isverenTipi) {}

private:
    struct Line {
        WorkplaceMonth at;
        int workers;
        WriteOff tax;
    };

    void BuildReport() override {
        const std::vector<WorkplaceMonth> months = ReadWorkplaceMonths();
        workplaces_ = WorkplacesOf(months);
        for (const WorkplaceMonth& at : months) MuhtasarBilgiList.push_back(CalculateLine(at));
        // CalculateLine breaks off when the thread is terminated and then returns a line with
        // partial sums. Returning here keeps such a line off the sheets and out of the table.
        if (Terminated()) return;

        WriteSheet({14563, 14548, 14549, 14550, 14551, 14564, 14552}, {}, 1, [this](const Line& line) {
            AddRow({QString::number(tebligTipi), line.at.district, line.at.taxOffice, QString::number(line.workers),
                    line.at.registerNumber, QString::number(isverenTipi), line.at.address});
        });
        BeginNextSheet();
        WriteSheet({14565, 14566}, {14567, 14568, 14560, 14569, 14558, 14561}, 0, [this](const Line& line) {
            const WriteOff& tax = line.tax;
            RunLater([this] { AlignRight(*RapFrm, SatirNo, 3, 8); });
            AddRow({QString::number(line.at.region), QString::number(line.workers), WithTwoDecimals(tax.withheld),
                    WithTwoDecimals(tax.minimumWageTax), WithTwoDecimals(tax.rate), WithTwoDecimals(tax.highestAmount),
                    WithTwoDecimals(tax.allowance), WithTwoDecimals(tax.amount)});
        });
        StoreLines();
    }

    Line CalculateLine(const WorkplaceMonth& at) {
        const MonthResults payroll(at.month.company);
        // In the current month only the closed parts are stored, so the open part is calculated below.
        const bool isCurrent = payroll.month == at.month;
        int workers = 0;
        double withheld = 0, allowance = 0;
        TXQuery employees(nullptr);
        // The result has one row for each worker with GV_TERKIN above 0, however many parts the
        // month has, so the loop can count rows. PUAN is joined from the left because a worker
        // without a closed part must still be counted. In the current month AYICI starts at 1,
        // which leaves out part 0; the open part is added in the loop instead.
        employees.RecSQL(Sql(
            u"SELECT SICILAY.SICILNO, SUM(%4) GV, SUM(%5) AGI FROM SICILAY INNER JOIN SICILAYOTR ON SICILAYOTR.ISYERI "
            "= SICILAY.ISYERI AND SICILAYOTR.SICILNO = SICILAY.SICILNO LEFT JOIN PUAN ON PUAN.ISYERI = SICILAY.ISYERI "
            "AND PUAN.SICILNO = SICILAY.SICILNO AND PUAN.YIL = SICILAY.YIL AND PUAN.AY = SICILAY.AY AND PUAN.AYICI >= "
            "%1 WHERE %2 AND SICILAY.GV_TERKIN > 0 AND %3 GROUP BY SICILAY.SICILNO",
            isCurrent ? 1 : 0, at.month.Condition(u"SICILAY"), WorksIn(u"SICILAYOTR"_s, at.month),
            InWholeCents(u"PUAN.TGV_TUT"_s), InWholeCents(u"PUAN.TVI_MAT"_s)));
        const UnchangedPayroll unchanged(employees);
        for (const TXQuery& worker : Rows(employees)) {
            if (Terminated()) break;
            ++workers;
            withheld += Amount(worker, u"GV");
            allowance += Amount(worker, u"AGI");
            if (!isCurrent) continue;
            ShowStatus(WorkingOnText(Text(worker, u"SICILNO")));
            const puantaj_record pj = payroll.OpenPart(Text(worker, u"SICILNO"));
            // The open part is rounded on its own, like the parts in the query, so 10.004 and
            // 20.004 add up to 30.00 and not to 30.01.
            withheld += RoundAmount(pj.gv_tut);
            allowance += RoundAmount(pj.vi_mat);
        }
        const double wage = ReadNumber(Sql(u"SELECT ASG_UCRET FROM GLOB WHERE %1", at.month.ConditionOfAllParts()));
        return {at, workers, WriteOff(at.region, workers, wage, withheld, allowance)};
    }

    // Lines of one company must be adjacent, since a change of company from one line to the next
    // starts a new heading. With lines A, A, B, an uncumulated sheet has a heading for A, two
    // rows, two empty rows and a heading for B. A cumulated sheet has one heading for all
    // workplaces, and only there does emptyRowsBelowSharedHeading count.
    void WriteSheet(std::initializer_list<int> titles, std::initializer_list<int> amountTexts,
                    int emptyRowsBelowSharedHeading, const std::function<void(const Line&)>& write) {
        if (order_.isCumulated) {
            WriteHeading(workplaces_);
            Skip(emptyRowsBelowSharedHeading);
            WriteTitles(titles, amountTexts);
        }
        QString last;
        for (const Line& line : MuhtasarBilgiList) {
            if (!order_.isCumulated && line.at.month.company != last) {
                if (!last.isEmpty()) Skip(2);
                last = line.at.month.company;
                WriteHeading({{last, line.at.title}});
                Skip(1);
                WriteTitles(titles, amountTexts);
            }
            write(line);
        }
        RepeatOnEachPage(1, workplaces_.size() > 1 ? 2 : 3);
    }

    void StoreLines() {
        std::vector<StoredRow> rows;
        // The 14 values are matched to the column names below by position alone, so both lists
        // must change together. The amounts go in as calculated, without the two decimals of the
        // sheet.
        for (const auto& [at, workers, tax] : MuhtasarBilgiList)
            rows.push_back({at.month, Sql(u"%1, %2, %3, %4, %5, %6, %7, %8, %9, %10, %11, %12, %13, %14", tebligTipi,
                                          at.district, at.taxOffice, workers, at.registerNumber, isverenTipi,
                                          at.address, at.region, tax.withheld, tax.minimumWageTax, tax.rate,
                                          tax.highestAmount, tax.allowance, tax.amount)});
        Store(u"TBLMUHTASARGVSTOPAJ"_s,
              u"TEBLIGTIPI, ISYERI_ILILCE, VERGIDAIRESI, ISCISAYISI, ISYERISICNO, ISVERENTIPI, ISYERIADRESI, "
              "ISYERIBOLGE, UCRETUZERINDENVERGI, ASGUCRETUZERINDENVERGI, TERKINORANI, AZAMITUTAR, AGI, TERKINTUTARI"_s,
              workplaces_, rows);
    }

    const int tebligTipi, isverenTipi;
    std::vector<Workplace> workplaces_;
    std::vector<Line> MuhtasarBilgiList;
};

}  // namespace

void TMuhtasarGVStopajSorguForm::RaporBtn1Click(TObject* Sender) {
    AnnexOrder order = ReadOrder();
    TAnnexForm::RaporBtn1Click(Sender);
    // The first choice of tebligTipRb gives 1 and another gives 4, while isverenTipRb is numbered
    // from 1, so index 2 gives 3.
    RunReport<TMuhtasarGVStopajSorguFormThread>(std::move(order), tebligTipRb->ItemIndex() == 0 ? 1 : 4,
                                                isverenTipRb->ItemIndex() + 1);
}

#include "moc_muhtasar_gv_stopaj_sorgu_form.cpp"
