/*
 * Runs the dashboard engine against a small table, DENEME, in a sample company database. A test
 * stores definitions of data sets and visuals with Define, then reads them back through TGorsel or
 * TDWEngine and compares the rows or the script text they produce. The expected values follow from
 * the five rows that the fixture inserts, so a changed row there changes results in several tests.
 * Two tests turn a stored definition into a REST or external SQL source by updating its row before
 * it is read.
 */
#include <gmock/gmock.h>

#include "framework/data/sql.h"
#include "framework/database/sample_company.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/scramblers.h"
#include "framework/visuals/data_vis.h"
#include "framework/visuals/dw_engine.h"
#include "framework/visuals/stored_query.h"
#include "platform/charts/page_call.h"
#include "tests/support/company_session.h"
#include "tests/support/local_http_server.h"

using testing::ElementsAre;

namespace {

class Engine : public testing::Test {
protected:
    Engine() {
        company_.Database.Driver().Execute(
            u"CREATE TABLE DENEME (KOD varchar(20), TUTAR float, ADET int, GUN datetime)"_s);
        // The rows hold the awkward cases: a code with the filter separator '|', one with an
        // apostrophe, a lower-case one, a negative amount, and NULL in TUTAR and GUN. ADET runs
        // from 1 to 5, so its sum of 15 later shows that no row was deleted or changed.
        ExecuteSql(
            u"INSERT INTO DENEME VALUES ('A',20.5,1,'2025-01-15'),('B',1500,2,'2025-02-15'),"
            "('xaby',100,3,NULL),('A|B',NULL,4,NULL),('O''NEIL',-3,5,NULL)"_s);
    }

    // Stores a data set and a visual under the same id, so one number finds both. The query is
    // written without its leading SELECT. The apostrophe in the title makes the expected scripts
    // show the escaping.
    static void Define(int id, const QString& query, TGorselTipi kind = gtTablo, const QString& first = {},
                       const QString& second = {}, const QString& lying = {}) {
        ExecuteSql(Sql(u"INSERT INTO DWVERISETI (INCKEYNO,KOD,VERIKAYNAGI,VTSORGU) VALUES (%1,'V',0,%2)", id, query));
        ExecuteSql(
            Sql(u"INSERT INTO DWGORSEL (INCKEYNO,VERISETIID,GORSELTIPI,BASLIK,BASLIK_SAHASI,SAHALAR1,SAHALAR2,"
                "YATAYCUBUK,XSAHABASLIK,YSAHABASLIK,GOSTERGE_MAKSDEGER,GOSTERGE_YESILDEGER2) "
                "VALUES (%1,%1,%2,'Ali''nin','KOD',%3,%4,%5,'x','y',99.5,40)",
                id, int(kind), first, second, lying));
    }

    // Refreshes the data set and joins the first column of the remaining rows with spaces, in the
    // order of the query.
    static QString Codes(TVeriSeti& data, const QStringList& filters = {}) {
        QStringList codes;
        for (data.Refresh(filters); !data.Dataset.Eof(); data.Dataset.Next())
            codes.append(data.Dataset.Field(0)->AsString());
        return codes.join(u' ');
    }

