/*
 * Runs the formulas of payroll items against a small company with one employee. One test gets a
 * formula's result directly through Value(), one lets RunMonth() write the results into the
 * payroll lines, and one takes the way of difference payrolls. All of them work on the same item,
 * type 2 number 5, whose formula columns are replaced by Write() between the runs.
 */
#include <gmock/gmock.h>

#include "module/wage_codes/script_manager.h"
#include "module/wage_codes/tests/wage_code_window.h"
#include "tests/support/payroll_month.h"
#include "tests/support/printers.h"

using testing::ElementsAre;

namespace {

// Employee 1001 of the small test company has an allowance with a formula.
class ItemFormulas : public testing::Test, protected PayrollModuleAtWork {
protected:
    ItemFormulas()
        : PayrollModuleAtWork([](SqlDriver& driver) {
              CreateTestCompany(driver, 2023, 1);
              // The item needs its name in the catalogue, since the error message for a failing
              // formula quotes it.
              driver.Execute(u"INSERT INTO KYKM_AD (TIP, SIRA_NO, KYKM_ADI) VALUES (2, 5, 'YOL')"_s);
              driver.Execute(
                  u"INSERT INTO TBLHESAPDET (ISYERI, HESAPKODU, YIL, AY, AYICI, TIP, SIRA_NO, CARPAN, SSK_GUN, "
                  u"IYEDEK2) "
                  "SELECT ISYERI, HESAPKODU, YIL, AY, AYICI, 2, 5, 'X', 'H', 1 FROM TBLHESAPDET"_s);
              // The line of the wage is copied as a line of the allowance with zero amounts, so
              // the employee has two lines in TBLPUANTAJ.
              driver.Execute(
                  u"INSERT INTO TBLPUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO, DEGER, TUTAR, NETI) "
                  "SELECT ISYERI, SICILNO, YIL, AY, AYICI, 2, 5, 0, 0, 0 FROM TBLPUANTAJ"_s);
          }) {}

    void Write(const QString& column, const QString& formula) {
        // The column name is put into the statement, but the formula is bound as a parameter
        // because formulas contain quotes of their own.
        Company.Database.Driver().Execute(u"UPDATE TBLHESAPDET SET %1 = ? WHERE TIP = 2"_s.arg(column),
                                          std::vector<Variant>{formula});
    }
    double Value() {
        TXQuery item(nullptr);
        item.RecSQL(u"SELECT * FROM HESAPDET WHERE TIP = 2"_s);
        return TScriptFacade::DoExecuteTutarScript(item, u"1001"_s);
    }
    void RunMonth() { TScriptFacade::DoControlCarpanScriptRecordsInHesapDetForAllSicils(nullptr, u"01"_s, 2023, 1, 0); }
    QStringList Line() { return Rows(u"SELECT DEGER, TUTAR, NETI FROM TBLPUANTAJ WHERE TIP = 2"_s); }
};

}  // namespace

TEST_F(ItemFormulas, SeeTheMonthOfTheEmployee) {
    // An empty formula and one that never sets RESULT both give 0. The others follow from the
    // data: 30 days * 10 = 300, 30,000 / 4 = 7,500, two payroll lines, and the text "12" & "5",
    // which is read as the number 125. A <br> separates the lines of a formula.
    const std::pair<QString, double> cases[] = {
        {u""_s, 0},
        {u"a = 5"_s, 0},
        {u"x = PuantajBilgileri.SSKNormalGun<br>RESULT = x * 10"_s, 300},
        {u"If UcretNevi = \"A\" Then RESULT = Ucreti / 4"_s, 7500},
        {u"RESULT = SirketBilgileriQuery.FieldByName(\"FARKYIL\").AsInteger"_s, 2023},
        {u"ZelDB.RecSQL \"SELECT COUNT(*) FROM TBLPUANTAJ WHERE SICILNO='\" & SicilNo & \"'\"<br>RESULT = ZelDB.Fields(0).AsFloat"_s,
         2},
        {u"RESULT = \"12\" & \"5\""_s, 125},
    };
    for (const auto& [formula, value] : cases) {
        Write(u"TUTARSCRIPT"_s, formula);
        EXPECT_EQ(Value(), value) << formula.toStdString();
    }
    // The formulas may read the settings row, but it must not be left in an edit state.
    EXPECT_EQ(MirMainForm->xqPerGenel->State(), TDataSetState::Browse);
}

TEST_F(ItemFormulas, WriteTheLinesOfAMonth) {
    // 30 days * 10.125 = 303.75, written to both TUTAR and NETI while DEGER stays 0.
    Write(u"TUTARSCRIPT"_s, u"RESULT = SSKNormalGun * 10.125"_s);
    RunMonth();
    EXPECT_THAT(Line(), ElementsAre(u"0|303.75|303.75"_s));

    Write(u"TUTARSCRIPT"_s, u"RESULT = 1<br>RESULT = Yok.Olan"_s);
    try {
        RunMonth();
        FAIL();
    } catch (const Exception& error) {
        EXPECT_TRUE(error.Message().startsWith(u"Sicil 1001, YOL (2/5), satır 2: "_s)) << error.Message().toStdString();
    }
    EXPECT_THAT(Line(), ElementsAre(u"0|303.75|303.75"_s));

    // A value formula alone is for difference payrolls and for the entry.
    Write(u"CARPAN"_s, u"M"_s);
    Write(u"GUNHES"_s, u"X"_s);
    Write(u"GUNSCRIPT"_s, u"RESULT = 7"_s);
    // TUTARSCRIPT still holds the failing formula, so a run that took it up would throw here.
    RunMonth();
    EXPECT_THAT(Line(), ElementsAre(u"0|303.75|303.75"_s));
}

TEST_F(ItemFormulas, GiveADifferencePayrollWhatIsOwedBeyondThatPaid) {
    Change(
        u"INSERT INTO TBLFPUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO) VALUES ('01', '1001', 2023, 1, 0, 2, 5)"_s);
    // With 100 already paid, a formula result of 250 leaves 150 to pay. A result of 90 would leave
    // -10, and the line gets 0.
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
