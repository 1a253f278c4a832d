// Behaviour that every window inherits, tested on the monthly payroll.

#include <gmock/gmock.h>

#include <QWidget>

#include "framework/controls/db_number.h"
#include "framework/controls/key_edit.h"
#include "framework/controls/zel_edit.h"
#include "framework/database/sample_company.h"
#include "framework/forms/form_status_line.h"
#include "framework/forms/zelvar_form_navigator.h"
#include "framework/grids/zelvar_grid.h"
#include "module/entry/puan_bil_form.h"
#include "platform/controls/standard.h"
#include "tests/support/payroll_desktop.h"

namespace {

// gtest builds a new fixture for each test, so each one begins with a newly opened payroll window
// on a company created for January 2023.
class WindowLook : public testing::Test {
protected:
    QString Status(TFormStatusLine::Part part) const { return TFormStatusLine::Of(form_)->Text(part); }

    // Must stay above form_: members are initialised in the order of their declaration, and the
    // window is opened on this desktop.
    PayrollDesktop desktop_{[](SqlDriver& driver) { CreateTestCompany(driver, 2023, 1); }};
    TPuanBilForm& form_ = desktop_.Open<TPuanBilForm>(24);
};

}  // namespace

TEST_F(WindowLook, StatusLineAndNetPayFollowEntryAndSave) {
    EXPECT_EQ(Status(TFormStatusLine::Period), u"Dönem: 1/2023");
    EXPECT_EQ(Status(TFormStatusLine::Record), u"Kayıtlı");
    EXPECT_TRUE(Status(TFormStatusLine::Keys).contains(u"Alt+↓: rehber"));
    EXPECT_EQ(form_.ozet_brut->Text(), u"30.000,00");
    EXPECT_EQ(form_.KazancGrid->MarkCurrentRow(), 1);

    form_.tutar->SetFocus();
    EXPECT_FALSE(Status(TFormStatusLine::Keys).contains(u"Alt+↓: rehber"));
    // The figures expected below follow from this amount: 15 % of 10.008,00 is 1.501,20, and
    // 10.008,00 less 1.501,20 leaves 8.506,80.
    Type(u"10008"_s);
    EXPECT_EQ(Status(TFormStatusLine::Record), u"Değişti, kaydedilmedi");
    Press("F5");
    EXPECT_EQ(Status(TFormStatusLine::Record), u"Kayıtlı");
    EXPECT_EQ(form_.ozet_yasal->Text(), u"1.501,20");
    EXPECT_EQ(form_.ozet_net->Text(), u"8.506,80");
}

TEST_F(WindowLook, EnteringAFieldMarksTheEditedLineInTheGrid) {
    // Copies the existing payroll rows with SIRA_NO 2 straight into the table, past the window, so
    // the grid has to read its data again before it can show a second line.
    desktop_.Driver().Execute(
        u"INSERT INTO TBLPUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO) SELECT ISYERI, SICILNO, YIL, AY, "
        u"AYICI, "
        "TIP, 2 FROM TBLPUANTAJ"_s);
    form_.KazancGrid->RetrieveData(goTop);
    form_.KazancGrid->SetFocus();
    form_.KazancGrid->SetRow(2);
    // Row 2 was only selected, so the fields still belong to the first line, and entering one of
    // them must take the grid back to row 1.
    form_.tutar->SetFocus();
    EXPECT_EQ(form_.KazancGrid->Row(), 1);
}

TEST_F(WindowLook, ButtonsThatNeverWorkInThisWindowAreHidden) {
    const TZelvarFormNavigator& bar = *form_.FormNavigator();
    EXPECT_TRUE(bar.ToolBtnPost->Visible());
    EXPECT_EQ(bar.ToolBtnPost->Caption(), u"Kaydet (F5)");
    for (const TToolButton* button : {bar.ToolBtnInsert, bar.ToolBtnDelete, bar.ToolBtnDataImport})
        EXPECT_FALSE(button->Visible()) << qPrintable(button->Name());
}

TEST_F(WindowLook, KeysSwitchPagesAndWindowFitsASmallScreen) {
    Press("Ctrl+Tab");
    EXPECT_EQ(form_.puantaj_sayfa->ActivePage(), form_.Muaf);
    Press("Ctrl+Tab");
    EXPECT_EQ(form_.puantaj_sayfa->ActivePage(), form_.bilgi1);
    // One step back from the third page must end on Muaf again, which proves that Shift reverses
    // the direction.
    Press("Ctrl+Shift+Tab");
    EXPECT_EQ(form_.puantaj_sayfa->ActivePage(), form_.Muaf);

    const QSize least = form_.Widget()->minimumSizeHint();
    EXPECT_LE(least.width(), 1024);
    EXPECT_LE(least.height(), 480);
}
