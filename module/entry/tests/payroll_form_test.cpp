// The clerk's work in the window of payroll lines.

#include <gmock/gmock.h>

#include "framework/controls/db_number.h"
#include "framework/controls/key_edit.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/xquery.h"
#include "framework/database/sample_company.h"
#include "framework/forms/form_status_line.h"
#include "framework/foundation/custom_prm.h"
#include "framework/grids/zelvar_grid.h"
#include "module/entry/puan_bil_form.h"
#include "module/shell/sicil_sec_form.h"
#include "platform/controls/standard.h"
#include "tests/support/payroll_desktop.h"
#include "tests/support/printers.h"

using testing::ElementsAre;

namespace {

// Plays a payroll clerk at the keyboard and mouse and checks what the window shows against what
// the database holds. The fixture opens the window on a sample company; tests choose an employee
// and a line by number, type, and leave the field by a key, a click or a page change. Stored reads
// the result with its own query, not from the form. Answers to message boxes and dialogs are
// queued before the action that opens them. A kind's index in the window is one less than the TIP
// of its lines.
class PayrollForm : public testing::Test {
protected:
    PayrollForm() : form_(desktop_.Open<TPuanBilForm>(24)) {
        EXPECT_EQ(form_.SicNo->Text() + u' ' + form_.ad->Text(), u"1001 AYŞE YILMAZ");
        // Turns off the warning about the number of days, so that tests may type any.
        desktop_.Company->PrgParam()->AddPrgItem(u"MIRVALEN"_s, u"FAZLAGUNUYARMA"_s, {});
        GoTo(u"1001"_s);
    }

    // The typed digits replace the number in the field, and it is the Tab out of it that looks the
    // employee up. If the number is refused, the focus stays here, so a caller has to check the
    // name.
    void GoTo(const QString& number) {
        form_.SicNo->SetFocus();
        Type(number);
        Press("Tab");
    }
    void GoToLine(int number) {
        form_.sira_no->SetFocus();
        Type(QString::number(number));
        Press("Tab");
    }
    // The first arg call fills %1 and %2 together, and the next two fill the lowest markers left,
    // %3 and then %4, so their order matters. The query names no month, so it suits data with one
    // row for a line.
    Variant Stored(const QString& column, int type, int number, const QString& employee = u"1001"_s) {
        return desktop_.Company.Database.Value(
            u"SELECT %1 FROM TBLPUANTAJ WHERE ISYERI='01' AND SICILNO='%2' AND TIP=%3 AND SIRA_NO=%4"_s
                .arg(column, employee)
                .arg(type)
                .arg(number));
    }
    // Goes past the form to the database driver. Tests use it to prepare a case, followed by GoTo
    // where the employee has to be loaded again, or to play a colleague, without GoTo, so that the
    // form has to notice by itself.
    void Execute(const QString& statement) { desktop_.Company.Database.Driver().Execute(statement); }
    QString ShownLine() { return form_.sira_no->Text() + u' ' + form_.kyk_ad->Text(); }

    PayrollDesktop desktop_{CreateSampleCompany};
    TPuanBilForm& form_;
};

}  // namespace

TEST_F(PayrollForm, TypedNumberShowsThatEmployeeAndRenumbersNobody) {
    EXPECT_EQ(form_.ad->Text(), u"AYŞE YILMAZ");
    EXPECT_EQ(ShownLine(), u"1 NORMAL KAZANÇ");
    EXPECT_TRUE(form_.sira_no->Focused());
    const double net = form_.Pj().net_ucret;
    EXPECT_GT(net, 0);
    GoTo(u"1003"_s);
    EXPECT_EQ(form_.ad->Text(), u"ÇİĞDEM GÜNEŞ");
    EXPECT_NE(form_.Pj().net_ucret, net);

    // An unknown number, that of an employee who left before the month, and none at all: the focus stays in the number,
    // and the same employee stays shown.
    for (const QString& number : {u"9999"_s, u"1014"_s, u""_s}) {
        form_.SicNo->SetFocus();
        form_.SicNo->SelectAll();
        Press("Delete");
        Type(number);
        Press("Tab");
        EXPECT_TRUE(form_.SicNo->Focused()) << number.toStdString();
        EXPECT_EQ(form_.ad->Text(), u"ÇİĞDEM GÜNEŞ");
    }
    form_.SicNo->SelectAll();
    Type(u"1001"_s);
    // Here 1001 is typed over 1003 and saved without leaving the field. Were the field tied to the
    // record, the save would give the month of 1003 to 1001, so the count for 1003 has to remain
    // 1.
    Press("F5");
    Press("PgDown");
    EXPECT_EQ(desktop_.Company.Database.Value(u"SELECT COUNT(*) FROM TBLSICILAY WHERE ISYERI='01' AND SICILNO='1003'"_s)
                  .ToInt(),
              1);
    EXPECT_EQ(form_.ad->Text(), u"SEAN O'BRIEN");
}

