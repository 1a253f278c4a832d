// What is kept beside an employee's card: incentives, codes, identity, family, leave, accounts and fixed items.

#include <gmock/gmock.h>

#include <QScopedValueRollback>

#include "framework/foundation/custom_prm.h"
#include "module/common/account_codes.h"
#include "module/common/identity_service.h"
#include "module/engine/lines/carried_columns.h"
#include "module/records/es_cocuk_form.h"
#include "module/records/gircik_izle_frm.h"
#include "module/records/izin_giris.h"
#include "module/records/ky_sabit.h"
#include "module/records/mir_bnk_hes_frm.h"
#include "module/records/mir_sabit_form.h"
#include "module/shell/iban_edits.h"
#include "module/shell/table_editor_parts.h"
#include "platform/web/trusted_certificate.h"
#include "tests/support/field_entry.h"
#include "tests/support/local_smtp_server.h"
#include "tests/support/locked_cards.h"
#include "tests/support/payroll_desktop.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Base of the tests around one employee. They drive the real windows by keyboard and mouse, and
// then look into the database. An answer to a message box or a modal window is registered with
// User before the action that opens it.
class AroundTheCard : public testing::Test, protected PayrollDesktop {
protected:
    void SwitchOn(const QString& setting) { Company->PrgParam()->AddPrgItem(u"MIRVALEN"_s, setting, {}); }
    // Entering the number loads the card, so tests can work on its fields at once.
    TMirSabitForm& OpenCard(const QString& employee) {
        auto& form = Open<TMirSabitForm>(22);
        Enter(*form.sicil_no, employee);
        return form;
    }
    // Columns are separated by '|' and rows by a blank, so two rows of two columns read "6|01
    // 2|13". Columns and the addition go into the statement as they are, which allows COUNT or
    // ORDER BY.
    QString Stored(const QString& columns, const QString& table, const QString& employee, const QString& more = {}) {
        return Rows(Sql(u"SELECT %1 FROM %2 WHERE ISYERI='01' AND SICILNO=%3 %4", Raw(columns), Raw(table), employee,
                        Raw(more)))
            .join(u' ');
    }
};

}  // namespace

TEST_F(AroundTheCard, TickedRemissionShowsDatesAndDisablesExcludedLaws) {
    auto& form = OpenCard(u"1001"_s);
    form.sayfalama->SetActivePage(form.TSTerkinBilgileri);
    Settle();
    EXPECT_FALSE(form.DBCBK6111GM10_TARIH__2->Visible());
    // DBCBK7166M8__2 is in the list twice: it is ticked and then cleared again. The click goes 8
    // pixels from the left edge, where the box itself is.
    for (TCheckBox* flag : {form.DBCBK6111GM10__2, form.DBCBK4447GM19__2, form.DBCBK7166M8__2, form.DBCBK7166M8__2})
        ClickAt(*flag, 8, flag->Height() / 2);
    EXPECT_EQ(form.DBCBK6111GM10_TARIH__2->Text(), u"01.09.2015");
    EXPECT_TRUE(form.DbCb6111Dahil->Visible());
    EXPECT_EQ(form.DbCb6111Dahil->Caption(), u"1/2025 için 6111'e dahil edilmesin");
    EXPECT_FALSE(form.dbchkSSK_ISZ_ISVR_TESVIK__2->Enabled());
    KeepPicture(form, "employee_remissions");
    Press("F5");
    // The law that was ticked and cleared is stored as H without a date, though its duration of 3
    // stays.
    EXPECT_EQ(Stored(u"K6111_GM10_TERKIN,C_YEDEK1,K7166_M8_TERKIN,K7166_M8_TERKIN_SURE,K7166_M8_TERKIN_TARIH"_s,
                     u"TBLSICILAY"_s, u"1001"_s, u"AND YIL=2025"_s),
              u"E|H|H|3|NULL");
    // After the save the window shows the next employee, for whom the fields of 1001 must be
    // hidden or enabled anew.
    EXPECT_EQ(form.sicil_no->Text(), u"1002");
    EXPECT_FALSE(form.DBCBK6111GM10_TARIH__2->Visible());
    EXPECT_TRUE(form.dbchkSSK_ISZ_ISVR_TESVIK__2->Enabled());
    EXPECT_FALSE(form.HasUnsavedInput());
}

