/*
 * These tests run a small list report on the people form and check what surrounds it: results
 * saved to files, columns that users add with their own query, and a bulk loader. Run starts the
 * report thread, waits for it and hands back the report form, whose rows are then compared as
 * text. User columns belong to a saved template, so their fixture saves one before a test defines
 * any. Queries are checked both as text, where an empty objection means accepted, and by running
 * them.
 */
#include <QDir>
#include <QTemporaryDir>

#include "framework/reports/list_report_thread.h"
#include "framework/reports/results/rapor_gecmisi_frame.h"
#include "framework/reports/templates/rapor_taslak_engine.h"
#include "framework/reports/tests/people_selection.h"
#include "framework/reports/user_columns/column_query.h"
#include "framework/reports/user_columns/frm_rapor_user_defined_columns_wizard.h"
#include "framework/reports/user_columns/zel_sql_bulk_insert_engine.h"
#include "framework/services/parameter_cache.h"
#include "tests/support/report_user.h"
#include "tests/support/template_user.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class TNamesThread : public TListReportThread {
    using TListReportThread::TListReportThread;

    // Values are listed in the order of the header, so Sicil is column 1 and Adı column 2. The
    // user column tests refer to columns by these numbers.
    void BuildReport() override {
        TXQuery rows(nullptr);
        OpenSelected(rows, PeopleSelect);
        WriteHeader({{u"Sicil"_s}, {u"Adı"_s}});
        ForEachRow(rows, [&] { WriteRow(ValuesOf(rows, {u"SICILNO", u"ADI"})); });
    }
};

// Saved results and user columns exist only in the general product line.
class GeneralLineReport : public PeopleSelection {
protected:
    GeneralLineReport() : PeopleSelection(npProf) {}
    ~GeneralLineReport() override {
        // The loop runs over a copy, because deleting a form can change the screen's own list. For
        // other kinds of form the cast gives null, and deleting null does nothing.
        for (TForm* form : std::vector(Screen().Forms())) delete dynamic_cast<TRaporForm*>(form);
        // Cached queries outlive a test, so settings read in one would otherwise still be in force
        // in the next.
        GetCacheQueryManager().ClearAllQuery();
    }

    // The report is built in a thread, so its form must not be read before AwaitReports has
    // returned.
    TRaporForm& Run() {
        form_->RunReport<TNamesThread>();
        AwaitReports();
        return *form_->ActiveRaporForm();
    }
};

using SavedResultsTest = GeneralLineReport;

