/*
 * Takes company databases through their life: set-up, opening, login, rights, closing of months
 * and refusal of unsuitable files. A test usually builds a HostSession, opens a database or sets
 * up a company, and then logs in. The SQL and account helpers take no session argument, so they
 * depend on that order and on the session being alive. Settings, keys and database files live in
 * the fixture's temporary home, which lets a test end one session and start another on the same
 * data.
 */
#include <gmock/gmock.h>

#include <QFile>
#include <QRegularExpression>
#include <QTemporaryDir>

#include "framework/data/connection_helpers.h"
#include "framework/data/database_place.h"
#include "framework/data/sql.h"
#include "framework/database/database_files.h"
#include "framework/foundation/folders.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/scramblers.h"
#include "host/desktop_form.h"
#include "host/host_library.h"
#include "host/login_form.h"
#include "host/new_company_form.h"
#include "module/period/month_transfer.h"
#include "platform/controls/standard.h"
#include "platform/services/settings_registry.h"
#include "tests/support/printers.h"
#include "tests/support/temporary_home.h"
#include "tests/support/user.h"

namespace {

// The marker text keeps a missing file apart from an empty one, which gives an empty array.
QByteArray Content(const QString& path) {
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : "no file";
}

// The quote marks and the %1 are there on purpose: a title or password pasted into SQL, or run
// through a second placeholder replacement, would come out changed or break the statement.
CompanyWish MakeWish(const QString& code, const QString& password = u"gizli'ş"_s) {
    return {u"Firmam"_s, code, u"D'IŞIK %1 A.Ş."_s, 2025, 3, u"PATRON"_s, password};
}

// Holds no session, unlike the home and the library, because several tests need two in a row or
// must write settings before the first.
class Office : public testing::Test {
protected:
    // Reads the accounts from the database, so one must be open. The password stays empty.
    Login LoginOf(const QString& name) { return {ProposeLogin(ReadAccounts(), name)}; }

    const TemporaryHome home_;
    Answers user_;
    const HostLibrary library_;
};

}  // namespace

