// The only employee earns 30,000 gross in January 2023. He pays 4,200 for SGK and 300 for unemployment. The employer
// pays 6,150 and 600, of which the state remits 1,500. Income tax is 3,825 minus an exemption of 1,276.02, stamp tax is
// 227.70 minus 75.96. The net pay is 22,799.28.

#include "module/accounting/tests/books_desktop.h"
#include "module/period/within_month.h"
#include "tests/support/large_company.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Books the pay of one employee, whose own cost centre is D1, and compares the staged lines.
// Lines() gives kind, item and amount, with debits above 0 and credits below, so "6|10|-22799.28"
// is the credit of the net pay. Most tests change a few rows of the payroll, transfer again, and
// expect the new lines to have replaced the old ones.
class JournalLines : public testing::Test, protected BooksDesktop {
protected:
    explicit JournalLines(int year = 2023) : BooksDesktop([=](SqlDriver& driver) { CreateTestCompany(driver, year); }) {
        // The K5763_M24 flag yields the remission of 1,500, which is five per cent of 30,000.
        // Tests that want no such remission set it to 'H'. The cost centres must be inserted
        // before the next statements, which create one mapping for each row of DETACIK.
        Do("UPDATE TBLSICIL SET DETAY_KOD = 'D1'; UPDATE TBLSICILAY SET K5763_M24_TERKIN = 'E'; INSERT INTO DETACIK "
           "(DETAYKOD) VALUES ('D1'), ('A'), ('B')");
        // The costs get an account in A and B too, because the distribution rules move them there,
        // and a line without an account would be left out and reported.
        for (const int item : {1, 4, 9, 36, 37})
            Change(
                Sql(u"INSERT INTO PERSDET (ISYERI, DETAYKODU, TIP, SIRA_NO, HESAPKODU, KUM) SELECT '01', DETAYKOD, 5, "
                    "%1, '771', 'E' FROM DETACIK",
                    item));
        Do("INSERT INTO PERSDET (ISYERI, DETAYKODU, TIP, SIRA_NO, HESAPKODU, KUM) SELECT '01', DETAYKOD, 1, 1, '770', "
           "'E' FROM DETACIK");
        // Items that are missing here, such as 12, 13 and 16 to 20, are mapped by the tests that
        // expect lines on them. Item 11 takes the rounding line.
        for (const int item : {1, 2, 5, 6, 8, 9, 10, 11, 15, 21, 22}) MapCredit(6, item);
        ChangeBooks(
            "INSERT INTO TBLMUPLAN (HESAP_KODU, AGM) VALUES ('300', 'M'), ('335-U', 'M'), ('335-Y', 'M'), ('602', "
            "'M'), ('770', 'M'), ('771', 'M'), ('772', 'M')");
    }

    void MapCredit(int kind, int item) {
        Change(Sql(u"INSERT INTO PERSDET1 (ISYERI, TIP, SIRA_NO, HESAPKODU, KUM) VALUES ('01', %1, %2, '300', 'E')",
                   kind, item));
    }
    // Rule 1 books a cost on a fixed centre, rule 2 follows the attendance entered for the item
    // itself, rule 3 the worked days, and rule 4 the way the other costs were split.
    void AddCostRule(int kind, int item, int rule) {
        Change(Sql(u"INSERT INTO MASRAF_DAGIT (ISYERI, TIP, SIRA_NO, MASRAFDAGIT) VALUES ('01', %1, %2, %3)", kind,
                   item, rule));
    }
    // YEDEK5 becomes 1 if the value is a number of days, and 2 if it is a ratio. The project is
    // derived from the centre, so centre A gets project PA. The date lies at the start of the
    // month, which matters once the month is split into parts.
    void AddAttendance(const char16_t* centre, double value, int kind = 1, int item = 1, int isRatio = 0) {
        Change(
            Sql(u"INSERT INTO TBLGUNDEVAM (ISYERI, SICILNO, YIL, AY, TARIH, DETAYKODU, DEGER, TIP, SIRA_NO, YEDEK5, "
                "PROJE_KODU) VALUES ('01', '1001', 2023, 1, '2023-01-02', %1, %2, %3, %4, %5, 'P' + %1)",
                centre, value, kind, item, 1 + isRatio));
    }
    // Adds item 1 of this kind, with a payroll line.
    void AddLine(int kind, double amount, const QString& definition = u"NAKDI = 'E'"_s) {
        // The copied earning supplies the columns that the test doesn't care about, and
        // `definition` then overrides some of them. It is inserted as raw SQL. The line gets part
        // 0, which is the part of the month that is still open.
        CopyRows(Driver(), u"TBLHESAPDET"_s, u"TIP"_s, QString::number(kind), u"TIP = 1 AND SIRA_NO = 1"_s);
        Change(
            Sql(u"UPDATE TBLHESAPDET SET SSK_GUN = 'H', %2 WHERE TIP = %1; INSERT INTO KYKM_AD (TIP, SIRA_NO, "
                "KYKM_ADI) VALUES (%1, 1, 'PROV KALEM'); INSERT INTO TBLPUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, "
                "SIRA_NO, TUTAR, NETI) VALUES ('01', '1001', 2023, 1, 0, %1, 1, %3, %3)",
                kind, Raw(definition), amount));
    }
    std::vector<std::string> Lines(const char* where = "1 = 1") { return StagedRows("TIP, SIRA_NO, TUTAR", where); }
    std::vector<std::string> AmountsByCentre(const char* where) { return StagedRows("MUHREFKOD, TUTAR", where); }
};

