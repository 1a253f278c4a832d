/*
 * Tests the lookups that read module and program names, users, free reports and rights from the
 * database and keep some of the answers in memory. The first four cases run on a sample company
 * and change rows directly through the driver, behind those lookups, then ask again to see what is
 * remembered or newly found. The last case has its own session, whose rows belong to branches, and
 * plays the host library, so the message box and the request form become recorded calls.
 */
#include "framework/foundation/catalogue.h"

#include <gtest/gtest.h>

#include "framework/data/user_rights.h"
#include "framework/data/xquery.h"
#include "framework/database/sample_company.h"
#include "framework/foundation/binary_tree.h"
#include "framework/foundation/free_reports.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/program_rights_list.h"
#include "framework/foundation/right_requests.h"
#include "framework/foundation/scramblers.h"
#include "framework/foundation/users.h"
#include "framework/foundation/workflow.h"
#include "platform/runtime/string_list.h"
#include "framework/services/tests/branch_session.h"
#include "tests/support/company_session.h"
#include "tests/support/printers.h"

namespace {

// gtest builds a new fixture object for each test, so the session is created and logged in again
// before each body runs.
class SampleCompany : public testing::Test {
protected:
    SampleCompany() {
        // The filter value is a text here, because the rows belong to a company code. Tests with
        // BranchSession set a number instead.
        company_->SetTblWhrFNValue(u"01"_s);
        company_.Database.LogIn(u"01"_s);
    }

    // Stands in for the payroll's session class, which this folder can't use. Its rows belong to companies.
    class PayrollLikeSession : public TBasisClass {
        QString GetClassTblWhrFN() const override { return u"ISYERI"_s; }
    };
    CompanySession<PayrollLikeSession> company_{CreateSampleCompany};
};

// Keeps the order of List(), so comparing the result with a fixed list also checks the sorting.
QStringList NamesOf(const TKullanPEngine& users) {
    QStringList names;
    for (const auto& user : users.List()) names.append(user->KULLANICI_ISIM);
    return names;
}

}  // namespace

TEST_F(SampleCompany, CatalogueNamesModulesAndPrograms) {
    // This test program doesn't have the payroll module's texts, so it shows the number of each text instead.
    EXPECT_EQ(GetModulName(301), u"Metin 304/1");
    EXPECT_EQ(GetModulCaption(301), u"Metin 304/1");
    // The numbers in the fallback text are not those of the module and program: module 301 shows
    // 304/1, and its program 1 shows 304/24.
    EXPECT_EQ(GetProgramName(301, 1), u"Metin 304/24");
    EXPECT_EQ(GetProgramCaption(301, 1), u"Metin 304/24");
    EXPECT_EQ(TModulProgManager::Instance().GetModulPrgramNameStr(301, 1),
              u"Modül: Metin 304/1 (301)\r\nProgram: Metin 304/24 (1)");
    // An unknown module or program gives an empty text and no exception.
    EXPECT_TRUE(GetModulCaption(999).isEmpty());
    EXPECT_TRUE(GetProgramName(301, 999).isEmpty());

    // Names that were read once stay known after their rows are deleted.
    company_.Database.Driver().Execute(u"DELETE FROM PMODUL"_s);
    // With both tables empty, the two checks below can be answered only from what the calls above
    // have read, so those calls must come first.
    company_.Database.Driver().Execute(u"DELETE FROM PPROGRAM"_s);
    EXPECT_EQ(GetModulCaption(301), u"Metin 304/1");
    EXPECT_EQ(GetProgramName(301, 1), u"Metin 304/24");
}

