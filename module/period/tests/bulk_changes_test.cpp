/*
 * Drives the bulk change wizards, the currency conversion and the mass deletion through their
 * windows, then checks the tables and messages they leave behind. A typical test starts a wizard
 * for a range of employees, adds restrictions and assignments with the fixture's helpers and
 * presses the change button. Those helpers act on the form in wizard_, so it has to be set first.
 * Answers to message boxes are handed to User before the click that raises them, and the texts are
 * read from User.Shown afterwards. Many tests also compare rows from before and after to prove
 * what stayed untouched.
 */
#include "framework/controls/lookup_window.h"
#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_mask_edit.h"
#include "framework/grids/zelvar_grid.h"

#include <QRegularExpression>
#include "framework/data/sql.h"
#include "module/period/doviz_olustur_form.h"
#include "module/period/hizli_aylik_degisiklik.h"
#include "module/period/hizli_degisiklik.h"
#include "module/period/period_pointer.h"
#include "module/period/tests/period_desktop.h"
#include "module/period/toplu_silme_form.h"
#include "module/period/within_month.h"
#include "module/selection/disp_data_form.h"
#include "module/selection/set_item.h"
#include "tests/support/locked_cards.h"

namespace {

class BulkChanges : public PeriodDesktop {
protected:
    // Enters the employee range on the first page and moves on to the next. Tab leads from the
    // first number to the last, so the typing order matters. The form becomes the one that
    // Restrict, Assign and PressChange work on; starting a second wizard redirects them to it.
    template <class Form>
    Form& Start(int program, const QString& first = {}, const QString& last = {}) {
        auto& form = Open<Form>(program);
        form.sicilno1->SetFocus();
        Type(first);
        Press("Tab");
        Type(last);
        KeepPicture(form, "quick_change_bounds");
        ClickOn(*form.NextBtn);
        wizard_ = &form;
        return form;
    }
    // Finds the column by a pattern that has to match the whole name, ignoring case, so UCRETI
    // does not pick ASGARI_UCRETLI. The index is used directly in the list box, whose items must
    // therefore stand in the same order as columns.
    static void Choose(TListBox& list, const QStringList& columns, const QString& column) {
        list.ClearSelection();
        list.SetSelected(int(columns.indexOf(QRegularExpression(column, QRegularExpression::CaseInsensitiveOption))),
                         true);
    }
    // Adds one restriction. With holds false it is negated, and with orElse true it is an
    // alternative instead of a general condition. IsBetween takes two values, each typed into the
    // field that the next Tab reaches.
    void Restrict(const QString& column, TKisitTuru kind, const QStringList& values, bool holds = true,
                  bool orElse = false) {
        wizard_->HizDegPageControl->SetActivePage(wizard_->KisitTabSheet);
        Choose(*wizard_->SahaLB1, wizard_->Kisit_Fields, column);
        ClickOn(*wizard_->IncBtn1);
        ClickOn(*wizard_->EditBtn1);
        // The enumerator's number is the count of steps down the list of kinds, so the order of
        // TKisitTuru must match the order of that list.
        for (int i = 0; i < kind; ++i) Press("Down");
        for (const QString& value : values) {
            Press("Tab");
            Type(value);
        }
        wizard_->NotRadioGroup->SetItemIndex(holds ? 0 : 1);
        wizard_->AndOrRadioGroup->SetItemIndex(orElse ? 1 : 0);
        KeepPicture(*wizard_, "quick_change_restriction");
        ClickOn(*wizard_->OKBtn1);
    }
    // Confirms one new value. When the wizard refuses it, the editor stays open with the focus in
    // ConstValueEdit, and a test has to click CancelBtn2 before assigning again.
    void Assign(const QString& column, const QString& value, Calculation calculation = Calculation::Fixed) {
        wizard_->HizDegPageControl->SetActivePage(wizard_->ChangeTabSheet);
        Choose(*wizard_->SahaLB2, wizard_->Degisecek_Fields, column);
        ClickOn(*wizard_->IncBtn2);
        ClickOn(*wizard_->EditBtn2);
        Type(value);
        // The combo boxes are enabled only for columns that can be calculated; for the others the
        // calculation argument has no effect.
        if (wizard_->AccordingCombo->Enabled()) {
            wizard_->AccordingCombo->SetItemIndex(0);
            wizard_->HesapTipiCombo->SetItemIndex(int(calculation));
        }
        KeepPicture(*wizard_, "quick_change_value");
        ClickOn(*wizard_->OKBtn2);
    }
    // The answers are queued in the order in which the boxes appear: a yes to the question about a
    // new HESAPKODU, if one is assigned, then an OK for the closing message.
    void PressChange() {
        // A new wage code deletes the lines that were entered.
        if (wizard_->ConfirmedAssignments().join(u' ').contains(u"HESAPKODU"_s, Qt::CaseInsensitive)) User.Box(mrYes);
        User.Box(mrOk);
        ClickOn(*wizard_->ChangeBtn1);
    }
    // Runs the conversion in its own dialog, independently of wizard_. An OK is queued in each
    // case, since a refusal shows a message just as a finished run does.
    void Convert(const QString& currency, const QString& rate) {
        InDialog<TDovizOlusturForm>(130, [&](TDovizOlusturForm& form) {
            form.Doviz_Cinsi->SetText(currency);
            form.Kur->SetText(rate);
            User.Box(mrOk);
            ClickOn(*form.RaporBtn1);
            KeepPicture(form, "currency_wages");
            // Checked while the dialog is still open: the refusal must leave the user in the empty
            // currency box.
            if (currency.isEmpty()) EXPECT_TRUE(form.Doviz_Cinsi->Showing() && form.Doviz_Cinsi->Focused());
        });
    }

