/*
 * Tests the grid's view through its methods, without mouse or keyboard, from sorting and filtering
 * to layouts, exports and custom data sources. Each test starts with a fresh fixture whose records
 * 0 to 3 are Şule, ali, Çiğdem and IŞIK. Shown() turns the rows into one line of names, group
 * titles and sums, so a single comparison covers both content and order. Record numbers are apart
 * from row numbers: sorting and grouping reorder the rows, while inserting and deleting renumber
 * the records.
 */
#include <QFile>
#include <QProcess>
#include <QTemporaryDir>

#include "platform/grids/cx_data_source.h"
#include "platform/grids/tests/staff_view.h"
#include "platform/runtime/exceptions.h"
#include "platform/runtime/number_text.h"
#include "tests/support/user.h"

TEST_F(CxGrid, SortsGroupsAndFiltersRows) {
    EXPECT_EQ(Shown(), u"Şule ali Çiğdem IŞIK");
    view_.Column(1)->SetSortOrder(TcxGridColumn::soAscending);
    EXPECT_EQ(Shown(), u"ali Çiğdem IŞIK Şule") << "as people sort in Turkish";
    view_.Column(1)->SetSortOrder(TcxGridColumn::soNone);
    // The wages in descending order are 33000, 1250.5, 900 and -5. This order stays in force below
    // and also orders the records inside each group.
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
    // The first focus counts as one move. Afterwards only the number of the record changes:
    // inserting at 0 makes it 1, and deleting that new record makes it 0 again.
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
    // The text is no number, so SetValue returns false and the old value stays.
    EXPECT_FALSE(view_.SetValue(0, 3, u"çok"_s));
    EXPECT_EQ(view_.Value(0, 3), Variant(1250.5));
}

TEST_F(CxGrid, RestoresStoredLayout) {
    // Column() counts by current position. After this line Column(0) is AD and Column(1) is NO,
    // and the calls below must be read that way.
    view_.Column(1)->SetIndex(0);
    view_.Column(0)->SetWidth(173);
    view_.Column(2)->SetVisible(false);
    view_.Column(3)->SetSortOrder(TcxGridColumn::soDescending);
    // All four numbers contain 00, so this filter hides no row. Only IsFiltered() and the stored
    // text can tell that it came back.
    view_.Column(1)->SetFilterText(u"00"_s);
    const QString layout = view_.StoreLayout();
    const QString shown = Shown();
    EXPECT_EQ(view_.Column(0)->Caption(), u"Adı");

    // The order is now NO, SUBE, UCRET, AD, GIRIS, so Column(2) on the next line is the sorted
    // UCRET.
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
    // Storing again must give the same text, which also covers the sort order, not checked by
    // itself.
    EXPECT_EQ(view_.StoreLayout(), layout);

    view_.CreateColumn();
    EXPECT_FALSE(view_.RestoreLayout(layout)) << "it has another number of columns";
    EXPECT_FALSE(view_.RestoreLayout(u"no layout"_s));
}

