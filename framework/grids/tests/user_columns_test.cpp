// Query grids in a form: the columns that users add, the wizard for adding them, and the grids' menus.

#include <gtest/gtest.h>

#include <QRegularExpression>

#include "framework/controls/dbn_edit.h"
#include "framework/controls/zel_combo_box.h"
#include "framework/database/sample_company.h"
#include "framework/forms/bas_gfrm_dm.h"
#include "framework/forms/nav_button.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/number_formats.h"
#include "framework/grids/grid_column_ext.h"
#include "framework/forms/grid_custom_col_wizard.h"
#include "framework/grids/tests/groups_company.h"
#include "framework/grids/tests/staff_form.h"
#include "framework/grids/zelvar_grid.h"
#include "framework/grids/zelvar_grid2.h"
#include "platform/data_controls/db_memo.h"
#include "tests/support/user.h"

namespace {

// The WHERE clause refers to SICIL of the grid's own statement, so this query works only as a
// subquery inside it. The brackets around it are added by UpdateSQLText.
const QString CompanyName = u"SELECT UNVAN FROM SIRKET WHERE SIRKET.ISYERI=SICIL.ISYERI"_s;

// Field names and queries of columns that must be refused.
const std::pair<QString, QString> RejectedColumns[] = {
    {u"A"_s, u"1) A FROM SICIL; DELETE FROM PERGRUP --"_s},
    {u"A"_s, u"1) A FROM SICIL DELETE FROM PERGRUP SELECT (1"_s},
    {u"A"_s, u"1) A INTO KOPYA FROM SICIL WHERE 1 IN (1"_s},
    {u"A"_s, u"SELECT 1 INTO KOPYA"_s},
    {u"A"_s, u"1) A FROM SICIL UNION SELECT 'a', 'b', 'c', (2"_s},
    {u"A"_s, u"SELECT 1) ZCF_A, (SELECT 2"_s},
    {u"A"_s, u"1 /* ( */ ) A, (2 /* ) */"_s},
    {u"A"_s, u"1 -#0- (\r\n) A, 2 -#0- )\r\n+ (0)"_s},
    {u"A"_s, u"'açık"_s},
    {u"A"_s, u"COUNT(*)"_s},
    {u"A"_s, u"SELECT MAX(SICIL.ADI) FROM PERGRUP"_s},
    {u"A"_s, u"SELECT YOK FROM PERGRUP"_s},
    {u"A"_s, u" "_s},
    {u"A INTO KOPYA"_s, u"1"_s},
    {u"A FROM SICIL; DELETE FROM PERGRUP--"_s, u"1"_s},
    {u"A,*"_s, u"1"_s},
};

class UserColumns : public testing::Test {
protected:
    // The two numbers set here come back in the row that the wizard stores: 301 * 1000 + 22 =
    // 301022.
    UserColumns() {
        company_.Session->SetZelvar_Modul(301);
        company_.Session->SetZelvar_Program(22);
        company_.Session.Database.LogIn(u"01"_s, true);
        module_.reset(CreateComponent<TBasGFrmDM>(301));
    }

