/*
 * Drives the company, law, parameter, payroll and receipt windows through typed keys and clicks,
 * then compares the screen with the rows the database holds afterwards. Tests share a fixture with
 * a test company, whose current month can be moved before a window is opened. Expected message
 * boxes are answered in advance through User.Box, ahead of the key or click that raises them.
 * Several tests change rows directly while a window is open, to show that a save leaves other
 * people's values alone and that open windows take up new parameters.
 */
#include <gmock/gmock.h>

#include "framework/controls/zel_bit_button.h"
#include "module/common/workplace_number.h"
#include "module/engine/incentives/treasury_points.h"
#include "module/entry/puan_bil_form.h"
#include "module/records/harcama.h"
#include "module/records/isyeri.h"
#include "module/records/ozelpar_form.h"
#include "module/records/yas_par_form.h"
#include "module/shell/table_editor_parts.h"
#include "tests/support/payroll_desktop.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// Selecting everything first makes the typed text replace the old value. Typing an empty text
// would send no key and leave that value standing, so Delete clears it instead.
void Overtype(TWinControl& field, const QString& text) {
    field.SetFocus();
    Press("Ctrl+A");
    text.isEmpty() ? Press("Delete") : Type(text);
}

// Employee 1001 earns 30,000 in January 2023.
class CompanyParameters : public testing::Test, protected PayrollDesktop {
protected:
    CompanyParameters() : PayrollDesktop([](SqlDriver& driver) { CreateTestCompany(driver); }, Recorded) {}

    // The year and month must be in the table before the main form reads its parameters again;
    // windows opened afterwards then work in that month.
    void SetCurrentMonth(int year, int month) {
        Change(Sql(u"UPDATE TBLSIRKET SET SIMDIKIYIL = %1, SIMDIKIAY = %2", year, month));
        MirMainForm->CallWhenFormCreated();
        MirMainForm->ReadParametersAgain();
    }
    TOzelparForm& OpenSecondPage() {
        auto& form = Open<TOzelparForm>(13);
        form.Sayfalar->SetActivePage(form.Sayfa2);
        // Lets the page change finish before a test clicks or types on the second page.
        Settle();
        return form;
    }
};

}  // namespace

TEST_F(CompanyParameters, CompanyCardIsCopiedToCurrentMonth) {
    SetCurrentMonth(2023, 2);
    // Stored directly, not typed, so the 40 expected below shows that the month's row also
    // receives card values the user did not touch.
    Change(u"UPDATE TBLSIRKET SET FP_YEDEK2 = 40"_s);
    auto& form = Open<Tisyeri>(1);
    KeepPicture(form, "program_1_1");
    // The second pass must overwrite the month's row: the query still has to return exactly one
    // row, now with 200.
    for (const QString& amount : {u"100"_s, u"200"_s}) {
        Overtype(*form.FP_YEDEK1, amount);
        form.Sayfalar->SetActivePage(form.SayfaResmi);
        // The letter is dropped from the code, so 10a71 is stored as 1071.
        Overtype(*form.NACE_KODU, u"10a71"_s);
        Overtype(*form.VD_KODU, u"034252"_s);
        form.web->SetFocus();
        KeepPicture(form, "program_1_2");
        // No F5 is pressed here: leaving this last field with Tab is what stores the card.
        Press("Tab");
        EXPECT_THAT(Rows(u"SELECT AYICI, F_YEDEK1, F_YEDEK2, NACE_KODU, VD_KODU FROM TBLSIRKETAY WHERE AY = 2"_s),
                    ElementsAre(u"0|%1|40|1071|034252"_s.arg(amount)));
        EXPECT_EQ(Text(*MirMainForm->xqPerGenel, u"FP_YEDEK1"), amount);
    }
}

