/*
 * Closes payroll months of test companies and checks what the closing leaves in the database.
 * Small-company tests create a one-employee desktop at a chosen month, while the fixture's company
 * 01 starts with January 2025 open. A test changes tables with SQL, calls Transfer to close the
 * current month and open the next, and compares rows as text: columns joined by a bar, rows by a
 * space, and an empty string for no rows. BackTo makes an earlier month current again, so that
 * closing can be repeated over rows that a former closing made. Whole-company snapshots from
 * Everything then show whether the repetition changed anything.
 */
#include "framework/data/sql.h"
#include "framework/controls/key_edit.h"
#include "framework/database/new_company.h"
#include "module/common/bordro_global_queries.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/period/tests/transfer_desktop.h"
#include "module/records/mir_sabit_form.h"
#include "tests/support/field_entry.h"

namespace {

// Inherits the desktop, so tests call Transfer, Read, Write and BackTo directly. The helpers below
// are bound to company 01, and none of them filters by year.
class MonthTransfer : public testing::Test, protected TransferDesktop {
protected:
    // Returns the values of the first three lines of type 1 in the order normal days, Sundays,
    // holidays, such as "26 4 0". An employee without lines gives an empty string, which differs
    // from "0 0 0" for lines that exist but are empty.
    QString DaysOf(QStringView number, int month = 2) {
        return Read(
            Sql(u"SELECT DEGER FROM TBLPUANTAJ WHERE ISYERI = '01' AND SICILNO = %1 AND AY = %2 AND TIP = 1 AND "
                "SIRA_NO <= 3 ORDER BY SIRA_NO",
                number, month));
    }
    // The column list goes in as raw SQL, while the number becomes a quoted literal. An empty
    // result means that the employee has no row in February.
    QString InFebruary(QStringView columns, QStringView number) {
        return Read(Sql(u"SELECT %1 FROM TBLSICILAY WHERE ISYERI = '01' AND SICILNO = %2 AND AY = 2",
                        Raw(columns.toString()), number));
    }
    void SetOnCard(QStringView number, QStringView values) {
        Change(Sql(u"UPDATE TBLSICIL SET %1 WHERE ISYERI = '01' AND SICILNO = %2", Raw(values.toString()), number));
    }
    // There is no condition on the month, so this changes each month row the employee has at the
    // time of the call.
    void SetInMonth(QStringView number, QStringView values) {
        Change(Sql(u"UPDATE TBLSICILAY SET %1 WHERE ISYERI = '01' AND SICILNO = %2", Raw(values.toString()), number));
    }
    // The exit date stands both on the card and in TBLGIRCIK, and the two must agree, so tests set
    // it through here and not with SetOnCard alone. The inner Sql call quotes the day before
    // SetOnCard inserts the text raw.
    void SetExit(QStringView number, QStringView day) {
        SetOnCard(number, Sql(u"CIKISTAR = %1", day));
        Change(Sql(u"UPDATE TBLGIRCIK SET CIKISTAR = %1 WHERE ISYERI = '01' AND SICILNO = %2", day, number));
    }
    // Creates a card without an employee month.
    void Hire(QStringView number, QStringView day) {
        // Everything but the number and the dates set below is taken over from employee 1011, so a
        // hire depends on the data of that card.
        for (const QString& table : {u"TBLSICIL"_s, u"TBLSICILEK"_s})
            CopyRows(Driver(), table, u"SICILNO"_s, Sql(u"%1", number), u"ISYERI = '01' AND SICILNO = '1011'"_s);
        // The copied ILKSICILNO would still be that of employee 1011, so it is set to the new
        // number.
        SetOnCard(number, Sql(u"GIRISTAR = %1, BUNYE_GIRTAR = %1, ILKSICILNO = SICILNO", day));
    }
    // The parameters come from the main form's queries, so tests call this after Transfer to get
    // the pay of the month just opened.
    puantaj_record CalculatePay(const QString& number) {
        puantaj_record pj;
        CalculateBrut2Net(pj, MirMainForm->GetGlobalQueries().Parameters(), {.SicilNo = number});
        return pj;
    }
};

// A wage of 30,000 pays 4,500 in premiums. The minimum wage exemption of early 2023 takes 1,276.02 off the income tax
// on the other 25,500.
TEST(SmallCompanyTransfer, CarriesYearSumsAndOpensNextMonth) {
    TransferDesktop d(TransferDesktop::Small(2023, 5));
    // The sums before May are chosen to show the addition: 10,000 + 2,548.98 of tax, 30,000 +
    // 25,500 of tax base and 1 + 30,000 of gross. The missing ISCI_MEMUR must become I, and
    // DOGRUDANGIDER must fall back to 0.
    d.Write(
        u"UPDATE TBLSICILAY SET GV_KUM = 10000, GV_MAT = 30000, BRUT_KUM = 1, ISCI_MEMUR = NULL, DOGRUDANGIDER = 5");
    // The 1,000 of this advance is the difference between TNET_UCRET of 22,799.28 and
    // TAVANSTOPNETODENECEK of 23,799.28.
    d.Write(u"INSERT INTO AVANSPUANTAJ VALUES ('01','1001',2023,5,1,3,1,0,1000,0)");
    d.Company->OnayliVer().SetMajor(5);  // before version 5.0.2 no tax difference is taken off the carried tax
    d.Transfer();
    EXPECT_EQ(d.Read(u"SELECT GV_KUM, GV_MAT, ASGKUMGV_MAT, BRUT_KUM, ISCI_MEMUR, DOGRUDANGIDER, UCRETI FROM "
                     u"TBLSICILAY WHERE AY = 6"),
              u"12548.98|55500|8506.8|30001|I|0|30000");
    // The net is 30,000 - 4,500 premiums - 2,548.98 income tax - 151.74 stamp tax = 22,799.28. The
    // income tax is 15% of 25,500, which is 3,825, less the exemption of 1,276.02.
    EXPECT_EQ(d.Read(u"SELECT AY, TBRUT, TSSK_ISCI, TGV_TUT, TASGUCRGV_IND, TNET_UCRET, TAVANSTOPNETODENECEK, "
                     u"TTAS_ISCI FROM TBLPUAN"),
              u"5|30000|4500|2548.98|1276.02|22799.28|23799.28|0");
    // The history row keeps the unemployment premium of 300 apart, although the 4,500 already
    // contains it.
    EXPECT_EQ(
        d.Read(u"SELECT AY, NORMAL_GUN, NORMAL_MAT, BRUT, SSKISCI, ISSIZLIK_ISCI, GV, DV, NET, KUMGVMAT FROM TBLKARTX"),
        u"5|30|30000|30000|4500|300|2548.98|151.74|22799.28|55500");
    EXPECT_EQ(d.Read(u"SELECT AY, UCRETI, HESAPKODU FROM TBLSICILGECMIS"), u"5|30000|AYLIK");
    EXPECT_EQ(d.Read(u"SELECT AY, TEH_ORANI, HESAPLANACAK FROM TBLSIRKETAY ORDER BY AY"), u"5|2|1 6|2|1");
    EXPECT_EQ(d.Read(u"SELECT MAX(YIL * 100 + AY) FROM TBLGLOB"), u"202306");
}

TEST(SmallCompanyTransfer, ClosingDecemberRestartsYearSums) {
    TransferDesktop d(TransferDesktop::Small(2023, 12));
    // The mark H switches the exemption off, so December's tax is the full 3,825. With the 10,000
    // from before it makes the 13,825 that the new year keeps in OZELINDGV, while the running sums
    // restart from 0.
    d.Write(u"UPDATE TBLSICILAY SET GV_KUM = 10000, GV_MAT = 30000, S_YEDEK2 = 'H'");
    // These two columns hold the last closed month and its year. Closing December moves them from
    // 11 to 12 of 2023, not to the opened January.
    d.Write(u"UPDATE TBLSIRKET SET BP_YEDEK1 = 11, IP_YEDEK1 = 2023");
    // This employee left in November and has no month row. His sums live on the card, where the
    // new year must move 9,000 and 1,350 to the columns of the previous year.
    d.Write(
        u"INSERT INTO TBLSICIL (ISYERI, SICILNO, CIKISTAR, SICGV_MAT, SICGV_KUM) VALUES ('01', '7', '2023-11-30', "
        u"9000, 1350)");
    d.Transfer();
    EXPECT_EQ(d.Read(u"SELECT GV_KUM, GV_MAT, ASGKUMGV_MAT, BRUT_KUM, OZELINDGV FROM TBLSICILAY WHERE YIL = 2024"),
              u"0|0|0|0|13825");
    EXPECT_EQ(d.Read(u"SELECT SIMDIKIYIL, SIMDIKIAY, AYICI, KACAYICI, IZINYIL, IZINAY, HESAPLANDI, HESAPLANACAK, "
                     u"BP_YEDEK1, IP_YEDEK1 FROM TBLSIRKET"),
              u"2024|1|0|0|2024|1|0|1|12|2023");
    // The new year has no tax tables of its own yet, so the closing must take over the limits and
    // rates of 2023.
    for (const QString& table : {u"TBLGELIR"_s, u"TBLOZGELIR"_s})
        EXPECT_EQ(d.Read(Sql(u"SELECT YIL, DEGER1, ORAN2 FROM %1 WHERE YIL > 2023", Raw(table))), u"2024|70000|20");
    EXPECT_EQ(d.Read(u"SELECT SICGV_MAT, SICOZELINDMAT, SICOZELINDGV FROM TBLSICIL WHERE SICILNO = '7'"),
              u"0|9000|1350");
    EXPECT_EQ(d.Company->SirketYili(), 2024);

    const QStringList first = d.Everything();
    d.BackTo({2023, 12});
    // The company keeps the known law of a year, but an empty tax table doesn't count as law.
    d.TurnOn(u"DEVIRTEKRARINDAPRMSAKLA"_s);
    // An empty row for 2024 remains in the table. If the closing only looked for a row of that
    // year, it would keep this one and the comparison below would find a difference.
    d.Write(u"DELETE FROM TBLGELIR WHERE YIL = 2024; INSERT INTO TBLGELIR (ISYERI, YIL) VALUES ('01', 2024)");
    d.Transfer();
    EXPECT_EQ(d.FirstDifference(first, d.Everything()), u"");
}

// In 2021 the company has a living allowance, and its employee has no mark for the minimum wage exemption. In 2022 a
// wage of 6,004 pays 900.60 in premiums. The exemption takes 638.01 off the income tax of 765.51 and 37.98 off the
// stamp tax of 45.57.
TEST(SmallCompanyTransfer, ExemptsTheMinimumWageSince2022InPlaceOfTheAllowance) {
    TransferDesktop d(TransferDesktop::Small(2021, 11));
    // Without these rows, the closing that opens January 2022 must create the law of that year
    // itself. The update of TBLGLOB for 2022 further down relies on it.
    d.Write(u"DELETE FROM TBLGLOB WHERE YIL > 2021; DELETE FROM TBLGELIR WHERE YIL > 2021");
    d.Write(u"UPDATE TBLSICILAY SET UCRETI = 6004, GECINDORAN = 50, S_YEDEK2 = NULL");
    d.Transfer();
    // No mark is set before 2022, since it would take away the remission of law 4447, article 19.
    EXPECT_EQ(d.Read(u"SELECT COUNT(S_YEDEK2) FROM TBLSICILAY"), u"0");
    d.Transfer();
    d.Write(u"UPDATE TBLGLOB SET ASG_UCRET = 5004, SSK_TAB = 5004, SSK_TAV = 37530 WHERE YIL = 2022");
    d.Write(u"UPDATE TBLPUANTAJ SET DEGER = 30, TUTAR = 6004 WHERE YIL = 2022");
    puantaj_record pj;
    // The queries are built for the company's current month, here January 2022. The temporary
    // object lives until the end of this statement, so its parameters are valid for the whole
    // calculation.
    CalculateBrut2Net(pj, TBordroGlobalQueries(CompanyMonth::Current(u"01"_s)).Parameters(), {.SicilNo = u"1001"_s});
    // 6,004 - 900.60 - (765.51 - 638.01) - (45.57 - 37.98) = 4,968.31. The exemption of 638.01 is
    // 15% of the minimum wage of 5,004 after 15% of premiums, which is 4,253.40.
    EXPECT_NEAR(pj.net_ucret, 4968.31, 0.001);

    d.BackTo({2021, 12});
    // A mark already present in December must survive the change to 2022. Only a missing mark may
    // be filled in.
    d.Write(u"UPDATE TBLSICILAY SET S_YEDEK2 = 'H'");
    d.Transfer();
    EXPECT_EQ(d.Read(u"SELECT S_YEDEK2 FROM TBLSICILAY WHERE YIL = 2022"), u"H");
}

TEST(SmallCompanyTransfer, AddsPartsOfMonthAndReducesDebt) {
    TransferDesktop d(TransferDesktop::Small(2023, 1));
    // Two parts of January are already calculated. Their gross of 700 and 300 joins the 30,000 of
    // the main calculation to 31,000. The net of -30,000 makes the month end below zero, and that
    // shortfall must go to February as TERSBAKIYE.
    d.Write(
        u"INSERT INTO TBLPUAN (ISYERI, SICILNO, YIL, AY, AYICI, TBRUT, TNET_UCRET, TK5921_EM2_TERKIN_TUTAR) VALUES "
        "('01','1001',2023,1,1,700,-30000,40), ('01','1001',2023,1,2,300,0,2)");
    // The company's total starts at 100 and grows by the 40 and 2 of the parts and by the amount
    // of the main calculation. The last check subtracts the latter, which leaves 142.
    d.Write(u"UPDATE TBLSIRKET SET FP_YEDEK2 = 100");
    // The debt of 1,500 is paid in instalments of 1,000 with 10% on top, so January's line is
    // 1,100. Only 500 is left for February, so the instalment shrinks to 500 and the line to 550.
    d.Write(u"UPDATE TBLSICILAY SET BORCU = 1500, BORCTAK = 1000, BORCFAIZ = 10, K5921_EM2_TERKIN = 'E'");
    CopyRows(d.Driver(), u"TBLHESAPDET"_s, u"TIP,CARPAN,SSK_GUN"_s, u"3,'T','H'"_s, u"TIP = 1"_s);
    CopyRows(d.Driver(), u"TBLPUANTAJ"_s, u"TIP,DEGER,TUTAR"_s, u"3,0,1100"_s, u"TIP = 1"_s);
    d.Write(u"INSERT INTO KYKM_AD (TIP, SIRA_NO, KYKM_ADI) VALUES (3, 1, 'BORÇ')");
    d.Write(u"UPDATE TBLHESAPDET SET SSK = 'H', GV = 'H', DV = 'H' WHERE TIP = 3");
    d.Transfer();
    EXPECT_EQ(d.Read(u"SELECT BRUT FROM TBLKARTX"), u"31000");
    EXPECT_EQ(d.Read(u"SELECT BORCU, BORCTAK FROM TBLSICILAY WHERE AY = 2"), u"500|500");
    EXPECT_EQ(d.Read(u"SELECT TUTAR FROM TBLPUANTAJ WHERE AY = 2 AND TIP = 3"), u"550");
    // The main net brings the month from -30,000 up to net - 30,000. What is carried is the
    // opposite of that, so it and the net add up to 30,000 whatever the exact net is.
    EXPECT_EQ(d.Read(u"SELECT ROUND(M.TERSBAKIYE + P.TNET_UCRET, 2) FROM TBLSICILAY M, TBLPUAN P WHERE M.AY = 2 AND "
                     u"P.AYICI = 0"),
              u"30000");
    EXPECT_EQ(
        d.Read(
            u"SELECT ROUND(S.FP_YEDEK2 - P.TK5921_EM2_TERKIN_TUTAR, 2) FROM TBLSIRKET S, TBLPUAN P WHERE P.AYICI = 0"),
        u"142");
}

TEST(DayValuesOfMonth, FollowItsSundaysAndHolidays) {
    // Sundays and holidays are taken from the paid days, and normal days are the rest: May 2022
    // has five Sundays, so 30 - 5 - 2 = 23.
    EXPECT_EQ(DayValuesOf({2022, 5}, 30, 2), (DayValues{23, 5, 2}));
    EXPECT_EQ(DayValuesOf({2023, 6}, 30, 3), (DayValues{23, 4, 3}));
    EXPECT_EQ(DayValuesOf({2024, 6}, 30, 0), (DayValues{25, 5, 0}));
    EXPECT_EQ(DayValuesOf({2024, 3}, 31, 0), (DayValues{26, 5, 0}));   // begins on a Friday and has 31 days
    EXPECT_EQ(DayValuesOf({2024, 11}, 30, 0), (DayValues{26, 4, 0}));  // also begins on a Friday, but has 30 days
    // February 2032 begins on a Sunday and has 29 days, so the calendar shows five Sundays, yet
    // only four are expected here.
    EXPECT_EQ(DayValuesOf({2032, 2}, 30, 0), (DayValues{26, 4, 0}));
    // Unlike 30 or 31 days, 28 days are not split, and the three holidays aren't taken off either.
    EXPECT_EQ(DayValuesOf({2023, 6}, 28, 3), (DayValues{28, 0, 0}));
}

TEST_F(MonthTransfer, FillsDaysAndAmounts) {
    // Company 02 is not being closed, so its rows must be the same after the three closings of
    // company 01.
    const QStringList other = Everything(u"02"_s);
    BeHeadOffice();
    Transfer();
    // A monthly wage counts 30 days even in a February of 28, so 30 less four Sundays leaves 26.
    EXPECT_EQ(DaysOf(u"1001"), u"26 4 0");
    // Employee 1002 is entered in hours of 7.5 a day: 26 days make 195 and four Sundays make 30.
    EXPECT_EQ(DaysOf(u"1002"), u"195 30 0");
    // The wage of 38,000 is split by days: 26/30 of it is 32,933.33 and 4/30 is 5,066.67, which
    // add up to the whole again.
    EXPECT_EQ(Read(u"SELECT TIP, SIRA_NO, TUTAR FROM TBLPUANTAJ WHERE ISYERI = '01' AND SICILNO = '1006' AND AY = 2 "
                   u"AND TUTAR <> 0 ORDER BY TIP, SIRA_NO"),
              u"1|1|32933.33 1|2|5066.67 2|2|1500");
    EXPECT_EQ(Read(u"SELECT SICILNO FROM TBLK5510M80SARKAN WHERE TUTAR < 0.01"), u"");  // no rows for amounts of 0
    EXPECT_EQ(Read(u"SELECT AY FROM AYCALGUN"), u"");
    // With this setting March counts its 31 calendar days, and the opened month is written to
    // AYCALGUN. Without it, the same employee gets 24 normal days in March, not 25.
    TurnOn(u"AYCALGUN"_s);
    Transfer();
    EXPECT_EQ(DaysOf(u"1001", 3), u"25 5 1");  // of the two holidays in March one is a Sunday
    EXPECT_EQ(Read(u"SELECT AY, CALISMAGUNU FROM AYCALGUN"), u"3|31");
    // Empty lines must still exist. DaysOf would return an empty string, not zeros, if they had
    // been left out.
    Transfer(NewLines::Empty);
    EXPECT_EQ(Read(u"SELECT SUM(DEGER), SUM(TUTAR) FROM TBLPUANTAJ WHERE AY = 4"), u"0|0");
    EXPECT_EQ(DaysOf(u"1001", 4), u"0 0 0");
    EXPECT_EQ(FirstDifference(other, Everything(u"02"_s)), u"");
}

TEST_F(MonthTransfer, NetItemsAndFormulasGetTheirAmounts) {
    // IYEDEK2 marks the item as agreed net, so its 1,500 must appear in NETI as well as in TUTAR.
    // The item below gets its amount from a script and isn't net, so its NETI is 0.
    Write(u"UPDATE TBLHESAPDET SET IYEDEK2 = 1 WHERE TIP = 2 AND SIRA_NO = 2");
    Write(u"UPDATE TBLHESAPDET SET CARPAN = 'X', TUTARSCRIPT = 'Result = 77' WHERE TIP = 2 AND SIRA_NO = 5");
    Transfer();
    EXPECT_EQ(Read(u"SELECT TUTAR, NETI FROM TBLPUANTAJ WHERE SICILNO = '1006' AND AY = 2 AND TIP = 2 AND SIRA_NO IN "
                   u"(2, 5) ORDER BY SIRA_NO"),
              u"1500|1500 77|0");
}

TEST_F(MonthTransfer, FormulasReadOpenedMonth) {
    // The result shows both inputs at once: 30 days * 100 + month 2 = 3,002. A script run before
    // the new month is open would end in 1 or use the days of January.
    Write(
        u"UPDATE TBLHESAPDET SET CARPAN = 'X', TUTARSCRIPT = 'Result = PuantajBilgileri.SSKNormalGun * 100 + "
        u"SirketBilgileriQuery.FieldByName(\"SIMDIKIAY\").AsInteger' WHERE TIP = 2 AND SIRA_NO = 5");
    Transfer();
    // In January one of the two employees entered on the 10th and the other was on leave for six days. In February both
    // have 30 days.
    EXPECT_EQ(Read(u"SELECT TUTAR FROM TBLPUANTAJ WHERE ISYERI = '01' AND SICILNO IN ('1008', '1011') AND AY = 2 AND "
                   u"TIP = 2 AND SIRA_NO = 5"),
              u"3002 3002");
}

// The tax base of the year grows into higher brackets while the agreed net stays the same. The
// gross must therefore be found anew for each month, since one taken over from the month before
// would miss the net when the rate changes.
TEST_F(MonthTransfer, AnAgreedNetIsPaidToTheCentEachMonth) {
    SetInMonth(u"1003", u"NETTENGIT = 'E', NETI = 61234.57");
    for (int month = 2; month <= 8; ++month) {
        Transfer();
        EXPECT_NEAR(CalculatePay(u"1003"_s).istihkak, 61234.57, 0.001) << month;
    }
    TurnOn(u"TAVBRUTMAT"_s);
    Transfer();
    EXPECT_NEAR(CalculatePay(u"1003"_s).istihkak, 61234.57, 0.021);  // with this setting each line is rounded by itself
}

TEST_F(MonthTransfer, MissingAgreedNetPaysGrossWage) {
    // An agreed net without an amount has nothing to calculate from, so the 50,000 of UCRETI must
    // count as gross and not give a pay of 0.
    SetInMonth(u"1003", u"UCRETI = 50000, NETTENGIT = 'E', NETI = NULL");
    Transfer();
    EXPECT_EQ(CalculatePay(u"1003"_s).normal_kazanc, 50000);
}

TEST_F(MonthTransfer, HiresAndLeaversGetTheirOwnDays) {
    // From 17 to 28 February are twelve calendar days with one Sunday, hence 11 1 0. The second
    // hire starts only in March and must get no February row.
    Hire(u"2001", u"2025-02-17");
    Hire(u"2002", u"2025-03-03");
    // Ten days with the Sundays of 2 and 9 February, hence 8 2 0. The wage is 10/30 of 38,000, but
    // the fares of 1,500 are paid in full.
    SetExit(u"1006", u"2025-02-10");
    SetExit(u"1009", u"2025-06-30");
    // An exit date of 1900-01-01 stands for no exit, so this employee must get a full month.
    SetOnCard(u"1005", u"CIKISTAR = '1900-01-01'");
    // The 1 is a marker that the closing must overwrite: employee 1009, whose exit is already
    // recorded, ends with a freshly calculated amount.
    Write(u"UPDATE TBLKIDEMPUA SET TUTAR = 1");
    Transfer();
    EXPECT_EQ(DaysOf(u"2001"), u"11 1 0");
    EXPECT_EQ(InFebruary(u"HESAPKODU, UCRETI, TASGERI, ISCI_MEMUR", u"2001"), u"AYLIK|34000|H|I");
    EXPECT_GT(CalculatePay(u"2001"_s).ASGUCRGV_IND, 0);
    EXPECT_EQ(DaysOf(u"1006"), u"8 2 0");
    EXPECT_NEAR(CalculatePay(u"1006"_s).brut, 38000.0 / 3 + 1500, 0.011) << "with the month's fares";
    EXPECT_EQ(DaysOf(u"1005"), u"26 4 0");
    // Both reads must be empty: one employee starts after February and the other left before it.
    // Joining the texts checks both at once.
    EXPECT_EQ(InFebruary(u"AY", u"2002") + InFebruary(u"AY", u"1007"), u"");
    // The card of employee 1007, who left in January, keeps his tax base of the year.
    EXPECT_EQ(Read(u"SELECT COUNT(*) FROM TBLSICIL S, TBLKARTX K WHERE S.SICILNO = '1007' AND K.SICILNO = '1007' AND "
                   u"S.SICGV_MAT = K.KUMGVMAT AND K.KUMGVMAT > 0"),
              u"1");
    EXPECT_EQ(Read(u"SELECT TUTAR FROM TBLKIDEMPUA WHERE SICILNO = '1009' AND TIP = 1"), u"312066");

    // When the month is closed again, lines entered for hires and leavers stay, but the wage code's new settings apply.
    Write(u"UPDATE TBLPUANTAJ SET DEGER = 7 WHERE AY = 2 AND TIP = 1 AND SIRA_NO = 1");
    Write(u"UPDATE TBLHESAPDET SET ISCI = 1600 WHERE AY = 1 AND TIP = 2 AND SIRA_NO = 2");
    BackTo({2025, 1});
    Transfer();
    EXPECT_EQ(DaysOf(u"2001") + u',' + DaysOf(u"1006") + u',' + DaysOf(u"1001"), u"7 1 0,7 2 0,26 4 0");
    EXPECT_EQ(Read(u"SELECT DISTINCT ISCI FROM TBLHESAPDET WHERE AY = 2 AND TIP = 2 AND SIRA_NO = 2"), u"1600");
}

// Employee 1006 leaves in February. When January is closed again, February already has her wage code, so its settings
// are overwritten instead of being copied.
TEST_F(MonthTransfer, NewMonthHasAllSettingsOfWageCodes) {
    // These columns identify a row. The test must not overwrite them, or rows would collide or no
    // longer be found.
    const QStringList key = u"ISYERI HESAPKODU YIL AY AYICI TIP SIRA_NO"_s.split(u' ');
    // Takes the column names from a query that returns no rows, so a column added to either table
    // is tested without a change here.
    const auto forEachSetting = [&](const std::function<void(const QString& table, const QString& column)>& visit) {
        for (const QString& table : {u"TBLHESAP"_s, u"TBLHESAPDET"_s}) {
            TXQuery empty(nullptr);
            empty.RecSQL(Sql(u"SELECT * FROM %1 WHERE 1 = 2", Raw(table)));
            for (const TField* field : empty.Fields())
                if (!key.contains(field->FieldName)) visit(table, field->FieldName);
        }
    };
    SetExit(u"1006", u"2025-02-10");
    // In the first round February receives 7. In the second it still holds those rows, so 8 can
    // arrive only if each setting is overwritten.
    for (const QString& value : {u"7"_s, u"8"_s}) {
        forEachSetting([&](const QString& table, const QString& column) {
            Change(Sql(u"UPDATE %1 SET %2 = %3 WHERE AY = 1", Raw(table), Raw(column), value));
        });
        Transfer();
        // PUANBASNO is the one exception: it is copied when the row is created, but an existing
        // row keeps its own, so it stays 7 in the second round.
        forEachSetting([&](const QString& table, const QString& column) {
            EXPECT_EQ(
                Read(Sql(u"SELECT DISTINCT %1 FROM %2 WHERE HESAPKODU = 'AYLIK' AND AY = 2", Raw(column), Raw(table))),
                column == u"PUANBASNO" ? u"7"_s : value)
                << qPrintable(column);
        });
        BackTo({2025, 1});
    }
}

TEST_F(MonthTransfer, HiresAndLeaversGetTheirOwnDaysAfterMonthInParts) {
    // Puts the company into a month that is calculated in parts. After the closing both part
    // counters must be back at 0, and the shares of pay below must still be those of a normal
    // month.
    Write(u"UPDATE TBLSIRKET SET KACAYICI = 1, AYICI = 1, HESAPLANDI = 1, HESAPLANACAK = 0 WHERE ISYERI = '01'");
    Hire(u"2001", u"2025-02-17");
    SetExit(u"1006", u"2025-02-10");
    SetExit(u"1003", u"2025-02-10");
    SetInMonth(u"1003", u"NETTENGIT = 'E', NETI = 60000");
    Transfer();
    EXPECT_EQ(DaysOf(u"2001") + u',' + DaysOf(u"1006"), u"11 1 0,8 2 0");
    // Twelve of 30 days of 34,000 are 13,600. The leaver gets 10/30 of 38,000, and the agreed net
    // of 60,000 shrinks in the same proportion to 20,000.
    EXPECT_NEAR(CalculatePay(u"2001"_s).normal_kazanc, 34000.0 * 12 / 30, 0.011);
    EXPECT_NEAR(CalculatePay(u"1006"_s).normal_kazanc, 38000.0 / 3, 0.011);
    EXPECT_NEAR(CalculatePay(u"1003"_s).istihkak, 20000, 0.011);
    EXPECT_EQ(Read(u"SELECT KACAYICI, AYICI FROM TBLSIRKET WHERE ISYERI = '01'"), u"0|0");
}

TEST_F(MonthTransfer, HiresAndLeaversHaveLinesToFillInAnEmptyMonth) {
    Hire(u"2001", u"2025-02-17");
    SetExit(u"1006", u"2025-02-10");
    // The second run finds the empty lines of the first and must neither fill nor remove them.
    for (int run = 0; run < 2; ++run) {
        Transfer(NewLines::Empty);
        EXPECT_EQ(DaysOf(u"2001") + u',' + DaysOf(u"1006"), u"0 0 0,0 0 0");
        BackTo({2025, 1});
    }
    // Zeros left by an empty closing don't count as entered by hand, so a normal closing replaces
    // them with days. A value other than 0, such as the 7 in the test of hires and leavers, would
    // stay.
    Transfer();
    EXPECT_EQ(DaysOf(u"2001") + u',' + DaysOf(u"1006"), u"11 1 0,8 2 0");
}

TEST_F(MonthTransfer, HolidaysAreNormalDaysWhereAWageCodeHasNoItemForThem) {
    // Removes the holiday item from the wage codes other than AYLIK. The holiday of employee 1002
    // then joins the normal days: (24 + 1) * 7.5 = 187.5 hours, with 5 * 7.5 = 37.5 for Sundays.
    Write(u"UPDATE TBLHESAPDET SET SSK_GUN = 'H' WHERE SSK_GUN = 'G' AND HESAPKODU <> 'AYLIK'");
    Transfer();
    Transfer();
    EXPECT_EQ(DaysOf(u"1001", 3) + u',' + DaysOf(u"1002", 3), u"24 5 1,187.5 37.5 0");
}

TEST_F(MonthTransfer, LaterHiresGetNoPay) {
    // Both employees have a January row although they start later. The row is carried on with a
    // tax base of 0, but no lines are made until the month of entry.
    SetOnCard(u"1011", u"GIRISTAR = '2025-04-01'");
    SetOnCard(u"1009", u"GIRISTAR = '2026-01-05'");
    Transfer();
    EXPECT_EQ(InFebruary(u"AY, GV_MAT", u"1011") + u' ' + InFebruary(u"AY, GV_MAT", u"1009"), u"2|0 2|0")
        << "what stands in January was typed for later";
    EXPECT_EQ(DaysOf(u"1011") + DaysOf(u"1009"), u"");
    Transfer();
    Transfer();
    EXPECT_EQ(Read(u"SELECT SUM(TBRUT), SUM(TSSK_ISVR) FROM TBLPUAN WHERE SICILNO IN ('1009', '1011')"), u"0|0");
    // The text is that of employee 1011 alone, who starts on 1 April. Employee 1009 starts in 2026
    // and adds nothing. April has four Sundays and two other holidays, which leaves 24 days.
    EXPECT_EQ(DaysOf(u"1011", 4) + DaysOf(u"1009", 4), u"24 4 2");
}

// Employee 1006 left in January, but her exit was recorded only after February had been paid.
TEST_F(MonthTransfer, ClosingAgainKeepsPayOfLateRecordedLeaver) {
    Transfer();
    Transfer();
    const auto february = [this] {
        return Read(u"SELECT TBRUT, TGV_TUT FROM TBLPUAN WHERE ISYERI = '01' AND SICILNO = '1006' AND AY = 2");
    };
    const QString paid = february();
    // Without pay in February the comparison at the end would hold for a row of zeros and prove
    // nothing.
    EXPECT_NE(paid, u"0|0");
    SetExit(u"1006", u"2025-01-31");
    BackTo({2025, 2});
    Transfer();
    EXPECT_EQ(february(), paid);
}

TEST_F(MonthTransfer, ClosingMonthsAgainGivesSameRows) {
    Hire(u"2001", u"2025-02-17");
    SetExit(u"1006", u"2025-03-10");
    SetOnCard(u"1001", u"BUNYE_GIRTAR = '2015-02-01'");  // earns leave on the first day of February
    Write(u"UPDATE TBLKODPRM SET YEDEK7 = 1");
    // A bonus this large exceeds the premium ceiling, and the excess is carried into the next
    // months. Closing again must neither lose that excess nor add it twice.
    Write(u"UPDATE TBLPUANTAJ SET DEGER = 400000, TUTAR = 400000 WHERE SICILNO = '1008' AND TIP = 2 AND SIRA_NO = 5");
    for (int i = 0; i < 3; ++i) Transfer();
    const QStringList first = Everything();
    BackTo({2025, 1});
    Transfer();
    // The last closed month stays at 3 while January is closed again, since it records how far the
    // company has ever got.
    EXPECT_EQ(Read(u"SELECT BP_YEDEK1 FROM TBLSIRKET WHERE ISYERI = '01'"), u"3");
    Transfer();
    Transfer();
    EXPECT_EQ(FirstDifference(first, Everything()), u"");
}

TEST_F(MonthTransfer, ClosingAgainStillPaysLateRecordedHire) {
    Transfer();
    const QString days = DaysOf(u"1001");
    // January now has no row to copy from, so the wage and the lines of February can't come from
    // the usual path.
    Write(u"DELETE FROM TBLSICILAY WHERE SICILNO = '1001' AND AY = 1");  // as if her entry was recorded in February
    BackTo({2025, 1});
    Transfer();
    EXPECT_EQ(InFebruary(u"UCRETI", u"1001") + u' ' + DaysOf(u"1001"), u"42000 "_s + days);
}

TEST_F(MonthTransfer, WageScaleRaisesWageOnAnniversary) {
    Write(u"UPDATE TBLKODPRM SET UCRETSCALEKOD = 'G'");
    // Each row gives a wage from a number of full years on. The rows differ in years, wage type
    // and code, so that a wrong match shows in the amount.
    Write(
        u"INSERT INTO UCRETSKALA (ISYERI, KOD, YIL, AY, YILSAY, UCRET, UCRETNEVI, NETANLASMA, DOVIZTIPI) VALUES "
        "('01','OFIS',2025,1,8,50000,'A','H',0), ('01','OFIS',2025,1,3,1800,'G','H',0), "
        "('01','SEVK',2025,1,8,9,'A','H',0)");
    // A wage from the scale replaces the agreement in foreign currency, so both currency fields
    // must end at 0.
    SetInMonth(u"1008", u"DOVIZ_CINSI = 1, DOVIZ_MAAS = 1000");
    const auto wage = [&](const QString& employee, int month) {
        return Read(Sql(u"SELECT UCRET_NEVI, UCRETI FROM TBLSICILAY WHERE SICILNO = %1 AND YIL = 2025 AND AY = %2",
                        employee, month));
    };
    // 1001 was hired in 2015 and 1006 in 2019, but years count from joining the group (B) or from the promotion (G).
    for (const auto& [countsFrom, column] : {std::pair{'B', u"BUNYE_GIRTAR"_s}, {'G', u"TERFITARIH"_s}}) {
        SCOPED_TRACE(countsFrom);
        Write(Sql(u"UPDATE TBLKODPRM SET HANGIYILSAY = %1", countsFrom));
        SetOnCard(u"1001", column + u" = '2017-03-01'"_s);
        SetOnCard(u"1006", column + u" = '2022-02-15'"_s);
        Transfer();
        // 1008 has been employed since 9 January 2017.
        EXPECT_EQ(InFebruary(u"UCRETI, DOVIZ_CINSI, DOVIZ_MAAS", u"1008"), u"50000|0|0");
        // Employee 1006 completes three years on 15 February, after the month has begun, so the
        // raise waits until March. Employee 1001 completes eight years on 1 March and gets it in
        // that same month.
        EXPECT_EQ(wage(u"1001"_s, 2) + u' ' + wage(u"1006"_s, 2), u"A|42000 A|38000");
        // The scale is copied to the new month. In the second round of the loop it must still have
        // three rows, not six.
        EXPECT_EQ(Read(u"SELECT COUNT(*) FROM UCRETSKALA WHERE AY = 2"), u"3");
        Transfer();
        EXPECT_EQ(wage(u"1001"_s, 3) + u' ' + wage(u"1006"_s, 3), u"A|50000 G|1800");
        BackTo({2025, 1});
    }
}

TEST_F(MonthTransfer, ClosingUpdatesChildCountsAndLawCodes) {
    Write(u"DELETE FROM ES_COCUK");
    // The birth dates lie at the edges of age limits at the end of February 2025: the child born
    // on 28 February 2000 has just turned 25, the one born a day later in the calendar has not,
    // and the child of employee 1008 turns 18 on the last day.
    Write(
        u"INSERT INTO ES_COCUK (ISYERI, SICILNO, TUR, DTAR, TAHSILI, ASGDAHIL) VALUES "
        u"('01','1001',4,'2019-01-20','I','E'), "
        "('01','1001',5,'2020-01-01','','E'), ('01','1001',6,'2021-01-01','','E'), "
        "('01','1001',7,'2022-01-01','','H'), "
        "('01','1001',8,'2000-03-01','U','E'), ('01','1001',9,'2000-02-28','U','E'), "
        "('01','1001',1,'2020-01-01','','E'), ('01','1008',4,'2007-02-28','L','E'), "
        "('01','1011',1,'1990-01-01','','E')");
    SetInMonth(u"1001", u"OKUL_ONCESI_COCUK = 4, ILKOKUL_COCUK = 2, COCUK_ADEDI = 1");
    SetInMonth(u"1006", u"K5763_M20_TERKIN = 'E'");
    SetInMonth(u"1004", u"K5763_M20_TERKIN = 'E'");
    TurnOn(u"K5763M20OTOKANUN"_s);
    Transfer();
    // The settings that recount children are still off, so only the child born in January 2019
    // moves to school: 4 and 2 become 3 and 3.
    EXPECT_EQ(InFebruary(u"OKUL_ONCESI_COCUK, ILKOKUL_COCUK", u"1001"), u"3|3");
    EXPECT_EQ(InFebruary(u"SSKKANUN", u"1004") + u' ' + InFebruary(u"SSKKANUN", u"1006"), u"64447 00000");

    BackTo({2025, 1});
    // From here on the numbers come from the rows of ES_COCUK and replace the typed ones. Each
    // setting fills its own set of columns by its own rule, which is why the totals below differ
    // for the same children.
    TurnOn(u"COCUKSAYGUNCELLE"_s, u"2"_s);
    TurnOn(u"SGKMUAFCOCUKSAYGUNCELLE"_s, u"4"_s);
    TurnOn(u"GVMUAFCOCUKSAYGUNCELLE"_s);
    TurnOn(u"AGICOCUKSAYISIGUNCELLE"_s);
    for (const QStringView employee : {u"1008", u"1011"}) SetInMonth(employee, u"B_YEDEK1 = 1");
    Transfer();
    EXPECT_EQ(InFebruary(u"B_YEDEK1", u"1008") + InFebruary(u"B_YEDEK1", u"1011"), u"01")
        << "his only child turned 18; the other's was entered by hand";
    EXPECT_EQ(InFebruary(u"COCUK_ADEDI, OKUL_ONCESI_COCUK, ILKOKUL_COCUK, B_YEDEK1", u"1001"), u"6|2|0|4");
    EXPECT_EQ(InFebruary(u"SSK_COCUK_ADEDI, SSK_OKUL_ONCESI_COCUK, SSK_ILKOKUL_COCUK", u"1001"), u"4|3|1");
    EXPECT_EQ(InFebruary(u"GV_COCUK_ADEDI, GV_OKUL_ONCESI_COCUK, GV_ILKOKUL_COCUK", u"1001"), u"5|3|2");
    EXPECT_EQ(
        Read(u"SELECT DEGER, TUTAR FROM TBLPUANTAJ WHERE SICILNO = '1001' AND AY = 2 AND TIP = 2 AND SIRA_NO = 3"),
        u"2|500");
}

// Employee 1006 is copied to February, 2001 is hired in it. The first child of both is in school from February on.
TEST_F(MonthTransfer, ClosingAgainSendsChildToSchoolOnce) {
    Write(u"DELETE FROM ES_COCUK");
    Hire(u"2001", u"2025-02-17");
    for (const QStringView employee : {u"1006", u"2001"})
        Write(
            Sql(u"INSERT INTO ES_COCUK (ISYERI, SICILNO, TUR, DTAR) VALUES ('01', %1, 4, '2019-01-20'), ('01', %1, 5, "
                "'2022-01-01')",
                employee));
    // Employee 1006 has a January row to carry the numbers from. Employee 2001 has none, so hers
    // are read from the card.
    SetInMonth(u"1006", u"OKUL_ONCESI_COCUK = 2, ILKOKUL_COCUK = 0");
    SetOnCard(u"2001", u"OKUL_ONCESI_COCUK = 2, ILKOKUL_COCUK = 0");
    for (const char* closing : {"first", "second"}) {
        SCOPED_TRACE(closing);
        // Each closing must start from the numbers before the move. Moving the child again from
        // the February row would give 0 and 2.
        Transfer();
        for (const QStringView employee : {u"1006", u"2001"})
            EXPECT_EQ(InFebruary(u"OKUL_ONCESI_COCUK, ILKOKUL_COCUK", employee), u"1|1")
                << employee.toString().toStdString();
        BackTo({2025, 1});
    }
}

TEST_F(MonthTransfer, ClosingAddsEarnedLeaveAndClosesBalanceOfLeavers) {
    const auto leave = [&] {
        return Read(
            u"SELECT SICILNO, MONTH(BASTAR), DAY(BASTAR), ISGUNU, NEDENKODU FROM TBLSICIZIN WHERE NEDENKODU = 'K' OR "
            u"BASTAR > '2025-01-31' ORDER BY BASTAR");
    };
    // Employee 1007 left on 15 January with 7.5 days open, so an entry of -7.5 on that day brings
    // the balance to 0.
    Write(
        u"INSERT INTO TBLSICIZIN (ISYERI, SICILNO, BASTAR, ISGUNU, NEDENKODU) VALUES ('01', '1007', '2024-05-02', 7.5, "
        u"'H'), ('01', '1009', '2024-05-02', 90, 'H')");
    SetExit(u"1009", u"2025-06-30");  // can still take his leave
    Transfer();
    EXPECT_EQ(leave(), u"1007|1|15|-7.5|K 1003|2|3|14|H");
    BackTo({2025, 1});
    // With this setting the closing also writes entries of -1 on 8 and 15 February, both
    // Saturdays. The entries of the first closing must not appear twice.
    Write(u"UPDATE TBLKODPRM SET YEDEK7 = 1");
    Transfer();
    EXPECT_EQ(leave(), u"1007|1|15|-7.5|K 1003|2|3|14|H 1003|2|8|-1|I 1003|2|15|-1|I");

    const QString before = leave();
    // Employee 1006 would earn leave on 4 March, so closing February would add a row. With this
    // setting the closing must leave the table alone.
    Write(u"DELETE FROM SETTINGS WHERE NAME = 'IKIZIN'; INSERT INTO SETTINGS (NAME, VALUE) VALUES ('IKIZIN', 'TRUE')");
    Transfer();
    EXPECT_EQ(leave(), before);
}

TEST_F(MonthTransfer, TransferOnAnniversaryEarnsLeaveInNewCompany) {
    // The entry into this company falls on the very day the leave is earned. Service counts from
    // joining the group, so the 14 days belong to the new company.
    SetOnCard(u"1003", u"GIRISTAR = '2025-02-03'");
    Transfer();
    EXPECT_EQ(Read(u"SELECT ISGUNU FROM TBLSICIZIN WHERE SICILNO = '1003' AND BASTAR = '2025-02-03'"), u"14");
}

// By law an employee earns 14 days of leave a year for up to five years of service, 20 days for up to fourteen years,
// and then 26.
TEST(NewCompanyTransfer, EarnedLeaveDependsOnYearsOfService) {
    TransferDesktop d([](SqlDriver& driver) {
        CreateCompany(driver, {.code = u"01"_s, .title = u"YENİ A.Ş."_s, .year = 2025, .month = 1});
    });
    auto& card = d.Open<TMirSabitForm>(22);
    // The number of each employee is the year of entry. In February 2025 they complete 5, 6, 14
    // and 15 years, just on both sides of the limits. The one who started in January 2025 has no
    // full year and gets no row.
    for (int year : {2020, 2019, 2011, 2010, 2025}) {
        Enter(*card.sicil_no, QString::number(year));
        Enter(*card.adi, u"AYŞE"_s);
        Type(u"IŞIK"_s);
        Press("F5");
        const QString day = u"%1-%2-10"_s.arg(year).arg(year == 2025 ? u"01"_s : u"02"_s);
        // The entry dates are set by SQL, so the card must have been saved with F5 before.
        d.Write(Sql(u"UPDATE TBLSICIL SET GIRISTAR = %1, BUNYE_GIRTAR = %1 WHERE SICILNO = %2", day, year));
    }
    Press("Escape");
    BatchRun run(MonthTransferJob());
    ASSERT_TRUE(SirketDevret(run, CompanyMonth::Current(u"01"_s), NewLines::ThirtyDays, GirisCikisAyri()));
    EXPECT_EQ(d.Read(u"SELECT SICILNO, ISGUNU FROM TBLSICIZIN WHERE NEDENKODU = 'H' ORDER BY SICILNO"),
              u"2010|26 2011|20 2019|20 2020|14");
}

// The date from which the service of employee 1001 counts was corrected after she had earned the first leave.
TEST_F(MonthTransfer, CorrectedServiceDateGivesLeaveOnceAYearAcrossNewYear) {
    // In the first case the corrected anniversary comes 21 days after the last leave, in another
    // calendar year, and must give none. In the second it comes 344 days after, in the same
    // calendar year, and must give leave. Comparing years or asking for twelve full months would
    // each fail one case.
    const struct {
        YearMonth closed;
        QString earned, serviceSince, leave;
    } cases[] = {{{2024, 12}, u"2024-12-20"_s, u"2015-01-10"_s, u"2024-12-20"_s},
                 {{2025, 11}, u"2025-01-10"_s, u"2014-12-20"_s, u"2025-01-10 2025-12-20"_s}};
    for (const auto& [closed, earned, serviceSince, leave] : cases) {
        Write(u"DELETE FROM TBLSICIZIN");
        Write(Sql(
            u"INSERT INTO TBLSICIZIN (ISYERI, SICILNO, BASTAR, ISGUNU, NEDENKODU) VALUES ('01', '1001', %1, 20, 'H')",
            earned));
        SetOnCard(u"1001", Sql(u"BUNYE_GIRTAR = %1", serviceSince));
        BackTo(closed);
        Transfer();
        EXPECT_EQ(Read(u"SELECT BASTAR FROM TBLSICIZIN WHERE SICILNO = '1001' ORDER BY BASTAR"), leave);
    }
}

// Employee 1003 comes from another company of the group and earns 14 days of leave on 3 February. Employee 1006 earns
// 20 days on 4 March.
TEST_F(MonthTransfer, LeaverKeepsOnlyEarnedLeave) {
    const auto closed = [&] {
        return Read(u"SELECT SICILNO, MONTH(BASTAR), ISGUNU FROM TBLSICIZIN WHERE NEDENKODU = 'K' ORDER BY SICILNO");
    };
    SetOnCard(u"1003", u"GIRISTAR = '2025-02-01'");
    SetExit(u"1003", u"2025-02-20");
    for (int i = 0; i < 3; ++i) Transfer();
    // The 14 days earned on 3 February and five from before are closed with one entry, which the
    // two later closings must not repeat.
    EXPECT_EQ(closed(), u"1003|2|-19") << "with five of before";

    // It turns out that employee 1006 had already left in January.
    BackTo({2025, 1});
    SetExit(u"1006", u"2025-01-20");
    // The former closings had given employee 1006 her 20 days for 4 March. With an exit in January
    // they no longer count, so the entry is -5 and not -25.
    EXPECT_EQ(Read(u"SELECT BAKIYEIZIN FROM IZINBAKIYE WHERE SICILNO = '1006'"), u"5");
    Transfer();
    EXPECT_EQ(closed(), u"1003|2|-19 1006|1|-5");
}

TEST_F(MonthTransfer, RemissionExclusionEndsWithMonth) {
    SetInMonth(u"1001", u"C_YEDEK1 = 'E', K4447_M30_DAHIL = 'E', K4447_GM19_TERKIN_HARIC = 'E'");
    Transfer();
    EXPECT_EQ(InFebruary(u"C_YEDEK1, K4447_M30_DAHIL, K4447_GM19_TERKIN_HARIC", u"1001"), u"H|H|H");
}

TEST_F(MonthTransfer, CarriedAttendanceReplacesAllButKeptCodes) {
    const auto february = [&] {
        return Read(u"SELECT DETAYKODU, DAY(TARIH), DEGER FROM TBLGUNDEVAM WHERE AY = 2 ORDER BY DETAYKODU");
    };
    Write(u"DELETE FROM TBLGUNDEVAM");
    // The two rows of code A become a single row of 3 + 4 = 7 on the first of February. Code C has
    // no YEDEK5 and isn't carried.
    Write(
        u"INSERT INTO TBLGUNDEVAM (ISYERI, SICILNO, DETAYKODU, TIP, SIRA_NO, TARIH, YIL, AY, YEDEK5, DEGER) VALUES "
        "('01','1001','A',1,1,'2025-01-02',2025,1,2,3), ('01','1001','A',1,1,'2025-01-03',2025,1,2,4), "
        "('01','1001','B',1,1,'2025-01-03',2025,1,2,5), ('01','1001','C',1,1,'2025-01-03',2025,1,NULL,6)");
    Transfer();
    EXPECT_EQ(february(), u"A|1|7 B|1|5");
    Write(u"UPDATE TBLGUNDEVAM SET DEGER = 9 WHERE AY = 2");
    // The codes listed here keep what stands in the new month: B stays 9, while A is replaced by 7
    // again. The quote in the second code checks that the list is escaped when it goes into SQL.
    TurnOn(u"GUNDEVAMSILINMESIN"_s, u"B,O'X"_s);
    BackTo({2025, 1});
    Transfer();
    EXPECT_EQ(february(), u"A|1|7 B|1|9");
}

double TaxOf2025(double base) {
    double tax = 0, below = 0;
    for (const auto& [limit, rate] :
         {std::pair{158e3, 0.15}, {330e3, 0.20}, {1200e3, 0.27}, {4300e3, 0.35}, {1e12, 0.40}}) {
        tax += std::max(0.0, std::min(base, limit) - below) * rate;
        below = limit;
    }
    return tax;
}

// The parameter goes into VESMARGV, which chooses between tax by month and cumulative tax. Both
// ways must reach the same yearly totals, so the expected values don't depend on it.
class WholeYear : public MonthTransfer, public testing::WithParamInterface<char> {};

TEST_P(WholeYear, TaxAddsUpAndNextYearStartsFromZero) {
    Change(Sql(u"UPDATE TBLKODPRM SET VESMARGV = %1", GetParam()));
    Write(u"UPDATE TBLPUANTAJ SET DEGER = 400000, TUTAR = 400000 WHERE SICILNO = '1008' AND TIP = 2 AND SIRA_NO = 5");
    // The twelfth closing ends December and opens January 2026, which the last checks read.
    for (int month = 1; month <= 12; ++month) Transfer();

    const QStringList years = Rows(
        u"SELECT SICILNO, SUM(TGV_MAT_HES), SUM(TGV_TUT), SUM(TASGUCRGV_IND) FROM TBLPUAN WHERE "
        "SICILNO <> '1013' GROUP BY SICILNO"_s);  // employee 1013 is an apprentice and pays no tax
    // A missing employee would otherwise go unnoticed, because the loop checks only the rows it
    // gets.
    ASSERT_EQ(years.size(), 12);
    for (const QString& year : years) {
        const QStringList sums = year.split(u'|');
        // The tax withheld over the year must equal the tax on the yearly base less the exemption.
        // The tolerance leaves one cent of rounding for each of twelve months.
        EXPECT_NEAR(sums[2].toDouble(), TaxOf2025(sums[1].toDouble()) - sums[3].toDouble(), 0.12) << qPrintable(year);
    }
    // Twelve net minimum wages of 22,104.67 are exempt.
    EXPECT_NEAR(years.filter(u"1012|"_s).first().section(u'|', 3).toDouble(), TaxOf2025(12 * 22104.67), 0.12);
    // The bonus of employee 1008 also fills the room under the premium ceiling in February and March, but not in later
    // months.
    EXPECT_EQ(Read(u"SELECT AY FROM TBLPUAN WHERE SICILNO = '1008' AND TSSK_ISCI_MAT_HES > 40000 ORDER BY AY"),
              u"1 2 3");
    // Over the year the premium base equals the gross, so the part of the bonus above January's
    // ceiling is used up completely by March.
    EXPECT_EQ(Read(u"SELECT ROUND(SUM(TSSK_ISCI_MAT_HES) - SUM(TBRUT), 2) FROM TBLPUAN WHERE SICILNO = '1008'"), u"0");
    // The join counts only rows in which each amount of the history equals that of the payroll, so
    // a single differing cent lowers the count.
    EXPECT_EQ(Read(u"SELECT COUNT(*) FROM TBLKARTX K, TBLPUAN P WHERE K.ISYERI = P.ISYERI AND K.SICILNO = P.SICILNO "
                   u"AND K.AY = P.AY AND "
                   "K.BRUT = P.TBRUT AND K.GV = P.TGV_TUT AND K.DV = P.TDV_TUT AND K.NET = P.TISTIHKAK AND K.SSKISCI = "
                   "P.TSSK_ISCI AND "
                   "K.SSKISVR = P.TSSK_ISVR AND K.AYGVMAT = P.TGV_MAT_HES"),
              u"145");  // twelve employees for twelve months, and one who left in January
    // The employee who left in January 2025 has no row in the new year, and the others start it
    // with sums of 0.
    EXPECT_EQ(Read(u"SELECT COUNT(*), SUM(GV_MAT), SUM(GV_KUM), SUM(ASGKUMGV_MAT), SUM(BRUT_KUM) FROM TBLSICILAY WHERE "
                   u"YIL = 2026"),
              u"12|0|0|0|0");
    EXPECT_EQ(Read(u"SELECT DEGER1 FROM TBLGELIR WHERE ISYERI = '01' AND YIL = 2026"), u"158000");
}
INSTANTIATE_TEST_SUITE_P(ByMonthAndCumulative, WholeYear, testing::Values('H', 'E'));

}  // namespace
