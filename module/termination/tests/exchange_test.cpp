/*
 * Exchanges employee data with tables that belong to other systems, in both directions: cards
 * become persons in TPERSONEL and its lookup tables, and rows of the table person become cards
 * with a month. A global environment adds those tables to the definition of the database "company"
 * before the first test runs. One fixture fills the matching between card fields and person
 * columns and drives program 209, the other fills person and drives program 110. The answer to a
 * message box is queued before the click that starts the work, and the tests then read the tables
 * and the last message shown.
 */
#include "framework/foundation/custom_prm.h"
#include "framework/foundation/folders.h"
#include "module/termination/fhr.h"
#include "module/termination/mir2_hr_form.h"
#include "module/termination/tests/leaving_desktop.h"
#include "platform/data/embedded/definition.h"
#include "platform/services/settings_registry.h"
#include "tests/support/locked_cards.h"

namespace {

// The tables of the other side, as an installation would have them.
class OtherSide : public testing::Environment {
    void SetUp() override {
        DatabaseDefinition company = *FindDatabaseDefinition(u"company"_s);
        // The extra columns are put in front of the existing ones by replacing text. If the
        // definition no longer contained exactly this text, nothing would be added and the
        // matching below would name columns that don't exist.
        company.tables.replace(u"CREATE TABLE TPERSONEL ("_s,
                               u"CREATE TABLE TPERSONEL (AD varchar(50), DOGUM date, SCL_CINSIYET int, OBJ_ADRES int, "
                               "OBJ_BOLUM int, "_s);
        // The space after the last word matters, since each space becomes a type and a comma:
        // "Plant pno " turns into "Plant varchar(50),pno varchar(50),". Without it BloodType would
        // run into birthdate.
        QString texts =
            u"Plant pno Fname Lname sex birthplace fathersname AddressCity AddressZip AddressStreet AddressNo phone "
            "Nationality Nationtype FStatus FStatType Education ssk SSKType DeptType TeamType SalType Position "
            "SavingFund SalLevel BloodType "_s;
        company.tables +=
            u";CREATE TABLE TADRES (INTCODE integer PRIMARY KEY AUTOINCREMENT, SEHIR varchar(50));"
            "CREATE TABLE TBOLUM (INTCODE int, KOD varchar(50));"
            "CREATE TABLE codetable (code varchar(5), codetype varchar(5), HungarianDesc varchar(50));"
            "CREATE TABLE person (%1 birthdate date, StartDate date, HireDate date, LeftDate date, Salary float);"_s
                .arg(texts.replace(u' ', u" varchar(50),"_s));
        RegisterDatabaseDefinition(company);
    }
};
// Initialised before main, so the environment is known when GoogleTest starts to run tests.
// GoogleTest takes ownership and deletes it.
const auto* const otherSide = testing::AddGlobalTestEnvironment(new OtherSide);

class HumanResources : public LeavingDesktop {
protected:
    // A person has a name, a date, a value of a scale, an address of his own and a department that is looked up.
    HumanResources() {
        Do("INSERT INTO TBOLUM VALUES (7, 'URETIM')");
        Do("INSERT INTO IKOBJSAHAVIEW VALUES (1,'EXTCODE','E',9,NULL), (2,'AD','H',9,NULL), (3,'DOGUM','H',9,NULL), "
           "(4,'SCL_CINSIYET','H',9,NULL), (5,'OBJ_ADRES','H',9,'TADRES'), (6,'SEHIR','H',2,NULL), "
           "(7,'OBJ_BOLUM','H',9,'TBOLUM'), (8,'KOD','E',3,NULL)");
        // The last value names rows of IKOBJSAHAVIEW by their first column. A pair goes through
        // another table: '5.6' writes DOG_YERI to SEHIR in TADRES and the key of that row to
        // OBJ_ADRES, and '7.8' looks GRUP up as KOD in TBOLUM.
        Do("INSERT INTO PERSICMATCH VALUES (1,1,'SICILNO','1'), (1,2,'DOG_YERI','5.6'), (1,3,'SOYADI','2'), "
           "(1,4,'DOG_TARIH','3'), (1,5,'CINSIYET','4'), (1,6,'GRUP','7.8')");
        // The card's 'E' translates to 11 on scale 1. Other values have no translation here, so
        // the tests expect 11 or NULL.
        Do("INSERT INTO IKOBJSAHALAR VALUES ('SCL_CINSIYET', 1)");
        Do("INSERT INTO TSCALETRA VALUES (11, 1)");
        Do("INSERT INTO TSCLSICIL VALUES ('E', 11)");
        BecomeHeadOffice();
    }

