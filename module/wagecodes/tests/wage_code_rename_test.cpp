/*
 * Renames wage codes through the dialog, as a user would, and compares the company's tables before
 * and after. Everything takes a snapshot of the rows of company 01, and Rename fills in the dialog
 * and confirms its message. The tests cover which rows change, which ones earlier months still
 * need, which input the dialog refuses, and that a failed rename leaves no trace. The recorder
 * keeps the statements sent, so a test clears it before the step whose statements it examines.
 */
#include <gmock/gmock.h>

#include "framework/data/sql.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/xquery.h"
#include "tests/support/payroll_desktop.h"
#include "module/wagecodes/uc_kod_deg_form.h"
#include "platform/controls/standard.h"

using testing::ElementsAre;

namespace {

class WageCodeRename : public testing::Test, protected PayrollDesktop {
protected:
    WageCodeRename() : PayrollDesktop(CreateSampleCompany, Recorded) {}

    // The answer to the message box is set up before the click, since the box appears while the
    // click is handled. It serves the messages of success and of failure alike.
    void Rename(const QString& before, const QString& after) {
        InDialog<TUcKodDegForm>(122, [&](TUcKodDegForm& form) {
            for (const QString& code : {before, after}) {
                Type(code);
                Press("Tab");
            }
            User.Box(mrOk);
            ClickOn(*form.Tamam);
        });
    }
    // All rows of company 01 in the tables that name a wage code.
    QString Everything() {
        QStringList rows;
        for (const QString& table : {u"TBLHESAP"_s, u"TBLHESAPDET"_s, u"HESAPCALSURE"_s, u"KIDHESAP"_s, u"KIDEMDET"_s,
                                     u"TBLPERPROVIZYON"_s, u"TBLSICILAY"_s, u"TBLPUANTAJ"_s, u"TBLSIRKET"_s}) {
            QStringList ofTable = Rows(u"SELECT * FROM %1 WHERE ISYERI = '01'"_s.arg(table));
            ofTable.sort();
            rows += ofTable;
        }
        return rows.join(u'\n');
    }
};

}  // namespace

TEST_F(WageCodeRename, ChangesTheCodeInAllTablesOfTheMonth) {
    Change(u"INSERT INTO HESAPCALSURE VALUES ('01', 'AYLIK', 2025, 1, 0, 2, 2, 5, 2000, 2000)"_s);
    Change(
        u"INSERT INTO TBLPERPROVIZYON (ISYERI, PROVIZYONKODU, HESAPKODU, BRUTNET) VALUES ('01', 'İKR', 'AYLIK', 1)"_s);
    // The snapshot is taken before the December row is added, so that row has to be deleted again
    // before the comparison below.
    const QString before = Everything();
    Change(u"INSERT INTO TBLHESAP (ISYERI, HESAPKODU, YIL, AY, AYICI) VALUES ('01', 'AYLIK', 2024, 12, 0)"_s);
    Recorder().Clear();
    Rename(u"AYLIK"_s, u"B1"_s);

    EXPECT_THAT(User.Shown, ElementsAre(u"İşlem tamamlandı."_s));
    // Statements are sent in capitals, except for quoted texts.
    EXPECT_TRUE(Recorder().Texts().join(u'\n').contains(
        u"Update HESAPDET Set HESAPKODU = 'B1' Where HESAPKODU = 'AYLIK' and (ISYERI = '01') and yil = 2025 and ay = 1 "
        "and ayici = 0;"_s.toUpper()));
    // December 2024 of company 01 and the same code in company 02 are left alone: the rename
    // covers one company and one month.
    EXPECT_THAT(Rows(u"SELECT ISYERI, YIL FROM TBLHESAP WHERE HESAPKODU = 'AYLIK' ORDER BY 1"_s),
                ElementsAre(u"01|2024"_s, u"02|2025"_s));
    for (const QString& table : {u"TBLHESAP"_s, u"KIDHESAP"_s, u"KIDEMDET"_s})  // what is left for December
        Change(Sql(u"DELETE FROM %1 WHERE ISYERI = '01' AND HESAPKODU = 'AYLIK'", Raw(table)));
    // The bars limit the replacement to whole fields, so a text like AYLIKLI PERSONEL stays. The
    // replaced text is not sorted again, so the new code has to sort into the same place as the
    // old one.
    EXPECT_EQ(Everything(), QString(before).replace(u"|AYLIK|"_s, u"|B1|"_s));
    // The main form's open query must show the new default code too, not just the table.
    EXPECT_EQ(MirMainForm->xqPerGenel->FieldByName(u"DEFHESAP")->AsString(), u"B1");

    Change(u"INSERT INTO HESAPCALSURE VALUES ('01', 'ISCI', 2025, 1, 0, 2, 2, 5, 1, 1)"_s);
    Change(u"INSERT INTO HESAPCALSURE VALUES ('01', '%1''Ş', 2025, 1, 0, 2, 2, 5, 9, 9)"_s);  // left by a deleted code
    // The new code has a placeholder and a quote in it, which must reach the tables unchanged. A
    // row of HESAPCALSURE with this code exists already and must not stop the rename. ISCI is not
    // the default code, so DEFHESAP stays B1.
    Rename(u"ISCI"_s, u"%1'Ş"_s);
    EXPECT_THAT(Rows(u"SELECT DEFHESAP FROM TBLSIRKET WHERE ISYERI = '01'"_s), ElementsAre(u"B1"_s));
    EXPECT_THAT(Rows(u"SELECT HESAPKODU FROM TBLSICILAY WHERE ISYERI = '01' AND SICILNO = '1002'"_s),
                ElementsAre(u"%1'Ş"_s));
}

