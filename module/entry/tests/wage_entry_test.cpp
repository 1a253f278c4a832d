/*
 * Drives the wage entry program through typed keys and clicks, as a user would, and checks both
 * the screen and the rows that a save leaves in the database. Helpers type an employee number and
 * leave the field, overtype a wage, or settle a net in the dialog; F5 then saves and F6 discards.
 * Message boxes and dialogs are answered from a queue, so an answer has to be queued before the
 * key or click that needs it. The fixture works on one employee and collects outgoing notices,
 * while the later tests build their own desktop and follow a wage into the paid month, the month
 * transfer and other windows.
 */
#include <gmock/gmock.h>

#include "framework/database/new_company.h"
#include "framework/messaging/eposta.h"
#include "module/entry/net_ucr_frm.h"
#include "module/entry/puan_bil_form.h"
#include "module/entry/zuvu_ucret_frm.h"
#include "module/period/month_transfer.h"
#include "module/period/period_pointer.h"
#include "module/records/mir_sabit_form.h"
#include "module/shell/table_editor_parts.h"
#include "module/utilities/personel_devir.h"
#include "platform/controls/page_control.h"
#include "platform/controls/menu.h"
#include "tests/support/payroll_desktop.h"

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// The text goes in by keyboard and not through a setter, so the form sees the same focus changes
// and edits as with a user. Ctrl+A selects the old text first; without it the new text would be
// added to the old.
void Overtype(TWinControl& field, const QString& text) {
    field.SetFocus();
    Press("Ctrl+A");
    Type(text);
}

// Typing the number alone shows nothing yet. Leaving the field with Tab is what makes the form
// read the employee.
void Show(TZuvuUcretFrm& form, const QString& number) {
    Overtype(*form.sicil_no, number);
    Press("Tab");
}

// The handler is queued before the button is clicked, because the dialog opens during the click
// and would otherwise find no answer. It captures by reference, which holds since the dialog is
// finished before this function returns.
void AgreeOnNet(Answers& user, TZuvuUcretFrm& form, const QString& net) {
    user.Form([&](TForm& opened) {
        auto& dialog = dynamic_cast<TNetUcrFrm&>(opened);
        // The box is clicked only when it is clear, since a click on a ticked box would switch the
        // net agreement off again.
        if (!dialog.nettenanlas->Checked()) ClickOn(*dialog.nettenanlas);
        EXPECT_EQ(dialog.brut->Text().section(u',', 1).size(), 2) << "The wage is seen to the kuruş.";
        Overtype(*dialog.net, net);
        KeepPicture(dialog, "program_206_net");
        dialog.Close();  // while the focus is still in the edit
    });
    form.Netucret->Click();
    Settle();
}

// Employee 1001 earns 30,000 in January 2023, after seven years of service.
class WageEntry : public testing::Test, protected PayrollDesktop {
protected:
    WageEntry() : PayrollDesktop([](SqlDriver& driver) { CreateTestCompany(driver); }, Recorded) {
        Change(u"UPDATE TBLHESAPDET SET CARPAN = 'U'"_s);
        // The notice reaches its recipient in two steps: this row names user 77 for the operation,
        // and the next one gives that user's address.
        Change(u"INSERT INTO KULEMAIL (ISLEMTIPI, EMAILKULID) VALUES ('D', '77')"_s);
        Change(u"INSERT INTO TBLKULLANP (ISYERI, KULLANICI_NO, EMAIL) VALUES ('01', 77, 'ik@ornek.example')"_s);
        Company->SetZelvar_User(77);
        Company->SetEPosta_Uygulamasi(u'E');
        mailer_.Export<EPostaGonderExport>(
            "EPostaGonder", [this](DataGlobal, bool, bool, QString, QString, QString to, QString, QString subject,
                                   QString, QString body, int) {
                Mails.push_back((to + u'|' + subject + u'|' + body).toStdString());
                return true;
            });
    }

    TZuvuUcretFrm& OpenWagesOfEmployee1001() {
        auto& form = Open<TZuvuUcretFrm>(206);
        Show(form, u"1001"_s);
        return form;
    }
    // Neither this query nor the one for the lines filters by employee, so they suit only data
    // with a single employee-month. A row reads as kind and wage, such as A|30000.
    QStringList Month() { return Rows(u"SELECT UCRET_NEVI, UCRETI FROM TBLSICILAY"_s); }
    QStringList Lines() { return Rows(u"SELECT DEGER, TUTAR FROM TBLPUANTAJ"_s); }