TEST_F(AroundTheCard, EachIncentiveLawHasFieldsForMonthAndCard) {
    auto& form = OpenCard(u"1001"_s);
    QStringList shown;
    // Collects the field name of every bound component. Components without a data link are passed
    // over.
    for (int i = 0; i < form.ComponentCount(); ++i)
        if (const TFieldDataLink* link = DataLinkOf(form.Component(i))) shown += link->FieldName();
    // The list of columns comes from the engine, so a law added there without its two fields on
    // the card makes this test fail.
    for (const QString& column : CarriedColumns::LawColumns.split(u',', Qt::SkipEmptyParts))
        // The check boxes of law 6322 aren't bound to their columns.
        EXPECT_EQ(shown.count(column), column.startsWith(u"K6322") ? 0 : 2) << column.toStdString();
}

TEST_F(AroundTheCard, NewCodesAreStoredOnlyWithCard) {
    Change(u"INSERT INTO DETACIK (DETAYKOD,PROJE_KODU) VALUES ('D9','P9')"_s);
    auto& form = OpenCard(u"1001"_s);
    Enter(*form.kod3, u"ATILAN"_s);
    // F6 discards the card, and the new code ATILAN must vanish with it; the last query on PERKOD3
    // proves that.
    Press("F6");
    Enter(*form.grup_kodu, u"K9"_s);
    Enter(*form.MESLEGI, u"9999.99"_s);
    // The detail code brings its project along: the row inserted above links D9 to P9, which is
    // later found in the employee month.
    Enter(*form.detay_kod, u"D9"_s);
    User.Box(mrOk);
    // An unknown union is refused and holds the focus. 0 is accepted as no union and is stored as
    // NULL.
    Enter(*form.sendika, u"YOK"_s);
    EXPECT_TRUE(form.sendika->Focused());
    Enter(*form.sendika, u"0"_s);
    KeepPicture(form, "employee_codes");
    Press("F5");
    EXPECT_THAT(Rows(u"SELECT ISLETME_KODU FROM PERGRUP WHERE GRUP_KOD='K9'"_s), ElementsAre(u"-1"_s));
    EXPECT_EQ(Rows(u"SELECT KOD FROM TBLMESLEK WHERE KOD='9999.99'"_s).size(), 1);
    EXPECT_THAT(Rows(u"SELECT GRUP_KOD FROM PERKOD3"_s), IsEmpty());
    EXPECT_EQ(Stored(u"SENDIKA,PROJEKODU"_s, u"TBLSICILAY"_s, u"1001"_s, u"AND YIL=2025"_s), u"NULL|P9");
}

TEST_F(AroundTheCard, UnknownAccountingCodesAreRefused) {
    // The accounting database is set to the test's own database, so the accounts inserted here are
    // the ones that the card looks up.
    Change(
        Sql(u"UPDATE TBLKODPRM SET ENTEGRE_DB_NAME=%1; INSERT INTO TBLMUPLAN (HESAP_KODU,HS_ADI,AGM) VALUES "
            "('335-01-001','PERSONEL','M'); INSERT INTO TBLCASABIT (CARI_KOD) VALUES ('C1'); INSERT INTO MUHAREF "
            "VALUES ('R1','BİR')",
            Company->DataBaseName()));
    // The parameters were changed by a direct statement, so the copy in memory has to be read
    // again.
    MirMainForm->xqPerGenel->ReFresh();
    Company->SetProje_Uygulamasi(u'E');
    Change(u"INSERT INTO TBLPROJE (PROJE_KODU) VALUES ('P1'), ('P2'); UPDATE TBLSICILAY SET PROJEKODU = 'P2'"_s);
    TMuhRec& plan = Company->Muh_Ozel();
    plan.SetHes_Sev_Sab(u'E');
    plan.SetHs_Sev(3);
    // Sets three levels of 3, 2 and 3 digits. That is why 33501001 is later split into 335-01-001.
    for (int level = 1; level <= 3; ++level) plan.Set_Seviyeler(level, level == 2 ? 2 : 3);
    auto& form = OpenCard(u"1001"_s);
    // The account field takes a code of the account plan as well as one from TBLCASABIT, so C1 and
    // 33501001 both pass.
    for (const auto& [edit, code, isKnown] :
         {std::tuple{form.carimuhkodu, u"C2"_s, false}, std::tuple{form.carimuhkodu, u"C1"_s, true},
          std::tuple{form.carimuhkodu, u"33501001"_s, true}, std::tuple{form.Muhrefkod, u"R2"_s, false},
          std::tuple{form.Muhrefkod, u"R1"_s, true}}) {
        Enter(*edit, code);
        // A refused code keeps the focus in its field and a known one lets it go, so the two
        // values must differ.
        EXPECT_NE(edit->Focused(), isKnown) << code.toStdString();
    }
    EXPECT_EQ(form.carimuhkodu->Text(), u"335-01-001");
    // The lookup is modal and blocks the click that opens it, so the keys to press in it are
    // registered beforehand.
    User.Form([](TForm& lookup) {
        KeepPicture(lookup, "account_lookup");
        Press("Down");
        Press("Return");
    });
    ClickOn(*form.carimuhkodu_rehber_btn);
    EXPECT_EQ(form.carimuhkodu->Text(), u"C1");

    // Repeats the account entry under another integration setting; the code must be split in the
    // same way.
    Company->PrgParam()->AddPrgItem(u"ENTEGRASYON"_s, u"ZELOPENX"_s, {});
    Enter(*form.carimuhkodu, u"33501001"_s);
    EXPECT_EQ(form.carimuhkodu->Text(), u"335-01-001");
    User.Form([](TForm&) { Press("Return"); });
    form.ProjeReh->Click();
    EXPECT_EQ(form.Projekodu->Text(), u"P1");
    Press("F6");
}

