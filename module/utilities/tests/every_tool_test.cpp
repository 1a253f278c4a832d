// Tests that every run over many employees must pass, whatever it changes.

#include "framework/data/sql.h"
#include "module/utilities/tests/tools_desktop.h"

namespace {

// One row of the table below: the program to run, the entries typed into it and the rows it must
// leave. The first test appends conditions to `check`, so that SELECT has to end inside its WHERE
// clause, without GROUP BY or ORDER BY.
struct Tool {
    int program;
    const char* entries;
    const char* check;  // a SELECT whose rows are limited to January of company 01
    const char* expected;
    const char* setupStatement = "";
    // Handed to Break() to pick the statement that fails. Where it names no employee, as for 126,
    // the failure test doesn't look for 1013 in the message.
    const char* lastStatement = "'1013'";  // part of the statement that writes the last employee
    // False for 191 and 212, which end without a closing box, so Run() queues no OK for them.
    bool saysDone = true;
};
// PrintToStringParamName turns this output into the test's name, so a program number may stand in
// the table only once.
void PrintTo(const Tool& tool, std::ostream* out) { *out << tool.program; }

// An item is written as TIP * 10 + SIRA_NO: 25 is TIP 2, SIRA_NO 5. That is unambiguous only while
// SIRA_NO stays below 10.
#define LINE(columns, item) \
    "SELECT " columns " FROM TBLPUANTAJ WHERE SICILNO = '1009' AND TIP * 10 + SIRA_NO IN (" item ")"
constexpr const char* TaxFreeFares = "UPDATE TBLHESAPDET SET SSK='H', GV='H', DV='H' WHERE TIP = 2 AND SIRA_NO = 2";

// In the first row the 1,000 is a net amount: 1,000 / 0.71491 = 1,398.78 goes to TUTAR, and NETI
// keeps the 1,000. In row 217 the 25 units worth 3,750 leave item 21 for item 16.
const Tool Tools[] = {
    {124, "kyks=1 kykno=5 dts=1 bn=1 sabit=1000", LINE("ROUND(TUTAR, 1), NETI", "25"), "1398.8|1000"},
    // Half of the net pay: 22,104.67 for the wage and 5,250 × 0.71491 for the allowances.
    {125, "neOran=50", LINE("ROUND(TUTAR, 0)", "31"), "12929",
     "UPDATE TBLPUANTAJ SET TUTAR = 0 WHERE TIP = 3 AND SIRA_NO = 1"},
    {126, "KYKHRadioGroup=3",
     "SELECT TIP, SUM(DEGER + TUTAR + NETI) FROM TBLPUANTAJ WHERE TIP IN (1, 4) AND SICILNO = '1009'", "1|0 4|70",
     "UPDATE TBLPUANTAJ SET TUTAR = 70 WHERE TIP = 4", "UPDATE PUANTAJ"},
    {127, "kyks=2 KYKNo=2 DegerTutar=1 Sabit=250",
     "SELECT TIP, SIRA_NO, DEGER, TUTAR FROM TBLSABITKYK WHERE SICILNO IN ('1001', '1009')", "3|2|0|250 3|2|0|250",
     "INSERT INTO TBLSABITKYK VALUES ('01', '1001', 3, 2, 0, 9), ('02', '1001', 3, 2, 0, 9)"},
    // The gross for a net of 35,000: 26,005.50 + (35,000 - 22,104.67) / 0.71491.
    {186, "", "SELECT ROUND(SUM(TUTAR), 0) FROM TBLPUANTAJ WHERE SICILNO = '1003' AND TIP = 1", "44043",
     "UPDATE TBLSICILAY SET UCRETI = 1, NETTENGIT = 'E', NETI = 35000 WHERE SICILNO IN ('1003', '1013'); UPDATE "
     "TBLPUANTAJ SET TUTAR = 1 WHERE SICILNO = '1003' AND TIP = 1 AND DEGER > 0"},
    // Ten hours of overtime at 1.5 times the hourly wage of 26,005.50 / 225.
    {191, "Ay=12 Yil=2024", LINE("DEGER, TUTAR", "15, 22"), "10|1733.7 0|900",
     "UPDATE TBLPUANTAJ SET DEGER = 10, TUTAR = 900 WHERE YIL = 2024 AND TIP * 10 + SIRA_NO IN (15, 22)", "'1013'",
     false},
    {203, "SiraNo1=2 SiraNo2=5 nedtYardBrut=4 heskod=AYLIK", LINE("TUTAR, NETI", "22, 35"), "500|500 500|500",
     "UPDATE TBLHESAPDET SET FYEDEK2 = 15 WHERE TIP = 3 AND SIRA_NO = 5; UPDATE TBLPUANTAJ SET TUTAR = 0 WHERE TIP = "
     "2; "
     "UPDATE TBLPUANTAJ SET TUTAR = 500 WHERE TIP = 3 AND SIRA_NO = 5"},
    {212, "HesKy=1 ProKzGrup=1 ProvKy=2 KesSiraNo=5 heskod=AYLIK", LINE("DEGER, TUTAR", "22, 35"),
     "30|26005.5 0|26005.5", TaxFreeFares, "'1013'", false},
    {213, "KzGrup=1 HesKy=1 ProKzGrup=1 ProvKy=2 FarkKy=1 FarkSira=5 KesSiraNo=5 BasAy=12 BasYil=2024 heskod=AYLIK",
     LINE("TUTAR", "25, 35"), "750 750"},
    {217, "kykmradio=1 HesKy=1 KYRadio=0 TargetSira=6", LINE("DEGER, TUTAR", "16, 21"), "25|3750 0|0"},
    {218, "FarkSira=1 heskod=AYLIK", "SELECT ROUND(SUM(TUTAR), 2) FROM TBLPUANTAJ WHERE SICILNO = '1009' AND TIP = 1",
     "26005.5", "UPDATE TBLPUANTAJ SET TUTAR = TUTAR - 0.03 WHERE TIP = 1 AND SIRA_NO = 2"},
    {223, "", "SELECT ROUND(SUM(TUTAR), 0) FROM TBLPUANTAJ WHERE SICILNO = '1003' AND TIP = 1", "44043",
     "UPDATE TBLPUANTAJ SET TUTAR = 0 WHERE SICILNO = '1003' AND TIP = 1"},
    {239, "KYKMList=11", LINE("ROUND(TUTAR, 1), NETI", "25"), "1398.8|1000",
     "UPDATE TBLPUANTAJ SET TUTAR = 1000, NETI = 1000 WHERE TIP = 2 AND SIRA_NO = 5"},
};

class EveryTool : public testing::TestWithParam<Tool>, protected ToolsDesktop {
protected:
    void SetUp() override {
        // The history comes before the row's own setup, because the setup of 191 updates lines of
        // 2024.
        AddHistory(Driver(), 1);
        if (*GetParam().setupStatement) Do(GetParam().setupStatement);
    }