// On the pages of results, the number is the only field that Tab or Enter could reach.
TEST_F(PayrollForm, TypedNumberShowsEmployeeOnResultPagesToo) {
    desktop_.Company->SetEnterSupport(u'E');
    form_.puantaj_sayfa->SetActivePage(form_.bilgi3);
    form_.SicNo->SetFocus();
    // The numbers alternate between 1003 and 1001, so a key that did nothing would leave the
    // previous name and fail. The loop does not set the focus again and so also needs it to stay
    // in the number.
    for (const auto& [key, number, name] : {std::tuple{"Tab", u"1003"_s, u"ÇİĞDEM GÜNEŞ"_s},
                                            {"Return", u"1001"_s, u"AYŞE YILMAZ"_s},
                                            {"Shift+Tab", u"1003"_s, u"ÇİĞDEM GÜNEŞ"_s}}) {
        Type(number);
        Press(key);
        EXPECT_EQ(form_.ad->Text(), name) << key;
        EXPECT_EQ(form_.SicNo->Text(), number);
    }
}

TEST_F(PayrollForm, TypedValueIsStoredWhereverTheClerkGoesNext) {
    const double before = form_.Pj().net_ucret;
    const auto type = [&](const QString& value) {
        form_.deger->SetFocus();
        Type(value);
    };
    GoToLine(1);
    type(u"20"_s);
    Press("PgDown");
    EXPECT_EQ(form_.SicNo->Text(), u"1002");
    EXPECT_EQ(Stored(u"DEGER"_s, 1, 1).ToDouble(), 20);
    // At 1,400 a day, 20 days make 28,000; the old amount would show that only the value had been
    // stored.
    EXPECT_EQ(Stored(u"TUTAR"_s, 1, 1).ToDouble(), 28000) << "the amount follows the value";

    GoTo(u"1001"_s);
    GoToLine(2);
    type(u"3"_s);
    form_.puantaj_sayfa->SetActivePage(form_.bilgi1);
    Settle();
    EXPECT_EQ(Stored(u"DEGER"_s, 1, 2).ToDouble(), 3);
    EXPECT_LT(form_.Pj().net_ucret, before);

    form_.puantaj_sayfa->SetActivePage(form_.Kyk);
    GoToLine(1);
    type(u"22"_s);
    GoTo(u"1003"_s);
    EXPECT_EQ(Stored(u"DEGER"_s, 1, 1).ToDouble(), 22);
    EXPECT_EQ(form_.ad->Text(), u"ÇİĞDEM GÜNEŞ");

    GoToLine(1);
    type(u"11"_s);
    // The box opened by Escape is answered with No, which has to keep both the window and the
    // unsaved 11. F5 afterwards shows that the value was not lost.
    desktop_.User.Box(mrNo);
    Press("Escape");
    EXPECT_TRUE(form_.Visible());
    Press("F5");
    EXPECT_EQ(Stored(u"DEGER"_s, 1, 1, u"1003"_s).ToDouble(), 11);
}

