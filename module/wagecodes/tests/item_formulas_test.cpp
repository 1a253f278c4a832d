/*
 * Runs wage item formulas against a small company in a test database and compares the amounts they
 * yield. The fixture adds one allowance, type 2 number 5, and a zero payroll line for it. A test
 * stores a formula in that item with Write, then either evaluates it directly with Value or runs
 * the month, which writes the payroll line that Line reads back. Statements go straight to the
 * database, so an edit takes effect in the next evaluation or run, and what one run leaves behind
 * is the starting point of the next one in the same test.
 */
#include <gmock/gmock.h>

#include "framework/data/sql.h"
#include "module/wagecodes/script_manager.h"
#include "tests/support/payroll_desktop.h"
#include "tests/support/payroll_month.h"
#include "tests/support/printers.h"

using testing::ElementsAre;

namespace {

// Employee 1001 of the small test company has an allowance with a formula.
class ItemFormulas : public testing::Test, protected PayrollDesktop {
protected:
    // The item and its payroll line are copied from the rows the company already has, so they get
    // its company, wage code, period and employee without naming them here. The line must exist
    // beforehand with zeros, because the tests compare exactly what a run makes of it.
    ItemFormulas()
        : PayrollDesktop([](SqlDriver& driver) {
              CreateTestCompany(driver, 2023, 1);
              driver.Execute(u"INSERT INTO KYKM_AD (TIP, SIRA_NO, KYKM_ADI) VALUES (2, 5, 'YOL')"_s);
              driver.Execute(
                  u"INSERT INTO TBLHESAPDET (ISYERI, HESAPKODU, YIL, AY, AYICI, TIP, SIRA_NO, CARPAN, SSK_GUN, "
                  u"IYEDEK2) "
                  "SELECT ISYERI, HESAPKODU, YIL, AY, AYICI, 2, 5, 'X', 'H', 1 FROM TBLHESAPDET"_s);
              driver.Execute(
                  u"INSERT INTO TBLPUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO, DEGER, TUTAR, NETI) "
                  "SELECT ISYERI, SICILNO, YIL, AY, AYICI, 2, 5, 0, 0, 0 FROM TBLPUANTAJ"_s);
          }) {}

    // The column name is pasted into the statement, but the formula is bound as a parameter, so
    // the quotes inside a formula need no doubling. The filter on type 2 leaves items of other
    // types, such as the deduction 3/7 of a later test, as they are.
    void Write(const QString& column, const QString& formula) {
        Company.Database.Driver().Execute(u"UPDATE TBLHESAPDET SET %1 = ? WHERE TIP = 2"_s.arg(column),
                                          std::vector<Variant>{formula});
    }
    // Evaluates the amount formula for employee 1001 and returns the number without going through
    // a payroll line. The item is read afresh on each call, so it has the formula written last.
    double Value() {
        TXQuery item(nullptr);
        item.RecSQL(u"SELECT * FROM HESAPDET WHERE TIP = 2"_s);
        return TScriptFacade::DoExecuteTutarScript(item, u"1001"_s);
    }
    void RunMonth() { TScriptFacade::DoControlCarpanScriptRecordsInHesapDetForAllSicils(nullptr, u"01"_s, 2023, 1, 0); }
    // Returns the message of an Exception, or an empty text if the work succeeds. A check for the
    // start of a message therefore fails too when nothing was thrown.
    static QString Failure(const std::function<void()>& work) {
        try {
            work();
        } catch (const Exception& error) {
            return error.Message();
        }
        return {};
    }
    // Gives one text per allowance line with value, amount and net joined by bars, as in
    // 0|303.75|303.75.
    QStringList Line() { return Rows(u"SELECT DEGER, TUTAR, NETI FROM TBLPUANTAJ WHERE TIP = 2"_s); }
};

}  // namespace