    // Not owned. It stays null until Start or the test itself sets it.
    TPHizliDegForm* wizard_ = nullptr;
};

}  // namespace

TEST_F(BulkChanges, ExpressionCalculatesAndRounds) {
    using enum Calculation;
    using enum RoundingDirection;
    // The wage of 1001 is 42,000. For example, 12.345 percent more is 47,184.90, which rounds to
    // 47,185 in whole units, and 42,000 x 1.013 = 42,546 goes to the nearest hundred, 42,500. An
    // unreadable rounding such as "abc" leaves the value as it is. A result already on a step,
    // such as 46,200, must not move in either direction.
    const struct {
        Calculation calculation;
        double value;
        const char* rounding;
        RoundingDirection direction;
        double result;
    } cases[] = {{Percentage, 10, "", Nearest, 46200},
                 {Percentage, 12.345, "A-0", Nearest, 47185},
                 {Amount, -0.256, "B-0.01", Nearest, 41999.74},
                 {Product, 1.013, "E-100", Nearest, 42500},
                 {Fixed, 1260, "500", Nearest, 1500},
                 {Fixed, 1260.5, "abc", Nearest, 1260.5},
                 {Amount, 99, "E-100", Down, 42000},
                 {Amount, 1, "E-100", Up, 42100},
                 {Percentage, 10, "E-100", Up, 46200},
                 {Percentage, 10, "E-100", Down, 46200},
                 {Amount, 0.01, "C-0.1", Up, 42000.1},
                 {Fixed, 1260, "250", Down, 1250}};
    for (const auto& [calculation, value, rounding, direction, result] : cases) {
        const QString expression =
            ExpressionOf({u"UCRETI"_s, calculation, value, QString::fromUtf8(rounding), direction});
        // The database itself evaluates the expression, so its arithmetic and rounding are tested,
        // not only the text.
        EXPECT_NEAR(ReadNumber(Sql(u"SELECT %1 FROM SICILAY WHERE SICILNO = '1001'", Raw(expression))), result, 1e-6)
            << expression.toStdString();
    }
}

TEST_F(BulkChanges, CardChangeAlsoChangesEmployeeMonth) {
    BecomeHeadOffice();
    const QStringList other = Everything(u"ISYERI = '02'"_s);
    auto& form = Start<THizliDegisiklik>(133);
    Restrict(u"SSKDURUM"_s, IsEqual, {u"N"_s});
    Restrict(u"GIRISTARIHI"_s, IsBetween, {u"01012015"_s, u"31122018"_s});
    // Negated, so it keeps wages of 165.50 and above. The three restrictions have to hold
    // together.
    Restrict(u"UCRETI"_s, IsLess, {u"165,5"_s}, false);
    // The apostrophe and the Turkish letter have to reach the table unchanged.
    Assign(u"ADRES"_s, u"GOCMEN SOKAĞI'NDA"_s);
    Assign(u"TEL"_s, u"1"_s);
    // Takes the TEL assignment out again, which is why the query below can ask for TEL <> '1'.
    ClickOn(*form.ExcBtn2);
    Assign(u"SSK_DURUM"_s, u"E"_s);
    Assign(u"SICSSKKANUN"_s, u"06111"_s);
    Assign(u"DOG_TARIH"_s, u"02031980"_s);
    User.Form([](TForm& values) { KeepPicture(dynamic_cast<TDispDataForm&>(values), "quick_change_values"); });
    ClickOn(*form.BrowseBtn2);
    PressChange();

    EXPECT_THAT(User.Shown, ElementsAre(Done));
    // SSK_DURUM is read from both the card and the month, as the change has to reach both. The 3
    // at the end shows that 02031980 was read day first, as 2 March.
    EXPECT_THAT(
        Select("SELECT S.ISYERI, S.SICILNO, S.ADRES, S.SSK_DURUM, M.SSK_DURUM, M.SSKKANUN, MONTH(S.DOG_TARIH) FROM "
               "TBLSICIL S, TBLSICILAY M WHERE M.ISYERI = S.ISYERI AND M.SICILNO = S.SICILNO AND S.SICSSKKANUN = "
               "'06111' AND S.TEL <> '1' ORDER BY 2"),
        ElementsAre(u"01|1001|GOCMEN SOKAĞI'NDA|E|E|06111|3"_s, u"01|1008|GOCMEN SOKAĞI'NDA|E|E|06111|3"_s));
    // The wizard was started without naming company 02, so its rows stay the same even for the
    // head office.
    EXPECT_EQ(Everything(u"ISYERI = '02'"_s), other);
}

// The allowances are 500 for a spouse and 250 for a child, paid for two children at most.
TEST_F(BulkChanges, FamilyChangeUpdatesAllowances) {
    const auto allowances = [this] {
        return One(
            "SELECT SIRA_NO, TUTAR FROM TBLPUANTAJ WHERE ISYERI = '01' AND SICILNO = '1006' AND TIP = 2 AND "
            "SIRA_NO IN (3, 4) ORDER BY 1");
    };
    // Both lines already exist with a zero amount, so the change has to recalculate them rather
    // than add new ones.
    EXPECT_EQ(allowances(), u"3|0\n4|0");
    Start<THizliDegisiklik>(133, u"1006"_s, u"1006"_s);
    Assign(u"MEDENIHAL"_s, u"E"_s);
    Assign(u"COCUK_ADEDI"_s, u"3"_s);
    PressChange();
    // Three children were entered but two are paid: 2 x 250 = 500, which happens to equal the
    // amount for the spouse.
    EXPECT_EQ(allowances(), u"3|500\n4|500");
}

