/*
 * Drives the difference payroll window on a company whose one employee got a raise between January
 * and February 2023. The set-up writes both months with SQL, plus one old difference line of 77,
 * which shows afterwards whether a run has written anything. The tests fill in the month, click
 * the button and read TBLFPUANTAJ again through Lines(). Answers to message boxes have to be
 * queued with User.Box before the click that makes them appear.
 */
#include <gmock/gmock.h>

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/user_rights.h"
#include "module/wage_codes/fark_hes_form.h"
#include "module/wage_codes/tests/wage_code_window.h"
#include "platform/controls/standard.h"
#include "tests/support/payroll_month.h"
#include "tests/support/printers.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Employee 1001 earned 30,000 in January 2023; now it is February and he earns 36,000.
void CreateCompanyWithRaise(SqlDriver& driver) {
    CreateTestCompany(driver, 2023, 1);
    driver.Execute(u"UPDATE TBLSIRKET SET SIMDIKIAY = 2 WHERE ISYERI = '01'"_s);
    // February is a copy of January: its own rows go first, then each column but the
    // auto-increment one and AY is copied and AY becomes 2. Taking the names from the table lets
    // the copy follow a changed schema.
    for (const QString& table : {u"TBLSICILAY"_s, u"TBLHESAP"_s, u"TBLHESAPDET"_s, u"TBLGLOB"_s}) {
        QStringList columns;
        const auto rows = driver.Execute(u"SELECT * FROM "_s + table);
        for (const SqlColumn& column : rows->Columns())
            if (!column.autoIncrement && column.name != u"AY") columns.append(column.name);
        driver.Execute(u"DELETE FROM %1 WHERE AY = 2"_s.arg(table));
        driver.Execute(u"INSERT INTO %1 (AY, %2) SELECT 2, %2 FROM %1 WHERE AY = 1"_s.arg(table, columns.join(u',')));
    }
    driver.Execute(u"UPDATE TBLSICILAY SET UCRETI = 36000 WHERE AY = 2"_s);
    driver.Execute(u"INSERT INTO TBLPUAN (ISYERI, SICILNO, YIL, AY, AYICI) VALUES ('01', '1001', 2023, 1, 0)"_s);
    driver.Execute(
        u"INSERT INTO TBLFPUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO, TUTAR) VALUES "
        "('01', '1001', 2023, 1, 0, 1, 1, 77)"_s);
}

class DifferencePayroll : public testing::Test, protected PayrollModuleAtWork {
protected:
    DifferencePayroll() : PayrollModuleAtWork(CreateCompanyWithRaise) {}

    QStringList Lines() { return Rows(u"SELECT TIP, SIRA_NO, DEGER, TUTAR FROM TBLFPUANTAJ ORDER BY 1, 2"_s); }
};

}  // namespace

TEST_F(DifferencePayroll, PaysAPastMonthByTheNewWage) {
    auto& form = Open<TFarkHesForm>();
    KeepPicture(form, "difference_payroll");
    EXPECT_EQ(form.Ay->Text() + u'.' + form.Yil->Text(), u"1.2023");
    // There is no month 13, so the focus goes back to the month and the 77 stays.
    form.Ay->SetText(u"13"_s);
    ClickOn(*form.Tamam);
    EXPECT_TRUE(form.Ay->Focused());
    EXPECT_THAT(Lines(), ElementsAre(u"1|1|0|77"_s));

    form.Ay->SetText(u"1"_s);
    User.Box(mrNo);
    ClickOn(*form.Tamam);
    EXPECT_THAT(Lines(), ElementsAre(u"1|1|0|77"_s));
    // The Yes is for the question, the Ok for the closing message. The new line is 36,000 - 30,000
    // = 6,000, and it takes the place of the 77.
    User.Box(mrYes).Box(mrOk);
    ClickOn(*form.Tamam);
    Settle();
    EXPECT_THAT(Lines(), ElementsAre(u"1|1|0|6000"_s));
    EXPECT_EQ(User.Shown.last(), u"İşlem tamamlandı.");
}

// A net of 1,000 more is a gross of 1,000 / 0.85: the lines of the wage, 6,000, grow with it.
TEST_F(DifferencePayroll, ANetRaiseBecomesGross) {
    // NETI becomes 21,000 in January and 22,000 in February. UCRETI still differs by 6,000, and
    // 6,000 / 0.85 = 7,058.82.
    Change(u"UPDATE TBLSICILAY SET NETTENGIT = 'E', NETI = 20000 + AY * 1000"_s);
    auto& form = Open<TFarkHesForm>();
    User.Box(mrYes).Box(mrOk);
    ClickOn(*form.Tamam);
    Settle();
    EXPECT_THAT(Lines(), ElementsAre(u"1|1|0|7058.82"_s));
}

TEST_F(DifferencePayroll, WithoutTheRightForThatMonthAllStaysAsItWas) {
    TRightsTree rights;
    const QString key = MakeRightKey(PayrollModule, 110);
    rights.FindRecord(key);
    rights.AddRecord(key, {.view = u'E', .insert = u'E', .edit = u'E', .remove = u'E'});
    // The record grants all four rights, but these dates span February to December 2023 and the
    // window works on January.
    Company->SetZelUser_tKilit_Bas(EncodeDate(2023, 2, 1));
    Company->SetZelUser_TKilit_Bit(EncodeDate(2023, 12, 31));
    AttachHostSession(*MakeDataGlobal(&*Company, &rights, 0, nullptr));
    auto& form = Open<TFarkHesForm>();
    Company->SetAdminMi(false);
    User.Box(mrYes).Box(mrOk);
    ClickOn(*form.Tamam);
    Settle();
    EXPECT_THAT(Lines(), ElementsAre(u"1|1|0|77"_s));
    // Both queued answers were used, so the run did get past its question.
    EXPECT_THAT(User.Shown, testing::SizeIs(2));
}