TEST_F(PayrollForm, PickedEmployeeIsShownAtOnce) {
    desktop_.User.Form([](TForm& opened) {
        dynamic_cast<TSicilSecForm&>(opened).sicilno->SetText(u"1003"_s);
        Press("Return");
    });
    Press("Ctrl+F8");
    EXPECT_EQ(form_.SicNo->Text() + u' ' + form_.ad->Text(), u"1003 ÇİĞDEM GÜNEŞ");
    form_.deger->SetFocus();
    desktop_.User.Form([](TForm&) { Press("Return"); });
    Press("F2");
    EXPECT_EQ(form_.SicNo->Text() + u' ' + form_.ad->Text(), u"1001 AYŞE YILMAZ");
}

TEST_F(PayrollForm, SingleGrossUpUsesTheNetBeingTyped) {
    GoTo(u"1006"_s);
    const double fare = Stored(u"TUTAR"_s, 2, 2, u"1006"_s).ToDouble();
    form_.KYKM_tur->SetItemIndex(1);
    ASSERT_EQ(ShownLine(), u"1 YEMEK");
    form_.Neti->SetFocus();
    Type(u"3000"_s);
    form_.NettenBrute->Click();
    // The click comes while 3,000 is still unsaved in the field. 3,000 / 4,196.33 is 0.71491, the
    // same share that leaves 7,149.10 of 10,000 in puantaj_giris_test.cpp.
    EXPECT_DOUBLE_EQ(Stored(u"TUTAR"_s, 2, 1, u"1006"_s).ToDouble(), 4196.33);
    EXPECT_EQ(Stored(u"TUTAR"_s, 2, 2, u"1006"_s).ToDouble(), fare);
}

// Employee 1003 has an agreed net wage, so typing a value also calculates a net. 1006 has a gross wage.
TEST_F(PayrollForm, LastTypedNetOrAmountStaysAfterGrossUp) {
    Execute(u"UPDATE TBLHESAPDET SET IYEDEK2=1 WHERE TIP=2 AND SIRA_NO=1"_s);
    struct Case {
        QString employee;
        int type, number;
        TWinControl& first;
        QString firstInput;
        TWinControl& last;
        QString lastInput;
        double net, amount;  // an amount of 0 is found by the gross-up
        bool savesBetween = true;
    };
    // With hours of 10 and then a net of 3,000, the hours drop to 0, NETI is 3,000 and the amount
    // is found. The unsaved cases use 4,000, so that results left by the saved ones cannot pass
    // for theirs. The last case runs the other way: an amount of 2,000 clears the net of 500.
    for (const Case& c : {Case{u"1003"_s, 1, 5, *form_.deger, u"10"_s, *form_.Neti, u"3000"_s, 3000, 0},
                          {u"1006"_s, 1, 5, *form_.deger, u"10"_s, *form_.Neti, u"3000"_s, 3000, 0},
                          {u"1003"_s, 1, 5, *form_.deger, u"10"_s, *form_.Neti, u"4000"_s, 4000, 0, false},
                          {u"1006"_s, 1, 5, *form_.deger, u"10"_s, *form_.Neti, u"4000"_s, 4000, 0, false},
                          {u"1006"_s, 2, 1, *form_.Neti, u"500"_s, *form_.tutar, u"2000"_s, 0, 2000}}) {
        SCOPED_TRACE((c.employee + u' ' + c.lastInput).toStdString() + (c.savesBetween ? " saved" : ""));
        GoTo(c.employee);
        form_.KYKM_tur->SetItemIndex(c.type - 1);
        GoToLine(c.number);
        c.first.SetFocus();
        Type(c.firstInput);
        // Saving moves on to the next line, so the line has to be chosen again. Without a save,
        // both entries belong to one edit.
        if (c.savesBetween) {
            Press("F5");
            GoToLine(c.number);
        }
        c.last.SetFocus();
        Type(c.lastInput);
        desktop_.User.Box(mrOk);
        form_.TmKazanYardmBrtletirme1->Click();
        if (c.type == Earning) EXPECT_EQ(Stored(u"DEGER"_s, c.type, c.number, c.employee).ToDouble(), 0);
        EXPECT_EQ(Stored(u"NETI"_s, c.type, c.number, c.employee).ToDouble(), c.net);
        const double amount = Stored(u"TUTAR"_s, c.type, c.number, c.employee).ToDouble();
        EXPECT_TRUE(c.amount == 0 ? amount > c.net : amount == c.amount) << amount;
    }
}

