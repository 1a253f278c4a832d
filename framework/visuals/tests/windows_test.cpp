/*
 * Drives the dashboard, the visual editor, the tag window and the chart window as a user would,
 * with key presses and clicks, on a sample company database. Windows and message boxes are
 * answered by user_: a test first queues what to do with the next box, dialog or form and then
 * makes the call that opens it, so the queue must be filled before the call. The work on a window
 * runs inside that queued answer, and nested windows are queued from within it. Afterwards the
 * tests read the database to see what was really stored.
 */
#include <gmock/gmock.h>

#include <QSemaphore>
#include <QTemporaryDir>

#include "framework/controls/tag_editor.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_combo_box.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/data/user_rights.h"
#include "framework/database/sample_company.h"
#include "framework/forms/zel_grid_box.h"
#include "framework/foundation/settings.h"
#include "framework/grids/chart_dll_caller.h"
#include "framework/grids/zelvar_grid.h"
#include "framework/grids/zelvar_grid2.h"
#include "framework/visuals/chart_window.h"
#include "framework/visuals/custom_grafik.h"
#include "framework/visuals/data_vis.h"
#include "framework/visuals/form_bazinda_gorsel.h"
#include "framework/visuals/tag_wizard.h"
#include "platform/charts/chart_view.h"
#include "platform/charts/dashboard_card.h"
#include "platform/charts/dashboard_page.h"
#include "platform/components/messages.h"
#include "platform/controls/bitmap.h"
#include "platform/controls/standard.h"
#include "platform/data_controls/db_memo.h"
#include "platform/data_controls/db_radio_group.h"
#include "platform/workbook/spread_sheet.h"
#include "tests/support/company_session.h"
#include "tests/support/local_http_server.h"
#include "tests/support/user.h"

using testing::ElementsAre;

namespace {

// Names ISYERI as the company column; the fixture gives that column the value 01.
class CompanyColumnSession : public TBasisClass {
public:
    using TBasisClass::TBasisClass;
    QString GetClassTblWhrFN() const override { return u"ISYERI"_s; }
};

class TCard : public TBasisZelForm {
public:
    // The numbers 301 and 22 are the module and program under which the tag tests register their
    // views and look up tags.
    TCard() : TBasisZelForm(nullptr, 301, 22) {}
    QStringList GetLogKeyData() const override { return key; }
    // The key identifies the record that gets tagged. It is stored joined, as 01#$$#1001, and
    // shown as "01 1001"; changing the second part makes the card stand for another record.
    QStringList key{u"01"_s, u"1001"_s};
};

// In the sample data, visual 103 is a pie of the employees by group.
class Windows : public testing::Test {
protected:
    // The program line is a parameter so that a derived fixture can run the same windows for
    // another one.
    explicit Windows(TZelvarProgram line = npMirvalen) : company_(CreateSampleCompany, line) {
        company_.Database.LogIn(u"01"_s, true);
        company_->SetTblWhrFNValue(u"01"_s);
        card_.reset(CreateComponent<TCard>());
        // Visuals are stored under this name in FORMGORSEL.FORMNAME, so the expected rows contain
        // "Kart".
        card_->SetName(u"Kart"_s);
    }

    // Returns one text per row, with the columns joined by '|'.
    QStringList Stored(const QString& select) { return company_.Database.Rows(select); }

    // Waits until the window has finished loading. Tests call this before they look at cards,
    // since the data is read in threads.
    static void Load(TfrmFormBazindaGorsel& window) {
        Settle();
        WaitUntil([&] { return !window.IsLoading(); }, Serving::Everything);
        Settle();
    }
    void UseDashboard(const VisualRestrictions& visuals, const std::function<void(TfrmFormBazindaGorsel&)>& work) {
        // The answer is queued before the dashboard is opened. The cast to a reference throws if
        // another kind of window appears.
        user_.Form([&](TForm& form) { work(dynamic_cast<TfrmFormBazindaGorsel&>(form)); });
        ShowFormBazindaGorsel(*card_, visuals);
    }
    static const Chart& ChartOf(TfrmFormBazindaGorsel& window, int id) {
        return window.CurrentBrowser()->Card(id)->View->Shown();
    }

