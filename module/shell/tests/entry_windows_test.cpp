// Tests that every entry window must pass. A window is included as soon as it is in the program table and its class is
// registered. It is opened on the sample company, and the database is compared before and after.

#include <gmock/gmock.h>

#include <QRegularExpression>
#include <QWidget>
#include <numeric>

#include "framework/controls/key_edit.h"
#include "framework/controls/rehber_btn.h"
#include "framework/data/sql.h"
#include "framework/data/xquery.h"
#include "framework/data/zel_com_query.h"
#include "framework/database/sample_company.h"
#include "framework/forms/basis_zel_form.h"
#include "framework/forms/nav_button.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/custom_prm.h"
#include "framework/foundation/sql_text.h"
#include "framework/grids/zelvar_grid.h"
#include "module/shell/tests/window_clerk.h"
#include "platform/controls/standard.h"
#include "platform/data_controls/data_bound.h"
#include "tests/support/payroll_desktop.h"

using testing::IsEmpty;

namespace {

// Exceptions for single windows. Most windows need none.
struct Peculiarity {
    // Programs are numbered from 1 in the table below, so 0 stands for a window without an entry.
    int program = 0;
    // Several names are separated by spaces, here and in shortColumns.
    const char* calculatedTables = "";  // tables in which the window stores what it calculates for the shown record
    const char* shortColumns = "";      // columns whose fields allow fewer letters on purpose
    const char* setupStatement = "";    // gives the sample company something to show in the window
    const char* setting = "";           // a payroll setting to be enabled
    // Tabs separate the fields: "1\t2025" types 1 into the first field and 2025 into the next.
    const char* firstInput = "";        // what must be typed into the first fields before the window shows anything
};
// Many of the statements insert two rows, since some tests need a second one: saving pages down to
// the next record, and deleting skips a list with fewer than two rows. A window that isn't named
// here is tested with empty defaults.
constexpr Peculiarity Peculiarities[] = {
    {.program = 6, .setupStatement = "INSERT INTO PERKOD3 VALUES ('A', 'BİR', 1), ('B', 'İKİ', 1)"},
    {.program = 7, .setupStatement = "INSERT INTO PERKOD4 VALUES ('A', 'BİR', 1), ('B', 'İKİ', 1)"},
    {.program = 8, .setupStatement = "INSERT INTO PERKOD5 VALUES ('A', 'BİR', 1), ('B', 'İKİ', 1)"},
    {.program = 1, .shortColumns = "YEDEK2"},  // encryption makes the value longer
    {.program = 10, .shortColumns = "S_YEDEK1"},
    {.program = 12,
     .setupStatement =
         "INSERT INTO PDKSDEVIR VALUES ('01',4,0,'P','D',1,5,0,'F',NULL), ('01',1,5,'P','D',10,7,2,'F',NULL)"},
    {.program = 201,
     .setupStatement = "INSERT INTO TBLHARCTRA VALUES ('01','1008','2019-01-07','2019-01-08',2,'TR','BURSA',100,'H')",
     .firstInput = "1008"},
    {.program = 210,
     .setupStatement =
         "INSERT INTO TBLGUNDEVAM VALUES ('01','1001','GENEL',1,5,'99999999','2025-01-06',2025,1,1,2,NULL), "
         "('01','1002','GENEL',1,5,'99999999','2025-01-06',2025,1,1,3,NULL)"},
    {.program = 22, .shortColumns = "BORDRO_SIFRE SICBORDRO_SIFRE"},  // encryption makes the value longer
    {.program = 207,
     .setupStatement = "INSERT INTO UCRETSKALA VALUES ('01','A',2025,1,0,30000,'A','H',0,'H'),"
                       "('01','A',2025,1,5,35000,'A','H',0,'H')"},
    {.program = 208,
     .setupStatement = "INSERT INTO HESAPCALSURE VALUES ('01','AYLIK',2025,1,0,1,1,0,1,1),"
                       "('01','AYLIK',2025,1,0,1,1,5,2,2)"},
    {.program = 24, .calculatedTables = "TBLSICILAY TBLPUANTAJ", .setting = "FAZLAGUNUYARMA"},
    {.program = 25,
     .setupStatement =
         "INSERT INTO TBLKARTX (ISYERI, SICILNO, YIL, AY) VALUES ('01','1001',2025,1), ('01','1001',2025,2)"},
    {.program = 57,
     .setupStatement =
         "INSERT INTO TBLKARTX (ISYERI, SICILNO, YIL, AY) VALUES ('01','1001',2025,1), ('01','1001',2025,2); INSERT "
         "INTO TBLK5510M80SARKAN VALUES ('01','1001',2025,1,2025,1,5,5,5), ('01','1001',2025,2,2025,1,5,5,5)"},
    {.program = 58,
     .setupStatement = "INSERT INTO TBLKARTX (ISYERI, SICILNO, BASAY) VALUES ('01','1001',1), ('01','1002',1)"},
    {.program = 111, .setupStatement = "INSERT INTO TBLFPUANTAJ SELECT * FROM TBLPUANTAJ", .firstInput = "1\t2025"},
    {.program = 224,
     .setupStatement =
         "INSERT INTO TBLBORCTAKIP (ISYERI, SICILNO, SIRA_NO, YIL, AY) VALUES ('01','1008',1,2025,1), "
         "('01','1008',2,2025,1); INSERT INTO TBLBORCTAKIPPH VALUES ('01','1008',1,0,0), ('01','1008',2,0,0)",
     .firstInput = "1008"},
    {.program = 241,
     .setupStatement =
         "UPDATE TBLHESAPDET SET SSK='H', GV='H', DV='H' WHERE CARPAN='B'; INSERT INTO TBLPERPROVIZYON VALUES "
         "('01','A','','AYLIK',1,4,2,0,400,2,5,2,2,5), ('01','B','','AYLIK',1,4,2,0,400,2,5,2,2,5)"},
    {.program = 60,
     .setupStatement = "INSERT INTO KART3X (ISYERI, KART_YIL, KART_AY) VALUES ('01', 2024, 1), ('01', 2024, 2)"},
    {.program = 75,
     .setupStatement =
         "INSERT INTO BANKA_ISIM VALUES ('7', 'YEDİ'), ('8', 'SEKİZ'); INSERT INTO TBLBANKA_SUBE (BANKAKODU, "
         "SUBEKODU) VALUES ('7', '0001'), ('7', '0002'), ('8', '0001'), ('8', '0002')"},
    {.program = 76,
     .setupStatement =
         "INSERT INTO TBLBANKA VALUES ('01', '1001', 1, 2, 3, 4, NULL), ('01', '1002', 5, 6, 7, 8, NULL)"},
    {.program = 192,
     .setupStatement = "UPDATE TBLGIRCIK SET GIRISTAR = '2019-01-07'; UPDATE TBLSICIL SET GIRISTAR = '2019-01-07'",
     .firstInput = "1014"},
    {.program = 194,
     .setupStatement = "UPDATE TBLSICIZIN SET BASTAR = '2019-01-07', BITTAR = '2019-01-14'",
     .firstInput = "1008"},
    // The window creates the rules of cost distribution that a company lacks, so they must exist before.
    {.program = 234,
     .setupStatement =
         "INSERT INTO MASRAF_DAGIT (ISYERI, TIP, SIRA_NO) SELECT ISYERI, TIP, SIRA_NO FROM PERSDET WHERE TIP = 5 "
         "AND SIRA_NO < 36 AND DETAYKODU = 'GENEL'"},
    {.program = 256,
     .setupStatement = "INSERT INTO SEMT (SEMT_ISIM, IL_KOD, ILCEID) VALUES ('MODA', '34', 4), ('ESEN', '34', 1)"},
    {.program = 262,
     .setupStatement = "INSERT INTO BEMSIRKET (KODU, ISMI, UCRETODEMEGUNU) VALUES ('A', 'BİR', 1), ('B', 'İKİ', 1)"},
    // With this minimum wage, 100 is a valid contribution both as an amount and as a rate.
    {.program = 263,
     .shortColumns = "TAHBASYIL TAHBASAY TAHBITYIL TAHBITAY",
     .setupStatement =
         "INSERT INTO BEMSIRKET (KODU, ISMI, UCRETODEMEGUNU) VALUES ('A', 'BİR', 1); UPDATE TBLGLOB SET ASG_UCRET = "
         "3000; INSERT INTO TBLBEMKATILIM (ISYERI, SICILNO, BASTARIH, KATKITIPI, DEGERI, SIGORTASIRKETI, FONTIPI, "
         "STATUS) SELECT ISYERI, SICILNO, '2024-06-01', 1, 100, 'A', 0, 1 FROM TBLSICIL WHERE SICILNO IN ('1001', "
         "'1002')"},
};

// Runs when the tests are registered, before any fixture exists, so it uses the program table and
// the registered classes but no database.
std::vector<int> EntryPrograms() {
    std::vector<int> programs;
    for (const ProgramRow& row : ProgramTable())
        if ((row.kind == ProgramRow::Entry || row.kind == ProgramRow::CodeTable) && row.form.startsWith(u'T') &&
            ProgramForms::Find(row.form.toString()))  // programs without a window are left out
            programs.push_back(row.number);
    return programs;
}

using Clerk = WindowClerk;

// Besides key edits, a field counts as a key if its column is one of the master fields of its
// query. Altering it would lead to another record instead of changing the shown one.
bool IsKey(TWinControl& field) {
    if (dynamic_cast<TKeyEdit*>(&field)) return true;
    const TField* column = Clerk::ColumnOf(field);
    const auto* query = column ? dynamic_cast<TXQuery*>(DataLinkOf(&field)->DataSet()) : nullptr;
    return query && query->MasterFields()->IndexOf(column->FieldName) >= 0;
}

bool TakesInput(TWinControl& field) { return !Clerk::IsReadOnly(field) && !IsKey(field); }
// Requires a column, which TakesInput alone doesn't: a search box or an option of the window takes
// input too, but has no record to compare.
bool EditsRecord(TWinControl& field) { return TakesInput(field) && Clerk::ColumnOf(field); }
bool EditsNumber(TWinControl& field) {
    return EditsRecord(field) && dynamic_cast<TCustomEdit*>(&field) && Clerk::ColumnOf(field)->IsNumber();
}

// Fields of the same kind behave alike, so the tests try one of each.
QString KindOf(TWinControl& field) {
    const TField* column = Clerk::ColumnOf(field);
    // Without a column, the class and whether the field is read-only make the kind.
    if (!column) return field.ClassName() + QString::number(Clerk::IsReadOnly(field));
    // The last digit joins two answers: 0 for a plain field, 1 for read-only, 2 for a key, 3 for a
    // read-only key. The name of the data source keeps fields of different queries apart.
    return u"%1 %2 %3 %4"_s.arg(field.ClassName(), DataLinkOf(&field)->DataSource()->Name())
        .arg(column->DataType)
        .arg(Clerk::IsReadOnly(field) + 2 * IsKey(field));
}

// Opens the window of one program and compares whole tables before and after. InWindow opens and
// closes it, and ForEachKindOfField and ForEachPage choose the fields for the tests. ChangedTables
// compares with the snapshot of the call before and then replaces it, so every call also sets the
// start for the next one.
class EntryWindow : public testing::TestWithParam<int> {
protected:
    using Work = std::function<void(TForm&)>;
    using FieldTest = std::function<bool(TWinControl&)>;
    using FieldWork = std::function<void(TForm&, TWinControl&)>;