TEST_F(CompanyParameters, PortalLoginIsStoredEncrypted) {
    // A login stored earlier as plain text must still be readable in the form; only the next save
    // replaces it with the encrypted form.
    Change(u"UPDATE TBLKODPRM SET YEDEK2 = 'eski 1 a b'"_s);
    auto& form = Open<Tisyeri>(1);
    EXPECT_EQ(form.SgkKullanici->Text(), u"eski 1 a b");
    Overtype(*form.SgkKullanici, u"10000000146 2 gizli şifre"_s);
    Press("F5");
    EXPECT_EQ(PortalCredentialsText(u"01"_s), u"10000000146 2 gizli şifre");
    EXPECT_THAT(Rows(u"SELECT YEDEK2 FROM TBLKODPRM WHERE YEDEK2 LIKE '%gizli%'"_s), IsEmpty());
}

TEST_F(CompanyParameters, ViewRightDoesNotShowPortalLogin) {
    Allow(13, {.view = u'E', .edit = u'E'});
    Allow(1, {.view = u'E'});
    // Program 13 is open with an edit right while program 1 has only a view right, so the check
    // has to go by the right of the card's own program.
    Open<TOzelparForm>(13);
    auto& form = Open<Tisyeri>(1);
    User.Box(mrOk);
    ClickOn(*form.cbKarakterGoster);
    EXPECT_FALSE(form.cbKarakterGoster->Checked());
    EXPECT_EQ(form.SgkKullanici->PasswordChar(), u"*");
    // The card stays open while its right changes, so the right has to be looked up at the click
    // and not remembered from opening.
    Allow(1, {.view = u'E', .edit = u'E'});
    ClickOn(*form.cbKarakterGoster);
    EXPECT_EQ(form.SgkKullanici->PasswordChar(), QString());
}

TEST_F(CompanyParameters, SaveKeepsValuesStoredByOthers) {
    auto& card = Open<Tisyeri>(1);
    auto& parameters = OpenSecondPage();
    // Both windows were opened before these updates and still hold the older values. Writing back
    // whole records would undo them; each save may only store what was changed in its own window.
    Change(u"UPDATE TBLSIRKET SET TEH_ORANI = 3"_s);
    Change(u"UPDATE TBLSIRKETAY SET ASGARIUCRETDESTEKTUTAR = 500"_s);
    Change(u"UPDATE TBLGLOB SET BEMORAN = 4, ASGUCRDV_MUAF = 'E', ASGUCRGV_MUAF = 'H'"_s);
    ClickOn(*parameters.CBSakMuaf);
    ClickOn(*parameters.BtnTamam);
    // Only the first E comes from the click; 4, E and H are the values stored behind the window's
    // back.
    EXPECT_THAT(
        Rows(u"SELECT C_YEDEK1, BEMORAN, ASGUCRDV_MUAF, ASGUCRGV_MUAF FROM TBLGLOB WHERE YIL = 2023 AND AY = 1"_s),
        ElementsAre(u"E|4|E|H"_s));
    // The parameter window was used last, so the card must be in front and focused before keys are
    // sent, or F5 would reach the wrong window.
    card.BringToFront();
    card.SetFocus();
    Settle();
    Overtype(*card.FP_YEDEK1, u"100"_s);
    Press("F5");
    // The card's save copies the 3 from TBLSIRKET and its own 100 into the month's row, while the
    // 500 found only in that row survives.
    EXPECT_THAT(
        Rows(u"SELECT TEH_ORANI, F_YEDEK1, ASGARIUCRETDESTEKTUTAR FROM TBLSIRKETAY WHERE YIL = 2023 AND AY = 1"_s),
        ElementsAre(u"3|100|500"_s));
}

