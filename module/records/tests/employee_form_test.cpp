// An employee's card and his employee month are stored together or not at all.

#include <gmock/gmock.h>

#include <QDir>

#include "framework/data/sql.h"
#include "framework/controls/code_name.h"
#include "framework/controls/db_number.h"
#include "framework/controls/key_edit.h"
#include "framework/controls/sicil_no_ad_soyad.h"
#include "framework/controls/zel_combo_box.h"
#include "framework/controls/zel_edit.h"
#include "framework/controls/zel_image.h"
#include "framework/data/xquery.h"
#include "framework/database/sample_company.h"
#include "framework/foundation/scramblers.h"
#include "module/records/mir_sabit_form.h"
#include "platform/controls/dialogs.h"
#include "platform/controls/standard.h"
#include "platform/data_controls/data_controls.h"
#include "platform/runtime/handles.h"
#include "tests/support/payroll_desktop.h"
#include "tests/support/printers.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// Opens the employee window, program 22, on the sample company for each test. Tests type into it
// as a clerk would and read the tables directly, so a value that is only on the screen can't pass
// for a stored one.
class EmployeeForm : public testing::Test {
protected:
    // Typing a number and leaving the field loads that employee. An unused number such as 3001
    // starts a new card. With unsaved changes the window asks first, so a test must have an answer
    // queued.
    void GoTo(const QString& number) {
        form_.sicil_no->SetFocus();
        Type(number);
        Press("Tab");
    }
    QStringList Rows(const QString& select) { return desktop_.Company.Database.Rows(select); }
    // Goes straight to the database driver, past the open window, so it can also play the part of
    // another user.
    void Execute(const QString& statement) { desktop_.Company.Database.Driver().Execute(statement); }
    // Gives quantity and amount of the chosen wage lines in company 01, for example "19|19000
    // 3|3000" for two lines. The condition is added after arg has run, so it may contain any text.
    QString Lines(const QString& employee, const QString& where) {
        return Rows(u"SELECT DEGER,TUTAR FROM TBLPUANTAJ WHERE ISYERI='01' AND SICILNO='%1' AND "_s.arg(employee) +
                    where)
            .join(u' ');
    }

    // Must stay above form_: members are initialized in the order of declaration, and form_ is
    // opened on this desktop.
    PayrollDesktop desktop_{CreateSampleCompany, PayrollDesktop::Recorded};
    TMirSabitForm& form_ = desktop_.Open<TMirSabitForm>(22);
};

}  // namespace

TEST_F(EmployeeForm, FailedSaveStoresNothingAndKeepsInput) {
    GoTo(u"3001"_s);
    form_.adi->SetFocus();
    Type(u"ÖZGE"_s);
    form_.hesap_kodu->SetFocus();
    Type(u"ISCI"_s);
    // An entry record for the new number is already there, so the save fails on it. The card, the
    // month, the extra details and the wage lines must then all be missing.
    Execute(u"INSERT INTO TBLGIRCIK (ISYERI,SICILNO,GIRISTAR) VALUES ('01','3001','2025-01-01')"_s);
    desktop_.User.Box(mrOk);
    Press("F5");
    EXPECT_EQ(desktop_.User.Shown.size(), 1);
    for (const QString& table : {u"TBLSICIL"_s, u"TBLSICILAY"_s, u"TBLSICILEK"_s, u"TBLPUANTAJ"_s})
        EXPECT_THAT(Rows(u"SELECT SICILNO FROM %1 WHERE SICILNO='3001'"_s.arg(table)), IsEmpty())
            << table.toStdString();
    EXPECT_EQ(form_.adi->Text(), u"ÖZGE");
    EXPECT_EQ(form_.hesap_kodu->Text(), u"ISCI");

    Execute(u"DELETE FROM TBLGIRCIK WHERE SICILNO='3001'"_s);
    // Nothing is typed again: what the window kept after the failure is enough for the second
    // save.
    Press("F5");
    // A new employee's first number, ILKSICILNO, is his own.
    EXPECT_THAT(
        Rows(
            u"SELECT ADI,HESAPKODU,S.ILKSICILNO FROM TBLSICIL S, TBLSICILAY A WHERE S.SICILNO='3001' AND A.SICILNO='3001'"_s),
        ElementsAre(u"ÖZGE|ISCI|3001"_s));
    EXPECT_THAT(Rows(u"SELECT COUNT(*) FROM TBLPUANTAJ WHERE SICILNO='3001'"_s), ElementsAre(u"19"_s));
}