// A formula is one text with <br> between its lines, and its result is what it assigns to RESULT.
// Without an assignment the result is 0, as the first two cases show. In the cases with a loop
// each pass shifts the earlier result, so that every pass leaves a trace: 30,000 * 2 and 30,000 *
// 3 give 60,000 * 10 + 90,000 = 690,000.
TEST_F(ItemFormulas, CanReadTheEmployeesMonth) {
    const std::pair<QString, double> cases[] = {
        {u""_s, 0},
        {u"a = 5"_s, 0},
        {u"x = PuantajBilgileri.SSKNormalGun<br>RESULT = x * 10"_s, 300},
        {u"If UcretNevi = \"A\" Then RESULT = Ucreti / 4"_s, 7500},
        {u"RESULT = SirketBilgileriQuery.FieldByName(\"FARKYIL\").AsInteger"_s, 2023},
        {u"ZelDB.RecSQL \"SELECT COUNT(*) FROM dbo.PUANTAJ WHERE SICILNO='\" & SicilNo & \"'\"<br>RESULT = ZelDB.Fields(0).AsFloat"_s,
         2},
        {u"ZelDB.Params(0) = SicilNo<br>ZelDB.SQL.Text = \"SELECT SICIL.ADI, M.* FROM SICIL (NOLOCK), SICILAY M WITH "
         "(NOLOCK) LEFT JOIN KYKM_AD K ON K.TIP = 2 AND K.SIRA_NO = 5 WHERE SICIL.SICILNO = M.SICILNO AND M.SICILNO = "
         "$0;\"<br>"
         "ZelDB.Open<br>RESULT = ZelDB.FieldByName(\"UCRETI\").AsFloat"_s,
         30000},
        {u"Set Q = ZelvarCore.ZelLibDB.GetNewQuery<br>Q.RecSQL \"SELECT ISYERI FROM SICIL WHERE EXISTS (SELECT * FROM "
         "PERGENEL) ORDER BY 1\"<br>Do Until Q.EOF<br>RESULT = RESULT * 100 + Q.Fields(0).AsInteger<br>Q.Next<br>Loop"_s,
         1},
        // The same query is opened again with another parameter.
        {u"Set Q = ZelvarCore.ZelLibDB.GetNewQuery<br>Q.SQL.Text = \"SELECT UCRETI * #0 FROM SICILAY WHERE SICILNO = "
         u"$1\""
         "<br>Q.Params(1) = SicilNo<br>For i = 2 To 3<br>Q.Params(0) = i<br>Q.Close<br>Q.Open<br>"
         "RESULT = RESULT * 10 + Q.Fields(0).AsFloat<br>Next"_s,
         690000},
        {u"ZelDB.Params(0) = 1<br>ZelDB.RecSQL \"SELECT #0 X FROM SICIL\"<br>For i = 2 To 3<br>ZelDB.Active = "
         u"False<br>ZelDB.Params(0) = i<br>"
         "ZelDB.Active = True<br>RESULT = RESULT * 10 + ZelDB.Fields(0).AsInteger<br>Next"_s,
         23},
        {u"ZelDB.RecSQL \"SELECT COUNT(*) + 7 FROM \" & ZelvarCore.ZelLibDB.CrossDBTableName(\"ZELVAR\", \"DOVIZ\")<br>"
         "RESULT = ZelDB.Fields(0).AsInteger"_s,
         7},
        {u"RESULT = ZelvarCore.ZelLibWin32.TamSayi(2.345, 2) + ZelvarCore.ZelLibDate.Ay(\"15.03.2023\")"_s, 5.35},
        {u"RESULT = \"12\" & \"5\""_s, 125},
    };
    // A head office sees all companies, but a formula reads only the one that is calculated.
    Change(u"INSERT INTO TBLSICIL (ISYERI, SICILNO, ADI) VALUES ('02', '1001', 'BAŞKA')"_s);
    // The namesake 1001 in company 02 would show up in the loop over SICIL: two companies would
    // make it 1 * 100 + 2 = 102 instead of 1.
    Company.Database.LogIn(u"01"_s, true);
    for (const auto& [formula, value] : cases) {
        Write(u"TUTARSCRIPT"_s, formula);
        EXPECT_EQ(Value(), value) << formula.toStdString();
    }
    // The formulas above ran queries of their own, one of them on PERGENEL. The query that the
    // main form holds must still be open for browsing afterwards.
    EXPECT_EQ(MirMainForm->xqPerGenel->State(), TDataSetState::Browse);
}

