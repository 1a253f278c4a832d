#include "module/utilities/difference_merge.h"

#include "framework/data/sql.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "module/engine/lines/difference_payroll.h"
#include "module/engine/results/puan_analizi.h"

namespace {

enum Direction { TakeBack = -1, Add = 1 };

using Additions = std::initializer_list<std::pair<QStringView, double>>;

Raw Added(Direction direction, Additions additions) {
    QStringList assignments;
    for (const auto& [column, amount] : additions)
        assignments.append(
            Sql(u"%1 = ROUND(COALESCE(%1, 0) + %2, 8)", Raw(column.toString()), int(direction) * amount));
    return {assignments.join(u", ")};
}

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

void MergeTax(const TDataSet& totals, const TDataSet& Sirket, Direction direction) {
    const auto of = [&](QStringView column) { return Amount(totals, column); };
    const QString employee = Text(totals, u"SICILNO");
    const EmployeeMonth now = TaxedIn(employee, CompanyMonth::Current(Sirket)).Employee(employee);
    if (!HasRow(Sql(u"SELECT SICILNO FROM TBLSICILAY WHERE %1", now.Condition())))
        return ExecuteSql(Sql(u"UPDATE TBLSICIL SET %1 WHERE %2 AND CIKISTAR >= %3",
                              Added(direction, {{u"SICGV_KUM", of(u"TGV_TUT")},
                                                {u"SICGV_MAT", of(u"TGV_MAT_HES")},
                                                {u"SICKALANIND", of(u"TVI_MAT")}}),
                              now.ConditionOfEmployee(), SqlDate(CompanyMonth::OfRow(totals).FirstDay())));

    // What rounding owes him grows by what was rounded away.
    const double roundedAway = of(u"TYUV_MIKTARI") * (Letter(Sirket, u"YUVBOAL", 'A') == 'A' ? -1 : 1);
    const Raw rounding = direction == Add ? Raw(Sql(u"YUVARLAMAFARKI = %1", of(u"TYUV_BORCU")))
                                          : Added(TakeBack, {{u"YUVARLAMAFARKI", roundedAway}});
    ExecuteSql(Sql(u"UPDATE TBLSICILAY SET %1, %2 WHERE %3",
                   Added(direction, {{u"GV_KUM", of(u"TGV_TUT")},
                                     {u"BRUT_KUM", of(u"TBRUT")},
                                     {u"GV_MAT", of(u"TGV_MAT_HES")},
                                     {u"KALANIND", of(u"TVI_MAT")}}),
                   rounding, now.Condition()));
}

void MergePremiums(const TDataSet& totals, Direction direction) {
    const auto of = [&](QStringView column) { return Amount(totals, column); };
    ExecuteSql(Sql(u"UPDATE KARTX SET %1 WHERE %2",
                   Added(direction, {{u"NORMAL_MAT", of(u"TSSK_ISVR_MAT_HES") - of(u"TSSK_ISVR_IZIN_HES")},
                                     {u"IZIN_MAT", of(u"TSSK_ISVR_IZIN_HES")},
                                     {u"SSKISCI", of(u"TSSK_ISCI")},
                                     {u"SSKISVR", of(u"TSSK_ISVR")},
                                     {u"SSKISVRUCRET", of(u"TSSK_ISVR_UCRET")},
                                     {u"SSKISVRIKRAMIYE", of(u"TSSK_ISVR_IKRAMIYE")},
                                     {u"ISKAZALARI_ISVR", of(u"YEDEK1")},
                                     {u"ANALIK_ISCI", of(u"YEDEK2")},
                                     {u"ANALIK_ISVR", of(u"YEDEK3")},
                                     {u"HASTALIK_ISCI", of(u"YEDEK4")},
                                     {u"HASTALIK_ISVR", of(u"YEDEK5")},
                                     {u"HASTALIK_CIRAK_ISCI", of(u"YEDEK6")},
                                     {u"HASTALIK_CIRAK_ISVR", of(u"YEDEK7")},
                                     {u"MALULLUK_ISCI", of(u"YEDEK8")},
                                     {u"MALULLUK_ISVR", of(u"YEDEK9")},
                                     {u"SGDP_ISCI", of(u"YEDEK10")},
                                     {u"SGDP_ISVR", of(u"YEDEK11")},
                                     {u"ISSIZLIK_ISCI", of(u"YEDEK12")},
                                     {u"ISSIZLIK_ISVR", of(u"YEDEK13")}}),
                   EmployeeMonth::OfRow(totals).ConditionOfAllParts()));
}

// Who has no difference has totals all the same, and they would wipe out what rounding owes him.
void Merge(BatchRun& run, const CompanyMonth& month, const TDataSet& Sirket, Direction direction) {
    const QString select =
        Sql(u"SELECT * FROM FPUAN WHERE %1 AND (TBRUT <> 0 OR TGV_MAT_HES <> 0 OR TSSK_ISVR_MAT_HES <> 0 OR "
            "TYUV_MIKTARI <> 0) ORDER BY SICILNO",
            month.Condition());
    run.ForEachEmployee(
        select, [&](const TXQuery& totals) { MergeTax(totals, Sirket, direction); }, u"Vergi Birleştiriliyor..."_s);
    run.ForEachEmployee(
        select, [&](const TXQuery& totals) { MergePremiums(totals, direction); }, u"SGK Birleştiriliyor..."_s);
}

TXQuery& OpenCompany(TXQuery& query, const CompanyMonth& month) {
    query.RecSQL(Sql(u"SELECT * FROM PERGENEL WHERE ISYERI = %1", month.company));
    return query;
}

void BeginLeaversYear(const CompanyMonth& month, const TDataSet& Sirket) {
    BeginNewTaxYear(CompanyMonth::Current(Sirket),
                    {Sql(u"SICILNO IN (SELECT SICILNO FROM FPUANTAJ WHERE %1)", month.Condition())});
}

void BuildTotals(const BatchRun& run, const CompanyMonth& month, const TDataSet& Sirket, bool merges) {
    const auto show = [&](const QString& step) { run.Show(step); };
    if (!PuanAnaliziOlustur(month.company, true, month, show, Count(Sirket, u"AYICI"), merges)) Abort();
}

}  // namespace

void PrepareDifference(BatchRun& run, const CompanyMonth& month) {
    run.Together([&] {
        TXQuery Sirket(nullptr);
        BeginLeaversYear(month, OpenCompany(Sirket, month));
        BuildTotals(run, month, Sirket, false);
        if (IsDifferenceMerged(month))
            run.Note(
                u"Bu ayın fark vergisi birleştirilmiş olduğu için toplamları birleştirildiği gibi bırakıldı. Fark "
                "puantajı değiştiyse Fark Vergi Birleştirme programını yeniden çalıştırın."_s);
    });
}

void MergeDifference(BatchRun& run, const CompanyMonth& month) {
    run.Together([&] {
        TXQuery Sirket(nullptr);
        BeginLeaversYear(month, OpenCompany(Sirket, month));
        if (IsDifferenceMerged(month)) Merge(run, month, Sirket, TakeBack);
        BuildTotals(run, month, Sirket, true);
        Merge(run, month, Sirket, Add);
        ExecuteSql(Sql(u"DELETE FROM FARKDEVIR WHERE %1", month.ConditionOfAllParts()));
        ExecuteSql(Sql(u"INSERT INTO FARKDEVIR (ISYERI, YIL, AY, FARKVERGI) VALUES (%1, %2, %3, 1)", month.company,
                       month.year, month.month));
    });
}