    void UseVisualEditor(const std::function<void(TfrmDataVis&)>& work) {
        user_.Form([&](TForm& form) {
            Settle();
            work(dynamic_cast<TfrmDataVis&>(form));
        });
        // These are pairs of a form field and its current value. A condition that names KodEdit is
        // therefore tested with OFIS.
        DesignFormVisuals(*card_, {u"Ad|x"_s, u"KodEdit|OFIS"_s});
    }
    // Enters the code of a visual and moves the focus to the next control, because the editor
    // looks the code up when the field is left.
    static void EnterCode(TfrmDataVis& editor, const QString& code) {
        editor.edtGorsel->SetFocus();
        editor.edtGorsel->SetText(code);
        editor.btnPost->SetFocus();
        Settle();
    }
    // Expects a combo box without a selection: the first Down selects index 0, so index + 1
    // presses are needed.
    static void Choose(TZelComboBox& combo, int index) {
        combo.SetFocus();
        for (int i = 0; i <= index; ++i) Press("Down");
    }

    void UseTagEditor(const std::function<void(TTagEditor&)>& work, TagKind kind = TagKind::OfRecord) {
        user_.Form([&](TForm& form) { work(*dynamic_cast<TfrmTagWizard&>(form).TagEditControl); });
        ShowTagEditor(*card_, kind);
    }

    // Copies the chart while its window is open, as the window belongs to the call and may be gone
    // once it returns. The call must also report success.
    Chart Drawn(const std::function<bool()>& call) {
        Chart chart;
        user_.Form([&](TForm& form) {
            chart = dynamic_cast<TChartWindow&>(form).View->Shown();
            KeepPicture(form, "chart_window");
        });
        EXPECT_TRUE(call());
        return chart;
    }

