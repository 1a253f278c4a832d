/*
 * Drives two payroll windows by keyboard and mouse and checks the stored lines or the values
 * shown. Quick entry goes through pages: a wage code with a range of employees, then the items,
 * then a grid with one row for each employee, which F5 stores. The other window shows the payroll
 * of a chosen period without changing it. The tests rely on the order of pages and on answers to
 * message boxes that are queued before the step that brings them up.
 */
#include "framework/controls/key_edit.h"
#include "framework/grids/zel_comp_grid.h"
#include "framework/grids/zelvar_grid.h"
#include "module/inputs/month/gecmis_puantaj_form.h"
#include "module/inputs/month/hizli_puantaj_girisi_form.h"
#include "module/inputs/tests/inputs_desktop.h"
#include "module/period/month_transfer.h"
#include "module/period/period_pointer.h"
#include "platform/controls/field_note.h"

using testing::HasSubstr;
using testing::StartsWith;

namespace {

class QuickEntry : public InputsDesktop {
protected:
    using Form = THizliPuantajGirisiFrm;

    // The wage code comes first, because the next page offers the items of that code. Items are
    // numbered from 1 but the check lists from 0, and kind 1 stands in the list of earnings, other
    // kinds in that of benefits. With isNet the typed amounts are net.
    Form& OpenGrid(std::initializer_list<ItemKey> items, const QString& first, const QString& last,
                   bool isNet = false) {
        auto& form = Open<Form>(247);
        form.heskod->SetFocus();
        form.heskod->SetText(u"AYLIK"_s);
        form.sicilno1->SetText(first);
        form.sicilno2->SetText(last);
        Press("Ctrl+Tab");
        for (const ItemKey item : items)
            (item.kind == 1 ? form.cbKazanclar : form.cbYardimlar)->SetChecked(item.number - 1, true);
        form.rbBrutNet->SetItemIndex(isNet);
        KeepPicture(form, "247-items");
        Press("Ctrl+Tab");
        return form;
    }
    void Store() {
        // Both answers must be waiting before F5 is pressed: Yes to the question and OK to the
        // message that follows.
        User.Box(mrYes).Box(mrOk);
        Press("F5");
    }
};

TEST_F(QuickEntry, MissingInputIsReportedAtItsField) {
    auto& form = Open<Form>(247);
    Press("Ctrl+Tab");
    EXPECT_THAT(NoteAt(*form.heskod).toStdString(), HasSubstr("hesap kodu giriniz"));
    form.heskod->SetText(u"AYLIK"_s);
    // With the code filled in, the first key press reaches the items. The second is refused
    // because none is checked.
    Press("Ctrl+Tab");
    Press("Ctrl+Tab");
    EXPECT_THAT(NoteAt(*form.cbKazanclar).toStdString(), HasSubstr("işaretleyin"));
}

TEST_F(QuickEntry, HundredRowsAreTypedWithKeyboardAlone) {
    Grow(100);
    Form& form = OpenGrid({Overtime, Meals}, u"200000"_s, u"299999"_s);
    // The header is a row as well, so 100 employees make 101.
    ASSERT_EQ(form.ncgPuantajGiris->RowCount(), 101);
    Recorder().Clear();
    for (int row = 1; row <= 100; ++row) {
        Type(QString::number(row) + u",5"_s);
        // After the last row the cell stays open, so storing has to take over a value that no key
        // has confirmed.
        if (row < 100) Press("Down");
    }
    EXPECT_TRUE(Recorder().Texts().isEmpty()) << "typing waits for no statement";
    KeepPicture(form, "247-grid");
    Store();  // also stores the last cell, which is still open
    // Employee 200000 stands in row 1 and gets 1.5, which is 200000 - 199999 + 0.5. Each hour is
    // worth 280, so his amount is 420.
    EXPECT_EQ(Read(u"SELECT COUNT(*) FROM TBLPUANTAJ WHERE TIP = 1 AND SIRA_NO = 5 AND DEGER = SICILNO - 199999 + 0.5 "
                   u"AND TUTAR = DEGER * 280"),
              "100");
    EXPECT_EQ(Line(u"200007", Meals), "25|3750|0");
    EXPECT_EQ(form.pcHizliPuantaj->ActivePage(), form.tsOnSorgu);
}

TEST_F(QuickEntry, OnlyEscapeDiscardsTypedValue) {
    Form& form = OpenGrid({Overtime, Meals}, u"1001"_s, u"1006"_s);
    Type(u"2"_s);
    Press("Return");
    Type(u"7"_s);
    Press("Escape");
    // Return has moved on to the meals in column 3. Escape brings back the 25 that was there
    // before the 7 was typed.
    EXPECT_EQ(form.ncgPuantajGiris->Cells(3, 1), u"25,00");
    Type(u"20"_s);
    ClickOn(*form.sicilNo);
    // Answering No keeps the window open with its input, so it can still be stored afterwards.
    User.Box(mrNo);
    form.Close();
    Store();
    EXPECT_EQ(Line(u"1001", Overtime) + " " + Line(u"1001", Meals), "2|560|0 20|3000|0");
}

TEST_F(QuickEntry, CopiedNetAmountsAreGrossedUpAndMissingLineIsReported) {
    Write(
        u"DELETE FROM TBLPUANTAJ WHERE SICILNO = '1006' AND TIP = 2 AND SIRA_NO = 2; UPDATE TBLPUANTAJ SET TUTAR = 0 "
        u"WHERE TIP = 2 AND SIRA_NO = 2");
    // Neither of these two is employed this month: 1004 enters later and 1001 has already left.
    // The copied amount must not reach them.
    SetEntryNextMonth(u"1004");
    SetExitInDecember(u"1001");
    const double before = CalculatePay(u"1005").net_ucret;
    Form& form = OpenGrid({Fares}, u"1001"_s, u"1006"_s, true);
    EXPECT_EQ(form.ncgPuantajGiris->Cells(1, 0), u"YOL\r\n(Neti)");
    Type(u"1000"_s);
    // Copying the value to all listed employees asks first.
    User.Box(mrYes);
    ClickOn(*form.tbTekPuantajYansit);
    EXPECT_THAT(LastMessage(), StartsWith("YOL(1000,00) listedeki"));
    Store();
    EXPECT_THAT(LastMessage(),
                HasSubstr("Personel 1006: Yardım Sıra No : 2 kalemi personelin puantajında yok; yazılmadı."));
    // The gross amount is worked out so that exactly 1000 more is paid out. The missing line of
    // 1006 doesn't stop the others from being stored.
    EXPECT_NEAR(CalculatePay(u"1005").net_ucret, before + 1000, 0.001);
    for (const QStringView absent : {u"1001", u"1004"}) EXPECT_THAT(Line(absent, Fares), testing::EndsWith("|0|0"));
}

TEST_F(QuickEntry, DraggedRowKeepsItsInput) {
    Form& form = OpenGrid({Overtime}, u"1004"_s, u"1006"_s);
    TZelCompGrid& grid = *form.ncgPuantajGiris;
    Type(u"2"_s);
    // The value typed for 1004 is still in an open cell when the row is dragged from the first
    // place to the third. The order becomes 1005, 1006, 1004.
    DragTo(grid, grid.CellRect(0, 1).center(), grid, grid.CellRect(0, 3).center());
    EXPECT_EQ(grid.Cells(0, 1).left(4) + grid.Cells(0, 3).left(4), u"10051004");
    // The first row now belongs to 1005, so the 7 must be stored for him and the 2 must stay with
    // 1004.
    grid.MoveTo(1, 1);
    Type(u"7"_s);
    Store();
    EXPECT_EQ(
        Read(u"SELECT DEGER FROM TBLPUANTAJ WHERE ISYERI = '01' AND SICILNO BETWEEN '1004' AND '1006' AND TIP = 1 "
             "AND SIRA_NO = 5 ORDER BY SICILNO"),
        "2 7 0");
}

TEST_F(QuickEntry, NetWageIsPaidForTypedDays) {
    Write(u"DELETE FROM TBLPUANTAJ WHERE SICILNO = '1003' AND TIP > 1");
    // The grid lists employees by wage code, so he needs the code that OpenGrid types.
    Write(u"UPDATE TBLSICILAY SET HESAPKODU = 'AYLIK' WHERE SICILNO = '1003'");
    OpenGrid({NormalDays}, u"1003"_s, u"1003"_s);
    Type(u"19"_s);
    Store();
    EXPECT_NEAR(CalculatePay(u"1003").net_ucret, 28000, 0.001);
}

TEST_F(QuickEntry, AFailureKeepsTheInputAndStoresNothing) {
    const std::string before = AllLines();
    Form& form = OpenGrid({Overtime}, u"1004"_s, u"1006"_s);
    Fill({u"1", u"2"});
    Break(u"SICILNO = '1006'"_s);
    Store();
    EXPECT_THAT(LastMessage(), StartsWith("İşlem yapılamadı; hiçbir kayıt değişmedi. Nedeni:\r\nPersonel: 1006"));
    EXPECT_EQ(AllLines(), before);
    // The window still counts the input as unsaved, so the user can try again without typing it
    // anew.
    EXPECT_TRUE(form.HasUnsavedInput());
}

TEST_F(QuickEntry, ChangedWageCodeReloadsItemsAndInvalidOrderIsIgnored) {
    TurnOnSetting(u"HIZLIPUANTAJGIRISSIRALAMA"_s, u"SICILNO; DELETE FROM PUANTAJ"_s);
    // The message about the setting appears while the window opens, so its answer has to be queued
    // before that.
    User.Box(mrOk);
    Form& form = OpenGrid({Meals}, {}, {});
    EXPECT_THAT(LastMessage(), HasSubstr("Sıralama ayarı hatalı"));
    Press("Ctrl+Tab");
    form.heskod->SetText(u"YONETIM"_s);
    Press("Ctrl+Shift+Tab");
    // The checked items belonged to the old code. Going back leads to the item page, where they
    // must be chosen again, and this code offers no benefits.
    EXPECT_EQ(form.pcHizliPuantaj->ActivePage(), form.tsSahaSecimi);
    EXPECT_EQ(form.cbYardimlar->Items()->Count(), 0);
}

class PastMonth : public InputsDesktop {};

TEST_F(PastMonth, ShowsStoredPayrollOfTypedPeriod) {
    // Taken before the transfer, after which January is no longer the current month.
    const puantaj_record january = CalculatePay(u"1001");
    BatchRun run(MonthTransferJob());
    ASSERT_TRUE(SirketDevret(run, CompanyMonth::Current(), NewLines::ThirtyDays, GirisCikisAyri()));
    ReloadCompanyPeriod();
    // A different wage in February shows that the window reads the wage stored with the typed
    // month.
    Write(u"UPDATE TBLSICILAY SET UCRETI = 50000 WHERE AY = 2");
    auto& form = Open<TFrmGecPuantaj>(238);
    // The empty texts keep the suggested period, the month before the current one, which is now
    // January.
    Fill({u"", u"", u"", u"1001"});
    EXPECT_EQ(form.AdSoyad->Text(), u"AYŞE YILMAZ");
    EXPECT_EQ(form.Ucreti->AsFloat(), 42000);
    EXPECT_EQ(form.KazancGrid->Cells(4, 1), u"35.000,00");
    EXPECT_NEAR(form.odenecek->AsFloat(), january.net_ucret, 0.001);
    EXPECT_EQ(form.SgkGrid->Cells(5, 1), u"30");
    for (int page = 1; page < 6; ++page) {
        form.puantaj_sayfa->SetActivePageIndex(page);
        KeepPicture(form, ("238-" + std::to_string(page)).c_str());
    }

    Press("Ctrl+Tab");
    form.ay->SetText(u"2"_s);
    Press("Ctrl+Tab");
    EXPECT_EQ(form.Ucreti->AsFloat(), 50000);
    // February has no calculated pay yet, and the amounts of January must not remain on the
    // screen.
    EXPECT_EQ(form.odenecek->AsFloat(), 0);
}

TEST_F(PastMonth, PartsOfMonthAreNumberedFromZero) {
    // Each copied part gets its own number as its wage, so the wage on the screen tells which part
    // was read.
    for (const int part : {1, 2})
        CopyRows(Driver(), u"TBLSICILAY"_s, u"AYICI,UCRETI"_s, u"%1,%1"_s.arg(part),
                 u"ISYERI = '01' AND SICILNO = '1001' AND AYICI = 0"_s);
    auto& form = Open<TFrmGecPuantaj>(238);
    EXPECT_EQ(form.ay->Text() + u'/' + form.Yil->Text(), u"12/2024");
    Fill({u"0", u"1", u"2025", u"1001"});
    // The typed number is one less than the stored one: 0 shows part 1 and 1 shows part 2. The row
    // stored with 0 comes last, so typing 2 shows its wage of 42000.
    for (const auto& [typed, wage] : {std::pair{1, 2.0}, {2, 42000.0}, {0, 1.0}}) {
        Press("Ctrl+Shift+Tab");
        form.Ayici->SetText(QString::number(typed));
        Press("Ctrl+Tab");
        EXPECT_EQ(form.Ucreti->AsFloat(), wage);
    }
}

}  // namespace
