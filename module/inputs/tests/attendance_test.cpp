/*
 * Exercises the windows for daily attendance (210), for its transfer to the payroll lines (211)
 * and for the working days of a month (232). Tests seed TBLGUNDEVAM and the payroll tables with
 * SQL, or type into the forms as a clerk would, then compare the stored rows or lines with
 * expected text. The date is frozen within January 2025, the month of the seeded rows. Answers to
 * dialogs are queued through User before the action that raises them, and that order must be kept.
 */
#include "framework/controls/db_number.h"
#include "framework/controls/key_edit.h"
#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_mask_edit.h"
#include "framework/database/sample_books.h"
#include "module/inputs/attendance/aylik_cal_gun_form.h"
#include "module/inputs/attendance/gun_devam_form.h"
#include "module/inputs/attendance/gun_devam_puantaj_form.h"
#include "module/inputs/tests/inputs_desktop.h"
#include "platform/runtime/clock.h"

using testing::HasSubstr;

namespace {

class Attendance : public InputsDesktop {
protected:
    explicit Attendance(Connections connections = Recorded) : InputsDesktop(connections) {}

    // Inserts a row straight into the table, bypassing the entry form and its checks. The month is
    // fixed, so day must be a valid day of January 2025. The kind goes to YEDEK5 and decides
    // whether number counts as an amount or as a ratio.
    void AddAttendance(QStringView employee, ItemKey item, int day, double number, int kind = AttendanceValue,
                       QStringView detail = u"GENEL") {
        Change(
            Sql(u"INSERT INTO TBLGUNDEVAM (ISYERI, SICILNO, DETAYKODU, TIP, SIRA_NO, TARIH, YIL, AY, YEDEK5, DEGER) "
                u"VALUES ('01', %1, %2, %3, %4, %5, 2025, 1, %6, %7)",
                employee, detail, item.kind, item.number, SqlDate(EncodeDate(2025, 1, day)), kind, number));
    }
    // Runs the transfer from opening the form to confirming it. The callback sets filters before
    // the form turns to its options; without one, the form keeps its initial values.
    void TransferToLines(const std::function<void(TGunDev2Pntjfrm&)>& choose = {}) {
        auto& form = Open<TGunDev2Pntjfrm>(211);
        // Calling an empty std::function would throw, so the default argument needs this test.
        if (choose) choose(form);
        TurnToOptions(form);
        Confirm(*form.RaporBtn1);
    }