    std::vector<std::string> Mails;

private:
    // Declared after Mails and therefore destroyed before it, so the exported function can't
    // outlive the list it appends to.
    OfferedLibrary mailer_{u"Mervost.DLL"_s};
};

}  // namespace

// Changes a monthly wage of 30,000 to 200 an hour. The pay line must then hold 225 hours, which is
// 30 days of 7.5 hours, and 225 x 200 = 45,000.
TEST_F(WageEntry, NewWageUpdatesLinesListAndNotice) {
    auto& form = OpenWagesOfEmployee1001();
    EXPECT_TRUE(form.UCRET_NEVI->ContainsControl(form.ActiveControl()));
    ClickOn(*form.UCRET_NEVI->Button(2));
    Change(u"UPDATE TBLSICIL SET ADI = 'ŞÜKRAN'"_s);  // a colleague changes the name meanwhile
    Overtype(*form.UCRETI, u"200"_s);
    Press("F5");
    // The form still holds the name it read earlier. The save must not write that old name over
    // the colleague's change.
    EXPECT_THAT(Rows(u"SELECT ADI FROM TBLSICIL"_s), ElementsAre(u"ŞÜKRAN"_s));
    EXPECT_THAT(Month(), ElementsAre(u"S|200"_s));
    EXPECT_THAT(Lines(), ElementsAre(u"225|45000"_s));
    // With an employee-month present, the new wage goes there and the wage on the card stays as it
    // was.
    EXPECT_THAT(Rows(u"SELECT SICUCRETI FROM TBLSICIL"_s), ElementsAre(u"30000"_s));
    EXPECT_EQ(form.HRIntGrid_1->Cells(6, 1), u"Saatlik");
    EXPECT_EQ(form.HRIntGrid_1->Cells(7, 1), u"200,00");
    // The notice carries the old wage, the new wage and the period. Its name is the one read when
    // the employee was shown, not the one changed meanwhile.
    EXPECT_THAT(Mails, ElementsAre(AllOf(HasSubstr("ik@ornek.example|Personel Ücret Girişi"), HasSubstr("30.000,00"),
                                         HasSubstr("200,00"), HasSubstr("ŞÜKRÜ D'IŞIK"), HasSubstr("2023 / 1"))));
    EXPECT_EQ(form.ActiveControl(), form.sicil_no);
}

TEST_F(WageEntry, FormulaOnTheWageIsRecalculatedAfterEachRaise) {
    // A formula item needs three rows: its definition with the script, the employee's own line for
    // it, and its name. The stored wage starts at 0, so a correct share can come only from the
    // wage that is typed.
    Change(
        u"INSERT INTO TBLHESAPDET (ISYERI, HESAPKODU, YIL, AY, AYICI, TIP, SIRA_NO, CARPAN, TUTARSCRIPT) SELECT "
        "ISYERI, HESAPKODU, YIL, AY, AYICI, 2, 5, 'X', 'RESULT = Ucreti / 10' FROM TBLHESAPDET; INSERT INTO TBLPUANTAJ "
        "(ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO) SELECT ISYERI, SICILNO, YIL, AY, AYICI, 2, 5 FROM TBLPUANTAJ; "
        "INSERT INTO KYKM_AD (TIP, SIRA_NO, KYKM_ADI) VALUES (2, 5, 'PRİM'); UPDATE TBLSICILAY SET UCRETI = 0"_s);
    auto& form = OpenWagesOfEmployee1001();
    // Two raises in a row show that the formula is run again with the new wage: 40,000 / 10 =
    // 4,000 and then 50,000 / 10 = 5,000. After a save the employee has to be shown again before
    // the next entry.
    for (const auto& [wage, share] : {std::pair{u"40000"_s, u"4000"_s}, {u"50000"_s, u"5000"_s}}) {
        Show(form, u"1001"_s);
        Overtype(*form.UCRETI, wage);
        Press("F5");
        EXPECT_THAT(Rows(u"SELECT TUTAR FROM TBLPUANTAJ WHERE TIP = 2"_s), ElementsAre(share));
    }
}