TEST_F(CxGrid, ExportsToTextXlsxAndHtml) {
    const QTemporaryDir folder;
    view_.Column(2)->SetGroupIndex(0);
    // Closed groups must still be written in full: the expected text has all four records although
    // only two titles are shown.
    view_.FullCollapse();
    ExportGridToText(view_, folder.filePath(u"a.txt"_s));
    QFile text(folder.filePath(u"a.txt"_s));
    ASSERT_TRUE(text.open(QIODevice::ReadOnly));
    // The byte order mark is taken out first, so the comparison holds with or without it.
    EXPECT_EQ(QString::fromUtf8(text.readAll()).remove(QChar(QChar::ByteOrderMark)),
              u"Sicil No\tAdı\tŞube\tÜcreti\tGiriş\r\nŞube: İzmir\r\n0012\tali\tİzmir\t900,00\t15.03.2024\r\n"
              u"0001\tIŞIK\tİzmir\t-5,00\t15.03.2024\r\nŞube: Merkez\r\n0007\tŞule\tMerkez\t1.250,50\t15.03.2024\r\n"
              u"0009\tÇiğdem\tMerkez\t33.000,00\t15.03.2024\r\n");

    view_.Column(2)->SetGroupIndex(-1);
    ExportGridToXlsx(view_, folder.filePath(u"a.xlsx"_s));
    // An xlsx file is a zip archive, and unzip -p writes the sheet's XML to standard output.
    // Without an unzip program the process can't start and waitForFinished() returns false.
    QProcess unzip;
    unzip.start(u"unzip"_s, {u"-p"_s, folder.filePath(u"a.xlsx"_s), u"xl/worksheets/sheet1.xml"_s});
    ASSERT_TRUE(unzip.waitForFinished());
    const QString sheet = QString::fromUtf8(unzip.readAllStandardOutput());
    EXPECT_TRUE(sheet.contains(u"<v>1250.5</v>")) << "a number";
    // 45366 is the day number of 15.03.2024, just as the fixture stores it.
    EXPECT_TRUE(sheet.contains(u"<v>45366</v>")) << "a date";
    EXPECT_TRUE(sheet.contains(u"<t>0007</t>")) << "a code keeps its zeros";
    EXPECT_TRUE(sheet.contains(u"Çiğdem"));

    ExportGridToHtml(view_, folder.filePath(u"a.html"_s));
    QFile html(folder.filePath(u"a.html"_s));
    ASSERT_TRUE(html.open(QIODevice::ReadOnly));
    const QString page = QString::fromUtf8(html.readAll());
    EXPECT_TRUE(page.contains(uR"(<td sdval="1250.5" sdnum="1033;1055;#.##0,00">1.250,50</td>)"));
    EXPECT_TRUE(page.contains(uR"(<td sdval="45366" sdnum="1033;1055;dd.mm.yyyy">15.03.2024</td>)"));
    EXPECT_TRUE(page.contains(uR"(sdnum="1033;1033;@">0007</td>)"));
    // The list needs one common type, so the three exports must keep the same signature.
    for (const auto write : {ExportGridToText, ExportGridToXlsx, ExportGridToHtml})
        EXPECT_THROW(write(view_, u"/no/such/folder/a"_s), EStreamError);
}

TEST_F(CxGrid, SummarizesGroupsAndFilteredRows) {
    TcxGridColumn& wage = Column(u"UCRET");
    // This branch joins the group of Merkez in spite of its capitals and trailing blank. A group
    // takes its title from its first record, which is why the title turns into this spelling once
    // Şule is deleted.
    Add(u"0013"_s, u"Can"_s, u"MERKEZ "_s, 0.25);
    Add(u"0014"_s, u"Efe"_s, u"Merkez"_s, 0);
    // Replaces the 0 of Efe by null. The count still includes the record and gives 6, while the
    // average divides 35145.75 by the five wages present, which gives 7029.15.
    view_.SetValue(5, 3, Variant::Null());
    const std::pair<TcxGridColumn::TSummaryKind, const char16_t*> kinds[] = {{TcxGridColumn::skMin, u"-5,00"},
                                                                             {TcxGridColumn::skMax, u"33.000,00"},
                                                                             {TcxGridColumn::skCount, u"6"},
                                                                             {TcxGridColumn::skAverage, u"7.029,15"},
                                                                             {TcxGridColumn::skSum, u"35.145,75"}};
    for (const auto& [kind, text] : kinds) {
        wage.SetSummaryKind(kind);
        EXPECT_EQ(wage.TextOfSummary(view_.FooterValue(wage)), text);
    }
    view_.SetGroupFooters(true);
    Column(u"SUBE").SetGroupIndex(0);
    EXPECT_EQ(Shown(), u"[Şube: İzmir] ali IŞIK =895,00 [Şube: Merkez] Şule Çiğdem Can Efe =34.250,75");
    // New values must reach the sums and the groups at once. With Çiğdem moved over, İzmir has
    // 1000 + 33000 - 5 = 33995, and Merkez keeps 1250.5 + 0.25 = 1250.75.
    view_.SetValue(1, 3, 1000);
    view_.SetValue(2, 2, u"İzmir"_s);
    EXPECT_EQ(Shown(), u"[Şube: İzmir] ali Çiğdem IŞIK =33.995,00 [Şube: Merkez] Şule Can Efe =1.250,75");
    view_.ToggleGroup(0);
    view_.DeleteRecord(0);
    EXPECT_EQ(Shown(), u"[Şube: İzmir] [Şube: MERKEZ ] Can Efe =0,25") << "a closed group has no footer";
    // Only ali and Çiğdem contain i, so the footer adds 1000 and 33000, even while their group is
    // closed.
    Column(u"AD").SetFilterText(u"i"_s);
    EXPECT_EQ(view_.FooterValue(wage), Variant(34000.0));
    view_.FullExpand();
    // With two levels each inner group has its own footer, and the footer of İzmir follows after
    // the last of them.
    Column(u"AD").SetGroupIndex(1);
    EXPECT_EQ(Shown(), u"[Şube: İzmir] [Adı: ali] ali =1.000,00 [Adı: Çiğdem] Çiğdem =33.000,00 =34.000,00");
}

TEST_F(CxGrid, FormatsNumbersByTheirMask) {
    TcxGridColumn& wage = Column(u"UCRET");
    for (const QString& mask :
         {u"#,###,0.00;-#,###,0.00"_s, u",0.0000"_s, u"#,###,0"_s, u",0.00;(,0.00)"_s, u"0.0#"_s}) {
        wage.DisplayFormat = mask;
        // The values pick the edge cases: zero, a negative number that rounds to zero at two
        // decimals, a 5 in the last place, and a number long enough for thousands separators.
        for (const double value : {0.0, -0.001, 0.5, 2.345, -1234567.895})
            EXPECT_EQ(wage.TextOf(value), FormatFloat(mask, value)) << mask.toStdString();
    }
}

TEST_F(CxGrid, FiltersByConditions) {
    using enum TcxCondition::TOperator;
    // Day 45367.5 is noon on 16.03.2024, and Equal has to find it by the date alone. The null date
    // set next must match Blank but not Less.
    view_.SetValue(1, 4, Variant::Date(45367.5));
    view_.SetValue(3, 4, Variant::Null());
    // Conditions read numbers in Turkish notation, so 33.000 is thirty-three thousand. The text
    // 1250 finds Şule although the cell shows 1.250,50. Less than D includes Çiğdem, because Ç
    // comes before D.
    const std::tuple<QStringView, TcxColumnFilter, const char16_t*> cases[] = {
        {u"UCRET", {.Text = u"1250"_s}, u"Şule"},
        {u"UCRET", {.Conditions = {{Greater, u"900"_s}, {LessEqual, u"33.000"_s}}}, u"Şule Çiğdem"},
        {u"UCRET", {.Conditions = {{Less, u"0"_s}, {Equal, u"1250,5"_s}}, .AnyCondition = true}, u"Şule IŞIK"},
        {u"GIRIS", {.Conditions = {{Equal, u"16.03.2024"_s}}}, u"ali"},
        {u"GIRIS", {.Conditions = {{Less, u"01.01.2025"_s}}}, u"Şule ali Çiğdem"},
        {u"GIRIS", {.Conditions = {{Blank}}}, u"IŞIK"},
        {u"GIRIS", {.Values = {u""_s, u"15.03.2024"_s}}, u"Şule Çiğdem IŞIK"},
        {u"AD", {.Conditions = {{Like, u"_İ%M"_s}}}, u"Çiğdem"},
        {u"AD", {.Conditions = {{NotLike, u"%l%"_s}}}, u"Çiğdem IŞIK"},
        {u"AD", {.Conditions = {{BeginsWith, u"ı"_s}}}, u"IŞIK"},
        {u"AD", {.Conditions = {{Less, u"D"_s}}}, u"ali Çiğdem"},
    };
    for (const auto& [field, filter, shown] : cases) {
        Column(field).SetFilter(filter);
        EXPECT_EQ(Shown(), shown) << filter.Description().toStdString();
        const QString layout = view_.StoreLayout();
        // Cleared before restoring, so that the equality below can't come from the filter that was
        // already set.
        view_.ClearFilter();
        ASSERT_TRUE(view_.RestoreLayout(layout));
        EXPECT_EQ(Column(field).Filter(), filter);
        view_.ClearFilter();
    }
    // The find text isn't tied to the AD column: izm occurs in the branch of ali and IŞIK. Once
    // case counts, it no longer matches the capital in İzmir.
    view_.SetFindText(u"izm"_s);
    EXPECT_EQ(Shown(), u"ali IŞIK");
    view_.SetFilterCaseInsensitive(false);
    EXPECT_EQ(Shown(), u"");
}

TEST_F(CxGrid, KeepsFocusWhenOtherRecordsAreAddedOrDeleted) {
    Column(u"SUBE").SetGroupIndex(0);
    view_.FocusRecord(2);
    {
        // Lives until the end of the block, so the checks see the view after all three changes.
        // Çiğdem goes from record 2 to 1 by the deletion and then to 3 by the two insertions.
        const ViewUpdate update(view_);
        view_.DeleteRecord(1);
        view_.InsertRecord(0);
        view_.InsertRecord(0);
    }
    EXPECT_EQ(view_.Value(view_.FocusedRecord(), 1), Variant(u"Çiğdem"_s));
    EXPECT_EQ(view_.SelectedRecords(), std::vector{3});
    int moves = 0;
    view_.OnFocusedRecordChanged = [&](TObject*) { ++moves; };
    // Hides the focused Çiğdem. The focus then rests on no record, given as -1, and that counts as
    // one move.
    Column(u"AD").SetFilterText(u"şule"_s);
    EXPECT_EQ(view_.FocusedRecord(), -1);
    EXPECT_EQ(moves, 1);
}

TEST_F(CxGrid, RefusesDamagedLayoutWithoutChanges) {
    Column(u"NO").SetWidth(173);
    Column(u"NO").SetVisible(false);
    const QString layout = view_.StoreLayout();
    Column(u"NO").SetVisible(true);
    Column(u"NO").SetWidth(50);
    const QString before = view_.StoreLayout();
    // The texts are cut off, have a number in place of a name or a column, carry a sort value of
    // 9, or name fields that the view doesn't have. A partly applied layout would show in NO,
    // which is hidden and 173 wide in the layout but visible and 50 wide now.
    for (const QString& damaged :
         {layout.left(60), QString(layout).replace(u"\"GIRIS\""_s, u"7"_s), u"{\"columns\":[1,2,3,4,5]}"_s,
          QString(layout).replace(u"\"GIRIS\""_s, u"\"GIRIS\",\"sort\":9"_s),
          QString(layout).replace(u"\"name\":\""_s, u"\"name\":\"X"_s)}) {
        EXPECT_FALSE(view_.RestoreLayout(damaged)) << damaged.toStdString();
        EXPECT_EQ(view_.StoreLayout(), before);
    }
    ASSERT_TRUE(view_.RestoreLayout(layout));
    EXPECT_EQ(Column(u"NO").Width(), 173) << "a hidden column keeps its width";
}

TEST_F(CxGrid, ExportsUntitledColumnsAndAllFooters) {
    // The heading line still begins with a tab, so the wage heading stays above its values.
    Column(u"AD").SetCaption({});
    for (const QStringView field : {u"NO", u"SUBE", u"GIRIS"}) Column(field).SetVisible(false);
    Column(u"SUBE").SetGroupIndex(0);
    Column(u"UCRET").SetSummaryKind(TcxGridColumn::skSum);
    view_.SetGroupFooters(true);
    view_.SetFooter(true);
    // The export puts this value in quotes, doubles the quote inside, and writes one blank for the
    // tab and one for the line break. The record thus stays on one line with two fields.
    view_.SetValue(0, 1, u"\"Şule\tA\r\nB"_s);
    // The closed group is still exported with its records and its footer of 895. The last line of
    // the file is the footer of the whole view: 895 + 34250.5 = 35145.5.
    view_.ToggleGroup(0);
    const QTemporaryDir folder;
    QFile text(folder.filePath(u"a.txt"_s));
    ExportGridToText(view_, text.fileName());
    ASSERT_TRUE(text.open(QIODevice::ReadOnly));
    EXPECT_EQ(QString::fromUtf8(text.readAll()).remove(QChar(QChar::ByteOrderMark)),
              u"\tÜcreti\r\nŞube: İzmir\r\nali\t900,00\r\nIŞIK\t-5,00\r\n\t895,00\r\nŞube: Merkez\r\n"
              u"\"\"\"Şule A B\"\t1.250,50\r\nÇiğdem\t33.000,00\r\n\t34.250,50\r\n\t35.145,50\r\n");
}

TEST_F(CxGrid, DetailViewShowsRecordsOfFocusedMasterRecord) {
    TcxGridTableView& detail = *grid_.AddDetailView();
    detail.BindFields({{u"KISI"_s, ftString}, {u"AD"_s, ftString}});
    detail.CreateColumn()->SetFieldName(u"AD"_s);
    detail.Column(0)->SetCaption(u"Yakını"_s);
    // The two key settings link the views: NO of the focused record is compared with KISI. Record
    // 0 has 0007 and finds Can; record 1 has 0012 and finds Ece and Efe.
    view_.KeyFieldNames = u"NO"_s;
    detail.DetailKeyFieldNames = u"KISI"_s;
    for (const auto& [person, name] : {std::pair(u"0012"_s, u"Ece"_s), {u"0007"_s, u"Can"_s}, {u"0012"_s, u"Efe"_s}})
        detail.AppendRecords(1, [&](std::vector<Variant>& record) {
            record = {person, name};
            return true;
        });
    // Without a focused master record the detail view shows no rows, although it holds three
    // records.
    EXPECT_EQ(detail.RowCount(), 0);
    view_.FocusRecord(0);
    EXPECT_EQ(detail.Rows().Records(), std::vector{1});
    view_.FocusRecord(1);
    EXPECT_EQ(detail.Rows().Records(), (std::vector{0, 2}));
    form_.Show();
    Settle();
    KeepPicture(form_, "grid_detail");
}

TEST_F(CxGrid, ShowsValuesAsDataSourceStoresThem) {
    // May store something else than the view asks for: SetValue trims the text, and DeleteRecord
    // leaves Müdür in place. Record numbers index the list directly, so they must lie within it.
    // The column is ignored, so each column gives the same name.
    struct Names : TcxCustomDataSource {
        QStringList names{u"Şule"_s, u"Ali"_s, u"Müdür"_s};
        int GetRecordCount() const override { return int(names.size()); }
        Variant GetValue(int record, const TcxGridColumn&) const override { return names[record]; }
        void SetValue(int record, const TcxGridColumn&, const Variant& value) override {
            names[record] = value.ToText().trimmed();
        }
        void InsertRecord(int at) override { names.insert(at, u"Yeni"_s); }
        void DeleteRecord(int record) override {
            if (names[record] != u"Müdür") names.removeAt(record);
        }
    } source;
    Column(u"AD").SetSortOrder(TcxGridColumn::soAscending);
    view_.SetCustomDataSource(&source);
    view_.FocusRecord(1);
    // The list becomes Yeni, Şule, Ali, Müdür, so the focused Ali moves from 1 to 2. Then Ayşe
    // takes the place of Şule, without the blanks.
    view_.InsertRecord(0);
    view_.SetValue(1, 1, u" Ayşe "_s);
    EXPECT_EQ(Shown(), u"Ali Ayşe Müdür Yeni");
    EXPECT_EQ(view_.FocusedRecord(), 2);
    // Record 3 is Müdür, which the source keeps. Record 0 is Yeni, which goes.
    view_.DeleteRecord(3);
    view_.DeleteRecord(0);
    EXPECT_EQ(Shown(), u"Ali Ayşe Müdür");
    // This change bypasses the view, so DataChanged() has to tell it to read the source again.
    source.names = {u"Can"_s};
    view_.DataChanged();
    EXPECT_EQ(Shown(), u"Can");
}

// Has no expectations of its own. It combines the group box, the filter row, a group, a sorted
// column and fitted widths so that one picture shows them together.
TEST_F(CxGrid, SavesPictureForInspection) {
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