TEST_F(PayrollForm, AmountTypedOverNetIsNotGrossedUpAgain) {
    GoTo(u"1006"_s);
    form_.KYKM_tur->SetItemIndex(1);
    form_.Neti->SetFocus();
    Type(u"3000"_s);
    form_.NettenBrute->Click();
    EXPECT_EQ(Stored(u"NETI"_s, 2, 1, u"1006"_s).ToDouble(), 3000);
    // Had the net of 3,000 stayed beside the new amount, the next gross-up could put 4,196.33 back
    // over the 5,000. Typing an amount therefore has to clear NETI.
    form_.tutar->SetFocus();
    Type(u"5000"_s);
    desktop_.User.Box(mrOk);
    form_.TmKazanYardmBrtletirme1->Click();
    EXPECT_EQ(Stored(u"TUTAR"_s, 2, 1, u"1006"_s).ToDouble(), 5000);
    EXPECT_EQ(Stored(u"NETI"_s, 2, 1, u"1006"_s).ToDouble(), 0);

    // Overtime of 1003, who has an agreed net wage, is typed without hours.
    GoTo(u"1003"_s);
    GoToLine(5);
    // The first pass leaves a net of 3,000 with its gross, and the second types the amount over
    // it. The same figure serves both, so a stored 3,000 with a net of 0 means that it was not
    // grossed up.
    for (TWinControl* field : std::initializer_list<TWinControl*>{form_.Neti, form_.tutar}) {
        field->SetFocus();
        Type(u"3000"_s);
        desktop_.User.Box(mrOk);
        form_.TmKazanYardmBrtletirme1->Click();
        GoToLine(5);
    }
    EXPECT_EQ(Stored(u"TUTAR"_s, 1, 5, u"1003"_s).ToDouble(), 3000);
    EXPECT_EQ(Stored(u"NETI"_s, 1, 5, u"1003"_s).ToDouble(), 0);

    // In kind 3 NETI is not a wanted net, so the rule above is reversed: typing 600 over 500 has
    // to leave the 400 alone. GoTo comes next because the row was changed past the form.
    Execute(u"UPDATE TBLPUANTAJ SET NETI=400, TUTAR=500 WHERE SICILNO='1003' AND TIP=3 AND SIRA_NO=5"_s);
    GoTo(u"1003"_s);
    form_.KYKM_tur->SetItemIndex(2);
    GoToLine(5);
    form_.tutar->SetFocus();
    Type(u"600"_s);
    Press("F5");
    EXPECT_EQ(Stored(u"TUTAR"_s, 3, 5, u"1003"_s).ToDouble(), 600);
    EXPECT_EQ(Stored(u"NETI"_s, 3, 5, u"1003"_s).ToDouble(), 400) << "the exempt part of a premium";
}

TEST_F(PayrollForm, AmountTypedOverHoursReplacesTheHours) {
    // 1003 has an agreed net wage, 1006 a gross one.
    for (const auto& [employee, isSaved] :
         {std::pair{u"1003"_s, true}, {u"1006"_s, true}, {u"1003"_s, false}, {u"1006"_s, false}}) {
        GoTo(employee);
        GoToLine(5);
        form_.deger->SetFocus();
        Type(u"10"_s);
        if (isSaved) {
            Press("F5");
            GoToLine(5);
        }
        form_.tutar->SetFocus();
        Type(u"3000"_s);
        desktop_.User.Box(mrOk);
        form_.TmKazanYardmBrtletirme1->Click();
        EXPECT_EQ(Stored(u"DEGER"_s, 1, 5, employee).ToDouble(), 0);
        EXPECT_EQ(Stored(u"TUTAR"_s, 1, 5, employee).ToDouble(), 3000);
    }
    // The days of the wage itself are declared to the SGK, so they stay when an amount is typed.
    GoToLine(1);
    form_.tutar->SetFocus();
    Type(u"30000"_s);
    Press("F5");
    EXPECT_EQ(Stored(u"DEGER"_s, 1, 1, u"1006"_s).ToDouble(), 25);
}

