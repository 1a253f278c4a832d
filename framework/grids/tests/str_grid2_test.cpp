/*
 * Checks the string grid that is built on a view, through direct calls, its popup menu and
 * simulated keys and clicks. The fixture gives it a form, a name and a session with fixed module
 * and program numbers, because stored layouts are found by these. Tests that need columns mostly
 * call AddColumns, which writes the definitions and then has InitGrid2 carry them into the view.
 * Column 0 of the view is a side column, so definition i starts as view column i + 1, and records
 * count from 0 with no title row among them.
 */
#include "framework/grids/str_grid2.h"

#include <gtest/gtest.h>

#include <QFile>
#include <QTemporaryDir>

#include "framework/controls/zel_edit.h"
#include "framework/forms/basis_zel_form.h"
#include "framework/foundation/messages.h"
#include "platform/controls/clipboard.h"
#include "platform/controls/form.h"
#include "platform/runtime/handles.h"
#include "tests/support/company_session.h"
#include "tests/support/opened_documents.h"
#include "tests/support/printers.h"
#include "tests/support/user.h"

namespace {

class TestGrid : public TStrGrid2 {
public:
    using TStrGrid2::SetTypedCell;
    using TStrGrid2::TStrGrid2;
    // Opens the menu first, because that is when the grid adds its items and takes over a menu
    // shared with other grids.
    TMenuItem* Item(const QString& caption) {
        ContextPopup();
        return PopupMenu()->Items()->Find(caption);
    }
    QString MenuCaptions() {
        ContextPopup();
        QStringList captions;
        // Some captions end in a blank, such as the one for the layout settings; trimming keeps it
        // out of the expected texts.
        for (const TMenuItem* item : PopupMenu()->Items()->Items()) captions.append(item->Caption().trimmed());
        return captions.join(u'|');
    }
};

class BranchSession : public TBasisClass {
    QString GetClassTblWhrFN() const override { return u"SUBE_KODU"_s; }
};

class StrGrid2 : public testing::Test {
protected:
    StrGrid2() {
        form_.SetBounds(0, 0, 500, 300);
        grid_.SetName(u"Liste"_s);
        grid_.SetParent(&form_);
        grid_.SetAlign(TControl::alClient);
        company_->SetTblWhrFNValue(Variant(0));
        company_->SetZelvar_Modul(301);
        company_->SetZelvar_Program(24);
    }
    // Titles count from 1, so Başlık 1 is definition 0 and view column 1.
    void AddColumns(int count) {
        for (int i = 1; i <= count; ++i) {
            TStrColumn2& column = *grid_.StrColumns()->Add();
            column.DataField = u"ALAN%1"_s.arg(i);
            column.SetTitle(u"Başlık %1"_s.arg(i));
            column.SetWidth(80);
        }
        grid_.InitGrid2();
    }

    // The grid is declared last, so it is built on a finished form and destroyed before that form
    // and the session.
    CompanySession<BranchSession> company_{{}, npProf};
    TForm form_;
    TestGrid grid_{&form_};
};

}  // namespace

TEST_F(StrGrid2, WritingCellCreatesItsRowAndColumn) {
    // Column 3 and row 5 count from 0, so the grid has to grow to 4 columns and 6 rows. Reading
    // outside them gives an empty text.
    grid_.SetCells(3, 5, u"Ayşe"_s);
    EXPECT_EQ(grid_.RowCount(), 6);
    EXPECT_EQ(grid_.ColCount(), 4);
    EXPECT_EQ(grid_.Cells(3, 5), u"Ayşe");
    EXPECT_EQ(grid_.Cells(1, 99), u"");
    EXPECT_FALSE(grid_.View()->Column(0)->Visible()) << "the column at the side";

    // Numbers are read in Turkish notation, with a point for thousands and a comma for decimals:
    // 1.250,5 becomes 1250.5. A text that is no number is kept as text and leaves the column's
    // type alone.
    grid_.SetTypedCell(2, 0, ftFloat, u"1.250,5"_s);
    grid_.SetTypedCell(2, 1, ftFloat, u"yok"_s);
    EXPECT_EQ(grid_.View()->Value(0, 2), Variant(1250.5));
    EXPECT_EQ(grid_.Cells(2, 1), u"yok");
    EXPECT_EQ(grid_.View()->Column(2)->ValueType, ftFloat) << "it goes on holding numbers";
    EXPECT_EQ(grid_.View()->Column(2)->Alignment(), TControl::taRightJustify);
    grid_.SetTypedCell(1, 0, ftDateTime, u"15.03.2024"_s);
    // 45366 is the number of days from 30.12.1899 to 15.03.2024.
    EXPECT_EQ(grid_.View()->Value(0, 1), Variant::Date(45366));
    // A cell with this prefix and numbers shows a stored text in place of its own. When no number
    // follows, it shows what was written.
    grid_.SetCells(3, 0, u"__@@##__23,1466"_s);
    EXPECT_EQ(grid_.View()->DisplayText(0, *grid_.View()->Column(3)), u"Gönder");
    grid_.SetCells(3, 0, u"__@@##__x"_s);
    EXPECT_EQ(grid_.View()->DisplayText(0, *grid_.View()->Column(3)), u"__@@##__x");
    grid_.ClearAllLines();
    EXPECT_EQ(grid_.RowCount(), 0);
}