TEST_F(AroundTheCard, HiringNeedsNameAndThenSendsMail) {
    // The mail goes to a server inside the test, whose certificate has to be accepted as long as
    // the test runs.
    const LocalSmtpServer server{LocalSmtpServer::OffersTls};
    const TrustedCertificate trusted{LocalServer::Certificate()};
    Company->SetSMTPUserName(u"ik@ornek.test"_s);
    Company->SetSMTPUserPassword(u"gizli"_s);
    Company->SetEPosta_Uygulamasi(u'E');
    Company->SetSMTPServerName(server.Host());
    // Makes user 1 the recipient for hirings. Without such a row SendNewEmployeeNotice returns
    // before it sends.
    Change(
        u"UPDATE TBLKULLANP SET EMAIL='ik@ornek.test'; INSERT INTO KULEMAIL (ISLEMTIPI,EMAILKULID) VALUES ('C','1')"_s);
    auto& form = OpenCard(u"3001"_s);
    User.Box(mrOk);
    // The card has no name yet, so the save is refused and the focus goes to the name.
    Press("F5");
    EXPECT_TRUE(form.adi->Focused());
    // The angle brackets show whether the mail escapes what was typed.
    Type(u"<CAN>"_s);
    form.sayfalama->SetActivePage(form.MirSabit2TSheet);
    Enter(*form.Mernisno, u"1"_s);  // placeholder for a missing identity number

    // A leftover entry record of the same employee gets in the way of the save. No mail may go out
    // for a hiring that wasn't stored; once the record is gone, the same key press stores the card
    // and sends one.
    Change(u"INSERT INTO TBLGIRCIK (ISYERI,SICILNO,GIRISTAR) VALUES ('01','3001','2025-01-01')"_s);
    User.Box(mrOk);
    Press("F5");
    EXPECT_THAT(server.Mails(), IsEmpty());
    Change(u"DELETE FROM TBLGIRCIK WHERE SICILNO='3001'"_s);
    Press("F5");
    // Ends the test if there is no mail, since the next line reads the first one.
    ASSERT_EQ(server.Mails().size(), 1u);
    EXPECT_TRUE(server.Mails()[0].Body.contains(u"&lt;CAN&gt;"));
}

TEST_F(AroundTheCard, DeletionWarnsOfClosedMonths) {
    // Gives 1001 a month before 2025, so that the deletion also concerns closed payrolls.
    Change(u"INSERT INTO TBLSICILAY (ISYERI,SICILNO,YIL,AY,AYICI) VALUES ('01','1001',2024,11,0)"_s);
    for (const QString& employee : {u"1001"_s, u"1002"_s}) {
        auto& form = OpenCard(employee);
        // The number of closed months is counted rather than written down, so the test doesn't
        // depend on how many the sample data holds.
        const QStringList months =
            Rows(Sql(u"SELECT COUNT(*) FROM TBLSICILAY WHERE ISYERI = '01' AND SICILNO = %1 AND YIL < 2025", employee));
        // The answer is no, so the question can be examined without losing the card.
        User.Box(mrNo);
        Press("F7");
        // The warning about closed months must appear for 1001 and be absent for 1002.
        EXPECT_EQ(User.Shown.last().contains(u"kapanmış aylardaki bordroları da (%1 ay) silinir"_s.arg(months[0])),
                  employee == u"1001")
            << User.Shown.last().toStdString();
        form.Close();
    }
}

TEST_F(AroundTheCard, EarlyEntryDateIsAcceptedInFirstMonth) {
    // Without the months before 2025 there is no earlier payroll that an old entry date could
    // contradict.
    Change(u"DELETE FROM TBLSICILAY WHERE YIL < 2025"_s);
    auto& form = OpenCard(u"3001"_s);
    Enter(*form.giris_tar, u"20.10.2019"_s);
    // The date in 2019 passes without a message, while 2062 brings up exactly one.
    EXPECT_THAT(User.Shown, IsEmpty());
    User.Box(mrOk);
    Enter(*form.giris_tar, u"20.10.2062"_s);
    EXPECT_EQ(User.Shown.size(), 1);
    Press("F6");
}