TEST_F(SavedResultsTest, OldestResultIsDeletedAndOthersOpenUnchanged) {
    const QTemporaryDir folder;
    Change(u"DELETE FROM TBLPARAM"_s);
    // Results are kept in the temporary folder, at most three of them. The four reports below thus
    // go one over the limit.
    Change(Sql(u"INSERT INTO TBLPARAM (SUBE_KODU, RAPORSONUCLARI, RAPORSAYISI, RAPORKAYITYOLU) VALUES (1, 'E', 3, %1)",
               folder.path()));
    TXQuery settings(nullptr);
    settings.RecSQL(u"SELECT * FROM TBLPARAM"_s);
    // The form must be created after this, so that it works with the new settings and not with
    // those cached earlier.
    OpenCachedParamQuery(PRM_GENEL, &settings, true);
    form_ = TOnSorguForm::FormOlustur<TPeopleForm>({.module = 301, .program = 140, .reportId = u"A7F8"_s});
    Settle();
    for (const QString& number : {u"1001"_s, u"1002"_s, u"1003"_s, u"1004"_s}) {
        // The title becomes the description of the saved result, which lets the checks tell the
        // four apart.
        form_->Baslik->SetText(number);
        form_->BringToFront();
        Restrict(*form_, {u"Sicil"_s, IsEqual, {number}});
        Run().Close();
        Settle();
    }
    // Reads the folder anew at each call, so later checks see files that have been added or
    // deleted since.
    const auto files = [&] { return QDir(folder.path()).entryList(QDir::Files); };
    EXPECT_THAT(company_.Database.Rows(u"SELECT RAPOR_ACIKLAMA FROM RAPORSONUC"_s),
                ElementsAre(u"1002"_s, u"1003"_s, u"1004"_s));
    EXPECT_EQ(files().size(), 3);
    // Neither the group nor other users of the machine may read a saved result.
    for (const QString& file : files())
        EXPECT_FALSE(QFile::permissions(folder.filePath(file)) & (QFile::ReadGroup | QFile::ReadOther));

    // The names change after the results were saved. The opened result must still show O'Neil,
    // which proves that it is read from its file and not queried again.
    Change(u"UPDATE TBLSICIL SET ADI = 'Başka'"_s);
    ASSERT_TRUE(form_->tsGecmis->TabVisible());
    form_->BringToFront();
    Settle();
    form_->OnSorguPCont->SetActivePage(form_->tsGecmis);
    auto& history = dynamic_cast<TRaporGecmisiFrame&>(*form_->tsGecmis->Controls().at(0));
    // Item 0 is 1002, the oldest result left after 1001 was dropped.
    history.Sonuclar->Item(0)->SetSelected(true);
    KeepPicture(*form_, "report_history");
    ClickOn(*history.btnRGSecAc);
    AwaitReports();
    EXPECT_THAT(RowsOf(*form_->ActiveRaporForm()), ElementsAre(u"Sicil|Adı"_s, u"1002|O'Neil"_s));
    // Opening a saved result must not save it once more.
    EXPECT_EQ(files().size(), 3);

    // One file disappears behind the program's back. Deleting all results must still remove the
    // other files and every row.
    QFile::remove(folder.filePath(files().first()));
    form_->BringToFront();
    Settle();
    form_->OnSorguPCont->SetActivePage(form_->tsGecmis);
    ClickOn(*history.btnRGSec);
    // The answer has to be waiting before the click, since the question is asked while the click
    // is handled.
    user_.Box(mrYes);
    ClickOn(*history.btnRGSecSil);
    EXPECT_THAT(files(), IsEmpty());
    EXPECT_FALSE(HasRow(u"SELECT * FROM RAPORSONUC"_s));
}

class UsersColumns : public GeneralLineReport {
protected:
    // Saving gives the form a template number, without which Define would find no template to
    // change.
    UsersColumns() { SaveTemplate(*form_, user_, u"Liste"_s); }

    // Stores columns without going through the wizard. The cast limits the assignment to the
    // definition, so whatever else the manager holds is kept. OnSaveItem must follow, or the
    // change would stay in memory.
    void Define(const UserColumnsDefinition& definition) {
        const RaporTaslak taslak = TRaporTaslakEngine::FindRaporTaslakBilgi(form_->ReportIncKeyNo);
        static_cast<UserColumnsDefinition&>(*taslak->UserDefinedReportFieldsManager()) = definition;
        taslak->UserDefinedReportFieldsManager()->OnSaveItem();
    }

    // #ANAHTAR1 is the first key taken from a report row. The left join keeps a key that matches
    // no employee, with empty fields.
    const QString join_ = u"select B.* from TBLANAHTARSAHALAR A LEFT JOIN SICIL B ON B.SICILNO=A.#ANAHTAR1"_s;
};

