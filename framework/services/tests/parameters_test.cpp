/*
 * Tests three stores of settings: parameter queries that are cached by thread and branch, program
 * parameters kept by program and branch, and user settings kept under a key. Rows are often
 * written directly through the driver, so that the stored and the cached values differ on purpose.
 * The last case has no database: a recorder answers the SQL and shows which parameters a server
 * would receive.
 */
#include <gtest/gtest.h>

#include <thread>

#include "framework/data/connection_helpers.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/settings.h"
#include "framework/services/parameter_cache.h"
#include "framework/services/program_parameters.h"
#include "framework/services/settings_store.h"
#include "platform/runtime/automation.h"
#include "platform/runtime/code_page.h"
#include "platform/runtime/string_list.h"
#include "framework/services/tests/branch_session.h"
#include "tests/support/company_session.h"
#include "tests/support/printers.h"
#include "tests/support/sql_recorder.h"

namespace {

class Parameters : public testing::Test {
protected:
    Parameters() { SetBranch(0); }
    // This body runs before `company_` is destroyed, so the cached queries are gone while their
    // connection still exists.
    ~Parameters() override { GetCacheQueryManager().ClearAllQuery(); }
    void SetBranch(int branch) { company_->SetTblWhrFNValue(branch); }
    void Run(const QString& statement) { company_.Database.Driver().Execute(statement); }

    CompanySession<BranchSession> company_{{}, npProf};
};

}  // namespace

TEST_F(Parameters, CachedQueryStaysOpenForItsBranch) {
    Run(u"INSERT INTO TBLCARIPARAM (ISLETME_KODU,SUBE_KODU,C_YEDEK1) VALUES (1,3,33),(1,5,55)"_s);
    TZelvarCacheQueryManager& cache = GetCacheQueryManager();
    // The branch holds for the next GetQuery alone. BranchID() is -1 again afterwards, so it has
    // to be set before each such call.
    cache.SetBranchID(5);
    TXQuery* const five = cache.GetQuery(PRM_CARI);
    ASSERT_TRUE(five);
    EXPECT_EQ(five->SQL()->Text().trimmed(),
              u"SELECT * FROM CARIPARAM WITH (NOLOCK) \r\nWHERE 1=1\r\n AND  SUBE_KODU=5");
    EXPECT_EQ(five->FieldByName(u"C_YEDEK1")->AsInteger(), 55);
    EXPECT_EQ(cache.BranchID(), -1);

    cache.SetBranchID(3);
    EXPECT_EQ(cache.GetQuery(PRM_CARI)->FieldByName(u"C_YEDEK1")->AsInteger(), 33);
    // Changes the row behind the cache. The open query still gives 55 until a call with `true`
    // reads it again and gives 56.
    Run(u"UPDATE TBLCARIPARAM SET C_YEDEK1 = 56 WHERE SUBE_KODU = 5"_s);
    EXPECT_EQ(OpenCachedParamQuery(PRM_CARI, nullptr, false, 5), five);
    EXPECT_EQ(five->FieldByName(u"C_YEDEK1")->AsInteger(), 55);
    EXPECT_EQ(OpenCachedParamQuery(PRM_CARI, nullptr, true, 5)->FieldByName(u"C_YEDEK1")->AsInteger(), 56);
    // One query for branch 5 and one for branch 3. Reading branch 5 again has added none.
    EXPECT_EQ(cache.GetQueryCount(), 2);

    // A caller may delete a query without telling the cache.
    delete five;
    // The count falls from 2 to 1, so the cache has noticed the deletion, and `five` was still its
    // entry after the refresh. The next call opens a new query.
    EXPECT_EQ(cache.GetQueryCount(), 1);
    EXPECT_EQ(OpenCachedParamQuery(PRM_CARI, nullptr, false, 5)->FieldByName(u"C_YEDEK1")->AsInteger(), 56);
    // A parameter table without a usable query and an unknown name both give null, not an
    // exception.
    EXPECT_EQ(cache.GetQuery(PRM_POS), nullptr);
    EXPECT_EQ(cache.GetQuery(u"YOK"_s), nullptr);

    // Another thread has its own connection and its own cache.
    const auto stackGlobal = GetThreadStackGlobal();
    // The thread borrows this thread's session and variables by reference, so it is joined at
    // once.
    std::thread([&] {
        RunInStackGlobal(*stackGlobal, [&] {
            EXPECT_EQ(GetCacheQueryManager().GetQueryCount(), 0);
            EXPECT_EQ(OpenCachedParamQuery(PRM_CARI, nullptr, false, 3)->FieldByName(u"C_YEDEK1")->AsInteger(), 33);
        });
    }).join();
    cache.ClearAllQuery();
    EXPECT_EQ(cache.GetQueryCount(), 0);
}