// Unemployment is contained in the premiums here: item 4 is 6,150 + 600 = 6,750, and item 9 is
// 4,200 + 300 = 4,500. The remission appears twice, as -1,500 on the cost and as 1,500 against the
// premiums owed. Both sides then come to 36,601.98.
TEST_F(JournalLines, LinesOfEmployeeAddUpToZero) {
    EXPECT_THAT(Transfer(), IsEmpty());
    EXPECT_THAT(Lines(), ElementsAre("1|1|30000", "5|4|6750", "5|9|-1500", "5|36|1276.02", "5|37|75.96", "6|5|-3825",
                                     "6|6|-227.7", "6|8|-6750", "6|9|-4500", "6|10|-22799.28", "6|15|1500"));
    // The key consists of ZPP, year, month, a digit for the part, and the company. Only the cost
    // line has the employee's centre and the flag of an employer's premium. Both lines have the
    // project 99999999, since projects aren't tracked in this test.
    EXPECT_THAT(
        StagedRows("ENTEGREFKEY, ACIKLAMA, MUHREFKOD, TARIH, KULL_ID, ISVRPRIM, PROJE_KODU", "SIRA_NO IN (4, 10)"),
        ElementsAre("ZPP202301001|OCAK/2023|D1|2023-01-31|99|E|99999999",
                    "ZPP202301001|OCAK/2023|ALACAK|2023-01-31|99|H|99999999"));
}

// The amounts of the previous test are only divided differently: 4,500 becomes 4,200 + 300, and
// 6,750 becomes 6,150 + 600. The income tax of 3,825 becomes 2,548.98 on item 5 and the exemption
// of 1,276.02 on item 21. If item 5 kept the full tax, the exemption would be credited twice.
TEST_F(JournalLines, SeparateUnemploymentAndExemptionsAreBookedOnlyOnce) {
    Do("INSERT INTO PERSDET (ISYERI, DETAYKODU, TIP, SIRA_NO, HESAPKODU) VALUES ('01', 'D1', 5, 5, '772')");
    MapCredit(6, 12);
    MapCredit(6, 13);
    Set(u"ENTEGRASYON"_s, u"ASGUCRETINDENTEGRASYON"_s);
    EXPECT_THAT(Transfer(), IsEmpty());
    EXPECT_THAT(Lines("TIP = 5 AND SIRA_NO < 6"), ElementsAre("5|4|6150", "5|5|600"));
    EXPECT_THAT(Lines("TIP = 6 AND SIRA_NO NOT IN (10, 15)"),
                ElementsAre("6|5|-2548.98", "6|6|-151.74", "6|8|-6150", "6|9|-4200", "6|12|-300", "6|13|-600",
                            "6|21|-1276.02", "6|22|-75.96"));
}