    Answers user_;
    // Declared before the session, so it is destroyed after it; the test with the clerk passes its
    // address on to the session.
    TRightsTree rights_;
    CompanySession<CompanyColumnSession> company_;
    // Declared last, so the card is destroyed while the company session still exists.
    std::unique_ptr<TCard> card_;
};

// --- Dashboard ---

TEST_F(Windows, DashboardFillsEachTabOnceDespiteFailingQuery) {
    // Makes one data set fail. Its message must appear once, and the other visuals must be filled
    // all the same.
    ExecuteSql(u"UPDATE DWVERISETI SET VTSORGU='* FROM YOK' WHERE INCKEYNO=105"_s);
    user_.Box(mrOk);
    // The filter value is written with a dotless ı and still has to find OFIS, as Turkish upper
    // case turns ı into I.
    UseDashboard({{101, {}}, {102, {}}, {103, {u"GRUP|EQ|0|e|Ofıs"_s}}, {104, {}}, {105, {}}, {110, {}}},
                 [&](auto& window) {
                     Load(window);
                     EXPECT_EQ(user_.Shown.size(), 1);
                     EXPECT_THAT(ChartOf(window, 103).labels, ElementsAre(u"OFIS"_s));
                     EXPECT_EQ(ChartOf(window, 102).kind, Chart::Kind::Gauge);
                     EXPECT_EQ(window.CurrentBrowser()->Card(101)->View->Notice(), u"Gösterilecek veri yok"_s);
                     ASSERT_EQ(window.pgMain->PageCount(), 2);
                     EXPECT_EQ(window.pgMain->Page(1)->Caption(), u"Sekme-2"_s);
                     // The second page exists from the start, but its cards are not created until
                     // its tab is opened.
                     EXPECT_FALSE(qobject_cast<TDashboardPage*>(window.pgMain->Page(1)->Control(0))->Card(105));

                     // Returns to the first tab before the page of the second one is ready.
                     window.pgMain->SetActivePageIndex(1);
                     window.pgMain->SetActivePageIndex(0);
                     Load(window);
                     EXPECT_FALSE(window.CurrentBrowser()->Card(105));
                     window.pgMain->SetActivePageIndex(1);
                     // No Load is needed before this check: the page became ready in the meantime,
                     // so activating the tab again creates its cards at once. The message count
                     // below stays at one.
                     EXPECT_TRUE(window.CurrentBrowser()->Card(105) && window.CurrentBrowser()->Card(110));
                 });
    EXPECT_EQ(user_.Shown.size(), 1);
}

TEST_F(Windows, WidgetExportsRowsAndPictureAndCanBeClosed) {
    const QTemporaryDir folder;
    UseDashboard({{103, {u"GRUP|EQ|0|e|OFIS"_s}}}, [&](auto& window) {
        Load(window);
        TDashboardCard& card = *window.CurrentBrowser()->Card(103);
        // The export opens a grid box with the rows of the chart. The filter leaves one group, so
        // one row of two cells is expected.
        user_.Form([](TForm& box) {
            EXPECT_THAT(dynamic_cast<TfrmZelGridBox&>(box).Params().ListSource,
                        ElementsAre(ElementsAre(u"OFIS"_s, testing::_)));
        });
        ClickOn(*card.ExportButton);
        // Plays the user who picks a file name in the save dialog and confirms it; returning true
        // stands for the confirmation.
        user_.Box(mrOk).Dialog([&](TCommonDialog& dialog) {
            static_cast<TSaveDialog&>(dialog).FileName = folder.filePath(u"a.png"_s);
            return true;
        });
        ClickOn(*card.SaveImageButton);
        TBitmap saved;
        saved.LoadFromFile(folder.filePath(u"a.png"_s));
        // The saved picture has the width of the view on the screen.
        EXPECT_EQ(saved.Width(), card.View->Width());
        ClickOn(*card.RemoveButton);
        EXPECT_FALSE(window.CurrentBrowser()->Card(103));
    });
}

TEST_F(Windows, ClosingDashboardWaitsForItsThreads) {
    // The semaphores hold the server's answer back: asked tells that the request has arrived,
    // released lets the answer go. They are declared before the server because its handler refers
    // to them.
    QSemaphore asked, released;
    LocalHttpServer server([&](const HeardRequest&) {
        asked.release();
        released.acquire();
        return HttpResponse{.Status = 500};
    });
    ExecuteSql(Sql(u"UPDATE DWVERISETI SET VERIKAYNAGI=2,RCMETHOD=2,RCURL=%1 WHERE INCKEYNO=102", server.Address()));
    const std::unique_ptr<TfrmFormBazindaGorsel> window(
        CreateComponent<TfrmFormBazindaGorsel>(card_.get(), VisualRestrictions{{102, {}}, {103, {}}}));
    window->Show();
    Settle();
    // Closing before the request has arrived would not show that the window waits for a running
    // thread.
    asked.acquire();
    window->Close();
    // Close has been asked for, but the window stays until its thread is done and then disappears
    // by itself.
    EXPECT_TRUE(window->Visible());
    released.release();
    Load(*window);
    EXPECT_FALSE(window->Visible());
    // The answer with status 500 is a failure, yet no message may appear for a window that is
    // being closed.
    EXPECT_THAT(user_.Shown, testing::IsEmpty());
}

TEST_F(Windows, ClerkSeesRowsOnlyWithReportRightAndAllowedViews) {
    // Administrators pass the check of rights without further questions, so the user has to be an
    // ordinary one here.
    company_->SetAdminMi(false);
    company_->SetZelUser_tKilit_Bas(EncodeDate(2000, 1, 1));
    company_->SetZelUser_TKilit_Bit(EncodeDate(2099, 12, 31));
    AttachHostSession(*MakeDataGlobal(&*company_, &rights_, 0, nullptr));
    const auto seesRows = [&] {
        bool sees = false;
        UseDashboard({{103, {}}}, [&](auto& window) {
            Load(window);
            sees = !ChartOf(window, 103).IsEmpty();
        });
        return sees;
    };
    // Two boxes for three runs: the first and the last are refused with a message, the second
    // shows its rows.
    user_.Box(mrOk).Box(mrOk);
    EXPECT_FALSE(seesRows());
    rights_.FindRecord(MakeRightKey(14, 108));
    // Viewing alone is enough; the rights to insert and edit stay unset.
    rights_.AddRecord(MakeRightKey(14, 108), TUserRightRecord{.view = u'E'});
    EXPECT_TRUE(seesRows());
    // A row in TBLVIEWHAK forbids a view instead of allowing it. It names SICIL while the query
    // reads [tblsicil], so the check must ignore case and treat the base table as its view.
    company_.Database.Driver().Execute(Sql(u"INSERT INTO TBLVIEWHAK VALUES (0,%1,'SICIL')", GetUserSsoId()));
    company_.Database.Driver().Execute(u"UPDATE DWVERISETI SET VTSORGU='GRUP, 1 SAYI from [tblsicil]'"_s);
    EXPECT_FALSE(seesRows());
    EXPECT_THAT(user_.Shown, testing::Each(u"Bu veri setini görme yetkiniz yok: Gruplara göre çalışanlar"_s));
}

// --- Editor ---

TEST_F(Windows, EditorAddsVisualToFormAndStoresItsConditions) {
    UseVisualEditor([&](TfrmDataVis& editor) {
        // Conditions belong to a stored visual, so their tab stays hidden until the visual has
        // been posted.
        EXPECT_FALSE(editor.tsKisit->TabVisible());
        EnterCode(editor, u"GRUP"_s);
        EXPECT_EQ(editor.edtGorselAdi->Text(), u"Gruplara göre çalışanlar"_s);
        ClickOn(*editor.btnPost);
        EXPECT_THAT(Stored(u"SELECT FORMNAME,GORSELID FROM FORMGORSEL"_s), ElementsAre(u"Kart|103"_s));
        KeepPicture(editor, "visuals_editor");
        EXPECT_EQ(editor.grdMain->Cells(editor.grdMain->ColumnIndexByFieldName(u"KOD"_s), 0), u"GRUP"_s);
        ASSERT_TRUE(editor.tsKisit->TabVisible());

        editor.pgMain->SetActivePage(editor.tsKisit);
        // Builds the condition GRUP EQ KodEdit. Index 1 of the values is the second pair handed
        // over by UseVisualEditor.
        Choose(*editor.cmbSahalar, 0);
        Choose(*editor.cmbOperator, 0);
        Choose(*editor.cmbDeger, 1);
        ClickOn(*editor.btnKisitSave);
        // The test window must show the OFIS group alone, because the condition is evaluated with
        // the value KodEdit has now.
        user_.Form([](TForm& form) {
            Settle();
            EXPECT_THAT(dynamic_cast<TFrmCustomGrafik&>(form).CustomBrowser->Card(103)->View->Shown().labels,
                        ElementsAre(u"OFIS"_s));
            KeepPicture(form, "visual_test");
        });
        ClickOn(*editor.btnTest);

        Choose(*editor.cmbSahalar, 1);
        Choose(*editor.cmbOperator, 3);
        // Tab and Right reach the radio group and switch the source of the value from a form field
        // to a query.
        Press("Tab");
        Press("Right");
        ASSERT_EQ(editor.rgKisitKaynagi->ItemIndex(), 1);
        editor.memSorgu->SetFocus();
        // A condition query that writes must be refused when it is saved, leaving the text in
        // place to be corrected.
        Type(u"1 DELETE FROM FORMGORSEL"_s);
        user_.Box(mrOk);
        ClickOn(*editor.btnKisitSave);
        EXPECT_TRUE(user_.Shown.value(0).startsWith(u"Kısıt sorgusu çalıştırılamadı!"));
        KeepPicture(editor, "visuals_conditions");
        // Replaces the refused text with the query 2. Changing the tab then asks about the unsaved
        // condition, and Yes stores it.
        Press("Ctrl+A");
        Type(u"2"_s);
        user_.Box(mrYes);
        editor.pgMain->SetActivePage(editor.tsGorsel);
    });
    // The first condition keeps the name of the form field and not its value OFIS, so it follows
    // the form later on. The second keeps its query text.
    EXPECT_THAT(Stored(u"SELECT SAHA,OPERATOR,KAYNAK,KISITDEGERI FROM FORMGORSELKISIT K "
                       "JOIN FORMGORSEL F ON F.INCKEYNO=K.FORMGORSELID ORDER BY K.INCKEYNO"_s),
                ElementsAre(u"GRUP|EQ|0|KodEdit"_s, u"SAYI|GT|1|2"_s));
}

TEST_F(Windows, EditorKeepsShowingSavedVisual) {
    UseVisualEditor([](TfrmDataVis& editor) {
        for (const QString& code : {u"GRUP"_s, u"LISTE"_s, u"NET"_s}) {
            // Starts a new entry each time; after posting, the editor must stay on the visual just
            // saved and not jump to another one.
            ClickOn(*editor.btnNew);
            EnterCode(editor, code);
            ClickOn(*editor.btnPost);
            Settle();
            EXPECT_EQ(editor.edtGorsel->Text(), code);
            EXPECT_TRUE(editor.tsKisit->TabVisible());
        }
    });
}

TEST_F(Windows, EditorChangesOnlyOwnFormAndRefusesVisualOfOtherBranch) {
    // The same visual is stored for two forms. Deleting it on Kart must remove row 2 and its
    // condition, and leave row 1 of the other form alone.
    ExecuteSql(
        u"INSERT INTO FORMGORSEL (INCKEYNO,FORMNAME,GORSELID,ISLETME_KODU) VALUES (1,'Baska',103,-1),(2,'Kart',103,-1)"_s);
    ExecuteSql(u"INSERT INTO FORMGORSELKISIT (FORMGORSELID,SAHA) VALUES (1,'A'),(2,'B')"_s);
    ExecuteSql(u"UPDATE DWVERISETI SET ISLETME_KODU=5 WHERE INCKEYNO=105"_s);
    UseVisualEditor([&](TfrmDataVis& editor) {
        EnterCode(editor, u"GRUP"_s);
        user_.Box(mrYes);
        ClickOn(*editor.btnDel);
        EnterCode(editor, u"NET"_s);
        user_.Box(mrOk);
        ClickOn(*editor.btnPost);
        EXPECT_EQ(user_.Shown.last(), u"Bu görsel başka bir işletme ya da şubeye ait. Başka bir görsel seçiniz."_s);
        // Drops the refused entry, so that no row for it remains when the window closes.
        editor.Query->Cancel();
    });
    EXPECT_THAT(Stored(u"SELECT FORMNAME FROM FORMGORSEL"_s), ElementsAre(u"Baska"_s));
    EXPECT_THAT(Stored(u"SELECT SAHA FROM FORMGORSELKISIT"_s), ElementsAre(u"A"_s));
    // Without administrator rights the editor still opens, but deleting and saving conditions are
    // disabled.
    company_->SetAdminMi(false);
    UseVisualEditor(
        [](TfrmDataVis& editor) { EXPECT_FALSE(editor.btnDel->Enabled() || editor.btnKisitSave->Enabled()); });
}

class GeneralLine : public Windows {
protected:
    GeneralLine() : Windows(npProf) {}
};

TEST_F(GeneralLine, VisualGetsUsersBranchAndIsFilteredByFormValue) {
    // Leaves one business, 4, with one branch, 1, so the values expected in the stored visual are
    // known.
    company_.Database.Driver().Execute(
        u"DELETE TBLSUBELER; DELETE TBLISLETMELER; INSERT INTO TBLISLETMELER (ISLETME_KODU,ADI,AKTIF) VALUES "
        u"(4,'UN','E');"
        "INSERT INTO TBLSUBELER (SUBE_KODU,ISLETME_KODU,AKTIF) VALUES (1,4,'E')"_s);
    UseVisualEditor([](TfrmDataVis&) {});
    user_.Form([](TForm& form) {
        auto& editor = dynamic_cast<TfrmDataVis&>(form);
        EnterCode(editor, u"GRUP"_s);
        ClickOn(*editor.btnPost);
        KeepPicture(editor, "visuals_editor_branches");
    });
    // No visual is stored for the form yet, so this call opens the editor. The later call finds
    // one, asks a question first and, after No, opens the dashboard.
    ShowDV(*card_);
    EXPECT_THAT(Stored(u"SELECT GORSELID,ISLETME_KODU,SUBE_KODU FROM FORMGORSEL"_s), ElementsAre(u"103|4|1"_s));

    ExecuteSql(
        u"INSERT INTO FORMGORSELKISIT (FORMGORSELID,SAHA,OPERATOR,KAYNAK,KISITDEGERI) "
        "SELECT INCKEYNO,'GRUP','EQ',0,'Grup' FROM FORMGORSEL"_s);
    // The condition names the field Grup, so the dashboard finds this edit on the card by its name
    // and filters by its text. The card owns the edit and deletes it.
    auto* const edit = new TEdit(card_.get());
    edit->SetName(u"Grup"_s);
    edit->SetText(u"SEVK"_s);
    user_.Box(mrNo).Form([](TForm& form) {
        auto& window = dynamic_cast<TfrmFormBazindaGorsel&>(form);
        Load(window);
        EXPECT_THAT(ChartOf(window, 103).labels, ElementsAre(u"SEVK"_s));
    });
    ShowDV(*card_);
}

// --- Tags ---

TEST_F(Windows, TagRemovedFromOneRecordStaysOnOthers) {
    // Two views are registered for the card's module and program. Each of the two tags gets a row
    // per view, which makes the four rows counted below.
    ExecuteSql(
        u"INSERT INTO HASHTAGTABLEVIEW_MAPPING (MODUL_NO,PROGRAM_NO,TABLENAME,VIEWNAME) "
        "VALUES (301,22,'SICIL','SICILAYOTR'),(301,22,'SICIL','OZLUK')"_s);
    const QString tags = u"SELECT TAG,TAGGEDDATA FROM HASHTAG ORDER BY TAGTRAID"_s;
    UseTagEditor([](TTagEditor& editor) {
        // A comma ends a tag. The apostrophe and the backslash check that the text reaches the
        // table unchanged.
        Type(u"O'Neil\\ işi,acil,"_s);
        KeepPicture(*editor.ParentForm(), "tag_wizard");
    });
    EXPECT_THAT(Stored(u"SELECT DISTINCT PARAMVALUE,TAGTYPE FROM HASHTAG"_s),
                ElementsAre(uR"({"DisplayText":"01 1001"}|D)"_s));
    EXPECT_EQ(Stored(u"SELECT * FROM HASHTAGTRATABLEVIEW"_s).size(), 4);

    card_->key[1] = u"1002"_s;
    UseTagEditor([&](TTagEditor& editor) {
        EXPECT_EQ(editor.Tags()->Count(), 0);
        Type(u"acil,"_s);
        // The third row is already there while the window is open, so a tag is stored as soon as
        // it is entered.
        EXPECT_EQ(Stored(tags).value(2), u"acil|01#$$#1002"_s);
        // Removes acil from record 1002. The next text has no comma, and closing the window must
        // store it nevertheless.
        Press("Backspace");
        Type(u"yarım"_s);
        editor.ParentForm()->Close();
    });
    EXPECT_THAT(Stored(tags), ElementsAre(u"O'Neil\\ işi|01#$$#1001"_s, u"acil|01#$$#1001"_s, u"yarım|01#$$#1002"_s));

    UseTagEditor([](TTagEditor& editor) {
        // None of these keys may remove the tag, as no tag is selected for them; deleting it from
        // the list does.
        Press("Esc");
        Press("Del");
        Press("Ctrl+X");
        EXPECT_EQ(editor.Tags()->Count(), 1);
        editor.Tags()->Delete(0);
    });
    // Three different tags were entered. yarım has lost its last record and disappears, while acil
    // stays because record 1001 still uses it.
    EXPECT_EQ(Stored(u"SELECT TAG FROM HASHTAGMAS"_s).size(), 2);
}

TEST_F(Windows, FormIsTaggedByCaptionAndTooLongTagIsRefused) {
    card_->SetCaption(u"Giriş/Çıkış"_s);
    user_.Box(mrOk);
    UseTagEditor(
        [](TTagEditor& editor) {
            // The second tag has 101 letters and is refused with a message, so the first one
            // remains alone.
            Type(u"sık,"_s + QString(101, u'a') + u',');
            EXPECT_THAT(editor.Tags()->ToList(), ElementsAre(u"sık"_s));
        },
        TagKind::OfForm);
    // SIK is sık in Turkish upper case, so the existing tag is found and saving it again adds no
    // second row.
    TZelvarTag again = TZelvarTag::GetTag(u"SIK"_s, true, 301, -1).value();
    again.SaveOrUpdate();
    // A tag of a form has type M, where that of a record has D, and carries the caption as its
    // display text, escaped as JSON.
    EXPECT_THAT(Stored(u"SELECT TAGTYPE,PARAMVALUE FROM HASHTAG"_s),
                ElementsAre(u"M|{\"DisplayText\":\"Giri\\u015f\\/\\u00c7\\u0131k\\u0131\\u015f\"}"_s));
}

// --- Charts of reports, grids and the clipboard ---

TEST_F(Windows, ReportChartShowsVisibleSelectedCellsWithTitles) {
    TdxSpreadSheet book;
    Worksheet& sheet = book.ActiveSheet().Cells();
    const std::vector<CellValue> rows[] = {{u"Adı"_s, u"Giriş"_s, u"Brüt"_s, u"Net"_s},
                                           {u"ALİ"_s, 1.0, 1.0, 1.0},
                                           {u"AYŞE"_s, 1.0, 42000.0, 31500.25},
                                           {u"GİZLİ"_s, 1.0, 5.0, 5.0},
                                           {u"CAN"_s, 1.0, -6000.0, {}}};
    for (int row = 0; row < 5; ++row)
        for (int column = 0; column < 4; ++column) sheet.SetValue({row, column}, rows[row][size_t(column)]);
    // Rows 2 and 4 get dates, and the date column becomes part of the label instead of a series.
    for (const int row : {2, 4}) sheet.SetNumber({row, 1}, EncodeDate(2025, 1, row), u"dd.mm.yyyy"_s);
    sheet.SetHidden(Axis::Rows, 3, true);
    const auto draw = [&] { return ChartDLLCaller::LoadChartFunction(&book); };
    // With no useful selection there is nothing to draw: a message appears and the call returns
    // false.
    user_.Box(mrOk);
    EXPECT_FALSE(draw());

    // The selection leaves out the title row and runs past the last filled row. The titles must
    // still be found in row 0, the hidden row 3 must be skipped, and the empty Net cell of CAN
    // must count as 0.
    book.ActiveSheet().Select(CellArea::OfLines(Axis::Rows, 2, 9));
    const Chart chart = Drawn(draw);
    EXPECT_THAT(chart.labels, ElementsAre(u"AYŞE 02.01.2025"_s, u"CAN 04.01.2025"_s));
    ASSERT_EQ(chart.series.size(), 2);
    EXPECT_EQ(chart.series[1].name, u"Net"_s);
    EXPECT_THAT(chart.series[0].values, ElementsAre(42000, -6000));
    EXPECT_THAT(chart.series[1].values, ElementsAre(31500.25, 0));
}

TEST_F(Windows, GridAndClipboardChartsUseFirstColumnAsLabels) {
    TZelvarGrid grid;
    grid.SetColCount(3);
    grid.SetRowCount(2);
    // The first column holds the row marker and is no data, so the labels have to come from the
    // second one.
    grid.SetFixedCols(1);
    grid.SetCells(0, 1, grid.CurrentRowSign());
    grid.SetCells(1, 0, u"Sicil"_s);
    grid.SetCells(2, 0, u"Tutar"_s);
    grid.SetCells(1, 1, u"1001"_s);
    grid.SetCells(2, 1, u"1.234,50"_s);
    // The same table as in the grid but without the marker column; both sources must give the same
    // chart.
    Clipboard().SetAsText(u"Sicil\tTutar\r\n1001\t1.234,50\r\n"_s);
    for (const Chart& chart : {Drawn([] { return ChartDLLCaller::LoadChartFunction(); }),
                               Drawn([&] { return ChartDLLCaller::LoadChartFunction(&grid); })}) {
        EXPECT_THAT(chart.labels, ElementsAre(u"1001"_s));
        ASSERT_EQ(chart.series.size(), 1);
        EXPECT_EQ(chart.series[0].name, u"Tutar"_s);
        EXPECT_THAT(chart.series[0].values, ElementsAre(1234.5));
    }
}

}  // namespace