TEST_F(PayrollForm, ClearingTheNetRemovesItsGross) {
    GoTo(u"1006"_s);
    for (const auto& [line, left] : {std::pair{5, 0}, {1, 25 * 150}}) {
        for (const QString& net : {u"3000"_s, u"0"_s}) {
            form_.KYKM_tur->SetItemIndex(1);
            GoToLine(line);
            form_.Neti->SetFocus();
            Type(net);
            Press("F5");
            desktop_.User.Box(mrOk);
            form_.TmKazanYardmBrtletirme1->Click();
        }
        EXPECT_EQ(Stored(u"TUTAR"_s, 2, line, u"1006"_s).ToDouble(), left);
        EXPECT_EQ(Stored(u"NETI"_s, 2, line, u"1006"_s).ToDouble(), 0);
    }
}

TEST_F(PayrollForm, ChangedHoursOfGrossWageDropTheOldNet) {
    GoTo(u"1006"_s);
    GoToLine(5);
    const auto enter = [&](const QString& hours) {
        form_.deger->SetFocus();
        Type(hours);
        Press("F5");
        GoToLine(5);
    };
    enter(u"10"_s);
    form_.NettenBrute->Click();
    EXPECT_DOUBLE_EQ(Stored(u"NETI"_s, 1, 5, u"1006"_s).ToDouble(), 2533.33) << "38,000 / 225 × 1.5 × 10";
    // Doubling the hours doubles the amount to 5,066.67. If NETI kept 2,533.33, the next gross-up
    // would aim at the pay for 10 hours instead of 20.
    enter(u"20"_s);
    EXPECT_DOUBLE_EQ(Stored(u"TUTAR"_s, 1, 5, u"1006"_s).ToDouble(), 5066.67);
    EXPECT_EQ(Stored(u"NETI"_s, 1, 5, u"1006"_s).ToDouble(), 0);
    form_.NettenBrute->Click();
    EXPECT_DOUBLE_EQ(Stored(u"NETI"_s, 1, 5, u"1006"_s).ToDouble(), 5066.67);
    EXPECT_GT(Stored(u"TUTAR"_s, 1, 5, u"1006"_s).ToDouble(), 5066.67);
}

TEST_F(PayrollForm, AmountWithoutNetIsGrossedUpOnlyOnce) {
    GoTo(u"1006"_s);
    form_.KYKM_tur->SetItemIndex(1);
    form_.tutar->SetFocus();
    Type(u"3000"_s);
    // The first click moves 3,000 to NETI and puts the gross in TUTAR. The second has to start
    // from NETI; starting from 4,196.33, it would reach about 5,870.
    for (int click = 0; click < 2; ++click) {
        form_.NettenBrute->Click();
        EXPECT_DOUBLE_EQ(Stored(u"TUTAR"_s, 2, 1, u"1006"_s).ToDouble(), 4196.33);
        EXPECT_EQ(Stored(u"NETI"_s, 2, 1, u"1006"_s).ToDouble(), 3000);
    }
}

TEST_F(PayrollForm, SingleLineOfNetWageCannotBeGrossedUp) {
    GoTo(u"1003"_s);
    const double wage = Stored(u"TUTAR"_s, 1, 1, u"1003"_s).ToDouble();
    desktop_.User.Box(mrOk);
    EXPECT_THROW(form_.NettenBrute->Click(), EAbort);
    EXPECT_EQ(Stored(u"TUTAR"_s, 1, 1, u"1003"_s).ToDouble(), wage);
}