TEST_F(WageEntry, OnlyTheWageAndItsKindRecalculateLines) {
    // An amount of 1 marks the line. A recalculation would replace it with 30,000, so finding 1
    // after the save proves that the line was left alone.
    Change(u"UPDATE TBLPUANTAJ SET TUTAR = 1"_s);
    auto& form = OpenWagesOfEmployee1001();
    Overtype(*form.DOVIZ_MAAS, u"900"_s);
    Press("F5");
    EXPECT_THAT(Rows(u"SELECT DOVIZ_MAAS FROM TBLSICILAY"_s), ElementsAre(u"900"_s));
    EXPECT_THAT(Lines(), ElementsAre(u"30|1"_s));
    // A notice still goes out, although nothing was recalculated.
    EXPECT_EQ(Mails.size(), 1u);
}

// Without an employee-month the form works on the card's own wage fields. The agreed net is kept
// there, the gross stays at 30,000 because it can't be derived, and typing 31,000 afterwards
// leaves the net agreement in force. No employee-month is created and no notice is sent.
TEST_F(WageEntry, WageWithoutEmployeeMonthIsStoredOnTheCard) {
    Change(u"DELETE FROM TBLSICILAY"_s);
    auto& form = OpenWagesOfEmployee1001();
    User.Box(mrOk);  // no gross can be calculated without an employee-month
    AgreeOnNet(User, form, u"25000"_s);
    EXPECT_EQ(form.SICUCRETI->AsFloat(), 30000);
    Overtype(*form.SICUCRETI, u"31000"_s);
    Press("F5");
    EXPECT_THAT(Rows(u"SELECT SICUCRETI, SICNETI, SICNETTENGIT FROM TBLSICIL"_s), ElementsAre(u"31000|25000|E"_s));
    EXPECT_THAT(Month(), IsEmpty());
    EXPECT_THAT(Mails, IsEmpty());
}

TEST_F(WageEntry, FailedLineCalculationKeepsOldWageAndSendsNoNotice) {
    auto& form = OpenWagesOfEmployee1001();
    Overtype(*form.UCRETI, u"40000"_s);
    // The failure is set up after the employee has been read and the wage typed, so that it hits
    // the calculation of the lines during the save and not the opening of the form.
    Break(u"TUTARHESAPLA"_s);
    User.Box(mrOk);
    Press("F5");
    // The wage and its lines are saved together or not at all: when the lines fail, the stored
    // month is still A|30000.
    EXPECT_THAT(Month(), ElementsAre(u"A|30000"_s));
    EXPECT_THAT(Mails, IsEmpty());
    EXPECT_EQ(form.UCRETI->AsFloat(), 40000);
    // The typed 40,000 stays in the form as an unsaved edit, so the user can try again. F6 gives
    // it up and brings back the stored 30,000.
    EXPECT_TRUE(form.SicilayQ->AnyFieldEdited());
    Press("F6");
    EXPECT_EQ(form.UCRETI->AsFloat(), 30000);
}