    static Peculiarity Window() {
        const auto found = std::ranges::find(Peculiarities, GetParam(), &Peculiarity::program);
        return found == std::end(Peculiarities) ? Peculiarity() : *found;
    }

    void SetUp() override {
        // The setup comes before the first snapshot, so the rows it inserts don't count as changes
        // by the window.
        const Peculiarity window = Window();
        if (*window.setupStatement)
            desktop_.Company.Database.Driver().Execute(QString::fromUtf8(window.setupStatement));
        if (*window.setting)
            desktop_.Company->PrgParam()->AddPrgItem(u"MIRVALEN"_s, QString::fromUtf8(window.setting), {});
        tables_ = Rows(u"SELECT NAME FROM sys.tables"_s);
        before_ = Database();
        if (!*window.calculatedTables) return;
        // Shows all records once, so that they are calculated. Calculating them again then changes nothing.
        InWindow([](TForm&) {
            while (!MirMainForm->GlobInQ()->Eof()) MirMainForm->GlobInQ()->Next();
        });
        // Only the named tables are read again. If opening the window changed another table, the
        // old snapshot still shows it.
        for (const QString& table : QString::fromUtf8(window.calculatedTables).split(u' '))
            before_[table] = Table(table);
    }

    // --- The database ---

    QStringList Rows(const QString& select) { return desktop_.Company.Database.Rows(select); }
    QStringList Table(const QString& name) { return Rows(u"SELECT * FROM "_s + name); }
    // ZELHATALOG is left out, so a row there never counts as a change by the window.
    std::map<QString, QStringList> Database() {
        std::map<QString, QStringList> database;
        for (const QString& table : tables_)
            if (table != u"ZELHATALOG") database[table] = Table(table);
        return database;
    }
    // Returns the beginnings of recorded statements that write, such as "UPDATE SICIL".
    QStringList WritingStatements() {
        // A match ends with the name of the table or procedure, so the text can later be used to
        // make just this statement fail. Procedures whose names begin with ZSP_ are not counted as
        // writing.
        static const QRegularExpression write(
            uR"(\b(INSERT\s+(INTO\s+)?|UPDATE\s+|DELETE\s+(FROM\s+)?|EXEC\s+(?!ZSP_))\w+)"_s,
            QRegularExpression::CaseInsensitiveOption);
        QStringList writes;
        for (const QString& text : desktop_.Recorder().Texts())
            for (const QRegularExpressionMatch& match : write.globalMatch(text)) writes.append(match.captured());
        return writes;
    }
    // Returns the tables that have changed since the last call.
    QStringList ChangedTables() {
        // Reading every table is slow, so it is done only after a writing statement. A statement
        // that changed no row still leads to an empty list.
        if (WritingStatements().isEmpty()) return {};
        desktop_.Recorder().Clear();
        // The new snapshot takes the place of the old one even if the caller ignores the result,
        // which is how tests set a fresh start.
        const auto before = std::exchange(before_, Database());
        QStringList changed;
        for (const auto& [table, rows] : before_)
            if (rows != before.at(table)) changed.append(table);
        return changed;
    }

