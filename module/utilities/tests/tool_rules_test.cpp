/*
 * Checks the rules of single payroll programs on the sample companies: assigning items (124),
 * advances (125), fixed items (127), copying a month (191), moving lines (217), closing gaps (218)
 * and grossing up (186, 223, 239). A test changes the sample with Do(), calls RunTool() with the
 * entries and the answers to the boxes in the order they appear, and compares the returned message
 * and the stored lines. Line() gives a payroll line as DEGER|TUTAR|NETI for an employee, a TIP and
 * a SIRA_NO, and NetOf() the net pay. Changes to parameters or to the head office flag must be
 * made before the run that should see them.
 */
#include "framework/controls/zel_bit_button.h"
#include "framework/foundation/custom_prm.h"
#include "module/utilities/netleri_avansa_form.h"
#include "module/utilities/tests/tools_desktop.h"
#include "tests/support/locked_cards.h"
#include "tests/support/selection_user.h"

namespace {
class Tools : public testing::Test, protected ToolsDesktop {};
}  // namespace

TEST_F(Tools, AssignmentFillsLineByValueDaysOrFixedItem) {
    // With sabit=3 the days of January count together with the cards of December and November: 30
    // + (26 + 4) + 20 = 80. October's card lies outside these three months, and the one of company
    // 02 belongs to somebody else. GunTip=1 with two months leaves out December's leave: 30 + 26 =
    // 56.
    Do("INSERT INTO TBLKARTX (ISYERI, SICILNO, YIL, AY, NORMAL_GUN, IZIN_GUN) VALUES ('01','1009',2024,12,26,4), "
       "('01','1009',2024,11,20,0), ('01','1009',2024,10,30,0), ('02','1009',2024,12,30,0)");
    Do("INSERT INTO TBLSABITKYK (ISYERI, SICILNO, TIP, SIRA_NO, DEGER, TUTAR) VALUES ('01','1009',2,1,2,200), "
       "('01','1009',2,2,0,800), ('01','1009',1,5,10,0)");
    // The cases run in this order on the same database, so each of them starts from the lines that
    // the earlier ones left. Meals cost 150 apiece, hence 3|450; with dts=2 the price comes from
    // the fixed item, 2 × 200 = 400, and employee 1001, who has no such item, gets zeros.
    const struct {
        const char *entries, *employee;
        int kind, number;
        const char* expected;
    } cases[] = {
        {"kyks=1 kykno=1 sabit=3", "1009", 2, 1, "3|450|0"},
        {"kyks=1 kykno=5 SskGun=1 sabit=3", "1009", 2, 5, "80|80|0"},
        {"kyks=1 kykno=5 SskGun=1 GunTip=1 sabit=2", "1009", 2, 5, "56|56|0"},
        {"kyks=1 kykno=5 SskGun=1 GunTip=2 sabit=3", "1009", 2, 5, "25|25|0"},
        {"kyks=1 kykno=5 SskGun=1", "1002", 2, 5, "30|30|0"},             // 1002 is paid by the hour
        {"kyks=1 kykno=1 SskGun=1 GunTip=2", "1002", 2, 1, "25|3750|0"},  // one meal a day, as in program 24
        {"kyks=1 kykno=1 dts=2", "1009", 2, 1, "2|400|0"},
        {"kyks=1 kykno=1 dts=2 SskGun=1", "1009", 2, 1, "30|6000|0"},
        {"kyks=1 kykno=1 dts=2", "1001", 2, 1, "0|0|0"},
        {"kyks=4", "1009", 2, 1, "30|6000|0"},
        {"kyks=4", "1009", 2, 2, "0|800|0"},
        {"kyks=4", "1009", 1, 5, "10|1733.7|0"},
        {"kyks=2 kykno=2 dts=1 sabit=40 CalismaVar=1", "1009", 3, 2, "0|40|0"},
        {"dts=1 sabit=20000", "1009", 1, 1, "25|20000|0"},  // the number of days stays
    };
    for (const auto& each : cases) {
        const QString employee = QString::fromUtf8(each.employee);
        EXPECT_EQ(RunTool(124, u"sicilno1=%1 sicilno2=%1 "_s.arg(employee) + QString::fromUtf8(each.entries)), Done);
        EXPECT_EQ(Line(employee, each.kind, each.number), QString::fromUtf8(each.expected)) << each.entries;
    }

    Do("UPDATE TBLPUANTAJ SET DEGER = 0, TUTAR = 0 WHERE SICILNO = '1009' AND TIP = 1");
    EXPECT_TRUE(RunTool(124, u"kyks=2 kykno=2 dts=1 sabit=40 CalismaVar=1"_s).contains(u"1009"));
    EXPECT_EQ(Line(u"1009"_s, 3, 2) + u' ' + Line(u"1001"_s, 3, 2), u"0|0|0 0|40|0");
}

// For an item paid by the piece, "Tutar" is the price of one piece and needs a quantity; "Değer" alone is the whole
// alimony.
TEST_F(Tools, FixedAlimonyWithoutQuantityIsReported) {
    Do("UPDATE TBLHESAPDET SET CARPAN = 'M', ISCI = 1 WHERE TIP = 3 AND SIRA_NO = 2; INSERT INTO TBLSABITKYK (ISYERI, "
       "SICILNO, TIP, SIRA_NO) VALUES ('01','1009',3,2)");
    // The first two pairs both deduct 6,000, as 6,000 pieces at the rate of 1 or as one piece at
    // 6,000. The third has a price but no quantity, so nothing is deducted.
    for (const auto& [fixed, deducts] : {std::pair{"DEGER = 6000, TUTAR = 0", "6000|6000|0"},
                                         {"DEGER = 1, TUTAR = 6000", "1|6000|0"},
                                         {"DEGER = 0, TUTAR = 6000", "0|0|0"}})
        for (const QString& entries : {u"kyks=4"_s, u"kyks=2 kykno=2 dts=2"_s}) {
            // Cleared before each run, or a run that writes nothing would seem to have written the
            // amount of the run before.
            Do("UPDATE TBLPUANTAJ SET DEGER = 0, TUTAR = 0 WHERE TIP = 3 AND SIRA_NO = 2");
            Do(qPrintable(u"UPDATE TBLSABITKYK SET "_s + QString::fromUtf8(fixed)));
            const QString message = RunTool(124, u"sicilno1=1009 sicilno2=1009 "_s + entries);
            EXPECT_EQ(Line(u"1009"_s, 3, 2), QString::fromUtf8(deducts)) << fixed;
            // An expected line that starts with 0 marks the case to be reported; in the other
            // cases the message must not name him.
            EXPECT_EQ(message.contains(u"1009 (işyeri 01) için işlem yapılamadı: Kesinti 2"), deducts[0] == '0')
                << fixed;
        }
}