// The runs build on each other: 30 days * 10.125 give 303.75, and this amount is what the later
// failing or skipped runs have to leave in place.
TEST_F(ItemFormulas, WriteTheLinesOfAMonth) {
    Write(u"TUTARSCRIPT"_s, u"RESULT = SSKNormalGun * 10.125"_s);
    RunMonth();
    EXPECT_THAT(Line(), ElementsAre(u"0|303.75|303.75"_s));

    // The run is for January, so an item meant for month 6 gets 0. The 303.75 of the run before
    // must be overwritten, not just left out.
    Write(u"YARDIMAYI"_s, u"6"_s);
    RunMonth();
    EXPECT_THAT(Line(), ElementsAre(u"0|0|0"_s)) << "it is paid in June";
    Write(u"YARDIMAYI"_s, u"1"_s);
    RunMonth();

    // The first line has already set RESULT to 1 when the second one fails. The payroll line still
    // keeps 303.75, so a partial result is not stored.
    Write(u"TUTARSCRIPT"_s, u"RESULT = 1<br>RESULT = Yok.Olan"_s);
    EXPECT_TRUE(Failure([this] { RunMonth(); }).startsWith(u"Sicil 1001, YOL (2/5), satır 2: "_s));
    EXPECT_THAT(Line(), ElementsAre(u"0|303.75|303.75"_s));

    // Errors name the line as the editor counts it. For a result that is no number, they name no line.
    const std::pair<QString, QString> failures[] = {
        {u"<br><br>RESULT = 1 / 0"_s, u"Sicil 1001, YOL (2/5), satır 3: "_s},
        {u"a = 1<br>RESULT = (a"_s, u"Sicil 1001, YOL (2/5), satır 2: "_s},
        {u"RESULT = \"çok\""_s, u"Sicil 1001, YOL (2/5), formülün sonucu (RESULT) sayı değil: "_s},
    };
    // Only the start of each message is compared, since the rest is the description of the error
    // itself.
    for (const auto& [formula, start] : failures) {
        Write(u"TUTARSCRIPT"_s, formula);
        EXPECT_EQ(Failure([this] { RunMonth(); }).left(start.size()), start);
    }

    // This run doesn't calculate an item that has only a value formula. Difference payrolls and the payroll window do.
    Write(u"CARPAN"_s, u"M"_s);
    Write(u"GUNHES"_s, u"X"_s);
    Write(u"GUNSCRIPT"_s, u"RESULT = 7"_s);
    RunMonth();
    EXPECT_THAT(Line(), ElementsAre(u"0|303.75|303.75"_s));
}

// The entry on 3 February is after the calculated January, so the line stays at 0 although the
// formula gives 42.
TEST_F(ItemFormulas, PayNothingInAMonthBeforeTheEmployeesEntry) {
    Change(u"UPDATE TBLSICIL SET GIRISTAR = '2023-02-03'"_s);
    Write(u"TUTARSCRIPT"_s, u"RESULT = 42"_s);
    RunMonth();
    EXPECT_THAT(Line(), ElementsAre(u"0|0|0"_s));
}

// 30,000 less 4,500 premium, 2,548.98 income tax, 151.74 stamp tax and the deduction of a day's wage are 21,799.28.
TEST_F(ItemFormulas, CountAllLinesExceptTheirOwn) {
    // Adds a deduction, type 3 number 7, of 30,000 / 30 = 1,000. It is copied from the allowance,
    // so it belongs to the same period, and it needs its own zero line in the payroll too.
    Change(
        u"INSERT INTO TBLHESAPDET (ISYERI, HESAPKODU, YIL, AY, AYICI, TIP, SIRA_NO, CARPAN, TUTARSCRIPT, SSK, GV, DV) "
        u"SELECT "
        "ISYERI, HESAPKODU, YIL, AY, AYICI, 3, 7, 'X', 'RESULT = Ucreti / 30', 'E', 'E', 'E' FROM TBLHESAPDET WHERE "
        "TIP = 2; INSERT "
        "INTO KYKM_AD (TIP, SIRA_NO, KYKM_ADI) VALUES (3, 7, 'AİDAT'); INSERT INTO TBLPUANTAJ (ISYERI, SICILNO, YIL, "
        "AY, AYICI, TIP, SIRA_NO, DEGER, TUTAR, NETI) SELECT ISYERI, SICILNO, YIL, AY, AYICI, 3, 7, 0, 0, 0 FROM "
        "TBLPUANTAJ WHERE TIP = 2"_s);
    Write(u"TUTARSCRIPT"_s, u"RESULT = NetUcreti / 10"_s);
    // A tenth of 21,799.28 is 2,179.928, stored as 2179.93. The second run starts with that amount
    // in the line. If the item counted its own line, the net wage and with it the result would
    // grow from run to run.
    for (int run = 0; run < 2; ++run) {
        RunMonth();
        EXPECT_THAT(Line(), ElementsAre(u"0|2179.93|2179.93"_s));
    }
    // The tolerance accepts the result both rounded and unrounded, as 2,179.928 is 0.002 away.
    EXPECT_NEAR(Value(), 2179.93, 0.006);
}

