/*
 * Counts workers and adds up their tax bases, exemptions and taxes for three months, with separate
 * sums for those at the minimum wage and the others. ReadGroups fills workplaces_ and
 * MuhtasarIsciList from one sorted query and adds the open part of a current month. WriteBlock
 * then adds the groups up into the six lines of a block, and StoreGroups makes a table row of each
 * group. Both only read the two lists, so ReadGroups has to run first.
 */
#include "module/tax/declaration/muhtasar_isci.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/data/sql.h"
#include "module/common/employments.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/common/whole_cents.h"
#include "module/engine/results/month_results.h"
#include "module/payslips/list_reports.h"
#include "module/payslips/report_texts.h"
#include "module/tax/declaration/annex_thread.h"

#include "module/tax/declaration/muhtasar_isci.form.inc"

namespace {

const ProgramForm<TMuhtasarIsci> registration;

// In the order of the sheet's columns.
enum Figure {
    Workers,
    WorkersWithoutTax,
    WorkersWithoutPremium,
    Base,
    TaxExemption,
    Tax,
    StampExemption,
    StampTax,
    // Gives Figures its size, so a new figure goes before it. A new figure also needs a column at
    // the same place in the query of ReadGroups and in the titles of WriteBlock.
    FigureCount
};
using Figures = std::array<double, FigureCount>;

struct WageGroup {
    CompanyMonth month;
    bool isMinimumWage = false;
    Figures figures{};
};

class TMuhtasarIsciThread : public TAnnexThread {
    using TAnnexThread::TAnnexThread;

    void BuildReport() override {
        ReadGroups();
        if (order_.isCumulated) {
            WriteBlock(workplaces_, 2);
        } else {
            for (const Workplace& workplace : workplaces_) {
                // Compares addresses to leave out the gap before the first block, so workplace
                // must stay a reference.
                if (&workplace != &workplaces_.front()) Skip(2);
                WriteBlock({workplace}, 1);
            }
        }
        RepeatOnEachPage(1, workplaces_.size() > 1 ? 2 : 3);
        StoreGroups();
    }

    // Excludes employees who were hired after a month or had left before it, but have a row in it. ReadGroups still
    // counts them if they were paid, because an exit may have been recorded after the payment.
    Raw EmployedCondition() const {
        QStringList months;
        for (int i = 0; i < order_.MonthCount(); ++i) {
            const YearMonth month = order_.firstMonth.Shifted(i);
            // AND binds tighter than OR in SQL, so the months need no brackets of their own. The
            // query puts the whole text in brackets.
            months.append(Sql(u"M.YIL = %1 AND M.AY = %2 AND %3", month.year, month.month, WorksIn(u"M"_s, month)));
        }
        return {months.join(u" OR "_s)};
    }

    // Reads one row for each worker and month, even if the month was paid in parts. Each part is rounded to cents, as
    // on payslips and in the declaration. In the current month only the closed parts are stored, so the open part is
    // calculated.
    void ReadGroups() {
        TXQuery workers(nullptr);
        // The MAX columns give one answer for a month with several parts: one part at the minimum
        // wage puts the worker in that group, and one part whose account is missing or isn't
        // marked 'E' counts him as exempt. Sorting by company, month and ASGARI keeps the workers
        // of a group together, which the loop below relies on when it compares a row with the last
        // group only.
        workers.RecSQL(Sql(
            u"SELECT M.ISYERI, M.YIL, M.AY, M.SICILNO, MAX(S.UNVAN) UNVAN, "
            "MAX(CASE WHEN M.ASGARI_UCRETLI = 'E' THEN 1 ELSE 0 END) ASGARI, 1 KISI, "
            "MAX(CASE WHEN H.GELIR_VERGISI = 'E' THEN 0 ELSE 1 END) VERGISIZ, "
            "MAX(CASE WHEN H.SSK = 'E' THEN 0 ELSE 1 END) PRIMSIZ, "
            "SUM(%2) GVMAT, SUM(%3) ASGGV, SUM(%4) GVKES, SUM(%5) ASGDV, SUM(%6) DVKES "
            "FROM SICILAY M LEFT JOIN SIRKET S ON S.ISYERI = M.ISYERI LEFT JOIN HESAP H ON H.ISYERI = "
            "M.ISYERI AND H.HESAPKODU = M.HESAPKODU AND H.YIL = M.YIL AND H.AY = M.AY AND H.AYICI = M.AYICI "
            "LEFT JOIN PUAN P ON P.ISYERI = M.ISYERI AND P.SICILNO = M.SICILNO AND P.YIL = M.YIL AND P.AY = "
            "M.AY AND (P.AYICI > 0 OR M.YIL <> S.SIMDIKIYIL OR M.AY <> S.SIMDIKIAY) WHERE %1 AND (%7 OR P.TBRUT <> 0) "
            "GROUP BY M.ISYERI, M.YIL, M.AY, M.SICILNO ORDER BY M.ISYERI, M.YIL, M.AY, ASGARI DESC",
            order_.Condition(u"M"_s), InWholeCents(u"P.TGV_MAT_HES"_s), InWholeCents(u"P.TASGUCRGV_IND"_s),
            InWholeCents(u"P.TGV_TUT"_s), InWholeCents(u"P.TASGUCRDV_IND"_s), InWholeCents(u"P.TDV_TUT"_s),
            EmployedCondition()));
        ResultsOfCompanies payrolls(workers);
        for (const TXQuery& row : Rows(workers)) {
            if (Terminated()) return;
            const CompanyMonth month{{Count(row, u"YIL"), Count(row, u"AY")}, Text(row, u"ISYERI")};
            const bool isMinimumWage = Count(row, u"ASGARI") == 1;
            if (workplaces_.empty() || workplaces_.back().code != month.company)
                workplaces_.push_back({month.company, Text(row, u"UNVAN")});
            if (MuhtasarIsciList.empty() || MuhtasarIsciList.back().month != month ||
                MuhtasarIsciList.back().isMinimumWage != isMinimumWage)
                MuhtasarIsciList.push_back({month, isMinimumWage});
            Figures& figures = MuhtasarIsciList.back().figures;
            // The figures start at the seventh column, KISI, as fields count from 0. They follow
            // in the order of Figure up to field 13, DVKES, so neither order may change alone.
            constexpr int firstFigure = 6;
            for (int i = 0; i < FigureCount; ++i) figures[size_t(i)] += row.Field(firstFigure + i)->AsFloat();

            const MonthResults& payroll = payrolls.Of(month.company);
            // Months other than the company's current one are complete in the query. Without this
            // line the open part would be added to them too.
            if (payroll.month != month) continue;
            ShowStatus(WorkingOnText(Text(row, u"SICILNO")));
            const puantaj_record pj = payroll.OpenPart(Text(row, u"SICILNO"));
            figures[Base] += RoundAmount(pj.gv_mat_hes);
            figures[TaxExemption] += RoundAmount(pj.ASGUCRGV_IND);
            figures[Tax] += RoundAmount(pj.gv_tut);
            figures[StampExemption] += RoundAmount(pj.ASGUCRDV_IND);
            figures[StampTax] += RoundAmount(pj.dv_tut);
        }
    }