TEST_F(BulkChanges, AlternativesKeepGeneralRestrictions) {
    BecomeHeadOffice();
    Start<THizliDegisiklik>(133);
    // These three are alternatives to one another, while the restriction after them applies to all
    // of them. 1001, 1002 or 1004, and also below 1004, leaves 1001 and 1002. If the last one
    // counted as a further alternative, 1003 would change too.
    for (const QString& number : {u"1001"_s, u"1002"_s, u"1004"_s})
        Restrict(u"SICILNO"_s, IsEqual, {number}, true, true);
    Restrict(u"SICILNO"_s, IsLess, {u"1004"_s});
    Assign(u"TEL"_s, u"1"_s);
    PressChange();
    EXPECT_THAT(Select("SELECT ISYERI, SICILNO FROM TBLSICIL WHERE TEL = '1' ORDER BY 1, 2"),
                ElementsAre(u"01|1001"_s, u"01|1002"_s));
}

// A wage cannot be emptied. The value is refused on entry, before any change could run with it.
TEST_F(BulkChanges, EmptyWageIsRefused) {
    auto& form = Start<THizliAylikDegisiklik>(134);
    Assign(u"UCRETI"_s, {});
    EXPECT_TRUE(form.ConstValueEdit->Focused());
    EXPECT_THAT(form.ConfirmedAssignments(), IsEmpty());
}

TEST_F(BulkChanges, LetterColumnRefusesOtherLetters) {
    Start<THizliDegisiklik>(133);
    // Covers a lower case letter, a letter outside the column's set, a digit and an empty value.
    // Each refused editor is cancelled so that the next assignment can open its own.
    for (const auto& [column, value] : {std::pair{u"MEDENIHAL"_s, u"e"_s},
                                        {u"SSK_DURUM"_s, u"Ç"_s},
                                        {u"K5763_M24_TERKIN"_s, u"1"_s},
                                        {u"CINSIYET"_s, u""_s}}) {
        Assign(column, value);
        EXPECT_TRUE(wizard_->ConstValueEdit->Focused()) << column.toStdString();
        ClickOn(*wizard_->CancelBtn2);
    }
    EXPECT_THAT(wizard_->ConfirmedAssignments(), IsEmpty());
    // GRUP may be emptied, unlike CINSIYET above, so this assignment is confirmed.
    Assign(u"GRUP"_s, {});
    EXPECT_THAT(wizard_->ConfirmedAssignments(), testing::SizeIs(1));
    // From here on wizard_ is the monthly wizard, whose list of assignments starts empty; hence
    // the single assignment expected at the end.
    Start<THizliAylikDegisiklik>(134);
    Assign(u"UCRET_NEVI"_s, u"a"_s);
    EXPECT_THAT(wizard_->ConfirmedAssignments(), IsEmpty());
    ClickOn(*wizard_->CancelBtn2);
    Assign(u"UCRET_NEVI"_s, u"G"_s);
    EXPECT_THAT(wizard_->ConfirmedAssignments(), testing::SizeIs(1));
}

TEST_F(BulkChanges, UnknownCodeIsRefusedAndFailedChangeStoresNothing) {
    const QStringList before = Everything();
    auto& form = Start<THizliDegisiklik>(133);
    // No such group is defined, so the code is refused while it is being entered.
    Assign(u"GRUP"_s, u"YOK"_s);
    EXPECT_TRUE(form.ConstValueEdit->Focused());
    ClickOn(*form.CancelBtn2);
    Assign(u"MEDENIHAL"_s, u"D"_s);
    EXPECT_THAT(form.ConfirmedAssignments(), testing::SizeIs(1));
    // Lets the change fail at the employee's month. Everything is compared afterwards, so a row
    // stored before the failing statement would show up.
    Break(u"UPDATE SICILAY"_s);
    PressChange();
    EXPECT_TRUE(User.Shown.last().startsWith(Failed));
    EXPECT_EQ(Everything(), before);
}

TEST_F(BulkChanges, DefinedCodeIsAccepted) {
    // The code must exist in PERKOD2 before it can be assigned; an undefined one would be refused
    // like the group in the test above.
    Do("INSERT INTO PERKOD2 (GRUP_KOD) VALUES ('K')");
    Start<THizliDegisiklik>(133, u"1001"_s, u"1001"_s);
    Assign(u"KOD2"_s, u"K"_s);
    PressChange();
    EXPECT_THAT(Select("SELECT ISYERI, SICILNO FROM TBLSICIL WHERE KOD2 = 'K'"), ElementsAre(u"01|1001"_s));
    Start<THizliAylikDegisiklik>(134, u"1001"_s, u"1001"_s);
    Assign(u"DOVIZ_CINSI"_s, u"2"_s);
    PressChange();
    EXPECT_THAT(Select("SELECT ISYERI, SICILNO FROM TBLSICILAY WHERE DOVIZ_CINSI = 2"), ElementsAre(u"01|1001"_s));
}

