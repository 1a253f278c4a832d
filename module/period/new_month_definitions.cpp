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

const QString CodeSettings =
    u"HESAPACIK,YUVARLAMA,DAMGA,TASARRUF,TAS_YAR,INDIRIM,GELIR_VERGISI,SSK,INDIRIM_CINSI,GIRIS_TAS,COCUK_LIM,PUANBASKY,"
    "GUNLUK_SAAT,OZELSIGMUAFORAN"_s;
const QString ItemSettings =
    u"SSK,GV,GV_MUAF,DV,TAS,NAKDI,ISCI,MEMUR,CARPAN,YARDIMAYI,SSK_GUN,MADEN,YEDEK1,CYEDEK1,CYEDEK2,CYEDEK3,CYEDEK4,"
    "CYEDEK5,FYEDEK1,FYEDEK2,FYEDEK3,FYEDEK4,FYEDEK5,GUNHES,GUNHESKACAY,IYEDEK1,IYEDEK2,IYEDEK3,IYEDEK4,IYEDEK5,"
    "OZELSIGBRUTU,ARGE_CALISMA,UCRETEDAHIL,GUNSCRIPT,TUTARSCRIPT,UZAKTAN_CALISMA"_s;

// "N.A = O.A, N.B = O.B"
Raw Paired(const QString& columns, const QString& prefix, QStringView between) {
    QStringList pairs;
    for (const QString& column : columns.split(u',')) pairs.append(prefix + column + u" = O."_s + column);
    return {pairs.join(between)};
}

// The rows of the new month that are there already take these columns of the closed one's.
void TakeFromClosedMonth(const CompanyTransfer& t, const QString& table, const QString& key, const QString& columns,
                         const QString& rows = u"1 = 1"_s) {
    const Raw same = Paired(u"ISYERI,"_s + key, u"N."_s, u" AND ");
    const Raw closed{Sql(u"(SELECT * FROM TBL%1 WHERE %2 AND %3)", Raw(table), t.closed.Condition(), Raw(rows))};
    if (IsSqlServer())
        t.Execute(Sql(u"UPDATE N SET %2 FROM TBL%1 N INNER JOIN %3 O ON (%4) WHERE %5", Raw(table),
                      Paired(columns, {}, u", "), closed, same, t.opened.Condition(u"N")));
    else
        t.Execute(Sql(u"MERGE INTO TBL%1 N USING %2 O ON (%3 AND %4) WHEN MATCHED THEN UPDATE SET %5", Raw(table),
                      closed, same, t.opened.Condition(u"N"), Paired(columns, u"N."_s, u", ")));
}

// Those that hires and leavers keep alive in the new month take the closed month's settings; the others are copied.
void CarryDefinitions(const CompanyTransfer& t, const QString& table, const QString& key, const QString& settings,
                      const QString& ofNewRowsOnly = {}) {
    TakeFromClosedMonth(t, table, key, settings);
    const Raw same = Paired(u"ISYERI,"_s + key, u"N."_s, u" AND ");
    t.Execute(
        Sql(u"INSERT INTO %1 (ISYERI, YIL, AY, AYICI, %2) SELECT ISYERI, %3, %4, 0, %2 FROM %1 O WHERE %5 AND NOT "
            "EXISTS (SELECT N.AY FROM %1 N WHERE %6 AND %7)",
            Raw(table), Raw(key + u',' + settings + ofNewRowsOnly), t.opened.year, t.opened.month,
            t.closed.Condition(u"O"), same, t.opened.Condition(u"N")));
}

// Who keeps his row, and had it in parts, begins that month anew with what he had in the first.
void JoinParts(const CompanyTransfer& t) {
    const Raw ofParts{Sql(u"%1 AND AYICI > 0", t.opened.ConditionOfAllParts())};
    const Raw first = t.opened.Part(1).Condition();
    t.Execute(Sql(u"DELETE FROM SICILAY WHERE %1 AND SICILNO IN (SELECT SICILNO FROM SICILAY WHERE %2)",
                  t.opened.Condition(), first));
    t.Execute(CopyRowsSql(u"SICILAY"_s, first, {{u"AYICI"_s, 0}}));
    for (const QString& table : {u"SICILAY"_s, u"HESAPDET"_s, u"HESAP"_s})
        t.Execute(Sql(u"DELETE FROM %1 WHERE %2", Raw(table), ofParts));
}

// Who leaves in the new month goes on as he was in the closed one, like everybody else. His lines stay with their wage
// code, but days that were entered for a monthly wage are no hours.
void RenewLeavers(const CompanyTransfer& t) {
    const Raw leavers{Sql(u"SICILNO NOT IN (SELECT SICIL.SICILNO FROM SICIL WHERE SICIL.ISYERI = %1 AND %2)",
                          t.opened.company, t.EntersFromNewMonth())};
    t.Execute(
        Sql(u"DELETE FROM PUANTAJ WHERE %1 AND %2 AND SICILNO IN (SELECT N.SICILNO FROM SICILAY N, SICILAY O WHERE %3 "
            "AND %4 AND O.SICILNO = N.SICILNO AND N.UCRET_NEVI <> O.UCRET_NEVI AND 'S' IN (N.UCRET_NEVI, "
            "O.UCRET_NEVI))",
            t.opened.Condition(), leavers, t.opened.Condition(u"N"), t.closed.Condition(u"O")));
    TakeFromClosedMonth(t, u"SICILAY"_s, u"SICILNO"_s, QString(CarriedColumns::Copied).remove(u"HESAPKODU,"_s),
                        leavers.text);
}