    // --- The window ---

    // Opens the window for `work`. If that leaves the window open, closes it without saving its input.
    void InWindow(const Work& work) {
        const ProgramRow& program = *FindProgram(GetParam());
        // Used for both kinds of windows: directly for an ordinary one, and from within the dialog
        // for a modal one.
        const auto workAndLeave = [&](TForm& form) {
            // Keeps a handle instead of a pointer, because the work may close the form and destroy
            // it. IsOpen then finds no object, where a pointer would dangle.
            window_ = HandleOf(&form);
            for (const QString& typed : QString::fromUtf8(Window().firstInput).split(u'\t', Qt::SkipEmptyParts)) {
                Type(typed);
                Press("Tab");
            }
            work(form);
            // The work may have left the answer at no, which would keep the window open when it
            // asks about unsaved input.
            clerk_.Answer = mrYes;
            if (IsOpen()) form.Close();
        };
        // RunProgram returns from a modal window only when that is closed, so the work must be
        // handed over before the call.
        if (program.Has(ProgramRow::Modal)) clerk_.NextDialog = workAndLeave;
        MirMainForm->RunProgram(program);
        Settle();
        // A NextDialog that is still set means that the dialog never came. It is cleared, so that
        // it can't run in a later one, and the work is not tried on another window.
        if (!std::exchange(clerk_.NextDialog, {}) && !MirMainForm->OpenFormList().empty())
            workAndLeave(*MirMainForm->OpenFormList().back());
        Settle();
        EXPECT_FALSE(IsOpen());
    }
    bool IsOpen() const {
        const auto* form = ObjectOf<TForm>(window_);
        return form && form->Visible();
    }