TEST_F(BulkChanges, RaiseUpdatesPayrollLines) {
    BecomeHeadOffice();
    // The open month is January 2025. Leaving after it does not keep 1001 from the raise, whereas
    // 1003 left before it and must stay unchanged although the range includes that number. The
    // condition in others therefore covers 1003 as well.
    Do("UPDATE TBLSICIL SET CIKISTAR = '2025-03-31' WHERE ISYERI = '01' AND SICILNO = '1001'");
    Do("UPDATE TBLSICIL SET CIKISTAR = '2024-12-31' WHERE ISYERI = '01' AND SICILNO = '1003'");
    const QString others = u"ISYERI = '02' OR SICILNO > '1002'"_s;
    const QStringList before = Tables(u"TBLSICILAY TBLPUANTAJ"_s, others);
    Start<THizliAylikDegisiklik>(134, u"1001"_s, u"1003"_s);
    Assign(u"UCRETI"_s, u"10"_s, Calculation::Percentage);
    PressChange();

    EXPECT_THAT(User.Shown, ElementsAre(Done));
    EXPECT_NEAR(Number("SELECT SUM(TUTAR) FROM TBLPUANTAJ WHERE ISYERI = '01' AND SICILNO = '1001' AND TIP = 1"), 46200,
                0.005);
    // Employee 1002 now earns 181.50 an hour, for 225 hours and ten hours of overtime. His union due is one day's wage.
    EXPECT_NEAR(Number("SELECT SUM(TUTAR) FROM TBLPUANTAJ WHERE ISYERI = '01' AND SICILNO = '1002' AND TIP = 1"), 43560,
                0.015);
    // At 181.50, the 43,560 above is 225 hours plus ten hours of overtime at one and a half, or
    // 240 hours. A day has 7.5 hours, so the union due is 7.5 x 181.50 = 1,361.25.
    EXPECT_EQ(
        Number("SELECT TUTAR FROM TBLPUANTAJ WHERE ISYERI = '01' AND SICILNO = '1002' AND TIP = 3 AND SIRA_NO = 3"),
        1361.25);
    EXPECT_EQ(Tables(u"TBLSICILAY TBLPUANTAJ"_s, others), before);
}

TEST_F(BulkChanges, RepeatedEnterRaisesWageOnce) {
    Do("UPDATE TBLSICILAY SET UCRETI = 50000 WHERE ISYERI = '01' AND SICILNO = '1001'");
    Start<THizliAylikDegisiklik>(134, u"1001"_s, u"1001"_s);
    Assign(u"UCRETI"_s, u"10"_s, Calculation::Percentage);
    // The button needs the focus because Return is sent to the focused control. PressChange would
    // click only once.
    wizard_->ChangeBtn1->SetFocus();
    User.Box(mrOk);
    for (int i = 0; i < 3; ++i) Press("Return");
    // One raise gives 50,000 x 1.1 = 55,000; a second would give 60,500.
    EXPECT_EQ(Number("SELECT UCRETI FROM TBLSICILAY WHERE ISYERI = '01' AND SICILNO = '1001' AND YIL = 2025"), 55000);
}

// A raise of 30 percent brings 20,002.50 to 26,003.25, which is below the minimum wage of 26,005.50.
TEST_F(BulkChanges, RaiseNotesWagesBelowMinimumInEachCompany) {
    BecomeHeadOffice();
    // Everybody else gets 50,000, far above the minimum, so that just one employee in each company
    // is left to be noted.
    Do("UPDATE TBLSICILAY SET UCRETI = 50000; UPDATE TBLSICILAY SET UCRETI = 20002.5, UCRET_NEVI = 'A', NETTENGIT = "
       "'H' WHERE ISYERI || SICILNO IN ('011001', '021002')");
    // Opened without Start, because the second company has to be entered on the first page before
    // moving on.
    wizard_ = &Open<THizliAylikDegisiklik>(134);
    wizard_->sirket2->SetText(u"02"_s);
    ClickOn(*wizard_->NextBtn);
    Assign(u"UCRETI"_s, u"30"_s, Calculation::Percentage);
    PressChange();
    for (const QString& named : {u"İşyeri 01: şu personelin ücreti asgari ücretin altında (sicil no: 1001)"_s,
                                 u"İşyeri 02: şu personelin ücreti asgari ücretin altında (sicil no: 1002)"_s})
        EXPECT_TRUE(User.Shown.last().contains(named)) << User.Shown.last().toStdString();

    // Moves company 02 to February, rows and current month alike, while the user's own company
    // stays in January. The same wizard then has to pass over company 02 and say so.
    for (const QString& table : {u"TBLSICILAY"_s, u"TBLPUANTAJ"_s})
        Change(Sql(u"UPDATE %1 SET AY = 2 WHERE ISYERI = '02' AND YIL = 2025", Raw(table)));
    Do("UPDATE TBLSIRKET SET SIMDIKIAY = 2 WHERE ISYERI = '02'");
    PressChange();
    EXPECT_TRUE(User.Shown.last().contains(
        u"İşyeri 02 için işlem yapılmadı, çünkü o işyeri ile bulunduğunuz işyerinin açık ayları farklı."));
}