TEST_F(WageEntry, ScaleProtectionRefusesForbiddenWage) {
    struct Case {
        QString grouping, step, typed, refusal;
    };
    // Each step lists years, wage, net agreement, currency and protection. With K a wage above the
    // step is refused, with B one below it, with E any other, and with H none. The steps for 5 and
    // 7 years bind employee 1001, who has seven, but the step for 8 doesn't. With a net agreement
    // the stored net of 15,000 is compared and not the typed gross, so 21,000 passes a net step of
    // 15,000, while 21,500 fails a net step of 21,500.
    const Case cases[] = {
        {u"G"_s, u"5, 20000, 'H', 0, 'K'"_s, u"21000"_s, u"büyük"_s},
        {u"G"_s, u"5, 20000, 'H', 0, 'K'"_s, u"19000"_s, {}},
        {u"G"_s, u"7, 20000, 'H', 0, 'B'"_s, u"19999,99"_s, u"küçük"_s},
        {u"G"_s, u"0, 20000, 'H', 0, 'E'"_s, u"20000"_s, {}},
        {u"G"_s, u"0, 18000 * (1 + (10 / 100.0)), 'H', 0, 'E'"_s, u"19800"_s, {}},  // raised by 10 %
        {u"G"_s, u"0, 15000, 'E', 0, 'E'"_s, u"21000"_s, {}},                       // 1001's net is 15,000
        {u"G"_s, u"0, 21500, 'E', 0, 'E'"_s, u"21500"_s, u"farklı"_s},
        {u"G"_s, u"0, 1000, 'H', 1, 'B'"_s, u"22000"_s, u"küçük"_s},  // 1001 has no wage in that currency
        {u"G"_s, u"8, 20000, 'H', 0, 'E'"_s, u"23000"_s, {}},
        {u"G"_s, u"0, 20000, 'H', 0, 'H'"_s, u"24000"_s, {}},
        {u"H"_s, u"0, 20000, 'H', 0, 'E'"_s, u"25000"_s, {}},
    };
    Change(u"UPDATE TBLSICIL SET GRUP = 'A'"_s);
    Change(u"UPDATE TBLSICILAY SET NETI = 15000"_s);
    for (const Case& c : cases) {
        SCOPED_TRACE((c.step + u" "_s + c.typed).toStdString());
        // Each case must meet exactly one step, so the step of the case before is removed.
        Change(u"DELETE FROM UCRETSKALA"_s);
        Change(
            Sql(u"INSERT INTO UCRETSKALA (ISYERI, KOD, YIL, AY, YILSAY, UCRET, NETANLASMA, DOVIZTIPI, KORU) "
                "VALUES ('01', 'A', 2023, 1, %1)",
                Raw(c.step)));
        Change(Sql(u"UPDATE TBLKODPRM SET UCRETSCALEKOD = %1", c.grouping));
        // The grouping was changed directly in the database, so the program has to read its
        // parameters again before the form is opened.
        MirMainForm->ReadParametersAgain();
        // Accepted cases change the stored wage, so the value that a refusal must preserve is read
        // anew. After 19,000 was accepted, the refused 19,999.99 has to leave A|19000.
        const QStringList before = Month();
        auto& form = OpenWagesOfEmployee1001();
        Overtype(*form.UCRETI, c.typed);
        // An answer is queued only where a refusal is expected, because an accepted wage is saved
        // without a message.
        if (!c.refusal.isEmpty()) User.Box(mrOk);
        Press("F5");
        EXPECT_EQ(Month(), c.refusal.isEmpty() ? QStringList(u"A|"_s + c.typed) : before);
        if (!c.refusal.isEmpty())
            EXPECT_EQ(User.Shown.last(), u"Ücret izin verilenden %1.Kayıt yapılmayacak."_s.arg(c.refusal));
        // F6 drops the input that a refusal leaves in the form, so that Escape can close it and
        // the next case starts from stored data.
        Press("F6");
        Press("Escape");
    }
}

// A gross typed by the user overrides a net agreement. The first part ticks the agreement without
// settling a net, and the second settles 45,000 and then types 70,000. Both are saved with H, and
// the lines pay the typed gross. The old net of 45,000 stays stored but no longer counts.
TEST_F(WageEntry, TypedGrossWageIsPaidAndEndsTheNetAgreement) {
    auto& form = Open<TZuvuUcretFrm>(206);
    Show(form, u"1001"_s);
    ClickOn(*form.NETTENGIT);
    Overtype(*form.UCRETI, u"40000"_s);
    Press("F5");
    EXPECT_THAT(Lines(), ElementsAre(u"30|40000"_s));
    EXPECT_THAT(Rows(u"SELECT NETTENGIT FROM TBLSICILAY"_s), ElementsAre(u"H"_s)) << "no net was agreed yet";
    AgreeOnNet(User, form, u"45000"_s);
    Press("F5");
    Show(form, u"1001"_s);
    Overtype(*form.UCRETI, u"70000"_s);
    Press("F5");
    EXPECT_THAT(Rows(u"SELECT NETTENGIT, NETI, UCRETI FROM TBLSICILAY"_s), ElementsAre(u"H|45000|70000"_s));
    EXPECT_THAT(Lines(), ElementsAre(u"30|70000"_s));
}

// The rows disappear while the form is open and has already shown the employee. Showing 1001 again
// must read the database, and the focus stays in the number because there is nobody to edit.
TEST_F(WageEntry, DeletedCardIsNoLongerFound) {
    auto& form = OpenWagesOfEmployee1001();
    Change(u"DELETE FROM TBLSICIL"_s);
    Change(u"DELETE FROM TBLSICILAY"_s);
    Show(form, u"1001"_s);
    EXPECT_TRUE(form.sicil_no->Focused());
}