TEST_F(EmployeeForm, MonthlyChangeIsStoredWithCardAndUpdatesLines) {
    GoTo(u"1006"_s);
    // The marital status appears in two controls. For an employee who has a month the one ending
    // in __2 is used, and the other is hidden.
    EXPECT_FALSE(form_.medeni_hali_rg__1->Visible());
    const QString married = u"TIP=2 AND SIRA_NO=4"_s;
    EXPECT_EQ(Lines(u"1006"_s, married), u"0|0");
    form_.sayfalama->SetActivePage(form_.MirSabit2TSheet);
    form_.medeni_hali_rg__2->SetItemIndex(0);
    Press("F5");
    EXPECT_THAT(Rows(u"SELECT A.MEDENIHAL,S.MEDENIHAL FROM TBLSICILAY A, TBLSICIL S WHERE S.ISYERI='01' AND "
                     "S.SICILNO='1006' AND A.ISYERI=S.ISYERI AND A.SICILNO=S.SICILNO"_s),
                ElementsAre(u"E|E"_s))
        << "her declarations are made from the card";
    EXPECT_EQ(Lines(u"1006"_s, married), u"0|500");

    // An employee can't have more exempt children than children.
    GoTo(u"1008"_s);
    // Sets the month's field directly, so that the check made on saving is tested and not one in a
    // control.
    form_.sicil_aylik->FieldByName(u"SSK_COCUK_ADEDI")->SetAsInteger(5);
    desktop_.User.Box(mrOk);
    Press("F5");
    EXPECT_THAT(desktop_.User.Shown, ElementsAre(u"SGK dan muaf çocuk adedi toplam çocuk adedini geçemez"_s));
}

// Employee 1011 entered on 10 January, with a pension, but was recorded only in February. Now January has been opened
// again.
TEST_F(EmployeeForm, SavingCardCreatesMissingMonthWithDays) {
    Execute(u"DELETE FROM TBLPUANTAJ WHERE ISYERI='01' AND SICILNO='1011'"_s);
    // Moves the only month to February, so January has neither a month nor lines when the card is
    // opened.
    Execute(
        u"UPDATE TBLSICILAY SET AY=2, SSK_DURUM='E', SSKBELGE='02', UCRETI=30000 WHERE ISYERI='01' AND SICILNO='1011'"_s);
    GoTo(u"1011"_s);
    form_.adi->SetFocus();
    Type(u"ÖZGE"_s);
    Press("F5");
    // From 10 to 31 January are 22 days: 19 working days and the Sundays 12, 19 and 26. A wage of
    // 30000 makes 1000 a day, hence 19000 and 3000.
    EXPECT_EQ(Lines(u"1011"_s, u"TIP=1 AND DEGER<>0"_s), u"19|19000 3|3000") << "three Sundays";
    // The new January takes its status and document type from February, the month that exists.
    EXPECT_THAT(
        Rows(u"SELECT AY,SSK_DURUM,SSKBELGE FROM TBLSICILAY WHERE ISYERI='01' AND SICILNO='1011' ORDER BY AY"_s),
        ElementsAre(u"1|E|02"_s, u"2|E|02"_s));
}