TEST_F(BulkChanges, NewWageKindUpdatesPayrollLines) {
    Do("UPDATE TBLSICILAY SET UCRETI = 1400 WHERE ISYERI = '01' AND SICILNO = '1001'");
    // 1004 already has the daily kind, so the change must leave the existing payroll lines of this
    // employee alone.
    Do("UPDATE TBLSICILAY SET UCRET_NEVI = 'G' WHERE ISYERI = '01' AND SICILNO = '1004'");
    const QStringList hadIt = Tables(u"TBLPUANTAJ"_s, u"ISYERI = '01' AND SICILNO = '1004'"_s);
    Start<THizliAylikDegisiklik>(134, u"1001"_s, u"1004"_s);
    Assign(u"UCRET_NEVI"_s, u"G"_s);
    PressChange();
    // Only the quantity is converted, not the wage: 25 days x 1,400 = 35,000 for 1001, and 25 x
    // 165 = 4,125 for 1002, whose 165 was paid by the hour before.
    EXPECT_THAT(Select("SELECT SICILNO, DEGER, TUTAR FROM TBLPUANTAJ WHERE ISYERI = '01' AND SICILNO <= '1002' AND "
                       "TIP = 1 AND SIRA_NO = 1 ORDER BY 1"),
                ElementsAre(u"1001|25|35000"_s, u"1002|25|4125"_s))
        << "187.5 hours are 25 days; Sundays have a line of their own";
    EXPECT_EQ(Tables(u"TBLPUANTAJ"_s, u"ISYERI = '01' AND SICILNO = '1004'"_s), hadIt);
}

// The union of 1003 takes a day's gross wage out of what she has agreed on.
TEST_F(BulkChanges, NewNetIsGrossedUpOnlyWhereNetIsAgreed) {
    Do("UPDATE TBLSICILAY SET SENDIKA = 'GIDA' WHERE SICILNO = '1003'");
    Start<THizliAylikDegisiklik>(134, u"1003"_s, u"1004"_s);
    Assign(u"NETI"_s, u"50000"_s);
    PressChange();
    EXPECT_THAT(User.Shown, ElementsAre(Done));
    // A day's gross is a thirtieth of the monthly wage. It is read after the change because the
    // due depends on the new gross.
    const double dues = Number("SELECT UCRETI / 30 FROM TBLSICILAY WHERE ISYERI = '01' AND SICILNO = '1003'");
    EXPECT_NEAR(Pay(u"1003"_s).net_ucret, 50000 - dues, 0.01);
    // No net wage is agreed with 1004, so the entered NETI is stored but the gross stays at
    // 65,000.
    EXPECT_EQ(One("SELECT UCRETI, NETI FROM TBLSICILAY WHERE SICILNO = '1004'"), u"65000|50000");
}

// Employee 1003 has an agreed net wage of 35,000, so a higher gross would last for this month only. The wage of 1001 is
// in dollars, so a raise in liras would last only until the next exchange rate is entered.
TEST_F(BulkChanges, RaiseSkipsAgreedNetAndCurrencyWages) {
    Do("UPDATE TBLSICILAY SET DOVIZ_CINSI = 1, DOVIZ_MAAS = 1000 WHERE ISYERI = '01' AND SICILNO = '1001'");
    const QStringList before = Tables(u"TBLSICILAY TBLPUANTAJ"_s, u"SICILNO = '1001'"_s);
    Start<THizliAylikDegisiklik>(134, u"1001"_s, u"1003"_s);
    Assign(u"UCRETI"_s, u"10"_s, Calculation::Percentage);
    PressChange();
    EXPECT_TRUE(User.Shown.last().contains(u"net ücretle çalışanların ücreti değişmedi (sicil no: 1003)"_s));
    EXPECT_TRUE(User.Shown.last().contains(u"döviz ücretiyle çalışanların ücreti değişmedi (sicil no: 1001)"_s));
    EXPECT_EQ(Tables(u"TBLSICILAY TBLPUANTAJ"_s, u"SICILNO = '1001'"_s), before);
    // Calculates the pay again: the agreed net must still come out after the run.
    EXPECT_NEAR(Pay(u"1003"_s).net_ucret, 35000, 0.005);
}

TEST_F(BulkChanges, NewWageCodeCreatesItsLines) {
    // 1001 already has the code AYLIK. Those lines must survive, and the question counts only the
    // other two employees of the range.
    const QString hadIt = u"ISYERI = '01' AND SICILNO = '1001'"_s;
    const QStringList before = Tables(u"TBLPUANTAJ"_s, hadIt);
    Start<THizliAylikDegisiklik>(134, u"1001"_s, u"1003"_s);
    Assign(u"HESAPKODU"_s, u"AYLIK"_s);
    PressChange();
    // The question comes first in the list. value(0) gives an empty text if nothing was shown, so
    // the check fails instead of reading past the end.
    EXPECT_TRUE(User.Shown.value(0).startsWith(u"Hesap kodu değişince 2 personelin bu aya ait puantajı"));
    EXPECT_EQ(User.Shown.last(), Done);
    EXPECT_EQ(
        Number("SELECT TUTAR FROM TBLPUANTAJ WHERE ISYERI = '01' AND SICILNO = '1003' AND TIP = 2 AND SIRA_NO = 2"),
        1500);
    // The new lines have to cover the full month of 30 days.
    EXPECT_EQ(Number("SELECT SUM(DEGER) FROM TBLPUANTAJ WHERE ISYERI = '01' AND SICILNO = '1003' AND TIP = 1"), 30);
    EXPECT_EQ(Tables(u"TBLPUANTAJ"_s, hadIt), before);
}