// The minimum of 10,008 is a monthly amount. A day is 10,008 / 30 = 333.60 and an hour 10,008 /
// 225 = 44.48. A wage already entered, such as 500, is not replaced.
TEST_F(WageEntry, AMinimumWageEarnerWithoutAWageIsOfferedTheMinimumWage) {
    const struct {
        QString kind, entered, proposed;
    } cases[] = {{u"A"_s, u"0"_s, u"10008"_s},
                 {u"G"_s, u"0"_s, u"333.6"_s},
                 {u"S"_s, u"0"_s, u"44.48"_s},
                 {u"G"_s, u"500"_s, u"500"_s}};
    Change(u"UPDATE TBLGLOB SET ASG_UCRET = 10008"_s);
    for (const auto& c : cases) {
        // The mark is reset to H in each round, so that the click below always sets it and never
        // clears it.
        Change(
            Sql(u"UPDATE TBLSICILAY SET UCRET_NEVI = %1, UCRETI = %2, ASGARI_UCRETLI = 'H'", c.kind, Raw(c.entered)));
        auto& form = OpenWagesOfEmployee1001();
        ClickOn(*form.ASGARI_UCRETLI);
        Press("F5");
        EXPECT_THAT(Month(), ElementsAre(c.kind + u'|' + c.proposed));
        form.Close();
    }
}

// As long as the wage is a proposal, changing its kind converts it. Once the user has typed 500
// the proposal is over, and a change of kind leaves the number alone.
TEST_F(WageEntry, ProposedMinimumWageFollowsWageKindButTypedWageStays) {
    Change(u"UPDATE TBLGLOB SET ASG_UCRET = 10008"_s);
    Change(u"UPDATE TBLSICILAY SET UCRETI = 0"_s);
    auto& form = OpenWagesOfEmployee1001();
    ClickOn(*form.ASGARI_UCRETLI);
    EXPECT_EQ(form.UCRETI->AsFloat(), 10008);
    ClickOn(*form.UCRET_NEVI->Button(2));
    EXPECT_EQ(form.UCRETI->AsFloat(), 44.48);
    ClickOn(*form.UCRET_NEVI->Button(1));
    EXPECT_EQ(form.UCRETI->AsFloat(), 333.6);
    Overtype(*form.UCRETI, u"500"_s);
    ClickOn(*form.UCRET_NEVI->Button(2));
    Press("F5");
    EXPECT_THAT(Month(), ElementsAre(u"S|500"_s));
}

TEST_F(WageEntry, StoredMinimumWageFollowsWageKindButOtherWagesStay) {
    // `stored` is put into the UPDATE as it stands and so sets both the wage and the mark.
    // Conversion needs both to fit: 10,009 isn't the minimum wage, and 10,008 without the mark is
    // an ordinary wage that happens to equal it.
    const struct {
        QString stored, hourly;
    } cases[] = {{u"10008, ASGARI_UCRETLI = 'E'"_s, u"44.48"_s},
                 {u"10009, ASGARI_UCRETLI = 'E'"_s, u"10009"_s},
                 {u"10008, ASGARI_UCRETLI = 'H'"_s, u"10008"_s}};
    Change(u"UPDATE TBLGLOB SET ASG_UCRET = 10008"_s);
    for (const auto& c : cases) {
        Change(u"UPDATE TBLSICILAY SET UCRET_NEVI = 'A', UCRETI = "_s + c.stored);
        auto& form = OpenWagesOfEmployee1001();
        ClickOn(*form.UCRET_NEVI->Button(2));
        Press("F5");
        EXPECT_THAT(Month(), ElementsAre(u"S|"_s + c.hourly)) << c.stored.toStdString();
        form.Close();
    }
}

TEST_F(WageEntry, NetAgreementIsRefusedForEmployeeWhoHasLeft) {
    // The last day of work is the day before the period of January 2023 begins.
    Change(u"UPDATE TBLSICIL SET CIKISTAR = '2022-12-31'"_s);
    auto& form = OpenWagesOfEmployee1001();
    User.Box(mrOk);
    // The button is clicked directly and not through AgreeOnNet, because the dialog must not open.
    // The refusal is to be the only thing shown.
    form.Netucret->Click();
    Settle();
    EXPECT_THAT(User.Shown, ElementsAre(GetIdText(1300)));
}