    const FrozenClock clock_{EncodeDate(2025, 1, 20)};
};

TEST_F(Attendance, TypedDayIsStoredAndFoundAgain) {
    Write(u"UPDATE TBLSICIL SET CIKISTAR = '1900-01-01' WHERE SICILNO = '1001'");  // on some servers: she hasn't left
    auto& form = Open<TGunDevamFrm>(210);
    // Starts from the date field because Fill types its texts in field order. The date is typed
    // without separators and decimals with a comma.
    const auto enter = [&](QStringView day, QStringView item, QStringView value) {
        form.Tarih->SetFocus();
        Fill({day, u"1001", u"", item, u"GENEL", u"", value, u"GECE"});
    };
    enter(u"14012025", u"5", u"2,5");
    enter(u"15012025", u"5", u"3");
    // Repeats the key of the first entry with 4 in place of 2,5. The query below must show two
    // rows, not three, with 4 on the 14th.
    enter(u"14012025", u"5", u"4");
    EXPECT_EQ(Read(u"SELECT ISYERI, SICILNO, DAY(TARIH), YIL, AY, TIP, SIRA_NO, PROJE_KODU, YEDEK5, DEGER, VARDIYA "
                   u"FROM TBLGUNDEVAM ORDER BY TARIH"),
              "01|1001|14|2025|1|1|5|99999999|1|4|GECE 01|1001|15|2025|1|1|5|99999999|1|3|GECE");
    KeepPicture(form, "210");

    enter(u"14012025", u"9", u"1");  // employee 1001 has no such line
    EXPECT_EQ(form.ActiveControl(), form.SiraNo);
    Press("F6");
    User.Box(mrOk);
    enter(u"14012024", u"5", u"1");
    EXPECT_EQ(LastMessage(), "Tarih açık ayın içinde olmalıdır!");
    // With this setting on, F5 stores the entry of 2024 that was just refused and is still in the
    // form, hence one row for 2024 beside the two of 2025.
    TurnOnSetting(u"GUNDEVAMSILINMESIN"_s);
    Press("F5");
    EXPECT_EQ(Read(u"SELECT YIL, COUNT(*) FROM TBLGUNDEVAM GROUP BY YIL ORDER BY YIL"), "2024|1 2025|2");
}

TEST_F(Attendance, ClerkEntersOnlyDaysWithinHisPermittedDates) {
    // The permitted date is inclusive: the 15th itself is stored, while the 14th is refused and
    // leaves the table as it was.
    Allow(210, {.view = u'E', .insert = u'E', .edit = u'E'}, EncodeDate(2025, 1, 15));
    auto& form = Open<TGunDevamFrm>(210);
    form.Tarih->SetFocus();
    Fill({u"15012025", u"1001", u"", u"5", u"GENEL", u"", u"3", u""});
    EXPECT_EQ(Read(u"SELECT DAY(TARIH) FROM TBLGUNDEVAM"), "15");
    User.Box(mrOk);
    form.Tarih->SetFocus();
    Fill({u"14012025", u"1001", u"", u"5", u"GENEL", u"", u"2", u""});
    EXPECT_THAT(LastMessage(), testing::HasSubstr("Bu tarihte işlem yapma yetkiniz yok"));
    EXPECT_EQ(Read(u"SELECT DAY(TARIH) FROM TBLGUNDEVAM"), "15");
    Press("F6");
}

// Needs direct connections, since recorded ones all lead to the payroll's own database.
class AttendanceWithBooks : public Attendance {
protected:
    AttendanceWithBooks() : Attendance(Direct) {}
};

TEST_F(AttendanceWithBooks, ProjectIsPickedFromAccountingAndIsPartOfTheKey) {
    CompanyDatabase books(CreateSampleBooks);
    books.Driver().Execute(u"INSERT INTO TBLPROJE (PROJE_KODU) VALUES ('A'), ('B')"_s);
    UseSampleBooks(Driver(), books.FileName());
    // The parameters have to be read again after the sample books are set up, so that the program
    // works with the new settings.
    MirMainForm->ReadParametersAgain();
    Company->SetProje_Uygulamasi(u'E');
    auto& form = Open<TGunDevamFrm>(210);
    // Both rounds use the same day, employee, item and detail code and differ in the project
    // alone, so two stored rows prove that it belongs to the key. The second round repeats the
    // pick with the ZELOPENX parameter present.
    for (const bool byServer : {false, true}) {
        if (byServer) Company->PrgParam()->AddPrgItem(u"ENTEGRASYON"_s, u"ZELOPENX"_s, {});
        form.Tarih->SetFocus();
        Fill({u"14012025", u"1001", u"", u"5", u"GENEL"});
        // The picking has to be queued before the click on ProjeReh, which opens the list.
        User.Form([&](TForm&) {
            Type(byServer ? u"B"_s : u"A"_s);
            Press("Return");
        });
        form.ProjeReh->Click();
        form.deger->SetFocus();
        Type(byServer ? u"3"_s : u"2"_s);
        Press("F5");
    }
    EXPECT_EQ(Read(u"SELECT PROJE_KODU, DEGER FROM TBLGUNDEVAM ORDER BY 1"), "A|2 B|3");
    // Only project B is summed: 3 at 280 each is 840. With the 2 of project A it would be 5 and
    // 1400.
    TransferToLines([](TGunDev2Pntjfrm& run) { run.ProjeKodu->SetText(u"B"_s); });
    EXPECT_EQ(Line(u"1001", Overtime), "3|840|0");
}

TEST_F(Attendance, OptionsRestrictWhichValuesAreSummed) {
    AddAttendance(u"1001", Overtime, 2, 1);
    AddAttendance(u"1001", Overtime, 3, 1, AttendanceValue, u"URETIM");
    AddAttendance(u"1001", Overtime, 20, 0.5);
    AddAttendance(u"1001", Overtime, 21, 7, AttendanceRatio);
    AddAttendance(u"1001", {1, 9}, 2, 1);
    // Sets the line in all workplaces of the employee, so that the check on workplace 02 below can
    // show that the transfer leaves it at 99.
    Write(u"UPDATE TBLPUANTAJ SET DEGER = 99 WHERE SICILNO = '1001' AND TIP = 1 AND SIRA_NO = 5");
    TransferToLines();
    // Line gives value, amount and net. The values 1 + 1 + 0.5 make 2.5, and 2.5 * 280 is 700; the
    // 7 on the 21st is a ratio and doesn't count.
    EXPECT_EQ(Line(u"1001", Overtime), "2.5|700|0");
    EXPECT_THAT(LastMessage(),
                HasSubstr("Personel 1001: Kazanç Sıra No : 9 kalemi personelin puantajında yok; yazılmadı."));
    EXPECT_EQ(Line(u"1001", Overtime, u"02"_s), "99|0|0");
    // Without the URETIM row, 1 + 0.5 = 1.5 remain, which gives 420.
    TransferToLines([](TGunDev2Pntjfrm& form) { form.DetayKod->SetText(u"GENEL"_s); });
    EXPECT_EQ(Line(u"1001", Overtime), "1.5|420|0");
    // The 20th now falls outside, but the URETIM row counts again because the former filter isn't
    // carried over: 1 + 1 = 2.
    TransferToLines([](TGunDev2Pntjfrm& form) { form.Tarih__2->SetText(u"10.01.2025"_s); });
    EXPECT_EQ(Line(u"1001", Overtime), "2|560|0");
    // Starting from employee 1002 passes over 1001, whose line keeps 2; a transfer that included
    // her would have made it 2.5.
    TransferToLines([](TGunDev2Pntjfrm& form) { form.sicilno1->SetText(u"1002"_s); });
    EXPECT_EQ(Line(u"1001", Overtime), "2|560|0");

    auto& form = Open<TGunDev2Pntjfrm>(211);
    // There is no month 13, so the form must return to this field and write nothing.
    form.Tarih__2->SetText(u"10.13.2025"_s);
    ClickOn(*form.RaporBtn1);
    EXPECT_EQ(form.ActiveControl(), form.Tarih__2);
    EXPECT_EQ(Line(u"1001", Overtime), "2|560|0");
}

// Employee 1003 has a net wage, but the 150 that she gets for each piece is gross.
TEST_F(Attendance, NewValueDropsNetOfFormerValue) {
    constexpr ItemKey pieces{1, 6};
    Write(u"UPDATE TBLHESAPDET SET ISCI = 150, MEMUR = 150 WHERE TIP = 1 AND SIRA_NO = 6");
    // Both lines start with a value, an amount and a net that belong to 10 units. The transfer
    // brings 20, so the amounts are found anew from the rates, 20 * 280 = 5600 and 20 * 150 =
    // 3000, and the old net must go.
    Write(u"UPDATE TBLPUANTAJ SET DEGER = 10, TUTAR = 3900, NETI = 2800 WHERE TIP = 1 AND SIRA_NO IN (5, 6)");
    AddAttendance(u"1001", Overtime, 2, 20);
    AddAttendance(u"1003", pieces, 2, 20);
    TransferToLines();
    EXPECT_EQ(Line(u"1001", Overtime), "20|5600|0");
    EXPECT_EQ(Line(u"1003", pieces), "20|3000|0");
}

// Employee 1001 gets 0.71491 net of each lira. As long as the value of a line stays the same, the line keeps the gross
// that was found for its net.
TEST_F(Attendance, SameValueKeepsItsGrossAndFormulaIsCalculated) {
    Write(u"UPDATE TBLHESAPDET SET CARPAN = 'X', TUTARSCRIPT = 'RESULT = 4500' WHERE TIP = 2 AND SIRA_NO = 5");
    Write(u"UPDATE TBLHESAPDET SET IYEDEK2 = 1 WHERE TIP = 2 AND SIRA_NO = 1");
    Write(u"UPDATE TBLPUANTAJ SET DEGER = 25, TUTAR = 5245.42, NETI = 3750 WHERE TIP = 2 AND SIRA_NO = 1");
    Write(u"UPDATE TBLPUANTAJ SET DEGER = 10, TUTAR = 3916.58, NETI = 2800 WHERE TIP = 1 AND SIRA_NO = 5");
    // The sums for meals and overtime equal the values already on the lines, 25 and 10, which is
    // the condition for keeping their amounts.
    AddAttendance(u"1001", Meals, 2, 25);
    AddAttendance(u"1001", Overtime, 2, 10);
    AddAttendance(u"1001", Bonus, 2, 1);
    TransferToLines();
    EXPECT_EQ(Line(u"1001", Meals), "25|5245.42|3750");
    // Calculated anew from the rate of 280, the line would read 10|2800|0.
    EXPECT_EQ(Line(u"1001", Overtime), "10|3916.58|2800");
    // The amount comes from the script set above, not from a rate.
    EXPECT_EQ(Line(u"1001", Bonus), "1|4500|0");
}

TEST_F(Attendance, DaysOfClosedPartAreSummedAgainOnlyIfClerkAgrees) {
    AddAttendance(u"1001", Overtime, 2, 3);
    AddAttendance(u"1001", Overtime, 20, 2);
    TransferToLines();
    // From here on the line starts at 0, and a transfer that reaches back into the closed part
    // raises a question.
    ClosePart();
    const auto make = [&](TModalResult answer) {
        User.Box(answer);
        TransferToLines();
    };
    auto& form = Open<TGunDev2Pntjfrm>(211);
    // Answering no writes nothing and puts the focus on the start date, so that the clerk can
    // change it.
    User.Box(mrNo);
    ClickOn(*form.RaporBtn1);
    EXPECT_EQ(form.ActiveControl(), form.Tarih__1);
    EXPECT_EQ(Line(u"1001", Overtime), "0|0|0");
    // Starting after the closed part needs no answer: only the 2 of the 20th are summed, 560.
    // Agreeing, further below, brings back the 3 of the 2nd as well, 5 in total.
    form.Tarih__1->SetText(u"16.01.2025"_s);
    Confirm(*form.RaporBtn1);
    EXPECT_EQ(Line(u"1001", Overtime), "2|560|0");
    make(mrYes);
    EXPECT_EQ(Line(u"1001", Overtime), "5|1400|0");
}

TEST_F(Attendance, NetWageIsPaidForDaysWorked) {
    // Leaves earnings only, with each net in proportion to its days at 35000 for 30 days.
    Write(u"DELETE FROM TBLPUANTAJ WHERE SICILNO = '1003' AND TIP > 1");
    Write(u"UPDATE TBLPUANTAJ SET NETI = DEGER * 35000 / 30 WHERE SICILNO = '1003'");
    AddAttendance(u"1003", NormalDays, 2, 20);
    AddAttendance(u"1003", {1, 3}, 2, 0);
    TransferToLines();
    // The transfer writes 20 normal days and 0 for item 3; the other 4 days are on lines it
    // doesn't touch. 35000 / 30 * 24 is 28000, which the stored nets must also add up to.
    EXPECT_NEAR(CalculatePay(u"1003").net_ucret, 35000.0 / 30 * 24, 0.001);
    EXPECT_EQ(Read(u"SELECT ROUND(SUM(NETI), 2) FROM TBLPUANTAJ WHERE ISYERI = '01' AND SICILNO = '1003'"), "28000");
}

TEST_F(Attendance, RatiosDivideDaysOfOneTypeAmongLines) {
    // Two earnings, and an allowance that has the same number as one of them.
    const ItemKey items[] = {NormalDays, Overtime, Bonus};
    // Gives overtime and the bonus the same day settings, so that their days are shared out
    // together with the normal days.
    Write(u"UPDATE TBLHESAPDET SET SSK_GUN = 'N', CARPAN = 'G' WHERE SIRA_NO = 5 AND TIP < 3");
    const struct {
        double lastDays, ratios[3];
        const char* expected;
    } cases[] = {
        {10, {2, 1, 0}, "20|2000|0 10|1000|0 0|0|0"},
        {11, {1, 1, 1}, "10|967.74|0 10|967.74|0 11|1064.52|0"},
        {10, {0.1, 0.1, 0.1}, "10|1000|0 10|1000|0 10|1000|0"},
        {12, {0, 0, 0}, "10|1000|0 10|1000|0 12|1000|0"},
    };
    for (const auto& [lastDays, ratios, expected] : cases) {
        // Ratios of the former case would otherwise be added to the new ones.
        Write(u"DELETE FROM TBLGUNDEVAM");
        for (int i = 0; i < 3; ++i) {
            Change(LineUpdate(CompanyMonth::Current().Employee(u"1001"_s), items[i],
                              LineAmounts{i == 2 ? lastDays : 10, 1000}));
            AddAttendance(u"1001", items[i], 2, ratios[i], AttendanceRatio);
        }
        TransferToLines([](TGunDev2Pntjfrm& form) { form.OranlaraGoreDagitChk->SetChecked(true); });
        EXPECT_EQ(Line(u"1001", items[0]) + " " + Line(u"1001", items[1]) + " " + Line(u"1001", items[2]), expected);
        // This item has no ratio, so its days stay out of the division.
        EXPECT_EQ(Line(u"1001", {1, 2}), "4|5600|0");
    }
    // The ratios left from the last case are 0, so the whole share falls to an item without a
    // line, and the form must report it.
    AddAttendance(u"1001", {1, 9}, 2, 1, AttendanceRatio);
    TransferToLines([](TGunDev2Pntjfrm& form) { form.OranlaraGoreDagitChk->SetChecked(true); });
    EXPECT_THAT(LastMessage(), HasSubstr("Personel 1001: Kazanç Sıra No : 9 için gün yazılmadı"));
}

TEST_F(Attendance, DailyWageFollowsWorkingDaysOfMonth) {
    TurnOnSetting(u"AYCALGUN"_s);
    MirMainForm->ReadParametersAgain();
    auto& form = Open<TfrmAylikCalGun>(232);
    form.dbnumCalGun->SetFocus();
    // A month of 0 working days is answered with a message; the text is then selected so that
    // 26,25 replaces it.
    User.Box(mrOk);
    Fill({u"0"});
    form.dbnumCalGun->SelectAll();
    Fill({u"26,25"});
    EXPECT_EQ(Read(u"SELECT * FROM AYCALGUN"), "01|2025|1|26.25");
    Press("F8");  // a second row for the month is refused
    EXPECT_EQ(form.dbnumCalGun->Text(), u"26,25");
    AddAttendance(u"1001", NormalDays, 2, 10);
    TransferToLines();
    // 10 days at 1600 are 16000, since 1600 * 26.25 is a monthly wage of 42000. Divided by 30
    // days, the same wage would give 1400 a day.
    EXPECT_EQ(Line(u"1001", NormalDays), "10|16000|0");
}

}  // namespace
