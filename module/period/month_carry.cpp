/*
 * Moves sums and personal data between employee months and the card, mostly by building SQL
 * assignments from column lists. After a part of a month is paid, its calculated amounts are added
 * to what the employee month holds. When an employment ends, data goes from the month to the card,
 * and a month can be created or refreshed from the card. Some functions execute their statement
 * themselves, others return text for the caller to run.
 */
#include "module/period/month_carry.h"

#include "framework/data/sql.h"
#include "module/common/months.h"
#include "module/common/parameter_row.h"
#include "module/engine/calculation/puantaj_record.h"
#include "module/engine/lines/carried_columns.h"
#include "module/period/transfer_steps.h"

namespace {

struct Addition {
    QStringView column;
    double amount;
};

// Until 2007 OZELINDMAT holds the tax base of the year before, which a refund doesn't change. A tax difference is paid
// back once, so it isn't carried on in the year's tax.
std::vector<Addition> AdditionsToYear(const puantaj_record& Pj, int year) {
    // Refunded tax is taken out of the sum: with gv_tut 500 and gv_fark_tut 40, GV_KUM grows by
    // 460. An addition of 0, as for OZELINDMAT before 2008, leaves the stored value as it is.
    return {
        {u"KALANIND", Pj.vi_mat},
        {u"GV_MAT", Pj.gv_mat_hes},
        {u"GV_KUM", Pj.gv_tut - Pj.gv_fark_tut},
        {u"OZELINDMAT", year >= 2008 ? Pj.vi_mat : 0},
        {u"BRUT_KUM", Pj.brut},
        {u"ARGE_GV_MAT", Pj.arge_gv_mat_hes},
        {u"ARGE_ISTISNA_MAT", Pj.arge_istisna_tutar},
        {u"ASGKUMGV_MAT", Pj.ASGUCRGV_MAT},
    };
}

std::vector<Addition> AdditionsToMonth(const puantaj_record& Pj) {
    // Bases and premiums are split so that the pieces add up to the total: with ssk_isci_mat_hes
    // 1000 and ssk_isci_izin_hes 200, DEV_NORMAL_MAT grows by 800 and DEV_IZIN_MAT by 200.
    // ssk_isci_taban_fark moves from IKRAMIYE to UCRET without changing their sum. Which columns
    // are listed must not depend on values in Pj, because ColumnsOfEarlierParts reads the names
    // with an empty record.
    return {
        {u"KES_DEV_ISCI", Pj.tas_isci},
        {u"KES_DEV_ISVR", Pj.tas_isvr},
        {u"DEV_NORMAL_GUN", Pj.ssk_norm_gun},
        {u"DEV_IZIN_GUN", Pj.ssk_izin_gun},
        {u"DEV_NORMAL_MAT", Pj.ssk_isci_mat_hes - Pj.ssk_isci_izin_hes},
        {u"DEV_IZIN_MAT", Pj.ssk_isci_izin_hes},
        {u"DEV_NORMAL_IMA", Pj.ssk_isvr_mat_hes - Pj.ssk_isvr_izin_hes},
        {u"DEV_IZIN_IMA", Pj.ssk_isvr_izin_hes},
        {u"DEV_SSK_ISCI_NORM", Pj.ssk_isci - Pj.ssk_isci_izin},
        {u"DEV_SSK_ISVR_NORM", Pj.ssk_isvr - Pj.ssk_isvr_izin},
        {u"DEV_SSK_ISCI_IZIN", Pj.ssk_isci_izin},
        {u"DEV_SSK_ISVR_IZIN", Pj.ssk_isvr_izin},
        {u"DEV_MADEN_GUN", Pj.maden_gun},
        {u"DEV_MADEN_MAT", Pj.maden_isci_hes},
        {u"DEV_MADEN_IMA", Pj.maden_isvr_hes},
        {u"DEV_MADEN_ISCI", Pj.maden_isci},
        {u"DEV_MADEN_ISVR", Pj.maden_isvr},
        {u"DEV_SSK_ISVR_UCRET", Pj.ssk_isvr_ucret_hes + Pj.ssk_isci_taban_fark},
        {u"DEV_SSK_ISVR_IKRAMIYE", Pj.ssk_isvr_ikramiye_hes - Pj.ssk_isci_taban_fark},
        {u"DEV_SSK_ISC_UCRET", Pj.ssk_isci_ucret_hes},
        {u"DEV_SSK_ISC_IKRAMIYE", Pj.ssk_isci_ikramiye_hes},
        {u"DEV_BIRAYONCEDEN_SARF", Pj.K5510M80_BIRONCEKIAY_KULLANILAN_TUTAR},
        {u"DEV_BIRAYONCEDEN_NET_SARF", Pj.K5510M80_BIRONCEKIAY_KULLANILAN_NET_TUTAR},
        {u"DEV_IKIAYONCEDEN_SARF", Pj.K5510M80_IKIONCEKIAY_KULLANILAN_TUTAR},
        {u"DEV_IKIAYONCEDEN_NET_SARF", Pj.K5510M80_IKIONCEKIAY_KULLANILAN_NET_TUTAR},
        {u"DEV_ARGE_K5510M80_SARKAN", Pj.K5510M80_ARGE_SARKAN_TUTAR},
        {u"DEV_ARGE_SSK_TABI_YARDIM", Pj.K5510M80_ARGE_YARDIM_TUTAR},
        {u"DEV_ARGE_BIRAYONCEDEN_SARF", Pj.K5510M80_ARGE_BIRONCEKIAY_KULLANILAN_TUTAR},
        {u"DEV_ARGE_IKIAYONCEDEN_SARF", Pj.K5510M80_ARGE_IKIONCEKIAY_KULLANILAN_TUTAR},
        {u"DEV_K5510M80_SARKAN", Pj.K5510M80_SARKAN_TUTAR},
        {u"DEV_K5510M80_NET_SARKAN", Pj.K5510M80_NET_SARKAN_TUTAR},
        {u"DEV_SSK_TABI_UCRET", Pj.K5510M80_UCRET_TUTAR},
        {u"DEV_SSK_TABI_YARDIM", Pj.K5510M80_YARDIM_TUTAR},
        {u"DEV_SSK_TABI_NET_YARDIM", Pj.K5510M80_NET_YARDIM_TUTAR},
        {u"DEV_SSK_TABI_MADEN_UCRET", Pj.K5510M80_MADEN_UCRET_TUTAR},
        {u"DEV_SSK_TABI_IZIN_UCRET", Pj.K5510M80_IZIN_UCRET_TUTAR},
        {u"DEV_NETEEKLENECEKSARKANTUTAR", Pj.NeteEklenecekSarkanTutar},
        {u"DEV_ARGE_GUN", Pj.arge_gun},
        {u"UCUSGOR_GVIND", Pj.UCUSGORGVIND},
        {u"UCUSGOR_DVIND", Pj.UCUSGORDVIND},
        {u"DEVUZAKCALISMAGUN", Pj.UzakCalismaGun},
        {u"DEVARGEUZAKCALGUN", Pj.UzakArgeGun},
#define REMISSION(amount, carried, ...) {u"" #carried, Pj.amount},
#include "module/engine/incentives/laws.inc"
    };
}

// The assignments that copy these columns from the employee month to the card, where `prefix` stands before their
// names.
Raw AssignmentsFromMonth(const EmployeeMonth& month, const QString& columns, const QString& prefix = {}) {
    // Only the target gets the prefix: with SIC, column X becomes SICX=(SELECT M.X ...). The
    // month's row must exist, because a subquery without a row would set the card's columns to
    // NULL.
    QStringList assignments;
    for (const QString& column : columns.split(u','))
        assignments.append(
            Sql(u"%1%2=(SELECT M.%2 FROM TBLSICILAY M WHERE %3)", Raw(prefix), Raw(column), month.Condition(u"M")));
    return {assignments.join(u',')};
}

// The text ends with its WHERE condition, so that CopyPersonToCardSql can append a further one.
QString PersonToCardSql(const EmployeeMonth& month) {
    using namespace CarriedColumns;
    return Sql(u"UPDATE TBLSICIL SET %1,%2 WHERE %3", AssignmentsFromMonth(month, PersonColumns),
               AssignmentsFromMonth(month, PersonColumnsWithSic, u"SIC"_s), month.ConditionOfEmployee());
}

}  // namespace