    // Sets the last company but not the first, so "02" takes the numbers in both companies and
    // "01" those of the first alone.
    void Transfer(const char* lastCompany, const char* first, const char* last) {
        auto& form = Open<TMir2HrForm>(209);
        form.sirket2->SetText(QString::fromUtf8(lastCompany));
        Enter(*form.sicilno1, first);
        Enter(*form.sicilno2, last);
        User.Box(mrOk);
        ClickOn(*form.RaporBtn1);
    }
    // The left joins keep a person without an address or a card in the list. The order of INTCODE
    // is the order in which the persons were created.
    QStringList Persons() {
        return Select(
            "SELECT S.ISYERI, P.EXTCODE, P.AD, P.DOGUM, P.SCL_CINSIYET, A.SEHIR, P.OBJ_BOLUM FROM TPERSONEL P LEFT "
            "JOIN "
            "TADRES A ON (A.INTCODE=P.OBJ_ADRES) LEFT JOIN TBLSICIL S ON (S.HRINTCODE=P.INTCODE) ORDER BY P.INTCODE");
    }
};

TEST_F(HumanResources, EachCardHasOnePersonHoweverOftenItGoes) {
    Do("INSERT INTO EVRAK (TABLOTIPI, KOD, EVRAKTIPI, DOSYAADI) VALUES (3,'01_1004',0,'a.pdf'), "
       "(3,'01_1004',1,'b.png')");
    Transfer("02", "1003", "1004");
    EXPECT_EQ(LastMessage(), Done.toStdString());
    // A changed birthplace must reach the existing address on the second transfer. Three persons
    // and three addresses at the end show that neither was added again.
    Do("UPDATE TBLSICIL SET DOG_YERI = 'DUBLIN' WHERE SICILNO = '1004'");
    Transfer("02", "1003", "1004");
    EXPECT_THAT(Persons(),
                ElementsAre(u"01|1003|GÜNEŞ|1984-07-23|NULL|İZMİR|NULL", u"01|1004|O'BRIEN|1979-05-30|11|DUBLIN|7",
                            u"02|1003|İNCE|1989-07-14|11|BURSA|NULL"));
    EXPECT_EQ(Number("SELECT COUNT(*) FROM TADRES"), 3);
    // The key ends in the INTCODE of the second person, who is 1004. The document with EVRAKTIPI 0
    // arrives once in spite of two transfers, and the one with 1 doesn't arrive.
    EXPECT_EQ(One("SELECT KOD, DOSYAADI FROM EVRAK WHERE KOD LIKE 'TPERSONEL%'"), u"TPERSONEL_2|a.pdf");
}

TEST_F(HumanResources, WhoChangedTheCompanyIsKnownByTheCardOfToday) {
    Transfer("02", "1003", "1003");
    // Now both cards point to person 1. The one in 02 ended on 15 January and the one in 01 is
    // still open, so the name must come from 01.
    Do("UPDATE TBLSICIL SET HRINTCODE = 1, CIKISTAR = '2025-01-15' WHERE ISYERI = '02' AND SICILNO = '1003'");
    Transfer("02", "1003", "1003");
    EXPECT_EQ(One("SELECT AD FROM TPERSONEL WHERE INTCODE = 1"), u"GÜNEŞ");

    // With both cards ended, the later exit decides: 31 January in 01 against 15 January in 02.
    Do("UPDATE TBLSICIL SET CIKISTAR = '2025-01-31' WHERE ISYERI = '01' AND SICILNO = '1003'");
    Transfer("02", "1003", "1003");
    EXPECT_EQ(One("SELECT AD FROM TPERSONEL WHERE INTCODE = 1"), u"GÜNEŞ") << "where he worked last";
}

TEST_F(HumanResources, WhoFailsOrIsLockedLeavesNothingBehindAndIsNamed) {
    // Of the three employees 1002 is locked and 1003 fails, but 1004 must still arrive. The single
    // address at the end shows that no part of the other two was kept.
    LockCard(u"01"_s, u"1002"_s);
    Break(u"SICILNO='1003'"_s);
    Transfer("01", "1002", "1004");
    EXPECT_THAT(LastMessage(), HasSubstr(LockedCardText(u"01"_s, u"1002"_s).toStdString()));
    EXPECT_THAT(LastMessage(), HasSubstr("1003 Nolu sicil aktarilamadi"));
    EXPECT_EQ(One("SELECT EXTCODE FROM TPERSONEL"), u"1004");
    EXPECT_EQ(One("SELECT SEHIR FROM TADRES"), u"CORK");
}

TEST_F(HumanResources, WithoutAMatchingNobodyGoesAndTheClerkHearsWhatIsMissing) {
    Do("DELETE FROM PERSICMATCH");
    Transfer("01", "1003", "1004");
    EXPECT_THAT(LastMessage(), HasSubstr("karşılıkları tanımlı değil"));
    EXPECT_EQ(Number("SELECT COUNT(*) FROM TPERSONEL"), 0);
}

class Plants : public LeavingDesktop {
protected:
    Plants() {
        Company->PrgParam()->AddPrgItem(u"MIRVALEN"_s, u"FARKTRANSFERSIRKETLERI"_s, u"01,02"_s);
        // Gives the wage code PERSONEL the same settings as AYLIK.
        for (const QString& table : {u"TBLHESAP"_s, u"TBLHESAPDET"_s})
            CopyRows(Driver(), table, u"HESAPKODU"_s, u"'PERSONEL'"_s, u"HESAPKODU='AYLIK'"_s);
        // The import finds the other side's database through this registry value. Here it is the
        // company's own file, to which the environment has added person and codetable.
        RegistryKey::Create(RegistryRoot::Machine, SuiteRegistryKey.toString())
            .WriteText(u"FabrikaVeriTabaniAdi"_s, Company.Database.FileName());
        Change(u"INSERT INTO codetable VALUES ('1', 'F', 'EVLİ')"_s);
        // 1001 and 1006 have cards already, and 1006 has left. 3001 is new and complete, with an
        // apostrophe in the name. 3002 is new but has no SalType, and 3003 belongs to plant 002.
        Change(
            u"INSERT INTO person (Plant, pno, Lname, sex, FStatus, FStatType, SalType, StartDate, LeftDate, Salary) "
            u"VALUES "
            "('001', '1001', 'YENİSOY', 'F', '1', 'F', 'S', '2015-09-01', NULL, 45000),"
            "('001', '1006', 'KILIÇ', 'F', '1', 'F', 'S', '2019-03-04', '2024-12-31', 38000),"
            "('001', '3001', 'D''OR', 'F', '1', 'F', 'S', '2024-06-01', NULL, 33000),"
            "('001', '3002', 'ÜCRETSİZ', 'M', NULL, NULL, NULL, '2024-06-01', NULL, 0),"
            "('002', '3003', 'ÖTEKİ', 'M', NULL, NULL, 'H', '2024-06-01', NULL, 200)"_s);
    }