    // Form must derive from TStaffForm, as that is what is returned. Each call destroys the form
    // of the call before, so grids and menu items taken from that one must not be used any more.
    template <class Form = TStaffForm>
    TStaffForm& Open() {
        // Without this line the new form would be created while the old one still exists, since
        // reset() destroys the old object only after its argument has been made.
        form_.reset();
        form_.reset(CreateComponent<Form>());
        form_->Show();
        Settle();
        form_->List->WaitForRows();
        return *form_;
    }
    // Queues work for the next form, then opens it through the popup menu of List. The handler
    // keeps a reference to work, so it must have run when this method returns. A failing ASSERT
    // leaves only this method: the calling test goes on although work was not done.
    void UseWizard(const std::function<void(TGridCustomColWizard&)>& work) {
        user_.Form([&](TForm& form) {
            Settle();
            auto& wizard = dynamic_cast<TGridCustomColWizard&>(form);
            wizard.XgGridCustomCol->WaitForRows();
            work(wizard);
        });
        TMenuItem* const item = PopupItem(*form_->List, u"Kullanıcı Tanımlı Kolonlar"_s);
        ASSERT_TRUE(item && item->Enabled());
        item->Click();
    }
    // The argument becomes part of the statement, so expressions such as COUNT(*) are possible
    // too. There is no WHERE, so a plain column name makes sense only while the table holds a
    // single row.
    QString Stored(const QString& columns) {
        return company_.Session.Database.Value(u"SELECT %1 FROM GRIDCUSTOMCOLUMN"_s.arg(columns)).ToText();
    }
    // Tries to store the row, and returns the messages that were shown.
    QStringList Post(TGridCustomColWizard& wizard) {
        user_.Shown.clear();
        try {
            wizard.XqGridCustomCol->Post();
        } catch (const EAbort&) {
        }
        return user_.Shown;
    }

    // Members are destroyed in reverse order: the form first, then the data module, and the
    // company with its database session last. Keep this order, as the windows work on that
    // session.
    GroupsCompany company_{CreateSampleCompany};
    Answers user_;
    std::unique_ptr<TBasGFrmDM> module_;
    std::unique_ptr<TStaffForm> form_;
};

using StaffFormGrids = UserColumns;

}  // namespace

TEST_F(UserColumns, AreAddedToGridStatement) {
    TGridColumnExtManager manager(nullptr);
    // With no columns to add, the statement is just put in upper case, literals too: 'a' becomes
    // 'A'. The letter i gives I, not the Turkish İ, and ı stays as it is.
    EXPECT_EQ(manager.UpdateSQLText(u"select adı from sicil where isyeri='a'"_s),
              u"SELECT ADı FROM SICIL WHERE ISYERI='A'");
    // The column goes behind the last one of the statement and is named ZCF_ plus FieldName. From
    // WHERE on the text comes back as written, so 'ali' stays in lower case here.
    manager.GridColumnExtList.Add({.FieldName = u"SIRKETADI"_s, .Query = CompanyName});
    const QString head =
        u"Select \r\n ISYERI,SICILNO,ADI, (SELECT UNVAN FROM SIRKET WHERE SIRKET.ISYERI=SICIL.ISYERI)  "
        "ZCF_SIRKETADI\r\n From SICIL\r\n"_s;
    for (const QString& rest : {u" WHERE ISYERI='001'"_s, u""_s, u" WHERE SICIL.ADI='ali' ORDER BY SICIL.SICILNO"_s})
        EXPECT_EQ(manager.UpdateSQLText(u"select isyeri,sicilno,adi from sicil"_s + rest), head + rest);
}

TEST_F(UserColumns, BothGridsShowColumnsOfTheirBranch) {
    for (const QString& grid : {u"TStaffForm.List"_s, u"TStaffForm.Pages"_s}) {
        company_.AddUserColumn(grid, u"SIRKETADI"_s, CompanyName);
        company_.AddUserColumn(grid, u"BASKA"_s, u"1"_s, 7);
    }
    TStaffForm& form = Open();
    const QString name = company_.Session.Database.Value(u"SELECT UNVAN FROM SIRKET WHERE ISYERI='01'"_s).ToText();
    EXPECT_EQ(form.List->Cells(form.List->ColumnIndexByFieldName(u"ZCF_SIRKETADI"_s), 2), name);
    EXPECT_EQ(form.List->ColumnIndexByFieldName(u"ZCF_BASKA"_s), -1);
    // Three columns belong to the grid itself, so the added one has index 3, with its heading in
    // row 0.
    ASSERT_EQ(form.Pages->ColCount(), 4);
    EXPECT_EQ(form.Pages->Cells(3, 0) + form.Pages->Cells(3, 2), u"SIRKETADI Başlığı"_s + name);
    EXPECT_FALSE(form.Pages->OriginalQuerySQL().contains(u"ROWCOUNT") ||
                 form.Pages->OriginalQuerySQL().contains(u"NoLock"));
}