// A colleague has changed the same card in another window. Correcting the name here must store only the name.
TEST_F(EmployeeForm, SavingCardKeepsChangesOfOtherWindow) {
    GoTo(u"1001"_s);
    // The second window takes the keys from here on. The first still shows employee 1001 as he was
    // before these changes.
    auto& other = desktop_.Open<TMirSabitForm>(22);
    Type(u"1001"_s);
    Press("Tab");
    other.hesap_kodu->SetFocus();
    other.hesap_kodu->SelectAll();
    Type(u"ISCI"_s);
    for (const auto& [edit, text] :
         {std::pair<TZelEdit*, QString>{other.NEEPosta, u"yeni@ornek.tr"_s}, {other.nedtCeptel, u"5551112233"_s}}) {
        other.sayfalama->SetActivePage(other.TabSheet1);
        edit->SetFocus();
        edit->SelectAll();
        Type(text);
    }
    // Answers the question whether the wage lines may be created again, which a new wage code
    // raises.
    desktop_.User.Box(mrYes);
    Press("F5");
    // Changed after the second window has saved, because that save creates the lines again and
    // would overwrite 777.
    Execute(u"UPDATE TBLPUANTAJ SET TUTAR=777 WHERE ISYERI='01' AND SICILNO='1001' AND TIP=1 AND SIRA_NO=1"_s);
    Execute(u"UPDATE TBLSICIL SET SSK_NO='55' WHERE ISYERI='01' AND SICILNO='1001'"_s);

    // Only the surname is typed here. If the window wrote back all the values it had loaded, it
    // would undo the wage code, the e-mail, the telephone, SSK_NO and the 777.
    form_.BringToFront();
    form_.SetFocus();
    Settle();
    form_.soyadi->SetFocus();
    form_.soyadi->SelectAll();
    Type(u"YILDIZ"_s);
    Press("F5");
    // Each of the four tables is limited to one row of employee 1001, so the join gives a single
    // row with one value from each change.
    EXPECT_THAT(
        Rows(u"SELECT S.SOYADI, S.SSK_NO, S.EMAIL, E.CEPTEL, M.HESAPKODU, P.TUTAR FROM TBLSICIL S, TBLSICILEK E, "
             "TBLSICILAY M, TBLPUANTAJ P WHERE S.ISYERI='01' AND S.SICILNO='1001' AND E.ISYERI='01' AND "
             "E.SICILNO='1001' AND M.ISYERI='01' AND M.SICILNO='1001' AND P.ISYERI='01' AND P.SICILNO='1001' "
             "AND P.TIP=1 AND P.SIRA_NO=1"_s),
        ElementsAre(u"YILDIZ|55|yeni@ornek.tr|5551112233|ISCI|777"_s));
}

TEST_F(EmployeeForm, TypedNumberAsksBeforeChangesAreLost) {
    GoTo(u"1001"_s);
    form_.soyadi->SetFocus();
    Type(u"KAYA"_s);
    // No keeps the input and puts the number back in focus. Yes, given below, drops the input: the
    // surname in the table is still YILMAZ.
    desktop_.User.Box(mrNo);
    GoTo(u"1002"_s);
    EXPECT_EQ(form_.soyadi->Text(), u"KAYA");
    EXPECT_TRUE(form_.sicil_no->Focused());
    desktop_.User.Box(mrYes);
    GoTo(u"1002"_s);
    EXPECT_EQ(form_.adi->Text(), u"MEHMET");
    EXPECT_THAT(Rows(u"SELECT SOYADI FROM TBLSICIL WHERE ISYERI='01' AND SICILNO='1001'"_s), ElementsAre(u"YILMAZ"_s));
    // The change has been given up, so paging goes on without a question.
    Press("PgDown");
    EXPECT_EQ(form_.sicil_no->Text(), u"1003");
}

