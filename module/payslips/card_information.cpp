/*
 * Supplies an employee's monthly figures from ledger cards, payroll totals and payroll lines. A
 * table maps the card figures to database columns, and ListCardInformation turns it into entries
 * that a report can offer. A chosen entry then goes to ReadFigures, which sums stored rows by
 * month, or its kind goes to ReadOpenMonthFigure for the month without a card. A row's position in
 * the table, counted from 1, is its kind, so the rows can't be reordered freely.
 */
#include "module/payslips/card_information.h"

#include "framework/data/sql.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/payslips/list_reports.h"

namespace {

enum Caption { AmountText = 491, ValueText = 505 };

// The figures of a ledger card. Each is the sum of its columns, in the cards' table or in the table of monthly totals.
constexpr struct {
    // The card columns go into the SQL text as they stand. ReadOpenMonthFigure splits the total
    // columns at comma and space, so that separator must stay. An empty list of totals means that
    // PUAN adds nothing to the figure.
    QStringView text, cardColumns, totalColumns;
} CardFigures[CardInformation::LastCardFigure] = {
    {u"1-Konut Fonu", u"KONUT", u""},
    {u"2-Tasarruf İşçi", u"TASISCI", u"TTAS_ISCI"},
    {u"3-Tasarruf İşveren", u"TASISVR", u"TTAS_ISVR"},
    {u"4-Tasarruf Toplam", u"TASISCI, TASISVR", u"TTAS_ISCI, TTAS_ISVR"},
    {u"5-SGK  İşçi Primi", u"SSKISCI", u"TSSK_ISCI"},
    {u"6-SGK İşveren Primi", u"SSKISVR", u"TSSK_ISVR"},
    {u"7-Toplam SGK Primi", u"SSKISCI, SSKISVR", u"TSSK_ISCI, TSSK_ISVR"},
    {u"8-Gelir Vergisi", u"GV", u"TGV_TUT"},
    {u"9-Damga Vergisi", u"DV", u"TDV_TUT"},
    {u"10-Aylık Ücret", u"UCRET", u""},
    {u"11-Brüt Kazanç", u"BRUT", u"TBRUT"},
    {u"12-Normal Kazanç", u"NORMALKAZ", u"TNORMAL_KAZANC"},
    {u"13-Net Ücret", u"NET", u"TISTIHKAK"},
    {u"14-Kümüle Vergi Matrahı", u"KUMGVMAT", u"TGV_MAT_HES"},
    {u"15-Aylık Vergi Matrahı", u"AYGVMAT", u"TGV_MAT_HES"},
    {u"16-İşveren Maliyeti", u"KONUT, BRUT, SSKISVR, TASISVR", u"TKONUT_FONU_TUT, TBRUT, TSSK_ISVR, TTAS_ISVR"},
    {u"17-İşsizlik İşçi", u"ISSIZLIK_ISCI", u"ISSIZLIK_ISCI"},
    {u"18-İşsizlik İşveren", u"ISSIZLIK_ISVR", u"ISSIZLIK_ISVR"},
};

// Sums the columns of each month. A month that was paid in parts has lines and totals for each part, but only one card.
MonthFigures SumColumns(QStringView columns, const QString& table, const EmployeeYears& years,
                        const QString& condition = {}) {
    MonthFigures figures;
    // The columns, the table and the condition are inserted as raw SQL, so a condition must bring
    // its own leading AND.
    for (const TXQuery& row : Rows(TXQuery::SQLWithNoLock(
             Sql(u"SELECT YIL, AY, %1 FROM %2 WHERE ISYERI = %3 AND SICILNO = %4 AND YIL >= %5 AND YIL <= %6 AND "
                 "AY >= 1 AND AY <= 12%7",
                 Raw(columns.toString()), Raw(table), years.company, years.employee, years.first, years.last,
                 Raw(condition))))) {
        // A new month starts at 0, and further rows of the month add to it. Rows of 100 and 150,
        // then 20 and 30, give 300. Fields 0 and 1 are year and month, so the sum starts at field
        // 2.
        double& figure = figures[{Count(row, u"YIL"), Count(row, u"AY")}];
        for (int i = 2; i < row.GetFieldCount(); ++i) figure += row.Field(i)->AsFloat();
    }
    return figures;
}

MonthFigures SumTotals(QStringView columns, const EmployeeYears& years) {
    return SumColumns(columns, u"PUAN"_s, years);
}

}  // namespace