TEST_F(AroundTheCard, RegistryIsAskedOnlyWithSetting) {
    QStringList asked;
    // Replaces the registry by a function that records each question. The former service is put
    // back at the end of the test, even if it fails.
    const QScopedValueRollback<decltype(IdentityService)> service(IdentityService, [&](const IdentityQuestion& person) {
        asked.append(u"%1 %2 %3"_s.arg(person.number).arg(person.name).arg(person.birth.year));
        // The user should see just the part of the error after the arrow, which is checked further
        // down.
        if (person.isForeigner) throw Exception(u"Server was unable ---> Geçersiz numara"_s);
        return IdentityAnswer::Differs;
    });
    auto& form = OpenCard(u"1001"_s);
    Enter(*form.adi, u"irem"_s);
    form.sayfalama->SetActivePage(form.MirSabit2TSheet);
    Enter(*form.Mernisno, u"10000000146"_s);
    // The same number is entered twice: before the setting is switched on, nobody may be asked.
    EXPECT_THAT(asked, IsEmpty());
    SwitchOn(u"TCKIMLIKNOSERVISKONTROL"_s);
    // One answer is for the mismatch and one for the error of the service.
    User.Box(mrOk).Box(mrOk);
    Enter(*form.Mernisno, u"10000000146"_s);
    EXPECT_TRUE(form.Mernisno->Focused());
    // The first attempt holds the focus as a warning; the second lets the user go on. The registry
    // isn't asked again, so the list still has one entry.
    Press("Tab");
    // The typed "irem" must reach the service with the Turkish capital İ, not as IREM.
    EXPECT_THAT(asked, ElementsAre(u"10000000146 İREM 1986"_s));
    Enter(*form.yabanci_kimlik_no, u"99000000001"_s);
    EXPECT_TRUE(User.Shown.last().endsWith(u"Hata Detayı \r\nGeçersiz numara"));
    EXPECT_TRUE(form.yabanci_kimlik_no->Focused());
    // A failing service must not lock the user in the field either.
    Press("Tab");
    EXPECT_FALSE(form.yabanci_kimlik_no->Focused());
    Press("F6");
}

TEST_F(AroundTheCard, RegistryCheckWaitsForBirthDate) {
    QStringList asked;
    const QScopedValueRollback<decltype(IdentityService)> service(IdentityService, [&](const IdentityQuestion& person) {
        asked.append(u"%1 %2"_s.arg(person.number).arg(person.birth.year));
        return IdentityAnswer::Matches;
    });
    SwitchOn(u"TCKIMLIKNOSERVISKONTROL"_s);
    auto& form = OpenCard(u"2001"_s);
    Enter(*form.adi, u"EDA"_s);
    form.sayfalama->SetActivePage(form.MirSabit2TSheet);
    Enter(*form.Mernisno, u"10000000146"_s);
    // The question includes the year of birth, so with just a name and a number it has to wait.
    // Entering the date then triggers it without a return to the number.
    EXPECT_THAT(asked, IsEmpty());
    Enter(*form.dog_tarih, u"17.05.1990"_s);
    EXPECT_THAT(asked, ElementsAre(u"10000000146 1990"_s));
    Press("F6");
}

TEST_F(AroundTheCard, APersonnelFileFillsOneCardOfTheCompany) {
    // The file is spread over three tables to cover both ways of copying: HITAP and ISMAIL go to
    // columns with other names, HESAP_1 to one with the same name.
    Change(
        u"INSERT INTO SETTINGS (NAME,VALUE) VALUES ('CreateEmployeeOnPayroll','True'); INSERT INTO TBLOZLUK "
        "(OZLUKID,AKTIF,ADI,SOYADI,HITAP) VALUES (77,'E','EDA','SU','DR'); INSERT INTO TBLILETISIM (OZLUKID,ISMAIL) "
        "VALUES (77,'eda@ornek.test'); INSERT INTO TBLBANKAHES (OZLUKID,HESAP_1) VALUES (77,'555')"_s);
    auto& form = Open<TMirSabitForm>(22);
    // With hiring from files switched on, the file number is the first field.
    EXPECT_TRUE(form.neOzlukId->Focused());
    Enter(*form.neOzlukId, u"77"_s);
    Enter(*form.sicil_no, u"3001"_s);
    Press("F5");
    EXPECT_EQ(Stored(u"OZLUKID,ADI,UNVAN,EMAIL,HESAP_1"_s, u"TBLSICIL"_s, u"3001"_s), u"77|EDA|DR|eda@ornek.test|555");
    User.Box(mrOk);
    // The file already belongs to 3001, so a second card must not be filled from it. The message
    // names that employee, and the name on the new card stays empty.
    Enter(*form.neOzlukId, u"77"_s);
    EXPECT_TRUE(User.Shown.last().contains(u"3001"));
    EXPECT_EQ(form.adi->Text(), u"");
    Press("F6");
}