TEST_F(PayrollForm, ChangesOfTwoClerksAreBothKept) {
    GoToLine(1);
    form_.deger->SetFocus();
    Type(u"20"_s);
    Execute(
        u"UPDATE TBLPUANTAJ SET DEGER=2, TUTAR=2800 WHERE ISYERI='01' AND SICILNO='1001' AND TIP=1 AND SIRA_NO=2"_s);
    Execute(u"UPDATE TBLSICILAY SET BORCU=500 WHERE ISYERI='01' AND SICILNO='1001'"_s);
    form_.puantaj_sayfa->SetActivePage(form_.bilgi1);
    Settle();
    EXPECT_EQ(Stored(u"TUTAR"_s, 1, 1).ToDouble(), 28000);
    EXPECT_EQ(Stored(u"TUTAR"_s, 1, 2).ToDouble(), 2800);
    EXPECT_EQ(form_.normal_kazanc->Text(), u"32.200,00") << "with a holiday of 1.400";
    EXPECT_EQ(desktop_.Company.Database.Value(u"SELECT BORCU FROM TBLSICILAY WHERE ISYERI='01' AND SICILNO='1001'"_s)
                  .ToDouble(),
              500);
}

TEST_F(PayrollForm, HoursFollowWageAndCodeStoredByAColleagueMeanwhile) {
    // The code is renamed in the three tables together, so that the employee still refers to an
    // existing one. The window is not reloaded, so the hours typed below have to be paid by the
    // new wage rather than by what it read at the start.
    for (const QString& table : {u"TBLSICILAY"_s, u"TBLHESAP"_s, u"TBLHESAPDET"_s})
        Execute(u"UPDATE %1 SET HESAPKODU = 'MAAS' WHERE HESAPKODU = 'AYLIK' AND ISYERI = '01'"_s.arg(table));
    Execute(u"UPDATE TBLSICILAY SET UCRETI = 60000 WHERE ISYERI = '01' AND SICILNO = '1001'"_s);
    GoToLine(5);
    form_.deger->SetFocus();
    Type(u"10"_s);
    Press("F5");
    EXPECT_EQ(Stored(u"TUTAR"_s, 1, 5).ToDouble(), 4000) << "60,000 for 225 hours, and half as much again";
}

TEST_F(PayrollForm, TwoOpenWindowsShowTotalsOfBothChanges) {
    const auto change = [](TPuanBilForm& form, int line, const QString& days) {
        form.sira_no->SetFocus();
        Type(QString::number(line));
        Press("Tab");
        form.deger->SetFocus();
        Type(days);
    };
    // Goes to the page of lines and back to the results, so that the page change has to store what
    // is pending and calculate again. Reading the label alone could give the total of an earlier
    // visit.
    const auto total = [](TPuanBilForm& form) {
        form.BringToFront();
        Settle();
        form.puantaj_sayfa->SetActivePage(form.Kyk);
        form.sira_no->SetFocus();
        form.puantaj_sayfa->SetActivePage(form.bilgi1);
        Settle();
        return form.normal_kazanc->Text();
    };
    change(form_, 1, u"20"_s);  // not stored yet
    auto& other = desktop_.Open<TPuanBilForm>(24);
    ASSERT_NE(&other, &form_);
    change(other, 2, u"2"_s);
    total(other);
    EXPECT_EQ(total(form_), u"32.200,00") << "20 days, 2 days of rest and a holiday at 1.400";
    EXPECT_EQ(total(other), u"32.200,00");
    other.puantaj_sayfa->SetActivePage(other.Kyk);
    EXPECT_EQ(Stored(u"DEGER"_s, 1, 1).ToDouble(), 20);
    EXPECT_EQ(Stored(u"DEGER"_s, 1, 2).ToDouble(), 2);
}

TEST_F(PayrollForm, DebtsAreStoredWithTheMonth) {
    form_.puantaj_sayfa->SetActivePage(form_.Muaf);
    form_.Borctut->SetFocus();
    Type(u"1250,50"_s);
    Press("Tab");
    Type(u"250"_s);
    Press("F5");
    EXPECT_THAT(
        desktop_.Company.Database.Rows(u"SELECT BORCU,BORCTAK FROM TBLSICILAY WHERE ISYERI='01' AND SICILNO='1001'"_s),
        ElementsAre(u"1250.5|250"_s));
    Type(u"9"_s);
    Press("F6");
    EXPECT_EQ(form_.BorcTak->AsFloat(), 250);
}