TEST_F(JournalLines, RemissionOfEachLawIsBookedOnItsItems) {
    Do("UPDATE TBLKODPRM SET KHK687TERKIN = 22.22; UPDATE TBLSIRKET SET K7166M8GUNTUTAR = 10, K7256M28GUNTUTAR = 10, "
       "FP_YEDEK1 = 5, FP_YEDEK2 = 4");
    // These items get an account that nothing else uses, so a negative amount on 602 must be a
    // remission. Item 9 is skipped because the fixture has already mapped it to 771.
    for (int item = 6; item <= 35; ++item)
        if (item != 9)
            Change(Sql(
                u"INSERT INTO PERSDET (ISYERI, DETAYKODU, TIP, SIRA_NO, HESAPKODU) VALUES ('01', 'D1', 5, %1, '602')",
                item));
    for (const int item : {16, 19, 20}) MapCredit(6, item);
    // Twelve months from December 2022 include January 2023, the month that is transferred.
    const auto timed = [](const QString& law) {
        return Sql(u"%1_TERKIN = 'E', %1_TERKIN_TARIH = '2022-12-01', %1_TERKIN_SURE = 12", Raw(law));
    };
    const std::pair<QString, std::vector<std::string>> laws[] = {
        {u"GV_TERKIN = 80, ISVR_TERKIN = 80, NETI = 1"_s, {"6", "7"}},
        {timed(u"K6111_GM10"_s), {"14"}},
        {u"K5921_EM2_TERKIN = 'E'"_s, {"15"}},
        {u"K6486_TERKIN = 'E'"_s, {"16"}},
        {u"K6322_TERKIN_ISVEREN = 'E', K6322_TERKIN_ISCI = 'E', K6322_GV_TERKIN = 'E'"_s, {"18", "19", "20"}},
        {u"K6645_TERKIN = 'E'"_s, {"22"}},
        {u"KHK687_SGK_TERKIN = 'E', KHK687_GV_TERKIN = 'E', KHK687_DV_TERKIN = 'E'"_s, {"23", "24", "25"}},
        {timed(u"K4447_GM19"_s) + u", SSKKANUN = '17103'"_s, {"26", "29"}},
        {timed(u"K7166_M8"_s), {"30"}},
        {timed(u"K4447_GM26"_s) + u", K4447_GM26_HESAPLANAN_GUN = 30"_s, {"31", "32"}},
        {timed(u"K7256_M28"_s), {"33"}},
        {timed(u"K4447_M30"_s), {"34", "35"}},
    };
    // Each law is switched on alone and set back to NULL afterwards, so that it can't affect the
    // next one. The column names are cut out of the assignments: "GV_TERKIN = 80" becomes
    // "GV_TERKIN = NULL". An entry must therefore separate its assignments by a comma and a space,
    // and must have a space after each column name.
    for (const auto& [law, items] : laws) {
        QStringList columns;
        for (const QString& assignment : law.split(u", "_s)) columns << assignment.section(u' ', 0, 0) + u" = NULL"_s;
        Change(u"UPDATE TBLSICILAY SET "_s + law);
        EXPECT_THAT(Transfer(), IsEmpty()) << law.toStdString();
        EXPECT_THAT(StagedRows("SIRA_NO", "KOD = '602' AND TUTAR < 0"), testing::IsSupersetOf(items))
            << law.toStdString();
        Change(u"UPDATE TBLSICILAY SET "_s + columns.join(u", "_s));
    }
}

// The filter also covers the usual items 4, 8 and 9. The test would fail if the premiums were
// booked there as well.
TEST_F(JournalLines, PremiumsOfPensionerAreBookedOnSeparateItems) {
    Do("UPDATE TBLSICILAY SET SSK_DURUM = 'E', K5763_M24_TERKIN = 'H'");
    Transfer();
    EXPECT_THAT(Lines("(TIP = 5 AND SIRA_NO < 6) OR (TIP = 6 AND SIRA_NO IN (1, 2, 8, 9))"),
                ElementsAre("5|1|7350", "6|1|-7350", "6|2|-2250"));  // 24.5 and 7.5 per cent of 30,000

    // The pensioner's premium and taxes contain fractions of a cent, but his net pay doesn't. The lines must balance
    // all the same.
    for (int cents = 1; cents < 20; ++cents) {
        // The first round pays 30,000.37, of which 7.5 per cent are 2,250.02775.
        Change(Sql(u"UPDATE TBLPUANTAJ SET TUTAR = %1", 30000 + cents * 0.37));
        EXPECT_THAT(Transfer(), IsEmpty()) << cents;
    }
}