QStringList CarryOverAssignments(const TDataSet& SicilAy, const puantaj_record& Pj) {
    // These four replace the stored value instead of adding to it. A net wage of -120 becomes a
    // TERSBAKIYE of 120, a positive one gives 0.
    QStringList assignments = {Sql(u"TERSBAKIYE=%1", Pj.net_ucret < 0 ? -Pj.net_ucret : 0),
                               Sql(u"YUVARLAMAFARKI=%1", Pj.yuv_borcu), u"K4447_GM26_HESAPLANAN_GUN=0"_s,
                               u"DOGRUDANGIDER=0"_s};
    // The new sum is worked out here and not in SQL, so SicilAy must still hold the values from
    // before the part. With 1000 stored and 250 calculated, the assignment is 1250.
    for (const std::vector<Addition>& additions : {AdditionsToYear(Pj, Count(SicilAy, u"YIL")), AdditionsToMonth(Pj)})
        for (const auto& [column, amount] : additions)
            assignments.append(Sql(u"%1=%2", Raw(column.toString()), Amount(SicilAy, column) + amount));
    return assignments;
}

QStringList ColumnsOfEarlierParts() {
    QStringList columns;
    for (const Addition& addition : AdditionsToMonth({})) columns.append(addition.column.toString());
    return columns;
}