TEST_F(PayrollForm, CancellingStaysOnTheSameLine) {
    GoToLine(2);
    Type(u"7"_s);
    Press("F6");
    EXPECT_EQ(ShownLine(), u"2 HAFTA TATİLİ");
    EXPECT_EQ(form_.deger->AsFloat(), 4);
    Type(u"5"_s);
    Press("F5");
    EXPECT_EQ(Stored(u"DEGER"_s, 1, 2).ToDouble(), 5);
}

TEST_F(PayrollForm, TypedValueGoesToTheMarkedLine) {
    const auto place = [&](int row) { return form_.KazancGrid->CellRect(2, row).center(); };
    ClickAt(*form_.KazancGrid, place(2).x(), place(2).y());
    EXPECT_EQ(ShownLine(), u"2 HAFTA TATİLİ");
    Type(u"5"_s);
    Press("F5");
    EXPECT_EQ(Stored(u"DEGER"_s, 1, 2).ToDouble(), 5);
    EXPECT_EQ(ShownLine(), u"3 GENEL TATİL");
    EXPECT_TRUE(form_.sira_no->Focused()) << "the next number chooses a line";

    // The first click of a double click saves, which scrolls the list back to its first line before the second click.
    for (int number = 10; number < 60; ++number) {
        Execute(u"INSERT INTO KYKM_AD (TIP, SIRA_NO, KYKM_ADI) VALUES (1, %1, 'EK')"_s.arg(number));
        Execute(
            u"INSERT INTO TBLPUANTAJ (ISYERI, YIL, AY, AYICI, SICILNO, TIP, SIRA_NO) SELECT ISYERI, YIL, AY, AYICI, "
            "SICILNO, TIP, %1 FROM TBLPUANTAJ WHERE ISYERI='01' AND SICILNO='1001' AND TIP=1 AND SIRA_NO=1"_s.arg(
                number));
    }
    GoTo(u"1001"_s);
    GoToLine(2);
    Type(u"4"_s);
    form_.KazancGrid->RetrieveData(goBottom);
    DoubleClickAt(*form_.KazancGrid, place(2).x(), place(2).y());
    EXPECT_EQ(Stored(u"DEGER"_s, 1, 2).ToDouble(), 4);
    EXPECT_GT(form_.sira_no->Text().toInt(), 10);
}

TEST_F(PayrollForm, ARefusedLineStoresNothing) {
    // The form is given a valid debt and a line that cannot be stored. F5 has to write both or
    // neither, so the debt stays 0 until the line is right.
    form_.Qu_SicilAy->FieldByName(u"BORCU")->SetAsFloat(750);
    form_.Puantaj_kyk->FieldByName(u"TIP")->SetAsInteger(5);
    desktop_.User.Box(mrOk);
    Press("F5");
    EXPECT_THAT(desktop_.User.Shown, ElementsAre(u"Bu alan boş geçilemez!"_s));
    const auto debt = [&] {
        return desktop_.Company.Database.Value(u"SELECT BORCU FROM TBLSICILAY WHERE ISYERI='01' AND SICILNO='1001'"_s)
            .ToDouble();
    };
    EXPECT_EQ(debt(), 0);
    form_.Puantaj_kyk->FieldByName(u"TIP")->SetAsInteger(1);
    Press("F5");
    EXPECT_EQ(debt(), 750) << "what was entered is still there";
}

TEST_F(PayrollForm, LinesAreFoundByNumberAndKind) {
    GoToLine(2);
    EXPECT_EQ(ShownLine(), u"2 HAFTA TATİLİ");
    EXPECT_TRUE(form_.deger->Focused());
    // Two answers for two refusals: 0 is outside the range, while 77 is inside it but has no line.
    // After the second, the first line is shown.
    desktop_.User.Box(mrOk).Box(mrOk);
    GoToLine(0);
    EXPECT_TRUE(form_.sira_no->Focused());
    GoToLine(77);
    EXPECT_THAT(desktop_.User.Shown, ElementsAre(u"Sıra no 1 ile 255 arasında olmalıdır!"_s, u"Kayıt bulunamadı!"_s));
    EXPECT_EQ(ShownLine(), u"1 NORMAL KAZANÇ");

    ClickOn(*form_.KYKM_tur->Button(2));
    EXPECT_EQ(ShownLine(), u"1 AVANS");
    EXPECT_FALSE(form_.Neti->Visible());
    Press("Tab");
    EXPECT_TRUE(form_.sira_no->Focused()) << "from the kind on to the number";
    GoToLine(2);
    EXPECT_EQ(ShownLine(), u"2 İCRA");
    // From the last field of a line, Tab leads to the next line.
    Press("Tab");
    Press("Tab");
    EXPECT_EQ(ShownLine(), u"3 SENDİKA AİDATI");
    EXPECT_TRUE(form_.sira_no->Focused());
}