TEST_F(AroundTheCard, MenuShowsLastNumberWithoutRenamingEmployee) {
    auto& form = OpenCard(u"1001"_s);
    // The history window must open for the employee on the card.
    User.Form([](TForm& history) { EXPECT_EQ(dynamic_cast<TGircikIzleFrm&>(history).SicilNo, u"1001"); });
    form.Personeltenklemi1->Click();
    form.sicil_no->SetFocus();
    // This is the beginning of a number, for which the menu item finds the last match. The typed
    // text must be taken as a search and not as a new number for the employee who is shown.
    Type(u"100"_s);
    form.BalayanlarnSonuncusu1->Click();
    Press("Tab");
    EXPECT_EQ(form.adi->Text(), u"FATMA");
    EXPECT_FALSE(form.HasUnsavedInput());
    // The numbers belong to another company, so the search for the last number goes beyond the
    // current one. It has to compare them as numbers, since as text 9 would come after 10050.
    Change(u"INSERT INTO TBLSICIL (ISYERI, SICILNO) VALUES ('99', '9'), ('99', '10050')"_s);
    form.SonSicilNoyagit1->Click();
    EXPECT_EQ(form.sicil_no->Text(), u"10050");
}

TEST_F(AroundTheCard, FixedItemMustBelongToWageCode) {
    Change(u"DELETE FROM TBLSABITKYK"_s);
    auto& card = OpenCard(u"1001"_s);
    User.Form([&](TForm& shown) {
        auto& form = dynamic_cast<Tky_sabit&>(shown);
        User.Box(mrOk);
        // Each of these item numbers must be refused and leave the focus where it is.
        for (const QString& wrong : {u"0"_s, u"256"_s, u"99"_s}) {
            Enter(*form.sira_no, wrong);
            EXPECT_TRUE(form.sira_no->Focused());
        }
        Press("F6");
        // Item 2 is entered twice. The second entry must replace the first, so a single row with
        // 250 is left.
        for (const QString& amount : {u"100"_s, u"250"_s}) {
            ClickOn(*form.tip->Button(1));
            Enter(*form.sira_no, u"2"_s);
            Enter(*form.tutar, amount);
            EXPECT_TRUE(form.sira_no->Focused());
        }
        KeepPicture(form, "fixed_items");
    });
    card.KazanYardmSabitleme1->Click();
    EXPECT_EQ(Stored(u"TIP,SIRA_NO,TUTAR"_s, u"TBLSABITKYK"_s, u"1001"_s), u"2|2|250");
    // The fixed items window works with a query of its own; once it is closed, the main window
    // must point to the card's query again.
    EXPECT_EQ(MirMainForm->GlobInQ(), card.MirSabitQ);
}