// The employer bears the worker's share of the gap up to the floor of 10,008. His own 22.5 per
// cent of the floor are 2,251.80, and the worker's 15 per cent of the missing 1,008 are 151.20,
// together 2,403. With the option, both premiums are computed from 9,000, and the gap costs
// nothing.
TEST_F(JournalLines, EmployerPremiumCanUseWorkersBaseBelowFloor) {
    Do("UPDATE TBLPUANTAJ SET TUTAR = 9000");
    const char* premiums = "SIRA_NO IN (4, 8)";
    EXPECT_THAT(Transfer(), IsEmpty());
    EXPECT_THAT(Lines(premiums), ElementsAre("5|4|2403", "6|8|-2403"));  // 37.5 % of 10,008, minus the worker's 1,350
    EXPECT_THAT(Transfer({.usesWorkersPremiumBase = true}), IsEmpty());
    EXPECT_THAT(Lines(premiums), ElementsAre("5|4|2025", "6|8|-2025"));  // 37.5 % of 9,000, minus the worker's 1,350
}

TEST_F(JournalLines, MinimumWageAccountIsUsedUnlessEmployeeHasHisOwn) {
    Do("UPDATE PERSDET1 SET ASGUCRETHESAPKODU = '335-ASG' WHERE SIRA_NO = 10");
    const std::tuple<double, char, const char*> cases[] = {
        {10008, 'A', "335-ASG"}, {10008.99, 'A', "335-ASG"}, {10009, 'A', "300"}, {333.6, 'G', "335-ASG"}};
    for (const auto& [wage, kind, account] : cases) {
        Change(Sql(u"UPDATE TBLSICILAY SET UCRETI = %1, UCRET_NEVI = %2", wage, kind));
        Transfer();
        EXPECT_THAT(StagedRows("KOD", "SIRA_NO = 10"), ElementsAre(account)) << wage;
    }
    // The wage still is the minimum wage from the last case, so this shows that the employee's own
    // account takes precedence over 335-ASG. His text contains an apostrophe, which must reach the
    // row intact.
    Do("INSERT INTO TBLPERSDET1SICIL (ISYERI, SICILNO, TIP, SIRA_NO, CARIMUHKOD, YEVACIKLAMA, MUHREFKOD) VALUES ('01', "
       "'1001', 6, 10, '335-OZEL', 'AYŞE''NİN', 'R1')");
    Transfer();
    EXPECT_THAT(StagedRows("KOD, ACIKLAMA, MUHREFKOD", "SIRA_NO = 10"), ElementsAre("335-OZEL|OCAK/2023 AYŞE'NİN|R1"));
}

// The wage is 1,000 a day, so A gets 10,000 and B 15,000, and the five days without attendance
// stay with the employee's own centre D1. Rule 3 divides the whole amount by the worked days
// instead: 6,750 * 10 / 25 = 2,700 for A, and nothing for D1.
TEST_F(JournalLines, CostsAreDistributedByTheirRules) {
    AddAttendance(u"A", 10);
    AddAttendance(u"B", 15);
    AddCostRule(1, 1, 2);   // by attendance, which covers 25 of 30 days
    AddCostRule(5, 4, 3);   // by worked days
    AddCostRule(5, 9, 1);   // fixed cost centre
    AddCostRule(5, 36, 2);  // by attendance, but this item has no days
    AddAttendance(u"A", 1, 5, 36);
    AddCostRule(5, 37, 2);
    // These are ratios, not days. With 1, 1 and 5, the shares of 75.96 are 10.85 and 10.85, and
    // the last one takes the remaining 54.26, so that no cent is lost.
    for (const auto centre : {u"A", u"B", u"D1"}) AddAttendance(centre, 1, 5, 37, true);
    Do("UPDATE MASRAF_DAGIT SET MASRAFMERKEZI = 'B', MUHKOD = '602' WHERE SIRA_NO = 9; UPDATE TBLGUNDEVAM SET DEGER = "
       "5 "
       "WHERE SIRA_NO = 37 AND DETAYKODU = 'D1'");
    EXPECT_THAT(Transfer(), IsEmpty());
    EXPECT_THAT(AmountsByCentre("TIP = 1"), ElementsAre("A|10000", "B|15000", "D1|5000"));
    EXPECT_THAT(AmountsByCentre("TIP = 5 AND SIRA_NO = 4"), ElementsAre("A|2700", "B|4050"));
    EXPECT_THAT(StagedRows("MUHREFKOD, KOD, TUTAR", "TIP = 5 AND SIRA_NO = 9"), ElementsAre("B|602|-1500"));
    EXPECT_THAT(AmountsByCentre("SIRA_NO = 36"), ElementsAre("D1|1276.02"));
    EXPECT_THAT(AmountsByCentre("SIRA_NO = 37"), ElementsAre("A|10.85", "B|10.85", "D1|54.26"));  // 1/7, 1/7 and 5/7
}

