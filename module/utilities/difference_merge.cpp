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

// Returns the company in which the employee's difference is taxed, with its current month: `current`, or with the
// setting FARKISLEMISICILNOKONTROL the company that he entered last.
CompanyMonth FindTaxingCompany(const QString& employee, const CompanyMonth& current) {
    if (!GetSetting_FARKISLEMISICILNOKONTROL()) return current;
    TXQuery company(nullptr);
    return company.RecSQL(Sql(u"SELECT S.ISYERI, S.SIMDIKIYIL, S.SIMDIKIAY FROM TBLGIRCIK G, TBLSIRKET S WHERE "
                              "G.SICILNO = %1 AND S.ISYERI = G.ISYERI ORDER BY G.GIRISTAR DESC",
                              employee))
               ? CompanyMonth::Current(company)
               : current;
}

void Merge(BatchRun& run, const CompanyMonth& month, const CompanyMonth& current, MergeWay way) {
    const QString select = Sql(u"SELECT * FROM FPUAN WHERE %1 ORDER BY SICILNO", TotalsToMergeCondition(month));
    run.ForEachEmployee(
        select,
        [&](const TXQuery& totals) { MergeTax(totals, FindTaxingCompany(Text(totals, u"SICILNO"), current), way); },
        u"Vergi Birleştiriliyor..."_s);
    run.ForEachEmployee(
        select, [&](const TXQuery& totals) { MergePremiums(totals, way); }, u"SGK Birleştiriliyor..."_s);
}

void UndoMerge(BatchRun& run, const CompanyMonth& month, const CompanyMonth& current) {
    // A merge that was made in another month can't be undone, since its tax was declared with that month.
    if (const YearMonth merge = MonthOfMerge(month, current); merge != current)
        RaiseWarning(
            u"%1 fark vergisi %2 döneminde birleştirilmiş; açık ayda bir daha birleştirilemez."_s.arg(month.Caption(),
                                                                                                      merge.Caption()) +
            (merge < current
                 ? u" Birleştirmeden sonra yeni bir fark oluştuysa önce 110 numaralı programda fark hesabı yapınız."_s
                 : QString()));
    Merge(run, month, current, MergeWay::Subtract);
}

TXQuery& OpenCompany(TXQuery& query, const CompanyMonth& month) {
    query.RecSQL(Sql(u"SELECT * FROM PERGENEL WHERE ISYERI = %1", month.company));
    return query;
}

void BeginTaxYearOfFormerEmployees(const CompanyMonth& month, const TDataSet& Sirket) {
    BeginNewTaxYear(CompanyMonth::Current(Sirket),
                    {Sql(u"SICILNO IN (SELECT SICILNO FROM FPUANTAJ WHERE %1)", month.Condition())});
}

void BuildTotals(const BatchRun& run, const CompanyMonth& month, bool isMerge) {
    const auto show = [&](const QString& step) { run.Show(step); };
    if (!PuanAnaliziOlustur(month.company, true, month, show, isMerge)) Abort();
}

// The tax bases of employees with an agreed net wage, by employee number.
QMap<QString, double> ReadTaxBases(const CompanyMonth& current) {
    QMap<QString, double> bases;
    for (const TXQuery& month : Rows(Sql(
             u"SELECT SICILNO, GV_MAT FROM SICILAY WHERE %1 AND NETTENGIT = 'E' AND NETI <> 0", current.Condition())))
        bases.insert(Text(month, u"SICILNO"), Amount(month, u"GV_MAT"));
    return bases;
}

// Recalculates the gross of agreed net wages whose tax base has changed since `taxBasesBefore`. When a part of the
// month is closed, nothing changes, since that part has paid its share of the net already.
void GrossUpAgreedNets(BatchRun& run, const CompanyMonth& current, const TDataSet& Sirket,
                       const QMap<QString, double>& taxBasesBefore) {
    if (CountClosedParts(current, Sirket) > 0) return;
    QStringList taxedAnew;
    for (const auto& [employee, base] : ReadTaxBases(current).asKeyValueRange())
        if (RoundAmount(base - taxBasesBefore.value(employee)) != 0) taxedAnew.append(employee);
    const TBordroGlobalQueries queries(current);
    constexpr qsizetype longestList = 500;  // one database server allows no more than a thousand
    for (qsizetype first = 0; first < taxedAnew.size(); first += longestList)
        GrossUpAllLines({run, current, {Sql(u"%1", taxedAnew.mid(first, longestList))}, queries});
}

}  // namespace

void BuildDifferenceTotals(BatchRun& run, const CompanyMonth& month) {
    run.Together([&] {
        TXQuery Sirket(nullptr);
        BeginTaxYearOfFormerEmployees(month, OpenCompany(Sirket, month));
        BuildTotals(run, month, false);
        if (IsDifferenceMerged(month))
            run.Note(u"Fark toplamları değiştirilmedi, çünkü seçtiğiniz ayın fark vergisi daha önce birleştirilmiş."_s);
    });
}

void MergeDifference(BatchRun& run, const CompanyMonth& month) {
    run.Together([&] {
        TXQuery Sirket(nullptr);
        BeginTaxYearOfFormerEmployees(month, OpenCompany(Sirket, month));
        const CompanyMonth current = CompanyMonth::Current(Sirket);
        const QMap<QString, double> taxBasesBefore = ReadTaxBases(current);
        std::vector<CompanyMonth> months{month};
        if (IsDifferenceMerged(month)) {
            // Differences that were merged after this one were taxed on top of it, so they are merged again, too.
            months = MergedSince(month, current);
            for (const CompanyMonth& merged : months) UndoMerge(run, merged, current);
        } else if (!HasRow(Sql(u"SELECT SICILNO FROM FPUANTAJ WHERE %1", month.Condition()))) {
            // Otherwise the month would be marked as merged, and its empty totals would stay when its difference is
            // calculated later.
            RaiseWarning(
                u"%1 için fark hesabı yapılmamış. Önce 110 numaralı programda yapınız."_s.arg(month.Caption()));
        }
        for (const CompanyMonth& each : months) {
            BuildTotals(run, each, true);
            Merge(run, each, current, MergeWay::Add);
            RecordMerge(each, current);
        }
        GrossUpAgreedNets(run, current, Sirket, taxBasesBefore);
    });
}
