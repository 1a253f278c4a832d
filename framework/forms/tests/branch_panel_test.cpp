/*
 * Drives the business unit and branch panel TSubeIsletme against a real company database and
 * checks what it lets a user see, type and save. The fixture adds units and branches, then links
 * records_ to source_ and source_ to panel_. A test sets Merkezmi or Holdingmi, and changes rows
 * if it has to, before it calls Open(), which reads the record and calls the panel's own steps in
 * order. Results are read from the panel's controls, from the current record, or from the return
 * value of BeforePost.
 */
#include <gmock/gmock.h>

#include "framework/controls/db_number.h"
#include "framework/controls/rehber_btn.h"
#include "framework/forms/sube_isletme.h"
#include "framework/forms/sube_kisit.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_label.h"
#include "framework/data/xquery.h"
#include "framework/database/sample_company.h"
#include "platform/controls/standard.h"
#include "platform/data/data_source.h"
#include "tests/support/company_session.h"
#include "tests/support/printers.h"
#include "tests/support/user.h"

using testing::ElementsAre;

namespace {

// Two business units: 1 with the branches 0 and 3, 2 with the branch 5.
class BranchPanel : public testing::Test {
protected:
    BranchPanel() : company_(CreateSampleCompany) {
        company_.Database.LogIn(u"01"_s, true);
        // Unit 1 and branch 0 are not inserted in this constructor, so the tests rely on the
        // sample company for them. Code -1 is the unit shared by everybody, which the lookups are
        // expected to leave out.
        Change(u"INSERT INTO TBLISLETMELER (ISLETME_KODU, ADI, AKTIF) VALUES (-1, 'ORTAK', 'E'), (2, 'İKİNCİ', 'E')"_s);
        // Branch 9 belongs to unit 1 but has AKTIF 'H'. It is there to be missing: the head office
        // test expects the list (0,3), not (0,3,9).
        Change(
            u"INSERT INTO TBLSUBELER (SUBE_KODU, ISLETME_KODU, AKTIF, UNVAN) VALUES (3, 1, 'E', 'ÇEŞME'), "
            "(5, 2, 'E', 'IĞDIR'), (9, 1, 'H', 'KAPALI')"_s);
        // The record gets the same unit and branch that the panel receives below as the user's
        // own, so the tests start from a record of the user's branch.
        Change(u"UPDATE TBLSIRKET SET ISLETME_KODU = 1, SUBE_KODU = 3"_s);
        form_.SetLayout(TWinControl::TLayout::rows);
        records_.RightChecking = false;
        records_.AfterOpenOpr = aoFirst;
        records_.TableName = u"SIRKET"_s;
        records_.MasterFields()->Add(u"ISYERI"_s);
        source_.SetDataSet(&records_);
        panel_.SetParent(&form_);
        panel_.SetDataFieldIsletme(u"ISLETME_KODU"_s);
        panel_.SetDataFieldSube(u"SUBE_KODU"_s);
        panel_.SetDataSource(&source_);
        panel_.Isletme_Kodu = 1;
        panel_.Sube_Kodu = 3;
    }

    // The lookups are set up first, while the query is still closed, and the panel must be hidden
    // until then. AfterOpen and AfterDataChange are called directly here, after RecSQL has fetched
    // the row they work on.
    void Open() {
        panel_.IsletmeRehberiAyarla();
        panel_.SubeRehberiAyarla();
        EXPECT_FALSE(panel_.Visible()) << "no record yet";
        records_.RecSQL(u"SELECT * FROM TBLSIRKET"_s);
        panel_.AfterOpen();
        panel_.AfterDataChange();
        form_.Show();
        Settle();
        EXPECT_TRUE(panel_.Visible());
    }
    // Goes straight to the driver and past records_, so a change to TBLSIRKET must be made before
    // Open() reads the row.
    void Change(const QString& statement) { company_.Database.Driver().Execute(statement); }
    // Reads the current record of the query, not the table, so it also sees values that have not
    // been posted yet.
    int Code(QStringView field) { return int(records_.FieldByName(field)->AsInteger()); }

    Answers user_;
    CompanySession<> company_;
    // Must stay above records_ and panel_, because their initializers pass its address as the
    // owner.
    TForm form_;
    TXQuery& records_ = *TXQuery::CreateWithDSSupport(&form_, true);
    TDataSource source_;
    TSubeIsletme& panel_ = *new TSubeIsletme(&form_);
};

}  // namespace

TEST_F(BranchPanel, BranchUserSeesOnlyHisBranch) {
    Open();
    EXPECT_FALSE(panel_.IsletmeKodu()->Enabled());
    EXPECT_FALSE(panel_.SubeKodu()->Enabled());
    EXPECT_FALSE(panel_.SubeHaricLbl()->Enabled());
    EXPECT_EQ(panel_.IsletmeKoduAck()->Text(), u"ÖRNEK GRUP");
    EXPECT_EQ(panel_.SubeKoduAck()->Text(), u"ÇEŞME");
    // With neither Merkezmi nor Holdingmi set, the list shrinks to the user's own branch 3. The
    // second condition keeps the common code -1 out of the lookup.
    EXPECT_EQ(panel_.SubeKoduRhb()->LURestriction, u"SUBE_KODU IN (3) AND SUBE_KODU <> -1");
    EXPECT_EQ(panel_.IsletmeKoduRhb()->LURestriction, u"ISLETME_KODU IN (1) AND ISLETME_KODU > -1");
}

