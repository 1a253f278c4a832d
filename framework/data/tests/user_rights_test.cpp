/*
 * Checks when a user may carry out an operation of a program, and when it's refused because of a
 * date, a locked document or the end of a delegation. The fixture makes user 5 an ordinary member
 * of group -2 with full rights to program 266 of module 12. Tests add rows to the database that
 * narrow or widen this, and then ask CheckUserRightEx through Check. The last test also posts a
 * row, because queries ask for the same rights.
 */
#include "framework/data/user_rights.h"

#include <gtest/gtest.h>

#include "framework/data/xquery.h"
#include "platform/runtime/clock.h"
#include "framework/foundation/library_slots.h"
#include "platform/libraries/outside_libraries.h"
#include "tests/support/company_session.h"
#include "tests/support/printers.h"

namespace {

class GeneralSession : public TBasisClass {
    QString GetClassTblWhrFN() const override { return u"SUBE_KODU"_s; }
};

class Rights : public testing::Test {
protected:
    Rights() {
        // The rows for users, dates and delegations carry 0 in SUBE_KODU, the column that
        // GeneralSession names, so this value makes them apply to the session.
        company_->SetTblWhrFNValue(0);
        company_->SetAdminMi(false);
        company_->SetZelvar_User(5);
        Allow(12, 266, {.view = u'E', .insert = u'E', .edit = u'E', .remove = u'E'});
        AttachHostSession(*MakeDataGlobal(&*company_, &rights_, 0, nullptr));
        Run(u"INSERT INTO TBLKULLANP (SUBE_KODU, KULLANICI_NO, GRUPKODU) VALUES (0, 5, -2)"_s);
    }
    void Allow(int module, int program, TUserRightRecord right) {
        rights_.FindRecord(MakeRightKey(module, program));
        rights_.AddRecord(MakeRightKey(module, program), right);
    }
    void Run(const QString& statement) { company_.Database.Driver().Execute(statement); }
    bool Check(int program, quint8 operation, TDateTime date, const QString& key = {}) {
        return CheckUserRightEx(12, program, operation, date, false, refusal_, false, key);
    }

    CompanySession<GeneralSession> company_{{}, npProf};
    TRightsTree rights_;
    QString refusal_;
};

}  // namespace

TEST_F(Rights, HoldFromEarliestToLatestDateOfUserAndGroup) {
    Run(u"INSERT INTO TBLKULLANPROGP (SUBE_KODU, KULLANICI_NO, MODUL_NO, PROGRAM_NO, YEDEK5, YEDEK6) VALUES "
        "(0, 5, 12, 266, '2024-01-01', '2024-12-31'), (0, -2, 12, 266, '2024-06-01', '2024-06-30')"_s);
    // The user's own range is the whole year and the group's is June. The 15th of December is
    // outside June, but the ranges are joined, not intersected.
    EXPECT_TRUE(Check(266, EditOperation, EncodeDate(2024, 12, 15)));
    EXPECT_FALSE(Check(266, EditOperation, EncodeDate(2025, 1, 2)));
    EXPECT_TRUE(refusal_.endsWith(u" (02.01.2025)\r\n01.01.2024-31.12.2024"_s)) << refusal_.toStdString();
    // Without a date, the range isn't checked.
    EXPECT_TRUE(Check(266, EditOperation, 0));
    company_->SetAdminMi(true);
    EXPECT_TRUE(Check(266, EditOperation, EncodeDate(2025, 1, 2)));
}

TEST_F(Rights, AreRefusedAlsoWhenRefusalTextIsMissing) {
    // The offered library has no exports, so no text can be fetched. The slot is freed before, to
    // have the library looked up anew, and after, so that later tests don't keep this one.
    OfferedLibrary withoutTexts(u"Kandrel.DLL"_s);
    FreeGeneralDll(TextLibrarySlot);
    EXPECT_FALSE(Check(267, EditOperation, 0));
    EXPECT_TRUE(refusal_.isEmpty());
    FreeGeneralDll(TextLibrarySlot);
}

TEST_F(Rights, DoNotAllowDeletingLockedDocument) {
    // The doubled apostrophe stores the key F'1. The 2 locks deleting but not editing, as the
    // checks below show.
    Run(u"INSERT INTO TBLLOCKEDDATAMAS (MODUL_NO, PROGRAM_NO, KEYDATA, KILITLENECEK_ISLEM) VALUES (12, 266, 'F''1', 2)"_s);
    EXPECT_TRUE(Check(266, EditOperation, 0, u"F'1"_s));
    EXPECT_FALSE(Check(266, DeleteOperation, 0, u"F'1"_s));
    EXPECT_TRUE(Check(266, DeleteOperation, 0, u"F2"_s));
    // Naming user 5 for the locked record lifts the lock for that user.
    Run(u"INSERT INTO TBLLOCKEDDATAYETKILILER (LOCKEDDATAMAS_ID, YETKILI_KULLANICI_NO) VALUES (1, 5)"_s);
    EXPECT_TRUE(Check(266, DeleteOperation, 0, u"F'1"_s));
}

TEST_F(Rights, DelegatedByAnotherUserHoldOnlyForTheirProgram) {
    // The delegation runs through March 2024, so the clock is stopped inside it.
    const FrozenClock clock(EncodeDate(2024, 3, 15));
    Run(u"INSERT INTO KULHAKDEVIRPROGP (SUBE_KODU, MODUL_NO, PROGRAM_NO, DEVIRYAPILANKUL_NO, BASLANGIC_TARIH, "
        u"BITIS_TARIH, "
        "SORGU, KAYIT, DUZELTME, SILME) VALUES (0, 12, 7, 5, '2024-03-01', '2024-03-31', 'E', 'E', 'H', 'H')"_s);
    company_->SetZelvar_Modul(12);
    company_->SetZelvar_Program(7);
    EXPECT_FALSE(Check(7, InsertOperation, 0));
    // The delegated right counts only after this is set.
    company_->SetKulHakDevir(u'E');
    EXPECT_TRUE(Check(7, InsertOperation, 0));
    EXPECT_FALSE(Check(7, EditOperation, 0));
    EXPECT_FALSE(Check(7, InsertOperation, EncodeDate(2024, 4, 1)));
    // The right was delegated for program 7, so program 8 doesn't get it.
    EXPECT_FALSE(Check(8, InsertOperation, 0));
    company_->SetZelvar_Program(8);
    EXPECT_TRUE(Check(7, InsertOperation, 0));

    // With the delegated right a query may also store a row, but only while program 7 is the running one.
    const auto insert = [] {
        TXQuery query(nullptr);
        query.TableName = u"PERGRUP"_s;
        query.RecSQL(u"SELECT * FROM PERGRUP"_s);
        query.Insert();
        query.FieldByName(u"GRUP_KOD")->SetAsString(u"A"_s);
        query.Post();
    };
    // Program 8 is still the running one. Check was told to ask about 7, but a query asks about
    // the running program, so the post is refused.
    EXPECT_THROW(insert(), EZelDataBaseError);
    company_->SetZelvar_Program(7);
    insert();
    EXPECT_EQ(company_.Database.Rows(u"SELECT GRUP_KOD FROM PERGRUP"_s), QStringList{u"A"_s});
}