// Attendance can exceed the paid days when only one part of the month is transferred, or when paid days were removed
// after the attendance had been entered.
TEST_F(JournalLines, AttendanceBeyondPaidDaysIsSharedInProportion) {
    // The centres have 60 days for 30 paid ones. A gets 30,000 * 20 / 60 = 10,000. At 1,000 a day,
    // the cost would be twice the wage.
    AddAttendance(u"A", 20);
    AddAttendance(u"B", 40);
    AddCostRule(1, 1, 2);
    EXPECT_THAT(Transfer(), IsEmpty());
    EXPECT_THAT(AmountsByCentre("TIP = 1"), ElementsAre("A|10000", "B|20000"));
}

// B's attendance is moved to 20 January, into the second part, while A's stays in the first. The
// transfer of the second part must therefore put its whole wage on B, although both centres have
// 15 days in the month.
TEST_F(JournalLines, SecondPartOfMonthIsBookedWhereItsOwnDaysWereWorked) {
    AddCostRule(1, 1, 2);
    AddAttendance(u"A", 15);
    AddAttendance(u"B", 15);
    Do("UPDATE TBLGUNDEVAM SET TARIH = '2023-01-20' WHERE DETAYKODU = 'B'; UPDATE TBLPUANTAJ SET DEGER = 15, TUTAR = "
       "15000");
    BatchRun run({});
    ClosePartOfMonth(run, RestOfMonth::RemainingDays);
    EXPECT_THAT(Transfer({.currentPartOnly = true}), IsEmpty());
    EXPECT_THAT(AmountsByCentre("TIP = 1"), ElementsAre("B|15000"));

    // Without worked days, this part pays only a bonus.
    AddCostRule(2, 1, 3);
    Do("INSERT INTO PERSDET (ISYERI, DETAYKODU, TIP, SIRA_NO, HESAPKODU, KUM) SELECT '01', DETAYKOD, 2, 1, '770', 'E' "
       "FROM DETACIK; UPDATE TBLPUANTAJ SET DEGER = 0, TUTAR = 0 WHERE AYICI = 0");
    AddLine(2, 9000);
    // The open part has no days that could divide the bonus, so the attendance of the whole month
    // is used, 15 days for each centre.
    EXPECT_THAT(Transfer({.currentPartOnly = true}), IsEmpty());
    EXPECT_THAT(AmountsByCentre("TIP = 2"), ElementsAre("A|4500", "B|4500"));
}

// An employee without a project is left out completely while projects are tracked, so even his
// wage isn't staged. Once his centre has a project, the costs take the projects of the attendance,
// PA and PB, and the credits take P0. Item 4 follows the wage: 6,750 * 18 / 30 = 4,050.
TEST_F(JournalLines, CostCanBeSharedLikeOtherCostsByProject) {
    Company->SetProje_Uygulamasi(u'E');
    AddAttendance(u"A", 18);
    AddAttendance(u"B", 12);
    AddCostRule(1, 1, 2);
    AddCostRule(5, 4, 4);
    EXPECT_THAT(Transfer(),
                testing::Contains(
                    u"Personelin proje kodu girilmemiş, kaydı yapılmadı. Proje kodunu giriniz. Sicil No : 1001"_s));
    EXPECT_THAT(Lines(), IsEmpty());

    Do("UPDATE DETACIK SET PROJE_KODU = 'P0' WHERE DETAYKOD = 'D1'");
    EXPECT_THAT(Transfer(), IsEmpty());
    EXPECT_THAT(StagedRows("MUHREFKOD, PROJE_KODU, TUTAR", "SIRA_NO IN (4, 10)"),
                ElementsAre("A|PA|4050", "B|PB|2700", "ALACAK|P0|-22799.28"));

    // The employee was hired in the second part of the month.
    Do("UPDATE TBLSICILAY SET PROJEKODU = 'P9'; UPDATE TBLSIRKET SET AYICI = 1, KACAYICI = 1");
    Transfer();
    // The project in the employee's monthly record takes precedence over P0, the project of his
    // centre.
    EXPECT_THAT(StagedRows("PROJE_KODU", "SIRA_NO = 10"), ElementsAre("P9"));
}