TEST_F(Office, NewUserCanSetUpACompanyAndCalculateAMinimumWage) {
    {
        // Opens the sample once and ends the session before the file's bytes are read for the
        // comparison at the end of the test.
        HostSession sample;
        OpenDatabase();
    }
    const QString sample = EmbeddedDatabaseFile(SampleDatabase.toString());
    const QByteArray before = Content(sample);
    {
        HostSession session;
        user_.Box(mrOk).Form([](TForm& form) {
            KeepPicture(form, "new_company");
            // The texts follow the form's tab order, so moving a control there means reordering
            // them here.
            for (const QString& text : {u"Firmam"_s, u"f1"_s, u"FİRMAM A.Ş."_s, u"1"_s, u"2026"_s}) {
                Type(text);
                Press("Tab");
            }
            // The fifth Tab has left the focus on the head office box. Space ticks it, which is
            // read back below as MERKEZ = 'E'.
            Press("Space");
            // Tab now comes before the text, since the focus is still on the box just ticked.
            for (const QString& text : {u"ATATÜRK CAD."_s, u"GÜL SOK."_s, u"5/A"_s, u"KARTAL"_s, u"İSTANBUL"_s,
                                        u"34870"_s, u"0216 1234567"_s}) {
                Press("Tab");
                Type(text);
            }
            for (const QString& text : {u"patron"_s, u"giz"_s}) {
                Press("Tab");
                Type(text);
            }
            Press("Tab");
            Type(u"giz"_s);
            Press("Return");
        });
        ASSERT_TRUE(TNewCompanyForm::Run());
        // Matches exactly one message, so an unexpected second box fails the test as well.
        EXPECT_THAT(
            user_.Shown,
            testing::ElementsAre(testing::Truly([](const QString& text) { return text.contains(u"registry.json"); })));
    }
    // Nobody names a database to this session; it must find Firmam from what the set-up stored.
    HostSession session;
    OpenDatabase();
    ASSERT_EQ(session.Session().DataBaseName(), u"Firmam");
    EXPECT_EQ(ReadText(u"SELECT MERKEZ FROM TBLSIRKET"_s), u"E"_s);
    EXPECT_EQ(ReadText(u"SELECT CADDE || '|' || SOKAK || '|' || KAPINO || '|' || POSTAKODU || '|' || ILCE || '|' || IL "
                       "|| '|' || TELEFON FROM TBLSIRKET"_s),
              u"ATATÜRK CAD.|GÜL SOK.|5/A|34870|KARTAL|İSTANBUL|0216 1234567"_s);
    const Account patron = ReadAccounts().at(0);
    {
        // The same account and password are refused here and accepted by LogIn after the block, so
        // the answer depends on the home in force and not just on the stored text.
        const TemporaryHome thief;  // has copies of the database and the program, but no key
        EXPECT_FALSE(patron.Accepts(u"giz"_s));
    }
    session.LogIn({patron, u"giz"_s});
    EXPECT_EQ(ReadNumber(u"SELECT COUNT(*) FROM TBLSICIL"_s) + ReadNumber(u"SELECT COUNT(*) FROM ZELVAR..YTLDOVIZ"_s),
              0);

    const std::unique_ptr<TDesktopForm> desktop(CreateComponent<TDesktopForm>());
    desktop->Show();
    desktop->OpenModule(session, u"libmodule.so"_s, 301);
    // Looks up the active form at each call, so it follows the window opened last. Selecting the
    // old text makes typing replace it, and Tab leaves the field so that the entry is taken over.
    const auto enter = [](QStringView field, const QString& text) {
        auto& edit = dynamic_cast<TCustomEdit&>(*Screen().ActiveForm()->FindComponent(field));
        edit.SetFocus();
        edit.SelectAll();
        Type(text);
        Press("Tab");
    };
    desktop->RunProgram(22);
    Settle();
    enter(u"sicil_no", u"1"_s);
    enter(u"adi", u"AYŞE"_s);
    enter(u"soyadi", u"KAYA"_s);
    enter(u"giris_tar", u"01012026"_s);
    enter(u"hesap_kodu", u"AYLIK"_s);
    enter(u"detay_kod", u"GENEL"_s);
    Press("F5");
    ASSERT_EQ(ReadText(u"SELECT KAYITYAPAN FROM TBLSICIL"_s), u"PATRON"_s);
    ExecuteSql(u"UPDATE TBLSICILAY SET UCRETI=33030, UCRET_NEVI='A'"_s);
    desktop->RunProgram(24);
    Settle();
    enter(u"deger", u"30"_s);
    Press("F5");
    // A full month of 30 days at 33030 leaves 85 percent: 33030 x 0.85 = 28075.50.
    EXPECT_EQ(dynamic_cast<TCustomEdit&>(*Screen().ActiveForm()->FindComponent(u"ozet_net")).Text(), u"28.075,50");
    desktop->CloseModule();
    // Compared inside EXPECT_TRUE so that a failure does not print two whole database files.
    EXPECT_TRUE(Content(sample) == before);
}

TEST_F(Office, StoredPasswordsKeepTheirKey) {
    HostSession session;
    RegistryKey settings = RegistryKey::Create(RegistryRoot::Machine, SuiteRegistryKey.toString());
    // One password stored in the settings is enough to refuse a new key, even before a company is
    // set up.
    settings.WriteText(u"ImzaSifresi"_s, u"giz"_s);
    EXPECT_FALSE(MakePasswordKey(u"Firmam"_s));
    // Emptied again so that the refusals below come from the new company's account and not from
    // this setting.
    settings.WriteText(u"ImzaSifresi"_s, {});
    SetUpCompany(MakeWish(u"A"_s));
    const QTemporaryDir elsewhere;
    // Tries the database in use, a name not used so far and a path outside the home; none of them
    // may lead to a new key.
    for (const QString& database : {u"Firmam"_s, u"Yeni"_s, elsewhere.filePath(u"yeni.db"_s)})
        EXPECT_FALSE(MakePasswordKey(database));
    // The password would no longer be accepted if one of the calls had replaced the key.
    EXPECT_TRUE(ReadAccounts().at(0).Accepts(u"gizli'ş"_s));
}

