// The wage codes, scales and legal parameters of the new month, and the tax tables of a new year.

#include "framework/foundation/sql_dialect.h"
#include "module/common/minimum_wage_exemption.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "module/engine/lines/carried_columns.h"
#include "module/period/copied_rows.h"
#include "module/period/period_pointer.h"
#include "module/period/transfer_steps.h"

namespace {

QString ColumnsExcept(const QString& table, const QString& excluded) {
    QStringList columns = ColumnsOf(table);
    for (const QString& column : excluded.split(u',')) columns.removeOne(column);
    return columns.join(u',');
}

// Definitions that the new month already has, for its hires and leavers, get the closed month's settings, except for
// `keptColumns`. The others are copied from the closed month.
void CarryDefinitions(const CompanyTransfer& t, const QString& table, const QString& key,
                      const QString& keptColumns = {}) {
    t.UpdateRows(table, key, ColumnsExcept(table, u"ISYERI,YIL,AY,AYICI,"_s + key + keptColumns));
    const Raw same = PairedColumnsSql(u"ISYERI,"_s + key, u"N."_s, u" AND ");
    t.Execute(
        Sql(u"INSERT INTO %1 (YIL, AY, %2) SELECT %3, %4, %2 FROM %1 O WHERE %5 AND NOT EXISTS (SELECT N.AY FROM %1 N "
            "WHERE %6 AND %7)",
            Raw(table), Raw(ColumnsExcept(table, u"YIL,AY"_s)), t.opened.year, t.opened.month, t.closed.Condition(u"O"),
            same, t.opened.Condition(u"N")));
}

void ReplaceByClosedMonth(const CompanyTransfer& t, const QString& table) {
    t.Execute(Sql(u"DELETE FROM %1 WHERE %2", Raw(table), FromMonthOn(t.opened)));
    t.CopyRows(table, t.closed.ConditionOfAllParts());
}

// Makes room for the legal values of a new period. Returns false when the company wants to keep known values and the
// period has some. With that setting, the values of later periods are kept too.
bool DeleteLawUnlessKept(const QString& table, const Raw& ofNewPeriod, const Raw& fromNewPeriodOn) {
    if (GetSetting_DEVIRTEKRARINDAPRMSAKLA())
        return !HasRow(Sql(u"SELECT YIL FROM %1 WHERE %2", Raw(table), ofNewPeriod));
    CompanyTransfer::Execute(Sql(u"DELETE FROM %1 WHERE %2", Raw(table), fromNewPeriodOn));
    return true;
}

// The legal parameters that change in January and July.
const QStringList LawOfHalfYear =
    u"ASG_UCRET SSK_TAB SSK_TAV KIDEM_TAV SAKAT1 SAKAT2 SAKAT3 ISVR_MAL_NOR ISVR_MAL_YAB"_s.split(u' ');

// A month that is opened for the first time may already have a row with the law that was known when the company was set
// up. Only the law is taken from that row, since its other values are older than what the company has chosen since.
void CarryLegalParameters(const CompanyTransfer& t, bool isRepeated) {
    constexpr YearMonth endOfRefundStampTax{2008, 1};
    const Raw ofNewMonth = t.opened.ConditionOfAllParts();
    const bool keepsLaw = GetSetting_DEVIRTEKRARINDAPRMSAKLA();
    QStringList changes;
    if (TXQuery known(nullptr); keepsLaw && known.RecSQL(Sql(u"SELECT * FROM GLOB WHERE %1", ofNewMonth))) {
        if (isRepeated) return;
        if (t.opened.month % 6 == 1)
            for (const QString& column : LawOfHalfYear)
                changes.append(Sql(u"%1 = %2", Raw(column), Amount(known, column)));
    }
    if (YearMonth(t.opened) == endOfRefundStampTax) changes.append(u"OZIND_DAMGA_ORAN = 0"_s);
    if (t.opened.year >= FirstYearOfExemptMinimumWage) changes += {u"ASGUCRGV_MUAF = 'E'"_s, u"ASGUCRDV_MUAF = 'E'"_s};
    t.Execute(Sql(u"DELETE FROM GLOB WHERE %1", keepsLaw ? ofNewMonth : FromMonthOn(t.opened)));
    t.CopyRows(u"GLOB"_s, t.closed.ConditionOfAllParts());
    if (!changes.isEmpty()) t.Execute(Sql(u"UPDATE GLOB SET %1 WHERE %2", Raw(changes.join(u", ")), ofNewMonth));
}

}  // namespace