TEST_F(UsersColumns, ColumnsFromWizardAppearBelowTheirCaptions) {
    TRaporForm& first = Run();
    ASSERT_TRUE(first.mnCustomColWizard->Visible());
    user_.Box(mrOk).Form([&](TForm& shown) {
        auto& wizard = dynamic_cast<TfrmRaporUserDefinedColumnsWizard&>(shown);
        // This must pick the Sicil column, because the query compares the key with SICILNO.
        wizard.Kolon->SetItemIndex(1);
        ClickOn(*wizard.AnahtarKaydet);
        KeepPicture(wizard, "user_columns_keys");
        ClickOn(*wizard.Ileri);
        wizard.Sorgu->SetText(join_);
        ClickOn(*wizard.Ileri);
        // The caption is the first four letters, so EKKIDEMGUNSAY appears as EKKI. The query
        // returns no field YOK, and that is noticed only on the next step.
        for (const QString& field : {u"EKKIDEMGUNSAY"_s, u"GRUP"_s, u"YOK"_s}) {
            wizard.SahaAdi->SetText(field);
            wizard.KolonBasligi->SetText(field.left(4));
            ClickOn(*wizard.SonucKaydet);
        }
        KeepPicture(wizard, "user_columns_results");
        ClickOn(*wizard.Ileri);
        // The wizard names the unknown field and does not go on. The field is item 2, counted from
        // 0, and once it is deleted the same button works.
        EXPECT_TRUE(user_.Shown.last().contains(u"[ YOK ]"));
        wizard.Sonuclar->Item(2)->SetSelected(true);
        user_.Box(mrYes);
        ClickOn(*wizard.SonucSil);
        ClickOn(*wizard.Ileri);
    });
    first.mnCustomColWizard->Click();

    // The columns appear only in a report started after the wizard has stored them. Employee 1003
    // has no value for the first one, so that cell is empty and GRUP still stands in its own
    // column.
    TRaporForm& report = Run();
    EXPECT_THAT(RowsOf(report), ElementsAre(u"Sicil|Adı|EKKI|GRUP"_s, u"1001|Ali|30|A"_s, u"1002|O'Neil|10|a"_s,
                                            u"1003|SANDAL||B"_s, u"1004|Işık|5|B"_s));
    report.Close();
    Settle();
    // The key rows serve one report only and must be gone once it is closed.
    EXPECT_FALSE(HasRow(u"SELECT * FROM TBLANAHTARSAHALAR"_s));
}

TEST_F(UsersColumns, KeyFromRowAboveIsUsedInRowsThatMeetRule) {
    // Each row looks in column 2, from itself upwards, for a name like o'n and takes column 1 of
    // the row found as its key. 1001 finds nothing and stays empty. 1002 finds itself. 1003 would
    // get key 1002, but the data rule shuts out SANDAL. 1004 finds 1002 and so shows O'Neil.
    // Comparisons ignore case, and the caption rule is met because column 1 is called Sicil.
    Define({{{.ColumnUsedQuery = 2,
              .ValuationType = vUpForward,
              .SearchOperand = rLike,
              .SearchValue = u"o'n"_s,
              .ReturnValueColumn = 1}},
            {{.FieldName = u"ADI"_s,
              .Caption = u"Üst"_s,
              .Rule = true,
              .CaptionRule = {1, rEqual, u"sicil"_s},
              .DataRule = {2, rNotEqual, u"sandal"_s}}},
            join_});
    EXPECT_THAT(RowsOf(Run()), ElementsAre(u"Sicil|Adı|Üst"_s, u"1001|Ali"_s, u"1002|O'Neil|O'Neil"_s, u"1003|SANDAL"_s,
                                           u"1004|Işık|O'Neil"_s));
}