TEST_F(UserColumns, UnsafeColumnsAreLeftOutOfGrids) {
    const int employees = Open().List->RowCount();
    // Kept as a copy, because the form it comes from is destroyed by Open() in the loop.
    const QString first = form_->Pages->Cells(2, 1);
    for (const auto& [field, query] : RejectedColumns) {
        SCOPED_TRACE((field + u' ' + query).toStdString());
        company_.Run(u"DELETE FROM GRIDCUSTOMCOLUMN"_s);
        company_.AddUserColumn(u"TStaffForm.List"_s, field, query);
        company_.AddUserColumn(u"TStaffForm.Pages"_s, field, query);
        // Storing the columns may itself send the words searched for below. Clearing here leaves
        // only what the form sends while it opens.
        company_.Recorder.Clear();
        TStaffForm& form = Open();
        EXPECT_EQ(form.List->RowCount(), employees);
        EXPECT_FALSE(form.List->View()->Columns().back()->Visible() || form.List->SaveLayoutEnable);
        EXPECT_EQ(form.Pages->ColCount(), 3);
        EXPECT_EQ(form.Pages->Cells(2, 1), first);
        const QString sent = company_.Recorder.Texts().join(u'\n');
        // Entries such as COUNT(*) or YOK contain none of these fragments, so for those only the
        // shape and content of the grids are checked.
        for (const char16_t* word : {u"PERGRUP SELECT", u"DELETE FROM PERGRUP", u"KOPYA", u"UNION"})
            EXPECT_FALSE(sent.contains(QStringView(word)));
    }
}

TEST_F(UserColumns, ColumnFromWizardIsShownAtNextOpening) {
    Open();
    UseWizard([&](TGridCustomColWizard& wizard) {
        EXPECT_EQ(wizard.cbZds->Items()->Count(), 9);
        EXPECT_EQ(wizard.edWitdh->Text(), u"50");
        Type(u"Yıllık Ücret'; --"_s);
        Press("Tab");
        Type(u"YILLIK"_s);
        Press("Tab");
        for (int kind = zdstNone; kind < zdstTutar; ++kind) Press("Down");
        Press("Tab");
        Type(u"130"_s);
        wizard.memoSQLColumn->SetFocus();
        Type(u"SICIL.SICUCRETI * 12"_s);
        // The answer must be waiting before Tab is pressed: leaving the memo stores the row, and
        // the program shows its statement first.
        user_.Box(mrOk);
        Press("Tab");
        ASSERT_EQ(user_.Shown.size(), 1);
        EXPECT_TRUE(
            user_.Shown[0].startsWith(u"Tamam'a bastığınızda program şu SQL sorgusunu deneyecek. Sorgu hatasızsa kolon "
                                      u"kaydedilecek :\r\n\r\nSelect "));
        TZelvarGrid2& grid = *wizard.XgGridCustomCol;
        grid.WaitForRows();
        ASSERT_EQ(grid.RowCount(), 1);
        EXPECT_TRUE(wizard.edCaption->Focused() && wizard.edCaption->Text().isEmpty());

        // Space takes the focused record into the edit fields, so from here on the stored row is
        // changed and no second one is added.
        grid.SelectAndFocusCell(0, 4);
        Press("Space");
        EXPECT_EQ(grid.Cells(grid.ColumnIndexByFieldName(u"ZDS_DESC"_s), 0), GetZDSTypeText(zdstTutar));
        EXPECT_EQ(wizard.edFieldName->Text(), u"YILLIK");
        wizard.edCaption->SetFocus();
        wizard.edCaption->SelectAll();
        // Read before the new caption is stored. The quote and the dashes must have arrived as
        // plain text.
        EXPECT_EQ(Stored(u"COLUMNCAPTION"_s), u"Yıllık Ücret'; --");
        Type(u"Yıllık Ücret"_s);
        user_.Box(mrOk);
        module_->NavButtonClick(module_->PostBtn());
        EXPECT_EQ(user_.Shown.last().count(u"ZCF_YILLIK"), 1) << "it is tried in place of what it was";
        EXPECT_EQ(grid.Cells(grid.ColumnIndexByFieldName(u"COLUMNCAPTION"_s), 0), u"Yıllık Ücret");
        Settle();
        EXPECT_EQ(wizard.XqGridCustomCol->State(), TDataSetState::Browse);
        KeepPicture(wizard, "grid_wizard");
    });
    EXPECT_EQ(Stored(u"CONTROLNAME"_s), u"TStaffForm.List");
    EXPECT_EQ(Stored(u"MODUL_NO * 1000 + PROGRAM_NO"_s), u"301022");
    EXPECT_EQ(Stored(u"ISLETME_KODU * 10 + SUBE_KODU"_s), u"10");

    TZelvarGrid2& list = *Open().List;
    const int column = list.ColumnIndexByFieldName(u"ZCF_YILLIK"_s);
    ASSERT_GT(column, 0);
    EXPECT_EQ(list.View()->Column(column)->Caption().trimmed(), u"Yıllık Ücret");
    EXPECT_GE(list.View()->Column(column)->Width(), 130) << "the desktop adds room for the marks of a title";
    // Record 0 of the grid is compared with the record that Staff stands on, so this relies on the
    // form having opened on the first one.
    EXPECT_DOUBLE_EQ(list.View()->Value(0, column).ToDouble(), form_->Staff->FieldByName(u"SICUCRETI")->AsFloat() * 12);
    KeepPicture(*form_, "grid_user_column");
}