// The premiums and exemptions get a fixed centre, which excludes them from the sharing. That
// leaves the wage, which is split 18 to 12, so the extra 100 becomes 60 and 40. The lines belong
// to no employee and are stored under the number 'PROV.'.
TEST_F(JournalLines, ExtraCostIsSharedByCostsWithoutFixedCentre) {
    AddAttendance(u"A", 18);
    AddAttendance(u"B", 12);
    AddCostRule(1, 1, 2);
    for (const int item : {4, 9, 36, 37}) AddCostRule(5, item, 1);
    MapCredit(3, 7);
    EXPECT_THAT(Transfer({.extra = {100, {Earning, 1}, {Deduction, 7}}}), IsEmpty());
    EXPECT_THAT(StagedRows("MUHREFKOD, KOD, TUTAR, ACIKLAMA", "SICILNO = 'PROV.'"),
                ElementsAre("A|770|60|OCAK/2023 NORMAL KAZANÇ", "B|770|40|OCAK/2023 NORMAL KAZANÇ",
                            "ALACAK|300|-100|OCAK/2023"));
}

// TBLCASABIT links the current account P-1001 to account 335-01-001. The line is booked on that
// account, and CAHAR gets the credit of the current account. CAHAR is read after each transfer, so
// a credit left over from the previous one would show up as an additional row.
TEST_F(JournalLines, CurrentAccountIsCreditedOnceByEachPostingMethod) {
    ChangeBooks("INSERT INTO TBLCASABIT (CARI_KOD, M_KOD) VALUES ('P-1001', '335-01-001')");
    Do("UPDATE TBLSICIL SET CARIMUHKOD = 'P-1001'");
    AddLine(3, 2000, u"IYEDEK5 = 2"_s);
    MapCredit(3, 1);
    const auto credits = [this] { return Books.Rows(u"SELECT CARI_KOD, BA, TUTAR FROM CAHAR ORDER BY TUTAR"_s); };
    Transfer({.booksProvisionsSeparately = true});
    EXPECT_THAT(StagedRows("KOD, TUTAR, KUMULE, PROVIZYON, HESAPISMI", "TIP = 3"),
                ElementsAre("335-01-001|-2000|H|E|ÖDENECEK ÜCRETLER"));
    EXPECT_THAT(credits(), ElementsAre(u"P-1001|A|2000"_s));

    // With this setting, the net pay is credited to the current account. With the value 1, the advance no longer is.
    Set(u"ENTEGRASYON"_s, u"NETODENEN"_s, u"1"_s);
    for (const PostingMethod method : {Direct, AutomationServer}) {
        PostBy(method);
        Transfer();
        EXPECT_THAT(credits(), ElementsAre(u"P-1001|A|20799.28"_s));
        EXPECT_THAT(StagedRows("KOD", "TIP = 3"), ElementsAre("300"));
    }
    Set(u"ENTEGRASYON"_s, u"TUMKESINTI"_s);
    Transfer();
    EXPECT_THAT(credits(), ElementsAre(u"P-1001|A|2000"_s, u"P-1001|A|20799.28"_s));
}

// The allowance is free of premiums and taxes, so its net is the full 500. The setting names the
// column of TBLSICIL that holds the account for this net, here KUL_STRING_2 with 335-Y. The rest
// of the net pay goes to 335-U and must no longer contain the 500.
TEST_F(JournalLines, TheNetOfAllowancesMayHaveItsOwnAccount) {
    AddLine(2, 500, u"SSK = 'H', GV = 'H', DV = 'H'"_s);
    Do("UPDATE TBLSICIL SET KUL_STRING_2 = '335-Y', CARIMUHKOD = '335-U'; INSERT INTO PERSDET (ISYERI, DETAYKODU, TIP, "
       "SIRA_NO, HESAPKODU) VALUES ('01', 'D1', 2, 1, '770')");
    Set(u"MIRVALEN"_s, u"YARDIMNETHESKOD"_s, u"KUL_STRING_2"_s);
    EXPECT_THAT(Transfer(), IsEmpty());
    EXPECT_THAT(StagedRows("KOD, TUTAR", "TIP = 0 OR SIRA_NO = 10"), ElementsAre("335-Y|-500", "335-U|-22799.28"));
}

