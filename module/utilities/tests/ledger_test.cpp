/*
 * Types into the forms of programs 57, 25 and 58 as a clerk would and checks what reaches the
 * tables: yearly cards in TBLKARTX, carried amounts in TBLK5510M80SARKAN and carried tax bases in
 * TBLSICILAY or TBLSICIL. Fill() enters its values field after field from the one that has the
 * focus, so the focus and the order of the values decide where each of them lands. An answer for a
 * message box has to be queued with User.Box() before the entry that raises it.
 */
#include "framework/controls/db_number.h"
#include "framework/controls/key_edit.h"
#include "framework/grids/zelvar_grid.h"
#include "module/utilities/kartoteks.h"
#include "module/utilities/oncekiisyeri.h"
#include "module/utilities/personel_devir.h"
#include "module/utilities/tests/tools_desktop.h"
#include "platform/controls/page_control.h"

namespace {

class Ledger : public testing::Test, protected ToolsDesktop {
protected:
    Ledger() {
        Do("INSERT INTO TBLKARTX (ISYERI, SICILNO, YIL, AY, GV, KUMGVMAT, HASTALIK_ISCI, HASTALIK_ISVR) VALUES "
           "('01','1002',2024,2,200,21000,10,20), ('01','1002',2024,1,100,10000,0,0), ('02','1002',2024,3,7,7,7,7)");
    }
};

}  // namespace

TEST_F(Ledger, ClerkCorrectsAndAddsCards) {
    auto& form = Open<TKartoteks>(57);
    Fill({"1002", "2024"});
    // GV is summed over the year, 200 + 100, but KUMGVMAT is a running total already: 21,000 is
    // shown, not 31,000. The card of company 02 must not count.
    EXPECT_EQ(form.top_gv->AsFloat(), 300);
    EXPECT_EQ(form.top_kumgvmat->AsFloat(), 21000);
    User.Box(mrOk);
    Fill({"13"});
    EXPECT_EQ(User.Shown.last(), u"Ay 1 ile 12 arasında olmalıdır!");
    form.Ay->SelectAll();
    Fill({"2"});
    EXPECT_EQ(form.HASTALIK_Toplam->AsFloat(), 30);
    KeepPicture(form, "ledger_card");
    Fill({"5"});
    Press("F5");
    form.Ay->SelectAll();
    // Month 0 gets a card of its own beside February's, and both count in the total: 6 + 5 = 11.
    Fill({"0", "6"});
    Press("F5");
    EXPECT_EQ(Shown(u"SELECT ISYERI, YIL, AY, TASISCI FROM TBLKARTX WHERE TASISCI > 0 ORDER BY AY"_s),
              u"01|2024|0|6 01|2024|2|5");
    EXPECT_EQ(form.top_tasisci->AsFloat(), 11);
    for (const TZelvarGrid* list : {form.Liste, form.Liste2})
        EXPECT_EQ(list->Cells(1, 1) + list->Cells(1, 2) + list->Cells(1, 3), u"012") << list->Name().toStdString();
}

TEST_F(Ledger, CarriedAmountIsFoundByFourKeyFields) {
    auto& form = Open<TKartoteks>(57);
    Fill({"1002"});
    form.Sayfalar->SetActivePage(form.tsSarkan);
    form.RefYil->SetFocus();
    Fill({"2024", "11", "", "", "900", "700", "0"});
    Fill({"2024", "11", "", "12", "-400", "0", "0"});
    // The months are those of the first entry, so its row is overwritten: 900 becomes 950 and the
    // 700 stays. The second entry differs only in the month typed into the fourth field and has
    // its own row.
    Fill({"2024", "11", "", "11", "950", "", ""});
    const QString select = u"SELECT SICILNO, AY, REFAY, TUTAR, F_YEDEK1 FROM TBLK5510M80SARKAN ORDER BY AY"_s;
    EXPECT_EQ(Shown(select), u"1002|11|11|950|700 1002|12|11|-400|0");
    EXPECT_EQ(form.Liste3->Cells(5, 2), u"-400,00");
    User.Box(mrOk);
    Fill({"2024", "13", "", "12", "1", "", ""});
    EXPECT_TRUE(form.RefAy->Focused());
    Press("F6");
    form.RefYil->SetFocus();
    User.Box(mrOk);
    Fill({"2024", "13", "", "", "1", "", ""});
    EXPECT_TRUE(form.RefAy->Focused()) << "the other month follows from this one";
    Press("F6");
    form.RefYil->SetFocus();
    User.Box(mrOk);
    Fill({"2025", "1", "", "", "900", "", ""});
    EXPECT_EQ(User.Shown.last(),
              u"Ocak 2025 henüz kapanmadı. Bu ayın tutarını siz girmeyiniz; ay devredilirken program yazar.");
    EXPECT_TRUE(form.SarfAy->Focused());
    Press("F6");
}