TEST_F(SampleCompany, UserListFindsUsersAndGroups) {
    TKullanPEngine users(true, true, false, false);
    // The list starts with the users in view. The groups are shown after Switch(ktGroup).
    EXPECT_EQ(NamesOf(users), QStringList({u"AYŞE"_s, u"IŞIK"_s, u"YÖNETİCİ"_s}));
    // The name is found although its case differs from the stored AYŞE.
    TKullanP* ayse = users.FindUserByZelvarUserName(u"ayşe"_s);
    ASSERT_TRUE(ayse);
    EXPECT_EQ(ayse->GRUP_ISIM, u"BORDRO");
    EXPECT_EQ(ayse->property("ISIM_SOYAD").toString(), u"AYŞE YILMAZ");
    // The comparison is by pointer: the search by group must return the same object as the search
    // by name, not a copy. Groups have negative numbers, here -2 for BORDRO.
    EXPECT_EQ(users.GetUsersByGrupId(u"-2"_s), std::vector<TKullanP*>{ayse});
    EXPECT_EQ(users.FindUserByKulNo(ktUser, 99), nullptr);
    // The group is found while the list still shows users.
    EXPECT_EQ(users.GetGrupKodById(-3), u"İZLEYİCİ");

    users.Switch(ktGroup);
    EXPECT_EQ(NamesOf(users), QStringList({u"BORDRO"_s, u"İZLEYİCİ"_s}));
    users.SelectAll(true);
    EXPECT_TRUE(users.CheckControl());

    // A list without `prepareData` has only the users that were looked up.
    TKullanPEngine asked(true, false, true, false);
    EXPECT_EQ(asked.FindUserByKulNo(ktUser, 3)->KULLANICI_ISIM, u"IŞIK");
    EXPECT_TRUE(asked.FindUserByZelvarUserName(ktUser, u"ayşe"_s));
    // The two lookups above, one by number and one by name, have each added a user.
    EXPECT_EQ(asked.List().size(), 2u);
    EXPECT_TRUE(asked.FindUserByZelvarUserName(ktGroup, u"Bordro"_s));
    EXPECT_EQ(NamesOf(asked), QStringList{u"BORDRO"_s});
    // Looking up a group changes what List() returns, but Tip() still reports users.
    EXPECT_EQ(asked.Tip(), ktUser);

    TBinaryTree cache;
    EXPECT_EQ(GetCachedUserName(&cache, u"2"_s), u"AYŞE");
    // An id that is not a plain number gives an empty name, so further words in it don't widen the
    // search to other rows.
    EXPECT_TRUE(GetCachedUserName(&cache, u"2 OR 1=1"_s).isEmpty());
    // From here on the name can come only from the tree that the first call has filled.
    company_.Database.Driver().Execute(u"DELETE FROM TBLKULLANP"_s);
    EXPECT_EQ(GetCachedUserName(&cache, u"2"_s), u"AYŞE");
}

TEST_F(SampleCompany, ProgramListKeepsOnlyLoggedOrLinkedPrograms) {
    TModuleEngine all(false, false);
    EXPECT_GT(all.List().size(), 100u);
    all.SelectCol(true, u"kayit"_s);
    // Column names are matched with their case: `kayit` selects nothing, so CheckControl() has
    // nothing to accept.
    EXPECT_FALSE(all.CheckControl());
    all.SelectCol(true, u"Kayit"_s);
    // Selecting one column sets that flag in the rows and leaves the others, such as Silme, alone.
    EXPECT_TRUE(all.List()[3]->Kayit && !all.List()[3]->Silme);
    EXPECT_EQ(all.List()[0]->property("ModInfo").toString(), u"301-Metin 304/1");

    // Programs 5 and 6 are logged, but the hook below knows a lookup for 6 alone. So the first
    // flag keeps {5, 6}, both flags keep {6}, and the second flag alone also keeps {6}.
    company_.Database.Driver().Execute(u"INSERT INTO ZELVARLOG_MAPPING (MODUL_NO,PROGRAM_NO) VALUES (301,5),(301,6)"_s);
    const auto before = std::exchange(FormLinkHasLookup, [](int, int program) { return program == 6; });
    EXPECT_EQ(TModuleEngine(true, false).List().size(), 2u);
    EXPECT_EQ(TModuleEngine(true, true).List().at(0)->ProgNo, 6);
    EXPECT_EQ(TModuleEngine(false, true).List().size(), 1u);
    // The hook is global to the process, so the former one must be put back for later tests. A
    // failed EXPECT above doesn't leave the body, so this line is still reached.
    FormLinkHasLookup = before;
}