void CopyLastMonthToCard(const EmployeeMonth& month) {
    using namespace CarriedColumns;
    ExecuteSql(Sql(u"UPDATE TBLSICIL SET %1 WHERE %2",
                   AssignmentsFromMonth(month, YearSumColumns + u',' + ResearchKindColumn, u"SIC"_s),
                   month.ConditionOfEmployee()));
    CopyPersonToCard(month);
}

ResearchSums ResearchSumsUntil(const EmployeeMonth& lastMonth) {
    TXQuery closed(nullptr), merged(nullptr);
    closed.RecSQL(Sql(u"SELECT SUM(KUM_ARGE_GV_MAT) MATRAH, SUM(KUM_ARGE_ISTISNA_MAT) ISTISNA FROM TBLKARTX WHERE %1",
                      lastMonth.ConditionOfAllParts()));
    // The lower bound is exclusive, because the ledger card covers the last month itself. With
    // March as the last month, April to December of that year count. With December nothing is
    // added.
    merged.RecSQL(
        Sql(u"SELECT SUM(TARGE_GV_MAT_HES) MATRAH, SUM(TARGE_ISTISNA_MAT_HES) ISTISNA FROM TBLFPUAN WHERE %1 "
            "AND YEDEK16 > %2 AND YEDEK16 <= %3",
            lastMonth.ConditionOfEmployee(), lastMonth.Number(), YearMonth{lastMonth.year, 12}.Number()));
    return {Amount(closed, u"MATRAH") + Amount(merged, u"MATRAH"),
            Amount(closed, u"ISTISNA") + Amount(merged, u"ISTISNA")};
}

void CopyPersonToCard(const EmployeeMonth& month) { ExecuteSql(PersonToCardSql(month)); }

QString CopyPersonToCardSql(const EmployeeMonth& month) {
    // An earlier closing shows in a history row of this month whose exit date lies within the
    // month.
    return PersonToCardSql(month) +
           Sql(u" AND NOT EXISTS (SELECT G.AY FROM SICILGECMIS G WHERE %1 AND G.CIKISTAR BETWEEN %2 AND %3)",
               month.Condition(u"G"), SqlDate(month.FirstDay()), SqlDate(month.LastDay()));
}

void CopyChangesFromCard(const EmployeeMonth& month, const EmployeeMonth& lastMonth) {
    using namespace CarriedColumns;
    // Serves as the test below and again in the subqueries. A change on the first day of
    // `lastMonth` still counts.
    const Raw changedCard{
        Sql(u"%1 AND C.UPDATETAR>=%2", lastMonth.ConditionOfEmployee(u"C"), SqlDate(lastMonth.FirstDay()))};
    if (!HasRow(Sql(u"SELECT C.SICILNO FROM TBLSICIL C WHERE %1", changedCard))) return;
    QStringList assignments;
    // COALESCE keeps the month's value where the card has NULL, so an empty field on the card
    // clears nothing here. With the prefix SIC, the month's column X is read from C.SICX.
    const auto copyColumns = [&](const QString& columns, const QString& prefix) {
        for (const QString& column : columns.split(u','))
            assignments.append(Sql(u"%1=COALESCE((SELECT C.%2%1 FROM TBLSICIL C WHERE %3),%1)", Raw(column),
                                   Raw(prefix), changedCard));
    };
    copyColumns(PersonColumns, {});
    copyColumns(PersonColumnsWithSic, u"SIC"_s);
    ExecuteSql(Sql(u"UPDATE TBLSICILAY SET %1 WHERE %2", Raw(assignments.join(u',')), month.Condition()));
}

void CreateMonthFromCard(const EmployeeMonth& month, const EmployeeMonth& card) {
    using namespace CarriedColumns;
    // A card may have no wage kind. The employee then counts as paid by the month (A).
    const QString hireData =
        Prefixed(u"SIC"_s, HireColumnsWithSic).text.replace(u"SICUCRET_NEVI"_s, u"COALESCE(SICUCRET_NEVI,'A')"_s);
    const QString code =
        ReadText(Sql(u"SELECT DEFHESAP FROM TBLSIRKET WHERE ISYERI=%1", month.company)).value_or(QString());
    // The SELECT fills the columns by position, so both lists must keep the same order. Company
    // and number are written from `month`, while the data is read from the row of `card`, so the
    // two may differ. Without a card row nothing is inserted.
    ExecuteSql(
        Sql(u"INSERT INTO TBLSICILAY (ISYERI,SICILNO,YIL,AY,AYICI,DOGRUDANGIDER,%1,ARGE_CALISMA_SURE,ISCI_MEMUR,"
            "HESAPKODU,TASGERI,C_YEDEK2,B_YEDEK1,%2,%3) SELECT %4,%5,%6,%7,0,0,%8,ARGE_CALISMA_SURE,'I',%9,'H',"
            "'H',0,%2,%10 FROM TBLSICIL WHERE %11",
            Raw(RemissionExclusionColumns), Raw(HireColumns), Raw(HireColumnsWithSic), month.company, month.employee,
            month.year, month.month, Raw(NotExcludedValues), code, Raw(hireData), card.ConditionOfEmployee()));
}