    // Turns to the page. Where the window begins with a new record, shows the first stored one.
    static bool ShowPageWithRecord(TTabSheet* page) {
        // Called before and after turning the page, since another page may bring another query to
        // the navigator.
        const auto showRecord = [] {
            TXQuery* const query = MirMainForm->GlobInQ();
            // Without stored rows the new record stays, as there is no other to show.
            if (query && query->State() == TDataSetState::Insert && query->RecordCount() > 0) query->First();
            Settle();
        };
        showRecord();
        if (!Clerk::TurnTo(page)) return false;
        showRecord();
        return true;
    }

    // Calls `work` with one field of each kind on each page. It must leave the window open and nothing unsaved.
    void ForEachKindOfField(const FieldTest& isWanted, const FieldWork& work) {
        InWindow([&](TForm& form) {
            for (TTabSheet* page : Clerk::Pages(form)) {
                if (!ShowPageWithRecord(page)) continue;
                // Starts anew on each page, so a kind that occurs on two pages is tried on both.
                QStringList tried;
                for (TWinControl* field : Clerk::Fields(form, page)) {
                    const QString kind = KindOf(*field);
                    // The page and its record are restored before each field, because the work on
                    // the last one may have moved to another. Doing so can also disable the field,
                    // hence the test after it.
                    if (!isWanted(*field) || tried.contains(kind) || !ShowPageWithRecord(page) ||
                        !field->Widget()->isEnabled())
                        continue;
                    tried.append(kind);
                    SCOPED_TRACE(field->Name().toStdString());
                    // Questions and messages from earlier fields are forgotten, so what the work
                    // expects concerns this field alone.
                    clerk_.QuestionCount = 0;
                    clerk_.Read.clear();
                    work(form, *field);
                    ASSERT_TRUE(IsOpen());
                    // Compared after each field and not just at the end, so that the trace names
                    // the field that caused the change.
                    EXPECT_THAT(ChangedTables(), IsEmpty());
                }
            }
        });
        EXPECT_THAT(ChangedTables(), IsEmpty()) << "by closing";
    }

    // Opens the window anew for each page, and calls `work` with the first wanted field there. It may close the window,
    // and delete the company.
    void ForEachPage(const FieldTest& isWanted, const FieldWork& work) {
        const auto isThere = [&] { return !Rows(u"SELECT 1 FROM TBLSIRKET WHERE ISYERI = '01'"_s).isEmpty(); };
        // The number of pages is known only once the window is open, so the loop starts with 1 and
        // corrects it in the first round. With three pages the window is opened three times. It
        // ends early when company 01 has been deleted.
        for (size_t number = 0, pages = 1; number < pages && isThere(); ++number)
            InWindow([&](TForm& form) {
                pages = Clerk::Pages(form).size();
                TTabSheet* const page = Clerk::Pages(form)[number];
                if (!ShowPageWithRecord(page)) return;
                const std::vector<TWinControl*> fields = Clerk::Fields(form, page);
                const auto field = std::ranges::find_if(fields, [&](TWinControl* found) { return isWanted(*found); });
                if (field == fields.end()) return;
                SCOPED_TRACE((*field)->Name().toStdString());
                clerk_.QuestionCount = 0;
                clerk_.Read.clear();
                work(form, **field);
            });
    }

    // Clicks on the column's title and searches for the last value that the list shows in the column.
    void FindByTitle(TZelvarGrid& list, int col) {
        const TStrColumn* const column = list.ColumnAt(col);
        // Looks upwards from the last row for one that shows something in this column. Row 0 holds
        // the titles, so reaching it means that there is nothing to search for.
        int row = list.RowCount() - 1;
        while (row > 0 && list.Cells(col, row).trimmed().isEmpty()) --row;
        const QString text = list.Cells(col, row).trimmed();
        if (row == 0 || !column || column->DataField.isEmpty()) return;
        list.SetCol(col);  // scrolls to it
        const QPoint title = list.CellRect(col, 0).center();
        SCOPED_TRACE((list.Name() + u' ' + list.Cells(col, 0) + u": "_s + text).toStdString());
        ClickAt(list, title.x(), title.y());
        // The click on the title must open the search with the focus in its edit, or the text
        // would be typed into the list.
        ASSERT_TRUE(list.ZelEdit()->Focused());
        Type(text);
        Press("Escape");
        ASSERT_TRUE(IsOpen()) << "Escape leaves the search, not the window";
        // The first search was left with Escape, so this one also shows that the search can be
        // opened again.
        ClickAt(list, title.x(), title.y());
        Type(text);
        Press("Return");
        EXPECT_THAT(clerk_.Read, IsEmpty());
        const QString found = list.Cells(col, list.MarkCurrentRow());
        // Several rows may suit the text, and the first of them is enough. So the found cell must
        // contain the text but needn't be the one it was taken from.
        EXPECT_TRUE(found.contains(text)) << found.toStdString();
    }