std::vector<CardInformation> ListCardInformation(std::initializer_list<CardInformation> reportFigures) {
    std::vector<CardInformation> list;
    // Numbers the entries from 1 while the list holds nothing else, so this loop must come first.
    for (const auto& figure : CardFigures) list.push_back({figure.text.toString(), int(list.size()) + 1});
    list.insert(list.end(), reportFigures);
    for (const TXQuery& item : Rows(u"Select * from kykm_ad"_s)) {
        const ItemKey key = ItemKey::OfRow(item);
        for (const bool isAmount : {false, true}) {
            // Kinds from Exemption on get no entry for a quantity, so such an item is listed once
            // and the others twice.
            if (!isAmount && key.kind >= Exemption) continue;
            const QString text = u'(' + QString::number(key.kind) + u',' + QString::number(key.number) + u' ' +
                                 PayrollText(isAmount ? AmountText : ValueText) + u") "_s + Text(item, u"KYKM_ADI");
            list.push_back({text, CardInformation::Item, isAmount ? zdstTutar : zdstMiktar, key, isAmount});
        }
    }
    return list;
}

MonthFigures ReadFigures(const CardInformation& information, const EmployeeYears& years) {
    switch (information.kind) {
        case CardInformation::Item:
            return SumColumns(information.Tutar ? u"TUTAR" : u"DEGER", u"PUANTAJ"_s, years,
                              u" AND "_s + information.item.Condition().text);
        case CardInformation::LivingAllowance: return SumTotals(u"TVI_MAT", years);
        case CardInformation::PremiumDays: return SumColumns(u"NORMAL_GUN, IZIN_GUN", years.cardTable, years);
        case CardInformation::NetWithAllowance: {
            // Adds the allowance only to months that have a card. A net of 5000 and an allowance
            // of 200 give 5200, while the allowance of a month without a card is dropped.
            MonthFigures net = SumColumns(u"NET", years.cardTable, years);
            for (const auto& [month, allowance] : SumTotals(u"TVI_MAT", years))
                if (net.contains(month)) net[month] += allowance;
            return net;
        }
        // Needs a kind from 1 to 18. The initial 0 of CardInformation would point before the start
        // of the table.
        default: return SumColumns(CardFigures[information.kind - 1].cardColumns, years.cardTable, years);
    }
}

// The yearly card subtracts only these remissions from the employer's cost, not those of all laws.
MonthFigures ReadRemissions(const EmployeeYears& years) {
    // Each REMISSION entry in laws.inc that is compiled here adds a comma and the name of its
    // total column as a string literal. Adjacent literals are joined into one, so the fixed list
    // must not end with a comma.
    return SumTotals(
        u"YEDEK19, YEDEK20, YEDEK21, YEDEK22, TARGE_TERKIN_TUTAR, TK5921_GM9_TERKIN_TUTAR, TK6111_GM10_TERKIN_TUTAR, "
        "TK5921_EM2_TERKIN_TUTAR, TK6486_TERKIN_TUTAR, TK6645_TERKIN_TUTAR, TKHK687_TERKIN_TUTAR, "
        "TKHK687_GV_TERKIN_TUTAR, TKHK687_DV_TERKIN_TUTAR, TK6322_TERKIN_ISVEREN_TUTAR, TK6322_TERKIN_ISCI_TUTAR, "
        "TK4447_GM19_TERKIN_TUTAR, TK4447_GM19_GV_TERKIN_TUTAR, TK4447_GM19_DV_TERKIN_TUTAR, "
        "TK4447_GM19_TERKIN_ISZ_TUTAR, TK4447_GM26_ISSIZLIK_TUTAR, TK4447_GM26_SGK_TUTAR"
#define ONLY_NEW_LAWS
#define REMISSION(amount, carried, total, ...) ", " #total
#include "module/engine/incentives/laws.inc"
        ,
        years);
}

double ReadOpenMonthFigure(int kind, const EmployeeMonth& month) {
    const bool isCumulative = kind == CardInformation::CumulativeTaxBase;
    // MonthlyWage has no total columns, so its figure consists of the wage from SICILAY alone.
    // From version 5.0.2, the savings figures 2 to 4 stay 0 here, and the employer's cost goes
    // without TTAS_ISVR.
    double figure = 0;
    for (const TXQuery& part : Rows(Sql(u"SELECT * FROM PUAN WHERE %1", month.ConditionOfAllParts()))) {
        // Skips the closed parts, since the GV_MAT that is added below already contains their tax base.
        if (isCumulative && Count(part, u"AYICI") > 0) continue;
        // Since version 5.0.2, the savings columns of the totals contain taxes.
        for (const QStringView column : CardFigures[kind - 1].totalColumns.split(u", ", Qt::SkipEmptyParts))
            if (!column.startsWith(u"TTAS_") || !IsVersionAtLeast502()) figure += Amount(part, column);
    }
    // Adds what the card will also contain when the month is closed.
    if (kind == CardInformation::MonthlyWage)
        figure += ReadNumber(Sql(u"SELECT UCRETI FROM SICILAY WHERE %1", month.Condition()));
    // For example, an open part with a TGV_MAT_HES of 3000 and a GV_MAT of 12000 give 15000.
    if (isCumulative) figure += ReadNumber(Sql(u"SELECT GV_MAT FROM SICILAY WHERE %1", month.Condition()));
    return figure;
}