TEST_F(Parameters, QueryForGivenBranchReadsOnlyItsRow) {
    Run(u"INSERT INTO TBLCARIPARAM (ISLETME_KODU,SUBE_KODU) VALUES (1,3),(1,5)"_s);
    company_.Database.LogIn(u"01"_s, true);
    SetBranch(5);
    // After this login the session's branch 5 doesn't limit the query, so both rows come back.
    // Naming the branch in the call does limit it.
    EXPECT_EQ(OpenCachedParamQuery(PRM_CARI)->RecordCount(), 2);
    EXPECT_EQ(OpenCachedParamQuery(PRM_CARI, nullptr, false, 5)->RecordCount(), 1);
}

TEST_F(Parameters, GeneralLineReadsRowOfSessionBranch) {
    // Branch 3 has two rows and the query returns one, so TIP takes part in the choice as well as
    // the branch.
    Run(u"INSERT INTO TBLTEKLIFPRM (SUBE_KODU,TIP) VALUES (0,2),(3,1),(3,2)"_s);
    SetBranch(3);
    const TXQuery* offers = OpenCachedParamQuery(PRM_STALEP);
    ASSERT_TRUE(offers);
    EXPECT_EQ(offers->RecordCount(), 1);
    EXPECT_EQ(offers->FieldByName(u"SUBE_KODU")->AsInteger(), 3);
    EXPECT_TRUE(offers->FindField(u"OTV_SIFIRLAMA"));

    Run(u"INSERT INTO SILINENKAYITLARPARAM VALUES ('E')"_s);
    Run(u"INSERT INTO SILINENKAYITLAR_BELGETIPI VALUES (301,7,'E')"_s);
    EXPECT_TRUE(CanRestoreDeleted(301, 7));
    // Document type 8 has no row of its own, and a missing row means no.
    EXPECT_FALSE(CanRestoreDeleted(301, 8));

    // A program can replace the cached query by its own.
    TXQuery own(nullptr);
    own.SQL()->SetText(u"SELECT 'H' GERI_ALINABILSIN"_s);
    // `own` ends with this body, before the fixture clears the cache. The cache drops a query that
    // is deleted, as the first test shows.
    OpenCachedParamQuery(PRM_SILINENBELGELER, &own, true);
    EXPECT_FALSE(CanRestoreDeleted(301, 7));
}

TEST_F(Parameters, ProgramParametersAreStoredByProgramAndBranch) {
    const QString all = u"SELECT PRGID, SUBE_KODU, ANAHTAR, DEGER FROM TBLPRGPRM ORDER BY PRGID, SUBE_KODU"_s;
    SetBranch(3);
    ZelPrgParams messages(piSMS);
    EXPECT_TRUE(messages.GetParam(u"SMSACIK"_s).isEmpty());
    messages.SaveParam(u"SMSACIK"_s, u"H"_s);
    messages.SaveParam(u"SMSACIK"_s, u"E"_s);
    SetBranch(5);
    ZelPrgParams(piSMS).SaveParam(u"SMSACIK"_s, u"5"_s);
    ZelPrgParams common(piDev);
    common.SaveParam(u"SMSACIK"_s, u"ortak"_s);
    common.SaveParam(u"SMSACIK"_s, u"hepsi"_s);
    // Five saves leave three rows, because saving a name again replaces its value. `piSMS` is
    // stored as program 0 for each branch, `piDev` as program 1 under branch -1, so its value
    // doesn't depend on the session's branch.
    EXPECT_EQ(company_.Database.Rows(all),
              QStringList({u"0|3|SMSACIK|E"_s, u"0|5|SMSACIK|5"_s, u"1|-1|SMSACIK|hepsi"_s}));
    EXPECT_EQ(ZelPrgParams(piSMS).GetParam(u"SMSACIK"_s), u"5");
    EXPECT_EQ(ZelPrgParams(piDev).GetParam(u"SMSACIK"_s), u"hepsi");
}