TEST_F(SampleCompany, UserSeesOnlyReportsHeMayRun) {
    // Stores a report in three linked rows: its title, its draft with owner and kind, and the user
    // or group that may run it.
    const auto add = [&](const QString& title, int owner, int kind, int allowed) {
        SqlDriver& driver = company_.Database.Driver();
        // The next two statements find their parent row with MAX, so the order must stay and no
        // other insert may come between them.
        driver.Execute(u"INSERT INTO ZELVAR..RAPFORDATA (ACIKLAMA) VALUES (?)"_s, std::vector<Variant>{title});
        driver.Execute(
            u"INSERT INTO RAPORTASLAK (RAPFORDATA_SIRANO,MODUL_RAPORUNA_EKLE,RAPORUNA_EKLENEN_MODULNO,"
            "RAPORUNA_EKLENEN_PROGNO,KULNO,YETKI_TIPI) SELECT MAX(SIRANO),'E',301,75,?,? FROM ZELVAR..RAPFORDATA"_s,
            std::vector<Variant>{owner, kind});
        driver.Execute(
            u"INSERT INTO RAPORTASLAKYETKILILER (RAPORTASLAKBILGI_ID,YETKILI) SELECT MAX(INCKEYNO),? FROM "
            "RAPORTASLAK"_s,
            std::vector<Variant>{allowed});
    };
    // User 5 of group -2 gets kind 0 as its owner, kind 1 as anyone would, kind 2 because
    // `allowed` is his group and kind 3 because `allowed` is his own number. The fifth report
    // names user 6, so it stays hidden from him.
    add(u"Benimki"_s, 5, 0, 0);
    add(u"Herkesin"_s, 1, 1, 0);
    add(u"Bana açık"_s, 1, 3, 5);
    add(u"Grubuma açık"_s, 1, 2, -2);
    add(u"Başkasının"_s, 1, 3, 6);
    const auto titles = [](int module) {
        QStringList result;
        auto reports = GetModulFreeReports(module);
        for (const TModulSerbestRaporu& report : reports[301]) result.append(report.ACIKLAMA);
        // Sorted here, so the test doesn't depend on the order in which the reports are read.
        result.sort();
        return result;
    };
    // The session still has administrator rights at this point, so the five reports come back
    // whoever owns them.
    EXPECT_EQ(titles(-1).size(), 5);
    company_->SetAdminMi(false);
    company_->SetZelvar_User(5);
    company_->SetZelvar_UserGrp(-2);
    EXPECT_EQ(titles(301), QStringList({u"Bana açık"_s, u"Benimki"_s, u"Grubuma açık"_s, u"Herkesin"_s}));
    EXPECT_TRUE(GetModulFreeReports(302).empty());
}

TEST(RightRequests, RefusedUserMayAskForRightOnce) {
    CompanySession<BranchSession> company({}, npProf);
    company->SetTblWhrFNValue(0);
    // Takes the place of the host library under its name. The handlers keep `this`, so the object
    // must stay where it was built.
    struct Host : OfferedLibrary {
        Host() : OfferedLibrary(u"PlumoDLL.DLL"_s) {
            Export<int(QString, QString, int, DataGlobal)>("ShowZelMesaj",
                                                           [this](QString, QString text, int, DataGlobal) {
                                                               shown.append(text);
                                                               // The answer 6 accepts the offer, which leads on to
                                                               // ShowRequestRight.
                                                               return 6;
                                                           });
            Export<bool(DataGlobal, int, int)>("ShowRequestRight", [this](DataGlobal, int, int program) {
                requested.append(program);
                return true;
            });
        }
        QStringList shown;
        QList<int> requested;
    } host;
    company->SetAdminMi(false);
    company->SetZelvar_Modul(12);
    company->SetZelvar_Program(266);
    // The right is missing, but requests are not turned on yet, so no offer is made.
    EXPECT_FALSE(OfferRightRequest(12, 266, true, true, true));
    company->SetYetkiTalepSistemi(u'E');
    company->OnayliVer().SetMajor(9);
    company->OnayliVer().SetRelease(34);
    // An ASSERT, because the rest of the test has no meaning while requests are turned off.
    ASSERT_TRUE(CanRequestRight());

    TXQuery query(nullptr);
    query.TableName = u"PERGRUP"_s;
    query.MasterFields()->Add(u"GRUP_KOD"_s);
    query.RecSQL(u"SELECT * FROM PERGRUP"_s);
    query.Insert();
    query.FieldByName(u"GRUP_KOD")->SetAsString(u"A"_s);
    // Insert and the field assignment stand outside the try, so the refusal is expected from Post
    // alone.
    try {
        query.Post();
        FAIL() << "stored without the right";
    } catch (const EZelDataBaseError& refusal) {
        EXPECT_TRUE(refusal.Message().contains(u"Kayıt ekleme yetkiniz yok!\r\nModül: "_s));
        // The marker `#$$#` after the program number is what TZelExpEngine later recognises a
        // missing right by.
        EXPECT_TRUE(refusal.Message().contains(u" (266)#$$#"_s));
    }

    EXPECT_TRUE(OfferRightRequest(12, 266, true, true, true));
    EXPECT_EQ(host.requested, QList<int>{266});

    // A user whose request is still unanswered can't make it again.
    TXQuery(nullptr).Execute(
        u"INSERT INTO KULLANHAKTALEP (SUBE_KODU,TALEPSORGU,TALEPEDENKULLANICI,MODUL_NO,PROGRAM_NO,"
        "DURUM) VALUES (0,'E',-1,12,266,'B')"_s);
    // Emptied so that the count below covers the second attempt alone.
    host.shown.clear();
    EXPECT_FALSE(OfferRightRequest(12, 266, true, true, true));
    EXPECT_EQ(host.shown.size(), 1);
    // Still the one request from before: the user gets a message, but the request form isn't
    // opened again.
    EXPECT_EQ(host.requested.size(), 1);
}
