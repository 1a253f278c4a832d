#include "module/utilities/difference_merge.h"

#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "module/engine/lines/difference_payroll.h"
#include "module/engine/results/merged_difference.h"
#include "module/engine/results/puan_analizi.h"
#include "module/utilities/gross_up_runs.h"

namespace {

// Where employees are followed through their companies, he pays his tax in the one that he entered last.
CompanyMonth TaxedIn(const QString& employee, const CompanyMonth& current) {
    if (!GetSetting_FARKISLEMISICILNOKONTROL()) return current;
    TXQuery company(nullptr);
    return company.RecSQL(Sql(u"SELECT S.ISYERI, S.SIMDIKIYIL, S.SIMDIKIAY FROM TBLGIRCIK G, TBLSIRKET S WHERE "
                              "G.SICILNO = %1 AND S.ISYERI = G.ISYERI ORDER BY G.GIRISTAR DESC",
                              employee))
               ? CompanyMonth::Current(company)
               : current;
}

void Merge(BatchRun& run, const CompanyMonth& month, const CompanyMonth& current, MergeWay way) {
    const QString select = Sql(u"SELECT * FROM FPUAN WHERE %1 ORDER BY SICILNO", TotalsToMerge(month));
    run.ForEachEmployee(
        select, [&](const TXQuery& totals) { MergeTax(totals, TaxedIn(Text(totals, u"SICILNO"), current), way); },
        u"Vergi Birleştiriliyor..."_s);
    run.ForEachEmployee(
        select, [&](const TXQuery& totals) { MergePremiums(totals, way); }, u"SGK Birleştiriliyor..."_s);
}

void TakeBack(BatchRun& run, const CompanyMonth& month, const CompanyMonth& current) {
    // It has been declared with the tax of that month.
    if (const YearMonth merge = MonthOfMerge(month, current); merge != current)
        RaiseWarning(
            u"%1 farkı %2 döneminde birleştirilmiş; bu dönemde yeniden birleştirilemez."_s.arg(month.Caption(),
                                                                                               merge.Caption()) +
            (merge < current ? u" Sonradan doğan fark için önce Fark Hesabı programını çalıştırın."_s : QString()));
    Merge(run, month, current, MergeWay::TakeBack);
}

TXQuery& OpenCompany(TXQuery& query, const CompanyMonth& month) {
    query.RecSQL(Sql(u"SELECT * FROM PERGENEL WHERE ISYERI = %1", month.company));
    return query;
}

void BeginLeaversYear(const CompanyMonth& month, const TDataSet& Sirket) {
    BeginNewTaxYear(CompanyMonth::Current(Sirket),
                    {Sql(u"SICILNO IN (SELECT SICILNO FROM FPUANTAJ WHERE %1)", month.Condition())});
}

void BuildTotals(const BatchRun& run, const CompanyMonth& month, bool merges) {
    const auto show = [&](const QString& step) { run.Show(step); };
    if (!PuanAnaliziOlustur(month.company, true, month, show, merges)) Abort();
}

// Their gross follows from the year's base, which has also changed where a withdrawn raise leaves no difference.
void PayAgreedNets(BatchRun& run, const CompanyMonth& month, const CompanyMonth& current) {
    const TBordroGlobalQueries queries(current);
    GrossUpAllLines({run,
                     current,
                     {Sql(u"SELECT M.SICILNO FROM SICILAY M, FPUAN F WHERE %1 AND M.NETTENGIT = 'E' AND M.NETI <> 0 "
                          "AND %2 AND F.SICILNO = M.SICILNO",
                          current.Condition(u"M"), month.Condition(u"F"))},
                     queries});
}

}  // namespace

void PrepareDifference(BatchRun& run, const CompanyMonth& month) {
    run.Together([&] {
        TXQuery Sirket(nullptr);
        BeginLeaversYear(month, OpenCompany(Sirket, month));
        BuildTotals(run, month, false);
        if (IsDifferenceMerged(month))
            run.Note(u"Bu ayın fark vergisi birleştirilmiş olduğu için toplamları birleştirildiği gibi bırakıldı."_s);
    });
}

void MergeDifference(BatchRun& run, const CompanyMonth& month) {
    run.Together([&] {
        TXQuery Sirket(nullptr);
        BeginLeaversYear(month, OpenCompany(Sirket, month));
        const CompanyMonth current = CompanyMonth::Current(Sirket);
        std::vector<CompanyMonth> months{month};
        if (IsDifferenceMerged(month)) {
            // Those that were taxed on top of it follow it again.
            months = MergedSince(month, current);
            for (const CompanyMonth& merged : months) TakeBack(run, merged, current);
        } else if (!HasRow(Sql(u"SELECT SICILNO FROM FPUANTAJ WHERE %1", month.Condition()))) {
            // Marked as merged, the month would keep its empty totals once its difference is calculated.
            RaiseWarning(u"%1 için fark hesabı yapılmamış."_s.arg(month.Caption()));
        }
        for (const CompanyMonth& each : months) {
            BuildTotals(run, each, true);
            Merge(run, each, current, MergeWay::Add);
            RecordMerge(each, current);
        }
        for (const CompanyMonth& each : months) PayAgreedNets(run, each, current);
    });
}
