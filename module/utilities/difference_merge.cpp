#include "module/utilities/difference_merge.h"

#include "framework/data/sql.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/messages.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "module/engine/calculation/brut2net_loader.h"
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
        RaiseWarning(u"%1 farkı %2 döneminde birleştirilmiş; bu dönemde yeniden birleştirilemez."_s.arg(
                         month.Caption(), merge.Caption()) +
                     (merge < current ? u" Sonradan doğan fark için önce 110 numaralı programda fark hesabı yapınız."_s
                                      : QString()));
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

// By the numbers of those who have agreed on a net.
QMap<QString, double> ReadTaxBases(const CompanyMonth& current) {
    QMap<QString, double> bases;
    for (const TXQuery& month : Rows(Sql(
             u"SELECT SICILNO, GV_MAT FROM SICILAY WHERE %1 AND NETTENGIT = 'E' AND NETI <> 0", current.Condition())))
        bases.insert(Text(month, u"SICILNO"), Amount(month, u"GV_MAT"));
    return bases;
}

// Their gross follows from the year's base. What closed parts of the month have paid of the net stays paid.
void PayAgreedNets(BatchRun& run, const CompanyMonth& current, const TDataSet& Sirket,
                   const QMap<QString, double>& basesBefore) {
    if (ClosedParts(current, Sirket) > 0) return;
    QStringList taxedAnew;
    for (const auto& [employee, base] : ReadTaxBases(current).asKeyValueRange())
        if (RoundAmount(base - basesBefore.value(employee)) != 0) taxedAnew.append(employee);
    const TBordroGlobalQueries queries(current);
    constexpr qsizetype longestList = 500;  // one of the servers takes no more than a thousand
    for (qsizetype first = 0; first < taxedAnew.size(); first += longestList)
        GrossUpAllLines({run, current, {Sql(u"%1", taxedAnew.mid(first, longestList))}, queries});
}

}  // namespace

void PrepareDifference(BatchRun& run, const CompanyMonth& month) {
    run.Together([&] {
        TXQuery Sirket(nullptr);
        BeginLeaversYear(month, OpenCompany(Sirket, month));
        BuildTotals(run, month, false);
        if (IsDifferenceMerged(month))
            run.Note(u"Bu ayın fark vergisi daha önce birleştirilmiş; toplamları değiştirilmedi."_s);
    });
}

void MergeDifference(BatchRun& run, const CompanyMonth& month) {
    run.Together([&] {
        TXQuery Sirket(nullptr);
        BeginLeaversYear(month, OpenCompany(Sirket, month));
        const CompanyMonth current = CompanyMonth::Current(Sirket);
        const QMap<QString, double> basesBefore = ReadTaxBases(current);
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
        PayAgreedNets(run, current, Sirket, basesBefore);
    });
}
