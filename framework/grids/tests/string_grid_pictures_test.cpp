/*
 * Fills two string grid classes with the same staff records and saves pictures of them with menus,
 * editors, filters and groups, along with exported files. AddGrid sets up the columns, and
 * ForEachCell reads the records and hands each value to a callback. ShowClassicGrid writes
 * finished texts, while ShowTypedGrid passes texts with a field type, so the view can sort, filter
 * and sum real values. Both show the form before they return, since popups and events need visible
 * widgets.
 */
#include <gtest/gtest.h>

#include <QApplication>
#include <QContextMenuEvent>
#include <QPainter>
#include <QWidget>

#include "framework/controls/zel_edit.h"
#include "framework/data/xquery.h"
#include "framework/database/sample_company.h"
#include "framework/grids/grid_texts.h"
#include "framework/grids/str_grid2.h"
#include "framework/grids/zel_comp_grid.h"
#include "platform/controls/form.h"
#include "platform/grids/cx_filter_dialog.h"
#include "platform/runtime/string_list.h"
#include "tests/support/company_session.h"
#include "tests/support/user.h"

// These tests save pictures to look at: build/pictures/str_grid*.png. The exported files beside them are for opening in
// a spreadsheet program.

namespace {

struct Column {
    QString title;
    QString field;
    int width;
    TFieldType type = ftString;
};
const std::vector<Column> Employees = {
    {u"Sicil No"_s, u"SICILNO"_s, 80},
    {u"Adı"_s, u"ADI"_s, 110},
    {u"Soyadı"_s, u"SOYADI"_s, 110},
    {u"Görevi"_s, u"GOREVI"_s, 190},
    {u"İşyeri"_s, u"ISYERI"_s, 70},
    {u"Giriş Tarihi"_s, u"GIRISTAR"_s, 100, ftDateTime},
    {u"Ücreti"_s, u"SICUCRETI"_s, 110, ftFloat},
};
// Grid column numbers, one above the index in Employees because of the side column: SICUCRETI has
// index 6, so Wage is 7.
enum { Name = 2, Job = 4, Workplace = 5, Wage = 7 };

// Makes Loaded callable, because this grid is built in code and ShowClassicGrid has to call it
// itself.
class ClassicGrid : public TZelCompGrid {
public:
    using TZelCompGrid::Loaded;
    using TZelCompGrid::TZelCompGrid;
};

class TypedGrid : public TStrGrid2 {
public:
    using TStrGrid2::SetTypedCell;
    using TStrGrid2::TStrGrid2;
};

class StringGridPictures : public testing::Test {
protected:
    StringGridPictures() {
        company_->SetZelvar_Modul(301);
        company_.Database.LogIn(u"01"_s, true);
        LocalizeGridTexts();
        form_->SetBounds(0, 0, 860, 480);
    }

    template <class Grid>
    Grid& AddGrid() {
        auto& grid = *new Grid(form_.get());
        grid.SetParent(form_.get());
        grid.SetAlign(TControl::alClient);
        grid.SetColCount(int(Employees.size()) + 1);
        for (const Column& column : Employees) {
            auto& added = *grid.StrColumns()->Add();
            added.SetTitle(column.title);
            added.SetWidth(column.width);
            if (column.type != ftFloat) continue;
            added.SetAlignment(TControl::taRightJustify);
            added.ZDSType = zdstTutar;
            added.ZDSVal = DefaultDecimals;
        }
        return grid;
    }

    // Calls write for each listed field of each SICIL row, sorted by workplace and staff number.
    // Columns count from 1 and records from 0.
    static void ForEachCell(const std::function<void(int col, int record, const Variant&)>& write) {
        TXQuery employees(nullptr);
        employees.SQL()->SetText(u"SELECT * FROM SICIL ORDER BY ISYERI, SICILNO"_s);
        employees.Open();
        employees.First();
        for (int record = 0; !employees.Eof(); employees.Next(), ++record)
            for (int col = 0; const Column& column : Employees)
                write(++col, record, employees.FieldByName(column.field)->Value());
    }

    ClassicGrid& ShowClassicGrid() {
        auto& grid = AddGrid<ClassicGrid>();
        grid.SetFixedColWidth(u">>>"_s);
        ForEachCell([&](int col, int record, const Variant& value) {
            // Makes room for the record before its cells are written; record 0 goes into row 1,
            // below the titles.
            grid.SetDataRowCount(record + 1);
            grid.SetZelCells(col, record + 1,
                             col == Wage ? grid.ColumnAt(col)->NumberText(value.ToDouble()) : value.ToText());
        });
        grid.Loaded();
        form_->Show();
        Settle();
        return grid;
    }

    TypedGrid& ShowTypedGrid() {
        auto& grid = AddGrid<TypedGrid>();
        // InitGrid2 also restores a stored layout, which would change the picture, so layouts are
        // off while it runs. They are on again afterwards to keep their item in the menu.
        grid.SaveLayoutEnable = false;
        grid.InitGrid2();
        grid.SaveLayoutEnable = true;
        ForEachCell([&](int col, int record, const Variant& value) {
            grid.SetTypedCell(col, record, Employees[size_t(col - 1)].type, value.ToText());
        });
        grid.View()->Column(Wage)->SetEditor(TcxGridColumn::edCalculator);
        // The part after the semicolon is for negative numbers; both parts show thousands and two
        // decimals.
        grid.View()->Column(Wage)->DisplayFormat = u"#,###,0.00;-#,###,0.00"_s;
        form_->Show();
        Settle();
        return grid;
    }