TEST_F(UsersColumns, QueryThatWritesOrReadsForbiddenDataIsRefused) {
    const QString keys = u" FROM TBLANAHTARSAHALAR A "_s;
    // %1 is replaced by the FROM clause with the key table, so each query differs from an allowed
    // one in a single point: a second statement, writing, a comment, an OR condition, a UNION, or
    // a table or column that users may not read. SICIL is allowed, while TBLSICIL is not.
    for (const QString& query :
         {u"SELECT 1 X%1; DELETE FROM SICIL"_s, u"SELECT 1 X%1 DELETE FROM SICIL"_s, u"SELECT 1 X INTO YENI%1"_s,
          u"UPDATE SICIL SET ADI=''%1"_s, u"SELECT 1 X%1 /* */"_s, u"SELECT 1 X%1 WHERE 1=1 OR 1=1"_s,
          u"SELECT 1 X%1 UNION SELECT 1 FROM SICIL A"_s, u"SELECT 1 X%1 SELECT 1 FROM SICIL A"_s,
          u"SELECT B.ADI%1, TBLSICIL B"_s, u"SELECT B.ADI%1, dbo.[tblsicil] B"_s, u"SELECT B.ADI%1, KARTXRAP B"_s,
          u"SELECT (SELECT MAX(EMAIL) FROM KULLANP) X%1"_s, u"SELECT B.*%1, ZELVAR..RAPFORDATA B"_s,
          u"SELECT B.*%1, sqlite_master B"_s, u"SELECT B.*%1, TBLANAHTARSAHALAR B"_s,
          u"SELECT B.BORDRO_SIFRE X%1, SICILEK B"_s})
        EXPECT_NE(ObjectionTo(query.arg(keys)), QString()) << query.toStdString();
    // The counterpart that must pass: a nested SELECT in brackets is allowed, and the word select
    // within quotes is a value, not a keyword.
    EXPECT_EQ(ObjectionTo(u"SELECT (SELECT G.GRUP_ISIM FROM PERGRUP G WHERE G.GRUP_KOD='select') X, B.UCRETI"_s + keys +
                          u"JOIN SICILAYOTR B ON B.SICILNO=A.#ANAHTAR1"_s),
              QString());

    // Company 99 also has an employee 1001, whose group must not appear. A stored query is checked again when it runs.
    company_.Database.LogIn(u"01"_s, true);
    // The second argument of LogIn is true only while the rows of company 99 are written, and is
    // set back before a report runs.
    Change(u"INSERT INTO TBLSIRKET (ISYERI) VALUES ('99')"_s);
    Change(u"INSERT INTO TBLSICIL (ISYERI, SICILNO, ADI, GRUP) VALUES ('99', '1001', 'Ali', 'GİZLİ')"_s);
    company_.Database.LogIn(u"01"_s, false);
    Define({{{.ColumnUsedQuery = 1}}, {{.FieldName = u"GRUP"_s}}, join_});
    EXPECT_FALSE(RowsOf(Run()).join(u' ').contains(u"GİZLİ"));
    // Define does not go through the wizard, so this query gets as far as the report. The report
    // still appears, without the column, and a message names the table. The join is copied first
    // because replace changes the string it is called on.
    Define(
        {{{.ColumnUsedQuery = 1}}, {{.FieldName = u"GRUP"_s}}, QString(join_).replace(u"SICIL B"_s, u"TBLSICIL B"_s)});
    user_.Box(mrOk);
    EXPECT_FALSE(RowsOf(Run()).join(u' ').contains(u"GİZLİ"));
    EXPECT_TRUE(user_.Shown.last().contains(u"TBLSICIL kullanılamaz"));
}