// Deductions are 15 % premiums, 15 % income tax less 3,315.70, and 7.59 ‰ stamp tax less 197.38.
TEST(FirstWages, NewCompanyPaysEachWageKindWithoutTypedAmounts) {
    PayrollDesktop desktop([](SqlDriver& driver) {
        CreateCompany(driver, {.code = u"01"_s, .title = u"YENİ A.Ş."_s, .year = 2025, .month = 1});
    });
    auto& card = desktop.Open<TMirSabitForm>(22);
    // The cards get a number and a name but no amounts. The surname is typed without choosing its
    // field, because Tab has already moved the focus there.
    for (const QString& number : {u"1"_s, u"2"_s, u"3"_s, u"4"_s}) {
        Overtype(*card.sicil_no, number);
        Press("Tab");
        Overtype(*card.adi, u"AYŞE"_s);
        Press("Tab");
        Type(u"IŞIK"_s);
        Press("F5");
    }
    Press("Escape");

    auto& wages = desktop.Open<TZuvuUcretFrm>(206);
    Show(wages, u"1"_s);
    Overtype(*wages.UCRETI, u"26005,50"_s);
    Press("F5");
    Show(wages, u"2"_s);
    ClickOn(*wages.UCRET_NEVI->Button(2));
    Overtype(*wages.UCRETI, u"200"_s);
    Press("F5");
    Show(wages, u"3"_s);
    AgreeOnNet(desktop.User, wages, u"35000"_s);
    Press("F5");
    Show(wages, u"4"_s);  // employee 4 gets a net per day, and this wage kind is not stored yet
    ClickOn(*wages.UCRET_NEVI->Button(1));
    ClickOn(*wages.NETTENGIT);
    AgreeOnNet(desktop.User, wages, u"1200"_s);
    Press("F5");
    KeepPicture(wages, "program_206");
    Press("Escape");

    auto& month = desktop.Open<TPuanBilForm>(24);
    QStringList paid;
    for (const QString& number : {u"1"_s, u"2"_s, u"3"_s, u"4"_s}) {
        Overtype(*month.SicNo, number);
        Press("Tab");
        paid.append(month.odenecek->Text());
    }
    // The first gross pays no tax: 26,005.50 x 0.85 is 22,104.67, and 15 % of that is just covered
    // by the 3,315.70. The second is 225 x 200 = 45,000, less 6,750 premiums, 2,421.80 income tax
    // and 144.17 stamp tax. For the fourth, 30 x 1,200 = 36,000, and the tolerance below is half
    // of a 21 cent step.
    EXPECT_THAT(paid.first(3), ElementsAre(u"22.104,67"_s, u"35.684,03"_s, u"35.000,00"_s));
    // One cent more gross a day is 21 cents more net in the month, so 36,000 is only met approximately.
    EXPECT_NEAR(month.odenecek->AsFloat(), 36000, 0.11);
}

// One day of a monthly wage of 30,000.10 is 1,000.00333. Rounded one by one, 25 days, 4 days and 1 day are 25,000.08,
// 4,000.01 and 1,000.00: a cent less than the wage.
TEST(FirstWages, AMonthlyWageIsPaidToTheCentHoweverItsDaysAreSplit) {
    PayrollDesktop desktop([](SqlDriver& driver) {
        CreateCompany(driver, {.code = u"01"_s, .title = u"YENİ A.Ş."_s, .year = 2025, .month = 1});
    });
    auto& card = desktop.Open<TMirSabitForm>(22);
    Overtype(*card.sicil_no, u"1"_s);
    Press("Tab");
    Overtype(*card.adi, u"AYŞE"_s);
    Press("Tab");
    Type(u"IŞIK"_s);
    Press("F5");
    Press("Escape");
    // The sum is rounded to cents so that binary fractions don't disturb the comparison as text. A
    // sum without grouping gives one row, so index 0 exists.
    const auto paid = [&](int month) {
        return desktop.Rows(Sql(u"SELECT ROUND(SUM(TUTAR), 2) FROM TBLPUANTAJ WHERE TIP = 1 AND AY = %1", month))[0];
    };

    auto& wages = desktop.Open<TZuvuUcretFrm>(206);
    // The order matters: 30,000.10 comes last and remains the wage for everything that follows.
    for (const QString& wage : {u"33333,33"_s, u"41000,04"_s, u"50000"_s, u"30000,1"_s}) {
        Show(wages, u"1"_s);
        Overtype(*wages.UCRETI, wage);
        Press("F5");
        EXPECT_EQ(paid(1), QString(wage).replace(u',', u'.'));
    }
    Press("Escape");

    auto& month = desktop.Open<TPuanBilForm>(24);
    const auto enter = [&](const QString& item, TWinControl& field, const QString& text) {
        Overtype(*month.sira_no, item);
        Press("Tab");
        Overtype(field, text);
        Press("F5");
    };
    // With 21 days instead of 25, the month has only 26 days: 21,000.07 + 4,000.01 + 1,000.00 =
    // 26,000.08. No cent is added, because the month isn't complete.
    enter(u"1"_s, *month.deger, u"21"_s);
    EXPECT_EQ(paid(1), u"26000.08");
    // Four more days complete the 30. One by one the lines would give 30,000.09, so a cent has to
    // be made up to reach the wage.
    enter(u"4"_s, *month.deger, u"4"_s);
    EXPECT_EQ(paid(1), u"30000.1");
    // An amount typed by the user is kept. The other lines hold 26,000.09, and the total stays a
    // cent below the wage without being corrected.
    enter(u"4"_s, *month.tutar, u"4000"_s);
    EXPECT_EQ(paid(1), u"30000.09");
    Press("Escape");

    // Each transfer starts from the month that the one before produced, so the period is reloaded
    // every time. The new lines cover thirty days again, and the typed 4,000 doesn't carry over
    // into their total.
    for (const int next : {2, 3, 4}) {
        BatchRun run(MonthTransferJob());
        SirketDevret(run, CompanyMonth::Current(u"01"_s), NewLines::ThirtyDays, GirisCikisAyri());
        ReloadCompanyPeriod();
        EXPECT_EQ(paid(next), u"30000.1");
    }
}