TEST_F(CompanyParameters, WrongCodesAndZeroHoursAreRefused) {
    auto& form = Open<Tisyeri>(1);
    // A refusal must show the given text and keep the focus in the field. F6 then discards the
    // wrong input, so the next case starts from the stored record.
    const auto expectRefusal = [&](TWinControl& field, const QString& typed, const char* key, const QString& why) {
        Overtype(field, typed);
        User.Box(mrOk);
        Press(key);
        EXPECT_EQ(User.Shown.last(), why);
        EXPECT_EQ(form.ActiveControl(), &field);
        Press("F6");
    };
    expectRefusal(*form.defhesap, {}, "Tab", GetIdText(383));
    expectRefusal(*form.defhesap, u"YOK"_s, "Tab", GetIdText(385));
    // This account exists only for December 2022. The current month is January 2023, so it is
    // refused with the same text as an unknown code.
    Change(u"INSERT INTO TBLHESAP (ISYERI, HESAPKODU, YIL, AY, AYICI) VALUES ('01', 'ESKI', 2022, 12, 0)"_s);
    expectRefusal(*form.defhesap, u"ESKI"_s, "Tab", GetIdText(385));
    expectRefusal(*form.gunluk_saat, u"0"_s, "F5", GetIdText(500));
    // Moving backwards out of the emptied field raises no box, so the save itself has to catch the
    // missing account.
    Overtype(*form.defhesap, {});
    Press("Shift+Tab");
    User.Box(mrOk);
    Press("F5");
    EXPECT_EQ(User.Shown.last(), GetIdText(263));
    Press("F6");
    form.Sayfalar->SetActivePage(form.SayfaResmi);
    expectRefusal(*form.VD_KODU, u"MODA"_s, "F5",
                  u"Vergi dairesini listeden seçiniz. Listede yoksa 6 haneli kodunu giriniz."_s);
    EXPECT_THAT(Rows(u"SELECT DEFHESAP, GUNLUK_SAAT FROM TBLSIRKET"_s), ElementsAre(u"AYLIK|7.5"_s));
}

TEST_F(CompanyParameters, OpenPayrollWindowUsesNewParameters) {
    auto& payroll = Open<TPuanBilForm>(24);
    // The payroll window stays open throughout; entering the employee number again and leaving the
    // field makes it calculate with the parameters now in force.
    const auto paid = [&] {
        payroll.BringToFront();
        Settle();
        Overtype(*payroll.SicNo, u"1001"_s);
        Press("Tab");
        return payroll.odenecek->Text();
    };
    EXPECT_EQ(paid(), u"22.799,28");

    auto& law = Open<TYasParForm>(14);
    Overtype(*law.ASG_UCRET, u"20000"_s);
    Overtype(*law.SSK_TAB, u"20000"_s);
    // A ceiling below the salary of 30,000 limits the premium base: 15 per cent of 25,000 gives
    // 3,750.
    Overtype(*law.SSK_TAV, u"25000"_s);
    Press("F5");
    // Daily limits are a thirtieth of the monthly ones: 20,000 / 30 = 666.67 and 25,000 / 30 =
    // 833.33.
    EXPECT_EQ(law.GunlukTaban->Text(), u"666,67");
    EXPECT_EQ(law.GunlukTavan->Text(), u"833,33");
    KeepPicture(law, "program_14");
    Press("Escape");
    // Premiums are 3,750, income tax is 3,937.50 less 2,550, and stamp tax 227.70 less 151.80.
    EXPECT_EQ(paid(), u"24.786,60");

    auto& switches = OpenSecondPage();
    ClickOn(*switches.CBasgucrDvMuaf);
    KeepPicture(switches, "program_13_2");
    ClickOn(*switches.BtnTamam);
    // Without the stamp tax exemption the employee pays 151.80 more: 24,786.60 - 151.80 =
    // 24,634.80.
    EXPECT_EQ(paid(), u"24.634,80");
}

TEST_F(CompanyParameters, TreasuryPointsApplyFromTheirMonthOn) {
    Change(u"UPDATE TBLSICILAY SET K5763_M24_TERKIN = 'E' WHERE SICILNO = '1001'"_s);
    // Opens a new payroll window for each reading and closes it again, so no amount from an
    // earlier calculation is read.
    const auto remitted = [this] {
        const QString text = Open<TPuanBilForm>(24).SSKTerkin->Text();
        Press("Escape");
        return text;
    };
    EXPECT_EQ(remitted(), u"1.500,00");  // five per cent of 30,000
    auto& law = Open<TYasParForm>(14);
    Overtype(*law.HazinePuani, u"4"_s);
    // F6 throws the unsaved 4 away and brings back the stored 5.
    Press("F6");
    EXPECT_EQ(law.HazinePuani->Text(), u"5");
    Change(u"UPDATE TBLGLOB SET ASG_UCRET = 1"_s);  // as if by a colleague
    Overtype(*law.HazinePuani, u"2"_s);
    Press("F5");
    EXPECT_EQ(law.HazinePuani->Text(), u"2");
    // Saving the points also refreshes the window, which now shows the colleague's wage instead of
    // writing its older one back.
    EXPECT_EQ(law.ASG_UCRET->AsFloat(), 1);
    Press("Escape");
    // Two per cent of 30,000.
    EXPECT_EQ(remitted(), u"600,00");
    const CompanyMonth month = CompanyMonth::Current();
    // A new rate counts from the month it was entered in: December 2022 keeps 5, while January
    // 2024, twelve months on, takes over 2.
    EXPECT_EQ(TreasuryPoints(month.Shifted(-1)), 5);
    EXPECT_EQ(TreasuryPoints(month.Shifted(12)), 2);
}