TEST_F(PayrollForm, SettingAllowsOnlyValueOrAmount) {
    // Stores the multiplier, opens the line anew and returns the names of the enabled fields, each
    // followed by a space. Passing through kind 1 matters from the second call on: kind 2 is
    // already chosen then, and choosing it again would change nothing.
    const auto open = [&](const QString& multiplier) {
        Execute(u"UPDATE TBLHESAPDET SET CARPAN='%1' WHERE TIP=2 AND SIRA_NO=2"_s.arg(multiplier));
        form_.Puantaj_kyk->First();
        form_.KYKM_tur->SetItemIndex(0);
        form_.KYKM_tur->SetItemIndex(1);
        GoToLine(2);
        QString fields;
        for (const TControl* field : std::initializer_list<TControl*>{form_.deger, form_.tutar, form_.Neti})
            if (field->Enabled()) fields += field->Name() + u' ';
        return fields;
    };
    EXPECT_EQ(open(u"B"_s), u"tutar Neti ");
    EXPECT_EQ(open(u"G"_s), u"deger tutar Neti ");
    EXPECT_EQ(open(u"C"_s), u"tutar ");
    // Added after the first three checks because it changes the outcome: G loses the amount and
    // the net, while B, whose value field is closed, keeps both.
    desktop_.Company->PrgParam()->AddPrgItem(u"MIRVALEN"_s, u"TUTARKAPATILSIN"_s, {});
    EXPECT_EQ(open(u"B"_s), u"tutar Neti ");
    EXPECT_EQ(open(u"G"_s), u"deger ");
}

// Some servers hold this date for an employee who hasn't left.
TEST_F(PayrollForm, ExitOnFirstDayOf1900IsNone) {
    // Read as a real exit, the date would put 1003 among those who left before the month, whose
    // number is refused.
    Execute(u"UPDATE TBLSICIL SET CIKISTAR = '1900-01-01' WHERE SICILNO = '1003'"_s);
    GoTo(u"1003"_s);
    EXPECT_EQ(form_.ad->Text(), u"ÇİĞDEM GÜNEŞ");
    GoToLine(5);
    form_.deger->SetFocus();
    Type(u"10"_s);
    Press("F5");
    EXPECT_GT(Stored(u"TUTAR"_s, 1, 5, u"1003"_s).ToDouble(), 0);
}

TEST_F(PayrollForm, ExemptionIsTypedOnlyIntoAnExistingLine) {
    Execute(u"DELETE FROM TBLPUANTAJ WHERE TIP = 4 AND SICILNO = '1003'"_s);
    form_.puantaj_sayfa->SetActivePage(form_.Muaf);
    form_.sira_no2->SetFocus();
    Type(u"7"_s);
    desktop_.User.Box(mrOk);
    Press("Tab");
    EXPECT_TRUE(form_.sira_no2->Focused());
    form_.sira_no2->SelectAll();
    Type(u"1"_s);
    Press("Tab");
    Type(u"900"_s);
    Press("F5");
    EXPECT_EQ(Stored(u"TUTAR"_s, 4, 1).ToDouble(), 900);
    GoTo(u"1003"_s);
    // Both fields have to be closed for 1003, and the next employee shows that they open again.
    EXPECT_FALSE(form_.sira_no2->Enabled() || form_.tutar2->Enabled()) << "he has no line";
    GoTo(u"1006"_s);
    EXPECT_TRUE(form_.sira_no2->Enabled() && form_.tutar2->Enabled());
}