    void WriteBlock(const std::vector<Workplace>& workplaces, int emptyRowsBelowHeading) {
        constexpr int kindText = 1309;
        WriteHeading(workplaces);
        Skip(emptyRowsBelowHeading);
        const auto count = [](QString title) { return ReportColumn{std::move(title), zdstNone, true}; };
        WriteTitles({{PayrollText(kindText)},
                     count(u"Toplam Çalışan Sayısı"_s),
                     count(u"Gelir V. Muaf / İstisna Sayısı"_s),
                     count(u"SGK Muaf / İstisna Sayısı"_s),
                     AmountColumn(u"Gelir Vergisi Matrahı Toplamı"_s),
                     AmountColumn(u"Asgari Ücret İstisna GV Tutarı Toplamı"_s),
                     AmountColumn(u"Gelir Vergisi Kesintisi Toplamı"_s),
                     AmountColumn(u"Asgari Ücret İstisna DV Tutarı Toplamı"_s),
                     AmountColumn(u"Damga Vergisi Kesintisi Toplamı"_s)});
        // Two lines for each of three months, minimum wage first. They start at zero, so a month
        // without workers still gets its lines.
        std::array<Figures, 6> lines{};
        for (const WageGroup& group : MuhtasarIsciList) {
            if (std::ranges::find(workplaces, group.month.company, &Workplace::code) == workplaces.end()) continue;
            const int place = group.month.Number() - order_.firstMonth.Number();
            Figures& line = lines.at(size_t(2 * place + (group.isMinimumWage ? 0 : 1)));
            std::ranges::transform(line, group.figures, line.begin(), std::plus());
        }
        for (size_t i = 0; i < lines.size(); ++i) {
            Values values{QString::number(i / 2 + 1) + (i % 2 ? u". Ay Diğer Ücretli"_s : u". Ay Asgari Ücretli"_s)};
            values.insert(values.end(), lines[i].begin(), lines[i].end());
            AddRow(std::move(values));
        }
    }

    void StoreGroups() {
        std::vector<StoredRow> rows;
        for (const auto& [month, isMinimumWage, f] : MuhtasarIsciList) {
            const int workers = int(f[Workers]);
            // The worker count goes into one of the first two columns, with 0 in the other, and
            // again into TOPPERSAY. Workers without premium come before those without tax here,
            // the reverse of Figure, because the values follow the column names below.
            rows.push_back({month, Sql(u"%1, %2, %3, %4, %5, %6, %7, %8, %9, %10, %11", isMinimumWage ? workers : 0,
                                       isMinimumWage ? 0 : workers, int(f[WorkersWithoutPremium]),
                                       int(f[WorkersWithoutTax]), isMinimumWage ? u"011" : u"012", workers, f[Base],
                                       f[TaxExemption], f[Tax], f[StampExemption], f[StampTax])});
        }
        Store(u"TBLMUHTASARISCI"_s,
              u"ASGUCRPERSAY, DIGERUCRPERSAY, SGKMUAFPERSAY, GVMUAFPERSAY, TIPI, TOPPERSAY, GVMATRAHTOP, ASGUCRGVTOP, "
              "GVKESTOP, ASGUCRDVTOP, DVKESTOP"_s,
              workplaces_, rows);
    }

    std::vector<Workplace> workplaces_;
    std::vector<WageGroup> MuhtasarIsciList;
};

}  // namespace

void TMuhtasarIsci::RaporBtn1Click(TObject* Sender) {
    AnnexOrder order = ReadOrder();
    // ReadOrder returns a quarter that ends with the chosen month. The quarter of this report begins with it.
    order.firstMonth = order.storedUnder = order.chosenMonth;
    TAnnexForm::RaporBtn1Click(Sender);
    RunReport<TMuhtasarIsciThread>(std::move(order));
}

#include "moc_muhtasar_isci.cpp"