TEST_F(CompanyParameters, JanuarysMinimumWageIsEditedInLaterMonthsUntil2021) {
    const auto wages = [this](int year) {
        return Rows(Sql(u"SELECT ASG_UCRET FROM TBLGLOB WHERE YIL = %1 AND AY <= 2 ORDER BY AY", year));
    };
    SetCurrentMonth(2021, 2);
    Overtype(*Open<TYasParForm>(14).IlkAyAsgUcret, u"3600"_s);
    Press("Tab");
    Press("F5");
    // Typed in February, the 3,600 goes to January's row; February keeps its own 3,577.5.
    EXPECT_THAT(wages(2021), ElementsAre(u"3600"_s, u"3577.5"_s));
    Press("Escape");

    SetCurrentMonth(2022, 2);
    auto& form = Open<TYasParForm>(14);
    // From 2022 on the January field is locked, and a new wage changes February's row alone.
    EXPECT_FALSE(form.IlkAyAsgUcret->Enabled());
    Overtype(*form.ASG_UCRET, u"5100"_s);
    Press("F5");
    EXPECT_THAT(wages(2022), ElementsAre(u"5004"_s, u"5100"_s));
}

TEST_F(CompanyParameters, MissingLegalParametersAreCreated) {
    // Both months get the same four rates, so the differences below come from the month alone.
    for (const int month : {5, 6}) {
        Change(
            Sql(u"INSERT INTO TBLGLOB (ISYERI, YIL, AY, ISCI_MAL_EME, ISCI_SGDP_EME, ISCI_ISZ_EME, ISCI_TAS_EME) "
                "VALUES ('01', 2000, %1, 9, 7.5, 2, 40)",
                month));
        SetCurrentMonth(2000, month);
        auto& form = Open<TYasParForm>(14);
        // May adds 9 and 7.5 to 16.5. June also counts the 2, whose field appears only then, and
        // reaches 18.5. The 40 is in neither total.
        EXPECT_EQ(form.IsEmTop->Text(), month == 5 ? u"16,5" : u"18,5");
        EXPECT_EQ(form.ISCI_ISZ_NOR->Visible(), month == 6);
        Press("Escape");
    }
    // No row exists for 2099, so saving has to create one, and the main form must then find it as
    // well.
    SetCurrentMonth(2099, 1);
    Overtype(*Open<TYasParForm>(14).ASG_UCRET, u"33030"_s);
    Press("F5");
    EXPECT_THAT(Rows(u"SELECT ISYERI, AY, ASG_UCRET, ASGUCRGV_MUAF, ASGUCRDV_MUAF FROM TBLGLOB WHERE YIL = 2099"_s),
                ElementsAre(u"01|1|33030|E|E"_s));  // E: the minimum wage is exempt from both taxes
    EXPECT_EQ(Amount(*MirMainForm->glob, u"ASG_UCRET"), 33030);
}