// January has been opened again. Employee 1007 left on 15 January and re-entered in March.
TEST_F(BulkChanges, NewWageCodeCountsOnlyEmployedDays) {
    // The card now shows only the entry in March, so the days worked in January cannot be taken
    // from it.
    Do("UPDATE TBLSICIL SET GIRISTAR = '2025-03-10', CIKISTAR = NULL WHERE SICILNO = '1007'; INSERT INTO TBLGIRCIK "
       "(ISYERI, SICILNO, GIRISTAR) VALUES ('01', '1007', '2025-03-10')");
    Start<THizliAylikDegisiklik>(134, u"1007"_s, u"1007"_s);
    Assign(u"HESAPKODU"_s, u"ISCI"_s);
    PressChange();
    // From 1 to 15 January are 15 days; a full month would give 30.
    EXPECT_EQ(Number("SELECT SUM(DEGER) FROM TBLPUANTAJ WHERE ISYERI = '01' AND SICILNO = '1007' AND TIP = 1"), 15);
}

TEST_F(BulkChanges, ChangeNeedsRightsInOtherCompany) {
    BecomeHeadOffice();
    const TUserRightRecord all{.view = u'E', .insert = u'E', .edit = u'E', .remove = u'E'};
    Allow(134, all);
    // Runs one change over both companies with the given rights in company 02 and tells whether
    // any row changed. The wizard is opened anew each time, after the rights have been set.
    const auto change = [this](const TUserRightRecord& there, const QString& column, const QString& value) {
        AllowIn(u"02"_s, 134, there);
        const QStringList before = Everything();
        wizard_ = &Open<THizliAylikDegisiklik>(134);
        wizard_->sirket2->SetText(u"02"_s);
        ClickOn(*wizard_->NextBtn);
        Assign(column, value);
        PressChange();
        return Everything() != before;
    };
    // The user has all rights in the own company, yet nothing may change there either: a missing
    // right in company 02 stops the whole run.
    EXPECT_FALSE(change({.view = u'E', .insert = u'E'}, u"ASGARI_UCRETLI"_s, u"E"_s));
    EXPECT_TRUE(User.Shown.last().contains(u"İşyeri 02: Değişiklik kaydedilmedi. Kayıt düzeltme yetkiniz yok!"_s))
        << User.Shown.last().toStdString();
    // The right to edit is enough for a plain value; inserting is not needed.
    EXPECT_TRUE(change({.view = u'E', .edit = u'E'}, u"ASGARI_UCRETLI"_s, u"E"_s));
    // A new wage code deletes payroll lines and creates others, so it needs the rights to delete and to insert.
    EXPECT_FALSE(change({.view = u'E', .insert = u'E', .edit = u'E'}, u"HESAPKODU"_s, u"AYLIK"_s));
    EXPECT_TRUE(User.Shown.last().contains(u"02 işyerinde Ocak 2025 ayında kayıt silme yetkiniz"_s))
        << User.Shown.last().toStdString();
    EXPECT_TRUE(change(all, u"HESAPKODU"_s, u"AYLIK"_s));
}

TEST_F(BulkChanges, LookupsHideCompanyWithoutRights) {
    // 0001 sorts before 1001, so it would come first in any list that included company 02.
    Do("INSERT INTO TBLSICIL (ISYERI, SICILNO, ADI) VALUES ('02', '0001', 'BAŞKA')");
    BecomeHeadOffice();
    Allow(133, {.view = u'E', .edit = u'E'});
    AllowIn(u"02"_s, 133, {});
    auto& form = Open<THizliDegisiklik>(133);
    form.sirket2->SetText(u"02"_s);
    // Opens the list behind a button and returns its first entry. The buttons lead to two kinds of
    // window with differently laid out grids, so the cell depends on which one appears.
    const auto firstOf = [this](TControl& button) {
        QString first;
        User.Form([&first](TForm& list) {
            const auto* lookup = dynamic_cast<TLookupWindow*>(&list);
            first = lookup ? lookup->Liste->Cells(0, 1) : dynamic_cast<TDispDataForm&>(list).DataDisp_Grid->Cells(1, 1);
        });
        ClickOn(button);
        return first.trimmed();
    };
    EXPECT_EQ(firstOf(*form.sicilno1Reh), u"1001");
    ClickOn(*form.NextBtn);
    Choose(*form.SahaLB1, form.Kisit_Fields, u"SICILNO"_s);
    ClickOn(*form.IncBtn1);
    EXPECT_EQ(firstOf(*form.BrowseBtn1), u"1001");
    ClickOn(*form.EditBtn1);
    EXPECT_EQ(firstOf(*form.RehBtn1), u"1001");
}