TEST_F(Tools, AssigningPremiumKeepsItsExemptPart) {
    // NETI holds the exempt part of the premium here. Assigning 600 replaces the 500 in TUTAR but
    // leaves the 400; assigning zero clears both, and asks first.
    Do("UPDATE TBLPUANTAJ SET TUTAR = 500, NETI = 400 WHERE SICILNO = '1009' AND TIP = 3 AND SIRA_NO = 5");
    RunTool(124, u"kyks=2 kykno=5 dts=1 sabit=600"_s);
    EXPECT_EQ(Line(u"1009"_s, 3, 5), u"0|600|400");
    RunTool(124, u"kyks=2 kykno=5 dts=1"_s, {mrYes, mrOk});
    EXPECT_EQ(Line(u"1009"_s, 3, 5), u"0|0|0");
}

TEST_F(Tools, FixedMonthlyItemIsPaidOnlyWithFirstPart) {
    Do("INSERT INTO TBLKARTX (ISYERI, SICILNO, YIL, AY, NORMAL_GUN, IZIN_GUN) VALUES ('01','1009',2024,12,26,4)");
    Do("INSERT INTO TBLSABITKYK (ISYERI, SICILNO, TIP, SIRA_NO, DEGER, TUTAR) VALUES ('01','1009',2,1,0,200), "
       "('01','1009',2,2,0,800), ('01','1009',1,5,10,0)");
    // Leaves 10 + 4 + 1 = 15 days in January. With December's 30 they make the 45 days expected
    // from sabit=2 below.
    Do("UPDATE TBLPUANTAJ SET DEGER = 10 WHERE SICILNO = '1009' AND TIP = 1 AND SIRA_NO = 1");
    const auto run = [&] {
        const QString his = u"sicilno1=1009 sicilno2=1009 "_s;
        RunTool(124, his + u"kyks=1 kykno=5 SskGun=1 sabit=2"_s);
        RunTool(124, his + u"kyks=1 kykno=2 dts=2"_s);
        const QString message = RunTool(124, his + u"kyks=4"_s);
        // Either all was assigned and the message is Done, or it must say that something has been
        // paid before.
        EXPECT_EQ(message.contains(u"daha önce ödenen"), message != Done);
        return QStringList{Line(u"1009"_s, 2, 5), Line(u"1009"_s, 2, 2), Line(u"1009"_s, 1, 5), Line(u"1009"_s, 2, 1)}
            .join(u' ');
    };
    Do("UPDATE TBLPUANTAJ SET DEGER = 12 WHERE SICILNO = '1009' AND TIP = 2 AND SIRA_NO = 1");
    EXPECT_EQ(run(), u"45|45|0 0|800|0 10|1733.7|0 12|2400|0");
    ClosePart();
    // Meals have a price per piece, so those of the remaining days are paid.
    Do("UPDATE TBLPUANTAJ SET DEGER = 9 WHERE SICILNO = '1009' AND TIP = 2 AND SIRA_NO = 1 AND AYICI = 0");
    // In the second part only January's own 15 days count, not December's again. The fixed 800 and
    // the ten hours were paid with the first part and stay zero, but 9 meals at 200 give 1,800.
    EXPECT_EQ(run(), u"15|15|0 0|0|0 0|0|0 9|1800|0");
}

// Ten hours of overtime are paid at 1.5 times the hourly net wage of 35,000 / 225.
TEST_F(Tools, OvertimeOfNetWageIsPaidAsNet) {
    const double before = NetOf(u"1003"_s);
    RunTool(124, u"kykno=5 sabit=10"_s);
    EXPECT_NEAR(NetOf(u"1003"_s) - before, 2333.33, 0.011);

    // The same holds when all fixed items of 1003 are assigned, also a second time.
    Do("INSERT INTO TBLSABITKYK (ISYERI, SICILNO, TIP, SIRA_NO, DEGER, TUTAR) VALUES ('01','1003',1,5,15,0)");
    for (int run = 0; run < 2; ++run) {
        RunTool(124, u"kyks=4"_s);
        EXPECT_NEAR(NetOf(u"1003"_s) - before, 3500, 0.011);
    }
}

TEST_F(Tools, FixedAmountOfItemAgreedAsNetIsPaidAsNet) {
    Do("UPDATE TBLHESAPDET SET IYEDEK2 = 1 WHERE TIP = 2 AND SIRA_NO = 2; UPDATE TBLPUANTAJ SET TUTAR = 0, NETI = 0 "
       "WHERE TIP = 2 AND SIRA_NO = 2; INSERT INTO TBLSABITKYK (ISYERI, SICILNO, TIP, SIRA_NO, DEGER, TUTAR) VALUES "
       "('01','1009',2,2,0,800), ('01','1001',2,2,0,800)");
    for (const QString& employee : {u"1009"_s, u"1001"_s}) {
        // Taken while the item is still zero. Both ways of assigning are measured against it, so
        // the second must replace the 800 of the first.
        const double before = NetOf(employee);
        const QString only = u"sicilno1=%1 sicilno2=%1 "_s.arg(employee);
        for (const QString& entries : {u"kyks=4"_s, u"kyks=1 kykno=2 dts=2"_s}) {
            RunTool(124, only + entries);
            // Grossing up once more must not change the outcome: the 800 remain a net amount on
            // top of the other pay.
            RunTool(223, only);
            EXPECT_NEAR(NetOf(employee) - before, 800, 0.011) << (employee + u' ' + entries).toStdString();
        }
    }
}

TEST_F(Tools, FixedDaysOfNetWagePayAgreedNet) {
    // With every line of 1003 cleared, only the fixed items pay her: 26 + 4 = 30 days, a whole
    // month, which must come to the agreed 35,000.
    Do("UPDATE TBLPUANTAJ SET DEGER = 0, TUTAR = 0, NETI = 0 WHERE SICILNO = '1003'; INSERT INTO TBLSABITKYK (ISYERI, "
       "SICILNO, TIP, SIRA_NO, DEGER, TUTAR) VALUES ('01','1003',1,1,26,0), ('01','1003',1,2,4,0)");
    for (int run = 0; run < 2; ++run) {
        RunTool(124, u"kyks=4"_s);
        EXPECT_NEAR(NetOf(u"1003"_s), 35000, 0.021);
    }
}