TEST_F(EmployeeForm, NewWageCodeRecreatesLinesAfterAsking) {
    // Types the code for employee 1009, saves, and returns the code now in the table. A refused
    // save therefore returns the old code.
    const auto save = [&](const QString& code) {
        GoTo(u"1009"_s);
        form_.hesap_kodu->SetFocus();
        Type(code);
        Press("F5");
        return Rows(u"SELECT HESAPKODU FROM TBLSICILAY WHERE ISYERI='01' AND SICILNO='1009'"_s).value(0);
    };
    // Gives one line values of its own, so that creating the lines again would show.
    Execute(u"UPDATE TBLPUANTAJ SET DEGER=3, TUTAR=520.11 WHERE SICILNO='1009' AND TIP=1 AND SIRA_NO=5"_s);
    const QString lines = Lines(u"1009"_s, u"TIP=1"_s);
    // The same code in small letters is stored in capitals and counts as no change, so no question
    // comes and the lines stay.
    EXPECT_EQ(save(u"aylık"_s), u"AYLIK");
    // OK closes the message that YOK is not defined for the month. No is kept for the question
    // that ISCI raises after F6 has dropped YOK.
    desktop_.User.Box(mrOk).Box(mrNo);
    EXPECT_EQ(save(u"YOK"_s), u"AYLIK");
    Press("F6");
    EXPECT_EQ(save(u"ISCI"_s), u"AYLIK");
    EXPECT_EQ(Lines(u"1009"_s, u"TIP=1"_s), lines);
    // The window still holds ISCI after the No, so F5 alone asks again.
    desktop_.User.Box(mrYes);
    Press("F5");
    EXPECT_NE(Lines(u"1009"_s, u"TIP=1"_s), lines);
    EXPECT_TRUE(desktop_.User.Shown.first().startsWith(u"YOK hesap kodu bu ay için tanımlı değil."));

    // Makes the deletion of the old lines fail. The code must then stay ISCI, because code and
    // lines change together.
    desktop_.Break(u"DELETE FROM PUANTAJ"_s);
    desktop_.User.Box(mrYes).Box(mrOk);
    EXPECT_EQ(save(u"AYLIK"_s), u"ISCI");
    EXPECT_THAT(desktop_.User.Shown.last().toStdString(), HasSubstr("Disk dolu"));
    Press("F6");
}

TEST_F(EmployeeForm, StartOfServiceFollowsEntryDate) {
    GoTo(u"3001"_s);
    form_.adi->SetFocus();
    Type(u"ÖZGE"_s);
    form_.hesap_kodu->SetFocus();
    Type(u"ISCI"_s);
    form_.giris_tar->SetFocus();
    Type(u"20012025"_s);
    // Leaving the entry date copies it to the start of service.
    ClickOn(*form_.soyadi);
    EXPECT_EQ(form_.bunye_tar->Text(), u"20.01.2025");
    ClickOn(*form_.giris_tar);
    form_.giris_tar->SelectAll();
    // This time F5 is pressed with the cursor still in the date, so saving has to take over the
    // date and copy it too. February lies outside the open month, hence the message to confirm.
    Type(u"03022025"_s);
    desktop_.User.Box(mrOk);
    Press("F5");
    EXPECT_THAT(desktop_.User.Shown, ElementsAre(u"Giriş tarihi açık ayın dışında. Tarih doğruysa devam ediniz."_s));
    EXPECT_THAT(Rows(u"SELECT GIRISTAR, BUNYE_GIRTAR FROM TBLSICIL WHERE ISYERI='01' AND SICILNO='3001'"_s),
                ElementsAre(u"2025-02-03|2025-02-03"_s));
}

TEST_F(EmployeeForm, NewEmployeeIsNamedOnEachPage) {
    // Another employee is shown first, so that a name left over from him would be noticed on the
    // second page.
    GoTo(u"1001"_s);
    GoTo(u"3001"_s);
    form_.adi->SetFocus();
    Type(u"ÖZGE"_s);
    desktop_.User.Form([](TForm&) {}).Box(mrNo);
    Press("F2");
    Press("Ctrl+Home");
    form_.sayfalama->SetActivePage(form_.MirSabit2TSheet);
    // The text ends in a space because the surname is still empty.
    EXPECT_EQ(form_.NufSicilNo->sicil_no_edt->Text() + u' ' + form_.NufSicilNo->ad_soyad_edt->Text(), u"3001 ÖZGE ");
}