TEST_F(AroundTheCard, AccountNeedsKnownBankAndValidIban) {
    // An IBAN in small letters, as older data may hold it. Nobody touches it here, yet the save at
    // the end must have changed it to capitals.
    Change(u"UPDATE TBLSICIL SET IBAN_1='tr420001000000000000000001' WHERE SICILNO='1001'"_s);
    auto& form = Open<TMirBnkHesFrm>(75);
    Enter(*form.SicNo, u"1001"_s);
    Enter(*form.BnkKod2, u"4242"_s);
    EXPECT_TRUE(form.BnkKod2->Focused());
    Enter(*form.BnkKod2, u"0999"_s);
    Enter(*form.SubKod2, u"0002"_s);
    EXPECT_EQ(form.SubKod2_Adi->Text(), u"GEBZE");
    // The four answers are for the wrong check digits, the typed blank, the wrong digits again,
    // and the attempt to save in spite of them.
    User.Box(mrOk).Box(mrOk).Box(mrOk).Box(mrOk);
    Enter(*form.DBIBANEdit2, u"tr420001000000000000000002"_s);
    Enter(*form.DBIBANEdit2, u"TR42 0001"_s);
    Enter(*form.DBIBANEdit2, u"TR420001000000000000000002"_s);
    Press("F5");
    EXPECT_THAT(User.Shown, ElementsAre(u"IBAN numarası hatalı!"_s, u"IBAN içinde geçersiz karakter var : \" \""_s,
                                        u"IBAN numarası hatalı!"_s, u"IBAN numarası hatalı!"_s));
    // Typing blanks is refused, but an IBAN pasted in groups of four must be accepted and stored
    // without them.
    Clipboard().SetAsText(FormatIBAN(u"TR420001000000000000000001"));
    EXPECT_EQ(Clipboard().AsText(), u"TR42 0001 0000 0000 0000 0000 01");
    Press("Ctrl+A");
    Press("Ctrl+V");
    EXPECT_EQ(form.DBIBANEdit2->IBANBnkCode() + form.DBIBANEdit2->IBANAccountNo(), u"000100000000000000001");
    KeepPicture(form, "bank_accounts");
    Press("F5");
    EXPECT_EQ(Stored(u"BANKA_2,SUBE_2,IBAN_2"_s, u"TBLSICIL"_s, u"1001"_s), u"0999|0002|TR420001000000000000000001");
    EXPECT_EQ(Stored(u"IBAN_1"_s, u"TBLSICIL"_s, u"1001"_s), u"TR420001000000000000000001");
    Enter(*form.SicNo, u"1001"_s);
    // Check digits 15 belong to the account ending in 2, for which 42 was refused above. The small
    // letters are stored as capitals.
    Enter(*form.DBIBANEdit2, u"tr150001000000000000000002"_s);
    Press("F5");
    EXPECT_EQ(Stored(u"IBAN_2"_s, u"TBLSICIL"_s, u"1001"_s), u"TR150001000000000000000002");
    // Foreign IBANs can have another length and letters in the account number.
    EXPECT_TRUE(IsAcceptableIBAN(u"MT84MALT011000012345MTLCAST001S"_s));
}

TEST_F(AroundTheCard, CancelledCloseStillChecksInput) {
    // Closing asks about the unsaved input, and the answer no keeps the window open. The field was
    // never left in the usual way, so F5 has to make up for its checks.
    const auto typeCloseAndSave = [](TForm& form, TWinControl* field, const QString& text) {
        field->SetFocus();
        Press("Ctrl+A");
        Type(text);
        form.Close();
        Press("F5");
    };
    auto& leave = Open<TizinGiris>(194);
    Enter(*leave.SicilNo, u"1001"_s);
    Enter(*leave.BasTar, u"13012025"_s);
    Enter(*leave.Bittar, u"20012025"_s);
    User.Box(mrNo);
    typeCloseAndSave(leave, leave.Bittar, u"15012025"_s);
    // From Monday the 13th to the 15th are 2 days, since the end date is the day of return. Had
    // the new end not been taken in, the days up to the 20th would be stored.
    EXPECT_EQ(Stored(u"ISGUNU"_s, u"TBLSICIZIN"_s, u"1001"_s, u"AND BASTAR='2025-01-13'"_s), u"-2");

    auto& accounts = Open<TMirBnkHesFrm>(75);
    Press("F5");  // refused without an employee, and there is no unsaved input to ask about later
    Enter(*accounts.SicNo, u"1001"_s);
    // The first answer cancels the closing, and the second confirms the message about the IBAN.
    User.Box(mrNo).Box(mrOk);
    typeCloseAndSave(accounts, accounts.DBIBANEdit2, u"TR420001000000000000000002"_s);
    EXPECT_EQ(User.Shown.last(), u"IBAN numarası hatalı!");
    // COUNT of a column leaves out nulls, so 0 means that no IBAN was stored.
    EXPECT_EQ(Stored(u"COUNT(IBAN_2)"_s, u"TBLSICIL"_s, u"1001"_s), u"0");
    Press("F6");
}