TEST_F(Tools, HeadOfficeSkipsCompaniesInOtherMonths) {
    const QString entries = u"sirket1=01 sirket2=02 kyks=2 kykno=2 dts=1 sabit=40"_s;
    const QString assigned = u"SELECT COUNT(*) FROM TBLPUANTAJ WHERE ISYERI = '02' AND TUTAR = 40"_s;
    Do("UPDATE TBLSIRKET SET SIMDIKIAY = 2 WHERE ISYERI = '02'");
    // Company 02 gets its monthly employee rows for February too, so that its open month is what
    // keeps it out of the run.
    CopyRows(Driver(), u"TBLSICILAY"_s, u"AY"_s, u"2"_s, u"ISYERI = '02'"_s);
    Company->MerkezMi = true;
    Company->ZelSessionAyarla(true);
    EXPECT_TRUE(RunTool(124, entries).contains(u"İşyeri 02 atlandı: açık ayı Ocak 2025 değil"));
    EXPECT_EQ(Number(assigned), 0);
    // Both companies are in January again. The same entries now pass without a remark and reach
    // the three employees of company 02.
    Do("UPDATE TBLSIRKET SET SIMDIKIAY = 1");
    EXPECT_EQ(RunTool(124, entries), Done);
    EXPECT_EQ(Number(assigned), 3);
}

TEST_F(Tools, AdvanceRunKeepsTypedAdvance) {
    Do("UPDATE TBLPUANTAJ SET TUTAR = 0 WHERE TIP = 3; UPDATE TBLPUANTAJ SET TUTAR = 700 WHERE SICILNO = '1009' AND "
       "TIP "
       "= 3 AND SIRA_NO = 1");
    // The first run writes the advance of 1013 into the same kind of line as the typed 700 of
    // 1009. The second run must still tell them apart: 1013 is not reported as typed and keeps a
    // single row in AVANSPUANTAJ.
    for (int run = 0; run < 2; ++run) {
        const QString said = RunTool(125, u"neOran=40"_s);
        EXPECT_TRUE(said.contains(u"1009") && !said.contains(u"1013")) << said.toStdString();
        EXPECT_EQ(Line(u"1009"_s, 3, 1), u"0|700|0");
        EXPECT_EQ(Shown(u"SELECT SICILNO FROM AVANSPUANTAJ WHERE SICILNO IN ('1009', '1013')"_s), u"1013");
    }
}

TEST_F(Tools, PaidAdvanceIsDeductedFromNet) {
    // Without this line the program has no place to deduct an advance, so 1006 must be reported
    // and not paid.
    Do("DELETE FROM TBLPUANTAJ WHERE SICILNO = '1006' AND TIP = 3 AND SIRA_NO = 1");
    EXPECT_EQ(RunTool(125, {}), u"Oran Değeri doğru değildir");
    const double net = NetOf(u"1009"_s);
    EXPECT_TRUE(RunTool(125, u"neOran=40 MinTutar=6000"_s).contains(u"1006"));
    EXPECT_EQ(Shown(u"SELECT SICILNO FROM AVANSPUANTAJ WHERE SICILNO IN ('1006', '1009', '1013')"_s), u"1009");
    // The second advance is half of what the first one left: 40 % leaves 0.6 of the net, half of
    // that is 0.3, and both advances together make 0.7.
    RunTool(125, u"kesno=2 neOran=50"_s);
    EXPECT_NEAR(NetOf(u"1009"_s), net * 0.6 * 0.5, 0.01);
    EXPECT_NEAR(Number(u"SELECT SUM(TUTAR) FROM AVANSPUANTAJ WHERE SICILNO = '1009'"_s), net * 0.7, 0.01);
    // The 30 days are booked with the first advance only, so that adding up the rows does not
    // count them twice.
    EXPECT_EQ(Shown(u"SELECT KESINTINO, TSSK_NORM_GUN, TBRUT FROM AVANSPUAN WHERE SICILNO = '1009'"_s),
              u"1|30|31255.5 2|0|31255.5");
    NextMonth();
    // Advances are payments on account, so the closed month still shows the whole net, as before
    // the first of them.
    EXPECT_NEAR(Number(u"SELECT TAVANSTOPNETODENECEK FROM TBLPUAN WHERE SICILNO = '1009'"_s), net, 0.001);
}

TEST_F(Tools, RefusalKeepsSelectedEmployees) {
    // 125 leaves typed advances alone, so they are cleared here for the selected employees to get
    // one.
    Do("UPDATE TBLPUANTAJ SET TUTAR = 0 WHERE TIP = 3 AND SIRA_NO = 1");
    InDialog<TNetleriAvansaForm>(125, [&](TNetleriAvansaForm& form) {
        Fill({"1008", "1010"});
        Restrict(form, {u"Adı"_s, IsEqual, {u"NUR"_s}, true});
        // One OK answers the refusal for the missing rate, the other the message at the end of the
        // second click.
        User.Box(mrOk).Box(mrOk);
        ClickOn(*form.RaporBtn1);
        ASSERT_TRUE(form.neOran->Focused());
        Type(u"10"_s);
        // The range and the restriction on the name are not entered again. If the refusal had
        // reset them, more employees than 1009 and 1010 would get an advance.
        ClickOn(*form.RaporBtn1);
    });
    EXPECT_EQ(Shown(u"SELECT SICILNO FROM AVANSPUANTAJ"_s), u"1009 1010");
}