    // Declared before the clerk, so it is built first and destroyed last.
    PayrollDesktop desktop_{CreateSampleCompany, PayrollDesktop::Recorded};
    Clerk clerk_;

private:
    QStringList tables_;
    std::map<QString, QStringList> before_;
    qint32 window_ = 0;
};

// The record that a field shows. It can be found again later.
class ShownRecord {
public:
    // Reads the key values at once, so the conditions still mean the same record after the query
    // has moved on. The query itself must stay open for ShowAgain.
    explicit ShownRecord(TWinControl& field)
        : query_(dynamic_cast<TXQuery&>(*DataLinkOf(&field)->DataSet())), column_(Clerk::ColumnOf(field)->FieldName) {
        for (int i = 0; i < query_.MasterFields()->Count(); ++i) {
            const TField* part = query_.FindField((*query_.MasterFields())[i]);
            // A part of the key that the query doesn't select is left out of both the condition
            // and the key.
            if (!part) continue;
            const bool isDate = part->DataType == ftDate || part->DataType == ftDateTime;
            const SqlValue value = isDate             ? SqlValue(SqlDate{part->AsDateTime()})
                                   : part->IsNumber() ? SqlValue(part->AsFloat())
                                                      : SqlValue(part->AsString());
            // An empty text may be stored as NULL or as ''. The condition accepts both, and the
            // key for FindKey gets a null.
            const bool isEmpty = part->DataType == ftString && part->AsString().isEmpty();
            key_.push_back(isEmpty ? Variant::Null() : part->Value());
            condition_ += isEmpty ? Sql(u" AND COALESCE(%1, '') = ''", Raw(part->FieldName))
                                  : Sql(u" AND %1 = %2", Raw(part->FieldName), value);
        }
    }
    // The constant condition lets each part begin with AND, and the statement stays valid if the
    // key has no parts.
    QString OwnValueSql() const { return AllValuesSql() + u" WHERE 1 = 1"_s + condition_; }
    QString DeletionSql() const { return Sql(u"DELETE FROM %1 WHERE 1 = 1", Raw(query_.IUDTableName())) + condition_; }
    // Browse means that the record is neither new nor being edited, so it is one that was read
    // from the database.
    bool IsStored() const { return query_.State() == TDataSetState::Browse; }
    // Reads the column for all rows of the table that the query writes to, so a change in a row
    // that isn't shown is noticed too.
    QString AllValuesSql() const { return Sql(u"SELECT %1 FROM %2", Raw(column_), Raw(query_.IUDTableName())); }
    bool ShowAgain() const { return query_.FindKey(key_); }

private:
    TXQuery& query_;
    QString column_, condition_;
    std::vector<Variant> key_;
};

}  // namespace

// Each test bears the number of its program, so a single window can be chosen by it.
INSTANTIATE_TEST_SUITE_P(Program, EntryWindow, testing::ValuesIn(EntryPrograms()), testing::PrintToStringParamName());

TEST_P(EntryWindow, LookingChangesNothing) {
    ForEachKindOfField(
        [](TWinControl&) { return true; },
        [&](TForm& form, TWinControl& field) {
            field.SetFocus();
            // Opening the list of a combo box must not choose an item, which would mark the record
            // as edited.
            if (auto* combo = dynamic_cast<TCustomComboBox*>(&field)) combo->SetDroppedDown(true);
            Clerk::CloseMenus(form);
            Clerk::ClickBesideTheFields(form, TMouseButton::Right);
            Clerk::CloseMenus(form);
            // F5 follows each move: if merely showing a record had marked it as edited, this would
            // store it and the comparison would find it.
            for (const char* keys : {"F2", "PgDown", "F5", "PgUp", "F5", "Ctrl+End", "F5", "Ctrl+Home", "F5"})
                Press(keys);
            for (const int tool : {NavNext, NavPost, NavFirst}) Clerk::ClickTool(form, tool);
            EXPECT_EQ(clerk_.QuestionCount, 0) << clerk_.Read.join(u'\n').toStdString();
        });
    // The look-ups are tried in a second opening of the window. Their clicks are followed by F5
    // too, so a value taken over by mistake would be stored and found.
    clerk_.QuestionCount = 0;
    InWindow([&](TForm& form) {
        for (TTabSheet* page : Clerk::Pages(form)) {
            if (!ShowPageWithRecord(page)) continue;
            for (int i = 0; i < form.ComponentCount(); ++i)
                if (auto* lookup = dynamic_cast<TRehberBtn*>(form.Component(i));
                    lookup && lookup->Widget()->isVisible())
                    Clerk::Click(*lookup);
            Press("F5");
        }
    });
    EXPECT_THAT(ChangedTables(), IsEmpty()) << "by look-ups";
    EXPECT_EQ(clerk_.QuestionCount, 0) << clerk_.Read.join(u'\n').toStdString();
}

