#include "platform/grids/cx_grid.h"

#include <gtest/gtest.h>

#include <QFile>
#include <QProcess>
#include <QTemporaryDir>

#include "platform/controls/form.h"
#include "platform/runtime/exceptions.h"
#include "tests/support/printers.h"
#include "tests/support/user.h"

namespace {

class CxGrid : public testing::Test {
protected:
    CxGrid() {
        grid_.SetParent(&form_);
        grid_.SetAlign(TControl::alClient);
        form_.SetBounds(0, 0, 640, 320);
        view_.SetFilterCaseInsensitive(true);
        view_.BindFields({{u"NO"_s, ftString},
                          {u"AD"_s, ftString},
                          {u"SUBE"_s, ftString},
                          {u"UCRET"_s, ftFloat},
                          {u"GIRIS"_s, ftDateTime}});
        const std::pair<const char16_t*, const char16_t*> columns[] = {
            {u"NO", u"Sicil No"}, {u"AD", u"Adı"}, {u"SUBE", u"Şube"}, {u"UCRET", u"Ücreti"}, {u"GIRIS", u"Giriş"}};
        for (const auto& [field, caption] : columns) {
            TcxGridColumn& column = *view_.CreateColumn();
            column.SetFieldName(QString::fromUtf16(field));
            column.SetCaption(QString::fromUtf16(caption));
        }
        view_.Column(3)->DisplayFormat = u"#,###,0.00;-#,###,0.00"_s;
        view_.Column(3)->SetAlignment(TControl::taRightJustify);
        Add(u"0007"_s, u"Şule"_s, u"Merkez"_s, 1250.5);
        Add(u"0012"_s, u"ali"_s, u"İzmir"_s, 900);
        Add(u"0009"_s, u"Çiğdem"_s, u"Merkez"_s, 33000);
        Add(u"0001"_s, u"IŞIK"_s, u"İzmir"_s, -5);
    }
    void Add(const QString& no, const QString& name, const QString& branch, double wage) {
        view_.AppendRecords(1, [&](std::vector<Variant>& record) {
            record = {no, name, branch, wage, Variant::Date(45366)};
            return true;
        });
    }
    QString Shown() const {
        QStringList rows;
        for (int row = 0; row < view_.RowCount(); ++row) {
            const int record = view_.RecordAt(row);
            rows.append(record < 0 ? u'[' + view_.Rows().GroupAt(row)->text + u']' : view_.Value(record, 1).ToText());
        }
        return rows.join(u' ');
    }

    TForm form_;
    TcxGrid grid_{&form_};
    TcxGridTableView& view_ = *grid_.View();
};

}  // namespace

TEST_F(CxGrid, SortsGroupsAndFiltersWhatItShows) {
    EXPECT_EQ(Shown(), u"Şule ali Çiğdem IŞIK");
    view_.Column(1)->SetSortOrder(TcxGridColumn::soAscending);
    EXPECT_EQ(Shown(), u"ali Çiğdem IŞIK Şule") << "as people sort in Turkish";
    view_.Column(1)->SetSortOrder(TcxGridColumn::soNone);
    view_.Column(3)->SetSortOrder(TcxGridColumn::soDescending);
    EXPECT_EQ(Shown(), u"Çiğdem Şule ali IŞIK");
    view_.Column(1)->SetFilterText(u"ı"_s);
    EXPECT_EQ(Shown(), u"IŞIK");
    view_.Column(1)->SetFilterText(u"i"_s);
    EXPECT_EQ(Shown(), u"Çiğdem ali");
    view_.ClearFilter();
    view_.Column(2)->SetGroupIndex(0);
    EXPECT_EQ(Shown(), u"[Şube: İzmir] ali IŞIK [Şube: Merkez] Çiğdem Şule");
    view_.ToggleGroup(0);
    EXPECT_EQ(Shown(), u"[Şube: İzmir] [Şube: Merkez] Çiğdem Şule");
    view_.FullCollapse();
    EXPECT_EQ(Shown(), u"[Şube: İzmir] [Şube: Merkez]");
}

TEST_F(CxGrid, KeepsFocusAndSelectionWhileRowsChange) {
    int moves = 0;
    view_.OnFocusedRecordChanged = [&](TObject*) { ++moves; };
    view_.FocusRecord(0);
    EXPECT_EQ(moves, 1);
    view_.Column(1)->SetSortOrder(TcxGridColumn::soAscending);
    EXPECT_EQ(view_.FocusedRecord(), 0);
    EXPECT_EQ(view_.SelectedRecords(), std::vector{0});
    view_.InsertRecord(0);
    EXPECT_EQ(view_.FocusedRecord(), 1);
    view_.SetValue(0, 1, u"Yeni"_s);
    EXPECT_EQ(view_.Value(0, 1), Variant(u"Yeni"_s));
    view_.DeleteRecord(0);
    EXPECT_EQ(view_.FocusedRecord(), 0);
    EXPECT_EQ(view_.RowCount(), 4);
    EXPECT_EQ(moves, 1) << "it is the same record all the time";
    view_.Column(3)->ValueType = ftFloat;
    EXPECT_FALSE(view_.SetValue(0, 3, u"çok"_s));
    EXPECT_EQ(view_.Value(0, 3), Variant(1250.5));
}