TEST_F(BulkChanges, ConversionPaysCurrencyWagesAtEnteredRate) {
    // 1001 and 1003 are to be converted. 1006 is made to fail further down, 1005 has the currency
    // but is given no amount, and 1004 has another currency.
    Do("UPDATE TBLSICILAY SET DOVIZ_CINSI = 1, DOVIZ_MAAS = 1000 WHERE SICILNO IN ('1001', '1003', '1006')");
    Do("UPDATE TBLSICILAY SET DOVIZ_CINSI = 1 WHERE SICILNO = '1005'");
    Do("UPDATE TBLSICILAY SET DOVIZ_CINSI = 2, DOVIZ_MAAS = 1000 WHERE SICILNO = '1004'");
    const QString others = u"ISYERI = '02' OR SICILNO NOT IN ('1001', '1003')"_s;
    const QStringList before = Tables(u"TBLSICILAY TBLPUANTAJ"_s, others);
    // A missing currency and a missing rate are each refused with their own message before the
    // real run.
    Convert({}, u"35,5"_s);
    EXPECT_EQ(User.Shown.last(), u"Döviz Cinsi Girilmeli !...");
    Convert(u"1"_s, {});
    EXPECT_EQ(User.Shown.last(), u"Kur sıfırdan büyük olmalıdır.");
    // Makes a statement for 1006 fail. The other employees must still be converted, and 1006 must
    // keep the old rows.
    Break(u"'1006' AND YIL = 2025 AND AY = 1 AND AYICI = 0 AND EXISTS"_s);
    Convert(u"1"_s, u"35,5"_s);

    EXPECT_THAT(
        User.Shown.last().toStdString(),
        testing::ContainsRegex("tamamlandı.\r\nSİCİL NO : 1005 AKTARILAMADI.*\r\nSİCİL NO : 1006 AKTARILAMADI"));
    EXPECT_EQ(Number("SELECT UCRETI FROM TBLSICILAY WHERE ISYERI = '01' AND SICILNO = '1001'"), 35500);
    EXPECT_NEAR(Number("SELECT SUM(TUTAR) FROM TBLPUANTAJ WHERE ISYERI = '01' AND SICILNO = '1001' AND TIP = 1"), 35500,
                0.015);
    // With an agreed net wage the converted amount, 1,000 x 35.5 = 35,500, becomes the net and not
    // the gross.
    EXPECT_EQ(Number("SELECT NETI FROM TBLSICILAY WHERE ISYERI = '01' AND SICILNO = '1003'"), 35500);
    EXPECT_NEAR(Pay(u"1003"_s).net_ucret, 35500, 0.015);
    EXPECT_EQ(Tables(u"TBLSICILAY TBLPUANTAJ"_s, others), before);
}

// The first part of the month has already deducted the union due. At the rate of 36, employee 1003 has a net wage of
// 36,000, of which 18 days are left.
TEST_F(BulkChanges, NewRateInSecondPartPaysOnlyItsDays) {
    Do("UPDATE TBLSICILAY SET DOVIZ_CINSI = 1, DOVIZ_MAAS = CASE SICILNO WHEN '1002' THEN 5 ELSE 1000 END WHERE ISYERI "
       "= '01' AND SICILNO IN ('1002', '1003')");
    // Leaves 90 hours or 12 days in the first part, out of 225 hours or 30 days.
    Do("UPDATE TBLPUANTAJ SET DEGER = CASE WHEN SIRA_NO > 1 THEN 0 WHEN SICILNO = '1002' THEN 90 ELSE 12 END WHERE "
       "ISYERI = '01' AND TIP = 1");
    Convert(u"1"_s, u"35"_s);
    BatchRun opening({});
    ClosePartOfMonth(opening, RestOfMonth::RemainingDays);
    // Closing the part has changed the company's period, so it is loaded again before the second
    // conversion works on the rest of the month.
    ReloadCompanyPeriod();
    Convert(u"1"_s, u"36"_s);
    // 225 - 90 = 135 hours remain, at 5 x 36 = 180 each, which makes 24,300. No other line may
    // have an amount, since the union due was taken in the first part.
    EXPECT_THAT(Select("SELECT TIP, TUTAR FROM TBLPUANTAJ WHERE ISYERI = '01' AND SICILNO = '1002' AND AYICI = 0 AND "
                       "TUTAR <> 0"),
                ElementsAre(u"1|24300"_s));
    // 36,000 x 18 / 30 = 21,600.
    EXPECT_NEAR(Pay(u"1003"_s).net_ucret, 21600, 0.015);
}

TEST_F(BulkChanges, BulkDeletionRemovesOnlyEarlierLeavers) {
    BecomeHeadOffice();
    Do("UPDATE TBLSICIL SET CIKISTAR = '2024-12-31' WHERE SICILNO = '1001'");
    // A leaving date of 1 January 1900 counts as none, so 1002 has to stay although it lies before
    // the chosen month.
    Do("UPDATE TBLSICIL SET CIKISTAR = '1900-01-01' WHERE SICILNO = '1002'");
    // Only the type 3 entry with the key 01_1001 goes with the employee. The same key under type 2
    // has to remain.
    Do("INSERT INTO EVRAK (TABLOTIPI, KOD) VALUES (3, '01_1001'), (3, '01_1002'), (2, '01_1001')");
    Do("INSERT INTO TBLBEMKATILIM (ISYERI, SICILNO, BASTARIH) VALUES ('01', '1001', '2024-01-01'); INSERT INTO "
       "TBLFPUAN "
       "(ISYERI, SICILNO, YIL, AY, AYICI) VALUES ('01', '1001', 2024, 11, 0); INSERT INTO TBLK5510M80SARKAN (ISYERI, "
       "SICILNO, YIL, AY, REFYIL, REFAY, TUTAR) VALUES ('01', '1001', 2024, 12, 2024, 12, 5000)");
    InDialog<TTopluSilmeForm>(128, [&](TTopluSilmeForm& form) {
        // The form proposes the month before the open one.
        EXPECT_EQ(QString(form.ay->Text() + u'/' + form.yil->Text()), u"12/2024");
        form.yil->SetText(u"9999"_s);
        ClickOn(*form.Tamambn);
        EXPECT_TRUE(form.yil->Focused());
        KeepPicture(form, "mass_delete");
        const QStringList before = Everything();
        // December 2025 would also take in 1007, who left in January 2025 and is the one person
        // the question mentions. Answering no must leave every compared row as it was.
        form.yil->SetText(u"2025"_s);
        User.Box(mrNo);
        ClickOn(*form.Tamambn);
        EXPECT_TRUE(User.Shown.last().contains(u"Silinecek personelden 1 kişi bu yıl çalışmış"));
        EXPECT_EQ(Everything(), before);
        form.yil->SetText(u"2024"_s);
        User.Box(mrYes);
        User.Box(mrOk);
        ClickOn(*form.Tamambn);
    });
    // 1001 of company 02 has the same leaving date but stays, as the deletion covers the user's
    // own company.
    EXPECT_THAT(Select("SELECT ISYERI, SICILNO FROM TBLSICIL WHERE CIKISTAR IS NOT NULL ORDER BY 1, 2"),
                ElementsAre(u"01|1002"_s, u"01|1007"_s, u"02|1001"_s, u"02|1002"_s));
    EXPECT_EQ(Number("SELECT COUNT(*) FROM TBLSICIL"), 15);
    EXPECT_THAT(Tables(u"ES_COCUK TBLSICIZIN TBLBEMKATILIM TBLFPUAN TBLK5510M80SARKAN TBLKIDEMPUA"_s,
                       u"ISYERI = '01' AND SICILNO = '1001'"_s),
                IsEmpty())
        << "for whoever gets the number next";
    EXPECT_THAT(Select("SELECT TABLOTIPI, KOD FROM EVRAK ORDER BY 1"), ElementsAre(u"2|01_1001"_s, u"3|01_1002"_s));
}