TEST_F(JournalLines, CurrencyAccountGetsAmountAtRateOfVoucherDay) {
    // The last digit of the account gives the currency, so 770 gets currency 1 and 771 gets
    // currency 2.
    ChangeBooks(
        "UPDATE TBLPARAM SET DOVIZ_TAKIBI = 'E'; UPDATE TBLMUPLAN SET DOVIZ_TIPI = RIGHT(HESAP_KODU, 1) + 1 WHERE "
        "HESAP_KODU IN ('770', '771')");
    // The voucher is dated 31 January, which has no rate of its own. The rate of the day before
    // applies, not the later one: 30,000 / 20 = 1,500. Currency 2 has no rate at all, and its
    // amount is 0.
    ChangeBooks("INSERT INTO YTLDOVIZ (SIRA, TARIH, DOV_ALIS) VALUES (1, '2023-01-30', 20), (1, '2023-02-01', 25)");
    Transfer();
    EXPECT_THAT(StagedRows("DOVIZ_TIPI, DOVTUT", "TIP = 1 OR SIRA_NO = 4"), ElementsAre("1|1500", "2|0"));
}

TEST_F(JournalLines, MissingAccountIsReportedAndSmallDifferenceIsRounded) {
    // The deduction has no account, so its credit is missing in the voucher. A difference of 0.03
    // is within maxRounding and gets a line on item 11. One of 0.07 gets none, and the books are
    // balanced on account 679 instead.
    for (const auto& [amount, rounding] : {std::pair{0.03, 1u}, {0.07, 0u}}) {
        Do("DELETE FROM TBLHESAPDET WHERE TIP = 3; DELETE FROM KYKM_AD WHERE TIP = 3");
        AddLine(3, amount);
        const QStringList notes = Transfer({.maxRounding = 0.05});
        ASSERT_EQ(notes.size(), 1);
        EXPECT_THAT(notes.back().toStdString(),
                    testing::ContainsRegex("Sicil No : 1001 .*Tip : 3 Sıra No : 1 .PROV KALEM"));
        // The count is 1 or 0, so the expected list holds either the rounding line or nothing.
        EXPECT_EQ(Lines("SIRA_NO = 11"), std::vector<std::string>(rounding, "6|11|-0.03"));
        EXPECT_EQ(Balance(), 0);
    }
    EXPECT_EQ(Balance(u"679"_s), -0.07);

    // Without a rounding account, the transfer must fail and leave the voucher of the last round
    // in the books.
    ChangeBooks("UPDATE TBLPARAM SET YUVARLAMA_KODU = NULL");
    EXPECT_THAT([&] { Transfer(); },
                testing::ThrowsMessage<Exception>(testing::ContainsRegex("yuvarlama hesab.*1001")));
    EXPECT_EQ(Balance(u"679"_s), -0.07);
}