TEST_F(CompanyParameters, SettingsOfMonthWithoutRowsAreStored) {
    SetCurrentMonth(2099, 1);
    auto& form = OpenSecondPage();
    ClickOn(*form.CBasgucrGvMuaf);
    Overtype(*form.yedek16, u"1000"_s);
    ClickOn(*form.BtnTamam);
    // A support amount without a rate stops the save and moves the focus to the rate, which is why
    // the next text can be typed without choosing a field.
    EXPECT_EQ(form.ActiveControl(), form.neBEMOran);
    Type(u"3,5"_s);
    // Month 13 must be refused in either pair, with nothing written to TBLGLOB. Correcting it to
    // 12 before the next round leaves only the second pair wrong there.
    for (const auto& [year, month] : std::initializer_list<std::pair<TWinControl*, TWinControl*>>{
             {form.edtIlaveAgiBasYil, form.edtIlaveAgiBasAy}, {form.ASGARIUCRETBAZYIL, form.ASGARIUCRETBAZAY}}) {
        Overtype(*year, u"2023"_s);
        Overtype(*month, u"13"_s);
        User.Box(mrOk);
        ClickOn(*form.BtnTamam);
        EXPECT_EQ(form.ActiveControl(), month);
        EXPECT_THAT(Rows(u"SELECT AY FROM TBLGLOB WHERE YIL = 2099"_s), IsEmpty());
        Overtype(*month, u"12"_s);
    }
    ClickOn(*form.BtnTamam);
    EXPECT_THAT(Rows(u"SELECT ASGUCRGV_MUAF, ASGUCRDV_MUAF, BEMORAN, ILAVEAGIBASAY FROM TBLGLOB WHERE YIL = 2099"_s),
                ElementsAre(u"E|H|3.5|12"_s));
    EXPECT_THAT(Rows(u"SELECT ASGARIUCRETBAZYIL, ASGARIUCRETDESTEKTUTAR FROM TBLSIRKETAY WHERE YIL = 2099"_s),
                ElementsAre(u"2023|1000"_s));
}

TEST_F(CompanyParameters, MinimumWageSupportBelongsToCurrentPart) {
    Change(u"UPDATE TBLKODPRM SET YEDEK16 = 1, YEDEK6 = 'E', YEDEK7 = 1, IZINKOD = NULL"_s);
    Change(u"UPDATE TBLGLOB SET BEMORAN = 0"_s);
    // Has to run before the insert below, because it changes every row and would turn the second
    // part's 3 into 2.
    Change(u"UPDATE TBLSIRKETAY SET ASGARIUCRETDESTEKTUTAR = 2"_s);
    Change(u"INSERT INTO TBLSIRKETAY (ISYERI, YIL, AY, AYICI, ASGARIUCRETDESTEKTUTAR) VALUES ('01', 2023, 1, 1, 3)"_s);
    // Makes part 1 current, so the form must work with the amount 3 and not with the 2 of part 0.
    Change(u"UPDATE TBLSIRKET SET KACAYICI = 1"_s);
    SetCurrentMonth(2023, 1);
    auto& form = Open<TOzelparForm>(13);
    KeepPicture(form, "program_13_1");
    ClickOn(*form.YEDEK6);
    EXPECT_FALSE(form.YEDEK7->Enabled());
    // Tab from this field stores the first page and turns to the second, without F5.
    form.YEDEK11->SetFocus();
    Press("Tab");
    EXPECT_EQ(form.Sayfalar->ActivePage(), form.Sayfa2);
    // The old 1 in YEDEK16 gives way to the current part's 3, the switched-off YEDEK6 resets
    // YEDEK7 to 0, and the empty IZINKOD is filled with G.
    EXPECT_THAT(Rows(u"SELECT YEDEK16, YEDEK6, YEDEK7, IZINKOD FROM TBLKODPRM"_s), ElementsAre(u"3|H|0|G"_s));
    EXPECT_THAT(Rows(u"SELECT BEMORAN FROM TBLGLOB WHERE YIL = 2023 AND AY = 1"_s), ElementsAre(u"3"_s));
    Overtype(*form.yedek16, u"4"_s);
    Press("F5");
    // Only part 1 receives the 4.
    EXPECT_THAT(Rows(u"SELECT ASGARIUCRETDESTEKTUTAR FROM TBLSIRKETAY ORDER BY AYICI"_s), ElementsAre(u"2"_s, u"4"_s));
    EXPECT_EQ(form.yedek16->AsFloat(), 4);
    Overtype(*form.neBEMOran, u"5"_s);
    EXPECT_TRUE(form.HasUnsavedInput());
    Press("F6");
    EXPECT_EQ(form.neBEMOran->AsFloat(), 3);
}