TEST_F(Tools, EmployeeWithLockedCardKeepsWageAndFixedItems) {
    AddHistory(Driver(), 1);
    // 7 is a wage that no calculation would give, so any program that writes the wage of 1003
    // despite the lock shows up in the check at the end.
    Do("UPDATE TBLSICILAY SET UCRETI = 7 WHERE SICILNO = '1003' AND YIL = 2025");
    LockCard(u"01"_s, u"1003"_s);
    Company->PrgParam()->AddPrgItem(u"MIRVALEN"_s, u"TUMKYKBRUTUCRETGUNCELLE"_s, {});
    // Each program has to go on with the others and name the locked card. 191 asks before it
    // copies and therefore needs a Yes before the OK.
    for (const auto& [program, entries] : {std::pair{127, u"KYKNo=5 Sabit=3"_s},
                                           {186, QString()},
                                           {191, u"Ay=12 Yil=2024 CBKayKop=1"_s},
                                           {223, QString()}})
        EXPECT_TRUE(RunTool(program, entries, program == 191 ? std::vector{mrYes, mrOk} : std::vector{mrOk})
                        .contains(LockedCardText(u"01"_s, u"1003"_s)))
            << program;
    EXPECT_EQ(Shown(u"SELECT DISTINCT UCRETI FROM TBLSICILAY WHERE SICILNO = '1003' AND YIL = 2025"_s), u"7");
    // 1004 proves that 127 did run and left out only 1003.
    EXPECT_EQ(Shown(u"SELECT SICILNO FROM TBLSABITKYK WHERE SICILNO IN ('1003', '1004')"_s), u"1004");
}

TEST_F(Tools, AssigningZeroAsksFirst) {
    const QString before = Line(u"1009"_s, 1, 1);
    // With no value entered the run would write zeros. One No ends it, without any further box.
    RunTool(124, {}, {mrNo});
    EXPECT_EQ(Line(u"1009"_s, 1, 1), before);
    RunTool(124, {}, {mrYes, mrOk});
    EXPECT_EQ(Line(u"1009"_s, 1, 1), u"0|0|0");
}

// 1009 has no deductions, 1005 starts only in February, and 1013 left in December.
TEST_F(Tools, QuestionSaysHowManyEmployeesChange) {
    AddHistory(Driver(), 1);
    Do("UPDATE TBLPUANTAJ SET TUTAR = 9 WHERE YIL = 2024; UPDATE TBLPUANTAJ SET DEGER = 0, TUTAR = 70 WHERE YIL = 2025 "
       "AND TIP = 3; UPDATE TBLPUANTAJ SET TUTAR = 0 WHERE TIP = 3 AND SICILNO = '1009'");
    Do("DELETE FROM TBLGIRCIK WHERE SICILNO IN ('1005', '1013'); UPDATE TBLSICIL SET GIRISTAR = '2025-02-03' WHERE "
       "SICILNO = '1005'; UPDATE TBLSICIL SET CIKISTAR = '2024-12-20' WHERE SICILNO = '1013'");
    Do("DELETE FROM TBLSABITKYK");
    Do("INSERT INTO TBLSABITKYK VALUES ('01', '1001', 2, 2, 3, 0), ('01', '1001', 3, 2, 0, 9), "
       "('01', '1003', 3, 2, 0, 9), ('01', '1005', 3, 2, 0, 9), ('02', '1001', 3, 2, 0, 9)");
    Company->MerkezMi = true;
    Company->ZelSessionAyarla(true);

    // Both kinds of rows begin with ISYERI and SICILNO, which is what run() takes from them to
    // tell employees apart.
    const auto rows = [this] {
        return Rows(
                   u"SELECT ISYERI, SICILNO, AY, TIP, SIRA_NO, DEGER, TUTAR, NETI FROM TBLPUANTAJ WHERE YIL = 2025"_s) +
               Rows(u"SELECT ISYERI, SICILNO, TIP, SIRA_NO, DEGER, TUTAR FROM TBLSABITKYK"_s);
    };
    const auto run = [&](int program, const QString& entries, const std::vector<TModalResult>& boxes = {mrYes, mrOk}) {
        const QStringList before = rows();
        const QString question = RunTool(program, entries, boxes);
        // A set, since an employee with several changed lines counts once, while 1001 of company
        // 01 and 1001 of company 02 are two. Only new or altered rows are noticed; a row that
        // merely disappears would not count.
        QSet<QString> changed;
        for (const QString& row : rows())
            if (!before.contains(row)) changed.insert(row.section(u'|', 0, 1));
        EXPECT_TRUE(question.startsWith(u"%1 personelin "_s.arg(changed.size())))
            << program << ' ' << changed.size() << ' ' << question.toStdString();
    };
    run(127, u"TumKykm=1 DegerTutar=1 Sabit=250"_s);
    run(124, u"kyks=2 kykno=2 dts=1"_s);
    run(124, u"sirket1=01 sirket2=02 kyks=2 kykno=1 dts=1"_s);
    run(126, u"sicilno1=1003 sicilno2=1009 KYKHRadioGroup=2"_s);
    run(126, u"sirket1=01 sirket2=02 KYKHRadioGroup=2"_s);
    // The copy ends without a closing box, so a single Yes is enough.
    run(191, u"Ay=12 Yil=2024 CBKayKop=1"_s, {mrYes});

    // Company 02 now stands in February and has rows for both months. rows() reads the whole of
    // 2025, so a change in either month would be counted.
    Do("UPDATE TBLSIRKET SET SIMDIKIAY = 2 WHERE ISYERI = '02'");
    for (const QString& table : {u"TBLSICILAY"_s, u"TBLPUANTAJ"_s})
        CopyRows(Driver(), table, u"AY"_s, u"2"_s, u"ISYERI = '02' AND YIL = 2025"_s);
    run(126, u"sirket1=01 sirket2=02 KYKHRadioGroup=0"_s);
}

TEST_F(Tools, SettingAllFixedItemsSparesOtherEmployees) {
    // There is no column list, and the order is not the usual one: the expected 9|0 of 1003 shows
    // that the last value is DEGER and the one before it TUTAR.
    Do("DELETE FROM TBLSABITKYK; INSERT INTO TBLSABITKYK VALUES ('01', '1001', 2, 2, 3, 0), ('01', '1001', 3, 2, 0, "
       "9), "
       "('01', '1003', 3, 2, 0, 9), ('02', '1001', 3, 2, 0, 9)");
    const auto items = [this] {
        return Shown(u"SELECT ISYERI, SICILNO, DEGER, TUTAR FROM TBLSABITKYK ORDER BY 1, 2, TIP"_s);
    };
    const QString entries = u"sicilno1=1001 sicilno2=1001 TumKykm=1 DegerTutar=1 Sabit=250"_s;
    const QString before = items();
    RunTool(127, entries, {mrNo});
    EXPECT_EQ(items(), before);
    RunTool(127, entries, {mrYes, mrOk});
    // Both items of 1001 end as 0|250: DegerTutar=1 writes the amount and clears the quantity, so
    // the former 9 is gone. 1003 and the 1001 of company 02 lie outside the selection.
    EXPECT_EQ(items(), u"01|1001|0|250 01|1001|0|250 01|1003|9|0 02|1001|9|0");
}