TEST_F(AroundTheCard, ChildrenCountUntilTheMonthOfTheirBirthday) {
    SwitchOn(u"AGICOCUKSAYISINIKARTAGUNCELLE"_s);
    // The rows lie on both sides of the limits for January 2025. With L the child born on
    // 2007-02-01 turns 18 in February and still counts, the one of 2007-01-31 doesn't. With S the
    // same holds at 25 for the two born in 2000. The child with H and the mother, of kind 2, are
    // left out, so 2 is expected.
    Change(
        u"INSERT INTO ES_COCUK (ISYERI,SICILNO,TUR,DTAR,TAHSILI,ASGDAHIL) VALUES "
        "('01','1009',4,'2007-02-01','L','E'), ('01','1009',5,'2007-01-31','L','E'), "
        "('01','1009',6,'2000-02-01','S','E'), ('01','1009',7,'2000-01-31','S','E'), "
        "('01','1009',8,'2020-01-01','-','H'), ('01','1009',2,'2020-01-01','-','E')"_s);
    auto& form = Open<TEsCocukForm>(23);
    Enter(*form.SicilNo, u"1009"_s);
    EXPECT_EQ(form.Tur->Text(), u"Annesi");
    EXPECT_FALSE(form.AsgDahil->Enabled());
    Press("Up");
    Enter(*form.Adi, u"CEM"_s);
    KeepPicture(form, "family");
    Press("F5");
    // Gender and nationality weren't typed; they must have been filled in by the window.
    EXPECT_EQ(Stored(u"ADI,CINSIYET,UYRUGU"_s, u"ES_COCUK"_s, u"1009"_s, u"AND TUR=1"_s), u"CEM|E|T.C.");
    EXPECT_EQ(Stored(u"B_YEDEK1"_s, u"TBLSICILAY"_s, u"1009"_s, u"AND YIL=2025"_s), u"2");

    Change(u"DELETE FROM ES_COCUK WHERE SICILNO='1002'"_s);
    Enter(*form.SicilNo, u"1002"_s);
    EXPECT_EQ(form.Cinsiyet->ItemIndex(), 1);
}

TEST_F(AroundTheCard, LeaveIsCountedByTheCalendarAndLowersTheBalance) {
    // Assigns calendar 9 to the company, the one that receives its special days below.
    Change(u"UPDATE TBLSIRKET SET LP_YEDEK1=9"_s);
    Change(u"UPDATE TBLSICIL SET CIKISTAR='1900-01-01' WHERE SICILNO='1001'"_s);  // on some servers: she hasn't left
    Change(
        u"INSERT INTO TAKVIMTRA VALUES ('9','2025-02-08',3), "
        "('9','2025-02-05',1), ('9','2025-02-09',1)"_s);
    auto& form = Open<TizinGiris>(194);
    Enter(*form.SicilNo, u"1001"_s);
    EXPECT_EQ(form.izingun->Text(), u"11");
    Enter(*form.BasTar, u"13012025"_s);
    Enter(*form.Bittar, u"06012025"_s);
    // The end lies before the start, so the save is refused and the focus goes to the end.
    User.Box(mrOk);
    Press("F5");
    EXPECT_TRUE(form.Bittar->Focused());
    Enter(*form.Bittar, u"20012025"_s);
    Press("F5");
    // A Saturday counts as a day of leave unless the calendar says otherwise. From the 13th to the
    // 19th there are 6 days without the Sunday, and 11 - 6 = 5.
    EXPECT_EQ(form.izingun->Text(), u"5");

    // A new entry around the stored leave would count its days twice.
    Enter(*form.BasTar, u"10012025"_s);
    User.Box(mrNo);
    // This period encloses the stored one. After the answer no, the end must be entered again and
    // no days are counted.
    Enter(*form.Bittar, u"22012025"_s);
    EXPECT_TRUE(form.Bittar->Focused());
    EXPECT_EQ(form.ISGUNU->Text(), u"0");
    Enter(*form.Bittar, u"13012025"_s);
    // The new leave may end on the day on which the stored one starts. Friday the 10th and
    // Saturday the 11th count, Sunday doesn't.
    EXPECT_EQ(form.ISGUNU->Text(), u"-2");
    Press("F6");

    User.Box(mrNo);
    // Here the start itself lies inside the stored leave, so it is refused before an end is
    // entered.
    Enter(*form.BasTar, u"15012025"_s);
    EXPECT_TRUE(form.BasTar->Focused());
    Enter(*form.BasTar, u"03022025"_s);
    Enter(*form.Bittar, u"10022025"_s);
    Press("F5");
    // A stored entry is found by its start, and doesn't overlap itself.
    Enter(*form.BasTar, u"13012025"_s);
    Enter(*form.Bittar, u"15012025"_s);
    Press("F5");
    // The first entry was shortened to 2 days. In the second, from 3 to 9 February, the calendar
    // takes out Wednesday the 5th and turns Saturday the 8th into a day of rest like the Sunday,
    // which leaves 4 days and 2 of rest.
    EXPECT_EQ(Stored(u"ISGUNU,HAFTATATILI"_s, u"TBLSICIZIN"_s, u"1001"_s, u"AND NEDENKODU='I' ORDER BY BASTAR"_s),
              u"-2|0 -4|2");

    // Days that were corrected by hand are still taken off the balance. There can't be more of them than between the
    // dates.
    Enter(*form.BasTar, u"13012025"_s);
    // A date typed into the field for days gives an absurd number, which has to be refused.
    Enter(*form.ISGUNU, u"15012025"_s);
    User.Box(mrOk);
    Press("F5");
    EXPECT_TRUE(form.ISGUNU->Focused());
    Enter(*form.ISGUNU, u"1,5"_s);
    Press("F5");
    EXPECT_EQ(Stored(u"ISGUNU"_s, u"TBLSICIZIN"_s, u"1001"_s, u"AND BASTAR='2025-01-13'"_s), u"-1.5");

    // The days of leave that is paid out are taken off the balance, too.
    form.neden->SetItemIndex(form.neden->Values()->IndexOf(u"K"_s));
    // Choosing the item by program doesn't run the handler, so it is called here.
    form.nedenChange(form.neden);
    Enter(*form.BasTar, u"27012025"_s);
    Enter(*form.Bittar, u"27012025"_s);
    // Start and end are the same day, so the limit by dates can't apply to leave that is paid out.
    Enter(*form.ISGUNU, u"2"_s);
    Press("F5");
    EXPECT_EQ(Stored(u"ISGUNU"_s, u"TBLSICIZIN"_s, u"1001"_s, u"AND NEDENKODU='K'"_s), u"-2");

    // Leave can't replace a Saturday that came off earned leave.
    Change(
        u"INSERT INTO TBLSICIZIN (ISYERI,SICILNO,BASTAR,BITTAR,ISGUNU,NEDENKODU,IZINNEDKOD) VALUES "
        "('01','1001','2025-03-15','2025-03-16',-1,'I','CMT')"_s);
    // Going to another employee and back makes the window read the entry that was inserted behind
    // it.
    Enter(*form.SicilNo, u"1004"_s);
    Enter(*form.SicilNo, u"1001"_s);
    Enter(*form.BasTar, u"15032025"_s);
    Enter(*form.Bittar, u"20032025"_s);
    User.Box(mrOk);
    Press("F5");
    EXPECT_TRUE(User.Shown.last().startsWith(u"Bu cumartesi, hak edilen izinden düşülmüş."));
    Press("F6");

    // With this setting leave has to be entered elsewhere, and the save is refused.
    Change(u"INSERT INTO SETTINGS (NAME,VALUE) VALUES ('IKIZIN','true')"_s);
    Enter(*form.BasTar, u"03032025"_s);
    Enter(*form.Bittar, u"04032025"_s);
    User.Box(mrOk);
    Press("F5");
    EXPECT_EQ(User.Shown.last(), u"İzin girişi Web IK tarafından yapılmalıdır!");
    Press("F6");
}