TEST_P(EntryWindow, CancellingStoresNothing) {
    ForEachKindOfField(TakesInput, [&](TForm& form, TWinControl& field) {
        // Only a stored record can be found again and compared. For a new one, or a field without
        // a column, it is enough that nothing is stored.
        const bool isOfRecord = EditsRecord(field) && ShownRecord(field).IsStored();
        const std::optional<ShownRecord> record = isOfRecord ? std::optional(ShownRecord(field)) : std::nullopt;
        const QString before = Clerk::ValueOf(field);
        Clerk::Alter(field);
        Clerk::ClickBesideTheFields(form, TMouseButton::Left);
        Clerk::ClickTool(form, NavCancel);
        if (!record) return Press("F6");
        Press("F6");
        // Cancelling may show another record, so the altered one is looked up before its field is
        // compared.
        record->ShowAgain();
        EXPECT_EQ(Clerk::ValueOf(field), before);
    });
    // Cancelling also drops input in a field that was left for another field of the page.
    ForEachKindOfField(TakesInput, [&](TForm& form, TWinControl& field) {
        // Stays null for a field above the pages, and the other field is then sought there as
        // well.
        TTabSheet* page = nullptr;
        for (TTabSheet* around : Clerk::Pages(form))
            if (around && around->ContainsControl(&field)) page = around;
        Clerk::Alter(field);
        const std::vector<TWinControl*> fields = Clerk::Fields(form, page);
        const auto other =
            std::ranges::find_if(fields, [&](TWinControl* next) { return next != &field && EditsRecord(*next); });
        // Moving the focus takes the input from the control into the record, so F6 has to undo the
        // record and not just the text.
        if (other != fields.end()) (*other)->SetFocus();
        Press("F6");
    });
}

TEST_P(EntryWindow, ClosingAsksOnceAndStoresNothing) {
    ForEachPage(EditsRecord, [&](TForm& form, TWinControl& field) {
        Clerk::Alter(field);
        const QString typed = Clerk::ValueOf(field);
        clerk_.Answer = mrNo;
        // With the answer no, the window must stay open and still show the input.
        Press("Escape");
        if (form.IsModal()) return;  // a modal window asks when it is closed after this
        ASSERT_TRUE(IsOpen());
        EXPECT_EQ(clerk_.QuestionCount, 1);
        EXPECT_EQ(Clerk::ValueOf(field), typed);
        clerk_.Answer = mrYes;
        // Closing by the window's frame takes another way than Escape and must ask as well: the
        // count goes from 1 to 2, one question for each attempt.
        form.Widget()->close();
        EXPECT_EQ(clerk_.QuestionCount, 2);
    });
    EXPECT_THAT(ChangedTables(), IsEmpty());
}

TEST_P(EntryWindow, NavigatorLosesNoInput) {
    // The three cases are going to the last record, beginning a new one, and going to the last
    // record while the focus is in a field above the pages.
    for (const auto& [tool, goesToHead] : {std::pair{NavLast, false}, {NavInsert, false}, {NavLast, true}})
        ForEachPage(EditsRecord, [&](TForm& form, TWinControl& field) {
            const ShownRecord record(field);
            // The value of this record in the database tells later whether the navigator has
            // stored the input.
            const QStringList before = Rows(record.OwnValueSql());
            Clerk::Alter(field);
            const QString typed = Clerk::ValueOf(field);
            Press("F2");  // makes the window active again
            clerk_.Answer = mrNo;
            // The fields above the pages may belong to another query, whose records the page follows.
            if (const auto head = Clerk::Fields(form, nullptr); goesToHead && !head.empty()) head.front()->SetFocus();
            Clerk::ClickTool(form, tool);
            // Two outcomes are right: the input was stored, or it is still in the field. Just when
            // the database is unchanged must the field show what was typed.
            if (Rows(record.OwnValueSql()) == before)
                EXPECT_EQ(Clerk::ValueOf(field), typed) << "neither kept nor stored";
        });
}

TEST_P(EntryWindow, NavigatorAsksOnlyBeforeInputIsLost) {
    ForEachPage(EditsRecord, [&](TForm& form, TWinControl& field) {
        Clerk::Alter(field);
        const QString typed = Clerk::ValueOf(field);
        // Tries the navigator from every page, since each may work on its own query. The input in
        // the first field is what could be lost.
        for (TTabSheet* page : Clerk::Pages(form)) {
            if (!Clerk::TurnTo(page)) continue;
            const std::vector<TWinControl*> others = Clerk::Fields(form, page);
            const auto other = std::ranges::find_if(others, [](TWinControl* found) { return EditsRecord(*found); });
            if (other == others.end()) continue;
            (*other)->SetFocus();
            clerk_.QuestionCount = 0;
            Clerk::ClickTool(form, NavLast);
            // The input is gone, so a question about it was in order, and the remaining pages have
            // nothing left to lose.
            if (Clerk::ValueOf(field) != typed) return;
            // The input is still there, so the clerk must not have been asked.
            EXPECT_EQ(clerk_.QuestionCount, 0) << (*other)->Name().toStdString();
        }
    });
}

TEST_P(EntryWindow, ListsSearchColumnWhoseTitleIsClicked) {
    InWindow([&](TForm& form) {
        for (TTabSheet* page : Clerk::Pages(form)) {
            if (!ShowPageWithRecord(page)) continue;
            clerk_.Read.clear();
            for (int i = 0; i < form.ComponentCount(); ++i) {
                auto* const list = dynamic_cast<TZelvarGrid*>(form.Component(i));
                // A list that is closed, hidden or without a query has no rows that could be
                // searched.
                if (!list || !list->Active() || !list->Widget()->isVisible() || !list->SourceGenericQuery()) continue;
                for (int col = list->FixedCols(); col < list->ColCount(); ++col) FindByTitle(*list, col);
            }
        }
    });
    EXPECT_THAT(ChangedTables(), IsEmpty());
}