TEST_F(StrGrid2, ListsValuesOfCheckedRows) {
    grid_.StrColumns()->Add()->CustomColType = TStrColumn2::ctCheckBox;
    grid_.StrColumns()->Add()->SetTitle(u"Kod"_s);
    grid_.InitGrid2();
    // RowCount is the next free record, so each code gets a row of its own.
    for (const QString& code : {u"A'1"_s, u"B2"_s, u"C3"_s}) grid_.SetCells(2, grid_.RowCount(), code);
    // The filter leaves only B2, and CheckAllValue marks just the rows it leaves. With record 0
    // checked by hand after that, two of the three are checked.
    grid_.View()->Column(2)->SetFilterText(u"b"_s);
    grid_.CheckAllValue(true, 1);
    grid_.View()->ClearFilter();
    grid_.CheckRowValue(true, 1, 0);
    const auto checked = grid_.GetCheckedValueList(1, 2, true);
    ASSERT_EQ(checked.size(), 2);
    // Texts come back as SQL literals, so the quote inside A'1 is doubled.
    EXPECT_EQ(checked[0].Text, u"'A''1'");
    EXPECT_EQ(checked[1].Record, 1);

    form_.Show();
    Settle();
    const QRect first = grid_.View()->ColumnAt(10).below;
    // The centre of the first cell moved down by two cell heights lies in record 2. Taking off the
    // form's screen origin leaves a point inside the form.
    const QPoint third =
        grid_.ClientToScreen(first.center() + QPoint(0, 2 * first.height())) - form_.ClientToScreen({});
    DoubleClickAt(grid_, third.x(), third.y());
    EXPECT_EQ(grid_.View()->Value(2, 1), Variant(true)) << "nothing was in it";
}

TEST_F(StrGrid2, LoadsOnlyLayoutOfSameUserAndColumnCount) {
    AddColumns(5);
    const auto firstTitle = [&] { return grid_.View()->Column(1)->Caption(); };
    grid_.View()->Column(5)->SetIndex(1);
    grid_.Item(u"Görünüm Ayarları "_s)->Find(u"Görünümü Sakla")->Click();
    // The name holds the database, the grid's name, the user, the program id, the module 301 and
    // the program 24.
    EXPECT_EQ(grid_.LayoutRegName(),
              u"ZCXGRIDVIEW_%1_Liste_DENEME_%2_301_24"_s.arg(company_->DataBaseName()).arg(company_->ZelvarPrgId()));
    // Undoes the move by hand, so only loading the layout can bring Başlık 5 to the front again.
    grid_.View()->Column(1)->SetIndex(5);
    EXPECT_EQ(firstTitle(), u"Başlık 1");
    grid_.LoadLayoutGrid();
    EXPECT_EQ(firstTitle(), u"Başlık 5");
    EXPECT_EQ(grid_.StrColumns()->Item(4)->OrderIndex, 1);

    grid_.View()->Column(1)->SetIndex(5);
    grid_.View()->CreateColumn();
    grid_.LoadLayoutGrid();
    EXPECT_EQ(firstTitle(), u"Başlık 1") << "there is a sixth column now";
    // With the extra column gone the count fits again, and the user's name alone can keep the
    // layout out.
    delete grid_.View()->Column(6);
    company_->SetZelvar_User_Name(u"VELİ"_s);
    grid_.LoadLayoutGrid();
    EXPECT_EQ(firstTitle(), u"Başlık 1") << "it is another user's";
    company_->SetZelvar_User_Name(u"DENEME"_s);
    // The standard view also has to drop the stored layout, or the load below would bring Başlık 5
    // back.
    grid_.Item(u"Görünüm Ayarları "_s)->Find(u"Standart Görünüm")->Click();
    grid_.LoadLayoutGrid();
    EXPECT_EQ(firstTitle(), u"Başlık 1");
}