TEST_F(Tools, CopyingStoredAmountsAlsoCopiesWage) {
    AddHistory(Driver(), 1);
    Do("UPDATE TBLSICILAY SET UCRETI = 20002.5, UCRET_NEVI = 'G' WHERE YIL = 2024; UPDATE TBLPUANTAJ SET TUTAR = 9 "
       "WHERE YIL = 2024; DELETE FROM TBLPUANTAJ WHERE YIL = 2024 AND SICILNO = '1009' AND TIP = 2 AND SIRA_NO = 2");
    const QString before = Line(u"1009"_s, 2, 1);
    RunTool(191, u"Ay=12 Yil=2024 rgKopyala=1 CBKayKop=1"_s, {mrNo});
    EXPECT_EQ(Line(u"1009"_s, 2, 1), before);
    RunTool(191, u"Ay=12 Yil=2024 rgKopyala=1 CBKayKop=1"_s, {mrYes});
    // rgKopyala=1 takes only the lines of TIP 2: the meals get December's 9, the wage line keeps
    // its 3,467.40. The 1,500 stay because December has no line to replace them.
    EXPECT_EQ(Line(u"1009"_s, 2, 1) + u' ' + Line(u"1009"_s, 2, 2) + u' ' + Line(u"1009"_s, 1, 2),
              u"25|9|0 0|1500|0 4|3467.4|0");
    EXPECT_EQ(Shown(u"SELECT UCRET_NEVI, UCRETI FROM TBLSICILAY WHERE SICILNO = '1009' AND YIL = 2025"_s),
              u"G|20002.5");
    EXPECT_TRUE(RunTool(191, u"Ay=5 Yil=2020"_s).contains(u"kopyalanacak puantaj yok"));
}

TEST_F(Tools, CopyingKeepsDaysOfEmployeeWhoLeftInMonth) {
    AddHistory(Driver(), 1);
    // 700 in December and 50 in January tell afterwards which lines were copied and which were
    // left alone.
    Do("UPDATE TBLPUANTAJ SET DEGER = 0, TUTAR = 700 WHERE YIL = 2024 AND TIP * 10 + SIRA_NO IN (15, 25, 32); UPDATE "
       "TBLPUANTAJ SET DEGER = 0, TUTAR = 50 WHERE YIL = 2025 AND TIP * 10 + SIRA_NO IN (15, 25, 32); UPDATE "
       "TBLPUANTAJ SET DEGER = 12, TUTAR = 12000 WHERE YIL = 2025 AND SICILNO = '1007' AND TIP = 1 AND SIRA_NO = 1");
    // 1005 will only be hired in February, and January has been opened again.
    Do("UPDATE TBLSIRKET SET IZINYIL = 2025, IZINAY = 2; DELETE FROM TBLGIRCIK WHERE SICILNO = '1005'; UPDATE TBLSICIL "
       "SET GIRISTAR = '2025-02-03' WHERE SICILNO = '1005'");
    for (const bool asStored : {false, true}) {
        // CBKayKop=1 copies the amounts as stored, 0 works them out again. Either way 1007 keeps
        // the 12 days up to her leaving, and 1005, not yet hired, gets nothing from December.
        RunTool(191, u"Ay=12 Yil=2024 CBKayKop=%1"_s.arg(asStored), {mrYes});
        EXPECT_EQ(Line(u"1009"_s, 1, 5) + u' ' + Line(u"1009"_s, 2, 5), u"0|700|0 0|700|0");
        EXPECT_EQ(Line(u"1009"_s, 3, 2), asStored ? u"0|700|0" : u"0|50|0") << "an advance isn't owed again";
        EXPECT_EQ(Line(u"1007"_s, 1, 1), u"12|12000|0");
        EXPECT_EQ(Line(u"1005"_s, 2, 5), u"0|50|0");
    }
}

// Program 191 copies December's payroll lines to January, after `setup` has changed both months of the sample.
struct CopiedMonth {
    const char *name, *setup, *entries, *check, *expected;
    // Part of the message for rows that end in a box with an OK. Where it is left out, the test
    // answers a question with Yes instead.
    const char* says = "";
};
// A complete SELECT for one line: unlike the checks of the test over all programs, nothing is
// appended to it.
#define LINE_OF(employee, item)                                                                             \
    "SELECT ROUND(DEGER, 2), ROUND(TUTAR, 2), NETI FROM TBLPUANTAJ WHERE ISYERI = '01' AND YIL = 2025 AND " \
    "AYICI = 0 AND SICILNO = '" employee "' AND TIP * 10 + SIRA_NO = " item
// Ends with a semicolon, so it can follow another statement of the same setup but must itself be
// complete.
#define SET_DECEMBER_LINE(values, employee, item) \
    "UPDATE TBLPUANTAJ SET " values " WHERE YIL = 2024 AND SICILNO = '" employee "' AND TIP * 10 + SIRA_NO = " item ";"