TEST_F(Office, OnlyAnAdministratorCanAddACompanyAndOthersStayUnchanged) {
    HostSession session;
    SetUpCompany(MakeWish(u"A"_s));
    // Unusual values mark company A, so that a set-up of B which also wrote to A would show in the
    // checks for 9 and 3.
    ExecuteSql(u"UPDATE TBLGLOB SET DAMGA=9; UPDATE TBLSIRKET SET TEH_ORANI=3"_s);
    // The first wish fails by its password, the second by a code already taken. The third differs
    // from the first in the password alone and succeeds.
    EXPECT_THROW(SetUpCompany(MakeWish(u"B"_s, u"yanlış"_s)), EZelvarWarning);
    EXPECT_THROW(SetUpCompany(MakeWish(u"A"_s)), EZelvarWarning);
    SetUpCompany(MakeWish(u"B"_s));
    // B must get as many starting rows as A in each table; the check for more than 0 keeps two
    // empty tables from passing as equal.
    for (const QString& table : {u"TBLGLOB"_s, u"TBLGELIR"_s, u"TBLOZGELIR"_s, u"TBLKODPRM"_s, u"TBLHESAPDET"_s}) {
        const auto count = [&](const char16_t* company) {
            return ReadNumber(Sql(u"SELECT COUNT(*) FROM %1 WHERE ISYERI=%2", Raw(table), company));
        };
        EXPECT_GT(count(u"B"), 0) << qPrintable(table);
        EXPECT_EQ(count(u"A"), count(u"B")) << qPrintable(table);
    }
    EXPECT_EQ(ReadNumber(u"SELECT MIN(DAMGA) FROM TBLGLOB WHERE ISYERI='A'"_s), 9);
    EXPECT_EQ(ReadNumber(u"SELECT TEH_ORANI FROM TBLSIRKET WHERE ISYERI='A'"_s), 3);
    EXPECT_EQ(ReadText(u"SELECT UNVAN FROM TBLSIRKET WHERE ISYERI='B'"_s), u"D'IŞIK %1 A.Ş."_s);
    EXPECT_FALSE(ReadAccounts().at(0).storedPassword.contains(u"gizli"));

    CompanyWish headOffice = MakeWish(u"C"_s);
    headOffice.isHeadOffice = true;
    // Takes the administrator's mark away in A alone. Being administrator in B is then not enough
    // to add a head office, and giving the mark back makes the same wish succeed.
    ExecuteSql(u"UPDATE TBLKULLANP SET ADMINMI='H' WHERE ISYERI='A'"_s);
    EXPECT_THROW(SetUpCompany(headOffice), EZelvarWarning) << "he would come to A by it";
    ExecuteSql(u"UPDATE TBLKULLANP SET ADMINMI='E' WHERE ISYERI='A'"_s);
    SetUpCompany(headOffice);
}

TEST_F(Office, ClosingMonthsKeepsLegalParametersOfLaterMonths) {
    HostSession session;
    CompanyWish wish = MakeWish(u"A"_s);
    wish.year = 2023;
    wish.month = 12;
    session.LogIn({SetUpCompany(wish), wish.password});
    ExecuteSql(u"DELETE FROM TBLGLOB WHERE YIL=2024 AND AY=2"_s);  // closing fills this gap and keeps later months
    BatchRun run(MonthTransferJob());
    // Closes month after month from December 2023 until January 2026 is current, which takes 1 +
    // 12 + 12 = 25 closings.
    while (CompanyMonth::Current(u"A"_s).year < 2026)
        ASSERT_TRUE(SirketDevret(run, CompanyMonth::Current(u"A"_s), NewLines::ThirtyDays, GirisCikisAyri()));
    EXPECT_EQ(ReadNumber(u"SELECT DEGER1 FROM TBLGELIR WHERE YIL=2024"_s), 110000);
    EXPECT_EQ(ReadNumber(u"SELECT DEGER1 FROM TBLGELIR WHERE YIL=2025"_s), 158000);
    EXPECT_EQ(ReadNumber(u"SELECT DEGER1 FROM TBLOZGELIR WHERE YIL=2025"_s), 110000);
    // Twelve months in each of three years give 12 x 79038 = 948456. A missing month, or one
    // filled with another year's wage, would change the sum.
    EXPECT_EQ(ReadNumber(u"SELECT SUM(ASG_UCRET) FROM TBLGLOB WHERE YIL BETWEEN 2024 AND 2026"_s),
              12 * (20002.5 + 26005.5 + 33030));
    // The sum changes from 22 to 24 between December 2025 and January 2026, so values copied
    // forward from the closed month would be noticed.
    EXPECT_EQ(ReadNumber(u"SELECT ISVR_MAL_NOR + ISVR_MAL_YAB FROM TBLGLOB WHERE YIL=2025 AND AY=12"_s), 22);
    EXPECT_EQ(ReadNumber(u"SELECT ISVR_MAL_NOR + ISVR_MAL_YAB FROM TBLGLOB WHERE YIL=2026 AND AY=1"_s), 24);
    EXPECT_TRUE(GirisCikisAyri());
}