TEST_F(Parameters, UserSettingsAreStoredUnderUserKey) {
    const QString all = u"SELECT REGKEY, REGNAME, REGNUMBERVAL, REGBLOBVAL FROM ZELVAR..ZELVARREGISTRY"_s;
    company_->SetZelvar_User(5);
    ZelvarRegistry layouts(GetThreadStackGlobal(), true);
    // No key is open yet, and a setting can't be read without one.
    EXPECT_THROW(layouts.ReadString(u"Grid1"_s), ZelRegistryException);
    layouts.OpenKey(u" Layouts\\Form1 "_s);
    layouts.WriteString(u"Grid1"_s, u"GENİŞLİK=5"_s);
    layouts.WriteString(u"Grid1"_s, u"genişlik=7;ğ"_s);
    // The last 5 is the user number set above. The opened key is trimmed and put in capitals: `
    // Layouts\Form1 ` ends up as `LAYOUTS\FORM1`.
    const QString key =
        u"1\\1\\%1_%2_0_5\\LAYOUTS\\FORM1"_s.arg(company_->LoginName(), UpperAscii(company_->DataBaseName()));
    EXPECT_EQ(layouts.GetCurrentKey(), key);
    // The second write has replaced the first. The name is stored in capitals, but the value keeps
    // its case, and the number stays NULL for a text.
    EXPECT_EQ(company_.Database.Rows(all), QStringList{key + u"|GRID1|NULL|genişlik=7;ğ"_s});
    EXPECT_EQ(layouts.ReadString(u"GRID1"_s), u"genişlik=7;ğ");
    layouts.WriteString(u"Grid1"_s, u"   "_s);
    // A text of blanks is read back as empty.
    EXPECT_TRUE(layouts.ReadString(u"Grid1"_s).isEmpty());

    layouts.OpenKey(u"Sayılar"_s, false);
    // Compared with the user's key, the second part changes from 1 to 0, and MACHINE replaces the
    // part with login, database and user.
    EXPECT_TRUE(layouts.GetCurrentKey().startsWith(u"1\\0\\MACHINE\\"_s));
    layouts.WriteBool(u"b"_s, true);
    // True is stored as the number -1, in the same place that ReadInteger reads.
    EXPECT_EQ(layouts.ReadInteger(u"b"_s), -1);
    layouts.WriteInteger(u"b"_s, 256);
    // Not every number other than 0 is read as true: 256, whose low byte is 0, gives false.
    EXPECT_FALSE(layouts.ReadBool(u"b"_s));
    layouts.WriteFloat(u"f"_s, 1.25);
    EXPECT_EQ(layouts.ReadFloat(u"f"_s), 1.25);
    EXPECT_EQ(layouts.ReadFloat(u"yok"_s), 0);
    EXPECT_THROW(layouts.ReadDateTime(u"yok"_s), EVariantError);

    // Scripts have separate keys, also in another thread.
    const auto script = CreateZelvarRegistry(GetThreadStackGlobal());
    std::thread([&] {
        const auto call = [&](const QString& member, std::vector<Variant> arguments) {
            return script->Invoke(script->FindMember(member), AutomationObject::Access::Call, arguments);
        };
        // Opens the same name with the same scope as `layouts`, so what separates the two keys is
        // that this object belongs to scripts.
        call(u"OpenKey"_s, {u"Sayılar"_s, false});
        EXPECT_EQ(call(u"ReadFloat"_s, {u"f"_s}).ToDouble(), 0);
        call(u"WriteInteger"_s, {u"f"_s, 4});
        // The name is found in either case, as `f` and as `F`.
        EXPECT_EQ(call(u"ReadInteger"_s, {u"F"_s}).ToInt(), 4);
    }).join();
    EXPECT_EQ(layouts.ReadFloat(u"f"_s), 1.25);
}

TEST(TextsOnAServer, SettingIsStoredAsUtf16Bytes) {
    SqlRecorder server;
    OfferedLibrary library(u"ZelDBXC.DLL"_s);
    library.Export<GetZelvarDbxExport>("GetZelvarDBX", [](auto...) {
        DbxSettings settings;
        settings.ConnectionString = SqlRecorder::ConnectionString();
        return settings;
    });
    // The slot may still hold a library from an earlier test. It is freed before the session
    // connects, so that the library offered above is used.
    FreeGeneralDll(ConnectionLibrarySlot);
    const auto session = CreateSession(npMirvalen);
    session->SetDB_HostName(u"SUNUCU"_s);
    const std::vector<SqlColumn> column = {{u"REGBLOBVAL"_s, ftBlob}};
    // A result without rows makes the setting look missing.
    server.Answer(u"SELECT"_s, {column, {}});

    const QString layout = u"genişlik=7"_s;
    // Two bytes for each UTF-16 unit, so the 10 characters make 20 bytes. The length is passed
    // because the bytes contain zeros.
    const QByteArray wide(reinterpret_cast<const char*>(layout.utf16()), layout.size() * 2);
    ZelvarRegistry layouts(GetThreadStackGlobal(), true);
    layouts.OpenKey(u"Form1"_s);
    layouts.WriteString(u"Grid1"_s, layout);
    EXPECT_EQ(server.Sent().back().parameters.at(3), Variant(wide));
    layouts.WriteInteger(u"Grid1"_s, 1);
    const Variant none = server.Sent().back().parameters.at(3);
    // A number has no text, but the parameter is still a null of type Bytes, as the blob column
    // needs, and not an untyped null.
    EXPECT_TRUE(none.VarType() == Variant::Type::Bytes && none.ToBytes().isNull());

    // ReadString must accept both forms of stored text, UTF-16 and the code page, and give the
    // same result.
    for (const QByteArray& stored : {wide, Encode(layout)}) {
        server.Answer(u"SELECT"_s, {column, {{stored}}});
        EXPECT_EQ(layouts.ReadString(u"Grid1"_s), layout);
    }
}