TEST_F(EmployeeForm, DeletedNumberWithHistoryIsRefused) {
    // Makes an employment record in company 02 name 01/1014 as its origin. This history remains
    // when the card is deleted.
    Execute(
        u"UPDATE TBLGIRCIK SET ILKISYERI='01', ILKSICILNO='1014', ESKI_ISYERI='01', ESKI_SICILNO='1014' WHERE "
        "ISYERI='02' AND SICILNO='1003'"_s);
    Execute(
        u"INSERT INTO TBLHASHTAGTRA (TAGID, TAGGEDDATA, MODULID, PROGRAMID, TAGTYPE) VALUES "
        "(1, '01#$$#1014', 301, 22, 'D'), (1, '02#$$#1014', 301, 22, 'D')"_s);
    // Deleting the card also removes its tag, whose key joins company and number. The tag for the
    // same number in company 02 must stay.
    Execute(u"DELETE FROM TBLSICIL WHERE ISYERI='01' AND SICILNO='1014'"_s);
    EXPECT_THAT(Rows(u"SELECT TAGGEDDATA FROM TBLHASHTAGTRA"_s), ElementsAre(u"02#$$#1014"_s));

    GoTo(u"1014"_s);
    form_.adi->SetFocus();
    Type(u"ÖZGE"_s);
    desktop_.User.Box(mrOk);
    Press("F5");
    EXPECT_THAT(desktop_.User.Shown.join(u' ').toStdString(), HasSubstr("daha önce başka bir personele"));
    // The cursor goes back to the number, since that is what has to be changed.
    EXPECT_TRUE(form_.sicil_no->Focused());
    EXPECT_THAT(Rows(u"SELECT SICILNO FROM TBLSICIL WHERE ISYERI='01' AND SICILNO='1014'"_s), IsEmpty());
}

TEST_F(EmployeeForm, LongValuesAreStoredWhole) {
    GoTo(u"1001"_s);
    form_.soyadi->SetFocus();
    Type(u"KARAOSMANOĞLU ÇETİNKAYA"_s);
    form_.ssk_no->SetFocus();
    Type(u"3401200512345"_s);
    form_.sayfalama->SetActivePage(form_.TabSheet1);
    form_.NEEPosta->SetFocus();
    Type(u"ayse.karaosmanoglu@ornekgidasanayi.com.tr"_s);
    form_.nedtCeptel->SetFocus();
    Type(u"+90 532 555 10 01"_s);
    Press("F5");
    // LTRIM lets the comparison ignore spaces stored in front of the number.
    EXPECT_THAT(Rows(u"SELECT SOYADI,LTRIM(SSK_NO),EMAIL,CEPTEL FROM TBLSICIL S, TBLSICILEK E WHERE S.ISYERI='01' AND "
                     "S.SICILNO='1001' AND E.ISYERI=S.ISYERI AND E.SICILNO=S.SICILNO"_s),
                ElementsAre(u"KARAOSMANOĞLU ÇETİNKAYA|3401200512345|ayse.karaosmanoglu@ornekgidasanayi.com.tr|"
                            "+90 532 555 10 01"_s));
}