// So the user only has to enter what the law has changed since.
TEST_F(Office, CompanyOfAnUnknownYearStartsWithTheLatestLaw) {
    HostSession session;
    CompanyWish wish = MakeWish(u"A"_s);
    wish.year = 2099;
    wish.month = 12;
    SetUpCompany(wish);
    EXPECT_FALSE(HasLegalParametersOf(u"A"_s));
    // G is the new month and O is December of the latest earlier year. The join keeps a row only
    // where the compared columns agree, so a count of 1 means they were taken over.
    const QString law =
        u"SELECT COUNT(*) FROM TBLGLOB G INNER JOIN TBLGLOB O ON O.ISYERI=G.ISYERI AND O.YIL=(SELECT MAX(YIL) FROM "
        "TBLGLOB WHERE YIL<2099) AND O.AY=12 AND O.SSK_TAV=G.SSK_TAV AND O.ISVR_MAL_NOR=G.ISVR_MAL_NOR AND "
        "O.DAMGA=G.DAMGA AND O.ASGUCRGV_MUAF=G.ASGUCRGV_MUAF WHERE G.YIL=2099 AND G.AY=12"_s;
    EXPECT_EQ(ReadNumber(law), 1);
    // This join does not compare companies, so it has to run before B is added, whose rows could
    // match as well.
    EXPECT_EQ(ReadNumber(u"SELECT COUNT(*) FROM TBLGELIR G INNER JOIN TBLGELIR O ON O.DEGER4=G.DEGER4 AND "
                         "O.ORAN5=G.ORAN5 WHERE G.YIL=2099 AND O.YIL=(SELECT MAX(YIL) FROM TBLGELIR WHERE YIL<2099)"_s),
              1);
    wish.code = u"B"_s;
    wish.year = 2026;
    SetUpCompany(wish);
    EXPECT_TRUE(HasLegalParametersOf(u"B"_s));
}

// These statements run in a database where other companies are in use, so each must name the new company.
TEST(NewCompany, EachStartStatementNamesTheCompany) {
    for (const QString& name : {u"company"_s, u"company_settings"_s, u"legal_parameters"_s, u"wage_code"_s}) {
        // Comments go first, so that a semicolon in one does not split a statement and a %1 in one
        // does not count. The blank rest after the last semicolon is allowed below.
        const QString text = ReadDatabaseFile(u"start/"_s + name + u".sql"_s).remove(QRegularExpression(u"--.*"_s));
        for (const QString& statement : text.split(u';'))
            EXPECT_TRUE(statement.trimmed().isEmpty() || statement.contains(u"%1")) << qPrintable(statement);
    }
}

TEST_F(Office, WrongPasswordIsRefused) {
    HostSession session;
    const Account account = SetUpCompany(MakeWish(u"A"_s));
    EXPECT_THROW(session.LogIn({account, {}}), EZelvarWarning);
    // The stored form of the password must not work as the password itself.
    EXPECT_THROW(session.LogIn({account, account.storedPassword}), EZelvarWarning);
    user_.Form([&](TForm& form) {
        KeepPicture(form, "login");
        // Queued inside the form's handler because the message appears while the login window is
        // still open.
        user_.Box(mrOk);
        // Differs from the password in case alone: names are found in either case, but passwords
        // are not. mrNone shows that the window stays open for another try.
        Type(u"GİZLİ'Ş"_s);
        Press("Return");
        EXPECT_EQ(form.ModalResult, mrNone);
        // Typed without clearing the field, so the refused text must already be emptied or
        // selected.
        Type(u"gizli'ş"_s);
        Press("Return");
    });
    EXPECT_TRUE(TLoginForm::Ask(ReadAccounts(), account));
    EXPECT_THAT(user_.Shown, testing::Contains(u"Şifre yanlış."_s));
}