TEST_P(EntryWindow, DeletingConcernsRowSelectedInList) {
    InWindow([&](TForm& form) {
        // Every deletion is declined, so the test sees which row it would concern while all rows
        // stay.
        clerk_.Answer = mrNo;
        for (TTabSheet* page : Clerk::Pages(form)) {
            if (!ShowPageWithRecord(page)) continue;
            for (int i = 0; i < form.ComponentCount(); ++i) {
                auto* const list = dynamic_cast<TZelvarGrid*>(form.Component(i));
                if (!list || !list->Active() || !list->Widget()->isVisible() || !list->SourceGenericQuery()) continue;
                SCOPED_TRACE(list->Name().toStdString());
                // The last filled row is chosen because it is far from the first, where a list may
                // stand anyway.
                int row = list->RowCount() - 1;
                while (row > 0 && list->Cells(list->LeftCol(), row).trimmed().isEmpty()) --row;
                // Row 0 holds the titles, so Up needs a row 1 to go to and the test at least two
                // filled rows.
                if (row < 2) continue;
                const QPoint cell = list->CellRect(list->LeftCol(), row).center();
                ClickAt(*list, cell.x(), cell.y());
                EXPECT_TRUE(list->Focused());
                EXPECT_EQ(list->MarkCurrentRow(), row);
                Press("Up");
                EXPECT_EQ(list->Row(), row - 1);
                // F7 works on the query of the navigator, which need not be the one that this list
                // shows.
                const bool deletes = MirMainForm->GlobInQ() == list->SourceQuery();
                Press("F7");
                // Up moves the selection but not yet the record. F7 must first go to the selected
                // row if it deletes from this list; otherwise the record stays where it was.
                EXPECT_EQ(list->MarkCurrentRow(), deletes ? row - 1 : row);
            }
        }
    });
    EXPECT_THAT(ChangedTables(), IsEmpty());
}

TEST_P(EntryWindow, SavingChangesOnlyShownRecord) {
    // Counts the pages where the button for saving was enabled and those where something was
    // stored.
    int offered = 0, saved = 0;
    ForEachPage(EditsRecord, [&](TForm& form, TWinControl& field) {
        // The record is reached by PageDown while the field has the focus, so typed text must replace the whole value.
        field.SetFocus();
        Press("PgDown");
        // Paging may have hidden the field, made it read-only or led to a new record, and then
        // there is nothing to compare.
        if (!field.Widget()->isVisible() || !EditsRecord(field) || !ShownRecord(field).IsStored()) return;
        const ShownRecord record(field);
        const QStringList before = Rows(record.AllValuesSql());
        const QStringList ownBefore = Rows(record.OwnValueSql());
        const auto* edit = dynamic_cast<TCustomMaskEdit*>(&field);
        if (edit && edit->Focused() && !edit->IsMasked() && MirMainForm->NextBtn()->Enabled()) {
            Type(u"9"_s);
            // A single 9 must be the whole value now. If the old text were still there, the value
            // would be longer.
            EXPECT_EQ(Clerk::ValueOf(field), u"9");
        }
        Clerk::Alter(field);
        const QString typed = Clerk::ValueOf(field);
        // Called for its effect: the snapshot and the recorder start anew, so the next call
        // reports just what this save has changed.
        ChangedTables();
        offered += MirMainForm->PostBtn()->Enabled();
        Clerk::ClickTool(form, NavPost);
        if (ChangedTables().isEmpty()) {
            // Storing nothing is allowed if the button was disabled or the clerk was told
            // something.
            EXPECT_TRUE(!MirMainForm->PostBtn()->Enabled() || !clerk_.Read.isEmpty()) << "refused without a word";
            return;
        }
        ++saved;
        EXPECT_NE(Rows(record.OwnValueSql()), ownBefore);
        const QStringList after = Rows(record.AllValuesSql());
        // The comparison below goes row by row, so both lists must have the same length.
        ASSERT_EQ(after.size(), before.size());
        // Counts the rows whose values differ: a, b, c against a, x, c gives 0 + 1 + 0 = 1. More
        // than one would mean that other records were changed too.
        EXPECT_EQ(std::inner_product(before.begin(), before.end(), after.begin(), 0, std::plus(), std::not_equal_to()),
                  1);
        // After saving, the window may show another record, which has other saved values. So this
        // part is done only while the conditions still name the same one.
        if (field.CanFocus() && ShownRecord(field).OwnValueSql() == record.OwnValueSql()) {
            Clerk::Alter(field);
            Press("F6");
            EXPECT_EQ(Clerk::ValueOf(field), typed) << "cancelling shows what was saved last";
        }
        ASSERT_TRUE(record.ShowAgain());
        EXPECT_EQ(Clerk::ValueOf(field), typed);
    });
    // If saving was offered on some page, at least one save must have succeeded, or the checks
    // above would have passed without testing anything.
    EXPECT_TRUE(saved > 0 || offered == 0) << clerk_.Read.join(u'\n').toStdString();
}