// Someone who left earlier has no row for the open month, so the window shows the controls that
// belong to the card and disables the wage code, which belongs to the month.
TEST_F(EmployeeForm, EarlierLeaverShowsValuesOfCard) {
    GoTo(u"1014"_s);
    EXPECT_TRUE(form_.SSKBelge__1->Visible());
    EXPECT_FALSE(form_.SSKBelge__2->Visible());
    EXPECT_FALSE(form_.hesap_kodu->Enabled());
    // The month's dataset stands on a new row that was never stored. Saving the name must still
    // work in this state.
    EXPECT_EQ(form_.sicil_aylik->State(), TDataSetState::Insert);
    form_.adi->SetFocus();
    Type(u"DENİZCAN"_s);
    Press("F5");
    EXPECT_THAT(Rows(u"SELECT ADI FROM TBLSICIL WHERE SICILNO='1014'"_s), ElementsAre(u"DENİZCAN"_s));

    // If an exit was recorded late, the employee still has months after it, which are deleted.
    Execute(
        u"INSERT INTO TBLSICILAY (ISYERI, SICILNO, YIL, AY, AYICI) VALUES ('01','1014',2024,11,0), "
        "('01','1014',2025,1,0)"_s);
    GoTo(u"1014"_s);
    form_.adi->SetFocus();
    Type(u"DENİZ"_s);
    desktop_.User.Box(mrYes);
    Press("F5");
    EXPECT_THAT(Rows(u"SELECT YIL FROM TBLSICILAY WHERE SICILNO='1014'"_s), ElementsAre(u"2024"_s));
}

TEST_F(EmployeeForm, DetailsBelongToOneEmployee) {
    GoTo(u"1001"_s);
    form_.sayfalama->SetActivePage(form_.TabSheet1);
    form_.cmbIstihdam2->SetItemIndex(1);
    // The index is set by code, so the handler is called by hand to apply what depends on the
    // choice.
    form_.cmbIstihdam2Change(form_.cmbIstihdam2);
    form_.edtKismiGun->SetFocus();
    Type(u"12"_s);
    form_.cbHukumlu->SetChecked(true);
    EXPECT_TRUE(form_.CBKontFazla->Enabled());
    Press("F5");
    EXPECT_THAT(Rows(u"SELECT C_YEDEK1,KISMIGUN,B_YEDEK1 FROM TBLSICILEK WHERE ISYERI='01' AND SICILNO='1001'"_s),
                ElementsAre(u"P|12|1"_s));
    // Without a row of details, employee 1003 must show empty fields and not those of 1001, who
    // was on the screen just before.
    Execute(u"DELETE FROM TBLSICILEK WHERE SICILNO='1003'"_s);
    GoTo(u"1001"_s);
    EXPECT_EQ(form_.edtKismiGun->Text(), u"12");
    GoTo(u"1003"_s);
    EXPECT_FALSE(form_.cbHukumlu->Checked());
    EXPECT_EQ(form_.cmbIstihdam2->ItemIndex(), 0);
}

TEST_F(EmployeeForm, ThePayslipPasswordIsNotStoredInTheClear) {
    GoTo(u"1001"_s);
    form_.sayfalama->SetActivePage(form_.TabSheet1);
    form_.edtBordroSifre__2->SetFocus();
    Type(u"Gizli12345"_s);
    Press("F5");
    const QString stored = Rows(u"SELECT BORDRO_SIFRE FROM TBLSICILAY WHERE ISYERI='01' AND SICILNO='1001'"_s).value(0);
    EXPECT_NE(stored, u"Gizli12345");
    // The text can be turned back, which the window relies on to show the password again when the
    // card is opened.
    EXPECT_EQ(UnscrambleText(stored), u"Gizli12345");
    GoTo(u"1001"_s);
    EXPECT_EQ(form_.edtBordroSifre__2->Text(), u"Gizli12345");
}