TEST_F(Office, FileThatIsNoDatabaseIsRefusedAndUnchanged) {
    const QTemporaryDir folder;
    // Starts with the 15 characters of an SQLite header but goes on with 1 bytes where a real one
    // has a null byte, up to 4096 bytes.
    const QByteArray foreign = QByteArray("SQLite format 3").leftJustified(4096, '\1');
    // The missing file must come first, because each later case leaves its file at the same path.
    const std::pair<std::optional<QByteArray>, QStringView> cases[] = {
        {std::nullopt, u"bulunamadı"}, {QByteArray(), u"boş"}, {QByteArray("bordro"), u"bozuk"}, {foreign, u"bozuk"}};
    const QString path = folder.filePath(u"firmam.db"_s);
    for (const auto& [content, words] : cases) {
        // Without content the && stops before open, which would create the file. Otherwise
        // WriteOnly empties what the case before left.
        if (QFile file(path); content && file.open(QIODevice::WriteOnly)) file.write(*content);
        HostSession session;
        session.Session().SetDataBaseName(path);
        try {
            OpenDatabase();
            ADD_FAILURE();
        } catch (const EZelvarWarning& warning) {
            EXPECT_TRUE(warning.Message().contains(words)) << warning.what();
        }
        EXPECT_EQ(Content(path), content.value_or("no file"));
        // Neither a missing database nor a helper file beside it may be created by the refused
        // opening.
        EXPECT_EQ(QDir(folder.path()).entryList(QDir::Files).size(), content ? 1 : 0);
    }
}

TEST_F(Office, DatabaseOpensOnlyWithItsSharedDatabase) {
    {
        // Ends the session before the company's file is copied.
        HostSession session;
        SetUpCompany(MakeWish(u"F1"_s));
    }
    const QTemporaryDir folder;
    const QString path = folder.filePath(u"firmam.db"_s);
    const QString sharedDatabase = folder.filePath(u"ZELVAR.db"_s);
    // Opens the path in a new session and returns the message of the refusal. Success gives an
    // empty text, which fails the contains checks below.
    const auto refusal = [&] {
        HostSession session;
        session.Session().SetDataBaseName(path);
        try {
            OpenDatabase();
        } catch (const Exception& error) {
            return error.Message();
        }
        return QString();
    };
    // Copies the company's file alone, so its shared database is missing from the folder.
    ASSERT_TRUE(QFile::copy(EmbeddedDatabaseFile(u"Firmam"_s), path));
    EXPECT_TRUE(refusal().contains(u"dosyası yok ya da boş"));
    // The refused opening must not leave a new, empty shared database behind.
    EXPECT_EQ(Content(sharedDatabase), "no file");

    // The shared database is refused like another program's file: it has a version, but no tables of a company.
    QFile::remove(path);
    // QFile::copy does not overwrite, hence the remove before it. With both files in place, the
    // refusal cannot come from a missing shared database.
    for (const QString& copy : {path, sharedDatabase})
        ASSERT_TRUE(QFile::copy(EmbeddedDatabaseFile(u"ZELVAR"_s), copy));
    EXPECT_TRUE(refusal().contains(u"bu programın veritabanı değil"));
    EXPECT_TRUE(Content(path) == Content(sharedDatabase));
}

TEST_F(Office, MissingServerRaisesADatabaseError) {
    // Written before the session is built, so that it is in force by the time the host name is set
    // and the opening fails.
    RegistryKey::Create(RegistryRoot::Machine, SuiteRegistryKey.toString())
        .WriteText(u"VeriTabaniSurucusu"_s, u"Yok"_s);
    HostSession session;
    session.Session().SetDB_HostName(u"sunucu1"_s);
    EXPECT_THROW(OpenDatabase(), EZelvarADOLayerException) << "only these are told in Turkish";
}