TEST_P(EntryWindow, FailedSaveStoresNothingAndKeepsInput) {
    // The broken statement stays broken for the rest of the test, so a single page is tested and
    // the later ones are skipped.
    bool isBroken = false;
    ForEachPage(EditsRecord, [&](TForm& form, TWinControl& field) {
        const ShownRecord record(field);
        if (isBroken || !record.IsStored()) return;
        Clerk::Alter(field);
        ChangedTables();
        Press("F5");
        // Must be read before ChangedTables, which clears the recorder when something was written.
        const QStringList writes = WritingStatements();
        const bool commits = desktop_.Recorder().Texts().contains(u"COMMIT"_s);
        // The save that works shows which statements the window uses. If it stored nothing, there
        // is no statement to break.
        if (ChangedTables().isEmpty() || !record.ShowAgain()) return;
        // Saves once more, but now the commit fails, and then the last statement.
        isBroken = true;
        Clerk::Alter(field);
        const QString typed = Clerk::ValueOf(field);
        ChangedTables();
        // COMMIT comes first in the list because it is the later point of failure: all rows are
        // written by then and must be undone. A window that doesn't commit is tried with its last
        // statement alone.
        for (const QString& failing : commits ? QStringList{u"COMMIT"_s, writes.last()} : writes.last(1)) {
            SCOPED_TRACE(failing.toStdString());
            desktop_.Break(failing);
            clerk_.Read.clear();
            Clerk::ClickTool(form, NavPost);
            EXPECT_THAT(ChangedTables(), IsEmpty());
            EXPECT_FALSE(clerk_.Read.isEmpty());
            // The record must not be read again after the failure, since that would replace the
            // input by the stored value.
            EXPECT_EQ(Clerk::ValueOf(field), typed) << "it is there to be saved again";
        }
    });
}

TEST_P(EntryWindow, SavingRecordDeletedByColleagueTellsClerk) {
    ForEachPage(EditsRecord, [&](TForm& form, TWinControl& field) {
        const ShownRecord record(field);
        if (!record.IsStored()) return;
        Clerk::Alter(field);
        const QString typed = Clerk::ValueOf(field);
        // The row disappears after it was altered, past the window, which can't know of it until
        // it saves.
        desktop_.Company.Database.Driver().Execute(record.DeletionSql());
        // Taken after the deletion, so the comparison at the end also fails if the save inserts
        // the row again.
        const auto stored = Database();
        Clerk::ClickTool(form, NavPost);
        EXPECT_FALSE(clerk_.Read.isEmpty());
        EXPECT_EQ(Clerk::ValueOf(field), typed);
        EXPECT_TRUE(Database() == stored);
    });
}

TEST_P(EntryWindow, NothingIsStoredAfterColleagueMovedPeriod) {
    const auto moveBy = [&](int parts) {
        // Changes the counter of every company, as if the period had been moved, and takes it back
        // with the opposite number.
        desktop_.Company.Database.Driver().Execute(Sql(u"UPDATE TBLSIRKET SET KACAYICI = KACAYICI + %1", parts));
    };
    ForEachPage(EditsRecord, [&](TForm& form, TWinControl& field) {
        // Sets the start before the counter moves, so that with moveBy(-1) the database is back at
        // the same state unless the window has stored something.
        ChangedTables();
        moveBy(1);
        Clerk::Alter(field);
        Clerk::ClickTool(form, NavPost);
        Press("F6");
        // The clerk confirms the deletion, so it is the moved period that has to prevent it and
        // not his answer.
        clerk_.Answer = mrYes;
        Clerk::ClickTool(form, NavDelete);
        moveBy(-1);
        EXPECT_THAT(ChangedTables(), IsEmpty());
    });
}

TEST_P(EntryWindow, FieldsRejectUnsuitableInput) {
    // F2 must really choose something here, or nothing could be written into the wrong field.
    clerk_.PicksFromLookups = true;
    ForEachKindOfField(Clerk::IsReadOnly, [&](TForm&, TWinControl& field) {
        const QString before = Clerk::ValueOf(field);
        // Three ways of input are tried on a read-only field: altering it, pasting with the keys,
        // and pasting as the menu does.
        Clerk::Alter(field);
        Clerk::Paste(field, u"7"_s);
        if (auto* edit = dynamic_cast<TCustomEdit*>(&field)) edit->PasteFromClipboard();  // as its menu does
        EXPECT_EQ(Clerk::ValueOf(field), before);
        Press("F2");
        Press("F5");
    });
    // F2 picks an employee, whose number must not be written into an amount or change the key of the shown record.
    ForEachKindOfField([](TWinControl& field) { return EditsNumber(field) || dynamic_cast<TKeyEdit*>(&field); },
                       [&](TForm&, TWinControl& field) {
                           field.SetFocus();
                           Press("F2");
                           // F5 would store a number that had been taken over into the amount, and
                           // the comparison after each field would find it.
                           Press("F5");
                           Press("F6");
                       });
    ForEachKindOfField(EditsNumber, [&](TForm&, TWinControl& field) {
        Clerk::Paste(field, u"25.000,50 TL"_s);
        // value(0) gives an empty text if no message came, so the test then fails without reading
        // past the end of the list.
        EXPECT_TRUE(clerk_.Read.value(0).startsWith(u"'25.000,50 TL' geçerli bir sayı değil"));
        Press("F5");
    });
    InWindow([](TForm& form) {
        for (TWinControl* control : form.TabControls()) {
            const auto* edit = dynamic_cast<TCustomMaskEdit*>(control);
            const TField* column = Clerk::ColumnOf(*control);
            if (column && QString::fromUtf8(Window().shortColumns).split(u' ').contains(column->FieldName)) continue;
            // An edit that allows more letters than its column would let the clerk type what can't
            // be stored, and one that allows fewer would refuse valid values. Masks set their own
            // length, so masked edits are left out.
            if (edit && column && column->DataType == ftString && !edit->IsMasked() && !edit->ReadOnly())
                EXPECT_EQ(edit->MaxLength(), column->Size) << edit->Name().toStdString();
        }
    });
}