// With 100 already paid, a formula result of 250 leaves a difference of 150. A result of 90 would
// leave -10, which becomes 0, so nothing is taken back, and the 150 of the first run is replaced.
TEST_F(ItemFormulas, PayADifferenceOnlyBeyondWhatWasPaid) {
    Change(
        u"INSERT INTO TBLFPUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO) VALUES ('01', '1001', 2023, 1, 0, 2, 5)"_s);
    Change(u"UPDATE TBLPUANTAJ SET TUTAR = 100 WHERE TIP = 2"_s);
    Write(u"TUTARSCRIPT"_s, u"RESULT = 250"_s);
    const auto run = [this] {
        TFarkScriptManager({.FarkYil = 2023, .FarkAy = 1, .SimdikiYil = 2023, .SimdikiAy = 1}).DoExecuteForAllSicils();
        return Rows(u"SELECT DEGER, TUTAR FROM TBLFPUANTAJ"_s);
    };
    EXPECT_THAT(run(), ElementsAre(u"0|150"_s));
    Write(u"TUTARSCRIPT"_s, u"RESULT = 90"_s);
    EXPECT_THAT(run(), ElementsAre(u"0|0"_s));
}

TEST_F(ItemFormulas, RunForOneEmployeeOrForAllUntilOneFails) {
    for (const QString& number : {u"'1002'"_s, u"'1003'"_s})
        for (const QString& table : {u"TBLSICIL"_s, u"TBLSICILEK"_s, u"TBLSICILAY"_s, u"TBLPUANTAJ"_s})
            CopyRows(Driver(), table, u"SICILNO"_s, number, u"SICILNO = '1001'"_s);
    // Employee 1002 gets 20 days and 20,000 instead of 30 days and 30,000. This tells the
    // employees apart in the amounts: the premium is 3,000 for 1002 and 4,500 for the others.
    Change(u"UPDATE TBLPUANTAJ SET DEGER = 20, TUTAR = 20000 WHERE SICILNO = '1002' AND TIP = 1"_s);
    const auto amounts = [this] { return Rows(u"SELECT TUTAR FROM TBLPUANTAJ WHERE TIP = 2 ORDER BY SICILNO"_s); };

    // A variable that one employee's formula sets is unknown to the next employee's.
    Write(u"TUTARSCRIPT"_s, u"kalan = kalan + 1<br>RESULT = kalan * SSKIsciPrimi"_s);
    // The row of SICILAY selects the employee. The other two lines must stay at 0 after this run.
    TXQuery one(nullptr);
    one.RecSQL(u"SELECT * FROM SICILAY WHERE SICILNO = '1002'"_s);
    TScriptFacade::DoControlCarpanScriptRecordsInHesapDetForOneSicil(one);
    EXPECT_THAT(amounts(), ElementsAre(u"0"_s, u"3000"_s, u"0"_s));
    RunMonth();
    EXPECT_THAT(amounts(), ElementsAre(u"4500"_s, u"3000"_s, u"4500"_s));

    // For 1001 this is 100 / (30 - 20) = 10, for 1002 a division by zero. The run stops there:
    // 1001 keeps its new 10, while 1002 and 1003 keep the amounts of the run before.
    Write(u"TUTARSCRIPT"_s, u"RESULT = 100 / (SSKNormalGun - 20)"_s);
    EXPECT_TRUE(Failure([this] { RunMonth(); }).startsWith(u"Sicil 1002, YOL (2/5), satır 1: "_s));
    EXPECT_THAT(amounts(), ElementsAre(u"10"_s, u"3000"_s, u"4500"_s));

    // The value formula is evaluated on its own, 20 / 4 = 5, although the amount formula still
    // fails for 1002.
    Write(u"GUNSCRIPT"_s, u"RESULT = SSKNormalGun / 4"_s);
    TXQuery item(nullptr);
    item.RecSQL(u"SELECT * FROM HESAPDET WHERE TIP = 2"_s);
    EXPECT_EQ(TScriptFacade::DoExecuteDegerScript(item, u"1002"_s), 5);
}