// These windows show the employee-month beside the card. After that of 1001 was shown, reading that of 1004 fails.
TEST(MonthBesideTheCard, InputForOneEmployeeNeverReachesAnother) {
    struct Case {
        int program;
        QString number, monthly, unreadable, left;  // `left` is the field's text in the end
    };
    const QString search = u"AYICI =  0 AND SICILNO =  '1004'"_s;
    for (const auto& [program, number, monthly, unreadable, left] :
         {Case{22, u"sicil_no"_s, u"Muhrefkod"_s, search, u"770"_s},
          // In program 206 the focus can't leave the number before the month was read.
          Case{206, u"sicil_no"_s, u"UCRETI"_s, u"SICILNO =  '1004' AND YIL"_s, u"0,00"_s},
          Case{25, u"SicilNo"_s, u"gv_mat"_s, search, {}},
          Case{25, u"SicilNo"_s, u"gv_mat"_s, u"SELECT SICILNO FROM SICILAY"_s, {}}}) {
        SCOPED_TRACE(program);
        // A new desktop for each case keeps the broken query and the changed data of one case out
        // of the next.
        PayrollDesktop desktop(CreateSampleCompany, PayrollDesktop::Recorded);
        desktop.Change(u"UPDATE TBLSICILAY SET MUHREFKOD = '123', GV_MAT = 123 WHERE SICILNO = '1001'"_s);
        // Both tables are compared with all their columns, so a value written to either employee
        // would be noticed, whichever field it landed in.
        const auto stored = [&] {
            return desktop.Rows(u"SELECT * FROM TBLSICILAY"_s) + desktop.Rows(u"SELECT * FROM TBLSICIL"_s);
        };
        const QStringList before = stored();
        auto& form = desktop.Open<TForm>(program);
        const auto edit = [&](const QString& name) -> TCustomEdit& {
            return dynamic_cast<TCustomEdit&>(*form.FindComponent(name));
        };
        const auto show = [&](const QString& employee) {
            Overtype(edit(number), employee);
            Press("Tab");
        };
        show(u"1001"_s);
        if (auto* carried = dynamic_cast<TPersonelDevir*>(&form)) carried->Sayfalar->SetActivePage(carried->Devir2);
        const QString of1001 = edit(monthly).Text();
        // If the field were empty for 1001, the later check that his value has gone would prove
        // nothing.
        EXPECT_NE(of1001, u"");
        desktop.Break(unreadable);
        desktop.User.Box(mrOk).Box(mrOk);  // one message for the failed reading, one for the save
        show(u"1004"_s);
        // The value of 1001 must leave the screen even though nothing could be read in its place.
        // Otherwise a save could give it to 1004.
        EXPECT_NE(edit(monthly).Text(), of1001);
        Overtype(edit(monthly), u"770"_s);
        Press("F5");
        EXPECT_EQ(edit(monthly).Text(), left);
        EXPECT_EQ(stored(), before);
    }
}