    void Import(int kind) {
        auto& form = Open<TFHR>(110);
        // Four people of plant 001 are offered; 3003 of plant 002 is not among them. Kind 0 adds
        // new people, kind 1 also updates those who have a card.
        EXPECT_EQ(form.sno1->Items()->Count(), 4);
        form.aktarim->SetItemIndex(kind);
        User.Box(mrOk);
        ClickOn(*form.Button1);
        form.Close();
    }
    double WagePaid(const char* employee) {
        return Company.Database
            .Value(Sql(u"SELECT SUM(TUTAR) FROM TBLPUANTAJ WHERE ISYERI='01' AND SICILNO=%1 AND TIP=1 AND SIRA_NO<=3",
                       QString::fromUtf8(employee)))
            .ToDouble();
    }
};

TEST_F(Plants, NewPeopleGetACardAndAMonthAndTheOthersChangeOnlyOnDemand) {
    // Numbers are compared as text: '1001' is less than '3', and '3001' is greater because it is
    // longer. So this snapshot holds the cards that existed before the import, and kind 0 must
    // leave it unchanged.
    const QStringList known = Everything(u"ISYERI='02'"_s) + Tables(u"TBLSICIL TBLPUANTAJ"_s, u"SICILNO<'3'"_s);
    const QString account = One("SELECT BANKA_1, HESAP_1 FROM TBLSICIL WHERE ISYERI='01' AND SICILNO='1001'");
    Import(0);
    EXPECT_THAT(LastMessage(), HasSubstr("3002 SALTYPE YOK."));
    EXPECT_EQ(
        One("SELECT SICILNO, SOYADI, CINSIYET, MEDENIHAL, SSK_DURUM, SICUCRET_NEVI FROM TBLSICIL WHERE SICILNO>'3'"),
        u"3001|D'OR|K|E|N|A");
    EXPECT_EQ(WagePaid("3001"), 33000);
    EXPECT_EQ(Everything(u"ISYERI='02'"_s) + Tables(u"TBLSICIL TBLPUANTAJ"_s, u"SICILNO<'3'"_s), known);

    // The lock must keep the salary of 1 away from 3001, while 1001 is updated in the same run.
    // His bank account isn't part of person and has to survive.
    LockCard(u"01"_s, u"3001"_s);
    Change(u"UPDATE person SET Salary = 1 WHERE pno = '3001'"_s);
    Import(1);
    EXPECT_EQ(WagePaid("3001"), 33000);
    EXPECT_EQ(One("SELECT SOYADI, BANKA_1, HESAP_1 FROM TBLSICIL WHERE ISYERI='01' AND SICILNO='1001'"),
              u"YENİSOY|"_s + account);
    EXPECT_EQ(WagePaid("1001"), 45000);
    // He left on 31 December 2024, so the update leaves him no month and no payroll lines in
    // January.
    EXPECT_THAT(Tables(u"TBLSICILAY TBLPUANTAJ"_s, u"SICILNO='1006'"_s), IsEmpty());
}

// His card has no history yet.
TEST_F(Plants, WhoLeavesOnThe20thGetsTwentyDays) {
    Change(u"UPDATE person SET LeftDate = '2025-01-20' WHERE pno = '3001'"_s);
    Import(0);
    // 33000 / 30 * 20 = 22000.
    EXPECT_EQ(WagePaid("3001"), 22000);
}

TEST_F(Plants, AFailureSaysSoAndKeepsNothing) {
    const QStringList before = Everything();
    // Fails while 3001 gets a month. The whole database is compared afterwards, so changes to
    // known cards in the same run must be undone too.
    Break(u"INSERT INTO SICILAY"_s);
    Import(1);
    EXPECT_THAT(LastMessage(), testing::StartsWith("İşlem tamamlanamadı!\r\nPersonel: 3001"));
    EXPECT_EQ(Everything(), before);
}

}  // namespace