TEST_F(BulkChanges, LockedCardIsSkippedAndNoted) {
    Do("UPDATE TBLSICILAY SET DOVIZ_CINSI = 1, DOVIZ_MAAS = 1000 WHERE SICILNO = '1001'");
    // Of these four locks only the first one stops a change: the second is in another company, the
    // third is against deletion only, and the last belongs to the user who runs the change.
    LockCard(u"01"_s, u"1001"_s);
    LockCard(u"02"_s, u"1002"_s);
    LockCard(u"01"_s, u"1003"_s, bkiSilme);
    LockCard(u"01"_s, u"1004"_s, bkiTumu, Session().Zelvar_User());
    const QString locked = u"ISYERI = '01' AND SICILNO = '1001'"_s;
    // Taken after the currency has been set, so it also shows that the conversion passes over the
    // locked 1001.
    const QStringList before = Tables(u"TBLSICIL TBLSICILAY TBLPUANTAJ"_s, locked);

    Start<THizliDegisiklik>(133, u"1001"_s, u"1004"_s);
    Assign(u"TEL"_s, u"7"_s);
    PressChange();
    EXPECT_THAT(Select("SELECT SICILNO FROM TBLSICIL WHERE TEL = '7' ORDER BY 1"),
                ElementsAre(u"1002"_s, u"1003"_s, u"1004"_s));
    Start<THizliAylikDegisiklik>(134, u"1001"_s, u"1002"_s);
    Assign(u"UCRETI"_s, u"200"_s);
    PressChange();
    EXPECT_EQ(Number("SELECT UCRETI FROM TBLSICILAY WHERE ISYERI = '01' AND SICILNO = '1002'"), 200);
    Do("UPDATE TBLSICILAY SET DOVIZ_CINSI = 1, DOVIZ_MAAS = 1000 WHERE SICILNO = '1002'");
    Convert(u"1"_s, u"2"_s);
    // 1,000 x 2 = 2,000 replaces the 200 just entered.
    EXPECT_EQ(Number("SELECT UCRETI FROM TBLSICILAY WHERE ISYERI = '01' AND SICILNO = '1002'"), 2000);

    // Each of the three runs finishes and names the same locked card once.
    EXPECT_EQ(User.Shown, QStringList(3, Done + u"\r\n"_s + LockedCardText(u"01"_s, u"1001"_s)));
    EXPECT_EQ(Tables(u"TBLSICIL TBLSICILAY TBLPUANTAJ"_s, locked), before);
}

TEST_F(BulkChanges, BulkDeletionKeepsCardLockedAgainstDeletion) {
    Do("UPDATE TBLSICIL SET CIKISTAR = '2024-12-31' WHERE SICILNO IN ('1001', '1002', '1003')");
    // A lock against deletion protects 1001, while one against updating does not keep 1002 from
    // being deleted.
    LockCard(u"01"_s, u"1001"_s, bkiSilme);
    LockCard(u"01"_s, u"1002"_s, bkiGuncelleme);
    InDialog<TTopluSilmeForm>(128, [&](TTopluSilmeForm& form) {
        User.Box(mrYes);
        User.Box(mrOk);
        ClickOn(*form.Tamambn);
    });
    // The first text is the question before the deletion, whose wording does not matter here.
    EXPECT_THAT(User.Shown, ElementsAre(testing::_, Done + u"\r\n"_s + LockedCardText(u"01"_s, u"1001"_s)));
    EXPECT_EQ(One("SELECT SICILNO FROM TBLSICIL WHERE ISYERI = '01' AND SICILNO <= '1003'"), u"1001");
    // The lock on 1002 has gone together with the card, and only that on 1001 is left.
    EXPECT_EQ(One("SELECT KEYDATA FROM TBLLOCKEDDATAMAS"), u"01#$$#1001");
}