// A month has 30 days or 225 hours, so a day is 7.5 hours: 20 days become 150 hours, and 150 hours
// become 20 days at 26,005.50 × 20 / 30 = 17,337. The rows that expect 0|0|0 have a debt fully
// repaid, leave already paid out, or lines of another person. In the last row December's 9 days
// are not taken, and January keeps 26,005.50 × 25 / 30 = 21,671.25.
const CopiedMonth CopiedMonths[] = {
    {"DaysOfAWageThatIsHourlyNow",
     "UPDATE TBLSICILAY SET UCRET_NEVI = 'A' WHERE YIL = 2024 AND SICILNO = '1002';" SET_DECEMBER_LINE("DEGER = 20",
                                                                                                       "1002", "11"),
     "", LINE_OF("1002", "11"), "150|24750|0"},
    {"HoursOfAWageThatIsMonthlyNow",
     "UPDATE TBLSICILAY SET UCRET_NEVI = 'S' WHERE YIL = 2024 AND SICILNO = '1009';" SET_DECEMBER_LINE("DEGER = 150",
                                                                                                       "1009", "11"),
     "", LINE_OF("1009", "11"), "20|17337|0"},
    {"AgreedNet", SET_DECEMBER_LINE("TUTAR = 699, NETI = 500", "1009", "22"), "", LINE_OF("1009", "22"), "0|699|500"},
    {"DeductionOfARepaidDebt",
     "INSERT INTO TBLBORCTAKIPPH VALUES ('01', '1009', 2, 700, 700);" SET_DECEMBER_LINE("TUTAR = 700", "1009", "32"),
     "CBKayKop=1", LINE_OF("1009", "32"), "0|0|0"},
    {"LeaveThatWasPaidOut",
     "INSERT INTO TBLSICIZIN (ISYERI, SICILNO, BASTAR, ISGUNU, NEDENKODU, IZINNEDKOD) VALUES ('01', '1009', "
     "'2024-12-01', -5, 'K', '1/5');" SET_DECEMBER_LINE("DEGER = 5", "1009", "15"),
     "", LINE_OF("1009", "15"), "0|0|0"},
    {"WageInDollars",
     "UPDATE TBLSICILAY SET UCRETI = 40000, DOVIZ_CINSI = 1, DOVIZ_MAAS = 1000 WHERE YIL = 2024 AND SICILNO = '1009'",
     "CBKayKop=1", "SELECT UCRETI, DOVIZ_CINSI, DOVIZ_MAAS FROM TBLSICILAY WHERE YIL = 2025 AND SICILNO = '1009'",
     "40000|1|1000"},
    {"NamesakeInAnotherCompany", "UPDATE TBLPUANTAJ SET TUTAR = 77 WHERE ISYERI = '02' AND SICILNO = '1001'",
     "Ay=1 Yil=2025 NEIsYeri=02 CBKayKop=1", LINE_OF("1001", "34"), "0|0|0", "başka birinin"},
    {"ForeignerWithNumberOfAnother",
     "UPDATE TBLPUANTAJ SET TUTAR = 77 WHERE ISYERI = '02' AND SICILNO = '1001'; UPDATE TBLSICIL SET MERNISNO = '', "
     "YABANCIKIMLIKNO = '99000000110' WHERE ISYERI = '01' AND SICILNO = '1001'",
     "Ay=1 Yil=2025 NEIsYeri=02 CBKayKop=1", LINE_OF("1001", "34"), "0|0|0", "başka birinin"},
    {"WholeMonthAfterAClosedPart", "UPDATE TBLSIRKET SET KACAYICI = 1;" SET_DECEMBER_LINE("DEGER = 9", "1009", "11"),
     "", LINE_OF("1009", "11"), "25|21671.25|0", "ay içi dönemi"},
};
// The name becomes part of the test's name, so it must be unique and free of spaces.
void PrintTo(const CopiedMonth& month, std::ostream* out) { *out << month.name; }

class CopyingMonth : public testing::TestWithParam<CopiedMonth>, protected ToolsDesktop {};
INSTANTIATE_TEST_SUITE_P(Of, CopyingMonth, testing::ValuesIn(CopiedMonths), testing::PrintToStringParamName());

TEST_P(CopyingMonth, PaysWhatIsOwedThisMonth) {
    const CopiedMonth& copied = GetParam();
    AddHistory(Driver(), 1);
    Do(copied.setup);
    Company->MerkezMi = true;
    Company->ZelSessionAyarla(true);
    // Comes after the setup and the change to head office, so that the parameters are read from
    // the changed state. Being head office is what allows the rows with NEIsYeri=02 to copy from
    // another company.
    MirMainForm->ReadParametersAgain();
    const std::vector<TModalResult> boxes = *copied.says ? std::vector{mrOk} : std::vector{mrYes};
    // A row's own entries are typed after these two, so its Ay and Yil replace December 2024.
    const QString said = RunTool(191, u"Ay=12 Yil=2024 "_s + QString::fromUtf8(copied.entries), boxes);
    EXPECT_TRUE(said.contains(QString::fromUtf8(copied.says))) << said.toStdString();
    EXPECT_EQ(Shown(QString::fromUtf8(copied.check)), QString::fromUtf8(copied.expected));
}

// 22/30, 4/30 and 4/30 of the wage, each rounded by itself, would leave a cent of it unpaid.
TEST_F(Tools, CopiedDaysPayFullWage) {
    AddHistory(Driver(), 1);
    Do("UPDATE TBLSICILAY SET UCRETI = 10000 WHERE YIL = 2025 AND SICILNO = '1009'; UPDATE TBLPUANTAJ SET DEGER = "
       "CASE SIRA_NO WHEN 1 THEN 22 ELSE 4 END WHERE YIL = 2024 AND TIP = 1 AND SIRA_NO <= 3");
    RunTool(191, u"Ay=12 Yil=2024 rgKopyala=0"_s, {mrYes});
    // Rounded singly the three parts give 7,333.33 + 1,333.33 + 1,333.33 = 9,999.99. The first
    // line takes the missing cent.
    EXPECT_EQ(Line(u"1009"_s, 1, 1) + u' ' + Line(u"1009"_s, 1, 2) + u' ' + Line(u"1009"_s, 1, 3),
              u"22|7333.34|0 4|1333.33|0 4|1333.33|0");
    // December now also has lines of another part of the month, and the message must say that only
    // one part was copied.
    CopyRows(Driver(), u"TBLPUANTAJ"_s, u"AYICI"_s, u"1"_s, u"YIL = 2024"_s);
    EXPECT_TRUE(RunTool(191, u"Ay=12 Yil=2024 rgKopyala=0"_s, {mrYes, mrOk})
                    .contains(u"yalnız bir bölümünün puantajı kopyalandı"));
    // Now January itself has lines of a part already paid. The question has to warn of them, and
    // No leaves everything as it is.
    CopyRows(Driver(), u"TBLPUANTAJ"_s, u"AYICI"_s, u"1"_s, u"YIL = 2025 AND AYICI = 0"_s);
    EXPECT_TRUE(RunTool(191, u"Ay=12 Yil=2024 rgKopyala=0"_s, {mrNo}).contains(u"ödenmiş olan puantaj"));
    for (const QString& table : {u"TBLSICILAY"_s, u"TBLHESAPDET"_s})
        CopyRows(Driver(), table, u"AYICI"_s, u"1"_s, u"YIL = 2024"_s);
    // The warning must also come when December's lines exist only in the part that is copied from,
    // with January's current part set to 1.
    Do("UPDATE TBLSIRKET SET KACAYICI = 1; DELETE FROM TBLPUANTAJ WHERE YIL = 2024 AND AYICI = 0");
    EXPECT_TRUE(RunTool(191, u"Ay=12 Yil=2024 rgKopyala=0"_s, {mrNo}).contains(u"ödenmiş olan puantaj"));
}