TEST_F(UserColumns, WizardRefusesIncompleteAndUnsafeColumns) {
    Open();
    UseWizard([&](TGridCustomColWizard& wizard) {
        TXQuery& row = *wizard.XqGridCustomCol;
        // Values go straight into the dataset here, without typing. The required fields are
        // checked in the order caption, field name, width, and a missing one gets the focus
        // without any message.
        EXPECT_TRUE(Post(wizard).isEmpty() && wizard.edCaption->Focused());
        row.FieldByName(u"COLUMNCAPTION")->SetAsString(u"Deneme"_s);
        EXPECT_TRUE(Post(wizard).isEmpty() && wizard.edFieldName->Focused());
        row.FieldByName(u"FIELDNAME")->SetAsString(u"A"_s);
        row.FieldByName(u"COLUMNWIDTH")->SetAsInteger(0);
        EXPECT_TRUE(Post(wizard).isEmpty() && wizard.edWitdh->Focused());
        row.FieldByName(u"COLUMNWIDTH")->SetAsInteger(60);

        company_.Recorder.Clear();
        for (const auto& [field, query] : RejectedColumns) {
            row.FieldByName(u"FIELDNAME")->SetAsString(field);
            row.FieldByName(u"COLUMNQUERY")->SetAsString(query);
            const bool reachesDatabase = query.contains(u"COUNT") || query.contains(u"MAX") || query.contains(u"YOK");
            // These three pass the check of the text and fail only when the statement is tried. So
            // two boxes appear, the announcement of the statement and then the error, while the
            // others show the error alone.
            if (reachesDatabase) user_.Box(mrOk);
            user_.Box(mrOk);
            const QStringList shown = Post(wizard);
            EXPECT_TRUE(!shown.isEmpty() && shown.last().startsWith(u"Kolonun tanımı hatalı:\r\n"))
                << query.toStdString();
        }
        EXPECT_EQ(company_.Recorder.Texts().filter(QRegularExpression(u"DELETE|KOPYA|UNION"_s)), QStringList());
        user_.Box(mrYes);  // discards the refused row
    });
    EXPECT_EQ(Stored(u"COUNT(*)"_s), u"0");
}