// The database itself would run each of these statements, so the check must refuse them.
TEST_F(UsersColumns, DisguisedTableOrPasswordIsRefused) {
    // True only if the query ran and returned the field. Refusing the query and leaving out the
    // field both count as a refusal.
    const auto runs = [](const QString& query, const QString& field) {
        TUserDefinedReportFieldsManager columns;
        columns.QueryText = query.arg(u" FROM TBLANAHTARSAHALAR A "_s);
        columns.ResultFields = {{.FieldName = field}};
        const auto rows = columns.DataQuery();
        return rows && rows->FindField(field);
    };
    TXQuery parameters(nullptr);
    parameters.RecSQL(u"SELECT * FROM KODPRM"_s);
    QStringList otherNames;
    // A union needs equally many columns on both sides and takes its names from the first. So
    // there is one entry for each field of KODPRM, with X in the place of YEDEK2. If YEDEK2 were
    // the second of three fields, the list would be NULL K0, '' X, NULL K2.
    for (const TField* field : parameters.Fields())
        otherNames += field->FieldName == u"YEDEK2" ? u"'' X"_s : u"NULL K%1"_s.arg(otherNames.size());

    // The forbidden name is split by a mark, joined to its table's name, covered by a star, or
    // renamed by a union. When KODPRM is read twice, the second YEDEK2 would come back as
    // YEDEK2_1.
    const std::pair<QString, QString> disguised[] = {
        {u"SELECT B.ADI%1, T#0BLSICIL B"_s, u"ADI"_s},
        {u"SELECT B.BORDRO_SI#1FRE X%1, SICILAYOTR B"_s, u"X"_s},
        {u"SELECT 1 X%1 DEL#0ETE FROM TB#0LSICIL SEL#0ECT 1 FROM TB#0LANAHTARSAHALAR A"_s, u"X"_s},
        {u"SELECT B.KODPRMYEDEK2 X%1, TUMSIRKETAYOTR B"_s, u"X"_s},
        {u"SELECT B.*%1, TUMSIRKETAYOTR B"_s, u"KODPRMYEDEK2"_s},
        {u"SELECT B.*, C.*%1, KODPRM B, KODPRM C"_s, u"YEDEK2_1"_s},
        {u"SELECT B.X%1, (SELECT "_s + otherNames.join(u',') + u" UNION ALL SELECT * FROM KODPRM) B"_s, u"X"_s},
        {u"SELECT B.X%1, (SELECT "_s + otherNames.join(u',') + u" UNION ALL SELECT K.* FROM KODPRM K) B"_s, u"X"_s}};
    // The text is cut to 90 characters because the union queries list every field of the table.
    for (const auto& [query, field] : disguised) EXPECT_FALSE(runs(query, field)) << query.left(90).toStdString();
    // All four employees are still there, so the DELETE among the statements has not run.
    EXPECT_EQ(ReadNumber(u"SELECT COUNT(*) FROM SICIL"_s), 4);

    // These statements would only work on a server.
    for (const QString& query :
         {u"SELECT B.ADI%1, BASKA.dbo.SICIL B"_s, u"SELECT B.BORDRO_SıFRE X%1, SICILAY B"_s,
          u"SELECT NEXT VALUE FOR SAYAC X%1"_s, u"SELECT (SELECT TOP 1 * FROM KODPRM FOR XML RAW) X%1"_s})
        EXPECT_NE(ObjectionTo(query.arg(u" FROM TBLANAHTARSAHALAR A "_s)), QString()) << query.toStdString();

    // Shows that the check is not too strict: COUNT(*) and a multiplication are no star columns,
    // '#1' in quotes is plain text, and dbo.SICIL is the allowed view. It also shows that runs can
    // return true.
    EXPECT_TRUE(
        runs(u"SELECT (SELECT COUNT(*) * 2 * (1 + MAX(S.EKKIDEMGUNSAY)) FROM dbo.SICIL S WHERE S.ADI <> '#1' "
             "AND EXISTS (SELECT 1 FROM SICILAY M WHERE M.SICILNO = A.#ANAHTAR1)) Sayı%1"_s,
             u"Sayı"_s));
}

using BulkInsert = GeneralLineReport;

TEST_F(BulkInsert, FailedLoadInsertsNoRow) {
    // Declared outside the block, so that the file can be looked for after the loader has been
    // destroyed.
    QString path;
    {
        TZelSqlBulkInsertEngine loader(u"PERKOD5"_s);
        path = loader.FilePath();
        loader.DestinationColumnMappings = u"GRUP_KOD;GRUP_ISIM"_s;
        // Values follow the order of the mapped columns. A tab, a carriage return and a line feed
        // each become one space, hence the two spaces before O'Neil.
        loader.AddRow({u"X1"_s, u"Işık\tve\r\nO'Neil"_s});
        // NoValue is stored as NULL, which the query below shows as '-'.
        loader.AddRow({u"X2"_s, TZelSqlBulkInsertEngine::NoValue});
        EXPECT_TRUE(loader.BulkInsertFromFile());
        // X3 is valid, but X1 is already in the table. The whole second load must fail, so X3 is
        // missing from the result, while X1 and X2 from the first load remain.
        loader.AddRow({u"X3"_s, {}});
        loader.AddRow({u"X1"_s, {}});
        EXPECT_THROW(loader.BulkInsertFromFile(), Exception);
    }
    EXPECT_FALSE(QFile::exists(path));
    EXPECT_THAT(company_.Database.Rows(
                    u"SELECT ISNULL(GRUP_ISIM, '-') FROM PERKOD5 WHERE GRUP_KOD LIKE 'X%' ORDER BY GRUP_KOD"_s),
                ElementsAre(u"Işık ve  O'Neil"_s, u"-"_s));
}

}  // namespace