// December still uses the code AYLIK, also for employees who work now, and may be opened again. B1 was another code
// once.
TEST_F(WageCodeRename, KeepsTheSeveranceRulesOfEarlierMonths) {
    Change(u"INSERT INTO TBLHESAP (ISYERI, HESAPKODU, YIL, AY, AYICI) VALUES ('01', 'AYLIK', 2024, 12, 0)"_s);
    Change(u"INSERT INTO KIDHESAP (ISYERI, HESAPKODU, KIDG) VALUES ('01', 'B1', 99)"_s);
    Change(u"INSERT INTO KIDEMDET (ISYERI, HESAPKODU, TIP, SIRA_NO, ISCI) VALUES ('01', 'B1', 1, 1, 99)"_s);
    // Puts both rule tables into one list. The zeros fill up the rows of KIDHESAP to the three
    // columns that UNION ALL needs.
    const auto definitions = [this](const QString& code) {
        return Rows(
            Sql(u"SELECT KIDG, 0, 0 FROM KIDHESAP WHERE ISYERI = '01' AND HESAPKODU = %1 UNION ALL SELECT TIP, "
                "SIRA_NO, ISCI FROM KIDEMDET WHERE ISYERI = '01' AND HESAPKODU = %1",
                code));
    };
    const QStringList before = definitions(u"AYLIK"_s);
    // Without rows the comparisons below would hold for empty lists and prove nothing.
    ASSERT_GT(before.size(), 1);
    Rename(u"AYLIK"_s, u"B1"_s);
    EXPECT_EQ(definitions(u"AYLIK"_s), before);
    EXPECT_EQ(definitions(u"B1"_s), before);
}

TEST_F(WageCodeRename, NeedsAnExistingOldCodeAndAnUnusedNewOne) {
    const QString before = Everything();
    InDialog<TUcKodDegForm>(122, [&](TUcKodDegForm& form) {
        Type(u"YOK"_s);
        Press("Tab");
        // An unknown old code keeps the focus in its field, so the text is selected for the next
        // input to replace it.
        ASSERT_TRUE(form.EHesKod->Focused());
        form.EHesKod->SelectAll();
        Type(u"AYLIK"_s);
        Press("Tab");
        EXPECT_EQ(form.Acik->Text(), u"AYLIKLI PERSONEL");
        Type(u"ISCI"_s);
        Press("Return");
        // ISCI is in use already, so the focus stays on the new code and the dialog remains open
        // until it is cancelled.
        EXPECT_TRUE(form.YHesKod->Focused());
        KeepPicture(form, "wage_code_rename");
        ClickOn(*form.Iptal);
        EXPECT_EQ(form.ModalResult, mrCancel);
    });
    EXPECT_EQ(Everything(), before);
}

TEST_F(WageCodeRename, ChangesNothingWhenItFailsOrIsNotAllowed) {
    const QString before = Everything();
    // Each of these statements fails once, with the error text Disk dolu. Whichever one it is, the
    // changes made before it must be undone as well.
    for (const QString& step : {u"Delete From KIDHESAP"_s, u"Update SICILAY"_s, u"Update KIDEMDET"_s}) {
        Break(step);
        Rename(u"ISCI"_s, u"MAVI"_s);
        EXPECT_TRUE(User.Shown.last().startsWith(u"İşlem tamamlanamadı!\r\n"));
        EXPECT_TRUE(User.Shown.last().contains(u"Disk dolu"));
        EXPECT_EQ(Everything(), before) << step.toStdString();
    }
    // With the rights to view and insert alone, no transaction may begin. The recorder is cleared
    // because the attempts above have left their statements in it.
    Allow(122, {.view = u'E', .insert = u'E'});
    Recorder().Clear();
    Rename(u"ISCI"_s, u"MAVI"_s);
    EXPECT_FALSE(Recorder().Texts().contains(u"BEGIN TRANSACTION"_s));
}