    QString Run(bool saysSomething, bool mayAsk = true) {
        // 126 and 191 ask a question first, so Yes is queued before OK. The question is the first
        // line of the returned text; section() starts at field 1 to drop it, or at 0 to keep
        // everything.
        const bool asksFirst = mayAsk && (GetParam().program == 126 || GetParam().program == 191);
        std::vector<TModalResult> boxes;
        if (asksFirst) boxes.push_back(mrYes);
        if (saysSomething) boxes.push_back(mrOk);
        return RunTool(GetParam().program, QString::fromUtf8(GetParam().entries), boxes).section(u'\n', asksFirst);
    }

    QStringList PayrollRows(const QString& condition = u"1 = 1"_s) {
        // TBLSABITKYK has no year, so that part is cut out of the condition. The cut matches exact
        // text: a caller that words its condition differently needs a change here too.
        QStringList rows = Rows(u"SELECT * FROM TBLSABITKYK WHERE "_s + QString(condition).remove(u" OR YIL = 2024"_s));
        for (const QString& table : {u"TBLPUANTAJ"_s, u"TBLSICILAY"_s, u"AVANSPUAN"_s, u"AVANSPUANTAJ"_s})
            rows += Rows(Sql(u"SELECT * FROM %1 WHERE %2", Raw(table), Raw(condition)));
        rows.sort();
        return rows;
    }
};

}  // namespace

INSTANTIATE_TEST_SUITE_P(Program, EveryTool, testing::ValuesIn(Tools), testing::PrintToStringParamName());

TEST_P(EveryTool, ChangesOnlyItsCompanyAndMonth) {
    const QString others = u"ISYERI = '02' OR YIL = 2024"_s;
    const QStringList untouched = PayrollRows(others);
    EXPECT_EQ(Run(GetParam().saysDone), GetParam().saysDone ? Done : QString());
    QString check = QString::fromUtf8(GetParam().check) + u" AND ISYERI = '01'"_s;
    if (check.contains(u"PUANTAJ")) check += u" AND YIL = 2025"_s;
    if (check.startsWith(u"SELECT TIP, SUM")) check += u" GROUP BY TIP"_s;
    EXPECT_EQ(Shown(check), QString::fromUtf8(GetParam().expected));
    EXPECT_EQ(PayrollRows(others), untouched);

    // The same entries again must end in the same rows: 218 may not add the gap twice, nor 217
    // move its emptied line over the filled one.
    const QStringList once = PayrollRows();
    Run(GetParam().saysDone, GetParam().program != 126);  // no lines are left that 126 could ask about
    EXPECT_EQ(PayrollRows(), once);
}

TEST_P(EveryTool, ChangesNothingWithoutTheRight) {
    const QStringList before = PayrollRows();
    // Only viewing is granted. The refusal comes before any question, hence mayAsk is false and a
    // single OK is enough.
    Allow(GetParam().program, {.view = u'E'});
    EXPECT_FALSE(Run(true, false).contains(Done));
    EXPECT_EQ(PayrollRows(), before);
}

TEST_P(EveryTool, FailureAtLastEmployeeUndoesWholeRun) {
    const QStringList before = PayrollRows();
    const QString last = QString::fromUtf8(GetParam().lastStatement);
    Break(last);
    // A failure is shown in a box even by the programs that otherwise end silently, so an OK is
    // queued whatever saysDone says.
    const QString said = Run(true);
    EXPECT_TRUE(said.startsWith(u"İşlem tamamlanamadı!") && said.contains(u"Disk dolu")) << said.toStdString();
    if (last.contains(u"1013")) EXPECT_TRUE(said.contains(u"1013")) << said.toStdString();
    EXPECT_EQ(PayrollRows(), before);
}