TEST_F(UserColumns, WizardItemDependsOnWindowRightAndProduct) {
    const QString caption = u"Kullanıcı Tanımlı Kolonlar"_s;
    EXPECT_EQ(Open().Pages->PopupMenu()->Items()->Find(caption), nullptr);
    TMenuItem* const item = Open<TfrmRehItem>().Pages->PopupMenu()->Items()->Find(caption);
    ASSERT_NE(item, nullptr);
    user_.Form([](TForm& form) {
        EXPECT_TRUE(dynamic_cast<TGridCustomColWizard&>(form).MemoGridQuery->Text().contains(u"FROM SICIL"));
    });
    item->Click();

    company_.Session->SetAdminMi(false);
    EXPECT_FALSE(PopupItem(*form_->List, caption)->Enabled());
    // Given back, so that only the product number can explain the missing item below.
    company_.Session->SetAdminMi(true);
    company_.Session->SetZelvarPrgId(2);
    EXPECT_EQ(PopupItem(*Open().List, caption), nullptr);
}

TEST_F(StaffFormGrids, ColumnSearchStaysWithinCompany) {
    TStaffForm& form = Open();
    const QPoint title = form.Pages->CellRect(2, 0).center();
    ClickAt(*form.Pages, title.x(), title.y());
    Type(u"mehm"_s);
    Press("Return");
    ASSERT_TRUE(form.List->ShowZelEdit(150));
    Type(u"mehm"_s);
    Press("Return");
    // Both searches send the same statement, so 2 means one from each grid. The condition on
    // ISYERI keeps hits of other companies out.
    EXPECT_EQ(
        company_.TimesSent(u"SELECT \r\nTOP 1\r\nISYERI\r\n,\r\nSICILNO\r\n FROM SICIL\r\n WHERE ADI LIKE '%mehm%'\r\n"
                           "AND (ISYERI='01')"_s),
        2);
    EXPECT_EQ(form.Cards->FieldByName(u"ADI")->AsString(), u"MEHMET");

    // Opening the form has sent the grid's statement already, so the count below needs a fresh
    // start. Staff is edited without seeking, on the record where the search left it.
    company_.Recorder.Clear();
    form.Staff->FieldByName(u"ADI")->SetAsString(u"MEHMET ALİ"_s);
    form.Staff->Post();
    EXPECT_EQ(form.List->Cells(2, 0) + form.List->Cells(2, 1) + form.List->Cells(2, 2), u"AYŞEMEHMET ALİÇİĞDEM");
    EXPECT_EQ(company_.TimesSent(form.List->OriginalQuerySQL()), 0);
}

TEST_F(StaffFormGrids, GridLoadsOnceWhenFormIsReady) {
    form_.reset(CreateComponent<TStaffForm>());
    Settle();
    EXPECT_TRUE(form_->List->Active());
    EXPECT_FALSE(form_->List->IsLoadingRows() || form_->List->RowCount() > 0);
    form_->Show();
    Settle();
    form_->List->WaitForRows();
    // Gives a surplus second load the chance to start, which the count below would then show.
    Settle();
    EXPECT_GT(form_->List->RowCount(), 5);
    EXPECT_EQ(company_.TimesSent(form_->List->OriginalQuerySQL()), 1);
}

TEST_F(StaffFormGrids, StoppedLoadingStaysOffInNextWindow) {
    // The choice outlives its window: the grid of the next form is active but empty. The menu then
    // offers the opposite action, and starting again carries over to later windows as well.
    PopupItem(*Open().List, u"Veri Yüklemeyi Durdur"_s)->Click();
    TZelvarGrid2& list = *Open().List;
    EXPECT_TRUE(list.Active());
    EXPECT_EQ(list.RowCount(), 0);
    PopupItem(list, u"Veri Yüklemeyi Başlat"_s)->Click();
    Settle();
    list.WaitForRows();
    EXPECT_GT(list.RowCount(), 5);
    EXPECT_GT(Open().List->RowCount(), 5);
}