TEST_F(CompanyParameters, MonthOutsideClerksDatesKeepsItsSettings) {
    const TUserRightRecord right{.view = u'E', .insert = u'E', .edit = u'E'};
    Allow(13, right);
    auto& form = OpenSecondPage();
    // The right is narrowed to dates from 1 February once the window is open, which puts the
    // current month, January, out of reach at saving time.
    Allow(13, right, EncodeDate(2023, 2, 1));
    ClickOn(*form.CBasgucrGvMuaf);
    ClickOn(*form.YEDEK12);
    User.Box(mrOk);
    Press("F5");
    // YEDEK12 is not tied to a month and is stored all the same; the month's exemption stays E,
    // and its box is ticked again to match.
    EXPECT_THAT(Rows(u"SELECT YEDEK12 FROM TBLKODPRM"_s), ElementsAre(u"E"_s));
    EXPECT_THAT(Rows(u"SELECT ASGUCRGV_MUAF FROM TBLGLOB WHERE YIL = 2023 AND AY = 1"_s), ElementsAre(u"E"_s));
    EXPECT_TRUE(form.CBasgucrGvMuaf->Checked());
    form.Close();
    Settle();
    User.Box(mrOk);
    // With January still current, the program must refuse to open at all.
    MirMainForm->RunProgram(*FindProgram(13));
    EXPECT_THAT(MirMainForm->OpenFormList(), IsEmpty());
}

TEST_F(CompanyParameters, ReceiptsGoToCardAndMonthAndShowTheirRefund) {
    // Moves the test data to 2006, the year in which the receipts are entered.
    for (const QString& table : {u"TBLGLOB"_s, u"TBLSICILAY"_s})
        Change(Sql(u"UPDATE %1 SET YIL = 2006 WHERE YIL = 2023", Raw(table)));
    Change(u"INSERT INTO TBLVERGIIADE (ISYERI, YIL, DEGER1, ORAN1) VALUES ('01', 2006, 1000000, 8)"_s);
    Change(u"UPDATE TBLSICILAY SET OZELINDMAT = 90000, OZELINDGV = 18000, KALANIND = 1500"_s);
    // The leaving dates lie on either side of a limit: for 2006, employee 2, who left on 1 January
    // 2005, is accepted, and employee 3, who left a day earlier, is not.
    Change(
        u"INSERT INTO TBLSICIL (ISYERI, SICILNO, CIKISTAR) VALUES ('01', '2', '2005-01-01'), ('01', '3', '2004-12-31')"_s);
    SetCurrentMonth(2006, 1);
    auto& form = Open<Tharcama>(26);
    Overtype(*form.HarcamaToplami, u"15000"_s);
    form.sicil_no->SetFocus();
    // Eight per cent of 15,000 is 1,200. Taking off the 1,500 in KALANIND leaves -300.
    EXPECT_EQ(form.IadeTutari->AsFloat(), 1200);
    EXPECT_EQ(form.KalanIade->AsFloat(), -300);
    Press("F5");
    Overtype(*form.sicil_no, u"3"_s);
    Press("Tab");
    EXPECT_EQ(form.ActiveControl(), form.sicil_no);
    Overtype(*form.sicil_no, u"2"_s);
    Press("Tab");
    Type(u"70"_s);
    Press("Tab");
    KeepPicture(form, "program_26");
    EXPECT_THAT(Rows(u"SELECT SICILNO, SICFATTUT FROM TBLSICIL WHERE SICFATTUT > 0 ORDER BY 1"_s),
                ElementsAre(u"1001|15000"_s, u"2|70"_s));
    // Employee 2 has no row in the month table, so the 70 is kept on the card only.
    EXPECT_THAT(Rows(u"SELECT SICILNO, FATTUT FROM TBLSICILAY"_s), ElementsAre(u"1001|15000"_s));
    EXPECT_EQ(form.Liste->Cells(6, 1), u"-300,00");
    // The list ends after two employees; the refused one must not appear in a third row.
    EXPECT_EQ(form.Liste->Cells(1, 3), u"");
}