TEST_F(StrGrid2, ExcelExportNeedsUserRight) {
    AddColumns(2);
    grid_.SetCells(1, 0, u"Çiğdem"_s);
    const OpenedDocuments opened;
    grid_.Item(u"Gönder"_s)->Find(u"Excel")->Click();
    ASSERT_EQ(opened.targets.size(), 1);
    EXPECT_TRUE(opened.targets[0].endsWith(u"}.xlsx"));
    EXPECT_TRUE(QFile::exists(opened.targets[0]));
    company_->SetAdminMi(false);
    Answers answers;
    // The refusal is a message box, so its answer must be ready before the click.
    answers.Box(mrOk);
    grid_.Item(u"Gönder"_s)->Find(u"Excel")->Click();
    EXPECT_EQ(answers.Shown, QStringList(u"Excel'e gönderme yetkiniz yok!"_s));
    EXPECT_EQ(opened.targets.size(), 1);
    // A file that can't be written gives an empty name, not an exception.
    EXPECT_EQ(grid_.ExportToFile(u"/no/such/folder/a.txt"_s), u"");

    TMenuItem& filterRow = *grid_.Item(u"Filtre Satırı"_s);
    const int items = grid_.PopupMenu()->Items()->Count();
    filterRow.Click();
    EXPECT_TRUE(grid_.View()->FilterRow());
    EXPECT_TRUE(filterRow.Checked());
    grid_.Item(u"Gruplama"_s)->Click();
    EXPECT_TRUE(grid_.View()->GroupByBox());
    EXPECT_EQ(grid_.PopupMenu()->Items()->Count(), items) << "its items are added once";
}

TEST_F(StrGrid2, SharedMenuActsOnGridThatOpensIt) {
    EXPECT_EQ(grid_.MenuCaptions(), u"Gönder|Gruplama|Görünüm Ayarları|Kolonları Sığdır|Filtre Satırı");
    auto* shared = new TPopupMenu(&form_);
    auto* own = new TMenuItem(shared);
    own->SetCaption(u"Yazdır"_s);
    shared->Items()->Add(own);
    TestGrid first(&form_), second(&form_);
    // The first grid takes the menu twice, with the second in between, and the captions must not
    // pile up. Having no layout saving also takes the layout item out of the menu.
    for (TestGrid* grid : {&first, &second, &first}) {
        grid->SetPopupMenu(shared);
        grid->SaveLayoutEnable = false;
        EXPECT_EQ(grid->MenuCaptions(), u"Yazdır|-|Gruplama|-|Gönder|-|Kolonları Sığdır|-|Filtre Satırı");
    }
    second.Item(u"Gruplama"_s)->Click();
    EXPECT_TRUE(second.View()->GroupByBox());
    EXPECT_FALSE(first.View()->GroupByBox());
}

TEST_F(StrGrid2, LayoutOfEightyColumnsIsRestoredInNextWindow) {
    company_->SetZelvar_User_Name(u"çiğdem ılık"_s);
    AddColumns(80);
    grid_.View()->Column(80)->SetWidth(222);
    // The quote and the Turkish letters have to survive being stored and read back.
    grid_.View()->Column(80)->SetFilterText(u"İ'ş"_s);
    grid_.View()->Column(80)->SetIndex(1);
    grid_.SaveLayoutGrid();
    // The same name and the same 80 definitions make the stored layout fit the new grid.
    const auto open = [&](TStrGrid2& grid) {
        grid.SetName(u"Liste"_s);
        grid.SetStrColumns(grid_.StrColumns());
        grid.InitGrid2();
    };
    TStrGrid2 next;
    open(next);
    next.InitGrid2();  // forms call it each time they fill the grid
    EXPECT_EQ(next.View()->Column(1)->Caption(), u"Başlık 80");
    EXPECT_EQ(next.ColWidths(1), 222);
    EXPECT_EQ(next.View()->Column(1)->FilterText(), u"İ'ş");
    EXPECT_TRUE(next.View()->FilterRow() && next.AutoBestAlreadyDone);
    // Definition 79 is Başlık 80, and it learns its restored place 1.
    EXPECT_EQ(next.StrColumns()->Item(79)->OrderIndex, 1);
    next.DeleteLayoutGrid();
    TStrGrid2 last;
    open(last);
    EXPECT_EQ(last.View()->Column(1)->Caption(), u"Başlık 1");
}