TEST_F(CxGrid, IsArrangedAsTheUserLeftIt) {
    view_.Column(1)->SetIndex(0);
    view_.Column(0)->SetWidth(173);
    view_.Column(2)->SetVisible(false);
    view_.Column(3)->SetSortOrder(TcxGridColumn::soDescending);
    view_.Column(1)->SetFilterText(u"00"_s);
    const QString layout = view_.StoreLayout();
    const QString shown = Shown();
    EXPECT_EQ(view_.Column(0)->Caption(), u"Adı");

    view_.Column(0)->SetIndex(3);
    view_.Column(2)->SetSortOrder(TcxGridColumn::soNone);
    for (TcxGridColumn* column : view_.Columns()) column->SetVisible(true);
    view_.ClearFilter();
    ASSERT_TRUE(view_.RestoreLayout(layout));
    EXPECT_EQ(view_.Column(0)->Caption(), u"Adı");
    EXPECT_EQ(view_.Column(0)->Width(), 173);
    EXPECT_FALSE(view_.Column(2)->Visible());
    EXPECT_EQ(view_.Value(0, 0), Variant(u"Şule"_s)) << "values move with their column";
    EXPECT_TRUE(view_.IsFiltered());
    EXPECT_EQ(view_.StoreLayout(), layout);

    view_.CreateColumn();
    EXPECT_FALSE(view_.RestoreLayout(layout)) << "it has another number of columns";
    EXPECT_FALSE(view_.RestoreLayout(u"no layout"_s));
}

TEST_F(CxGrid, WritesFilesThatOtherProgramsRead) {
    const QTemporaryDir folder;
    view_.Column(2)->SetGroupIndex(0);
    view_.FullCollapse();
    ExportGridToText(view_, folder.filePath(u"a.txt"_s));
    QFile text(folder.filePath(u"a.txt"_s));
    ASSERT_TRUE(text.open(QIODevice::ReadOnly));
    EXPECT_EQ(QString::fromUtf8(text.readAll()).remove(QChar(QChar::ByteOrderMark)),
              u"Sicil No\tAdı\tŞube\tÜcreti\tGiriş\r\nŞube: İzmir\r\n0012\tali\tİzmir\t900,00\t15.03.2024\r\n"
              u"0001\tIŞIK\tİzmir\t-5,00\t15.03.2024\r\nŞube: Merkez\r\n0007\tŞule\tMerkez\t1.250,50\t15.03.2024\r\n"
              u"0009\tÇiğdem\tMerkez\t33.000,00\t15.03.2024\r\n");

    view_.Column(2)->SetGroupIndex(-1);
    ExportGridToXlsx(view_, folder.filePath(u"a.xlsx"_s));
    QProcess unzip;
    unzip.start(u"unzip"_s, {u"-p"_s, folder.filePath(u"a.xlsx"_s), u"xl/worksheets/sheet1.xml"_s});
    ASSERT_TRUE(unzip.waitForFinished());
    const QString sheet = QString::fromUtf8(unzip.readAllStandardOutput());
    EXPECT_TRUE(sheet.contains(u"<v>1250.5</v>")) << "a number";
    EXPECT_TRUE(sheet.contains(u"<v>45366</v>")) << "a date";
    EXPECT_TRUE(sheet.contains(u"<t>0007</t>")) << "a code keeps its zeros";
    EXPECT_TRUE(sheet.contains(u"Çiğdem"));

    ExportGridToHtml(view_, folder.filePath(u"a.html"_s));
    QFile html(folder.filePath(u"a.html"_s));
    ASSERT_TRUE(html.open(QIODevice::ReadOnly));
    EXPECT_TRUE(
        QString::fromUtf8(html.readAll()).contains(uR"(<td sdval="1250.5" sdnum="1033;1033;#,##0.00">1.250,50</td>)"));
    for (const auto write : {ExportGridToText, ExportGridToXlsx, ExportGridToHtml})
        EXPECT_THROW(write(view_, u"/no/such/folder/a"_s, ExportedGroups::Expanded), EStreamError);
}

TEST_F(CxGrid, Picture) {
    form_.Show();
    view_.SetGroupByBox(true);
    view_.SetFilterRow(true);
    view_.Column(2)->SetGroupIndex(0);
    view_.Column(1)->SetSortOrder(TcxGridColumn::soAscending);
    view_.ApplyBestFit();
    view_.FocusRecord(0);
    Settle();
    KeepPicture(form_, "grid_view");
}