TEST_F(Ledger, CarriedTaxOfFormerEmployeeIsStoredOnCard) {
    auto& form = Open<TPersonelDevir>(25);
    const auto carry = [&](const char* employee, const char* base) {
        form.SicilNo->SetFocus();
        form.SicilNo->SelectAll();
        Fill({employee});
        form.Sayfalar->SetActivePage(form.Devir2);
        form.gv_mat->SetFocus();
        Fill({base});
        Press("F5");
    };
    carry("1002", "1500");
    KeepPicture(form, "carried_values");
    // For 1014 the base is stored as SICGV_MAT in TBLSICIL, while that of 1002 went to GV_MAT in
    // TBLSICILAY.
    carry("1014", "2500");
    EXPECT_FALSE(form.tersbakiye->Enabled());
    EXPECT_EQ(Shown(u"SELECT ISYERI, SICILNO, GV_MAT FROM TBLSICILAY WHERE GV_MAT > 0"_s), u"01|1002|1500");
    EXPECT_EQ(Shown(u"SELECT ISYERI, SICILNO, SICGV_MAT FROM TBLSICIL WHERE SICGV_MAT > 0"_s), u"01|1014|2500");

    form.Sayfalar->SetActivePage(form.Devir1);
    form.SicilNo->SetFocus();
    // No F5 is needed on this page: the card is stored once the last value is entered.
    Fill({"1002", "2024", "3", "26", "20000", "4", "3000", "0", "0"});
    EXPECT_EQ(Shown(u"SELECT ISYERI, SICILNO, YIL, AY, IZIN_MAT FROM TBLKARTX WHERE NORMAL_GUN = 26"_s),
              u"01|1002|2024|3|3000");
}

TEST_F(Ledger, HigherTaxBaseKeepsAgreedNet) {
    const double agreed = NetOf(u"1003"_s);
    auto& form = Open<TPersonelDevir>(25);
    Fill({"1003"});
    form.Sayfalar->SetActivePage(form.Devir2);
    // A higher base raises the tax, so the gross has to be found again for the net to stay. The
    // second base starts from lines that the first one has already changed.
    for (const char* base : {"600000", "900000"}) {
        form.gv_mat->SetFocus();
        form.gv_mat->SelectAll();
        Fill({base});
        Press("F5");
        EXPECT_NEAR(NetOf(u"1003"_s), agreed, 0.02) << base;
    }
    EXPECT_EQ(Number(u"SELECT GV_MAT FROM TBLSICILAY WHERE SICILNO = '1003'"_s), 900000);
}

TEST_F(Ledger, EarlierEmployersAreStoredAsYearZero) {
    auto& form = Open<TOncekiisyeri>(58);
    Fill({"1002", "4", "", "13"});
    Press("F5");
    EXPECT_TRUE(form.basay->Focused());
    Fill({"6"});
    Press("F5");
    // The same employee again updates the one card of year 0: OITASAY goes from 4 to 5 and BASAY
    // keeps its 6.
    Fill({"1002", "5"});
    Press("F5");
    EXPECT_EQ(Shown(u"SELECT ISYERI, SICILNO, AY, OITASAY, BASAY FROM TBLKARTX WHERE YIL = 0"_s), u"01|1002|0|5|6");
    KeepPicture(form, "earlier_employers");
}