TEST_F(Office, RightsOfUserAndGroupAreCombined) {
    HostSession session;
    OpenDatabase();
    // The group, -2, is given June to December and the user, 2, January to June. Combined they
    // reach from the earlier start to the later end, 1 January to 31 December.
    ExecuteSql(
        u"UPDATE TBLKULLANPROGP SET YEDEK5='2025-06-01', YEDEK6='2025-12-31' WHERE KULLANICI_NO=-2;"
        "UPDATE TBLKULLANPROGP SET YEDEK5='2025-01-01', YEDEK6='2025-06-30' WHERE KULLANICI_NO=2"_s);
    session.LogIn(LoginOf(u"ayşe"_s));
    EXPECT_EQ(GetUserDateLock(301, 22)->from, EncodeDate(2025, 1, 1));
    EXPECT_EQ(GetUserDateLock(301, 22)->to, EncodeDate(2025, 12, 31));

    session.LogIn(LoginOf(u"IŞIK"_s));
    // Compared for equality, so a further right beside viewing would fail too.
    for (const int program : {21, 22, 24, 110, 122}) EXPECT_EQ(GetProgramRightFlags(301, program), ViewRight);
    // Without a name, the account that logged in last is proposed.
    EXPECT_EQ(LoginOf({}).account.name, u"IŞIK");
}

// The sample's first company is a head office, whose users also see other companies in which they have an account.
TEST_F(Office, UserCannotSeeACompanyWithoutAnAccountInIt) {
    HostSession session;
    OpenDatabase();
    // The same statement runs before and after the account is deleted, so the difference comes
    // from the accounts found at login and not from the query.
    const QString others = u"SELECT SICILNO FROM SICIL WHERE ISYERI='02'"_s;
    session.LogIn(LoginOf(u"AYŞE"_s));
    EXPECT_TRUE(HasRow(others));
    ExecuteSql(u"DELETE FROM TBLKULLANP WHERE ISYERI='02' AND KULLANICI_NO=2"_s);
    session.LogIn(LoginOf(u"AYŞE"_s));
    EXPECT_FALSE(HasRow(others));
    EXPECT_EQ(session.OwnAccounts().size(), 1u);
}

TEST_F(Office, ServerPasswordIsStoredEncrypted) {
    const QString key = u"Software\\Zelvar\\9.0\\Mirvalen"_s;
    RegistryKey::Create(RegistryRoot::Machine, key).WriteText(u"VeriTabaniSifresi"_s, u"sunucu şifresi"_s);
    // The first start meets the password as it was typed in and must replace it in the settings;
    // the second must read the encrypted form back to the same text.
    for (int start = 0; start < 2; ++start) {
        HostSession session;
        EXPECT_EQ(session.Session().DB_PassWord(), u"sunucu şifresi");
        EXPECT_FALSE(RegistryKey::Open(RegistryRoot::Machine, key)->ReadText(u"VeriTabaniSifresi").contains(u"sunucu"));
    }
}

TEST_F(Office, NewSampleGetsClosedMonthsOnlyOnce) {
    // The second start opens a sample whose months are already closed. Closing again would move
    // the current month past April 2025.
    for (int start = 0; start < 2; ++start) {
        HostSession session;
        OpenDatabase([&] { session.CloseSampleMonths(); });
        EXPECT_EQ(ReadNumber(u"SELECT COUNT(*) FROM TBLSIRKET WHERE SIMDIKIYIL = 2025 AND SIMDIKIAY = 4"_s), 2);
        // A month calculated twice would show here as a larger sum, such as 500000.
        EXPECT_EQ(ReadNumber(u"SELECT SUM(TBRUT) FROM TBLPUAN WHERE ISYERI = '01' AND SICILNO = '1012' AND AY = 2"_s),
                  250000);
        // Closing the months must leave no session rows behind.
        EXPECT_EQ(ReadNumber(u"SELECT COUNT(*) FROM ZELSESSION"_s), 0);
    }
}