    CompanySession<> company_;
};

TEST_F(Engine, FiltersKeepOnlyMatchingRows) {
    Define(1, u"* FROM DENEME ORDER BY ADET"_s);
    const auto visual = TGorsel::Read(1);
    const QString firstTwo = u"KOD FROM DENEME WHERE ADET<3 ORDER BY ADET"_s;
    // A filter reads field|operator|source|value. With source 0 the value follows "e|" and may
    // itself contain '|'; with source 1 the rest is a query. IN and NI take the rows of that query
    // as a list, while EQ takes the first one, so firstTwo gives ('A','B') for IN but 'A' for EQ.
    // Text is compared without regard to case, and a NULL amount or date fails a comparison. In
    // the last case the query returns no row, so its condition is dropped and the other two are
    // joined with AND.
    const std::tuple<QStringList, QString, QString> cases[] = {
        {{u"KOD|CO|0|e|AB"_s}, u"KOD LIKE '%AB%'"_s, u"xaby"_s},
        {{u"KOD|NC|0|e|AB"_s}, u" NOT KOD LIKE '%AB%'"_s, u"A B A|B O'NEIL"_s},
        {{u"TUTAR|GT|0|e|100"_s}, u"TUTAR > 100"_s, u"B"_s},
        {{u"TUTAR|GE|0|e|100"_s}, u"TUTAR >= 100"_s, u"B xaby"_s},
        {{u"TUTAR|LT|0|e|20,5"_s}, u"TUTAR < 20,5"_s, u"O'NEIL"_s},
        {{u"TUTAR|LE|0|e|20.5"_s}, u"TUTAR <= 20.5"_s, u"A O'NEIL"_s},
        {{u"TUTAR|EQ|0|e|1.500,00"_s}, u"TUTAR = 1.500,00"_s, u"B"_s},
        {{u"GUN|GT|0|e|31.01.2025"_s}, u"GUN > '31.01.2025'"_s, u"B"_s},
        {{u"KOD|IN|1|"_s + firstTwo}, u"KOD IN ('A','B')"_s, u"A B"_s},
        {{u"KOD|NI|1|"_s + firstTwo}, u" NOT KOD IN ('A','B')"_s, u"xaby A|B O'NEIL"_s},
        {{u"KOD|EQ|1|"_s + firstTwo}, u"KOD = 'A'"_s, u"A"_s},
        {{u"KOD|IN|0|e|a"_s}, u"KOD IN ('a')"_s, u"A"_s},
        {{u"KOD|EQ|0|e|A|B"_s}, u"KOD = 'A|B'"_s, u"A|B"_s},
        {{u"KOD|EQ|1|'A|' || 'B'"_s}, u"KOD = 'A|B'"_s, u"A|B"_s},
        {{u"KOD|NE|0|e|B"_s, u"KOD|EQ|1|1 WHERE 1=2"_s, u"ADET|LT|0|e|3"_s}, u"KOD <> 'B' AND ADET < 3"_s, u"A"_s},
    };
    for (const auto& [filters, text, codes] : cases) {
        EXPECT_EQ(Codes(visual->VERISETI, filters), codes) << text.toStdString();
        EXPECT_EQ(visual->VERISETI.Filter, text);
    }
    // A value that is no number for a numeric field, an unknown field and an unknown operator must
    // each raise a warning instead of being ignored.
    for (const QString& wrong : {u"TUTAR|GT|0|e|0 OR 1=1"_s, u"YOK|EQ|0|e|1"_s, u"KOD|=|0|e|A"_s})
        EXPECT_THROW(visual->VERISETI.Refresh({wrong}), EZelvarWarning) << wrong.toStdString();
}

TEST_F(Engine, UnsavedVisualReadsFieldsOfStoredDataSet) {
    Define(1, u"KOD, ADET FROM DENEME"_s);
    // The visual is new and empty, so the field names have to come from the stored data set 1.
    EXPECT_THAT(TDWEngineForTest(std::make_shared<TGorsel>(), 1).GetFields(), ElementsAre(u"KOD", u"ADET"));
}

TEST_F(Engine, StoredQueryThatWritesIsRefused) {
    for (const QString& text :
         {u"1; DELETE FROM DENEME"_s, u"1 DELETE FROM DENEME"_s, u"1delete DENEME"_s, u"* INTO KOPYA FROM DENEME"_s,
          u"1 /* ' */ UPDATE DENEME SET ADET=0 --'"_s, u"1 EXEC('DROP TABLE DENEME')"_s, u"1 SELECT 2"_s,
          u"1; sp_rename 'DENEME','X'"_s, u"SAYAC.NEXTVAL FROM DENEME"_s, u"1 FROM DENEME@UZAK"_s, u"1 SHUTDOWN"_s})
        EXPECT_THROW(StoredQuery{text}, EZelvarWarning) << text.toStdString();
    // Still 1+2+3+4+5, so none of the refused texts reached the table.
    EXPECT_EQ(ReadNumber(u"SELECT SUM(ADET) FROM DENEME"_s), 15);
    // Words inside a string or square brackets do not count as commands. The comment and the
    // closing semicolon are removed, and SELECT is put in front.
    EXPECT_EQ(StoredSelect(u"N'delete; :x' [SET] -- drop\nUNION ALL SELECT (SELECT 'a');"_s),
              u"SELECT N'delete; :x' [SET] UNION ALL SELECT (SELECT 'a')"_s);
}

TEST_F(Engine, EachKindOfVisualIsWrittenAsItsScriptCall) {
    // The query two returns the rows A (20.5, 1) and B (1500, 2); none returns no row but still
    // has its fields.
    const QString two = u"KOD,TUTAR,ADET FROM DENEME WHERE ADET<3 ORDER BY ADET"_s, none = u"* FROM DENEME WHERE 1=2"_s;
    const QString plain = u"],'','',['','',''])"_s, axes = u"],'','',['x','y',''])"_s;
    // The last column is the script text after the title, beginning with the chart number. For
    // gtCubukCizgi that number depends on the field lists and the lying flag: one field gives 2,
    // two fields give 11, two lying fields give 3, and a second list gives 8 or 9. Lying bars put
    // the value before the label. In the table case the carriage return becomes \x0d, the line
    // feed disappears and the backslash is doubled. The failing query gives chart 0 without data.
    const std::tuple<QString, TGorselTipi, QString, QString, QString, QString> cases[] = {
        {two, gtSabit, u"TUTAR"_s, {}, {}, u"6,['20,50'"_s + plain},
        {two, gtSabit, u"ADET"_s, {}, {}, u"6,['1'"_s + plain},
        {none, gtSabit, u"ADET"_s, {}, {}, u"6,["_s + plain},
        {two, gtGauge, u"TUTAR"_s, {}, {}, u"10,[20.5,'A',0,99.5,40,0,0"_s + plain},
        {two, gtPie, u"TUTAR"_s, {}, {}, u"1,[['A',20.5],['B',1500]"_s + plain},
        {two, gtDonut, {}, {}, {}, u"4,["_s + plain},
        {two, gtCubukCizgi, u"ADET"_s, {}, {}, u"2,[['A',1],['B',2]"_s + axes},
        {two, gtCubukCizgi, u"ADET,TUTAR"_s, {}, u"1"_s, u"3,[[[1,'A'],[2,'B']]"_s + axes},
        {two, gtCubukCizgi, {}, u"ADET"_s, {}, u"8,[[['A',1,''],['B',2,'']]"_s + axes},
        {two, gtCubukCizgi, u"ADET,KOD"_s, u"TUTAR"_s, {}, u"9,[[['A',1],['B',2]],[['A',20.5],['B',1500]]"_s + axes},
        {two,
         gtCubukCizgi,
         u"ADET,TUTAR"_s,
         {},
         {},
         u"11,[[['A',1,'ADET'],['B',2,'ADET']],[['A',20.5,'TUTAR'],['B',1500,'TUTAR']]"_s + axes},
        {u"'a\r\n\\' A, '' B"_s,
         gtTablo,
         {},
         {},
         {},
         u"5,[[1,'a\\x0d\\\\','']], [['A',70,false,true],['B',70,false,true]])"_s},
        {u"* FROM YOK"_s, gtRadar, u"ADET"_s, {}, {}, u"0,["_s + axes},
    };
    int id = 0;
    for (const auto& [query, kind, first, second, lying, rest] : cases) {
        Define(++id, query, kind, first, second, lying);
        ExportEntries exports;
        EXPECT_EQ(TDWEngine(VisualRestrictions{{id, {}}}).AddWidgetStr(1, id, false, exports),
                  u"AddWidget('%1','Ali\\'nin',"_s.arg(id) + rest);
    }
    // The parser has to undo the same escapes and accept a number with a negative exponent.
    EXPECT_EQ(ParsePageCall(u"F('a\\x0d\\\\\\'',[-1.5E-7])")[0].text, u"a\r\\'"_s);
}

TEST_F(Engine, ExportHasSeparateCellsAndTooWideTableIsEmpty) {
    Define(1, u"'a=b;c' KOD, 1234.5 TUTAR"_s, gtPie, u"TUTAR"_s);
    Define(2, u"1 A,1 B,1 C,1 D,1 E,1 F,1 G,1 H,1 I,1 J,1 K"_s);
    const TDWEngine engine(VisualRestrictions{{1, {}}, {2, {}}});
    ExportEntries exports;
    EXPECT_EQ(engine.InitWidgetStr(1), u"InitWidget('1','Ali\\'nin',1,true,[''])"_s);
    EXPECT_EQ(engine.AddWidgetStr(7, 1, true, exports), u"RefreshWidget('1',1,[['a=b;c',1234.5]])"_s);
    // Eleven columns are too many for a table: the call carries no rows and describes ten columns.
    const PageValue wide = ParsePageCall(engine.AddWidgetStr(7, 2, false, exports));
    EXPECT_EQ(wide[3].items.size(), 0);
    EXPECT_EQ(wide[4].items.size(), 10);
    // Only the pie left an export, under tab 7 and visual 1. Its amount is formatted text, whereas
    // the script carries the plain number 1234.5.
    ASSERT_EQ(exports.size(), 1);
    EXPECT_THAT(exports[u"7_1"_s].fSutunIsim, ElementsAre(u"KOD"_s, u"TUTAR"_s));
    EXPECT_THAT(exports[u"7_1"_s].fSutunDeger, ElementsAre(ElementsAre(u"a=b;c"_s, u"1.234,50"_s)));
}

TEST_F(Engine, LoadsOnlyTabsOfOneUser) {
    for (const int id : {3, 4, 6}) Define(id, u"1"_s);
    // User 1 owns the tabs 7, 9 and 10, stored out of order; tab 8 belongs to user 2.
    ExecuteSql(u"INSERT INTO DWSEKME (INCKEYNO,SSOUSERID,SIRA) VALUES (9,1,2),(7,1,1),(8,2,1),(10,1,3)"_s);
    ExecuteSql(u"INSERT INTO DWYERLESIM (SEKMEID,GORSELID,SIRANO) VALUES (7,5,2),(7,3,1),(9,4,1),(8,6,1)"_s);
    TDWEngine engine(1);
    // Tabs follow SIRA and visuals follow SIRANO. Tab 10 has no visuals, so it is missing from
    // this text but still counts in SekmeList.
    EXPECT_EQ(engine.PrepareDefaultGraphList(), u"7_3,5#9_4"_s);
    EXPECT_EQ(engine.SekmeList.size(), 3);
    // Visual 5 is placed on a tab but was not defined, so it is found with an empty title. Visual
    // 6 stands on the other user's tab and is found only after PrepareGorselList has run.
    EXPECT_EQ(engine.FindGorsel(5)->BASLIK, QString());
    EXPECT_FALSE(engine.FindGorsel(6));
    EXPECT_THAT(engine.PrepareGorselList(), testing::Contains(u"6=Ali'nin"_s));
    EXPECT_TRUE(engine.FindGorsel(6));
    EXPECT_EQ(TDWEngine(3).PrepareDefaultGraphList(), QString());
}

TEST_F(Engine, RestDataSetSendsLoginAndHeaders) {
    LocalHttpServer server([](const HeardRequest&) {
        return HttpResponse{.Status = 200, .Body = R"({"data":[{"KOD":"A","N":9},{"KOD":"B","N":10}]})"};
    });
    Define(1, {});
    ExecuteSql(
        Sql(u"UPDATE DWVERISETI SET VERIKAYNAGI=2,RCMETHOD=2,RCURL=%1,RCAUTHMETHOD=3,RCSTRPRM1='a',RCSTRPRM2='b',"
            "RCROOT='data',RCHEADER='A||1--B||2--C||3'",
            server.Address()));
    // N must be compared as a number: as text, 10 would come before 9 and B would be lost.
    EXPECT_EQ(Codes(TGorsel::Read(1)->VERISETI, {u"N|GT|0|e|9"_s}), u"B"_s);
    auto headers = server.Requests().at(0).Headers;
    EXPECT_EQ(headers[u"authorization"_s], u"Basic YTpi"_s);
    // The header list does not end with "--", so its last pair, C, is not sent and adds nothing to
    // the text.
    EXPECT_EQ(headers[u"a"_s] + headers[u"b"_s] + headers[u"c"_s], u"12"_s);
}

TEST_F(Engine, ExternalLoginKeepsSemicolonInPassword) {
    Define(1, u"1"_s);
    ExecuteSql(Sql(u"UPDATE DWVERISETI SET VERIKAYNAGI=1,VTADI='D',VTKULADI='U',VTSUNUCUSIFRE=%1",
                   ScrambleTextDir(u"x;Server=y"_s, true)));
    const auto visual = TGorsel::Read(1);
    // Unless the password is quoted in the connection string, the part after its semicolon would
    // be read as a second Server setting.
    const auto login = ConnectionSettings::Parse(
        BuildSqlOleDbConnectionString(u"D"_s, visual->VERISETI.SQLConn.Passw, u"U"_s, u"sunucu"_s));
    EXPECT_EQ(login.Value(u"PWD"), u"x;Server=y"_s);
    EXPECT_EQ(login.Value(u"Server"), u"sunucu"_s);
    // The stored row has no server address, so refreshing stops with a warning before a connection
    // is made.
    EXPECT_THROW(visual->VERISETI.Refresh(), EZelvarWarning);
}

}  // namespace