TEST_F(EmployeeForm, WageScaleSetsWageOfNewEmployee) {
    Execute(u"UPDATE TBLKODPRM SET UCRETSCALEKOD='1', HANGIYILSAY='B'"_s);
    Execute(u"UPDATE TBLSICIL SET BUNYE_GIRTAR='2020-01-01' WHERE SICILNO='1001'"_s);
    // The fields are company, code, year, month, years of service and wage. Two rows with a wage
    // of 1, from another month and another company, would betray a search that ignores those keys.
    for (const QString& row : {u"'01','A1',2025,1,0,30000"_s, u"'01','A1',2025,1,5,36000"_s, u"'01','A1',2024,12,5,1"_s,
                               u"'02','A1',2025,1,5,1"_s})
        Execute(
            u"INSERT INTO UCRETSKALA (ISYERI,KOD,YIL,AY,YILSAY,UCRET,UCRETNEVI,NETANLASMA,DOVIZTIPI) VALUES (%1,'A','H',0)"_s
                .arg(row));
    // The parameters were changed past the program, so the main form's query has to be read again
    // before the window can see them.
    MirMainForm->xqPerGenel->ReFresh();
    const auto wage = [&](const QString& number) {
        return Rows(u"SELECT UCRETI FROM TBLSICILAY WHERE ISYERI='01' AND SICILNO='%1'"_s.arg(number));
    };
    GoTo(u"3001"_s);
    form_.adi->SetFocus();
    Type(u"CAN"_s);
    form_.kod1->SetFocus();
    Type(u"A1"_s);
    Press("F5");
    // A new employee has no years of service and gets the row for 0 years.
    EXPECT_THAT(wage(u"3001"_s), ElementsAre(u"30000"_s));
    GoTo(u"1001"_s);
    form_.kod1->SetFocus();
    Type(u"A1"_s);
    desktop_.User.Box(mrOk);
    Press("F5");
    // Service from 1 January 2020 reaches five years on 1 January 2025, so the row for 5 years
    // applies.
    EXPECT_THAT(wage(u"1001"_s), ElementsAre(u"36000"_s)) << "five years on this day";
}

TEST_F(EmployeeForm, CodeNameFollowsShownAndTypedCode) {
    Execute(u"UPDATE TBLSICIL SET KOD1 = '120' WHERE SICILNO = '1001'"_s);
    Execute(u"UPDATE TBLSICIL SET KOD1 = '' WHERE SICILNO = '1002'"_s);
    GoTo(u"1001"_s);
    EXPECT_EQ(form_.kod1_isim->Text(), u"SATIŞ");
    Press("PgDown");
    EXPECT_EQ(form_.kod1_isim->Text(), u"");
    // The name follows each key, before the field is left: 110 shows MUHASEBE, and 110X, which is
    // no code, clears it.
    form_.kod1->SetFocus();
    Type(u"110"_s);
    EXPECT_EQ(form_.kod1_isim->Text(), u"MUHASEBE");
    Type(u"X"_s);
    EXPECT_EQ(form_.kod1_isim->Text(), u"");
    Press("F6");
}

TEST_F(EmployeeForm, Law6322IsStoredWithTheCardAndOnlyWhereThereIsAMonth) {
    const auto stored = [&] {
        return Rows(
            u"SELECT K6322_TERKIN_ISVEREN,K6322_TERKIN_ISCI,K6322_GV_TERKIN FROM TBLSICILAY WHERE ISYERI='01' AND SICILNO='1001'"_s);
    };
    Execute(
        u"UPDATE TBLSICILAY SET K6322_TERKIN_ISVEREN='E', K6322_TERKIN_ISCI='H', K6322_GV_TERKIN='H' WHERE SICILNO='1001'"_s);
    GoTo(u"1001"_s);
    EXPECT_TRUE(form_.cbK6322_TERKIN_isveren->Checked());
    EXPECT_THAT(stored(), ElementsAre(u"E|H|H"_s)) << "to be shown changes nothing";
    form_.sayfalama->SetActivePage(form_.TSTerkinBilgileri);
    // Turns the third mark from H to E on the screen only. The table changes with F5, like the
    // rest of the card.
    ClickOn(*form_.cbK6322_GV_TERKIN);
    EXPECT_THAT(stored(), ElementsAre(u"E|H|H"_s)) << "it may still be cancelled";
    Press("F5");
    EXPECT_THAT(stored(), ElementsAre(u"E|H|E"_s));
    form_.sayfalama->SetActivePage(form_.MirSabit1TSheet);
    GoTo(u"1014"_s);  // an employee who has left
    // The marks belong to a month, and this employee has none, so the box is cleared and can't be
    // changed.
    EXPECT_FALSE(form_.cbK6322_GV_TERKIN->Checked());
    EXPECT_FALSE(form_.cbK6322_GV_TERKIN->Enabled());
}