TEST_F(StrGrid2, ColumnHiddenByRuleStaysOutOfViewAndExport) {
    AddColumns(2);
    grid_.SetCells(1, 0, u"Ayşe"_s);
    grid_.SetCells(2, 0, u"gizli"_s);
    TcxGridColumn& secret = *grid_.View()->Column(2);
    // The layout is stored while the column is still allowed, so loading it later could bring the
    // column back. Neither that nor a new width may undo the rule.
    secret.SetGroupIndex(0);
    grid_.SaveLayoutGrid();
    TZFDRule rule;
    // The rule's number is the view column here, while TStrGrid takes it as the index of the
    // definition.
    rule.Column = 2;
    rule.Visible = false;
    EXPECT_EQ(grid_.Perform(1101, HandleOf(&rule)), 1);
    grid_.LoadLayoutGrid();
    grid_.SetColWidths(2, 90);
    EXPECT_FALSE(secret.Visible());
    const QTemporaryDir folder;
    QFile file(grid_.ExportToFile(folder.filePath(u"liste.txt"_s)));
    ASSERT_TRUE(file.open(QIODevice::ReadOnly));
    EXPECT_EQ(QString::fromUtf8(file.readAll()).remove(QChar(QChar::ByteOrderMark)), u"Başlık 1\r\nAyşe\r\n");
    rule.Visible = true;
    grid_.Perform(1101, HandleOf(&rule));
    EXPECT_TRUE(secret.Visible() && secret.VisibleForCustomization);
}

TEST_F(StrGrid2, DefinitionChangesReachMovedColumns) {
    AddColumns(3);
    // The reference stays with the column object when it moves; Column(3) names another one
    // afterwards.
    TcxGridColumn& moved = *grid_.View()->Column(3);
    moved.SetIndex(1);
    // After the move this is Başlık 1, definition 0. Its new width below must not make it visible
    // again.
    grid_.View()->Column(2)->SetVisible(false);  // as the user can do it
    TStrColumn2& third = *grid_.StrColumns()->Item(2);
    third.SetTitle(u"Ücret"_s);
    third.SetWidth(140);
    third.SetAlignment(TControl::taRightJustify);
    third.SetColor(clYellow);
    grid_.StrColumns()->Item(0)->SetWidth(99);
    grid_.StrColumns()->Add()->SetTitle(u"Yeni"_s);
    EXPECT_EQ(moved.Caption(), u"Ücret");
    EXPECT_EQ(moved.Width(), 140);
    EXPECT_EQ(moved.Alignment(), TControl::taRightJustify);
    EXPECT_EQ(grid_.View()->StyleOf(0, moved).Color, clYellow);
    EXPECT_FALSE(grid_.View()->Column(2)->Visible());
    EXPECT_EQ(grid_.View()->Column(0)->Caption(), u"");

    third.ZDSType = zdstTutar;
    third.ZDSVal[zdstTutar] = 2;
    moved.SetEditor(TcxGridColumn::edCalculator);
    // Column 1 is now the moved one, so its two decimals apply: 1250,5 is shown as 1.250,50, and
    // decimal type 1 then drops the last zero.
    grid_.SetTypedCell(1, 0, ftFloat, u"1250,5"_s);
    EXPECT_EQ(grid_.View()->DisplayText(0, moved), u"1.250,50");
    third.ZDSOndalikTipi = 1;
    EXPECT_EQ(grid_.View()->DisplayText(0, moved), u"1.250,5");
}

TEST_F(StrGrid2, RowReadsAndWritesCellsAsTextList) {
    AddColumns(3);
    // Each line fills one cell from column 0, which the empty first line leaves blank. The fifth
    // line finds no column among the four and is dropped.
    grid_.Rows(0).SetText(u"\r\n1001\r\nAyşe\r\nAyşe\r\nfazla"_s);
    for (const QString& text : {u""_s, u"1002"_s}) grid_.Rows(1).Add(text);
    EXPECT_EQ(grid_.ColCount(), 4);
    EXPECT_EQ(grid_.Cells(1, 1), u"1002");
    // Columns 2 and 3 both hold the name, and the last one counts.
    EXPECT_EQ(grid_.Rows(0).IndexOf(u"Ayşe"_s), 3);
    grid_.Rows(0).Clear();
    // Clearing a row that does not exist must not create it.
    grid_.Rows(7).Clear();
    EXPECT_EQ(grid_.Rows(0).IndexOf(u"Ayşe"_s), -1);
    EXPECT_EQ(grid_.RowCount(), 2);
}

TEST_F(StrGrid2, ColumnSearchFindsRowInCollapsedGroup) {
    AddColumns(2);
    grid_.Rows(0).SetText(u"\nMerkez\nAyşe"_s);
    grid_.Rows(1).SetText(u"\nİzmir\nİpek"_s);
    grid_.View()->Column(1)->SetGroupIndex(0);
    grid_.View()->FullCollapse();
    form_.Show();
    Settle();
    // The argument is a position in pixels. Grouping has taken column 1 out of the header, so the
    // names stand there.
    ASSERT_TRUE(grid_.ShowZelEdit(10));
    Type(u"İpek"_s);
    Press("Return");
    EXPECT_EQ(grid_.Row(), 1);
    EXPECT_TRUE(grid_.Focused());
    Press("Ctrl+C");
    EXPECT_EQ(Clipboard().AsText(), u"İpek");
}