TEST_F(Tools, LineStaysWhereTargetItemIsMissing) {
    EXPECT_EQ(RunTool(217, u"HesKy=1 TargetSira=1"_s),
              u"Taşınacak kalem ile yeni kalem aynı olamaz. Başka bir kalem seçiniz.");
    // The wage code of the managers has no allowances.
    EXPECT_TRUE(RunTool(217, u"HesKy=3 KYRadio=1 TargetSira=5"_s).contains(u"1012"));
    // 1012 is reported and loses nothing: the line may only be emptied once the target can take
    // it. For 1009 the move succeeds, with one day of 26,005.50 / 30 = 866.85.
    EXPECT_EQ(Line(u"1012"_s, 1, 3), u"1|8333.33|0");
    EXPECT_EQ(Line(u"1009"_s, 1, 3) + u' ' + Line(u"1009"_s, 2, 5), u"0|0|0 1|866.85|0");
}

// The hourly wage of 1009 is 26,005.50 / 225, and the new item pays twice as much.
TEST_F(Tools, MovedHoursAreRepricedByNewItem) {
    Do("UPDATE TBLHESAPDET SET CARPAN = 'S', ISCI = 2, MEMUR = 2 WHERE TIP = 1 AND SIRA_NO = 7; UPDATE TBLPUANTAJ SET "
       "DEGER = 10, TUTAR = 1733.7 WHERE TIP = 1 AND SIRA_NO = 5");
    RunTool(217, u"HesKy=5 TargetSira=7"_s);
    // The ten hours move unchanged, but the amount is worked out anew: 1,733.70 at 1.5 times the
    // wage becomes 2,311.60 at twice the wage.
    EXPECT_EQ(Line(u"1009"_s, 1, 5) + u' ' + Line(u"1009"_s, 1, 7), u"0|0|0 10|2311.6|0");
}

// The wage of 1009 is a gross amount, so it must stay unless the clerk says that it is a net.
TEST_F(Tools, GrossingUpAmountsWithoutNetAsksFirst) {
    Do("UPDATE TBLPUANTAJ SET NETI = 1000 WHERE SICILNO = '1009' AND TIP = 2 AND SIRA_NO = 5");
    const QString entries = u"sicilno1=1009 sicilno2=1009 KYKMList=0 KYKMList=11"_s;
    const double net = NetOf(u"1009"_s);
    const QString wage = Line(u"1009"_s, 1, 1);
    // No spares only the wage, which has no net stored. The allowance with NETI 1,000 needs no
    // question and is still grossed up, so the net pay rises by 1,000.
    RunTool(239, entries, {mrNo, mrOk});
    EXPECT_EQ(Line(u"1009"_s, 1, 1), wage);
    EXPECT_NEAR(NetOf(u"1009"_s) - net, 1000, 0.001);

    // This time the 1,000 stand in TUTAR without a net. Yes declares them to be one, and the
    // result is the same rise.
    Do("UPDATE TBLPUANTAJ SET TUTAR = 1000, NETI = 0 WHERE SICILNO = '1009' AND TIP = 2 AND SIRA_NO = 5");
    RunTool(239, u"sicilno1=1009 sicilno2=1009 KYKMList=11"_s, {mrYes, mrOk});
    EXPECT_NEAR(NetOf(u"1009"_s) - net, 1000, 0.001);
}

TEST_F(Tools, DaysOfNetWageCannotBeGrossedUpSingly) {
    Do("UPDATE TBLSICILAY SET NETI = 45000 WHERE SICILNO = '1003'");
    RunTool(186, {});
    EXPECT_NEAR(NetOf(u"1003"_s), 45000, 0.011);
    // The agreed net is spread over all wage lines, and their NETI must add up to it exactly.
    EXPECT_EQ(Shown(u"SELECT SUM(NETI) FROM TBLPUANTAJ WHERE SICILNO = '1003' AND TIP = 1"_s), u"45000");
    // One of those lines alone can't be grossed up, as the agreed net belongs to the wage as a
    // whole. 239 has to report 1003 and leave her pay alone.
    EXPECT_TRUE(RunTool(239, u"sicilno1=1003 sicilno2=1003 KYKMList=0"_s).contains(u"1003 (işyeri 01) için işlem yap"));
    EXPECT_NEAR(NetOf(u"1003"_s), 45000, 0.011);
}

TEST_F(Tools, GrossUpCountsThirtyDaysWhereNoneAreEntered) {
    Do("UPDATE TBLSICILAY SET NETTENGIT = 'E', NETI = 45000 WHERE SICILNO = '1003'");
    Company->PrgParam()->AddPrgItem(u"MIRVALEN"_s, u"AYCALGUN"_s, u"1"_s);
    // The new parameter is seen only after the parameters have been read again.
    MirMainForm->ReadParametersAgain();
    for (const int program : {186, 223}) {
        EXPECT_EQ(RunTool(program, {}), Done);
        EXPECT_NEAR(NetOf(u"1003"_s), 45000, 0.011) << program;
    }
}

TEST_F(Tools, MovingOntoFilledLineAsksFirst) {
    Do("UPDATE TBLPUANTAJ SET TUTAR = 700 WHERE SICILNO = '1009' AND TIP = 2 AND SIRA_NO = 5");
    const QString entries = u"sicilno1=1009 sicilno2=1009 kykmradio=1 HesKy=5 KYRadio=1 TargetSira=2"_s;
    RunTool(217, entries, {mrNo});
    EXPECT_EQ(Line(u"1009"_s, 2, 5) + u' ' + Line(u"1009"_s, 2, 2), u"0|700|0 0|1500|0");
    // The moved 700 replace the 1,500 on the target line; they are not added to make 2,200.
    RunTool(217, entries, {mrYes, mrOk});
    EXPECT_EQ(Line(u"1009"_s, 2, 5) + u' ' + Line(u"1009"_s, 2, 2), u"0|0|0 0|700|0");
}