TEST_F(EmployeeForm, PrintDesignKeyHasEmployeeAndMonth) {
    GoTo(u"1001"_s);
    const auto design = form_.BasimListesi();
    // Stops the test here if there is no design, because the next lines dereference it.
    ASSERT_TRUE(design);
    EXPECT_EQ(design->kind, 1);
    EXPECT_EQ(design->key, u"<NO>1001</NO><YERKODU>01</YERKODU><YIL>2025</YIL><AY>1</AY>");
}

TEST_F(EmployeeForm, PhotoIsAddedToShownEmployee) {
    const QString path = QDir::temp().filePath(u"photo_of_1001.png"_s);
    TBitmap drawn;
    // The height of 40 is checked later to recognize this picture.
    drawn.SetSize(30, 40);
    drawn.SaveToFile(path);
    GoTo(u"1001"_s);
    form_.sayfalama->SetActivePage(form_.MirSabit2TSheet);
    Settle();
    EXPECT_FALSE(form_.NIPersonel->Founded());
    // AddFile opens two windows in turn, the choice of file and then the description. Returning
    // true accepts the file.
    desktop_.User
        .Dialog([&](TCommonDialog& dialog) {
            dynamic_cast<TOpenDialog&>(dialog).FileName = path;
            return true;
        })
        .Form([](TForm&) { Press("Return"); });  // accepts the photo without a description
    form_.NIPersonel->AddFile();
    QFile::remove(path);
    // The photo is filed under company and number, 01_1001, with the file's name without its
    // folder.
    EXPECT_THAT(Rows(u"SELECT TABLOTIPI,KOD,EVRAKTIPI,DOSYAADI FROM EVRAK"_s),
                ElementsAre(u"3|01_1001|0|photo_of_1001.png"_s));
    EXPECT_EQ(form_.NIPersonel->Picture()->Height(), 40);
    KeepPicture(form_, "program_22_photo");
    // The next employee has no photo, so the picture must be cleared and not carried over.
    Press("PgDown");
    form_.sayfalama->SetActivePage(form_.MirSabit2TSheet);
    EXPECT_TRUE(form_.NIPersonel->Picture()->Empty());
}

TEST_F(EmployeeForm, ControlDisabledByAdministratorStaysDisabled) {
    TZFDRule rule;
    rule.ControlName = u"NEArge__2"_s;
    rule.Enabled = false;
    // Hands the window a pointer to the rule as the message's parameter.
    form_.Perform(1101, HandleOf(&rule));
    // Loading an employee enables and disables controls by his data. The rule must win over that
    // for the control it names and leave others, such as NEGelirTerkin__2, alone.
    GoTo(u"1001"_s);
    EXPECT_FALSE(form_.NEArge__2->Enabled());
    EXPECT_TRUE(form_.NEGelirTerkin__2->Enabled());
}

TEST_F(EmployeeForm, PagingLosesNoChange) {
    GoTo(u"1001"_s);
    form_.soyadi->SetFocus();
    Type(u"KAYA"_s);
    // Unlike a typed number, paging with unsaved changes asks nothing: it stays on the employee
    // and keeps the input. After F5 the same key moves on.
    Press("PgDown");
    EXPECT_EQ(form_.soyadi->Text() + u' ' + form_.sicil_no->Text(), u"KAYA 1001");
    Press("F5");
    EXPECT_THAT(Rows(u"SELECT SOYADI FROM TBLSICIL WHERE ISYERI='01' AND SICILNO='1001'"_s), ElementsAre(u"KAYA"_s));
    Press("PgDown");
    EXPECT_NE(form_.sicil_no->Text(), u"1001");
}