void ReplaceFromNewMonth(const CompanyTransfer& t, const QString& table) {
    t.Execute(Sql(u"DELETE FROM %1 WHERE %2", Raw(table), FromMonthOn(t.opened)));
    t.CopyRows(table, t.closed.ConditionOfAllParts());
}

// False when the new period has its law already and the company keeps that. It keeps that of later periods too, then.
bool MakeRoomForLaw(const QString& table, const Raw& ofNewPeriod, const Raw& fromNewPeriodOn) {
    if (GetSetting_DEVIRTEKRARINDAPRMSAKLA())
        return !HasRow(Sql(u"SELECT YIL FROM %1 WHERE %2", Raw(table), ofNewPeriod));
    CompanyTransfer::Execute(Sql(u"DELETE FROM %1 WHERE %2", Raw(table), fromNewPeriodOn));
    return true;
}

// What the law changes in January and July.
const QStringList LawOfHalfYear =
    u"ASG_UCRET SSK_TAB SSK_TAV KIDEM_TAV SAKAT1 SAKAT2 SAKAT3 ISVR_MAL_NOR ISVR_MAL_YAB"_s.split(u' ');

// A month that opens for the first time may have a row already, with the law that was known when the company was set
// up. Everything else in that row is older than what the company has chosen since.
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
    // Whose entry was recorded after its month had been closed has no row there that could be copied.
    const Raw hasNoneToCopy =
        t.ApartFrom({Sql(u"NOT %1 AND SICIL.SICILNO NOT IN (SELECT K.SICILNO FROM SICILAY K WHERE %2)",
                         t.LeftBy(t.closed.LastDay()), t.closed.Condition(u"K"))},
                    u"SICILNO");
    // Their lines and totals go with them.
    t.Execute(Sql(u"DELETE FROM SICILAY WHERE %1%2%3", later, t.ApartFromThoseOfNewMonth(), hasNoneToCopy));
    JoinParts(t);
    EmptyGivenAmounts(t);
    RenewLeavers(t);
    for (const QString& table : {u"HESAPDET"_s, u"HESAP"_s})
        t.Execute(
            Sql(u"DELETE FROM %1 WHERE %2 AND HESAPKODU NOT IN (SELECT HESAPKODU FROM SICILAY WHERE %2 AND "
                "HESAPKODU IS NOT NULL UNION SELECT HESAPKODU FROM SICILGECMIS WHERE %2 AND HESAPKODU IS NOT NULL)",
                Raw(table), later));
    CarryDefinitions(t, u"HESAP"_s, u"HESAPKODU"_s, CodeSettings, u",PUANBASNO"_s);
    CarryDefinitions(t, u"HESAPDET"_s, u"HESAPKODU,TIP,SIRA_NO"_s, ItemSettings);
    RemoveEntitlements(t);
    ReplaceFromNewMonth(t, u"UCRETSKALA"_s);
    ReplaceFromNewMonth(t, u"HESAPCALSURE"_s);
}

void CarryMonthParameters(const CompanyTransfer& t, bool isRepeated) {
    CarryLegalParameters(t, isRepeated);
    ReplaceFromNewMonth(t, u"HARCIRAH"_s);
}

void TurnYear(const CompanyTransfer& t, bool isRepeated) {
    const Raw ofClosedYear{Sql(u"ISYERI = %1 AND YIL = %2", t.closed.company, t.closed.year)};
    const auto makeRoom = [&](const QString& table) {
        const Raw ofNewYear{Sql(u"ISYERI = %1 AND YIL = %2", t.opened.company, t.opened.year)};
        DropEmptyTaxTable(table, ofNewYear);
        return MakeRoomForLaw(table, ofNewYear, {Sql(u"ISYERI = %1 AND YIL >= %2", t.opened.company, t.opened.year)});
    };
    if (makeRoom(u"OZGELIR"_s))
        t.Execute(Sql(u"INSERT INTO OZGELIR (%1, YIL) SELECT %1, %2 FROM GELIR WHERE %3",
                      Raw(u"ISYERI,DEGER1,ORAN1,DEGER2,ORAN2,DEGER3,ORAN3,DEGER4,ORAN4,DEGER5,ORAN5,DEGER6,ORAN6,"
                          "DEGER7,ORAN7,DEGER8,ORAN8"_s),
                      t.opened.year, ofClosedYear));
    if (makeRoom(u"VERGIIADE"_s)) t.CopyRows(u"VERGIIADE"_s, ofClosedYear);
    if (makeRoom(u"GELIR"_s)) {
        t.CopyRows(u"GELIR"_s, ofClosedYear);
        // Everybody would be paid by the old law. Once for all companies of the run.
        const QString note =
            u"%1 yılının vergi tablosu ve yasal tanımlamaları %2 yılından kopyalandı. Yenilerini 15 ve "
            "14 numaralı programlarda giriniz, sonra net ücretleri 186 numaralı programda brüte "
            "çeviriniz."_s.arg(t.opened.year)
                .arg(t.closed.year);
        if (!t.run.Notes().contains(note)) t.run.Note(note);
    }

    // Those who left before December have their year on the card. A second turn must not put the zeros of the first in
    // place of what it kept.
    t.Execute(
        Sql(u"UPDATE SICIL SET SICOZELINDMAT = SICGV_MAT, SICOZELINDGV = SICGV_KUM, SICKALANIND = 0, SICGV_MAT = "
            "0, SICASGKUMGV_MAT = 0, SICGV_KUM = 0, SICFATTUT = 0 WHERE ISYERI = %1 AND %2%3",
            t.closed.company, t.LeftBy(t.closed.FirstDay() - 1),
            Raw(isRepeated ? u" AND (SICGV_MAT <> 0 OR SICGV_KUM <> 0)"_s : QString())));
}