// After a gross-up the lines of 1003 pay another gross than her stored wage.
TEST_F(Tools, GapOfNetWageIsNotClosed) {
    Do("UPDATE TBLSICILAY SET UCRETI = 30000 WHERE SICILNO = '1003'");
    const double net = NetOf(u"1003"_s);
    // The difference from the stored 30,000 comes from the gross-up and is no rounding gap.
    // Closing it would change the agreed net, so she is reported instead.
    EXPECT_TRUE(RunTool(218, u"sicilno1=1003 sicilno2=1003 FarkSira=1"_s).contains(u"1003 (işyeri 01) için işlem yap"));
    EXPECT_EQ(NetOf(u"1003"_s), net);
}

TEST_F(Tools, WageGapIsAddedToAllowanceOnlyOnce) {
    Do("UPDATE TBLPUANTAJ SET TUTAR = TUTAR - 0.03 WHERE TIP = 1 AND SIRA_NO = 2");
    const QString entries = u"FarkKy=1 FarkSira=5"_s;
    EXPECT_TRUE(RunTool(218, entries)
                    .contains(u"1002 (işyeri 01) için işlem yapılamadı: ücreti aylık değil, farkı kapatılmaz."));
    // The line of 1009 already holds the 0.03 of the first run. Even after Yes it must stay 0.03
    // and not grow to 0.06.
    RunTool(218, entries, {mrYes, mrOk});
    EXPECT_EQ(Line(u"1009"_s, 2, 5) + u' ' + Line(u"1002"_s, 2, 5) + u' ' + Line(u"1011"_s, 2, 5),
              u"0|0.03|0 0|0|0 0|0|0");
    // An amount of another origin is in the line now. No leaves it, and Yes adds the gap to it
    // instead of overwriting it: 100.03.
    Do("UPDATE TBLPUANTAJ SET TUTAR = 100 WHERE TIP = 2 AND SIRA_NO = 5");
    RunTool(218, entries, {mrNo, mrOk});
    EXPECT_EQ(Line(u"1009"_s, 2, 5), u"0|100|0");
    RunTool(218, entries, {mrYes, mrOk});
    EXPECT_EQ(Line(u"1009"_s, 2, 5), u"0|100.03|0");
}

// For 1009 a tenth of 29,755.50, the wage with the meals, is exempt from tax, whether premiums are due on it or not.
TEST_F(Tools, InsuranceAllowancesNeverExceedPremium) {
    Do("UPDATE TBLHESAPDET SET FYEDEK2 = 20, CYEDEK2 = 'E' WHERE TIP = 3 AND SIRA_NO = 5; UPDATE TBLGLOB SET "
       "MAXSIGORTAMUAF = 10; UPDATE TBLPUANTAJ SET TUTAR = 5000 WHERE TIP = 3 AND SIRA_NO = 5");
    // MAXSIGORTAMUAF was changed directly in the table, so the parameters have to be read again
    // before 203 can use it.
    MirMainForm->ReadParametersAgain();
    const QString entries = u"SiraNo1=2 SiraNo2=5 nedtYardBrut=4 SiraNo3="_s;
    // SiraNo1 is 2 as well, and two amounts on one line would overwrite each other.
    EXPECT_EQ(RunTool(203, entries + u'2'), u"İki ayrı tutar aynı yardıma yazılamaz. Başka bir sıra numarası giriniz.");
    RunTool(203, entries + u'3', {mrNo});
    EXPECT_EQ(Line(u"1009"_s, 2, 2), u"0|1500|0");  // the fares of 1009
    RunTool(203, entries + u'3', {mrYes, mrOk});
    EXPECT_EQ(Shown(u"SELECT SIRA_NO, ROUND(NETI, 2) FROM TBLPUANTAJ WHERE SICILNO = '1009' AND TIP = 2 AND SIRA_NO IN "
                    "(2, 3, 5)"_s),
              u"2|0 3|2975.55 5|2024.45");
    EXPECT_EQ(Number(u"SELECT DOGRUDANGIDER FROM TBLSICILAY WHERE SICILNO = '1009'"_s), 2975.55);
}

// 1009 contributes 3 % of 31,255.50, in whole lira.
TEST_F(Tools, PensionIsDeductedOnlyFromParticipants) {
    Do("INSERT INTO TBLBEMKATILIM (ISYERI, SICILNO, BASTARIH, KATKITIPI, DEGERI) VALUES "
       "('01','1009','2024-06-01',0,3)");
    EXPECT_EQ(RunTool(124, u"kyks=2 kykno=6 cbBEMAtama=1"_s), Done);
    // 3 % of 31,255.50 is 937.67, and the fraction is cut off, not rounded. The condition TUTAR >
    // 0 would also show anybody who is deducted without taking part.
    EXPECT_EQ(Shown(u"SELECT SICILNO, TUTAR FROM TBLPUANTAJ WHERE TIP = 3 AND SIRA_NO = 6 AND TUTAR > 0"_s),
              u"1001|1260 1009|937");
    // Without a line to write to, the contribution can't be deducted, and the message must name
    // the participant.
    Do("DELETE FROM TBLPUANTAJ WHERE SICILNO = '1009' AND TIP = 3 AND SIRA_NO = 6");
    EXPECT_TRUE(RunTool(124, u"kyks=2 kykno=6 cbBEMAtama=1"_s).contains(u"Personel 1009"));
}

TEST_F(Tools, OnlyHeadOfficeCopiesLinesOfOtherCompany) {
    Do("UPDATE TBLPUANTAJ SET TUTAR = 77 WHERE ISYERI = '02' AND SICILNO = '1001' AND TIP = 3 AND SIRA_NO = 4");
    const QString entries = u"Ay=1 NEIsYeri=02 rgKopyala=2"_s;
    EXPECT_TRUE(RunTool(191, entries).contains(u"yalnız merkez işyerinde"));
    Company->MerkezMi = true;
    Company->ZelSessionAyarla(true);
    // The question has to name the company and month it copies from, so the clerk can see whose
    // lines will be taken.
    EXPECT_TRUE(RunTool(191, entries, {mrYes}).contains(u"02 işyerindeki Ocak 2025 puantajı"));
    EXPECT_EQ(Line(u"1001"_s, 3, 4), u"0|77|0");
}