// Of the employer's 20.5 percentage points, the state remits five, and for research half of the rest. It also remits 95
// per cent of the income tax and the whole stamp tax.
TEST_F(JournalLines, ResearchAndNewHireRemissionsHaveExactAmounts) {
    for (const int item : {8, 11, 12, 13, 17})
        Change(
            Sql(u"INSERT INTO PERSDET (ISYERI, DETAYKODU, TIP, SIRA_NO, HESAPKODU) VALUES ('01', 'D1', 5, %1, '602')",
                item));
    for (const int item : {16, 19}) MapCredit(6, item);
    // The filter shows the remitted costs on 602 together with the credit items above 14, where
    // the same amounts reduce what is owed.
    const char* remissions = "KOD = '602' OR (TIP = 6 AND SIRA_NO > 14)";
    // In the employee's second year, the state remits 80 per cent of 15.5 percentage points of 10,008.
    Do("UPDATE TBLSICILAY SET K5763_M20_TERKIN = 'E'; UPDATE TBLSICIL SET BUNYE_GIRTAR = '2021-06-01'");
    EXPECT_THAT(Transfer(), IsEmpty());
    EXPECT_THAT(Lines(remissions), ElementsAre("5|8|-1240.99", "6|15|2740.99"));

    // Half of 15.5 per cent of 30,000 is 2,325, which gives 3,825 on item 15 together with the
    // 1,500. That it equals the income tax is a coincidence. The remitted tax is 95 per cent of
    // 2,548.98, the tax after the exemption.
    Do("UPDATE TBLHESAPDET SET MADEN = 'A'; UPDATE TBLSICILAY SET K5763_M20_TERKIN = 'H', KES_KUM_AY = 1, "
       "YEDEK2_TERKIN "
       "= 50, ARGE_MUAF_ORAN = 95, ARGE_DAMGAMUAF_ORAN = 100");
    EXPECT_THAT(Transfer(), IsEmpty());
    EXPECT_THAT(Lines(remissions),
                ElementsAre("5|11|-2325", "5|13|-2421.53", "5|17|-151.74", "6|15|3825", "6|16|2421.53", "6|19|151.74"));
}

// The minimum wage is 3,577.50, and a single employee's living allowance 268.31.
class JournalLinesOf2021 : public JournalLines {
protected:
    JournalLinesOf2021() : JournalLines(2021) { MapCredit(6, 17); }
};

// The net pay is 30,000 - 4,024.71 - 3,995.06 - 227.70 + 268.31 = 22,020.84.
TEST_F(JournalLinesOf2021, LivingAllowanceReducesTaxAndCanBeBookedSeparately) {
    Do("UPDATE TBLGLOB SET C_YEDEK2 = 'E'");
    const char* pay = "TIP = 6 AND SIRA_NO IN (10, 17, 18)";
    EXPECT_THAT(Transfer(), IsEmpty());
    // The premium is 4,024.71, since it stops at the ceiling of 26,831.40. The tax on the remaining 25,975.29 is
    // 3,995.06.
    EXPECT_THAT(Lines(pay), ElementsAre("6|10|-22020.84", "6|17|268.31"));
    // Mapping item 18 is what separates the allowance from the net pay, which falls by 268.31 to
    // 21,752.53. The sum of the credits stays the same.
    MapCredit(6, 18);
    EXPECT_THAT(Transfer(), IsEmpty());
    EXPECT_THAT(Lines(pay), ElementsAre("6|10|-21752.53", "6|17|268.31", "6|18|-268.31"));

    Do("DELETE FROM TBLGIRCIK; UPDATE TBLSICIL SET GIRISTAR = '2022-01-03'");
    Transfer();
    EXPECT_THAT(Lines(pay), IsEmpty()) << "he was recorded ahead, and isn't paid yet";
}

TEST_F(JournalLinesOf2021, Law5921RemitsThePremiumOfTheMinimumWage) {
    // The rows of 2021 are only moved to 2010, so the minimum wage remains 3,577.50. The general
    // remission is switched off below, which leaves this law's amount alone on item 15.
    for (const QString& table : u"GLOB GELIR OZGELIR VERGIIADE HESAP HESAPDET SICILAY PUANTAJ"_s.split(u' '))
        Change(Sql(u"UPDATE TBL%1 SET YIL = 2010 WHERE YIL = 2021", Raw(table)));
    Do("UPDATE TBLSIRKET SET SIMDIKIYIL = 2010; UPDATE TBLSICIL SET GIRISTAR = '2009-11-01', BUNYE_GIRTAR = "
       "'2009-11-01'; UPDATE TBLSICILAY SET "
       "K5921_GM9_TERKIN = 'E', K5763_M24_TERKIN = 'H'; INSERT INTO PERSDET (ISYERI, DETAYKODU, TIP, SIRA_NO, "
       "HESAPKODU) "
       "VALUES ('01', 'D1', 5, 12, '602')");
    EXPECT_THAT(Transfer(), IsEmpty());
    EXPECT_THAT(Lines("SIRA_NO IN (12, 15)"), ElementsAre("5|12|-733.39", "6|15|733.39"));  // 20.5 % of 3,577.50
}

}  // namespace