// Employee 1001 misses days for two reasons from the same date on, as program 252 stores them.
TEST_F(AroundTheCard, OneOfTwoEntriesOfSameDayIsCorrectedAlone) {
    // Both entries have the same employee, start and end, so the reason code is what tells them
    // apart.
    Change(
        u"INSERT INTO TBLSICIZIN (ISYERI,SICILNO,BASTAR,BITTAR,ISGUNU,NEDENKODU,IZINNEDKOD) VALUES "
        "('01','1001','2025-01-06','2025-01-20',6,'E','01'), ('01','1001','2025-01-06','2025-01-20',4,'E','13')"_s);
    auto& form = Open<TizinGiris>(194);
    Enter(*form.SicilNo, u"1001"_s);
    form.SicIzinQ->Last();
    EXPECT_EQ(form.NedenKod->Text(), u"13");
    Enter(*form.ISGUNU, u"3"_s);
    // Cancelling reads the entries again. The cursor must return to reason 13, and not to the
    // first entry with that start date.
    Press("F6");
    EXPECT_EQ(form.NedenKod->Text(), u"13");
    Enter(*form.ISGUNU, u"2"_s);
    Press("F5");
    // Sorted by the second column, the reason code. Entry 01 must still have its 6 days.
    EXPECT_EQ(Stored(u"ISGUNU,IZINNEDKOD"_s, u"TBLSICIZIN"_s, u"1001"_s, u"AND NEDENKODU='E' ORDER BY 2"_s),
              u"6|01 2|13");
}

TEST_F(AroundTheCard, LockedCardKeepsItsNote) {
    LockCard(u"01"_s, u"1001"_s);
    auto& card = OpenCard(u"1001"_s);
    // The note is stored in a table of its own, so a refused save of the card must hold back that
    // table as well.
    card.Sicil_Memo->SetText(u"YENİ NOT"_s);
    User.Box(mrOk);
    Press("F5");
    EXPECT_FALSE(Stored(u"ACIKLAMA"_s, u"TBLSICILEK"_s, u"1001"_s).contains(u"YENİ NOT"));
    Press("F6");
}