TEST_F(BranchPanel, HeadOfficeUserChoosesAmongItsBranches) {
    // Widens the branch list from (3) to (0,3), the active branches of unit 1, while the unit
    // itself stays locked.
    panel_.Merkezmi = true;
    Open();
    EXPECT_FALSE(panel_.IsletmeKodu()->Enabled());
    EXPECT_EQ(panel_.SubeKoduRhb()->LURestriction, u"SUBE_KODU IN (0,3) AND SUBE_KODU <> -1");
    KeepPicture(form_, "branch_panel");
    panel_.SubeKodu()->SetFocus();
    // Branch 5 is outside the lookup's list, yet the edit accepts it and Tab writes it to the
    // record. The mismatch is caught later: the record still has unit 1 and branch 5 belongs to
    // unit 2, so BeforePost returns 2 instead of 0.
    Type(u"5"_s);
    EXPECT_TRUE(panel_.SubeKodu()->Focused());
    EXPECT_EQ(panel_.SubeKodu()->Text(), u"5");
    Press("Tab");
    EXPECT_EQ(Code(u"SUBE_KODU"), 5);
    EXPECT_EQ(panel_.BeforePost(records_), 2) << "a branch of the other business unit";
    panel_.SubeKodu()->SetFocus();
    Type(u"-1"_s);
    Press("Tab");
    EXPECT_TRUE(panel_.SubeKodu()->Focused()) << "the button makes a common record";
    ClickOn(*panel_.SubelerdeOrtakBtn());
    // The same -1 that was refused when typed is accepted when the button sets it, and BeforePost
    // then returns 0.
    EXPECT_EQ(Code(u"SUBE_KODU"), -1);
    EXPECT_EQ(panel_.BeforePost(records_), 0);
}

TEST_F(BranchPanel, NewRecordBelongsToTheUsersBranchOrToAll) {
    panel_.Holdingmi = true;
    Open();
    EXPECT_TRUE(panel_.IsletmeKodu()->Enabled());
    records_.Insert();
    panel_.AfterInsert(records_);
    EXPECT_EQ(Code(u"ISLETME_KODU"), 1);
    EXPECT_EQ(Code(u"SUBE_KODU"), 3);
    records_.Cancel();
    // Changes the defaults of a new record from the user's own codes 1 and 3 to -1 and -1. The
    // panel is not opened again in between, so AfterInsert has to look at the parameter when it
    // runs.
    company_->PrgParam()->AddPrgItem(u"GENEL"_s, u"ISLETMEDESUBEDEORTAK"_s, {});
    records_.Insert();
    panel_.AfterInsert(records_);
    EXPECT_EQ(Code(u"ISLETME_KODU"), -1);
    EXPECT_EQ(Code(u"SUBE_KODU"), -1);
}

TEST_F(BranchPanel, BranchesAreExcludedFromACommonRecord) {
    panel_.Holdingmi = true;
    // Branch -1 makes this a common record, the kind from which single branches can be excluded.
    Change(u"UPDATE TBLSIRKET SET SUBE_KODU = -1"_s);
    Change(u"INSERT INTO TBLKODHARICHAR (TABLENAME, KOD, SUBE_KODU) VALUES ('TBLSIRKET', '01', 5)"_s);
    Open();
    ASSERT_TRUE(panel_.SubeHaricLbl()->Enabled());
    const auto excluded = [&] {
        return company_.Database.Rows(u"SELECT TABLENAME, KOD, SUBE_KODU FROM TBLKODHARICHAR"_s);
    };
    // The answer is registered before the click, because the click opens the modal form and
    // returns after it has closed. Item 0 of the list is branch 3 and item 1 is branch 5.
    const auto exclude = [&](bool first, bool second, TForm::TModalResult result) {
        user_.Form([=](TForm& shown) {
            auto& form = dynamic_cast<TfrmSubeKisit&>(shown);
            EXPECT_THAT(form.cbSubeList->Items()->ToList(),
                        ElementsAre(u"ÖRNEK GRUP Şube : 3 - ÇEŞME"_s, u"İKİNCİ Şube : 5 - IĞDIR"_s));
            // One exclusion is stored at the start of each of the three calls: branch 5 first,
            // then 3, and 3 again because the second call was cancelled.
            EXPECT_TRUE(form.cbSubeList->Checked(0) || form.cbSubeList->Checked(1)) << "as it was stored";
            form.cbSubeList->SetChecked(0, first);
            form.cbSubeList->SetChecked(1, second);
            form.ModalResult = result;
        });
        ClickOn(*panel_.SubeHaricLbl());
    };
    // OK replaces the stored set, so 5 gives way to 3. Cancel leaves the table alone, and OK with
    // nothing ticked removes the last row.
    exclude(true, false, TForm::mrOk);
    EXPECT_THAT(excluded(), ElementsAre(u"TBLSIRKET|01|3"_s));
    exclude(false, true, TForm::mrCancel);
    EXPECT_THAT(excluded(), ElementsAre(u"TBLSIRKET|01|3"_s));
    exclude(false, false, TForm::mrOk);
    EXPECT_THAT(excluded(), testing::IsEmpty());
}