    static void OpenMenu(TControl& grid) {
        // The menu event has to reach the child widget that draws the cells, so that is looked up
        // at a point well inside the grid.
        QWidget* const cells = grid.Widget()->childAt(300, 150);
        QContextMenuEvent event(QContextMenuEvent::Mouse, {300, 120}, cells->mapToGlobal(QPoint(300, 120)));
        QCoreApplication::sendEvent(cells, &event);
        Settle();
    }

    // Menus and drop-down lists are separate windows, so they are drawn over the picture of the form.
    void KeepPictureWithPopup(const QString& name) {
        QWidget* const popup = QApplication::activePopupWidget();
        // A failure here leaves only this function, and the calling test goes on.
        ASSERT_TRUE(popup);
        QPixmap picture = form_->Widget()->grab();
        // The painter is a temporary that ends with this statement, so the drawing is finished
        // before the picture is saved.
        QPainter(&picture).drawPixmap(form_->Widget()->mapFromGlobal(popup->pos()), popup->grab());
        picture.save(u"build/pictures/%1.png"_s.arg(name));
        // Closed here so that the next call finds the next popup and not this one.
        popup->close();
        Settle();
    }

    CompanySession<> company_{CreateSampleCompany};
    std::unique_ptr<TForm> form_{CreateComponent<TForm>()};
};

}  // namespace

TEST_F(StringGridPictures, ClassicGridWithMenuAndEditor) {
    auto& grid = ShowClassicGrid();
    grid.SetRowColor(5, TStrGrid::cpEnable);
    grid.MoveTo(Name, 3);
    KeepPicture(*form_, "str_grid");
    OpenMenu(grid);
    KeepPictureWithPopup(u"str_grid_menu"_s);

    auto* editor = new TZelEdit(form_.get());
    // Hidden before it gets its parent, so it does not appear on the form until the grid puts it
    // into a cell.
    editor->SetVisible(false);
    editor->SetParent(form_.get());
    // Offers the same editor for whatever cell the grid asks about.
    grid.OnFindControl = [=](TObject*, int, TWinControl*& control) { control = editor; };
    grid.MoveTo(Job, 3);
    grid.MakeCellReadyToUse(Job, 3);
    Settle();
    KeepPicture(*form_, "str_grid_editor");
}

TEST_F(StringGridPictures, TypedGridWithMenusAndFilter) {
    auto& grid = ShowTypedGrid();
    TcxGridTableView& view = *grid.View();
    ASSERT_GT(grid.RowCount(), 10);
    view.Column(Name)->SetSortOrder(TcxGridColumn::soAscending);
    grid.SelectAndFocusCell(2, Name);
    KeepPicture(*form_, "str_grid2");
    OpenMenu(grid);
    KeepPictureWithPopup(u"str_grid2_menu"_s);
    // A click in the top left corner, over the side column, opens the list of columns.
    ClickAt(grid, 8, 10);
    KeepPictureWithPopup(u"str_grid2_columns"_s);

    grid.ToggleFilterRow(nullptr);
    view.Column(Name)->SetFilterText(u"e"_s);
    // The text is in Turkish notation, so this keeps wages from twenty thousand up.
    view.Column(Wage)->SetFilter({.Conditions = {{TcxCondition::GreaterEqual, u"20.000"_s}}});
    Settle();
    KeepPicture(*form_, "str_grid2_filtered");
    Answers answers;
    // Set up before Ask, which opens the dialog and hands it to this function.
    answers.Form([](TForm& dialog) { KeepPicture(dialog, "str_grid2_conditions"); });
    TcxFilterDialog::Ask(*view.Column(Wage));
    view.ClearFilter();
    // The dialog had the focus; the form must be active again for Alt+Down to reach the grid.
    form_->Widget()->activateWindow();
    Settle();
    grid.SelectAndFocusCell(2, Job);
    Press("Alt+Down");
    KeepPictureWithPopup(u"str_grid2_values"_s);
}

TEST_F(StringGridPictures, TypedGridGroupedAndExported) {
    auto& grid = ShowTypedGrid();
    TcxGridTableView& view = *grid.View();
    form_->SetHeight(560);
    grid.SetGrouping(nullptr);
    // The records come sorted by workplace and are now grouped by it, with a count and a wage
    // total as summaries.
    view.Column(Workplace)->SetGroupIndex(0);
    view.Column(1)->SetSummaryKind(TcxGridColumn::skCount);
    view.Column(Wage)->SetSummaryKind(TcxGridColumn::skSum);
    view.SetFooter(true);
    grid.ApplyBestFitColumns(true);
    Settle();
    KeepPicture(*form_, "str_grid2_grouped");
    ExportGridToXlsx(view, u"build/pictures/str_grid2.xlsx"_s);
    ExportGridToHtml(view, u"build/pictures/str_grid2.html"_s);
    // ExportToFile returns an empty name when it could not write the file.
    EXPECT_FALSE(grid.ExportToFile(u"build/pictures/str_grid2.txt"_s).isEmpty());
}