void HesapTanimlariniDevret(const CompanyTransfer& t) {
    const Raw later = FromMonthOn(t.opened);
    t.Execute(Sql(u"DELETE FROM KARTX WHERE %1", FromMonthOn(t.closed)));
    for (const QString& table : {u"HESAPDET"_s, u"HESAP"_s})
        t.Execute(
            Sql(u"DELETE FROM %1 WHERE %2 AND HESAPKODU NOT IN (SELECT HESAPKODU FROM SICILAY WHERE %2 AND "
                "HESAPKODU IS NOT NULL UNION SELECT HESAPKODU FROM SICILGECMIS WHERE %2 AND HESAPKODU IS NOT NULL)",
                Raw(table), later));
    CarryDefinitions(t, u"HESAP"_s, u"HESAPKODU"_s, u",PUANBASNO"_s);
    const QString itemKey = u"HESAPKODU,TIP,SIRA_NO"_s;
    CarryDefinitions(t, u"HESAPDET"_s, itemKey);
    t.Execute(
        Sql(u"DELETE FROM HESAPDET WHERE %1 AND HESAPKODU IN (SELECT HESAPKODU FROM HESAP WHERE %2) AND NOT EXISTS "
            "(SELECT O.TIP FROM HESAPDET O WHERE %3 AND %4)",
            t.opened.Condition(), t.closed.Condition(), t.closed.Condition(u"O"),
            PairedColumnsSql(itemKey, u"HESAPDET."_s, u" AND ")));
    DeleteEarnedLeave(t);
    ReplaceByClosedMonth(t, u"UCRETSKALA"_s);
    ReplaceByClosedMonth(t, u"HESAPCALSURE"_s);
}

void CarryMonthParameters(const CompanyTransfer& t, bool isRepeated) {
    CarryLegalParameters(t, isRepeated);
    ReplaceByClosedMonth(t, u"HARCIRAH"_s);
}

void OpenNewYear(const CompanyTransfer& t, bool isRepeated) {
    const Raw ofClosedYear{Sql(u"ISYERI = %1 AND YIL = %2", t.closed.company, t.closed.year)};
    const auto deleteLawUnlessKept = [&](const QString& table) {
        const Raw ofNewYear{Sql(u"ISYERI = %1 AND YIL = %2", t.opened.company, t.opened.year)};
        DropEmptyTaxTable(table, ofNewYear);
        return DeleteLawUnlessKept(table, ofNewYear,
                                   {Sql(u"ISYERI = %1 AND YIL >= %2", t.opened.company, t.opened.year)});
    };
    if (deleteLawUnlessKept(u"OZGELIR"_s))
        t.Execute(Sql(u"INSERT INTO OZGELIR (%1, YIL) SELECT %1, %2 FROM GELIR WHERE %3",
                      Raw(u"ISYERI,DEGER1,ORAN1,DEGER2,ORAN2,DEGER3,ORAN3,DEGER4,ORAN4,DEGER5,ORAN5,DEGER6,ORAN6,"
                          "DEGER7,ORAN7,DEGER8,ORAN8"_s),
                      t.opened.year, ofClosedYear));
    if (deleteLawUnlessKept(u"VERGIIADE"_s)) t.CopyRows(u"VERGIIADE"_s, ofClosedYear);
    if (deleteLawUnlessKept(u"GELIR"_s)) {
        t.CopyRows(u"GELIR"_s, ofClosedYear);
        // Without this note everybody would go on being paid by the old law. It appears once for all companies of the
        // run.
        const QString note =
            u"%1 yılının vergi tablosu ve yasal tanımlamaları %2 yılından kopyalandı. Yenilerini 15 ve "
            "14 numaralı programlarda giriniz, sonra net ücretleri 186 numaralı programda brüte "
            "çeviriniz."_s.arg(t.opened.year)
                .arg(t.closed.year);
        if (!t.run.Notes().contains(note)) t.run.Note(note);
    }

    // The cards of employees who left before December hold their sums of the year. When the year is opened again, the
    // zeros from the first time must not replace the sums that were saved then.
    t.Execute(
        Sql(u"UPDATE SICIL SET SICOZELINDMAT = SICGV_MAT, SICOZELINDGV = SICGV_KUM, SICKALANIND = 0, SICGV_MAT = "
            "0, SICASGKUMGV_MAT = 0, SICGV_KUM = 0, SICFATTUT = 0 WHERE ISYERI = %1 AND %2%3",
            t.closed.company, t.LeftBy(t.closed.FirstDay() - 1),
            Raw(isRepeated ? u" AND (SICGV_MAT <> 0 OR SICGV_KUM <> 0)"_s : QString())));
}
